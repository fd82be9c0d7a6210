/*
 * Feeds raw finger and wheel events to an InputController and checks which gestures it announces
 * on the event bus. The fixture turns most events into short notes, which the tests compare as one
 * string, so order and repetition count too. Glide offsets are collected as numbers, because they
 * are compared with a tolerance.
 */
#include "framework/input/InputController.h"

#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "framework/FrameworkRun.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace game;
using engine::Input;
using engine::InputEvent;
using Kind = engine::InputEvent::Kind;

namespace {

// The screen is 1920 pixels high and shows 19.2 units: 100 pixels are one unit.
class Gestures : public testing::Test, public FrameworkRun {
protected:
    Gestures() {
        // Size is half the visible height: 2 * 9.6 = 19.2 units.
        camera.Size = 9.6f;
        engine::IntBus& bus = ZaveDedi::EventMgr();
        const auto hear = [&](auto event, auto handler) { _life.Keep(bus.Add(event, handler)); };
        hear(EventConfig::DownEvent, [](const DownEvent&) { Note("down"); });
        hear(EventConfig::UpEvent, [](const UpEvent& up) { Note(fmt::format("up{}", int(up.State))); });
        hear(EventConfig::LongPressEvent, [](const DownEvent&) { Note("long"); });
        // Movement is noted in world units: 40 pixels to the right read as move0.4.
        hear(EventConfig::MoveEvent,
             [](const MoveEvent& move) { Note(fmt::format("move{:.1f}", move.NewWPos.x - move.OldWPos.x)); });
        hear(EventConfig::ScaleEvent, [](const ScaleEvent& scale) { Note(fmt::format("scale{:.0f}", scale.Dis)); });
        hear(EventConfig::MultFingers, [] { Note("fingers"); });
        hear(EventConfig::MoveUpInertance, [this](const MoveUpInertance& glide) { glides.push_back(glide.Offset.x); });
    }

    // The events are fed before the frame runs, and the controller is updated after it, so that it
    // sees this frame's input and time. An empty list lets time pass with the fingers as they are.
    void Play(std::initializer_list<InputEvent> events, double seconds = 0.02) {
        for (const InputEvent& event : events) Input::Feed(event);
        loop.Frame(seconds);
        controller.Update();
    }

    engine::Camera& camera = engine::Scene::Create("camera").Add<engine::Camera>();
    InputController controller{camera};
    std::vector<float> glides;

private:
    engine::Life _life;
    engine::Subscription _input = engine::Loop::At(engine::Step::Events).Add([] { Input::BeginFrame(); });
};

}   // namespace

TEST_F(Gestures, TapAndLongPress) {
    Play({{Kind::Down, 0, {500, 500}}});
    Play({{Kind::Up, 0, {500, 500}}});
    EXPECT_EQ(TakeNotes(), "down up1");

    // Held for 0.2 seconds, the finger isn't yet a long press. Holding on brings more than one
    // note, and the number after up tells the endings apart: 1 for a tap, 2 after a drag, 3 after
    // a long press.
    Play({{Kind::Down, 0, {500, 500}}}, 0.1);
    Play({}, 0.1);
    EXPECT_EQ(TakeNotes(), "down");
    Play({{Kind::Move, 0, {502, 500}}}, 0.11);   // a trembling finger rests
    Play({}, 0.1);
    Play({{Kind::Up, 0, {502, 500}}});
    EXPECT_EQ(TakeNotes(), "long long up3");
}

TEST_F(Gestures, DragsAndGlides) {
    Play({{Kind::Down, 0, {500, 500}}});
    Play({{Kind::Move, 0, {540, 500}}});
    // The move must still be announced, though no speed can be had from dividing by zero seconds.
    Play({{Kind::Move, 0, {580, 500}}}, 0);   // no time has passed
    Play({}, 0.5);                            // moving once rules out a long press
    Play({{Kind::Up, 0, {580, 500}}});
    EXPECT_EQ(TakeNotes(), "down move0.4 move0.4 up2");
    for (int i = 0; i < 100; ++i) Play({});
    // 20 units a second to the right, ten times slower each second, until it rests.
    ASSERT_GT(glides.size(), 50u);
    EXPECT_LT(glides.size(), 70u);
    // The finger went 0.4 units in 0.02 seconds, which is 20 a second, and the offset points the
    // other way. The tolerance leaves room for a first step already slowed a little.
    EXPECT_NEAR(glides[0], -0.4f, 0.03f);
    // Fifty frames of 0.02 seconds make one second, hence a tenth.
    EXPECT_NEAR(glides[50], glides[0] / 10, 0.001f);
}

TEST_F(Gestures, ScalesWithTwoFingersOrTheWheel) {
    Play({{Kind::Down, 0, {500, 500}}, {Kind::Down, 1, {600, 500}}});
    Play({{Kind::Move, 1, {650, 500}}});
    Play({{Kind::Move, 1, {700, 500}}});
    Play({{Kind::Down, 2, {700, 900}}});
    Play({{Kind::Up, 2, {700, 900}}});
    Play({{Kind::Move, 1, {900, 500}}});   // measured anew after the third finger
    // Six frames give six times fingers but one scale: from 150 to 200 pixels apart is 50, noted
    // as 5. The jump from 200 to 400 stays silent.
    EXPECT_EQ(TakeNotes(), "fingers fingers fingers scale5 fingers fingers fingers");
    Play({{Kind::Up, 0, {500, 500}}, {Kind::Up, 1, {900, 500}}});
    // Lets the lifted fingers go and drops their notes, so that only the wheel is heard below.
    Play({});
    TakeNotes();
    Play({InputEvent{.What = Kind::Wheel, .Notches = -1}});
    EXPECT_EQ(TakeNotes(), "scale-10");
}
