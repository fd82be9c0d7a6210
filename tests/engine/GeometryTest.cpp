/*
 * Checks vectors, angles in degrees, rotations and Bezier curves with numbers that can be worked
 * out by hand. The cases lean on the edges: zero lengths, the seam at 360 degrees, rotations that
 * point straight up, and steps or blends beyond their goal. Results with rounding go through
 * ExpectNear.
 */
#include "engine/math/Bezier.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

void ExpectNear(Vector3 actual, Vector3 expected, float tolerance = 1e-4f) {
    // The distance between the points is judged, so the tolerance covers all three axes together.
    EXPECT_LT(Distance(actual, expected), tolerance)
        << "(" << actual.x << ", " << actual.y << ", " << actual.z << ") instead of (" << expected.x << ", "
        << expected.y << ", " << expected.z << ")";
}

}   // namespace

TEST(Geometry, TinyVectorsHaveNoDirectionAndNearPointsAreEqual) {
    EXPECT_EQ((Vector2{3, 4}).Normalized(), (Vector2{0.6f, 0.8f}));
    // The limit lies near 1e-5: 9e-6 counts as no length and gives a zero vector, while 1.1e-5
    // still gives a direction of length 1.
    EXPECT_EQ((Vector2{9e-6f, 0}).Normalized().Length(), 0);
    EXPECT_EQ((Vector3{0, 0, 9e-6f}).Normalized().Length(), 0);
    EXPECT_EQ((Vector2{1.1e-5f, 0}).Normalized().x, 1);

    // Vector equality has a tolerance too: a difference of 5e-6 is equal and one of 2e-5 is not.
    EXPECT_TRUE((Vector3{1, 2, 3} == Vector3{1, 2, 3.000005f}));
    EXPECT_FALSE((Vector3{1, 2, 3} == Vector3{1, 2, 3.00002f}));
}

TEST(Geometry, MovingTowardAPointNeverPassesIt) {
    // The way is 5 long, so 2.5 reaches its middle, and 9 stops at the goal.
    EXPECT_EQ(MoveToward(Vector2{0, 0}, Vector2{3, 4}, 2.5f), (Vector2{1.5f, 2}));
    EXPECT_EQ(MoveToward(Vector2{0, 0}, Vector2{3, 4}, 9), (Vector2{3, 4}));
    // No way is left, so there is no direction to divide out, and even a negative step stays put.
    EXPECT_EQ(MoveToward(Vector2{3, 4}, Vector2{3, 4}, -1), (Vector2{3, 4}));
    // Height is ignored: 3 and 4 give 5 whatever z is.
    EXPECT_EQ(PlaneDistance({0, 0, 50}, {3, 4, -7}), 5);
}

TEST(Geometry, AnglesGrowCounterClockwise) {
    EXPECT_FLOAT_EQ(AngleTo({1, 1}, {1, 3}), 90);
    EXPECT_FLOAT_EQ(AngleTo({0, 0}, {1, -1}), -45);
    EXPECT_EQ(AngleOf({0, 0}), 0);
    EXPECT_EQ(DirectionOf(90), (Vector2{0, 1}));
    EXPECT_EQ(Turned({2, 0}, 180), (Vector2{-2, 0}));
    EXPECT_EQ((Vector2{1, 0}).Perpendicular(), (Vector2{0, 1}));

    EXPECT_FLOAT_EQ(AngleBetween({1, 0}, {0, -5}), 90);
    EXPECT_EQ(AngleBetween({1, 0}, {0, 0}), 0);
    EXPECT_EQ(FullTurn(-90), 270);
    // As a float, 360 - 1e-9 rounds to 360, which lies outside the range from 0 up to but not
    // including 360, so it must become 0.
    EXPECT_EQ(FullTurn(-1e-9f), 0);
    // The plain difference is -340; going through 0 takes 20.
    EXPECT_EQ(ShortestTurn(350, 10), 20);
    EXPECT_EQ(ShortestTurn(10, 350), -20);
}

TEST(Geometry, RotationsTurnAndCombine) {
    ExpectNear(Rotation::AboutZ(90).Turn({2, 0, 5}), {0, 2, 5});
    // The axis needn't have length 1, and a zero axis gives no turn at all.
    ExpectNear(Rotation::AboutAxis({0, 3, 0}, 90).Turn({1, 0, 0}), {0, 0, -1});
    ExpectNear(Rotation::AboutAxis({}, 90).Turn({1, 0, 0}), {1, 0, 0});

    // The right factor turns first: y goes to z, which the turn about z leaves alone. The other
    // order would give (-1, 0, 0).
    const Rotation turn = Rotation::AboutZ(90) * Rotation::AboutAxis({1, 0, 0}, 90);
    ExpectNear(turn.Turn({0, 1, 0}), {0, 0, 1});
    ExpectNear(turn.Inverse().Turn(turn.Turn({1, 2, 3})), {1, 2, 3});
}

TEST(Geometry, AnglesOfARotationReadBack) {
    for (const Vector3 angles :
         {Vector3{0, 0, 270}, {10, 20, 30}, {300, 200, 100}, {0, 180, 0}, {90, 40, 0}, {270, 40, 0}})
        ExpectNear(Rotation::FromAngles(angles).Angles(), angles, 1e-2f);
    // Straight up, only the sum of the two others counts.
    const Vector3 turned = Rotation::FromAngles({90, 50, 20}).Turn({1, 2, 3});
    // Other angles may come back for the same rotation here, so the test compares where a point
    // ends up.
    ExpectNear(Rotation::FromAngles(Rotation::FromAngles({90, 50, 20}).Angles()).Turn({1, 2, 3}), turned, 1e-2f);
}

TEST(Geometry, BlendingTakesTheShorterWay) {
    const auto blend = [](float from, float to, float t) {
        return Blend(Rotation::AboutZ(from), Rotation::AboutZ(to), t).Angles().z;
    };
    EXPECT_NEAR(blend(10, 50, 0.25f), 20, 1e-3);
    // Halfway over 0 is 10; averaging the numbers would give 190.
    EXPECT_NEAR(blend(350, 30, 0.5f), 10, 1e-3);
    EXPECT_NEAR(blend(20, 20, 0.5f), 20, 1e-3);
    // A blend beyond 1 stays at its end.
    EXPECT_NEAR(blend(10, 50, 3), 50, 1e-3);
}

TEST(Geometry, BezierPointsEndAtTheEnd) {
    const auto middle = [](std::vector<Vector3> controls) {
        // The start isn't among the points, so the first of two lies at half the curve and the
        // second at its end.
        return BezierPoints({0, 0, 0}, controls, {8, 0, 0}, 2)[0];
    };
    ExpectNear(middle({}), {4, 0, 0});
    ExpectNear(middle({{4, 8, 0}}), {4, 4, 0});
    // Weights at the half are 1/8, 3/8, 3/8 and 1/8, so y is 3 + 3 = 6 and x is 3 + 1 = 4.
    ExpectNear(middle({{0, 8, 0}, {8, 8, 0}}), {4, 6, 0});
    const std::vector<Vector3> one = BezierPoints({0, 0, 0}, {{4, 8, 0}}, {8, 0, 0}, 1);
    ASSERT_EQ(one.size(), 1u);
    ExpectNear(one[0], {8, 0, 0});
}
