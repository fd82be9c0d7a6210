/*
 * Plays a frame as a fixed sequence of hook lists, with posted functions, physics, scheduled waits
 * and deferred functions between them. Other threads hand in functions through a list under a
 * mutex, while Defer takes no lock and is for the loop's own thread. Hooks and deferred functions
 * belong to the run; posted ones are cleared by the loop's destructor.
 */
#include "engine/core/task/Loop.h"

#include "engine/core/Callback.h"
#include "engine/core/Errors.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Post.h"
#include "engine/core/task/Scheduler.h"

#include <array>
#include <atomic>
#include <mutex>
#include <vector>

namespace engine {
namespace {

PerRun<std::array<HookList, size_t(Step::End) + 1>> hooks;
PerRun<std::vector<Callback<void()>>> deferred;

struct Posted {
    std::mutex mutex;
    std::vector<Callback<void()>> functions;
};
// Not a PerRun, because a thread may still post while the run ends.
Posted posted;

std::atomic<int> openOutsideWork{0};
bool isPhysicsRestartDue = false;

// Also runs the functions that are deferred meanwhile.
void RunDeferred() {
    std::vector<Callback<void()>>& functions = *deferred;
    for (size_t i = 0; i < functions.size(); ++i) {
        // Moved out first, because the function may defer another, and the growing vector would
        // move its elements.
        const auto function = std::move(functions[i]);
        CallGuarded("the end of the frame", function);
    }
    functions.clear();
}

}   // namespace

void Post(Callback<void()> function) {
    std::lock_guard lock(posted.mutex);
    posted.functions.push_back(std::move(function));
}

OutsideWork::OutsideWork() { ++openOutsideWork; }
// A copy counts as well, since its destructor counts down too.
OutsideWork::OutsideWork(const OutsideWork&) { ++openOutsideWork; }
OutsideWork::~OutsideWork() { --openOutsideWork; }
bool OutsideWork::IsAnyOpen() { return openOutsideWork > 0; }

void RunPosted() {
    static std::vector<Callback<void()>> functions;   // keeps its memory
    {
        std::lock_guard lock(posted.mutex);
        if (posted.functions.empty()) return;
        // The functions run after the lock is released, so they may post again without a deadlock;
        // what they post waits for the next call.
        functions.swap(posted.functions);
    }
    for (const auto& function : functions) CallGuarded("a posted function", function);
    functions.clear();
}

void Defer(Callback<void()> function) { deferred->push_back(std::move(function)); }

void detail::RestartPhysicsClock() { isPhysicsRestartDue = true; }

HookList& Loop::At(Step step) { return (*hooks)[size_t(step)]; }

Loop::Loop(Time time) { Clock::Reset(time == Time::Virtual); }

Loop::~Loop() {
    RunDeferred();
    EndRun();
    std::lock_guard lock(posted.mutex);
    posted.functions.clear();
}

void Loop::Frame(double seconds) {
    Clock::BeginFrame(seconds);
    At(Step::Events).Call();
    At(Step::UiInput).Call();
    RunPosted();
    At(Step::Deliveries).Call();
    PlayPhysics();
    At(Step::Frame).Call();
    At(Step::Tweens).Call();
    detail::scheduler->Run();
    At(Step::Tasks).Call();
    At(Step::Trees).Call();
    At(Step::Animation).Call();
    At(Step::Late).Call();
    At(Step::Ui).Call();
    At(Step::Draw).Call();
    RunDeferred();
    At(Step::End).Call();
}

void Loop::PlayPhysics() {
    constexpr int mostSteps = 5;
    constexpr double step = 0.02;
    if (std::exchange(isPhysicsRestartDue, false)) _physicsTime = 0;
    _physicsTime += double(Clock::Dt());
    // With 0.05 s gathered, two steps run and 0.01 s stays for later frames. The tolerance lets a
    // sum just below 0.02 count as a full step.
    for (int i = 0; i < mostSteps && _physicsTime >= step - 1e-7; ++i) {
        _physicsTime -= step;
        Clock::BeginPhysicsStep();
        At(Step::Physics).Call();
        Clock::EndPhysicsStep();
    }
    // With 0.3 s gathered, five steps play 0.1 s and the other 0.2 s is dropped.
    if (_physicsTime >= step) _physicsTime = 0;   // too slow to catch up: the rest is dropped
}

}   // namespace engine
