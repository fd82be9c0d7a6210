#pragma once

#include "engine/core/value/Record.h"
#include "framework/language/Language.h"
#include "framework/log/Debugger.h"

#include <string>

namespace game {

// Which game server a build talks to.
ENUM(APIEnvironment, QA, Release)

// Where packaged content comes from. Here it is the same folder for all.
ENUM(AssetPlayMode, Simulated, Offline, Hosted)

// The configuration of a build: content/gameSettings.json, packed with it. It is read once, on first use. Missing keys
// have the defaults below.
struct GameSettings {
    static const GameSettings& Ins();

    int TargetFPS = 60;
    AssetPlayMode PlayMode = AssetPlayMode::Simulated;
    bool IsShowLog = false;
    game::LogKey LogKey = game::LogKey::DEFAULT;   // the channel of Debugger that is shown
    bool IsTADebug = false;                        // of analytics
    bool IsOpenGM = false;                         // the developer's console and shortcuts
    bool IsOpenGuide = true;                       // the tutorial
    bool IsUseInitLanguage = false;                // begin with the next one instead of the device's
    LanguageEnum Language = LanguageEnum::English;
    bool IsCatchException = false;   // errors are shown on the screen; with IsOpenGM

    std::string AppVer;   // "1.4.2"; that of the program
    std::string DataVer = "0";
    int VersionCode = 0;
    game::APIEnvironment APIEnvironment = game::APIEnvironment::Release;   // R7_API_ENVIRONMENT of the build
};
RECORD(GameSettings, TargetFPS, PlayMode, IsShowLog, LogKey, IsTADebug, IsOpenGM, IsOpenGuide, IsUseInitLanguage,
       Language, IsCatchException, AppVer, DataVer, VersionCode, APIEnvironment)

}   // namespace game
