#include "engine/core/collection/StableSort.h"

#include "engine/math/Random.h"

#include <gtest/gtest.h>

TEST(StableSort, ShortAndLongListsKeepEqualElementsInOrder) {
    engine::Rng random(1);
    for (int size : {0, 1, 2, 7, 32, 33, 100}) {
        std::vector<std::pair<int, int>> list;
        for (int index = 0; index < size; ++index) list.emplace_back(random.Range(0, 4), index);
        engine::StableSortBy(list, &std::pair<int, int>::first);
        EXPECT_TRUE(std::ranges::is_sorted(list)) << size;
    }
}
