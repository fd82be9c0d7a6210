/*
 * Checks the random source from two sides: seeded runs must repeat draw for draw, and large
 * samples must match the expected odds. The statistical tests use fixed seeds too, so they give
 * the same result on each run, and a failure there means that the numbers changed, not bad luck.
 */
#include "engine/math/Random.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <limits>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <tuple>
#include <vector>

using engine::Rng;

namespace {

std::vector<int> Draws(Rng& random) {
    std::vector<int> draws(20);
    for (int& draw : draws) draw = random.Range(0, 1'000'000);
    return draws;
}

}   // namespace

TEST(Random, ASeededRunRepeats) {
    const auto run = [] {
        // One call resets the shared generator, the seeds of new Rng objects, the ids and the
        // guids.
        engine::SeedRun(7);
        Rng own;
        return std::tuple(Draws(engine::SharedRandom()), Draws(own), engine::NewId(), engine::NewGuid());
    };
    const auto first = run();
    EXPECT_EQ(run(), first);
    EXPECT_NE(std::get<0>(first), std::get<1>(first));
    EXPECT_EQ(std::get<2>(first), 1'000'000);
    EXPECT_EQ(engine::NewId(), 1'000'001);

    engine::SeedRun(8);
    EXPECT_NE(Draws(engine::SharedRandom()), std::get<0>(first));
}

TEST(Random, EffectsChangeNoOtherDraw) {
    engine::SeedRun(7);
    const std::vector<int> first = Draws(*std::make_unique<Rng>());
    engine::SeedRun(7);
    // Made between the seeding and the plain Rng below: if effects used up a seed from the run,
    // that Rng would draw other numbers.
    Rng effect = Rng::ForEffects(), other = Rng::ForEffects();
    EXPECT_NE(Draws(effect), Draws(other));
    EXPECT_EQ(Draws(*std::make_unique<Rng>()), first);
}

// Recorded runs and shared seeds rely on these very numbers.
TEST(Random, NumbersNeverChangeBetweenVersions) {
    Rng random(42);
    EXPECT_EQ(random.Bits(), 1546998764402558742u);
    EXPECT_EQ(random.Bits(), 6990951692964543102u);
}

TEST(Random, RangesKeepTheirEnds) {
    Rng random(1);
    std::set<int> seen;
    for (int i = 0; i < 200; ++i) seen.insert(random.Range(-2, 2));
    // The upper end is left out, so 2 never comes.
    EXPECT_EQ(seen, (std::set{-2, -1, 0, 1}));
    EXPECT_EQ(random.Range(5, 5), 5);
    // A reversed range gives its first argument, as an empty one does.
    EXPECT_EQ(random.Range(5, 1), 5);
    // The width here, 2^32 - 1, does not fit an int.
    const int widest = random.Range(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
    EXPECT_LT(widest, std::numeric_limits<int>::max());

    for (int i = 0; i < 1000; ++i) {
        // Unlike ints, floats take their ends in either order.
        const float either = random.Range(0.3f, 0.1f);
        EXPECT_TRUE(either >= 0.1f && either <= 0.3f) << either;
        EXPECT_LE(random.InDisc().Length(), 1.f);
        EXPECT_NEAR(random.Direction().Length(), 1, 1e-5);
    }
}

TEST(Random, EveryNumberIsAsLikely) {
    Rng random(3);
    std::array<int, 10> ints{};
    std::array<int, 10> units{};
    for (int i = 0; i < 100'000; ++i) {
        ++ints[size_t(random.Range(0, 10))];
        // Keeps the index in the array should the product round up to 10.
        ++units[std::min(size_t(random.Unit() * 10), size_t(9))];
    }
    // Five standard deviations.
    for (int count : ints) EXPECT_NEAR(count, 10'000, 475);
    // The deviation is sqrt(100,000 * 0.1 * 0.9), about 95.
    for (int count : units) EXPECT_NEAR(count, 10'000, 475);
}

TEST(Random, WeightsSteerTheChoice) {
    Rng random(4);
    struct Case {
        std::vector<int> weights;
        std::set<int> possible;
    };
    // No weights give 0, and without a positive weight the last index wins. Negative weights count
    // as zero beside positive ones. The last sum, 4,000,000,000, exceeds int.
    const std::vector<Case> cases{{{}, {0}},
                                  {{0, 0, 0}, {2}},
                                  {{-3, -1}, {1}},
                                  {{-5, 10}, {1}},
                                  {{5, 0, 3, -8, 1}, {0, 2, 4}},
                                  {{2'000'000'000, 2'000'000'000}, {0, 1}}};
    for (const Case& each : cases) {
        std::set<int> drawn;
        for (int i = 0; i < 200; ++i) drawn.insert(random.Weighted(each.weights));
        EXPECT_EQ(drawn, each.possible);
    }
    int heavier = 0;
    for (int i = 0; i < 10'000; ++i) heavier += random.Weighted(std::array{1, 3});
    // Five deviations again: sqrt(10,000 * 0.75 * 0.25) is about 43.
    EXPECT_NEAR(heavier, 7500, 220);
}

TEST(Random, ShufflingReachesEveryOrder) {
    Rng random(5);
    std::map<std::vector<int>, int> orders;
    for (int i = 0; i < 6000; ++i) {
        std::vector cards{1, 2, 3};
        random.Shuffle(cards);
        ++orders[cards];
    }
    EXPECT_EQ(orders.size(), 6u);
    // The deviation is about 29, so 150 leaves just over five.
    for (const auto& [order, count] : orders) EXPECT_NEAR(count, 1000, 150);
}

TEST(Random, GuidsHaveTheirForm) {
    std::set<std::string> guids;
    for (int i = 0; i < 100; ++i) guids.insert(engine::NewGuid());
    EXPECT_EQ(guids.size(), 100u);
    // Copied, because elements of a set are const and the digits are overwritten below.
    for (std::string guid : guids) {
        EXPECT_EQ(guid[14], '4');
        const auto isDigit = [](char c) { return std::string_view("0123456789abcdef").find(c) != std::string::npos; };
        std::replace_if(guid.begin(), guid.end(), isDigit, 'x');
        EXPECT_EQ(guid, "xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx");
    }
}
