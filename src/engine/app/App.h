#pragma once

#include "engine/core/event/Hooks.h"

#include <functional>
#include <string>

namespace engine {

// The game's interface to the surrounding program: requests and notifications.
class App {
public:
    // The frame rate, 60 at first. It doesn't rise on a faster display.
    static int TargetFps();
    static void SetTargetFps(int framesPerSecond);

    // 1 waits for the display, 0 does not.
    static int Vsync();
    static void SetVsync(int vsync);

    // The current frame is played to its end, then the quit hooks run and the program ends with this exit code. The
    // first exit code other than 0 counts, also from a quit hook.
    static void Quit(int exitCode = 0);
    static bool IsQuitting();

    // What happens when the player closes the program's window: it quits, unless this handler returns false to keep it
    // open. A new one replaces it.
    static void SetCloseHandler(std::function<bool()> mayClose);
    static void Close();

    // Whether the window is minimised. No frames are played until it is restored.
    static bool IsPaused();
    static bool HasFocus();

    // Called after IsPaused or HasFocus has changed.
    static HookList& PauseHooks();
    static HookList& FocusHooks();
    static HookList& QuitHooks();

    // In the player's browser. Without a display the link is only logged.
    static void OpenUrl(const std::string& link);
    static void CopyText(const std::string& text);   // to the clipboard
    static std::string CopiedText();

    static bool IsHeadless();
};

}   // namespace engine
