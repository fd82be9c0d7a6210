/*
 * Pins the edge results of the number helpers against literal values: conversion from double to
 * int, saturating and wrapping integer arithmetic, and the blends. The tests share only the two
 * int limits below.
 */
#include "engine/math/Numbers.h"

#include <gtest/gtest.h>

using namespace engine;

constexpr int highest = std::numeric_limits<int>::max();
constexpr int lowest = std::numeric_limits<int>::min();

TEST(Numbers, FloatsBecomeIntsWithoutSurprises) {
    constexpr double infinite = std::numeric_limits<double>::infinity();
    // Fractions go toward zero and finite values beyond int stop at the nearer end, while both
    // infinities and NaN give the lowest int.
    const std::pair<double, int> cut[] = {
        {2.9, 2},         {-2.9, -2},       {2147483647.5, highest}, {2147483648.0, highest}, {-2147483648.5, lowest},
        {-1e300, lowest}, {1e300, highest}, {infinite, lowest},      {-infinite, lowest},     {std::nan(""), lowest},
        {3e38f, highest}};
    for (const auto& [value, expected] : cut) EXPECT_EQ(ToInt(value), expected) << value;

    // Halves go to the even neighbour: 2.5 gives 2, 3.5 gives 4.
    const std::pair<double, int> rounded[] = {{2.5, 2}, {3.5, 4}, {-2.5, -2}, {2.51, 3}, {-0.5, 0}, {1e20, highest}};
    for (const auto& [value, expected] : rounded) EXPECT_EQ(RoundEven(value), expected) << value;
}

TEST(Numbers, LargeSumsAndProductsStayDefined) {
    constexpr int64_t highest64 = std::numeric_limits<int64_t>::max();
    EXPECT_EQ(AddSaturated(highest64 - 1, 5), highest64);
    EXPECT_EQ(AddSaturated(-highest64, -5), std::numeric_limits<int64_t>::min());
    EXPECT_EQ(AddSaturated(highest64, -5), highest64 - 5);
    EXPECT_EQ(ClampToInt(5'000'000'000), highest);
    EXPECT_EQ(ClampToInt(-5'000'000'000), lowest);

    EXPECT_EQ(WrapShiftLeft(-1, 3), -8);
    EXPECT_EQ(WrapShiftLeft(1 << 28, 3), lowest);
    // 6,000,000,000 less 2^32, which is 4,294,967,296, leaves 1,705,032,704.
    EXPECT_EQ(WrapMultiply(2'000'000'000, 3), 1'705'032'704);
    EXPECT_EQ(WrapAdd(highest, 1), lowest);
}

TEST(Numbers, BlendsAndStepsStopAtTheirEnd) {
    EXPECT_EQ(Lerp(2, 4, 0.25f), 2.5f);
    EXPECT_EQ(Lerp(2, 4, 7), 4);
    EXPECT_EQ(SmoothStep(0, 2, 0.5f), 1);
    EXPECT_LT(SmoothStep(0, 2, 0.25f), 0.5f);
    // The step is a plain size; the target decides its sign.
    EXPECT_EQ(MoveToward(1, -5, 2), -1);
    EXPECT_EQ(MoveToward(1, 2, 5), 2);
}
