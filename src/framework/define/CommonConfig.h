#pragma once

#include "framework/define/SystemDefine.h"

#include <string_view>

namespace game {

// Switches that the start-up sets before any feature reads them, and that hold for the run.
struct CommonConfig {
    static CommonConfig& Ins();

    // False in most tests and tools: no tutorial, no stories, and features open without their notice.
    bool HasIntroductions = true;
    bool isGuide = true;         // whether the tutorial runs
    int InitLanguage = -1;       // a LanguageEnum that is forced on the player; below 0: the player's own choice
    bool GMOrderEnable = true;   // the developer's console and shortcuts
    bool IsDebug = false;        // set by the debug code in the feedback window
    game::OpenSimState OpenSimState = {};   // the window to open when a battle is over

    struct SceneConfig {
        static constexpr std::string_view SimSceneName = "Main", CombatSceneName = "XGame";
    };

    static constexpr float LongPressTime = 0.3f;                 // seconds of a touch
    static constexpr std::string_view ActiveBtn = "ActiveBtn";   // the group of activity buttons in the city window
};

}   // namespace game
