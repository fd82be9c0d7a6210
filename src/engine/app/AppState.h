#pragma once

#include "engine/app/Run.h"
#include "engine/core/PerRun.h"
#include "engine/core/event/Hooks.h"

#include <functional>
#include <optional>
#include <string>

namespace engine::detail {

// State shared by Program, App and Device.
struct AppState {
    RunOptions options;
    int targetFps = 60;
    int vsync = 1;
    std::optional<int> exitCode;   // once quitting
    std::function<bool()> mayClose;
    bool isPaused = false;
    bool hasFocus = true;
    HookList pauseHooks, focusHooks, quitHooks;
    std::string copiedText;   // the clipboard of headless runs

    void SetFocus(bool focus);
    void SetPaused(bool paused);
};

extern PerRun<AppState> appState;

}   // namespace engine::detail
