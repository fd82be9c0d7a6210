#include "engine/core/Dispatcher.h"
#include "engine/core/IntBus.h"
#include "engine/core/Loop.h"
#include "engine/core/TextBus.h"
#include "engine/core/Value.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

#include <map>
#include <stdexcept>

using namespace engine;

namespace {

struct ItemsFly {
    int num = 0;
};
struct Other {};

}   // namespace

TEST(IntBus, CallsTheNewestFirstAndEachWithWhatItTakes) {
    IntBus bus;
    std::string notes;
    const auto a = bus.Add(701, [&] { notes += "a"; });
    const auto b = bus.Add(701, [&](const ItemsFly& fly) { notes += std::to_string(fly.num); });
    auto c = bus.Add(701, [&](const ItemsFly* fly) { notes += fly ? "c" : "none"; });
    bus.Send(701, ItemsFly{5});
    bus.Send(702, ItemsFly{5});
    bus.Send(701);
    bus.Send(701, Other());
    EXPECT_EQ(notes, "c5anoneanonea");
    c.End();
    bus.Send(701);
    EXPECT_EQ(notes, "c5anoneanoneaa");
}

TEST(IntBus, AnErrorEndsOnlyItsHandlerAndACircleOfSendersEnds) {
    ExpectLog("broken");
    ExpectLog("inside each other");
    IntBus bus;
    int calls = 0;
    const auto first = bus.Add(1, [&] { ++calls; });
    const auto second = bus.Add(1, [] { throw std::runtime_error("broken"); });
    bus.Send(1);
    EXPECT_EQ(calls, 1);
    const auto circle = bus.Add(2, [&] { ++calls, bus.Send(2); });
    bus.Send(2);
    EXPECT_EQ(calls, 101);
}

TEST(TextBus, AWalkSeesTheHandlersThatWereThereWhenItBegan) {
    TextBus bus;
    std::string notes;
    std::vector<Subscription> kept;
    Subscription self;
    self = bus.Add("E", [&](const Args&) {
        notes += "s";
        self.End();
    });
    kept.push_back(bus.Add("E", [&](const Args&) {
        notes += "a";
        if (kept.size() == 1) kept.push_back(bus.Add("E", [&](const Args&) { notes += "b"; }));
    }));
    bus.Notify("E");
    EXPECT_EQ(notes, "sa");
    bus.Notify("E");
    EXPECT_EQ(notes, "saab");
    bus.Clear();
    bus.Notify("E");
    bus.Notify("");
    EXPECT_EQ(notes, "saab");
}

TEST(TextBus, OneThatIsRemovedMeanwhileIsStillCalledButNotAfterItsOwner) {
    TextBus bus;
    std::string notes;
    Subscription removed, destroyed;
    const auto first = bus.Add("E", [&](const Args&) {
        removed.End();
        destroyed = {};
        if (notes.empty()) notes += "(", bus.Notify("E"), notes += ")";
    });
    removed = bus.Add("E", [&](const Args&) { notes += "r"; });
    destroyed = bus.Add("E", [&](const Args&) { notes += "d"; });
    bus.Notify("E");
    EXPECT_EQ(notes, "()r");
    bus.Notify("E");
    EXPECT_EQ(notes, "()r");
}

TEST(TextBus, AnErrorReachesTheSenderAndTheRestIsNotCalled) {
    TextBus bus;
    int calls = 0;
    const auto first = bus.Add("E", [](const Args&) { throw std::runtime_error("x"); });
    const auto second = bus.Add("E", [&](const Args&) { ++calls; });
    EXPECT_THROW(bus.Notify("E"), std::runtime_error);
    EXPECT_EQ(calls, 0);
}

TEST(TextBus, ANameInPartsIsTheSameAsItsText) {
    for (const int id : {0, 7, 1000123, -12, INT32_MIN, INT32_MAX})
        EXPECT_EQ(EventName(id) + "AttributeChange_" + 4, EventName(std::to_string(id) + "AttributeChange_4"));
    EXPECT_FALSE(EventName("ab") == EventName("ba"));
}

TEST(EventTable, KeepsItsKeysThroughAddingAndRemoving) {
    EventTable<int> table;
    std::map<uint64_t, Subscription> subscriptions;
    std::map<uint64_t, int> heard;
    uint64_t random = 1;
    for (int i = 0; i < 20000; ++i) {
        random = random * 6364136223846793005ull + 1;
        const uint64_t key = random >> 55;
        if (subscriptions.contains(key))
            subscriptions.erase(key);
        else
            subscriptions.emplace(key, table.Add(key, [&heard, key](int) { ++heard[key]; }));
        if (i % 1000) continue;
        heard.clear();
        for (uint64_t k = 0; k < 512; ++k) table.CallOldestFirst(k, 0);
        EXPECT_EQ(heard.size(), subscriptions.size());
        EXPECT_EQ(table.Keys(), subscriptions.size());
    }
}

TEST(Dispatcher, ReachesExactlyTypeAndFilterAndWaitsInGameTime) {
    Loop loop(Loop::Time::Virtual);
    Dispatcher dispatcher;
    int calls = 0;
    const auto handler = dispatcher.Add("TrapFinished", "1000001", [&](const auto&) { ++calls; });
    dispatcher.Send("TrapFinished", "1000002");
    dispatcher.Send("MsgWaveEnd", "1000001");
    EXPECT_EQ(calls, 0);
    dispatcher.Send("TrapFinished", "1000001");
    EXPECT_EQ(calls, 1);
    dispatcher.Send("TrapFinished", "1000001", nullptr, 0.5);
    loop.Frame(0.1);
    EXPECT_EQ(calls, 1);
    for (int i = 0; i < 5; ++i) loop.Frame(0.1);
    EXPECT_EQ(calls, 2);
}
