#include "engine/core/Callback.h"
#include "engine/core/collection/OrderedMap.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

using engine::OrderedMap;
using engine::OrderedSet;

namespace {
using Texts = std::vector<std::string>;
}

TEST(OrderedMap, InsertionTakesThePlaceFreedLast) {
    OrderedMap<std::string, int> map{{"a", 1}, {"b", 2}, {"c", 3}, {"d", 4}};
    EXPECT_TRUE(map.Remove("b"));
    EXPECT_TRUE(map.Remove("d"));
    EXPECT_FALSE(map.Remove("d"));
    map.Set("a", 10);   // replacing keeps the place
    EXPECT_TRUE(map.Add("e", 5));
    EXPECT_FALSE(map.Add("e", 50));
    EXPECT_EQ(map.Keys(), (Texts{"a", "c", "e"}));
    map["f"] = 6;
    map["g"] = 7;
    EXPECT_EQ(map.Keys(), (Texts{"a", "f", "c", "e", "g"}));
    EXPECT_EQ(map.Values(), (std::vector{10, 6, 3, 5, 7}));
}

TEST(OrderedMap, EntriesKeepTheirAddressWhileTheMapGrows) {
    OrderedMap<int, std::string> map;
    const std::string* first = &map.Set(7, "seven");
    for (int i = 100; i < 5000; ++i) map.Add(i, std::to_string(i));
    for (int i = 100; i < 5000; i += 2) map.Remove(i);
    OrderedMap<int, std::string> moved = std::move(map);
    EXPECT_EQ(moved.Find(7), first);
    EXPECT_EQ(*moved.Find(4999), "4999");
    EXPECT_EQ(moved.Find(4998), nullptr);
    EXPECT_EQ(moved.size(), 2451u);
    EXPECT_TRUE(map.empty());   // and usable again
    map.Add(1, "one");
    EXPECT_EQ(map.Get(1), "one");
    EXPECT_EQ(map.Get(2, "none"), "none");
}

TEST(OrderedMap, CopiesAreIndependentAndKeepTheOrder) {
    OrderedMap<int, std::vector<int>> map{{3, {3}}, {1, {1}}, {2, {2}}};
    map.Remove(3);
    map.Add(9, {9});
    OrderedMap<int, std::vector<int>> copy = map;
    EXPECT_EQ(copy, map);
    copy.Find(1)->push_back(5);
    EXPECT_NE(copy, map);
    copy = map;
    copy.clear();
    EXPECT_EQ(Keys(map), (std::vector{9, 1, 2}));
    EXPECT_TRUE(copy.Keys().empty());
}

TEST(OrderedMap, AnItemThatAddsToItsMapWhileItLeavesDoesNoHarm) {
    struct Item {
        engine::Callback<void()> OnEnd;
        ~Item() {
            if (OnEnd) OnEnd();
        }
    };
    OrderedMap<int, std::unique_ptr<Item>> map;
    for (int i = 0; i < 4; ++i) map.Add(i, std::make_unique<Item>());
    (*map.Find(2))->OnEnd = [&] { map.Add(20, nullptr); };
    map.Remove(2);
    EXPECT_EQ(map.Keys(), (std::vector{0, 1, 3, 20}));
}

TEST(OrderedSet, FollowsTheSameOrder) {
    OrderedSet<std::string> set{"x", "y", "x", "z"};
    set.Remove("x");
    EXPECT_TRUE(set.Add("w"));
    EXPECT_FALSE(set.Add("w"));
    EXPECT_TRUE(set.Has("w"));
    EXPECT_EQ(set.Keys(), (Texts{"w", "y", "z"}));
}
