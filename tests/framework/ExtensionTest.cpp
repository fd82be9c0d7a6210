/*
 * Checks two helpers on small scene trees: GetDuration, which works out how long an effect plays
 * from its particles and animator, and ClearChildren. The first test changes one effect step by
 * step, so each expectation builds on the settings before it.
 */
#include "framework/extension/SceneObject_Extension.h"

#include "engine/anim/Animator.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "framework/FrameworkRun.h"

#include <gtest/gtest.h>

using namespace game;
using engine::Node;
using engine::ParticleValue;
using engine::Scene;

TEST(SceneObjects, EffectsTellHowLongTheyPlay) {
    FrameworkRun run;
    Node& effect = Scene::Create("effect");
    EXPECT_EQ(GetDuration(effect), -1);

    auto& sparks = Scene::Create("sparks", &effect).Add<engine::Particles>();
    sparks.Duration = 2;
    sparks.StartDelay = ParticleValue(0.5f, 1);
    sparks.StartLifetime = 0.3f;
    // The longest possible delay counts: 1 + 2 = 3. The lifetime of 0.3 ends within the duration
    // and adds nothing.
    EXPECT_EQ(GetDuration(effect), 3);
    sparks.Rate = 0;   // all at once
    // Without a rate only delay and lifetime matter: 1 + 0.3.
    EXPECT_EQ(GetDuration(effect), 1.3f);
    EXPECT_EQ(GetDuration(effect, {.IncludeChildren = false}), -1);

    // What never ends doesn't count, unless one pass is enough.
    auto& smoke = Scene::Create("smoke", &effect).Add<engine::Particles>();
    smoke.Loop = true;
    smoke.Duration = 9;
    EXPECT_EQ(GetDuration(effect), 1.3f);
    EXPECT_EQ(GetDuration(effect, {.AllowLoop = true}), 9);
    smoke.Object().SetShown(false);
    EXPECT_EQ(GetDuration(effect, {.AllowLoop = true}), 1.3f);
    EXPECT_EQ(GetDuration(effect, {.IncludeInactive = true, .AllowLoop = true}), 9);

    auto& animator = effect.Add<engine::Animator>();
    // The animator's answer replaces the 1.3 of the sparks, and -1 isn't the only negative result.
    EXPECT_EQ(GetDuration(effect), 0);
    animator.Animation = std::make_shared<engine::AnimationData>();
    EXPECT_EQ(GetDuration(effect), -0.1f);
}

TEST(SceneObjects, HiddenChildrenCanBeSpared) {
    FrameworkRun run;
    Node& board = Scene::Create("board");
    const engine::Ref<Node> shown = Scene::Create("shown", &board), hidden = Scene::Create("hidden", &board);
    hidden->SetShown(false);
    ClearChildren(board, true);
    // The references are read a frame later, once the removal has gone through.
    run.Frames(1);
    EXPECT_FALSE(shown);
    EXPECT_TRUE(hidden);
    ClearChildren(board);
    run.Frames(1);
    EXPECT_FALSE(hidden);
}
