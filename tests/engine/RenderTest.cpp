/*
 * Draws small worlds into a canvas and reads single pixels back, so sorting, placement and masks
 * are judged by the colour that ends up on top. The fixture holds a virtual-time loop and a camera
 * at z = -10. Sprites are looked at without running a frame, because At draws the whole world anew
 * on each call; particles and floating texts need loop.Frame to move on.
 */
#include "engine/core/task/Loop.h"
#include "engine/render/Camera.h"
#include "engine/render/FloatingTexts.h"
#include "engine/render/Particles.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/WorldContent.h"
#include "engine/render/WorldView.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr Color red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255};

SpritePtr Square(Color color, int pixels = 100) {
    return std::make_shared<const Sprite>(MakeImage(Pixels(pixels, pixels, Premultiplied(color))),
                                          Rect{0, 0, float(pixels), float(pixels)});
}

class RenderTest : public testing::Test {
protected:
    RenderTest() { camera.Object().SetPosition({0, 0, -10}); }

    SpriteRenderer& Show(Color color, Vector3 place, int order = 0, Node* parent = nullptr) {
        Node& object = Scene::Create("sprite", parent);
        object.SetPosition(place);
        SpriteRenderer& sprite = object.Add<SpriteRenderer>();
        sprite.Sprite = Square(color);
        sprite.SortingOrder = order;
        return sprite;
    }
    // The colour at a place of the world; 10 units are 100 pixels.
    Color At(float x, float y) {
        Canvas canvas(100, 100);
        canvas.Begin(Black);
        DrawWorld(canvas);
        canvas.Finish();
        // Rows count downward while y goes up, hence the minus: (2, 3) is column 70, row 20.
        return canvas.Result().At(int(50 + x * 10), int(50 - y * 10));
    }

    Loop loop{Loop::Time::Virtual};
    Camera& camera = Scene::Create("camera").Add<Camera>();
};

}   // namespace

TEST_F(RenderTest, DrawsByLayerOrderDepthAndAge) {
    SortingLayer::SetAll({"Back", "Default", "Combat"});
    SpriteRenderer& first = Show(red, {0, 0, 0});
    SpriteRenderer& second = Show(green, {0, 0, 0});
    // With layer, order and depth equal, the younger sprite lies on top.
    EXPECT_EQ(At(0, 0), green);
    second.Object().SetPosition({0, 0, 1});   // further away
    EXPECT_EQ(At(0, 0), red);
    // The order outweighs depth, and the layer below outweighs the order.
    second.SortingOrder = 1;
    EXPECT_EQ(At(0, 0), green);
    first.Layer = SortingLayer("Combat");
    EXPECT_EQ(At(0, 0), red);
    first.Layer = SortingLayer("Back");
    EXPECT_EQ(At(0, 0), green);
    second.SetEnabled(false);
    EXPECT_EQ(At(0, 0), red);
    // A hosted object is left out of the world's drawing, and second is disabled, so only the
    // background remains.
    first.Object().SetHosted(true);
    camera.Background = blue;
    EXPECT_EQ(At(0, 0), blue);
}

TEST_F(RenderTest, AGroupIsDrawnAsOne) {
    Node& group = Scene::Create("group");
    Show(red, {0, 0, 0}, 5, &group);
    Show(green, {0, 0, 0}, 1);
    EXPECT_EQ(At(0, 0), red);
    // From here the child's order of 5 counts only within the group, whose own order loses to
    // green's 1.
    SortingGroup& sorting = group.Add<SortingGroup>();
    EXPECT_EQ(At(0, 0), green);
    sorting.SetEnabled(false);
    EXPECT_EQ(At(0, 0), red);
}

TEST_F(RenderTest, PlacesFollowTheCameraAndYGoesUp) {
    SpriteRenderer& sprite = Show(red, {2, 3, 0});
    // Covers x 1.5 to 2.5 and y 2 to 4; the quarter turn below makes that x 1 to 3 and y 2.5 to
    // 3.5.
    sprite.SetSize({1, 2});
    EXPECT_EQ(At(2, 3.8f), red);
    EXPECT_EQ(At(2.8f, 3), Black);
    sprite.Object().SetAngles({0, 0, 90});
    EXPECT_EQ(At(2.8f, 3), red);
    camera.Object().SetPosition({2, 3, -10});
    EXPECT_EQ(At(0, 0), red);

    const ScreenPoint point = camera.WorldToScreen({3, 3, 0});
    // One unit right of the camera is 192 pixels, as 10 units fill a height of 1920.
    EXPECT_FLOAT_EQ(point.x, 540 + 192);
    EXPECT_FLOAT_EQ(point.y, 960);
    EXPECT_NEAR(camera.ScreenToWorld(point).x, 3, 1e-4);
    // With perspective the way back depends on depth, so the screen point has to carry it.
    camera.IsOrthographic = false;
    EXPECT_NEAR(camera.ScreenToWorld(camera.WorldToScreen({4, 5, 7})).y, 5, 1e-4);
}

TEST_F(RenderTest, MasksShowOnlyInsideOrOnlyOutside) {
    SpriteRenderer& sprite = Show(red, {0, 0, 0});
    sprite.SetSize({6, 6});
    for (const float x : {-1.f, 1.f}) {
        Node& object = Scene::Create("mask");
        object.SetPosition({x, 0, 0});
        object.Add<SpriteMask>().Shape = Square(White);
    }
    // The first two places lie under one mask each, the third on the sprite but outside both.
    const auto look = [&] { return std::array{At(-1, 0), At(1, 0), At(2, 2)}; };
    EXPECT_EQ(look(), (std::array{red, red, red}));
    sprite.Masked = MaskUse::Inside;
    EXPECT_EQ(look(), (std::array{red, red, Black}));
    sprite.Masked = MaskUse::Outside;
    EXPECT_EQ(look(), (std::array{Black, Black, red}));
}

TEST_F(RenderTest, ParticlesComeFlyAndGo) {
    Particles& sparks = Scene::Create("sparks").Add<Particles>();
    // Hidden while the settings change, since showing it again starts a new run that uses them.
    sparks.Object().SetShown(false);
    sparks.Rate = 10;
    sparks.Duration = 0.5f;
    sparks.StartLifetime = 0.3f;
    sparks.StartDelay = 0.1f;
    sparks.Object().SetShown(true);
    const auto play = [&](int frames) {
        for (int i = 0; i < frames; ++i) loop.Frame(0.05);
        return sparks.Count();
    };
    EXPECT_EQ(play(2), 0);
    EXPECT_GT(play(5), 1);
    // By now 1.35 s have passed, more than the delay, duration and lifetime together, 0.9 s.
    EXPECT_EQ(play(20), 0);
    EXPECT_FALSE(sparks.IsPlaying());
    sparks.Object().SetShown(false);
    sparks.Object().SetShown(true);
    EXPECT_TRUE(sparks.IsPlaying());

    // After a long sleep of the computer they go on where they were.
    sparks.Rate = 1000;
    sparks.IsUnscaled = true;
    // At this rate eight hours would ask for 28.8 million particles, so the limit has to hold.
    loop.Frame(8 * 3600);
    EXPECT_LE(play(1), sparks.MostAtOnce);
    sparks.IsUnscaled = false;

    // A burst comes once a pass, also when it begins at once.
    sparks.Rate = sparks.StartDelay = 0;
    sparks.Burst = 3;
    sparks.Restart();
    EXPECT_EQ(play(2), 3);
}

TEST_F(RenderTest, ATrailHasNoGapsInSlowFrames) {
    Particles& trail = Scene::Create("trail").Add<Particles>();
    trail.IsInWorld = true;
    trail.Rate = 100;
    // Without speed or size the bounds measure only where particles were born.
    trail.StartSpeed = trail.StartSize = 0;
    const auto lengthAfterMovingTo = [&](float x) {
        trail.Object().SetPosition({x, 0, 0});
        loop.Frame(0.05);
        return trail.Bounds().Size().x;
    };
    // The first frame must not draw a streak from the origin to 7.
    EXPECT_EQ(lengthAfterMovingTo(7), 0);   // where it begins
    EXPECT_NEAR(lengthAfterMovingTo(8), 1, 1e-4);
    // Shorter than a frame, so no particle of an earlier frame widens the bounds. The last move
    // gives 100 * 0.05 = 5 particles over 5 units, and five points one apart span 4.
    trail.StartLifetime = 0.04f;
    trail.Restart();
    lengthAfterMovingTo(8);
    EXPECT_NEAR(lengthAfterMovingTo(13), 4, 1e-4);   // five, one unit apart
}

TEST_F(RenderTest, FloatingTextsFadeAndReturnToTheirPool) {
    AddWorldContent();
    const TemplatePtr damage = Template::Read(R"({"Name": "Damage", "Components": [
        {"Is": "TextMesh", "Tint": "#ff0000"}, {"Is": "FloatingText", "Duration": 0.1}]})",
                                              "damage");
    FloatingTexts::Prewarm(damage, 2);
    // Counted once the pool is filled: the three spawns below, with at most two texts alive, must
    // create no further object.
    const int objects = Scene::ObjectCount();
    FloatingText* first = FloatingTexts::Spawn(damage, {1, 0, 0}, "-5", green);
    ASSERT_TRUE(first);
    EXPECT_EQ(first->Object().Get<TextMesh>()->Tint, green);
    EXPECT_NE(FloatingTexts::Spawn(damage, {}, "-7"), first);
    // 0.15 s outlast the duration of 0.1, so both texts are back in the pool.
    for (int i = 0; i < 3; ++i) loop.Frame(0.05);
    EXPECT_FALSE(first->Object().Shown());
    const FloatingText* again = FloatingTexts::Spawn(damage, {}, "-9");
    // A reused text takes the template's tint again, not the green of an earlier spawn.
    EXPECT_EQ(again->Object().Get<TextMesh>()->Tint, red);
    EXPECT_EQ(Scene::ObjectCount(), objects);
}
