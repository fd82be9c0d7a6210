/*
 * Fires volleys and compares what each monster lost, how many shots exist and which pooled groups
 * remain. The first tests use ShotBench, where the damage is a round 100 and the shot is written
 * in place, so expected losses can be worked out by hand. The roster tests place heroes from the
 * tables on a plain SkillBench and measure losses against the hero's own attack. Time advances
 * through Step and WaitUntil, so the order of placing, waiting, reading and removing decides what
 * a check sees.
 */
#include "ShotBench.h"
#include "battle/bullet/ShootManager.h"
#include "battle/bullet/SpreadPattern.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/Weapon.h"
#include "engine/core/Log.h"
#include "support/ExpectLog.h"
#include "tables/XEquipCfg.h"

// Volleys, hit modes and pools, and the crew's rows that use them.
namespace skill_test {
namespace {

constexpr int Truffles = 503001, Mask = 509001, Pip = 510001, Nan = 511001, Drake = 513001, Anne = 602001;

// Keeps the order of the monsters, so an expected list can be read position by position.
std::vector<int> Losses(const std::vector<MonsterEntity*>& monsters) {
    std::vector<int> losses;
    for (const MonsterEntity* monster : monsters) losses.push_back(Loss(*monster));
    return losses;
}

TEST(ShotHits, FollowTheHitMode) {
    // Losses follow the order in which the six monsters are created in the loop. In the
    // ShotRetention case a speed of 6 and a deceleration of 18 stop the shot after 6 * 6 / (2 *
    // 18) = 1 unit, right at the first monster, which then takes three hits of 100.
    const struct {
        BulletHurtType Mode;
        const char* Shot;
        std::vector<int> Losses;
    } cases[] = {
        {BulletHurtType::Area, R"("ShotNonPhysics": {})", {100, 100, 100, 100, 0, 0}},
        {BulletHurtType::OnlyOne, R"("ShotNonPhysics": {})", {100, 0, 0, 0, 0, 0}},
        {BulletHurtType::OnlyOne, R"("ShotNonPhysics": {"HitsOnlyItsTarget": true})", {0, 0, 100, 0, 0, 0}},
        {BulletHurtType::MaxCount, R"("ShotNonPhysics": {})", {100, 150, 200, 0, 0, 0}},
        {BulletHurtType::Distance, R"("ShotNonPhysics": {})", {0, 0, 0, 0, 0, 0}},
        {BulletHurtType::MaxCatapultCount, R"("ShotNonPhysics": {})", {0, 0, 0, 0, 0, 0}},
        {BulletHurtType::MaxCatapultCount,
         R"("ShotNonPhysics": {"IsCatapult": true, "CatapultCount": 1})",
         {100, 0, 0, 0, 125, 0}},
        {BulletHurtType::OnlyOne,
         R"("ShotNonPhysics": {"ChangeMultiplier": [{"ChangeMultiplierNum": 1, "ChangeMultiplierProbability": 10000}]})",
         {200, 0, 0, 0, 0, 0}},
        {BulletHurtType::Area, R"("ShotBoomerang": {"returnLimit": 17})", {200, 100, 0, 0, 0, 0}},
        {BulletHurtType::Area,
         R"("ShotRetention": {"Deceleration": 18, "TriggerInterval": 0.3})",
         {300, 0, 0, 0, 0, 0}},
        {BulletHurtType::Area,
         R"("ShotScreenFrozen": {"FlyTime": 0.2}, "BoxCollider": {})",
         {100, 100, 100, 100, 100, 0}},
    };
    ShotBench game;
    // Together with the pattern's 2 this matches the three hits of the MaxCount case. Each hit
    // after the first adds 5000 of 10000, or half the base damage: 100, 150, 200.
    Set(game.Hero, AttrType::BulletPenetrasionCount, 1);
    Set(game.Hero, AttrType::PenetrasionDmgInc, 5000);
    // A quarter more for the bounce, hence 125, and it goes to the monster with 900 life because
    // the row filters by the lowest.
    Set(game.Hero, AttrType::CatapultDmgInc, 2500);
    for (const auto& each : cases) {
        // Four in a row, the weakest beside them, and one of the player's own.
        const std::vector<MonsterEntity*> monsters = {&game.DummyAt(1),
                                                      &game.DummyAt(2),
                                                      &game.DummyAt(3),
                                                      &game.DummyAt(4),
                                                      &game.DummyAt(0.6f, 2, 900),
                                                      &game.Dummy(MiddleCell, 1000, ECamp::Player)};
        game.Row.HurtType = int(each.Mode);
        // ShotScreenFrozen brings its own box; every other case needs the small trigger to touch
        // anything.
        const bool hasCollider = std::string_view(each.Shot).find("Collider") != std::string_view::npos;
        // The target is the third in the row, so a shot that hits whatever it meets first stops at
        // monsters[0], and only HitsOnlyItsTarget passes two monsters to reach it.
        game.Fire(game.Gun(each.Shot + (hasCollider ? "" : Trigger), 6, R"("PenetrasionCount": 2)"), monsters[2]);
        // At speed 6 this covers 6.6 units, well past the last monster at 4.
        game.Step(1.1s);
        EXPECT_EQ(Losses(monsters), each.Losses) << each.Shot << " in mode " << int(each.Mode);
        // Shots that linger or are still flying would otherwise hurt the next case's monsters.
        for (ShotBase* shot : game.Shots()) shot->Discard();
        for (MonsterEntity* monster : monsters) game.Entities().ReleaseMonster(monster);
    }
}

TEST(ShotHits, OneShotHurtsOneOfTwoInTheSameSpotAndStopsAtObstacles) {
    ShotBench game;
    game.Row.HurtType = int(BulletHurtType::OnlyOne);
    const MonsterEntity &first = game.DummyAt(3), &second = game.DummyAt(3);
    NewBulletGroup& gun = game.Gun(R"("ShotNonPhysics": {})" + Trigger);
    game.Fire(gun);
    game.Step(0.7s);
    // Either of the two may be the one that is hit, so only the sum is fixed.
    EXPECT_EQ(Loss(first) + Loss(second), 100);

    // Stands halfway between the muzzle and the two monsters, so the second flight must add
    // nothing to the sum.
    game.Make(R"({"Layer": "Obstacle", "Position": [1.5, -4.4], "BoxCollider": {}})");
    game.Fire(gun);
    game.Step(0.7s);
    EXPECT_EQ(Loss(first) + Loss(second), 100);
    EXPECT_EQ(GlobalShotBank::Instance().PoolCount(), 1) << "both flights used one object";
}

// The bounce needs somebody to go to. With IsCatapultPlayer the shot may turn to a pirate and come
// back, which makes two hits of 100, as no catapult bonus is set here.
TEST(ShotHits, ALoneEnemyIsHitAgainByWayOfAPirate) {
    ShotBench game;
    game.Row.HurtType = int(BulletHurtType::MaxCatapultCount);
    const MonsterEntity& monster = game.DummyAt(2);
    game.Fire(game.Gun(R"("ShotNonPhysics": {"IsCatapult": true, "IsCatapultPlayer": true})" + Trigger));
    game.Step(2s);
    EXPECT_EQ(Loss(monster), 200);
    EXPECT_TRUE(game.Shots().empty());
}

TEST(ShotVolleys, LeaveFromAWeaponAndTakeItsCritRate) {
    // The config refers to this array and the weapon to the config, so both are declared before
    // the bench and outlive it. The 10001 is above the full 10000 and makes a crit certain, while
    // the hero's own rate is set to 0, so a crit can only come from the weapon.
    const int special[] = {2, 10001, 0};
    XEquipCfg equipment{};
    equipment.Special = {special, 3};
    ShotBench game;
    Set(game.Hero, AttrType::CritRate, 0);
    game.Row.SkillPosition = SkillPlace::Owner;
    Weapon& weapon = *(game.Hero.WeaponEntity = std::make_unique<Weapon>());
    weapon.EntityObj = game.Make(R"({"Position": [2, -3]})");
    weapon.EquipConfig = &equipment;
    NewBulletGroup& group = game.Group(R"("Shot": {"ShotSpindrift": {}})", "", R"(, "CritShare": true)");

    // The weapon is already in the hero's hand, but it has not been given the skill, so neither
    // its place nor its crit rate may be used.
    game.Fire(group);
    EXPECT_EQ(group.CritType, ESkillCrit::NoCrit) << "it is not the weapon's skill";
    EXPECT_NE(group.Object().Position(), weapon.Position());

    // From here the skill and the weapon know each other, and the same group must pick up both
    // values anew.
    weapon.SetSkill(game.Skill.get());
    game.Skill->WeaponIndex = 1;
    game.Fire(group);
    EXPECT_EQ(group.CritType, ESkillCrit::Crit);
    EXPECT_EQ(group.Object().Position(), weapon.Position());
}

TEST(ShotVolleys, AllLeaveThatWereCastWithinTheDelay) {
    ShotBench game;
    NewBulletGroup& gun = game.Gun(R"("ShotNonPhysics": {})" + Trigger);
    std::vector<MonsterEntity*> monsters;
    // The second cast comes 0.1 seconds after the first, while that one still waits out its delay
    // of 200. Both go through the same group, so a volley that read its skill only on leaving
    // would start from the second cell twice, and the first monster would lose nothing.
    for (float y : {0.f, 2.f}) {
        monsters.push_back(&game.DummyAt(2, y));
        const auto skill = std::make_shared<CollisionSkill>(game.Row, game.Hero);   // as for each next skill
        skill->nextSkillPos = MiddleCell + Vector3{0, y, 0};
        ASSERT_TRUE(gun.Init(skill));
        Spawn(game.Battle(), NewBulletGroup::DoFire(gun, 200));
        game.Step(0.1s);
    }
    game.Step(1s);
    EXPECT_EQ(Losses(monsters), (std::vector{100, 100}));
}

TEST(ShotVolleys, LeadAWalkingTarget) {
    ShotBench game;
    MonsterEntity& target = game.DummyAt(3);
    // 20000 makes 2 units a second. The shot needs 3 / 6 = 0.5 seconds to the target, which walks
    // 1 unit in that time, and the arctangent of 1 / 3 is 18.4 degrees. Turning down from the
    // right gives 360 - 18.4.
    Set(target, AttrType::Speed, 20000);
    NewBulletGroup& group = game.Gun(R"("ShotSpindrift": {})");
    // Gun switches following off in its template, so it has to be switched on here.
    group.FollowTargetDirection = group.IsSetAdvance = true;
    game.Fire(group, &target);
    EXPECT_NEAR(TurnOf(group.Object()), 360 - 18.4f, 0.5f) << "it walks 1 unit down while the shot flies 3";

    // This group still points right and does not lead, so the turn has to come from the shot
    // itself.
    const auto shot = game.Launch(game.Gun(R"("ShotNonPhysics": {"IsTowardsTargetsAlways": true})"), &target);
    EXPECT_NEAR(TurnOf(shot->Object()), 360 - 18.4f, 0.5f);
}

TEST(ShotVolleys, FireAtTheirRate) {
    // Speed 0 keeps the shots where they were fired, so they can still be counted after the
    // volley.
    const std::string shot = R"("Shot": {"ShotSpindrift": {}}, "ShotSpeed": 0, )";
    // ShotRate is a wait, not a frequency: within the same duration 1000 leaves room for one shot
    // and 12 for five. In the last case the shared crit cuts that wait short once, so the rate of
    // 1000 gives two shots instead of one.
    const struct {
        const char *FireBullet, *Group;
        size_t Shots;
    } cases[] = {
        {R"("ShotRate": 1000)", "", 1},
        {R"("ShotRate": 12, "BankingEnabled": false)", "", 5},
        {R"("ShotRate": 12, "BankingEnabled": false, "PoolingEnabled": true, "AutoPoolOverride": 2)", "", 5},
        {R"("ShotRate": 5, "PauseRate": 5, "PauseLength": 60)", "", 2},
        {R"("IsUseFireSuccessProbability": true, "FireSuccessProbability": 0)", "", 0},
        {R"("makeNodeOnly": true)", "", 0},
        {R"("ShotRate": 1000)", R"(, "CritShare": true, "CritResetCD": true)", 2},
    };
    ShotBench game;
    // Above the full 10000, so that the last case crits without fail.
    Set(game.Hero, AttrType::CritRate, 10001);
    for (const auto& each : cases) {
        game.Fire(game.Group(shot + each.FireBullet, R"("ShootDuation": 1000)", each.Group));
        game.Step(3s);
        EXPECT_EQ(game.Shots().size(), each.Shots) << each.FireBullet << each.Group;
        for (ShotBase* fired : game.Shots()) {
            // Only a group with CritShare settles the crit for its shots in advance; the others
            // leave with Common even at this crit rate.
            EXPECT_EQ(fired->CritType, *each.Group ? ESkillCrit::Crit : ESkillCrit::Common);
            fired->Discard();
        }
    }
}

TEST(ShotVolleys, AMissingTemplateIsLoggedOnce) {
    ShotBench game;
    // The listener writes to this counter, so it is declared first and outlives the listener.
    int lines = 0;
    const engine::LogListener listener(
        [&](engine::LogLevel, std::string_view line) { lines += line.ends_with("shot template"); });
    ExpectLog("has no shot template");
    game.Fire(game.Group(R"("ShotRate": 0)", R"("ShootDuation": 300)"));
    game.Step(0.5s);
    EXPECT_EQ(lines, 1);
}

TEST(ShotVolleys, OutliveTheirPirateButNotTheBattle) {
    SkillBench game;
    // The cast holds as long as the battle's shooter is a ShootManager; GroupCount is read from
    // that class.
    const auto& manager = static_cast<const ShootManager&>(*game.Battle().GetShooter());
    const MonsterEntity& target = game.Dummy(MiddleCell + Vector3{-2.8f, 0, 0}, 100000);
    const auto isFlying = [] { return !ShotBench::Shots().empty(); };
    for (int round = 1; round <= 3; ++round) {
        HeroEntity& polly = game.Place(ECamp::Player, 0, Polly);
        game.WaitUntil(isFlying, "a stone");
        // Read before the pirate is removed, since his stone lands only afterwards.
        const int attack = polly.GetAttValue(AttrType::BasicAtk);
        game.Remove(polly);
        game.Step(0.6s);
        // The target stays for all rounds, so its loss grows by one attack each time: a stone
        // counts although its thrower has left.
        EXPECT_EQ(Loss(target), attack * round);
        EXPECT_EQ(manager.GroupCount(), 1) << "the next pirate takes over the group";
    }

    // The group of a volley that a pirate sets off when he is gone is free again afterwards.
    HeroEntity& polly = game.Place(ECamp::Player, 0, Polly);
    // Gives this skill a bullet template of its own, so its volleys need a different group from
    // the stones.
    game.Battle().Cards().Rows.ModifySkill(polly.OwnerInsID, 50212, {.Name = "BulletConfig", .Value = "N_Spines"});
    for (int round = 0; round < 3; ++round) {
        HeroEntity& gone = round == 0 ? polly : game.Place(ECamp::Player, 0, Polly);
        game.Remove(gone);
        // The removed pirate's skill component must still be able to start a skill.
        SkillComponent::Of(gone).OnDoNextSkill(50212, nullptr, {});
        EXPECT_TRUE(game.WaitUntil(isFlying, "the volley"));
        // Gives the volley time to end and return its group; a round that began earlier would need
        // one more.
        game.Step(1s);
    }
    // One group for the stones and one for the volleys, however many rounds were fired.
    EXPECT_EQ(manager.GroupCount(), 2);

    // A weak pointer, so that the test does not itself keep the skill alive. The battle is left
    // with a stone in the air, and that stone must not hold on to the skill either.
    const std::weak_ptr<BaseSkill> skill = SkillComponent::Of(game.Place(ECamp::Player, 0, Polly)).Skills().front();
    game.WaitUntil(isFlying, "a stone");
    game.LeaveBattle();
    EXPECT_TRUE(skill.expired());
    EXPECT_FALSE(GlobalShotBank::Existing());
    EXPECT_FALSE(GlobalShotManager::Existing());
}

TEST(RosterShots, OneAttackHitsWhomItsTextPromises) {
    const struct {
        int HeroId, Star;
        // One entry for each of the four monsters, since the check below indexes this list by
        // monster.
        std::vector<int> Percents;   // of the attack, sorted
    } cases[] = {
        {Polly, 1, {0, 0, 0, 100}},  {Polly, 3, {0, 0, 60, 100}},   {Polly, 5, {0, 60, 60, 100}},
        {Waddle, 1, {0, 0, 0, 100}}, {Waddle, 3, {0, 46, 73, 100}}, {Truffles, 1, {0, 0, 0, 100}},
        {Mask, 1, {0, 0, 0, 120}},   {Pip, 1, {0, 0, 0, 210}},
    };
    SkillBench game;
    for (const auto& each : cases) {
        // The opponent's half, so that his side is seen to shoot too.
        std::vector<MonsterEntity*> monsters;
        // Negating the middle cell mirrors it to the other half. The lives differ by one, so a
        // choice by life has a single answer.
        for (Vector3 offset : {Vector3{-2.5f, 0, 0}, {0, 2.5f, 0}, {2.5f, 0, 0}, {0, -2.5f, 0}})
            monsters.push_back(&game.Dummy(offset - MiddleCell, 100000 + int(monsters.size()), ECamp::Player));
        HeroEntity& hero = game.Place(ECamp::Opponent, 0, each.HeroId, each.Star);
        game.WaitUntil([] { return !ShotBench::Shots().empty(); }, "the attack");
        // Stops the hero after his first attack, while the shots already launched fly on and
        // split.
        hero.SkillComponent->SetAIActive(false);
        game.Step(1.3s);

        std::vector<int> losses = Losses(monsters);
        // Which monster is hit first does not matter, only how the damage is spread.
        std::ranges::sort(losses);
        const float attack = hero.GetAttValueF(AttrType::BasicAtk);
        for (size_t i = 0; i < losses.size(); ++i)
            EXPECT_NEAR(losses[i], attack * float(each.Percents[i]) / 100, 3) << each.HeroId << " at " << each.Star;
        game.Remove(hero);
        for (MonsterEntity* monster : monsters) game.Entities().ReleaseMonster(monster);
    }
}

TEST(RosterShots, TrufflesBlastsAnAreaAndDrakesBallLingers) {
    SkillBench game;
    const std::vector<MonsterEntity*> monsters = {&game.Dummy({4.6f, -4.4f, 0}, 100000), &game.Dummy({5.4f, -4.4f, 0}),
                                                  &game.Dummy({6.4f, -4.4f, 0})};
    HeroEntity& truffles = game.Place(ECamp::Player, 0, Truffles);
    // The marker appears before the blast lands, so nothing may be lost yet.
    game.WaitUntil([] { return engine::Scene::Find("warning_ellipse_target_new(Clone)") != nullptr; }, "the marker");
    EXPECT_EQ(Loss(*monsters[0]), 0);
    game.Step(1s);
    const int attack = truffles.GetAttValue(AttrType::BasicAtk);
    // The blast reaches the two monsters that stand 0.8 apart but not the third, 1 unit further
    // on.
    EXPECT_EQ(Losses(monsters), (std::vector{attack, attack, 0}));
    game.Remove(truffles);

    HeroEntity& drake = game.Place(ECamp::Player, 0, Drake, 5);
    const MonsterEntity& near = game.Dummy({-2, -4.4f, 0}, 100000);
    game.WaitUntil([] { return !ShotBench::Shots().empty(); }, "the ball");
    // With one ball only, the loss from here on is that ball's alone.
    drake.SkillComponent->SetAIActive(false);
    const int before = Loss(near);
    game.Step(1.6s);
    EXPECT_NEAR(Loss(near) - before, drake.GetAttValueF(AttrType::BasicAtk) * 0.9f, 4);
}

TEST(RosterShots, WaddlesBlizzardFreezesTheWholeHalf) {
    SkillBench game;
    HeroEntity& waddle = game.Place(ECamp::Player, -3, Waddle, 5);
    const MonsterEntity &far = game.Dummy({4.5f, -7.2f, 0}), &own = game.Dummy({0, 2, 0}, 1000, ECamp::Player);
    // The blizzard's id is taken from the combo list of her first skill, then started directly
    // instead of waiting for the combo.
    const int blizzard = SkillComponent::Of(waddle).Skills().front()->Config().ComboSklls[0][1];
    SkillComponent::Of(waddle).OnDoNextSkill(blizzard, nullptr, {});
    game.Step(0.5s);
    EXPECT_GT(far.GetAttValue(AttrType::Frozen), 0);
    EXPECT_EQ(own.GetAttValue(AttrType::Frozen), 0);
    // The freeze reaches the far corner and costs no life by itself.
    EXPECT_EQ(Loss(far), 0);
}

TEST(RosterShots, TarSlowsWhileOneIsInsideAndEndsWithNan) {
    SkillBench game;
    HeroEntity& nan = game.Place(ECamp::Player, 0, Nan);
    game.WaitUntil([] { return !ShotBench::Shots().empty(); }, "the puddle");
    const Vector3 puddle = ShotBench::Shots()[0]->Object().Position();
    MonsterEntity& monster = game.Dummy(puddle);
    // Moves the monster and gives the puddle a moment to notice it before reading the attribute.
    // The origin, used below, lies outside the puddle.
    const auto slowAt = [&](Vector3 position) {
        monster.EntityObj->SetPosition(position);
        game.Step(0.1s);
        return monster.GetAttValue(AttrType(38));
    };
    EXPECT_EQ(slowAt(puddle), 3000);
    EXPECT_EQ(slowAt({}), 0);
    EXPECT_EQ(slowAt(puddle), 3000);
    // The monster went in twice, and the loss is one attack for each time.
    EXPECT_EQ(Loss(monster), 2 * nan.GetAttValue(AttrType::BasicAtk));

    game.Remove(nan);
    // The monster stands in the same spot as before, so only her leaving can have ended the slow.
    EXPECT_EQ(slowAt(puddle), 0);
    EXPECT_TRUE(ShotBench::Shots().empty());

    // Puddles leave no handlers behind.
    game.Place(ECamp::Player, 0, Nan);
    game.Step(1s);
    // The baseline is taken while she is already pouring. Handlers that outlived their puddles
    // would add up over the next six seconds and raise the count.
    const int subscriptions = engine::Subscription::Alive();
    game.Step(6s);
    EXPECT_EQ(engine::Subscription::Alive(), subscriptions);
}

TEST(RosterShots, LeavingAnOlderPuddleEndsItsSlowToo) {
    SkillBench game;
    HeroEntity& nan = game.Place(ECamp::Player, 0, Nan, 5);
    Set(nan, AttrType::AtkSpeed, 10000);   // she pours again long before her last puddles are gone
    game.WaitUntil([] { return ShotBench::Shots().size() == 2; }, "the attack's puddle and the combo's");
    std::vector<MonsterEntity*> monsters;
    for (const ShotBase* puddle : ShotBench::Shots())
        monsters.push_back(&game.Dummy(puddle->Object().Position(), 100000));
    // Four at once means that the first two are still there when the next two arrive, so puddles
    // of different age are in play when the monsters leave.
    game.WaitUntil([] { return ShotBench::Shots().size() == 4; }, "the next two");
    for (MonsterEntity* monster : monsters) {
        EXPECT_GT(monster->GetAttValue(AttrType::SlowDown), 0);
        // Away from old and new puddles alike; a slow that only the newest puddle took back would
        // remain.
        monster->EntityObj->SetPosition({});
    }
    game.Step(0.1s);
    for (const MonsterEntity* monster : monsters) EXPECT_EQ(monster->GetAttValue(AttrType::SlowDown), 0);
}

TEST(RosterShots, ReachTheCornersThatASpyglassOpens) {
    SkillBench game;
    for (const int heroId : {Waddle, Mask, Pip}) {
        HeroEntity& hero = game.Place(ECamp::Player, 0, heroId);
        Set(hero, AttrType::SkillRangeAdd, 5000);
        // Diagonally this is about 4.8 units from the middle cell, and the added range has to
        // cover it.
        MonsterEntity& corner = game.Dummy(MiddleCell + Vector3{3.4f, 3.4f, 0}, 100000);
        game.Step(4s);
        EXPECT_GT(Loss(corner), 0) << heroId;
        game.Remove(hero);
        game.Entities().ReleaseMonster(&corner);
    }
}

TEST(RosterShots, CaptainsShareTheirShotsOut) {
    SkillBench game({.Crew = {{Polly, 521001, Anne}}});
    // Starts the captain's skill without a target, so it picks its own, and waits until its shots
    // have landed.
    const auto cast = [&](ECamp camp) {
        BaseSkill& skill = *game.Battle().GetCaptainEntity(camp)->CaptainSkill;
        ASSERT_TRUE(skill.CanRelease());
        skill.StartCast(nullptr);
        game.Step(3s);
    };
    const MonsterEntity& own = game.Dummy({0, 4, 0}, 500, ECamp::Player);
    cast(ECamp::Opponent);
    EXPECT_EQ(Loss(own), 100) << "one ball of Redbeard's, not six";

    std::vector<MonsterEntity*> enemies = {&game.Dummy({-2.8f, -2, 0})};
    cast(ECamp::Player);
    // The 5% turns 104 into 109.2, which is dealt as 109. A lone enemy takes three knives.
    EXPECT_EQ(Loss(*enemies[0]), 104 + 109 + 109) << "the first knife's wound adds 5% to the others";
    for (float y : {-3.f, -4.f, -5.f, -6.f, -7.f}) enemies.push_back(&game.Dummy({-2.8f, y, 0}));
    cast(ECamp::Player);
    // With six enemies each takes two knives, 104 + 109 = 213. The first one also keeps its 322
    // from the cast before, but takes 213 now and not 218, so the old wound no longer counts.
    EXPECT_EQ(Losses(enemies), (std::vector{322 + 213, 213, 213, 213, 213, 213}));
}

}   // namespace
}   // namespace skill_test
