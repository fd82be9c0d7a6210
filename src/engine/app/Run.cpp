/*
 * Builds a run from its options, plays frames until something asks to quit, and then shuts down in
 * a fixed order. Each Frame first waits, which also yields the length of the frame, and then hands
 * that time to the loop, whose steps call everything subscribed. With a window the time is real;
 * headless runs advance by a fixed FrameTime. Run is the whole sequence, while Program lets a
 * caller play the frames one at a time.
 */
#include "engine/app/Run.h"

#include "engine/app/App.h"
#include "engine/app/AppState.h"
#include "engine/app/DesktopWindow.h"
#include "engine/app/Device.h"
#include "engine/app/FramePace.h"
#include "engine/app/QuitSignals.h"
#include "engine/app/Screen.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/core/task/Life.h"
#include "engine/core/task/Post.h"
#include "engine/diagnostics/Fps.h"
#include "engine/input/Input.h"
#include "engine/input/InputScript.h"
#include "engine/math/Random.h"
#include "engine/render/WorldContent.h"
#include "engine/render/WorldView.h"
#include "engine/storage/Database.h"
#include "engine/ui/package/UiPackage.h"

#include <optional>

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace engine {

using detail::appState;

namespace {

// Painting a picture takes large buffers for a moment. By default each would be fresh from the system, and touching its
// pages would take longer than painting them.
void KeepFreedMemory() {
#ifdef __GLIBC__
    // Blocks below 32 MiB now come from the heap instead of their own mapping, and up to 64 MiB of
    // free memory at its end is kept.
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
#endif
}

}   // namespace

// Members are destroyed from the last to the first, so life lets go of its subscriptions while the
// window and loop they use still exist.
struct Program::Parts {
    explicit Parts(const RunOptions& options) : loop(options.Headless ? Loop::Time::Virtual : Loop::Time::Real) {}

    void OpenWindow();
    double WaitForFrame();

    Loop loop;
    FramePace pace;
    std::optional<DesktopWindow> window;   // empty when headless
    bool isFinished = false;
    Life life;
};

void Program::Parts::OpenWindow() {
    window.emplace(appState->options.Title);
    // Order -1 puts the window's events ahead of Input::BeginFrame, which is added to the same
    // step.
    life.Keep(Loop::At(Step::Events).Add(-1, [this] { window->TakeEvents(); }));
    life.Keep(Loop::At(Step::Draw).Add([this] { window->Show(); }));
}

double Program::Parts::WaitForFrame() {
    if (window) {
        if (App::IsPaused()) {
            window->WaitWhilePaused();
            // Without this the first frame after a pause would be as long as the pause.
            pace.Restart();
        }
        return pace.Wait(1.0 / App::TargetFps());
    }
    // Virtual time runs as fast as it can, except while outside work is pending in real time.
    const double frameTime = appState->options.FrameTime;
    // The result of Wait is ignored, so a frame has the same length whether or not it waited.
    // Restart keeps the pace at the present, so a later wait doesn't start from an old due time.
    if (OutsideWork::IsAnyOpen())
        pace.Wait(frameTime);
    else
        pace.Restart();
    return frameTime;
}

Program::Program(RunOptions options) : _parts(std::make_unique<Parts>(options)) {
    KeepFreedMemory();
    // Everything below reads the options from appState, so they are stored first. Parts has
    // already taken what it needs from them before the move.
    appState->options = std::move(options);
    const RunOptions& o = appState->options;
    if (o.Seed != 0) SeedRun(o.Seed);
    // Comes before OpenWindow because the window makes its canvas in the screen's size; the window
    // then fits the screen to itself.
    Screen::FitTo(o.Width, o.Height);
    if (!o.ContentFolder.empty()) Assets::SetFolder(o.ContentFolder);
    AddWorldContent();
    if (!o.Headless) _parts->OpenWindow();
    Audio::Start(o.Headless);

    Life& life = _parts->life;
    life.Keep(Loop::At(Step::Events).Add([] { Input::BeginFrame(); }));
    life.Keep(Screen::AddPainter(Screen::World, [](Canvas& canvas) { DrawWorld(canvas); }));
    life.Keep(App::PauseHooks().Add(1, SavePreferences));
    life.Keep(App::FocusHooks().Add(1, SavePreferences));
    if (o.Start) o.Start();
    if (_parts->window)
        if (const PicturePtr icon = UiPackage::Pictures().Find("app_icon")) _parts->window->SetIcon(*icon);
    if (!o.Script.empty()) Spawn(life, PlayInputScript(o.Script));
}

Program::~Program() { Finish(); }

int Program::Finish() {
    // Run calls this and the destructor calls it again, so the second call only returns the code.
    if (std::exchange(_parts->isFinished, true)) return ExitCode();
    App::Quit();
    // The hooks run before saving, so preferences they change are still written. The exit code is
    // read last, since a hook may set it.
    App::QuitHooks().Call();
    SavePreferences();
    Database::CloseAll();
    return ExitCode();
}

bool Program::Frame() {
    if (App::IsQuitting()) return false;
    // A quit that arrives while waiting doesn't skip this frame.
    _parts->loop.Frame(_parts->WaitForFrame());
    CountFrame();
    const int64_t limit = appState->options.FrameLimit;
    // A limit of 0 means none. Signals are looked at here, after the frame, and not in the
    // handler.
    if ((limit > 0 && Clock::FrameNumber() >= limit) || IsQuitSignalled()) App::Quit();
    return !App::IsQuitting();
}

int Program::ExitCode() const { return appState->exitCode.value_or(0); }

int Run(RunOptions options) {
    Program program(std::move(options));
    while (program.Frame()) {
    }
    return program.Finish();
}

}   // namespace engine
