#include "engine/math/Curve.h"
#include "engine/math/Easing.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <numbers>

using namespace engine;

TEST(Curve, PassesItsKeysAndHoldsItsEnds) {
    const Curve curve({{2, 10, 0, 0}, {0, 0, 0, 0}, {1, 4, 4, 6}});
    const std::pair<float, float> points[] = {{-1, 0}, {0, 0}, {1, 4}, {2, 10}, {9, 10}, {0.5f, 1.5f}};
    for (const auto& [time, value] : points) EXPECT_FLOAT_EQ(curve.Evaluate(time), value) << time;
    EXPECT_NEAR((curve.Evaluate(1.001f) - curve.Evaluate(1)) / 0.001f, 6, 0.05);
    EXPECT_EQ(curve.Keys().front().time, 0);
}

TEST(Curve, OddKeysStillGiveValues) {
    for (const Curve& ramp : {Curve(), Curve({{5, 5, 0, 0}})}) {
        EXPECT_EQ(ramp.Evaluate(0.25f), 0.25f);
        EXPECT_EQ(ramp.Evaluate(7), 1);
    }
    constexpr float infinite = std::numeric_limits<float>::infinity();
    const Curve steps({{0, 1, 0, infinite}, {1, 2, 0, 0}, {1, 3, 0, 0}, {2, 3, 0, 0}});
    EXPECT_EQ(steps.Evaluate(0.99f), 1);
    EXPECT_EQ(steps.Evaluate(1), 3);
}

TEST(Easing, EveryKindRunsFromStartToEnd) {
    for (int kind = int(EaseType::Linear); kind <= int(EaseType::Custom); ++kind) {
        EXPECT_NEAR(Ease(EaseType(kind), 0, 2), 0, 1e-5) << kind;
        EXPECT_NEAR(Ease(EaseType(kind), 2, 2), 1, 1e-5) << kind;
        EXPECT_EQ(Ease(EaseType(kind), 0, 0), 1) << kind;
        for (float time = 0; time < 2; time += 0.01f)
            ASSERT_LT(std::abs(Ease(EaseType(kind), time + 0.01f, 2) - Ease(EaseType(kind), time, 2)), 0.2f)
                << kind << " jumps at " << time;
    }
}

TEST(Easing, KindsHaveTheirShapes) {
    struct Case {
        EaseType type;
        float time;
        float done;
    };
    const Case cases[] = {
        {EaseType::SineIn, 0.5f, 0.292893f},
        {EaseType::SineInOut, 0.25f, 0.146447f},
        {EaseType::QuadIn, 0.5f, 0.25f},
        {EaseType::QuadOut, 0.5f, 0.75f},
        {EaseType::QuadInOut, 0.75f, 0.875f},
        {EaseType::CubicOut, 0.5f, 0.875f},
        {EaseType::QuartIn, 0.5f, 0.0625f},
        {EaseType::QuintInOut, 0.25f, 0.015625f},
        {EaseType::ExpoIn, 0.5f, 0.03125f},
        {EaseType::ExpoOut, 0.5f, 0.96875f},
        {EaseType::CircIn, 0.6f, 0.2f},
        {EaseType::BackIn, 0.5f, -0.0876975f},
        {EaseType::BackInOut, 0.25f, -0.0996818f},
        {EaseType::BounceOut, 0.5f, 0.765625f},
        {EaseType::BounceIn, 0.5f, 0.234375f},
        {EaseType::Linear, -0.25f, -0.25f},
        {EaseType(-4), 0.5f, 0.75f},
        {EaseType(32), 0.5f, 0.75f},
    };
    for (const Case& each : cases)
        EXPECT_NEAR(Ease(each.type, each.time), each.done, 1e-5) << int(each.type) << " at " << each.time;

    // With an amplitude of 1 and the usual period, computed by hand from the standard equation.
    EXPECT_NEAR(Ease(EaseType::ElasticOut, 0.1f, 1, 1), 1.25f, 1e-5);
    EXPECT_NEAR(Ease(EaseType::ElasticIn, 0.9f, 1, 0), -0.25f, 1e-5);
    EXPECT_NEAR(Ease(EaseType::ElasticOut, 0.1f),
                1 + 0.5 * (1.70158 * std::sin(2 * std::numbers::pi / 3 - std::asin(1 / 1.70158))), 1e-5);
}
