/*
 * Plays a small state machine, read from JSON, on a guard with a body as its child, and checks
 * movement, events and unusual texts. Parameters set on the animator are looked at in the next
 * frame, which may change the state. Each call of the fixture's Play runs one frame and returns
 * the events heard in it.
 */
#include "engine/anim/Animator.h"

#include "engine/assets/Assets.h"
#include "engine/core/task/Loop.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/WorldContent.h"
#include "engine/scene/ComponentKinds.h"
#include "engine/scene/Scene.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Clip events reach this component through the operation name "Hear". The values under "With"
// become the arguments in order, so ["step", 1] adds "step1 ".
class Listener : public Component {
public:
    std::string Heard;
    void Hear(std::string what, int count) { Heard += what + std::to_string(count) + " "; }
};

class AnimatorTest : public testing::Test {
protected:
    AnimatorTest() {
        // The kinds, the operation and the body's renderer come before the animation, whose clips
        // refer to them by name.
        AddWorldContent();
        ComponentKinds::AddOperation("Hear", &Listener::Hear);
        body.Add<SpriteRenderer>();
        animator.Animation = AnimationData::Read(text, "guard");
        animator.SetEnabled(false);
        animator.SetEnabled(true);
    }
    std::string Play(double seconds) {
        loop.Frame(seconds);
        return std::exchange(listener.Heard, {});
    }

    // Idle comes first and is where the animator begins. It has no tracks, so nothing in it holds
    // the body where Walk moved it. Hit has no length and can be reached from any state.
    static constexpr const char* text = R"({
        "Clips": [
            {"Name": "Idle", "Length": 0.05, "Loop": true, "Events": [{"Time": 0.02, "Call": "Hear", "With": ["step", 1]}]},
            {"Name": "Walk", "Length": 1, "Loop": true,
             "Tracks": [{"Object": "body", "Set": "Position.y", "Curve": [[0, 1], [1, 2]]},
                        {"Object": "body", "Set": "SpriteRenderer.Alpha", "Curve": [[0, 0], [1, 1]]}]},
            {"Name": "Hit", "Length": 0, "Events": [{"Time": 0, "Call": "Hear", "With": ["hit", 2]}]}],
        "Parameters": {"Walks": false, "Hit": "Trigger"},
        "States": [
            {"Name": "Idle", "Clip": "Idle", "Next": [{"To": "Walk", "When": {"Walks": true}}]},
            {"Name": "Walk", "Clip": "Walk", "Speed": 2, "Next": [{"To": "Idle", "When": {"Walks": false}}]},
            {"Name": "Hit", "Clip": "Hit", "Next": [{"To": "Idle", "AtEnd": true}]}],
        "Anywhere": [{"To": "Hit", "When": {"Hit": true}}]
    })";

    // Virtual time lets a test pass hours in one frame without waiting. The order of the members
    // counts: the body needs its parent, and both components need the object.
    Loop loop{Loop::Time::Virtual};
    Node& object = Scene::Create("guard");
    Node& body = Scene::Create("body", &object);
    Listener& listener = object.Add<Listener>();
    Animator& animator = object.Add<Animator>();
};

}   // namespace

TEST_F(AnimatorTest, MovesWhatItsClipsNameAndSetsItBack) {
    animator.SetBool("Walks", true);
    // No such parameter is declared, and setting it must not disturb the other.
    animator.SetBool("Flies", true);
    Play(0.01);
    EXPECT_EQ(animator.State(), "Walk");
    // At speed 2, 0.1 s of play is 0.2 s of the clip, so y is 1.2 on the curve from 1 to 2 and
    // Alpha is 0.2.
    Play(0.1);
    EXPECT_NEAR(body.LocalPosition().y, 1.2f, 1e-4);
    EXPECT_NEAR(body.Get<SpriteRenderer>()->Alpha, 0.2f, 1e-4);
    animator.SetBool("Walks", false);
    Play(0.1);
    EXPECT_EQ(animator.State(), "Idle");
    EXPECT_EQ(body.LocalPosition().y, 0);
    EXPECT_EQ(body.Get<SpriteRenderer>()->Alpha, 1);
}

TEST_F(AnimatorTest, EventsComeOncePerPassAlsoInLongFrames) {
    EXPECT_EQ(Play(0.01), "");
    EXPECT_EQ(Play(0.01), "step1 ");
    EXPECT_EQ(Play(0.01), "");
    // The clip has run for 0.03 s and now goes on to 0.13 s. With a length of 0.05 s, the event at
    // 0.02 s comes again at 0.07 s and 0.12 s, hence twice.
    EXPECT_EQ(Play(0.1), "step1 step1 ");
    animator.IsUnscaled = true;
    // Eight hours hold 576,000 passes of this clip. At six characters per event, fewer than 167
    // may be reported.
    EXPECT_LT(Play(8 * 3600).size(), 1000u);   // the computer has slept
    animator.IsUnscaled = false;
    animator.SetTrigger("Hit");
    Play(0.01);
    EXPECT_EQ(animator.State(), "Hit");
    EXPECT_EQ(Play(0.01), "hit2 ");   // an animation without length passes them in its first frame
    EXPECT_EQ(animator.State(), "Idle");
    // The trigger is used up by the change of state it caused; otherwise Hit would start again at
    // once.
    EXPECT_FALSE(animator.GetBool("Hit"));
}

TEST_F(AnimatorTest, NoLoopIsTooShortOrTooFastForAFrame) {
    ExpectLog("short:1: expected a length of at least 0.001, since the clip loops");
    // A loop this short would need a practically endless number of passes per frame. The text is
    // reported, and the animator must still get through a frame with the result.
    animator.Animation = AnimationData::Read(R"({"Clips": {"Spin": {"Length": 1e-30, "Loop": true}}})", "short");
    Play(0.1);
    // The length is allowed here, but the speed leads to the same flood of passes, and the frame
    // has to end all the same.
    animator.Animation = AnimationData::Read(
        R"({"Clips": {"Spin": {"Length": 0.2, "Loop": true}}, "States": [{"Name": "Spin", "Speed": 1e30}]})", "fast");
    Play(0.1);
    EXPECT_EQ(animator.State(), "Spin");
}

TEST_F(AnimatorTest, AnotherTextReplacesClipsOfItsBase) {
    ExpectLog("captain:2: expected the name of a state");
    // Has to be registered before the next text is read, which names it as its base.
    Assets::AddBuiltIn("guard.animation.json", text);
    const AnimationPtr captain = AnimationData::Read(R"({"Base": "guard", "Clips": [{"Name": "Idle", "Length": 3}],
        "Anywhere": [{"To": "Fly"}]})",
                                                     "captain");
    ASSERT_TRUE(captain);
    const auto overrides = captain->Overrides();
    // One entry for each of the three clips of the base, in its order. Own is null where the
    // base's clip stays in use. The unknown state "Fly" is reported but does not spoil the rest of
    // the text.
    ASSERT_EQ(overrides.size(), 3u);
    EXPECT_EQ(overrides[0].Own->Length, 3);
    EXPECT_EQ(overrides[1].Own, nullptr);
    animator.Animation = captain;
    animator.Play("Idle");
    // The state comes from the base, but its length is that of the replacing clip: 3 instead of
    // 0.05.
    EXPECT_EQ(animator.StateLength(), 3);
}
