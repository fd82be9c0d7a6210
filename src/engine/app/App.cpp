/*
 * Keeps the run's settings, quit request and window state in one AppState, which the static
 * functions of App read and change. Quit only records an exit code, which the frame loop notices
 * through IsQuitting. The setters for focus and pause store the new value before they call the
 * hooks, so a hook reads the current state.
 */
#include "engine/app/App.h"

#include "engine/app/AppState.h"
#include "engine/core/Log.h"

#include <SDL2/SDL_clipboard.h>
#include <SDL2/SDL_error.h>
#include <SDL2/SDL_misc.h>

#include <algorithm>
#include <memory>

namespace engine {

PerRun<detail::AppState> detail::appState;
using detail::appState;

void detail::AppState::SetFocus(bool focus) {
    if (focus == hasFocus) return;
    hasFocus = focus;
    focusHooks.Call();
}

void detail::AppState::SetPaused(bool paused) {
    if (paused == isPaused) return;
    isPaused = paused;
    pauseHooks.Call();
}

int App::TargetFps() { return appState->targetFps; }
void App::SetTargetFps(int framesPerSecond) { appState->targetFps = std::max(1, framesPerSecond); }

int App::Vsync() { return appState->vsync; }
void App::SetVsync(int vsync) { appState->vsync = vsync != 0; }

void App::Quit(int exitCode) {
    // A later code replaces 0 but nothing else: Quit(), Quit(3), Quit(5) leaves 3.
    if (appState->exitCode.value_or(0) == 0) appState->exitCode = exitCode;
}
bool App::IsQuitting() { return appState->exitCode.has_value(); }

void App::SetCloseHandler(std::function<bool()> mayClose) { appState->mayClose = std::move(mayClose); }

// Nobody would see a question in a minimised window.
void App::Close() {
    // Without a handler the answer is yes. The plain Quit() keeps an exit code that was set
    // earlier.
    if (IsPaused() || !appState->mayClose || appState->mayClose()) Quit();
}

bool App::IsPaused() { return appState->isPaused; }
bool App::HasFocus() { return appState->hasFocus; }
HookList& App::PauseHooks() { return appState->pauseHooks; }
HookList& App::FocusHooks() { return appState->focusHooks; }
HookList& App::QuitHooks() { return appState->quitHooks; }

bool App::IsHeadless() { return appState->options.Headless; }

void App::OpenUrl(const std::string& link) {
    if (IsHeadless())
        Log(LogLevel::Log, "a browser would show ", link);
    else if (SDL_OpenURL(link.c_str()) != 0)
        Log(LogLevel::Warning, "no browser for ", link, ": ", SDL_GetError());
}

void App::CopyText(const std::string& text) {
    if (IsHeadless())
        appState->copiedText = text;
    else if (SDL_SetClipboardText(text.c_str()) != 0)
        Log(LogLevel::Warning, "nothing copied: ", SDL_GetError());
}

std::string App::CopiedText() {
    if (IsHeadless()) return appState->copiedText;
    // SDL allocates this text, so SDL_free has to release it, after the return value has copied
    // it.
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

}   // namespace engine
