/*
 * Checks how raw input events become the state that a frame sees. Feed hands events over and
 * BeginFrame, run at the loop's Events step, takes them in, so a test feeds, runs a frame and then
 * asks. A press and its release are spread over frames, which keeps quick taps visible.
 */
#include "engine/app/Run.h"
#include "engine/core/task/Loop.h"
#include "engine/input/Input.h"

#include <gtest/gtest.h>

using namespace engine;
using Kind = InputEvent::Kind;

namespace {

struct InputTest : testing::Test {
    Loop loop{Loop::Time::Virtual};
    // Declared after the loop it subscribes to, and so ended before it.
    Subscription events = Loop::At(Step::Events).Add([] { Input::BeginFrame(); });

    void Frame() { loop.Frame(1.0 / 60); }
    static void Finger(Kind what, int id, float x = 0) {
        Input::Feed({.What = what, .Pointer = id, .Position = {x, 0}});
    }
};

// Told in one go, as after a slow frame.
TEST_F(InputTest, NoTapIsLostHoweverFastItComes) {
    // Six events in one go take four frames: Down has a frame to itself, while Move and Up share
    // the next one, so the position goes from 10 to 30.
    for (int tap = 0; tap < 2; ++tap) {
        Finger(Kind::Down, 1, 10);
        Finger(Kind::Move, 1, 20);
        Finger(Kind::Up, 1, 30);
    }
    for (int tap = 0; tap < 2; ++tap) {
        Frame();
        EXPECT_TRUE(Input::PointerWentDown() && Input::IsPointerHeld() && !Input::PointerWentUp());
        EXPECT_EQ(Input::PointerPosition().x, 10);
        Frame();
        EXPECT_TRUE(!Input::PointerWentDown() && !Input::IsPointerHeld() && Input::PointerWentUp());
        EXPECT_EQ(Input::PointerPosition().x, 30);
    }
    Frame();
    // PointerWentUp holds for one frame, then the queue is empty.
    EXPECT_FALSE(Input::PointerWentUp());
    EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(InputTest, TheFirstFingerStaysThePrimaryPointer) {
    Finger(Kind::Down, 1, 100);
    Finger(Kind::Down, 2, 200);
    Frame();
    Finger(Kind::Move, 2, 250);
    Frame();
    ASSERT_EQ(Input::Touches().size(), 2u);
    // A finger without news becomes Still, here in the frame after its Down.
    EXPECT_EQ(Input::Touches()[0].Phase, TouchPhase::Still);
    EXPECT_EQ(Input::Touches()[1].Phase, TouchPhase::Moved);
    EXPECT_EQ(Input::PointerPosition().x, 100);

    Finger(Kind::Up, 1, 100);
    Frame();
    EXPECT_TRUE(Input::PointerWentUp());
    Frame();
    EXPECT_FALSE(Input::IsPointerHeld());   // the second finger doesn't take its place
    EXPECT_EQ(Input::Touches().size(), 1u);
}

TEST_F(InputTest, TheMouseIsAPointerButNoTouch) {
    Finger(Kind::Move, Input::MouseId, 5);
    // Both events fit in one frame, since a move doesn't hold back the press after it.
    Finger(Kind::Down, Input::MouseId, 7);
    Frame();
    EXPECT_TRUE(Input::PointerWentDown());
    EXPECT_EQ(Input::Pointers().size(), 1u);
    EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(InputTest, KeysRepeatWhileHeldButGoDownOnce) {
    Input::Feed({.What = Kind::KeyDown, .Button = Key::Backspace});
    Frame();
    EXPECT_TRUE(Input::WentDown(Key::Backspace));
    // A second KeyDown without a KeyUp is a repeat: the key counts as typed again but doesn't go
    // down again.
    Input::Feed({.What = Kind::KeyDown, .Button = Key::Backspace});
    Input::Feed({.What = Kind::Text, .Letters = "é"});
    Frame();
    EXPECT_FALSE(Input::WentDown(Key::Backspace));
    EXPECT_TRUE(Input::IsHeld(Key::Backspace));
    EXPECT_EQ(Input::TypedKeys().size(), 1u);
    EXPECT_EQ(Input::TypedText(), "é");
}

}   // namespace
