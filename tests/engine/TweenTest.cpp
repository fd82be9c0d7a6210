/*
 * Checks the tweens that move a node or a number over time. Each test starts some, plays frames of
 * 0.1 s and compares the node's place and a text written by the callbacks. It covers delays,
 * competing tweens, killing, owners, repeats, sequences and paths. The numbers mostly follow from
 * linear easing, so they can be worked out by hand.
 */
#include "engine/core/task/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/tween/NodeTweens.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace engine;

namespace {

class TweenTest : public testing::Test {
protected:
    void Play(double seconds) {
        // Taking away 0.1 again and again leaves a tiny rest, which without the margin could play
        // one frame too many.
        for (double left = seconds; left > 1e-6; left -= 0.1) loop.Frame(0.1);
    }
    float X() const { return node.Position().x; }

    // Must stay before the node, which is created during the loop's life.
    Loop loop{Loop::Time::Virtual};
    Node& node = Scene::Create("node");
    std::string notes;
};

Task<> NoteEnd(Tween tween, std::string& notes) {
    const bool isOver = co_await Quiet(tween);
    notes += isOver ? "awaited;" : "cancelled;";
}

}   // namespace

TEST_F(TweenTest, StartsFromWhereItIsAfterTheDelayAndEndsExactly) {
    const Tween tween =
        TweenPosition(node, {10, 0, 0}, 0.4f).Delay(0.2f).Ease(EaseType::Linear).OnDone([&] { notes += "done;"; });
    const Tween eased = TweenScale(node, 0, 0.4f);
    Life life;
    Spawn(life, NoteEnd(tween, notes));
    // Moved during the delay: the tween must start from 6, not from the place it had when it was
    // made. Halfway it is then at 8.
    node.SetPosition({6, 0, 0});
    Play(0.2);
    EXPECT_FLOAT_EQ(X(), 6);
    EXPECT_FLOAT_EQ(node.LocalScale().x, 0.25f);   // quadratic ease-out: three quarters after half the time
    Play(0.2);
    EXPECT_FLOAT_EQ(X(), 8);
    EXPECT_EQ(notes, "");
    EXPECT_FALSE(eased);
    Play(0.2);
    // Compared exactly, because the end value is set and not merely approached.
    EXPECT_EQ(X(), 10);
    EXPECT_EQ(notes, "done;awaited;");
    EXPECT_FALSE(tween);
    EXPECT_EQ(Tween::Count(), 0);
}

TEST_F(TweenTest, OnTheSameValueTheLaterOneWins) {
    TweenPosition(node, {10, 10, 0}, 1).Ease(EaseType::Linear).OnDone([&] { notes += "old;"; });
    Play(0.2);
    TweenLocalPosition(node, Axis::X, 0, 0.2f);
    Play(0.8);
    // The later tween takes over x alone; the old one still brings y to 10 and reports its end.
    EXPECT_EQ(X(), 0);
    EXPECT_EQ(node.Position().y, 10);
    EXPECT_EQ(notes, "old;");
}

TEST_F(TweenTest, KillingStopsOrCompletes) {
    const auto start = [&] { return TweenPosition(node, {10, 0, 0}, 1).OnDone([&] { notes += "done;"; }); };
    Life life;
    const Tween stopped = start();
    Spawn(life, NoteEnd(stopped, notes));
    Play(0.1);
    // Leaves the node where it is and skips the done callback, but wakes the waiter at once.
    stopped.Kill();
    EXPECT_LT(X(), 5);
    EXPECT_EQ(notes, "cancelled;");
    const Tween completed = start();
    completed.Kill(true);
    // A second kill must not call back again.
    completed.Kill(true);
    EXPECT_EQ(X(), 10);
    EXPECT_EQ(notes, "cancelled;done;");
}

TEST_F(TweenTest, EndsWithItsTargetOrOwner) {
    Node& owner = Scene::Create("owner");
    Life life;
    Spawn(life, NoteEnd(TweenPosition(node, {10, 0, 0}, 1).OnDone([&] { notes += "done;"; }), notes));
    // A number has no node to end with, so an owner is named.
    Spawn(life, NoteEnd(TweenFloat(0, 1, 1, [&](float) { notes += "."; }).OwnedBy(owner), notes));
    Play(0.1);
    // From here on the fixture's node is gone and X() must not be called.
    Scene::DestroyNow(&node);
    Scene::DestroyNow(&owner);
    Play(0.1);
    EXPECT_EQ(notes, ".cancelled;cancelled;");
    EXPECT_EQ(Tween::Count(), 0);
}

TEST_F(TweenTest, RepeatsAndRunsWhileTheGameStandsStill) {
    Clock::SetTimeScale(0);
    TweenFloat(0, 1, 0.2f, [&](float v) { notes += v == 0 ? "0" : v == 1 ? "1" : "-"; }).Repeat(2).Unscaled();
    const Tween still = TweenPosition(node, {10, 0, 0}, 0.1f);
    Play(1);
    // Two repeats make three rounds of two frames. A round that ends with another to follow shows
    // the new start, 0, and just the last one shows 1.
    EXPECT_EQ(notes, "-0-0-1");
    EXPECT_TRUE(still);
    EXPECT_EQ(X(), 0);

    Clock::SetTimeScale(1);
    // With no duration and endless repeats, a frame must still come to an end.
    const Tween endless = TweenPosition(node, {10, 0, 0}, 0).Repeat(-1);
    Play(0.3);
    EXPECT_TRUE(endless);
    endless.Kill(true);
    EXPECT_FALSE(endless);
}

TEST_F(TweenTest, SequencesPlayStepByStepWithoutLosingTime) {
    const auto step = [&](float to) { return TweenPosition(node, {to, 0, 0}, 0.15f).Ease(EaseType::Linear); };
    const Tween all =
        TweenSequence({step(3).OnDone([&] { notes += "first;"; }), TweenPause(0.1f), step(0)}).OnDone([&] {
            notes += "all;";
        });
    Play(0.1);
    EXPECT_FLOAT_EQ(X(), 2);
    Play(0.1);
    EXPECT_EQ(X(), 3);
    EXPECT_EQ(notes, "first;");
    Play(0.1);
    // The first step ends at 0.15 s and the pause at 0.25, so at 0.3 the way back has run for 0.05
    // of its 0.15 s: 3 - 1 = 2. Time left over in a frame goes to the next step.
    EXPECT_NEAR(X(), 2, 1e-4);
    Play(0.1);
    EXPECT_EQ(X(), 0);
    EXPECT_EQ(notes, "first;all;");
    EXPECT_FALSE(all);

    const Tween lost = step(9);
    const Tween sequence = TweenSequence({step(3), lost});
    // A killed step must not leave its sequence waiting for ever.
    lost.Kill();
    Play(0.3);
    EXPECT_FALSE(sequence);
    EXPECT_EQ(notes, "first;all;");
    EXPECT_EQ(Tween::Count(), 0);
}

TEST_F(TweenTest, ARepeatedSequenceMovesEachTime) {
    const auto step = [&](float to) { return TweenPosition(node, {to, 0, 0}, 0.2f).Ease(EaseType::Linear); };
    const auto places = [&] {
        std::string seen;
        for (int i = 0; i < 8; ++i) {
            Play(0.1);
            seen += fmt::format("{:g} ", X());
        }
        return seen;
    };
    TweenSequence({step(4), step(8)}).Repeat(1);
    // The second round starts from 0 again and not from 8, where the first one ended.
    EXPECT_EQ(places(), "2 4 6 8 2 4 6 8 ");
    EXPECT_EQ(Tween::Count(), 0);

    node.SetLocalPosition({});
    TweenSequence({TweenSequence({step(4)}).Repeat(1)}).Repeat(1);
    // Two inner rounds in each of two outer ones make four.
    EXPECT_EQ(places(), "2 4 2 4 2 4 2 4 ");
    EXPECT_EQ(Tween::Count(), 0);
}

TEST_F(TweenTest, FollowsASmoothPathEvenly) {
    TweenAlong(node, {{4, 0, 0}, {8, 0, 0}}, 0.8f).Ease(EaseType::Linear);
    Play(0.2);
    // A quarter of the time covers a quarter of the 8 units. The small margin allows for the
    // curve, while the end is exact.
    EXPECT_NEAR(X(), 2, 0.01);
    Play(0.6);
    EXPECT_EQ(X(), 8);
}
