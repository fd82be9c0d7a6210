#pragma once

#include "engine/core/Enum.h"
#include "framework/language/Language.h"

#include <string>

namespace game {

// Which game server a build talks to.
ENUM(APIEnvironment, QA, Release)

// What a build of the game is like. Read once, at its first use, and the same for the whole run.
struct GameSettings {
    static const GameSettings& Ins();

    int TargetFPS = 60;
    bool IsShowLog = false;
    bool IsTADebug = false;           // of analytics
    bool IsOpenGM = false;            // the developer's console and shortcuts
    bool IsOpenGuide = true;          // the tutorial
    bool IsUseInitLanguage = false;   // begin with the next one instead of the device's
    LanguageEnum Language = LanguageEnum::English;
    bool IsCatchException = false;   // errors are shown on the screen; with IsOpenGM

    std::string AppVer;   // "1.4.2"
    std::string DataVer = "0";
    int VersionCode = 0;
    game::APIEnvironment APIEnvironment = game::APIEnvironment::Release;
};

}   // namespace game
