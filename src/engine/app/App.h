#pragma once

#include "engine/core/Hooks.h"

#include <string>

namespace engine {

// The game's interface to the surrounding program: requests and notifications.
class App {
public:
    // Frames per second that the game plays, 60 at first. A faster display shows no more of them.
    static int TargetFps();
    static void SetTargetFps(int framesPerSecond);

    // 1 waits for the display, 0 does not.
    static int Vsync();
    static void SetVsync(int vsync);

    // The present frame is played to its end, then the quit hooks run and the program ends with this exit code. The
    // first exit code other than 0 counts, also from a quit hook.
    static void Quit(int exitCode = 0);
    static bool IsQuitting();

    // Gone from the player's view: no frames are played until it returns.
    static bool IsPaused();
    static bool HasFocus();

    // Called after the state that the two functions above return has changed.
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
