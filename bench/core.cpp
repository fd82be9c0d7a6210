// Tasks, events, the empty frame and the steady one.
#include "Allocations.h"
#include "Ratio.h"

#include "engine/app/Run.h"
#include "engine/core/event/IntBus.h"
#include "engine/core/event/TextBus.h"
#include "engine/core/task/Loop.h"
#include "engine/core/task/Task.h"
#include "engine/core/value/Value.h"
#include "engine/scene/Scene.h"
#include "engine/tween/NodeTweens.h"

#include <linux/filter.h>
#include <linux/seccomp.h>
#include <sys/prctl.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstddef>
#include <iterator>
#include <memory>

using namespace engine;

namespace {

// Measures what the engine's tasks, events and frames cost, and holds each against a limit. Tasks
// and Events set the engine's way beside a floor of plain virtual calls, which the compiler is
// kept from resolving early. SteadyFrames plays one headless program twice: first to count
// requests for memory, then in a child process that the kernel kills at a forbidden call. main
// runs all three even after a miss, and the exit code tells whether every limit was met.
struct Payload {
    int num = 0;
};
struct Listener {
    virtual ~Listener() = default;
    virtual void Hear(const Payload*) = 0;
};
struct Counter : Listener {
    int heard = 0;
    void Hear(const Payload*) override { ++heard; }
};
struct Subtracter : Listener {
    int heard = 0;
    void Hear(const Payload*) override { --heard; }
};
// Out of sight of the compiler, which would otherwise call the only listener it knows directly.
[[gnu::noinline]] std::unique_ptr<Listener> MakeListener(int kind) {
    if (kind) return std::make_unique<Subtracter>();
    return std::make_unique<Counter>();
}

// The task keeps only the pointer, so the int has to stay where it is while the task waits. Tasks
// puts each one on the heap, where growth of the vector can't move it.
Task<> WaitFor(int* flag) {
    co_await Until([flag] { return *flag != 0; });
}
Task<> Nothing() { co_return; }

bool Tasks() {
    Loop loop(Loop::Time::Virtual);
    Life life;
    std::vector<std::unique_ptr<int>> flags;
    for (int i = 0; i < 400; ++i) {
        flags.push_back(std::make_unique<int>(0));
        Spawn(life, WaitFor(flags.back().get()));
    }
    // The floor: a loop that asks 400 objects whether their time has come.
    struct Asked {
        virtual ~Asked() = default;
        virtual bool IsOver() = 0;
    };
    struct Flag : Asked {
        int* flag;
        explicit Flag(int* f) : flag(f) {}
        bool IsOver() override { return *flag != 0; }
    };
    struct Inverse : Flag {
        using Flag::Flag;
        bool IsOver() override { return *flag == 0; }
    };
    // Read at run time, so the compiler has to reckon with both classes and IsOver stays a virtual
    // call.
    volatile bool isInverse = false;
    std::vector<std::unique_ptr<Asked>> asked;
    for (const auto& flag : flags)
        asked.push_back(isInverse ? std::make_unique<Inverse>(flag.get()) : std::make_unique<Flag>(flag.get()));
    const double look = bench::Median(200, 100, [&] {
        // All flags are 0, so nothing is printed, but the possible output keeps the loop from
        // being optimised away.
        for (const auto& one : asked)
            if (one->IsOver()) std::puts("never");
    });
    const double waiting = bench::Median(200, 100, [&] { loop.Frame(0); });
    // The next figure is a frame without the 400 tasks. Taking it from the one before leaves the
    // cost of waiting alone.
    life.Renew();
    const double none = bench::Median(200, 100, [&] { loop.Frame(0); });

    std::printf("look %.0f ns, wait %.0f ns\n", look, waiting - none);
    bool isMet = bench::Report("400 waiting tasks / a loop that looks 400 times", (waiting - none) / look, 2, "x");
    isMet &= bench::Report("an empty frame", none / 1000, 5, "us");
    isMet &= bench::Report("starting and finishing a task",
                           bench::Median(200, 1000, [&] { Spawn(life, Nothing()); }) / 1000, 0.5, "us");
    return isMet;
}

bool Events() {
    volatile int kind = 0;
    const std::unique_ptr<Listener> listener = MakeListener(kind);
    const Payload message;
    const double call = bench::Median(200, 10000, [&] { listener->Hear(&message); });

    int heard = 0;
    IntBus ints;
    std::vector<Subscription> others;
    // Each listener has its own id, so a send reaches one of the 200 and the figure is mostly the
    // way to it.
    for (int id = 0; id < 200; ++id) others.push_back(ints.Add(EventId<Payload>(id), [&](const Payload&) { ++heard; }));
    const double byId = bench::Median(200, 10000, [&] { ints.Send(EventId<Payload>(150), message); });

    TextBus texts;
    for (int id = 0; id < 200; ++id)
        others.push_back(texts.Add(EventName(1000000 + id) + "AttributeChange_" + 4, [&](const Args&) { ++heard; }));
    // Equals the name of listener 100. It is built before the clock starts, so only the lookup and
    // the call are timed.
    const EventName name = EventName(1000100) + "AttributeChange_" + 4;
    const Args none;
    const double byName = bench::Median(200, 10000, [&] { texts.Notify(name, none); });
    bench::Keep(heard);

    std::printf("call %.2f ns, id %.2f ns, name %.2f ns\n", call, byId, byName);
    bool isMet = bench::Report("an event by id / a virtual call", byId / call, 5, "x");
    isMet &= bench::Report("an event by name key / a virtual call", byName / call, 5, "x");
    return isMet;
}

struct Clockwork : Component {
    void OnFrame() override { ++Ticks; }
    int Ticks = 0;
};
Task<> Tick() {
    while (true) co_await Delay(50);
}

// A headless run in which things move, wait and talk, but nothing comes or goes.
void PlaySteadily(void (*prepare)(), void (*check)()) {
    RunOptions options;
    options.Headless = true;
    Program program(options);
    Life life;
    for (int i = 0; i < 200; ++i) {
        Node& node = Scene::Create("object");
        node.Add<Clockwork>();
        TweenPosition(node, {1, 2, 3}, 1).Repeat(-1);
        Spawn(life, Tick());
    }
    TextBus bus;
    const Subscription heard = bus.Add("Tick", [](const Args&) {});
    const Subscription telling = Loop::At(Step::Frame).Add([&] { bus.Notify("Tick"); });
    // Lets the program settle, so that what is set up in the first frames is over before prepare
    // starts the measurement.
    for (int i = 0; i < 500; ++i) program.Frame();
    prepare();
    for (int i = 0; i < 1000; ++i) program.Frame();
    check();
}

// From now on the kernel kills the process at its first call that is not the one to end.
void ForbidSystemCalls() {
    // Loads the number of the call. If it is SYS_exit, the jump skips nothing and reaches the rule
    // that allows; otherwise it skips one rule and reaches the one that kills.
    sock_filter rules[] = {BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr)),
                           BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, SYS_exit, 0, 1),
                           BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW),
                           BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_KILL_PROCESS)};
    const sock_fprog program{std::size(rules), rules};
    // Without this the kernel refuses a filter from a process that has no special rights.
    prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0);
    if (prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &program) != 0) std::puts("this system can't forbid calls");
}

bool SteadyFrames() {
    // Static, because the lambdas become plain function pointers and can't capture. It holds the
    // count at the start, then the difference.
    static size_t before = 0;
    PlaySteadily([] { before = bench::allocations; }, [] { before = bench::allocations - before; });
    bool isMet = bench::Report("requests for memory in 1,000 steady frames", double(before), 0, "");

    // A filter can't be taken off again, so it goes on a child and this process can still print
    // and exit.
    const pid_t child = fork();
    // The raw call is the one the filter lets through; a normal exit makes others. It also skips
    // the flush of output buffered before the fork, which would otherwise appear twice.
    if (child == 0) PlaySteadily(ForbidSystemCalls, [] { syscall(SYS_exit, 0); });
    int status = 0;
    waitpid(child, &status, 0);
    // The status is 0 only if the child reached its own exit. A killed child can't tell how many
    // calls it would have made, hence "or more".
    isMet &= bench::Report("calls to the system in 1,000 steady frames", status == 0 ? 0 : 1, 0, "or more");
    return isMet;
}

}   // namespace

int main() {
    bool isMet = Tasks();
    isMet &= Events();
    isMet &= SteadyFrames();
    return isMet ? 0 : 1;
}
