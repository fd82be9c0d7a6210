// Tasks, events and the empty frame.
#include "Ratio.h"

#include "engine/core/IntBus.h"
#include "engine/core/Loop.h"
#include "engine/core/Task.h"
#include "engine/core/TextBus.h"
#include "engine/core/Value.h"

#include <memory>

using namespace engine;

namespace {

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
    volatile bool isInverse = false;
    std::vector<std::unique_ptr<Asked>> asked;
    for (const auto& flag : flags)
        asked.push_back(isInverse ? std::make_unique<Inverse>(flag.get()) : std::make_unique<Flag>(flag.get()));
    const double look = bench::Median(200, 100, [&] {
        for (const auto& one : asked)
            if (one->IsOver()) std::puts("never");
    });
    const double waiting = bench::Median(200, 100, [&] { loop.Frame(0); });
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
    for (int id = 0; id < 200; ++id) others.push_back(ints.Add(id, [&](const Payload&) { ++heard; }));
    const double byId = bench::Median(200, 10000, [&] { ints.Send(150, message); });

    TextBus texts;
    for (int id = 0; id < 200; ++id)
        others.push_back(texts.Add(EventName(1000000 + id) + "AttributeChange_" + 4, [&](const Args&) { ++heard; }));
    const EventName name = EventName(1000100) + "AttributeChange_" + 4;
    const Args none;
    const double byName = bench::Median(200, 10000, [&] { texts.Notify(name, none); });
    bench::Keep(heard);

    std::printf("call %.2f ns, id %.2f ns, name %.2f ns\n", call, byId, byName);
    bool isMet = bench::Report("an event by id / a virtual call", byId / call, 5, "x");
    isMet &= bench::Report("an event by name key / a virtual call", byName / call, 5, "x");
    return isMet;
}

}   // namespace

int main() {
    const bool isMet = Tasks() & Events();
    return isMet ? 0 : 1;
}
