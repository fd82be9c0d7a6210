/*
 * Checks the ways to deliver events and how they differ. IntBus calls the newest handler first and
 * logs a handler's error, while TextBus calls the oldest first and lets the error reach the
 * sender. EventTable is compared with a std::map under many changes, and Dispatcher adds a filter
 * and a delay in game time. Handlers stay subscribed while their Subscription lives, so the tests
 * keep it in a variable.
 */
#include "engine/core/event/Dispatcher.h"
#include "engine/core/event/IntBus.h"
#include "engine/core/event/TextBus.h"
#include "engine/core/task/Loop.h"
#include "engine/core/value/Value.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

#include <map>
#include <stdexcept>

using namespace engine;

namespace {

struct ItemsFly {
    int num = 0;
};
constexpr EventId<ItemsFly> gold{701}, diamonds{702};
constexpr EventId<> one{1}, two{2};

// A call that must not compile would break the build if written out; as a concept it becomes a
// plain false.
template <class Event, class... Payload>
concept CanSend = requires(IntBus bus, Event event, Payload... payload) {
    bus.Send(event, payload...);
};
static_assert(CanSend<EventId<ItemsFly>, ItemsFly> && !CanSend<EventId<ItemsFly>, std::string>);
static_assert(!CanSend<EventId<ItemsFly>> && !CanSend<EventId<>, ItemsFly>);

}   // namespace

TEST(IntBus, CallsTheNewestFirstAndEachWithWhatItTakes) {
    IntBus bus;
    std::string notes;
    // A handler may leave out the payload of its event, as this one does.
    auto a = bus.Add(gold, [&] { notes += "a"; });
    const auto b = bus.Add(gold, [&](const ItemsFly& fly) { notes += std::to_string(fly.num); });
    bus.Send(gold, {5});
    bus.Send(diamonds, {6});
    EXPECT_EQ(notes, "5a");
    a.End();
    bus.Send(gold, {7});
    EXPECT_EQ(notes, "5a7");
}

TEST(IntBus, AnErrorEndsOnlyItsHandlerAndACircleOfSendersEnds) {
    ExpectLog("broken");
    ExpectLog("inside each other");
    IntBus bus;
    int calls = 0;
    const auto first = bus.Add(one, [&] { ++calls; });
    // Added last and therefore called first, so the count of 1 shows that its error didn't keep
    // the older handler from running.
    const auto second = bus.Add(one, [] { throw std::runtime_error("broken"); });
    bus.Send(one);
    EXPECT_EQ(calls, 1);
    const auto circle = bus.Add(two, [&] { ++calls, bus.Send(two); });
    bus.Send(two);
    // One call from before plus 100 nested ones: the bus stops the circle at that depth and logs
    // it.
    EXPECT_EQ(calls, 101);
}

TEST(TextBus, AWalkSeesTheHandlersThatWereThereWhenItBegan) {
    TextBus bus;
    std::string notes;
    std::vector<Subscription> kept;
    // Declared before it is filled, so that the handler can end its own subscription.
    Subscription self;
    self = bus.Add("E", [&](const Args&) {
        notes += "s";
        self.End();
    });
    kept.push_back(bus.Add("E", [&](const Args&) {
        notes += "a";
        // The size is 1 during the first walk alone, so "b" is added once. That walk doesn't call
        // it; the second one does, giving "ab" after "sa".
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
        // Both leave during the walk, but in different ways: End lets the current walk still call
        // the handler, while giving up the Subscription prevents even that.
        removed.End();
        destroyed = {};
        // The nested walk begins after both have left, so it calls this handler alone and adds
        // nothing between the brackets. The outer walk then goes on to "r".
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
    // The limits matter because INT32_MIN has no positive counterpart, so writing its digits can't
    // start by negating it.
    for (const int id : {0, 7, 1000123, -12, INT32_MIN, INT32_MAX})
        EXPECT_EQ(EventName(id) + "AttributeChange_" + 4, EventName(std::to_string(id) + "AttributeChange_4"));
    EXPECT_FALSE(EventName("ab") == EventName("ba"));
}

TEST(EventTable, KeepsItsKeysThroughAddingAndRemoving) {
    // Declared first and so destroyed last, after the subscriptions that refer to it.
    EventTable<int> table;
    std::map<uint64_t, Subscription> subscriptions;
    std::map<uint64_t, int> heard;
    uint64_t random = 1;
    for (int i = 0; i < 20000; ++i) {
        random = random * 6364136223846793005ull + 1;
        // The product wraps at 64 bits by design, and the top 9 bits give keys from 0 to 511. Few
        // keys and many steps make adding and removing alternate often.
        const uint64_t key = random >> 55;
        if (subscriptions.contains(key))
            subscriptions.erase(key);
        else
            subscriptions.emplace(key, table.Add(key, [&heard, key](int) { ++heard[key]; }));
        if (i % 1000) continue;
        heard.clear();
        for (uint64_t k = 0; k < 512; ++k) table.CallOldestFirst(k, 0);
        // A key has at most one handler, so the number of keys heard must equal the number
        // subscribed.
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
    // Half a second of the loop's time: one frame of 0.1 is too early, and six reach 0.6, which
    // leaves room for rounding.
    dispatcher.Send("TrapFinished", "1000001", nullptr, 0.5);
    loop.Frame(0.1);
    EXPECT_EQ(calls, 1);
    for (int i = 0; i < 5; ++i) loop.Frame(0.1);
    EXPECT_EQ(calls, 2);
}
