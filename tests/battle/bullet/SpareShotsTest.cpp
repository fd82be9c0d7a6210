// What shots, patterns and markers offer although no template uses it yet.
#include "ShotBench.h"
#include "battle/bullet/PhysicsShots.h"
#include "battle/bullet/PooledWarnings.h"
#include "battle/bullet/SpreadPattern.h"
#include "engine/anim/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"

namespace skill_test {
namespace {

using engine::Node;
using engine::SpriteRenderer;
using engine::Vector2;

// Belongs inside a FireBullet. The speed of 0 keeps the shots where they appear, so they can be
// counted, and the rate of 12 means one every 12 frames.
const std::string StillShot = R"("Shot": {"ShotSpindrift": {}}, "ShotSpeed": 0, "ShotRate": 12)";

// Counts the shots and removes them, so each call tells how many were fired since the last. The
// list is copied first, because discarding changes what the game holds.
size_t TakeShots() {
    const std::vector<ShotBase*> shots = ShotBench::Shots();
    for (ShotBase* shot : shots) shot->Discard();
    return shots.size();
}

float TurnedFrom(const Node& node, float angle) { return std::abs(engine::ShortestTurn(TurnOf(node), angle)); }

TEST(SpareShots, ASpikeHurtsAndSetsOffItsOwnersParts) {
    ShotBench game;
    auto& part = engine::Scene::Create("Spikes", game.Hero.EntityObj.Get()).Add<engine::Animator>();
    // A created node has no animation, so the part borrows the hero's, which has the "attack"
    // state expected below.
    part.Animation = game.Hero.EntityObj->AllBelow<engine::Animator>().front()->Animation;
    const MonsterEntity& monster = game.DummyAt(0);
    game.Step(0.5s);
    game.Launch(game.Gun(R"("ShotSpike": {})" + Trigger));
    game.Step(0.1s);
    EXPECT_EQ(part.State(), "attack");
    EXPECT_EQ(Loss(monster), 100);
}

TEST(SpareShots, AMissilesFlameJumpsOutWithEachPush) {
    ShotBench game;
    const engine::Ref<ShotBase> shot = game.Launch(game.Gun(R"("ShotHomingInertial": {"BurstFrequency": 20},
        "/Flame": {"SpriteRenderer": {}, "BlastMissile": {"Frames": ["fx_aim"], "blastOffset": -1}})"));
    const Node& flame = *shot->Object().Child("Flame");
    int jumps = 0, framesOut = 0;
    // Pushes come every 20 frames, so 58 frames hold those at 20 and 40 and stop just short of the
    // third at 60.
    for (int frame = 0; frame < 58; ++frame) {
        const float before = flame.LocalPosition().x;
        game.Frame();
        jumps += flame.LocalPosition().x < before;
        // The exact comparison works because the flame is set to its blastOffset of -1 and doesn't
        // glide there. It stays out for 7 frames after each push, 14 in total.
        framesOut += flame.LocalPosition().x == -1;
    }
    EXPECT_EQ(std::pair(jumps, framesOut), std::pair(2, 2 * 7));
    EXPECT_EQ(flame.Get<SpriteRenderer>()->SortingOrder, shot->sortOrder - 1);
}

TEST(SpareShots, ALuckyShotBouncesOnWithoutLosingDamage) {
    ShotBench game;
    game.Row.HurtType = int(BulletHurtType::MaxCatapultCount);
    // Takes a quarter off the damage of bounces, in ten-thousandths: a hit of 100 would drop to
    // 75. The lucky shot has to escape this.
    Set(game.Hero, AttrType::CatapultDmgInc, -2500);
    // With 100000 life neither monster can die, so the shot has two targets to bounce between for
    // the whole second.
    const MonsterEntity &first = game.DummyAt(1, 0, 100000), &second = game.DummyAt(1, 1.5f, 100000);
    game.Fire(game.Gun(R"("ShotNonPhysics": {"ProbabilityCatapult": 10000})" + Trigger));
    game.Step(1s);
    EXPECT_GE(Loss(second), 100);
    // Remainders can't be negative here, so their sum is 0 only if both losses are whole multiples
    // of 100. A single bounce at 75 would show.
    EXPECT_EQ(Loss(first) % 100 + Loss(second) % 100, 0);
}

TEST(SpareShots, AShapeCanReboundFromTheScreenAndMissItsEmitter) {
    // The using line makes inherited members public, so that the test can call them directly.
    struct Shape : ShotBase {
        using ShotBase::IsEmitterDestroyedOnce, ShotBase::PerformScreenRebound;
    };
    ShotBench game;
    Shape& shot = engine::Scene::Create("Shot").Add<Shape>();
    // The first rebound turns the shot to the left. The second also asks to be counted and is
    // refused, so the direction stays at -1. The third isn't counted and may turn it back to 1.
    const std::pair<bool, float> rebounds[] = {{true, -1}, {true, -1}, {false, 1}};   // only one may count
    for (const auto& [isCounted, direction] : rebounds) {
        shot.PerformScreenRebound({1, 0}, isCounted);
        EXPECT_NEAR(shot.Trajectory.x, direction, 0.001);
    }

    shot.Emitter = engine::Scene::Create("Point");
    // The question is answered with true just once: not while the emitter lives, then on the first
    // call after its end, and not again.
    EXPECT_FALSE(shot.IsEmitterDestroyedOnce());
    engine::Scene::DestroyNow(shot.Emitter.Get());
    EXPECT_TRUE(shot.IsEmitterDestroyedOnce());
    EXPECT_FALSE(shot.IsEmitterDestroyedOnce());
}

TEST(SpareShots, ManyBulletsSlowTheGameDownToALimit) {
    ShotBench game;
    GlobalShotManager& shots = GlobalShotManager::Instance();
    shots.EmulateCPUThrottle = true;
    shots.MaxBulletUntilThrottle = 10;
    shots.ThrottlePerBullet = 0.01f;
    shots.MaxThrottle = 0.4f;
    // With 30 bullets, 20 are over the threshold of 10, so 20 * 0.01 = 0.2 comes off the time
    // scale. With 500 it would be 4.9, held at the limit of 0.4. Exactly 10 costs nothing, and a
    // negative count must not speed the game up.
    for (const auto& [bullets, timeScale] : {std::pair(10, 1.f), {30, 0.8f}, {500, 0.6f}, {-3, 1.f}}) {
        // Sets the counter directly instead of firing shots; the frame after it carries the result
        // to the clock.
        shots.ActiveBullets = bullets;
        game.Frame();
        EXPECT_FLOAT_EQ(engine::Clock::TimeScale(), timeScale) << bullets;
    }
}

TEST(SparePatterns, FireWhileTheirKeyIsHeldOrForAWhileAfterIt) {
    using Kind = engine::InputEvent::Kind;
    // WhileHeld is expected between key down and key up, Afterwards once the key is up. An
    // Automatic pattern stays silent in both, because its fire type waits for input.
    const struct {
        const char* Command;
        bool WhileHeld, Afterwards;
    } cases[] = {{"Manual", true, false}, {"ManualAutoHold", true, true}, {"Automatic", false, false}};
    ShotBench game;
    engine::Clock::SetTimeScale(0.25f);   // so most frames have no physics step
    for (const auto& each : cases) {
        NewBulletGroup& group =
            game.Group(StillShot + R"(, "fireType": "Input")", R"("FireCommand": ")" + std::string(each.Command) + '"');
        game.Step(0.2s);
        for (const Kind kind : {Kind::KeyDown, Kind::KeyUp}) {
            engine::Input::Feed({.What = kind, .Button = engine::Key::Space});
            game.Step(1.6s);
            // Taking the shots after each phase keeps those fired while the key was held out of
            // the count after its release.
            EXPECT_EQ(TakeShots() > 0, kind == Kind::KeyDown ? each.WhileHeld : each.Afterwards) << each.Command;
        }
        // A group left alive would react to the key in the next case as well.
        engine::Scene::DestroyNow(&group.Object());
    }
}

TEST(SparePatterns, AMasterCommandsThePatternsBelowIt) {
    ShotBench game;
    // The master has no emitter settings for a shot of its own; the gun is in the wing below it.
    // The shots counted therefore show that the master's trigger reaches the lower pattern.
    Node& master = game.Make(R"({"SpreadPattern": {"Master": true, "FreezeEdits": true, "FireCommand": "Automatic"},
        "/Wing": {"Base": "Models/BulletGroup/Shared/Single", "/Pattern/Emitter/Point": {"FireBullet": {)" +
                             StillShot + "}}}}");
    // The second false shows that the wing stops with its master, not just that it waits for him.
    for (const bool isTriggered : {false, true, false}) {
        master.Get<SpreadPattern>()->TriggerAutoFire = isTriggered;
        game.Step(0.6s);
        // 0.6 s are 36 frames, and at one shot every 12 frames that makes 3.
        EXPECT_EQ(TakeShots(), isTriggered ? 3u : 0u);
    }
}

TEST(SparePatterns, ToolsSetTheRateForACountAndTurnTheShip) {
    ShotBench game;
    NewBulletGroup& group = game.Group(StillShot, R"("ShootDuation": 1000, "ParentRotation": 30)");
    FireBullet& script = *group.Object().AllBelow<FireBullet>().front();
    for (const auto& [count, rate] : {std::pair(1, 1000), {3, 28}, {6, 8}}) {
        script.BulletCount = count;
        script.OnBulletCountChanged(1000);
        EXPECT_EQ(script.ShotRate, rate) << count;
    }

    Node& ship = engine::Scene::Create("Ship");
    // The group needs its parent first: the call turns the node above the group, and the ship is
    // what must end up at 30 degrees.
    group.Object().SetParent(&ship);
    group.Object().AllBelow<SpreadPattern>().front()->ApplyParentRotation();
    EXPECT_LT(TurnedFrom(ship, 30), 0.1);
}

TEST(SpareWarnings, ASkillsRectangleCoversItsRadius) {
    // The row below gets only a pointer to this and a length, so the array has to outlive the
    // bench. Declared first, it is destroyed last.
    const float radius[] = {2};
    ShotBench game;
    Node& object = game.Make(R"({"EarlyWarning": {"WarningType": "Rectange"},
        "SpriteRenderer": {"Sprite": "fx_aim", "DrawnSize": 3}})");
    EarlyWarning& marker = *object.Get<EarlyWarning>();
    marker.Show(*game.Skill);
    EXPECT_EQ(object.LocalScale().x, 1) << "without a radius";

    // Hidden and shown again, since the radius takes effect when the marker is shown.
    marker.Hide();
    game.Row.WarningRadius = {radius, 1};
    marker.Show(*game.Skill);
    EXPECT_FLOAT_EQ(object.LocalScale().y, 1.1f);
    EXPECT_EQ(object.Position().Plane(), game.Hero.Position().Plane());
}

TEST(SpareWarnings, APooledLaneKeepsItsAimAndABeamFollowsItsTarget) {
    ShotBench game;
    MonsterEntity& target = game.DummyAt(0, 3);
    WarningPool& pool = WarningPool::Instance();
    auto& lane = dynamic_cast<SprintWarning&>(
        *pool.Get({EarlyWarningType::Sprint, game.Hero, target, "Effects/Warning/Sprint", 1, {4.f}}));
    // Aims straight up while the target is there. The second aim below, at the target's new place,
    // must not move the lane any more.
    lane.SetTargetPos(game.Hero.Position() + Vector3{0, 3, 0});

    // Registered under the name that Get asks for next, so it has to come first. Mid is the part
    // that stretches, and TrackEffect marks the beam's far end.
    engine::Assets::AddBuiltIn("Beam.template.json",
                               R"({"/Mid": {"SpriteRenderer": {"Sprite": "fx_line"}}, "/TrackEffect": {}})");
    const Node& beam = pool.Get({EarlyWarningType::TrackLaser, game.Hero, target, "Beam", 1})->Object();
    game.Step(0.1s);
    // Moves the target after both markers are shown, which sets them apart: the lane keeps its
    // line and length of 4, while the beam's end and length must follow.
    target.EntityObj->SetPosition(MiddleCell + Vector3{2, 0, 0});
    lane.SetTargetPos(target.Position());
    game.Step(0.1s);

    EXPECT_NEAR(lane.Object().Get<SpriteRenderer>()->Size().x * lane.Object().LocalScale().x, 4, 0.01);
    EXPECT_LT(TurnedFrom(lane.Object(), game.Hero.EntityObj->LocalScale().x > 0 ? -90 : 90), 1);
    EXPECT_LT(PlaneDistance(beam.Child("TrackEffect")->Position(), target.HitPoint()), 0.01);
    EXPECT_NEAR(beam.Child("Mid")->Get<SpriteRenderer>()->Size().x, PlaneDistance(beam.Position(), target.HitPoint()),
                0.01);
}

TEST(SpareHitObjects, ABoxGrowsAfterItsDelayAndAFlaggedSpriteHides) {
    ShotBench game;
    const Node& object = game.Make(R"({"BoxCollider": {}, "SpriteRenderer": {},
        "BoxRepelTrigger": {"EnableTrigger": true, "DelayTime": 0.2, "SizeX": 4, "SizeY": 2},
        "CheckBattleActionOnBullet": {"UnShowInPVPModel": true}})");
    game.Step(0.1s);
    EXPECT_FALSE(object.Get<SpriteRenderer>()->Enabled());
    // 0.1 s is before the delay of 0.2 s and the next check, at 0.3 s, after it, so growth at the
    // start fails as well as no growth.
    EXPECT_NE(object.Get<engine::BoxCollider>()->Size, (Vector2{4, 2}));
    game.Step(0.2s);
    EXPECT_EQ(object.Get<engine::BoxCollider>()->Size, (Vector2{4, 2}));
}

}   // namespace
}   // namespace skill_test
