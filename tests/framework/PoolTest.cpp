/*
 * Compares the two object pools by the order in which they call their creator's functions.
 * ObjectPool hands out the object returned last, MultiPlePool the one returned first under the
 * same key. In both, a second return of a parked object is ignored, and one that finds the pool
 * full is released and then destroyed.
 */
#include "framework/pool/MultiPlePool.h"
#include "framework/pool/ObjectPool.h"

#include <gtest/gtest.h>

#include <memory>

using namespace game;

namespace {

// Objects are numbers that note what happens to them; 0 is none.
struct PoolTest : testing::Test {
    std::string notes;
    int last = 0;

    void Note(const char* what, int object) { notes += fmt::format("{}{} ", what, object); }
    template <class... Key>
    PoolCalls<int, Key..., int> Calls() {
        // Numbers go up from 1, so a number shows whether an object is new or reused. Key is empty
        // for ObjectPool and a string_view for MultiPlePool, which puts the key before the value.
        return {.Create = [this](Key..., int) { return ++last; },
                .OnGet = [this](int& object, Key..., int value) { notes += fmt::format("get{}:{} ", object, value); },
                .Release = [this](int& object) { Note("back", object); },
                .OnDestroy = [this](int& object) { Note("gone", object); }};
    }
    std::string Take() { return std::exchange(notes, {}); }
};

}   // namespace

TEST_F(PoolTest, TheLastToComeBackLeavesFirst) {
    {
        ObjectPool<int, int> pool(Calls<>(), 2);
        const int a = pool.GetObject(7), b = pool.GetObject(8), c = pool.GetObject(9);
        EXPECT_EQ(Take(), "get1:7 get2:8 get3:9 ");
        pool.Recycle(a);
        pool.Recycle(b);
        pool.Recycle(b);
        pool.Recycle(c);   // the pool is full
        // The second return of 2 left no note. By then 1 and 2 filled the limit of two, so 3 was
        // released and destroyed at once.
        EXPECT_EQ(Take(), "back1 back2 back3 gone3 ");
        EXPECT_EQ(pool.GetObject(5), b);
        EXPECT_EQ(Take(), "get2:5 ");
    }
    // The pool destroys what is parked when it ends, here 1. Object 2 was handed out again and is
    // not touched.
    EXPECT_EQ(Take(), "gone1 ");

    // Without functions the pool has nothing to create with and gives a null pointer, but it still
    // keeps what is returned.
    ObjectPool<std::unique_ptr<int>> empty({});
    EXPECT_FALSE(empty.GetObject());
    empty.Recycle(std::make_unique<int>(3));
    EXPECT_EQ(*empty.GetObject(), 3);
}

TEST_F(PoolTest, EachKeyHasItsOwnAndTheFirstToComeBackLeavesFirst) {
    MultiPlePool<int, int> pool(Calls<std::string_view>(), 3);
    // An empty key gets 0 without creating anything, so the next object is number 1.
    EXPECT_EQ(pool.Get("", 0), 0);
    const int a = pool.Get("crab", 1), b = pool.Get("crab", 2), c = pool.Get("squid", 3), d = pool.Get("whale", 4);
    Take();
    pool.Release("crab", a);
    pool.Release("crab", b);
    pool.Release("crab", a);
    pool.Release("squid", c);
    pool.Release("whale", d);   // the pool is full
    // The limit of three counts all keys together: two crabs and a squid fill it, and the whale,
    // number 4, is destroyed.
    EXPECT_EQ(Take(), "back1 back2 back3 gone4 ");
    EXPECT_EQ(pool.GetAllWithKey("whale"), nullptr);
    EXPECT_EQ(pool.Get("crab", 5), a);
    EXPECT_EQ(pool.Get("crab", 6), b);
    // Both crabs are out again, so a new one is made. The parked squid belongs to another key and
    // is the one still counted.
    EXPECT_EQ(pool.Get("crab", 7), 5);
    EXPECT_EQ(pool.AllCount(), 1u);
    Take();
    pool.Release("crab", a);
    pool.Clear("crab");
    EXPECT_EQ(Take(), "back1 gone1 ");
    pool.ClearAll();
    EXPECT_EQ(Take(), "gone3 ");
    EXPECT_EQ(pool.AllCount(), 0u);
}
