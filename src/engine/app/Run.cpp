#include "engine/app/Run.h"

#include "engine/app/App.h"
#include "engine/app/AppState.h"
#include "engine/app/FramePace.h"
#include "engine/app/Screen.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/core/Errors.h"
#include "engine/core/Life.h"
#include "engine/core/Post.h"
#include "engine/input/Input.h"
#include "engine/input/InputScript.h"

namespace engine {

using detail::appState;

struct Program::Parts {
    explicit Parts(const RunOptions& options) : loop(options.Headless ? Loop::Time::Virtual : Loop::Time::Real) {}

    Loop loop;
    FramePace pace;
    Subscription events;
    Life script;

    double WaitForFrame();
};

// Virtual time rushes on, except while somebody outside works for the game in real time.
double Program::Parts::WaitForFrame() {
    if (!App::IsHeadless()) return pace.Wait(1.0 / App::TargetFps());
    const double frameTime = appState->options.FrameTime;
    if (OutsideWork::IsAnyOpen())
        pace.Wait(frameTime);
    else
        pace.Restart();
    return frameTime;
}

Program::Program(RunOptions options) : _parts(std::make_unique<Parts>(options)) {
    appState->options = std::move(options);
    const RunOptions& o = appState->options;
    Screen::FitTo(o.Width, o.Height);
    if (!o.ContentFolder.empty()) Assets::SetFolder(o.ContentFolder);
    Audio::Start(o.Headless);
    _parts->events = Loop::At(Step::Events).Add([] { Input::BeginFrame(); });
    if (o.Start) o.Start();
    if (!o.Script.empty()) Spawn(_parts->script, PlayInputScript(o.Script));
}

Program::~Program() {
    if (!App::IsQuitting()) App::Quit();
    App::QuitHooks().Call();
}

bool Program::Frame() {
    if (App::IsQuitting()) return false;
    _parts->loop.Frame(_parts->WaitForFrame());
    const int64_t limit = appState->options.FrameLimit;
    if (limit > 0 && Clock::FrameNumber() >= limit) App::Quit();
    return !App::IsQuitting();
}

int Program::ExitCode() const { return appState->exitCode.value_or(0); }

int Run(RunOptions options) {
    Program program(std::move(options));
    while (program.Frame()) {
    }
    return program.ExitCode();
}

}   // namespace engine
