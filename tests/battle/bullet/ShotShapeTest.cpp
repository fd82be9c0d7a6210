/*
 * Runs shots, emitter patterns, automators, movers and warning markers through a simulated battle
 * and compares where they are after given frames or seconds. Most tests walk a table: each case
 * splices a piece of template text into a larger template, makes the object, steps the game and
 * checks positions, turns or values. The cases of a table share one bench, so time runs on between
 * them, and shots that would disturb the next case are discarded first. Time has to be stepped
 * before anything is read, because patterns, automators and pooled markers only react while frames
 * run.
 */
#include "ShotBench.h"
#include "battle/bullet/Automators.h"
#include "battle/bullet/Movers.h"
#include "battle/bullet/PooledWarnings.h"
#include "battle/bullet/SpreadPattern.h"
#include "engine/physics/Body.h"
#include "engine/render/SpriteRenderer.h"

// Where shots, emitters, movers and markers are at a given time.
namespace skill_test {
namespace {

using engine::Node;
using engine::Vector2;

// The shot test compares this with ==, so it has to be a number that a float holds exactly and
// that no case expects as a real position.
constexpr float Gone = 999;   // in place of x: the shot has ended

// Frame counts from the launch, which is itself frame 1, and isn't relative to the sample before.
// The samples of a case have to be in rising order, since the loop that reads them only steps
// forward. Y may be left out for a level flight.
struct Sample {
    int Frame;
    float X, Y = 0;
};

// The axes are checked one by one, so the tolerance spans a square around the point, and a failure
// shows which axis is off. Depth is ignored.
void ExpectAt(Vector3 position, Vector2 expected, float tolerance = 0.15f) {
    EXPECT_NEAR(position.x, expected.x, tolerance);
    EXPECT_NEAR(position.y, expected.y, tolerance);
}

// Drops the sign, so an upper bound on the result limits the deviation to either side.
float TurnFrom(const Node& node, float angle) { return std::abs(engine::ShortestTurn(TurnOf(node), angle)); }

// All start to the right at 6 units a second, with a target 3 units to the right and 1.5 up.
TEST(ShotShapes, FlyThroughTheirPositions) {
    // Shot is the inside of a template object without its outer braces. Positions are relative to
    // the launch cell. At 60 frames a second, 6 units a second make 0.1 a frame, so undisturbed
    // flight gives 1.5 in frame 15 and 3 in frame 30; other numbers show what the settings change.
    // ShotLinearNonPhysics with a Range of 2, for example, has passed 1.5 in frame 15 and is gone
    // by frame 30.
    const struct {
        const char* Shot;
        std::vector<Sample> Samples;
    } cases[] = {
        {R"("ShotNonPhysics": {"FlyTime": 0.5})", {{15, 1.5f}, {29, 2.9f}, {42, Gone}}},
        {R"("ShotLinearNonPhysics": {"Range": 2})", {{15, 1.5f}, {30, Gone}}},
        {R"("ShotNonPhysics": {})", {{60, 6}, {130, Gone}}},   // off the screen
        {R"("ShotNonPhysics": {"IsTowardsTargetsAlways": true})", {{30, 2.68f, 1.34f}}},
        {R"("ShotNonPhysics": {"DissipateDelay": 10, "DissipateSpeed": 16})", {{35, 3.5f}, {45, Gone}}},
        {R"("ShotSpindrift": {"IsTowardsTargetsAlways": true})", {{30, 3}}},
        {R"("ShotSnake": {"OffsetSpeed": 1, "Amplitude": 0.05})", {{30, 3, 0.93f}, {60, 6, 0}}},
        {R"("ShotRetention": {"Deceleration": 12})", {{15, 1.1f}, {30, 1.45f}, {60, 1.45f}}},
        {R"("ShotBoomerang": {"returnLimit": 20, "ReturnSpeed": 2})", {{20, 2}, {24, 1.3f}, {33, Gone}}},
        {R"("ShotBoomerangDerive": {"returnLimit": 120, "ReturnLimitAutoScale": true})", {{20, 2}, {40, Gone}}},
        {R"("ShotAccelerating": {"AccelFactor": 0.1, "SpeedLimit": 12})", {{10, 1.5f}, {20, 3.5f}}},
        {R"("ShotAccelerating": {"VelocityCurve": "exponential", "AccelFactor": 0.05})", {{20, 3.35f}}},
        {R"("ShotSpeedWave": {"frequency": 2})", {{30, 1.5f}, {60, 3}, {80, 4.6f}}},
        {R"("ShotReAngle": {"ReAngleTime": 20, "Embellish": -90})", {{20, 2}, {40, 2, 2}}},
        {R"("ShotParabola": {"YOffset": 1})", {{17, 1.5f, 2.48f}, {33, 2.95f, 1.55f}, {36, Gone}}},
        {R"("ShotBezier": {})", {{1, 0, 0.1f}, {34, 2.85f, 1.5f}, {42, Gone}}},
        {R"("ShotHoming": {"FollowsVolleyTarget": true})", {{10, 1}, {25, 2.2f, 0.9f}, {60, 3, 1.5f}}},
        {R"("ShotHoming": {"FollowsVolleyTarget": true, "homingEngageTime": 31})", {{30, 3}, {40, 3, 1}}},
        {R"("ShotGravitationalBullet": {"ParabolaCoefficientY": 4})", {{17, 1.5f, 1.8f}, {38, Gone}}},
        {R"("ShotLinearPhysics": {"FlyTime": 0.2})", {{30, 3}}},
        {R"("ShotBouncyPhysics": {})", {{30, 3}}},
        {R"("ShotBurstPhysics": {"InitialBurst": 0.5, "BurstFrequency": 29})", {{30, 1.5f}, {55, 3}}},
        {R"("ShotHomingInertial": {"InitialPush": 5, "BurstFrequency": 29})", {{30, 1.5f}, {55, 3.25f}}},
        {R"("ShotGravitational": {"IsUseCustomParabola": false})", {{30, 7, 2.38f}}},
        {R"("ShotExploding": {"ExplodeTimer": 2, "SlowdownRate": 4})", {{10, 1}, {30, 2.45f}, {50, Gone}}},
        {R"("ShotExplode": {})", {{30, 0}}},
        {R"("ShootArea": {"FlyTime": 1})", {{25, 0}, {35, Gone}}},
    };
    ShotBench game;
    game.Row.HurtType = int(BulletHurtType::Distance);
    // Has to stay at the place that the aimed cases expect: ShotHoming, for one, must be at (3,
    // 1.5) in frame 60.
    MonsterEntity& target = game.DummyAt(3, 1.5f);
    for (const auto& each : cases) {
        // The Ref turns empty when the shot ends, which is how the loop below notices the end. A
        // plain pointer would dangle there.
        const engine::Ref<ShotBase> shot = game.Launch(game.Gun(each.Shot), &target);
        // The launch counts as the first frame, so a sample for frame 1, as ShotBezier has, is
        // checked before any stepping. The counter lives outside the sample loop: after 14 steps
        // to frame 15, a sample for frame 29 needs just 14 more.
        int frame = 1;
        for (const Sample& sample : each.Samples) {
            SCOPED_TRACE(each.Shot + (" in frame " + std::to_string(sample.Frame)));
            for (; frame < sample.Frame; ++frame) game.Frame();
            // Works both ways: a shot that ends too early fails, and so does one that outlives its
            // Gone sample.
            EXPECT_EQ(!shot, sample.X == Gone);
            if (shot) ExpectAt(shot->Object().Position() - MiddleCell, {sample.X, sample.Y}, 0.2f);
        }
        // Survivors would otherwise fly on through the following cases, which use the same bench
        // and target.
        if (shot) shot->Discard();
    }
    // A body whose template names no gravity must take the global value, even after the physics
    // shots above have run.
    EXPECT_EQ(game.Make(R"({"Body": {}})").Get<engine::Body>()->Gravity, engine::Physics::Gravity);
}

TEST(ShotShapes, ThrowsSurviveTheLossOfTheirTarget) {
    ShotBench game;
    for (const char* shape : {"ShotBezier", "ShotGravitationalBullet", "ShotGravitational"}) {
        SCOPED_TRACE(shape);
        MonsterEntity& target = game.DummyAt(3, 1.5f);
        // Adds the quotes and empty settings, so ShotBezier becomes "ShotBezier": {}.
        const engine::Ref<ShotBase> shot = game.Launch(game.Gun('"' + std::string(shape) + "\": {}"), &target);
        // The shot needs some flight with a living target, so that the release below happens on
        // its way and not before the launch.
        game.Step(0.1s);
        game.Entities().ReleaseMonster(&target);
        Vector3 last;
        // The comma operator stores the position and then yields false, so the wait goes on while
        // the shot lives. When it ends, last holds the final position that was seen, because the
        // shot can no longer be asked.
        game.WaitUntil([&] { return !shot || (last = shot->Object().Position(), false); }, "its end");
        // The tolerance is wider than usual since the last position seen may lie a step short of
        // the landing point.
        ExpectAt(last - MiddleCell, {3, 1.5f}, 0.35f);
    }
    // Fired without a target, so there is no point to throw at, and the shot must be gone within
    // 0.1 s.
    game.Fire(game.Gun(R"("ShotGravitational": {})"));
    game.Step(0.1s);
    EXPECT_TRUE(game.Shots().empty()) << "without an anchor";
}

TEST(ShotShapes, HomingShotsTurnToTheirWayBeforeTheyHaveATarget) {
    ShotBench game;
    // The engage time of 600 is far beyond the half second stepped here, and no target is given.
    // The turn to 0 degrees can therefore come only from the direction of flight, not from homing.
    const engine::Ref<ShotBase> shot =
        game.Launch(game.Gun(R"("ShotHoming": {"RandomStartRotation": true, "homingEngageTime": 600})"));
    game.Step(0.5s);
    EXPECT_LT(TurnFrom(shot->Object(), 0), 1);
}

TEST(ShotShapes, SpinPulseChangeColourAndRebound) {
    ShotBench game;
    const engine::Ref<ShotBase> shot = game.Launch(game.Gun(R"("SpriteRenderer": "shot_stone", "ShotNonPhysics": {
        "rotationSpeed": 3, "RotationDirection": "clockwise", "EnableScaling": true, "ScaleSpeed": 6,
        "ColorShift": ["#ff0000", "#0000ff"], "colorShiftSpeed": 20, "steppedShift": true,
        "Frames": ["shot_stone", "shot_ball"], "FrameSkip": 20})",
                                                            0));
    const auto& sprite = *shot->Object().Get<engine::SpriteRenderer>();
    // Starts at 1 because the launch has already played a frame. Thirty frames at 3 degrees make
    // the quarter turn checked below; 29 would stop at 87 and miss the tolerance of 1.
    for (int frame = 1; frame < 30; ++frame) game.Frame();
    EXPECT_LT(TurnFrom(shot->Object(), -90), 1);
    EXPECT_FLOAT_EQ(shot->Object().LocalScale().x, 1.1f);   // by way of 0.9 and 1
    EXPECT_EQ(sprite.Tint, (engine::Color{0, 0, 255, 255}));
    // With a FrameSkip of 20, frame 30 lies within the second picture's turn. Much later the first
    // would be back.
    EXPECT_EQ(sprite.Sprite, engine::Sprite::Find("shot_ball"));
    shot->Discard();

    game.Make(R"({"Layer": "Wall", "Position": [2, -4.4], "BoxCollider": {}})");
    // Begins by closing the shot's settings, so the callers below leave that brace open in their
    // own text.
    const std::string solid = R"(}, "CircleCollider": {"Radius": 0.1})";
    const engine::Ref<ShotBase> ball =
        game.Launch(game.Gun(R"("ShotNonPhysics": {"IsCatapultOnTheWall": true)" + solid));
    // The wall's centre is 2 units ahead. Without a rebound the shot would be 3 units out after
    // half a second, so an x below 0.5 shows that it has come back.
    game.Step(0.5s);
    EXPECT_LT(ball->Object().Position().x, 0.5f);

    // The shot names its explosion by the text "Pop", so the prefab has to be registered before
    // the launch.
    GlobalShotManager::Instance().ExplosionPrefabs = {engine::Template::Read(
        R"({"Name": "Pop", "SpriteRenderer": {}, "Explosion": {"Frames": ["shot_ball", "shot_stone"], "FrameSkip": 5}})",
        "")};
    game.Launch(game.Gun(R"("ShotNonPhysics": {"CollisionList": ["Wall"], "Explosion": "Pop")" + solid));
    game.WaitUntil([] { return engine::Scene::Find("Pop(Clone)") != nullptr; }, "the explosion");
    // The wall's centre is at x = 2, so the explosion is expected half a unit before it, where the
    // shot meets the box, and not at the centre.
    ExpectAt(engine::Scene::Find("Pop(Clone)")->Position(), {1.5f, -4.4f});
    // Two pictures of 5 frames each last about 0.17 s, so after 0.3 s the explosion must have
    // removed itself.
    game.Step(0.3s);
    EXPECT_FALSE(engine::Scene::Find("Pop(Clone)"));
}

TEST(ShotShapes, NestedPatternsFireHarmlessShots) {
    // Starts with a comma so that it can follow a complete shape, and the four braces after
    // Trigger close Shot, FireBullet, the point and the pattern. The speed of 0 keeps the nested
    // shot in place, and the rate of 1000 keeps a second one from following within the second that
    // is stepped.
    const std::string nested = R"(, "CircleCollider": {"Radius": 0.1},
        "/Origin/Pattern": {"SpreadPattern": {"EmitterAmount": 1, "FireCommand": "Automatic"},
        "/Emitter/Point": {"FireBullet": {"ShotRate": 1000, "ShotSpeed": 0, "Shot": {"ShotSpindrift": {})" +
                               Trigger + "}}}}";
    ShotBench game;
    // Only the last shape needs the wall, as it lets its pattern loose on a hit.
    game.Make(R"({"Layer": "Wall", "Position": [2, -4.4], "BoxCollider": {}})");
    for (const char* shape : {R"("ShotEmitPattern": {"shootOnce": true})", R"("ShotExploding": {"SlowdownRate": 4})",
                              R"("ShotParticleExplodeOnHit": {"CollisionList": ["Wall"]})"}) {
        game.Fire(game.Gun(shape + nested));
        game.Step(1s);
        // Counts shots without a bullet group, which tells the nested ones from the outer shot
        // that the gun fired. That one may still be alive, so the plain number of shots would
        // mislead.
        EXPECT_EQ(std::ranges::count(game.Shots(), nullptr, &ShotBase::BulletGroup), 1) << shape;
        // Clears nested and outer shots alike, or the next shape's count would include them.
        for (ShotBase* shot : game.Shots()) shot->Discard();
    }
}

TEST(ShotPatterns, LayOutTheirEmitters) {
    // Turns are in emitter order, and LastPoint is where the last emitter stands. In the first
    // case four emitters stand 90 degrees apart on a circle of radius 1; the last, at 135 degrees,
    // is at (cos 135, sin 135) = (-0.71, 0.71).
    const struct {
        const char* Settings;
        std::vector<float> Turns;
        Vector2 LastPoint;
    } cases[] = {
        {R"("EmitterAmount": 4, "SpreadDegrees": 90, "SpreadRadius": 1)", {225, 315, 45, 135}, {-0.71f, 0.71f}},
        {R"("EmitterAmount": 4, "SpreadDegrees": 20, "patternSelect": "Stack", "SpreadYAxis": 1, "SpreadXAxis": -1)",
         {-20, 0, 0, 20},
         {-1, 1.5f}},
        {R"("EmitterAmount": 3, "Pitch": 10)", {10, 0, -10}, {}},
        {R"("Preset": "vFormation")", {0, 0, 0, 0, 0}, {-2, 1.4f}},
        {R"("Preset": "threeWay")", {-44, 0, 44}, {-0.03f, 0.22f}},
    };
    ShotBench game;
    for (const auto& each : cases) {
        SCOPED_TRACE(each.Settings);
        auto& pattern = *game.Make(R"({"SpreadPattern": {)" + std::string(each.Settings) + "}}").Get<SpreadPattern>();
        // The emitters are laid out during a frame, so there would be nothing to read right after
        // Make.
        game.Frame();
        // Has to stop the test on failure, because the loop below indexes FireScripts by the
        // expected count.
        ASSERT_EQ(pattern.FireScripts.size(), each.Turns.size());
        for (size_t i = 0; i < each.Turns.size(); ++i)
            EXPECT_LT(TurnFrom(pattern.FireScripts[i]->Object(), each.Turns[i]), 0.1f) << i;
        ExpectAt(pattern.FireScripts.back()->Object().Position(), each.LastPoint, 0.02f);

        // Shrinks to one emitter and grows back to two, with a frame after each change for the
        // pattern to react. The fire scripts found must then be two, while the child count stays
        // at the case's largest, 4 in the first case.
        for (int amount : {1, 2}) {
            pattern.EmitterAmount = amount;
            game.Frame();
        }
        EXPECT_EQ(pattern.Object().AllBelow<FireBase>().size(), 2u);
        EXPECT_EQ(size_t(pattern.Object().ChildCount()), each.Turns.size()) << "spare emitters are kept";
    }
}

TEST(ShotPatterns, SwitchPresetsAndFollowTheGlobalSettings) {
    ShotBench game;
    // Both presets have the same name, so only their tags tell them apart. At 60 frames a second
    // the delay of 12 frames is 0.2 s.
    auto& switcher = *game.Make(R"({"FullPresetSwitcher": {"AutoSwitchOnStart": true, "DelayFrames": 12,
        "presetPrefabs": [{"Name": "Origin", "Tag": "First"}, {"Name": "Origin", "Tag": "Second"}]}})")
                          .Get<FullPresetSwitcher>();
    const auto isShown = [](const char* tag) { return !engine::Scene::FindTag(tag).empty(); };
    game.Step(0.1s);
    EXPECT_TRUE(isShown("First"));
    switcher.triggerSwitch = true;
    // Half of the delay: the old preset has to be gone already and the new one not yet there. The
    // next 0.2 s carry the time past the delay.
    game.Step(0.1s);
    EXPECT_FALSE(isShown("First") || isShown("Second"));
    game.Step(0.2s);
    EXPECT_TRUE(isShown("Second"));

    GlobalShotManager& global = GlobalShotManager::Instance();
    // Halves the speed, so that a second of flight covers 3 units instead of 6 and ends in the
    // middle of the circle set below.
    global.SpeedScale = 0.5f;
    global.StaticCollTransform = game.Make(R"({"Position": [3, -4.4]})");
    global.StaticCollRadius = 1;
    // The circle reaches from x = 2 to x = 4. The shot passes the monster at 1 before it gets
    // there and must leave him unhurt, though it would reach him first.
    const MonsterEntity &outside = game.DummyAt(1), &inside = game.DummyAt(3);
    const engine::Ref<ShotBase> shot = game.Launch(game.Gun(R"("ShotNonPhysics": {"ColliderFlux": true})" + Trigger));
    game.Step(1s);
    ExpectAt(shot->Object().Position() - MiddleCell, {3, 0});
    EXPECT_EQ(Loss(outside), 0);
    EXPECT_EQ(Loss(inside), 100);
}

TEST(ShotPatterns, AutomatorsDriveASetting) {
    // Left open after a comma, like the stepped text below; each case adds its behaviour, and the
    // braces come when the pattern is made.
    const std::string linear = R"("AutomateLinear": {"Destination": "Pitch", "To": 90, "Speed": 180, )";
    const std::string stepped =
        R"("AutomateStepped": {"Destination": "Pitch", "Steps": [0, 30, 60], "Interval": 1.2, )";
    // At 180 degrees a second, 0.2 s give 36 and 0.5 s give 90. A delay of 24 frames is 0.4 s, so
    // the second case has 0.1 s of movement at its second value, 18, then 72, and is held at 90
    // where 126 would follow. One PingPong cycle ends at 0 and stays there.
    const struct {
        std::string Automator;
        std::vector<float> Values;   // after 0.2 s, and then every 0.3 s
    } cases[] = {
        {linear + R"("Behavior": "SinglePass")", {36, 90, 90, 90}},
        {linear + R"("Behavior": "SinglePass", "InitialDelay": 24)", {0, 18, 72, 90}},
        {linear + R"("Behavior": "Continuous")", {36, 90, 144, 198}},
        {linear + R"("Behavior": "PingPong", "TotalCycles": 1)", {36, 90, 36, 0, 0}},
        {stepped + R"("Behavior": "SinglePass")", {0, 30, 60, 60, 60}},
        {stepped + R"("Behavior": "Continuous")", {0, 30, 60, 0, 30}},
        {stepped + R"("Behavior": "PingPong")", {0, 30, 60, 30, 0}},
    };
    ShotBench game;
    for (const auto& each : cases) {
        const auto& pattern = *game.Make(R"({"SpreadPattern": {}, )" + each.Automator + "}}").Get<SpreadPattern>();
        for (size_t i = 0; i < each.Values.size(); ++i) {
            game.Step(i == 0 ? 0.2s : 0.3s);
            // A frame moves the linear value by 3 degrees, so a tolerance of 7 forgives two
            // frames.
            EXPECT_NEAR(pattern.Pitch, each.Values[i], 7) << each.Automator << ", value " << i;
        }
    }

    // Here the automator is added to a finished group by code and pulls the trigger at each step.
    // The three steps must give three shots, and none may follow after the last.
    NewBulletGroup& group = game.Gun(R"("ShotSpindrift": {})", 0);
    auto& bursts = group.Object().Child("Pattern")->Add<AutomateStepped>();
    bursts.Steps = {0, 1, 2};
    bursts.Interval = bursts.AutoSyncDuration = 1;
    bursts.AutoSyncTrigger = true;
    game.Step(1.5s);
    EXPECT_EQ(game.Shots().size(), 3u) << "one burst for each step";
}

TEST(ShotPatterns, ASteppedTriggerSwitchesOffThePatternsLaterOne) {
    ShotBench game;
    // The pattern would pull its own trigger after 20 frames, a third of a second, while the
    // automator does so at its first step. The interval of 99 keeps a second step out of the test.
    auto& pattern = *game.Make(R"({"SpreadPattern": {"TriggerAutoFire": true, "TriggerDelay": 20},
        "AutomateStepped": {"Steps": [0], "Interval": 99, "AutoSyncTrigger": true}})")
                         .Get<SpreadPattern>();
    game.Step(0.1s);
    // Reads the flag and clears it in one go. The later check can then see whether the pattern's
    // own delayed trigger sets it again, since by then 0.6 s have passed.
    ASSERT_TRUE(std::exchange(pattern.TriggerAutoFire, false)) << "the first step";
    game.Step(0.5s);
    EXPECT_FALSE(pattern.TriggerAutoFire);
}

TEST(ShotPatterns, ToolsCloneAndRemoveEmittersAndAddAutomators) {
    ShotBench game;
    auto& pattern = *game.Make(R"({"SpreadPattern": {"EmitterAmount": 3}})").Get<SpreadPattern>();
    game.Frame();
    // Marks the first emitter, so that the copy in the last one can be recognised.
    pattern.FireScripts[0]->ShotSpeed = 7;
    pattern.cloneFirstEmitter();
    EXPECT_EQ(pattern.FireScripts[2]->ShotSpeed, 7);

    pattern.EmitterAmount = 2;
    game.Frame();
    // Drops the spare third emitter that shrinking to two leaves behind. ResetEmitters goes
    // further and removes those in use as well.
    pattern.clearEmitterCache();
    EXPECT_EQ(pattern.FireScripts.size(), 2u);
    pattern.ResetEmitters();
    EXPECT_EQ(pattern.Object().ChildCount(), 0);

    // An unknown name gives back null and not a default automator.
    EXPECT_FALSE(pattern.addAutomator("Curved"));
    // Casting to a reference makes a wrong type throw, which fails the test at once.
    auto& automator = dynamic_cast<AutomateStepped&>(*pattern.addAutomator("Stepped"));
    automator.Destination = ControlType::Pitch;
    automator.Behavior = ControlBehavior::Randomized;
    automator.Steps = {10, 20, 30};
    // Twenty frames in a row, so that a draw which may repeat the current value, one in three
    // here, would hardly get through.
    for (int frame = 0; frame < 20; ++frame) {
        const float before = pattern.Pitch;
        game.Frame();
        EXPECT_NE(pattern.Pitch, before) << "a random step is never the current one";
    }
}

TEST(ShotPatterns, MoversFollowTheirPaths) {
    // Each leg is 1 unit long at 2 units a second and so takes half a second, which is the
    // distance between samples.
    const std::string legs = R"("CustomPath": {"Paths": [{"ToPosition": [1, 0], "speed": 2},
        {"ToPosition": [1, 1], "speed": 2}, {"ToPosition": [2, 1], "speed": 2}], "LoopBehaviour": )";
    // On the sine path, half a second is a quarter turn around (-1, 0). The autoDestroy of 31
    // falls one frame after the first sample, so the object rests while its node can still be
    // read. Restart doesn't jump: it heads from (2, 1) straight for (1, 0) and covers about 1 of
    // those 1.41 units by the last sample.
    const struct {
        std::string Mover;
        std::vector<Vector2> Points;   // every half second
    } cases[] = {
        {R"("SinePath": {"XSpeed": 3.1416, "YSpeed": 3.1416})", {{-1, 1}, {-2, 0}, {-1, -1}, {0, 0}}},
        {R"("SinePath": {"XSpeed": 3.1416, "LinkAxes": 2, "autoDestroy": 31})", {{-1, 1.9f}, {-1, 1.9f}}},
        {legs + R"("None"})", {{1, 0}, {1, 1}, {2, 1}, {2, 1}}},
        {legs + R"("PingPong"})", {{1, 0}, {1, 1}, {2, 1}, {1, 1}, {1, 0}, {1, 1}}},
        {legs + R"("Restart"})", {{1, 0}, {1, 1}, {2, 1}, {1.33f, 0.33f}}},
    };
    ShotBench game;
    for (const auto& each : cases) {
        SCOPED_TRACE(each.Mover);
        const Node& object = game.Make("{" + each.Mover + "}");
        for (Vector2 point : each.Points) {
            game.Step(0.5s);
            ExpectAt(object.Position(), point, 0.3f);
        }
    }

    game.Make(R"({"Tag": "Bait", "Position": [0, 2]})");
    const Node& turret = game.Make(R"({"TurretFollower": {"TargetFromTag": "Bait"}})");
    game.Step(0.8s);
    EXPECT_LT(TurnFrom(turret, 90), 1);
    // The first bait is still there, 2 units away, while this one is 1 unit away. The turret has
    // to give up the first and turn left.
    game.Make(R"({"Tag": "Bait", "Position": [-1, 0]})");
    game.Step(1s);
    EXPECT_LT(TurnFrom(turret, 180), 1);
}

TEST(ShotWarnings, ShowWhereAMonsterStrikesAndEndWithHim) {
    SkillBench game;
    game.Passive();
    // Looks the marker up anew each time, since markers come and go. It gives null as long as the
    // root is missing or shows nothing, which lets WaitUntil use it directly as a condition.
    const auto marker = [] {
        const Node* root = engine::Scene::Find("EarlyWarningRoot");
        const std::vector<EarlyWarning*> shown = root ? root->AllBelow<EarlyWarning>() : std::vector<EarlyWarning*>();
        return shown.empty() ? nullptr : &shown[0]->Object();
    };
    MonsterEntity& kraken = game.Stand(5270013, {1, -3, 0});
    game.WaitUntil(marker, "the ring");
    ExpectAt(marker()->Position(), {1, -3});
    EXPECT_EQ(marker()->LocalScale().x, 2.5f);
    game.WaitUntil([&] { return !marker(); }, "the shock");
    game.WaitUntil(marker, "the next ring");
    // Held as a Ref, so that the end of this very ring can be seen. A new lookup could find a
    // different marker.
    const engine::Ref<Node> ring = marker();
    // Releases the monster while the ring is showing, so it can't end in the usual way, with the
    // shock.
    game.Entities().ReleaseMonster(&kraken);
    game.Step(1.5s);
    EXPECT_FALSE(ring);

    game.Send(ECamp::Opponent, 4010010, 1000, 0.5f);
    game.WaitUntil(marker, "the lane");
    EXPECT_LT(TurnFrom(*marker(), -90), 5) << "down the path";
    // The length may sit in the sprite's size or in the node's scale, so only their product, the
    // drawn length, is compared.
    EXPECT_NEAR(marker()->Get<engine::SpriteRenderer>()->Size().x * marker()->LocalScale().x, 3, 0.01f);
}

TEST(ShotWarnings, PooledMarkersPlaceThemselvesAndTimeOut) {
    ShotBench game;
    MonsterEntity& target = game.DummyAt(0, 3);
    WarningPool& pool = WarningPool::Instance();
    // Each marker gets 0.3 s to live. Get returns the warning, and its node is passed on so that
    // its place, turn and identity can be checked.
    const auto show = [&](EarlyWarningType type, const char* name, decltype(WarningData::Args) args) -> Node& {
        return pool.Get({type, game.Hero, target, std::string("Effects/Warning/") + name, 0.3f, args})->Object();
    };
    Node& ellipse = show(EarlyWarningType::Ellipse, "Ellipse", {EWarningPos::Target, Vector2{2, 1}});
    EXPECT_EQ(ellipse.Position(), target.HitPoint());
    EXPECT_EQ(ellipse.LocalScale().Plane(), (Vector2{2, 1}));
    // The target stands 3 units straight above the hero, hence 90 degrees.
    EXPECT_LT(TurnFrom(show(EarlyWarningType::StaticLaser, "TrackLaser", {}), 90), 1);
    // After 0.2 s both markers are within their 0.3 s, and after another 0.2 s both are past it.
    game.Step(0.2s);
    EXPECT_EQ(pool.ShownCount(), 2);
    game.Step(0.2s);
    EXPECT_EQ(pool.ShownCount(), 0);
    // Compares addresses: the pool must hand out the node that timed out instead of making
    // another. Called without a size, it still has the width of 2 from its first use.
    EXPECT_EQ(&show(EarlyWarningType::Ellipse, "Ellipse", {}), &ellipse);
    EXPECT_EQ(ellipse.LocalScale().x, 2);
}

}   // namespace
}   // namespace skill_test
