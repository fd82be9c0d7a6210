/*
 * Exercises skills from the single condition check and damage formula up to whole casts, summons,
 * passive skills and recycled monsters. Most tests build a row with Attack, put fighters on a
 * SkillBench, cast directly or step the clock, and compare life lost or monsters alive. Passive
 * skills are observed through AddProbe, which makes one known skill wait for a chosen event, and
 * TimesFired, which counts the buffs it left. Some tests rewrite shared table rows or use
 * singletons, and such changes outlast the battle that made them.
 */
#include "SkillBench.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/BattleProbe.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/entity/ArcMove.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/state/MonsterStateComponent.h"
#include "battle/flow/SideWaveSystems.h"
#include "battle/skill/CollisionSkill.h"
#include "battle/skill/SkillAIComponent.h"
#include "battle/skill/SkillConditionManager.h"
#include "battle/skill/SkillFactory.h"
#include "battle/skill/TDamageSystem.h"
#include "battle/skill/TargetFactory.h"
#include "battle/skill/TriggerDepth.h"
#include "battle/skill/kinds/AssignTargetSkill.h"
#include "battle/skill/kinds/ChargeSkill.h"
#include "battle/skill/kinds/LaserSkill.h"
#include "battle/skill/kinds/SummonCommonSkill.h"
#include "battle/skill/kinds/SummonWaveSkill.h"
#include "battle/skill/kinds/TrapSkill.h"
#include "engine/core/Log.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "support/ExpectLog.h"
#include "tables/SkillCfg.h"
#include "tables/SkillConditionCfg.h"
#include "tables/XBuffCfg.h"
#include "tables/XMonsterCfg.h"

namespace skill_test {
namespace {

constexpr int SecondBlow = 50711, OnCrit = 12;

// Builds a row that hits within range 3. The damage {17, 3, 15000} makes 300 out of a BasicAtk of
// 200, while {0, 1, 100} makes a flat 100. The filter holds the order first and the largest number
// of targets second.
SkillCfg Attack(Cells& cells, std::vector<int> damage, std::vector<int> filter = {1, 1}) {
    SkillCfg row{};
    row.ID = 77;
    row.SkillActionType = row.AutoRelease = row.TargetType = 1;
    row.AttRange = 3;
    row.AttrDamage = cells(damage);
    row.FilterCondition = cells(filter);
    return row;
}

// Makes Stripes' passive skill, which adds 2% attack speed each time it fires, wait for another event in this run.
void AddProbe(CombatEntity& entity, ConditionType event, CfgArray<int> params) {
    // The row is shared by all who own the skill, so probes that live at the same time wait for
    // the same event, and the last call decides its parameters.
    constexpr int probe = 50821;
    auto& row = const_cast<SkillConditionCfg&>(GetRow<SkillConditionCfg>(GetRow<SkillCfg>(probe).Condition[0]));
    row.Condition = int(event);
    row.Params = params;
    entity.SkillComponent->AddSkill(probe, false);
}
// Buffs add up over a test, so a caller that probes several events in turn has to compare with the
// count before.
int TimesFired(const CombatEntity& entity) { return entity.BuffComponent->CountBuffs(50801); }

// Asks CheckCondition directly, without a battle. Life limits are in ten-thousandths and are met
// only by the change that crosses them: with 5000, going from 0.6 to 0.5 passes, but from 0.5 to
// 0.4 does not. MoveDistance works alike: 9.5 to 10.5 crosses a multiple of 10, 11 to 19 crosses
// none. KillMonsterNum passes on multiples, 15 for 5, and a step of 0 never passes instead of
// dividing by it. AttackCount passes from its limit upwards.
TEST(SkillConditions, EventRowsCompareTheirArguments) {
    using enum ConditionType;
    const struct {
        ConditionType Event;
        std::vector<int> Params;
        ConditionArgs Args;
        bool Passes;
    } cases[] = {
        {AttackerHPLow, {5000}, {0.6f, 0.5f}, true},
        {AttackerHPLow, {5000}, {0.5f, 0.4f}, false},
        {AttackerHPLow, {}, {0.6f, 0}, false},
        {BeAttackerHPHig, {5000}, {0, 1}, true},
        {BeAttackerHPHig, {5000}, {0.5f, 1}, false},
        {OnAddSkillSelf, {}, ConditionArgs(77), true},
        {OnAddSkillSelf, {}, ConditionArgs(78), false},
        {PickUpDrop, {4, 5}, {}, true},
        {PickUpDrop, {4, 5}, ConditionArgs(5), true},
        {PickUpDrop, {}, ConditionArgs(5), false},
        {KillMonsterNum, {5}, ConditionArgs(15), true},
        {KillMonsterNum, {0}, ConditionArgs(5), false},
        {AttackCount, {3}, ConditionArgs(4), true},
        {AttackCount, {3}, ConditionArgs(2), false},
        {HeroCombine, {501001}, ConditionArgs(501001), true},
        {MoveDistance, {10}, {9.5, 10.5}, true},
        {MoveDistance, {10}, {11, 19}, false},
        {DeathBlow, {}, {}, false},
        {SkillTargetHPValueRate, {5000}, {}, false},
        {WallDistanceLessThan, {3}, {3, 4}, true},
        {Crit, {}, {}, true},
    };
    Cells cells;
    // Its ID 77 is what the two OnAddSkillSelf cases compare with.
    const SkillCfg skill = Attack(cells, {});
    for (const auto& each : cases) {
        SkillConditionCfg row{};
        row.Type = int(ConditionKind::Event);
        row.Condition = int(each.Event);
        row.Params = cells(each.Params);
        EXPECT_EQ(SkillConditionManager::CheckCondition(skill, nullptr, &row, each.Event, each.Args), each.Passes)
            << "case " << &each - cases;
        // None of the rows waits for Relive, so the same row and arguments must fail for it.
        EXPECT_FALSE(SkillConditionManager::CheckCondition(skill, nullptr, &row, Relive, each.Args));
    }
}

// Every case starts from 300, which is 200 BasicAtk times 1.5, and changes only the attributes
// listed. Bonuses are in ten-thousandths and add up before they multiply: 5000, 2500 and 2500
// double the blow to 600, and BossDamage stays out because the target is no boss. Chances are set
// to 10001, just above the full 10000, so that no roll can miss.
TEST(Skills, DamageFollowsTheFormula) {
    using enum AttrType;
    constexpr auto Damage = EHurtType::Damage, Crit = EHurtType::Crit, Seckill = EHurtType::Seckill;
    using Values = std::vector<std::pair<AttrType, float>>;
    // Expected holds the hurt, the life drained, the damage thrown back and the type. A shield of
    // 20000 still lets 1 through. Two burning stacks at 2500 add half, giving 450. The poison case
    // multiplies 100000 by 100000, more than a 32-bit int can hold; the exact result 300000300
    // becomes 300000288 because floats of that size are 32 apart. The one-hit kill takes the
    // dummy's whole 1000 life.
    const struct {
        Values Attacker, Target;
        TDamageSystem::HitResult Expected;
    } cases[] = {
        {{}, {}, {300, 0, 0, Damage}},
        {{{CritRate, 10001}, {CritDmg, 5000}}, {}, {450, 0, 0, Crit}},
        {{{DmgInc, 5000}, {NormalMonsterDamage, 2500}, {BossDamage, 9000}},
         {{InjuredHurtRate, 2500}},
         {600, 0, 0, Damage}},
        {{}, {{Shield, 20000}}, {1, 0, 0, Damage}},
        {{{EnemyBurningHurtAdd, 2500}}, {{Burning, 2}}, {450, 0, 0, Damage}},
        {{{EnemyPoisoningHurtAdd, 100000}}, {{Poisoning, 100000}}, {300000288, 0, 0, Damage}},
        {{{HP, 1}, {BloodSuckRate, 10000}, {BloodSuckHealRate, 5000}}, {{FightBack, 2500}}, {300, 150, 75, Damage}},
        {{}, {{ShieldNumb, 2}}, {0, 0, 0, EHurtType::ShieldNumb}},
        {{}, {{Dodge, 10001}}, {0, 0, 0, EHurtType::Dodge}},
        {{}, {{Unbeatable, 1}, {FightBack, 2500}}, {0, 0, 0, EHurtType::Unbeatable}},
        {{{OneHitKillRate, 10001}}, {}, {1000, 0, 0, Seckill}},
        {{{OneHitKillRate, 10001}}, {{SeckillResist, 1}}, {300, 0, 0, Damage}},
    };
    Cells cells;
    const SkillCfg row = Attack(cells, {17, 3, 15000});
    SkillBench game;
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        HeroEntity& hero = game.Passive();
        MonsterEntity& target = game.Dummy();
        Set(hero, BasicAtk, 200);
        for (const auto& [type, value] : each.Attacker) Set(hero, type, value);
        for (const auto& [type, value] : each.Target) Set(target, type, value);
        const auto hit = TDamageSystem::Process(CollisionSkill(row, hero), hero, target, 0, ESkillCrit::Common);
        EXPECT_EQ(hit.Hurt, each.Expected.Hurt);
        EXPECT_EQ(hit.Hemophagia, each.Expected.Hemophagia);
        EXPECT_EQ(hit.FightBack, each.Expected.FightBack);
        EXPECT_EQ(hit.Type, each.Expected.Type);
        // The next case places a fresh pirate on cell 0, so attributes from this one cannot leak
        // into it.
        game.Remove(hero);
    }

    HeroEntity& hero = game.Passive();
    MonsterEntity& monster = game.Dummy();
    Set(monster, BasicAtk, 200);
    // A monster's blow costs a pirate nothing, even when the crit is forced.
    EXPECT_EQ(TDamageSystem::Process(CollisionSkill(row, monster), monster, hero, 0, ESkillCrit::Crit).Hurt, 0);
}

// The pirate stands on MiddleCell with range 3. High, corner and low have 300, 100 and 200 life at
// heights 1, 2.7 and -2 from her, and every other monster fails one condition: distance, camp,
// concealment or death. The different life and heights give each order its own list.
TEST(Skills, TargetsFollowTheFilter) {
    Cells cells;
    SkillBench game;
    HeroEntity& hero = game.Passive();
    CombatEntity* high = &game.Dummy(MiddleCell + Vector3{0, 1, 0}, 300);
    // About 3.96 away in a straight line, but under 3 on each axis.
    CombatEntity* corner = &game.Dummy(MiddleCell + Vector3{2.9f, 2.7f, 0}, 100);   // the range is a square
    CombatEntity* low = &game.Dummy(MiddleCell + Vector3{0, -2, 0}, 200);
    game.Dummy(MiddleCell + Vector3{4, 0, 0}, 50);
    game.Dummy(MiddleCell, 50, ECamp::Player);
    Set(game.Dummy(MiddleCell, 50), AttrType::Conceal, 1);
    game.Dummy(MiddleCell, 50).TakeHurt(nullptr, 50);

    const auto select = [&](std::vector<int> filter) {
        const SkillCfg row = Attack(cells, {}, filter);
        std::vector<CombatEntity*> found;
        for (const EntityRef& target : CollisionSkill(row, hero).GetAttackTargets()) found.push_back(target.Get());
        return found;
    };
    using List = std::vector<CombatEntity*>;
    // Order 1 takes the least life first, 100 and then 200; order 4 takes the most, 300 and then
    // 200.
    EXPECT_EQ(select({1, 2}), (List{corner, low}));
    EXPECT_EQ(select({4, 2}), (List{high, low}));
    EXPECT_EQ(select({2, 1}), (List{low}));
    EXPECT_EQ(select({5, 9}), (List{corner, high, low}));
    // Order 3 draws at random, but when it may take more than there are, the list keeps its own
    // order, from the lowest position up.
    EXPECT_EQ(select({3, 5}), (List{low, high, corner}));
    EXPECT_EQ(select({3, 0}), List{});
    EXPECT_EQ(select({7, 1}), (List{low, high, corner, game.Battle().GetCaptainEntity(ECamp::Opponent)}));
    // Ten draws, since a single one could return two different targets by luck.
    for (int i = 0; i < 10; ++i) {
        const List drawn = select({3, 2});
        ASSERT_EQ(drawn.size(), 2u);
        EXPECT_NE(drawn[0], drawn[1]);
    }
    // 10000 adds the full range again, so 3 becomes 6 and the monster at distance 4 joins.
    Set(hero, AttrType::SkillRangeAdd, 10000);
    EXPECT_EQ(select({1, 9}).size(), 4u);

    TargetFactory& finder = game.Battle().GetTargetFactory();
    // High, corner, low, the one at distance 4, the player's dummy and the bench's own monster.
    ASSERT_EQ(finder.MonsterTargetList().size(), 6u) << "of both camps, without the hidden and the dead one";
    EXPECT_EQ(finder.MonsterTargetList().front().Get(), low);
    // By life, the two with 50 come first, so index 2 is the one with 100.
    EXPECT_EQ(finder.MonsterTargetListHP()[2].Get(), corner);
    for (const Vector3 point : finder.GetPositions(101, 5, ECamp::Player)) EXPECT_LT(point.y, 0);
    EXPECT_EQ(finder.GetPositions(101, 5, ECamp::Opponent).size(), 5u);
    ExpectLog("未找到技能位置父节点: 177");
    EXPECT_TRUE(finder.GetPositions(177, 1, ECamp::Player).empty());
}

TEST(Skills, AttackSpeedAndStunsSetThePace) {
    SkillBench game;
    HeroEntity& hero = game.Place(ECamp::Player, 0, Waddle);
    MonsterEntity& target = game.Dummy(MiddleCell, 100000);
    // Turns lost life into a number of hits, which works only while each hit takes exactly the
    // BasicAtk and the target survives.
    const auto hitsIn = [&](std::chrono::seconds time) {
        const int before = Loss(target);
        game.Step(time);
        return (Loss(target) - before) / hero.GetAttValue(AttrType::BasicAtk);
    };
    // Lets the first attack get under way, so that the measured time holds steady attacks only.
    hitsIn(1s);
    EXPECT_NEAR(hitsIn(6s), 6, 1);
    // 10000 doubles the speed: six hits in six seconds become twelve. The tolerance of 1 covers
    // where the window cuts the rhythm.
    Set(hero, AttrType::AtkSpeed, 10000);
    EXPECT_NEAR(hitsIn(6s), 12, 1);
    Set(hero, AttrType::Dizziness, 1);
    // Gives blows released before the stun a second to land; the count starts after that.
    hitsIn(1s);
    EXPECT_EQ(hitsIn(2s), 0);
}

// The charge of 500 ms leaves time to take away the target or the owner before the blow, and each
// step of 0.6s runs past it. A monster taken from the pool again has the same address as before,
// so a cast that kept only the pointer would hit the new one.
TEST(Skills, ACastThatLosesItsTargetOrOwnerHitsNobody) {
    Cells cells;
    SkillCfg row = Attack(cells, {0, 1, 100});
    row.ChargeTime = 500;
    SkillBench game;
    HeroEntity& hero = game.Passive();
    const auto cast = [&](CombatEntity* target) { std::make_shared<AssignTargetSkill>(row, hero)->StartCast(target); };

    MonsterEntity& target = game.Dummy();
    cast(nullptr);
    cast(&target);
    game.Entities().ReleaseMonster(&target);
    // The pool hands out the monsters that were built while loading first.
    for (int tries = 0; &game.Dummy({8, 0, 0}) != &target; ++tries) ASSERT_LT(tries, 100);
    MonsterEntity& reborn = target;
    reborn.EntityObj->SetPosition(MiddleCell);
    game.Step(0.6s);
    EXPECT_EQ(Loss(reborn), 0);

    // The same object can be hit by a cast made in its present life, which shows that the zero
    // above is not caused by the setup.
    cast(&reborn);
    game.Step(0.6s);
    EXPECT_EQ(Loss(reborn), 100);
    cast(&reborn);
    // The owner now goes during the charge, so the loss stays at the 100 of the previous cast.
    game.Remove(hero);
    game.Step(0.6s);
    EXPECT_EQ(Loss(reborn), 100);
}

TEST(Skills, ACastThatFailsIsNotTheLast) {
    SkillBench game;
    game.Place(ECamp::Player, 0, Polly);
    const MonsterEntity& target = game.Dummy(MiddleCell, 100000);
    int casts = 0;
    // Only the first cast throws. An exception that left the skill stuck in its cast would keep
    // the count at 1.
    BattleProbe::Ins().SkillCast = [&](int) {
        if (++casts == 1) throw std::runtime_error("a broken listener");
    };
    ExpectLog("a broken listener");
    game.Step(4s);
    // The probe is shared and its function refers to the local casts, so it must be cleared before
    // this test returns.
    BattleProbe::Ins() = {};
    EXPECT_GT(Loss(target), 0);
    EXPECT_EQ(casts, 5) << "one in each cool-down";
}

// Counts living subscriptions at two moments of rest. The attack is switched off and given a
// second to finish before each count, so that listeners of a running combo are not mistaken for
// leftovers. Four more seconds of combos must not raise the number.
TEST(Skills, ComboSkillsLeaveNoListenersBehind) {
    SkillBench game;
    game.Dummy(MiddleCell, 1000000);
    HeroEntity& stripes = game.Place(ECamp::Player, 0, 508001);
    game.Step(1.5s);
    stripes.SkillComponent->SetAIActive(false);
    game.Step(1s);
    const int early = engine::Subscription::Alive();
    stripes.SkillComponent->SetAIActive(true);
    game.Step(4s);
    stripes.SkillComponent->SetAIActive(false);
    game.Step(1s);
    EXPECT_EQ(engine::Subscription::Alive(), early);
    stripes.SkillComponent->Clear();
    EXPECT_EQ(engine::Subscription::Alive(), early - 1) << "the attack; its combos have no cool-down to listen for";
}

// The blow is changed to name itself as its follow-up on a crit, as "12;50711", and the crit rate
// of 10001 makes every blow a crit. Without a limit on the depth this would never return.
TEST(Skills, RowsThatTriggerEachOtherStop) {
    SkillBench game;
    HeroEntity& hero = game.Passive();
    MonsterEntity& target = game.Dummy(MiddleCell, 1000000);
    Set(hero, AttrType::BasicAtk, 10);
    Set(hero, AttrType::CritRate, 10001);
    const std::string next = fmt::format("{};{}", OnCrit, SecondBlow);
    game.Battle().Cards().Rows.ModifySkill(hero.OwnerInsID, SecondBlow, {.Name = "NextId", .Value = next});

    ExpectLog("Skill 50711 is part of a chain");
    SkillComponent::Of(hero).OnDoNextSkill(SecondBlow, &target);
    // Each blow takes 20, so the loss shows that exactly Limit blows landed.
    EXPECT_EQ(Loss(target), 20 * TriggerDepth::Limit);
}

// Both probes wait for one idle second. The first must fire within 1.3 seconds, and 0.3 seconds
// later the second has fired as well, while the first has not fired twice.
TEST(PassiveSkills, EachIdleHeroReactsByHisOwnClock) {
    Cells cells;
    SkillBench game;
    HeroEntity &first = game.Passive(), &second = game.Passive(Polly, 1);
    AddProbe(first, ConditionType::StandTenSec, cells({1}));
    AddProbe(second, ConditionType::StandTenSec, cells({1}));
    const double start = engine::Clock::Time();
    game.WaitUntil([&] { return TimesFired(first) == 1; }, "the idle event");
    EXPECT_LT(engine::Clock::Time() - start, 1.3);
    game.Step(0.3s);
    EXPECT_EQ(TimesFired(first), 1);
    EXPECT_EQ(TimesFired(second), 1);

    game.LeaveBattle();
    game.StartBattle();
    // The logic is a singleton that outlives the battle, so the short wait of the probes must be
    // gone when the next battle starts.
    EXPECT_GT(SkillConditionLogic::Ins().NeedCheckIdleStateTime, 1000);
}

// 5000 damage against 1000 life would kill at once. The probe leaves 1 life after the first hit,
// but the same skill object is saved from only once, so its second hit kills.
TEST(PassiveSkills, ADeathBlowSavesOnceFromEachSkill) {
    Cells cells;
    const SkillCfg row = Attack(cells, {0, 1, 5000});
    SkillBench game;
    HeroEntity& hero = game.Passive();
    MonsterEntity& target = game.Dummy();
    AddProbe(target, ConditionType::DeathBlow, {});
    const auto skill = std::make_shared<CollisionSkill>(row, hero);
    skill->OnCollisionEnter(hero, target);
    EXPECT_EQ(Life(target), 1);
    skill->OnCollisionEnter(hero, target);
    EXPECT_TRUE(target.IsTriggerDead);
}

TEST(PassiveSkills, AttackCountsStartAgainAfterTheyFire) {
    Cells cells;
    SkillBench game;
    HeroEntity& drake = game.Place(ECamp::Player, 0, 513001);
    MonsterEntity& target = game.Dummy(MiddleCell, 100000);
    AddProbe(drake, ConditionType::AttackCount, cells({2}));
    game.WaitUntil([&] { return TimesFired(drake) == 2; }, "the second time");
    // Two attacks for each firing make four. A count that ran on past 2 would pass again at the
    // third attack, and the loss would be only three blows.
    EXPECT_EQ(Loss(target), 4 * drake.GetAttValue(AttrType::BasicAtk));
}

// The event is sent twice for the same node, before and after the monster dies, and only the first
// may wake the probe.
TEST(PassiveSkills, ALaserWakesThemOnlyOnALivingTarget) {
    SkillBench game;
    HeroEntity& hero = game.Passive();
    MonsterEntity& target = game.Dummy();
    AddProbe(hero, ConditionType::LaserHitMainTarget, {});
    SkillConditionLogic::Ins().OnLaserHitMainTarget(&hero, *target.EntityObj);
    target.TakeHurt(nullptr, Life(target));
    SkillConditionLogic::Ins().OnLaserHitMainTarget(&hero, *target.EntityObj);
    EXPECT_EQ(TimesFired(hero), 1);
}

TEST(PassiveSkills, EventsThatNoBattleSendsYetWakeThemToo) {
    using enum ConditionType;
    Cells cells;
    SkillBench game;
    HeroEntity& hero = game.Passive();
    SkillConditionLogic& logic = SkillConditionLogic::Ins();
    // Every round sends all the events but probes only one, so a count of 1 also shows that the
    // others did not wake it. The value 4 matches both the drop and the item.
    for (const ConditionType event : {Relive, PickUpDrop, PlayerRunway, SellWeapon, GetQualityItem, PlayerMove}) {
        const int before = TimesFired(hero);
        AddProbe(hero, event, cells({4}));
        logic.OnEventOnRelive(&hero);
        logic.OnPickUpDrop(&hero, 4);
        logic.OnRunway(&hero);
        logic.OnSellWeapon(&hero);
        logic.OnGetTargetItem(&hero, 4);
        logic.EnterMoveState(&hero);   // counts only outside a fight
        EXPECT_EQ(TimesFired(hero) - before, event == PlayerMove ? 0 : 1) << int(event);
        // The next round rewrites the same row and adds the skill anew, so the old one has to go
        // first.
        SkillComponent::Of(hero).RemovePassiveSkill(50821);
    }
}

TEST(Skills, AWaveSystemLetsHeroesSummonOneAfterTheOther) {
    Cells cells;
    SkillBench game;
    // The row is changed before the pirates are placed, so their attack is built as a summoning
    // skill.
    auto& row = const_cast<SkillCfg&>(GetRow<SkillCfg>(50101));   // Polly's attack
    row.SkillType = int(ESkillType::SummonWave);
    row.TypeParams = cells.Floats({4020060, 1, 0});
    row.DelayShotTime = 0;
    game.Battle().HeroWaves().DoSummonSkills({&game.Passive(Polly, 1), &game.Passive(Polly, 200)});
    // One ship after 0.45s, the second by 0.9s, and still two at 1.35s: the pirates take turns and
    // each summons once.
    for (const size_t count : {1u, 2u, 2u}) {
        game.Step(0.45s);
        EXPECT_EQ(game.Alive(4020060).size(), count);
    }
}

TEST(Skills, QueriesThatNoSkillUsesYet) {
    Cells cells;
    SkillBench game;
    HeroEntity& hero = game.Passive();
    SkillComponent& skills = SkillComponent::Of(hero);
    BaseSkill& attack = *skills.Skills().front();
    EXPECT_EQ(skills.GetArriveDistance(), attack.GetAttRange());
    EXPECT_TRUE(!SkillComponent::CheckShake(0) && SkillComponent::CheckShake(10001));
    attack.SetCDTimeInit();
    // With no time passed the attack is still cooling down; after a minute it is ready.
    for (const int passedMs : {0, 60000}) {
        attack.SetBondsSkillTS(passedMs);
        attack.UpdateCDTime();
        EXPECT_EQ(attack.CheckCD(), passedMs > 0);
    }

    MonsterEntity &near = game.Dummy(), &concealed = game.Dummy();
    game.Dummy(MiddleCell + Vector3{4, 0, 0});
    Set(concealed, AttrType::Conceal, 1);
    game.Step(0.2s);
    // The concealed monster on the same spot and the one 4 away are both left out.
    EXPECT_EQ(game.Battle().GetTargetFactory().SelectRangTargets(MiddleCell, 2), TargetList{&near});

    for (int i = 0; i < 2; ++i) hero.AddBuff(50801, &hero, &hero);
    EXPECT_EQ(hero.BuffComponent->GetBuffByID(50801).size(), 2u);
    EXPECT_EQ(hero.BuffComponent->GetBuffsByBuffType(BuffType(GetRow<XBuffCfg>(50801).BuffType)).size(), 2u);

    SkillCfg row{};
    // The second entry is one number short, and the sum has to get past it.
    row.AddType = cells.Rows({{int(AttrType::Dodge), 3}, {int(AttrType::Dodge)}});
    Set(hero, AttrType::Dodge, 5000);
    EXPECT_FLOAT_EQ(TDamageSystem::CalculateWeaponDamageAddition(row, *hero.AttrComponent, 10), 15);

    auto& bonds = HeroStatisticsManager::Ins()->PlayerBondsSkills;
    bonds.assign(2, {});
    // Only the second slot names the attack, so only index 1 may be announced.
    bonds[1].SkillId = attack.ID;
    std::vector<int> announced;
    const auto listener = ZaveDedi::EventMgr().Add(EventConfig::BondsSkillPlayerRelease,
                                                   [&](const auto& bond) { announced.push_back(bond.Index); });
    skills.CheckBondsSkill(attack);
    EXPECT_EQ(announced, std::vector{1});
}

TEST(Skills, AnActiveHeroReportsADeathWithoutItsArguments) {
    SkillBench game;
    auto& ai = *game.Passive().GetComponent<HeroSkillAIComponent>();
    ExpectLog("传入参数列表有误");
    int reports = 0;
    const engine::LogListener listener([&](engine::LogLevel, std::string_view) { ++reports; });
    // Sends the death without arguments and returns the log lines it caused. The exchange sets the
    // counter back to 0, so each call counts only its own.
    const auto reportsOfADeath = [&] {
        ZaveDedi::StrEventMgr().Notify(BattleEntityEvent::PlayerDeath, {});
        return std::exchange(reports, 0);
    };
    ai.Init();
    // The component is initialised but inactive here and must ignore the event; after it becomes
    // active the same event is reported once, and after Destory not at all.
    EXPECT_EQ(reportsOfADeath(), 0);
    ai.IsActive = true;
    EXPECT_EQ(reportsOfADeath(), 1);
    ai.Destory();
    EXPECT_EQ(reportsOfADeath(), 0);
}

// Time is ticked by hand: 2 of the 3 seconds are not enough, and the last one completes them.
TEST(PassiveSkills, ATimedRowBuffsTheMonsterLater) {
    Cells cells;
    SkillBench game;
    MonsterEntity& monster = game.Dummy();
    AddProbe(monster, ConditionType::MonsterCreateEndByTime, cells({3}));
    SkillConditionLogic::Ins().MonsterCreateEndByTime(&monster);
    monster.TickTimeCD(2);
    EXPECT_EQ(TimesFired(monster), 0);
    monster.TickTimeCD(1);
    EXPECT_EQ(TimesFired(monster), 1);
}

TEST(PassiveSkills, ANewHeroWakesOnlyHisOwnersCrew) {
    SkillBench game;
    HeroEntity &mate = game.Passive(), &hidden = game.Passive(Polly, 1);
    AddProbe(mate, ConditionType::HeroCampCreated, {});
    // The camp is still the same, so only the different owner can keep the mate's probe asleep.
    hidden.OwnerInsID = 4711;   // as in a side battle, whose bottom camp is Player too
    SkillConditionLogic::Ins().OnHeroCreated(&hidden);
    hidden.OwnerInsID = mate.OwnerInsID;
    EXPECT_EQ(TimesFired(mate), 0);
    game.Passive(Polly, 200);
    EXPECT_EQ(TimesFired(mate), 1);
}

// The boss has 1000 life and takes 5000 in the middle of a cast. What is left of the cast must not
// pull him out of his death state, so the state is checked in every frame until the reference
// reports that this life is over.
TEST(Skills, ABossThatDiesWhileHeCastsStaysDead) {
    SkillBench game;
    MonsterEntity& boss = game.Stand(4010050, MiddleCell);
    const EntityRef life = boss;
    game.WaitUntil([&] { return !boss.MoveComp->CanMove(); }, "the cast");
    game.Step(0.7s);
    boss.TakeHurt(nullptr, 5000);
    game.Step(0.15s);
    while (life) {
        ASSERT_EQ(boss.StateComponent->GetStateType(), StateType::Death);
        game.Frame();
    }
    MonsterEntity& next = game.Stand(4010050, MiddleCell);
    // A cast cut off by death must not leave the next boss unable to move.
    EXPECT_TRUE(next.MoveComp->CanMove());
    game.WaitUntil([&] { return !next.MoveComp->CanMove(); }, "a cast in his next life");
}

TEST(SkillKinds, APiratesSummonsAreBornWithHisLife) {
    Cells cells;
    SkillCfg row = Attack(cells, {});
    row.SkillPosition = 100;
    row.TypeParams = cells.Floats({4020060, 2, 0});   // the ghost ship's row gives no life of its own
    SkillBench game;
    HeroEntity& hero = game.Passive();
    std::make_shared<SummonWaveSkill>(row, hero)->StartCast(nullptr);
    std::make_shared<SummonCommonSkill>(row, hero)->StartCast(nullptr);
    const std::vector<MonsterEntity*> ships = game.Alive(4020060);
    // Both kinds of skill summon two each, so the life and the march below are checked for both.
    ASSERT_EQ(ships.size(), 4u);
    game.Step(1.5s);
    for (const MonsterEntity* ship : ships) {
        EXPECT_EQ(Life(*ship), hero.GetAttValue(AttrType::MaxHP));
        EXPECT_GT(ship->Position().y, 1) << "it marches on the opponent";
    }
}

TEST(SkillKinds, AMonstersSummonsHaveItsLifeIfTheirRowGivesNone) {
    Cells cells;
    SkillCfg row = Attack(cells, {});
    row.TypeParams = cells.Floats({5220011, 1, 0});
    SkillBench game;
    // The summoner has 700 rather than the usual 1000, so the life of the offspring can only come
    // from it.
    std::make_shared<SummonCommonSkill>(row, game.Dummy({}, 700))->StartCast(nullptr);
    ASSERT_EQ(game.Alive(5220011).size(), 1u);
    EXPECT_EQ(Life(*game.Alive(5220011)[0]), 700);
}

// The fourth parameter, 5000, halves the life with each further split: 800, 400, then 200. The
// third is cast by the first offspring, so the count belongs to the whole family and not to a
// single caster.
TEST(SkillKinds, MonstersOfOneOriginWeakenEachOthersOffspring) {
    Cells cells;
    SkillCfg row = Attack(cells, {});
    row.TypeParams = cells.Floats({4020060, 1, 0, 5000});
    SkillBench game;
    MonsterEntity& origin = game.Dummy({}, 800);
    const float twice[] = {2, 1};
    origin.SetPowerUp(twice);
    const auto split = [&](MonsterEntity& monster) {
        std::make_shared<SummonWaveSkill>(row, monster)->StartCast(nullptr);
        // The newest ship is the last in the list, which holds only as long as Monsters keeps them
        // in order of birth.
        return game.Alive(4020060).back();
    };
    MonsterEntity* first = split(origin);
    EXPECT_EQ(Life(*first), 800);
    EXPECT_EQ(Life(*split(origin)), 400);
    EXPECT_EQ(Life(*split(*first)), 200);
}

TEST(SkillKinds, AThrownMonsterAppearsEvenIfItsEffectEndsOnTheWay) {
    Cells cells;
    SkillCfg row = Attack(cells, {});
    row.TypeParams = cells.Floats({4020030, 1, 1});
    row.SkillPosition = 101;
    SkillBench game;
    const_cast<XMonsterCfg&>(GetRow<XMonsterCfg>(4020030)).SummonEffect = 210;   // half a second
    std::make_shared<SummonCommonSkill>(row, game.Stand(4010040, {9, 9, 0}))->StartCast(nullptr);
    ASSERT_EQ(game.Alive(4020030).size(), 1u);
    const MonsterEntity& thrown = *game.Alive(4020030)[0];
    // The monster already counts as alive while it is thrown, but stays hidden until it lands. Its
    // effect is over after half a second, so showing it must not depend on the effect.
    EXPECT_FALSE(thrown.EntityObj->Shown());
    game.Step(4s);
    EXPECT_TRUE(thrown.EntityObj->Shown() && thrown.CanWalk());
}

TEST(SkillKinds, AMonsterMarchesOnAfterItsCharge) {
    Cells cells;
    SkillCfg row = Attack(cells, {});
    row.ChargeTime = 300;
    SkillBench game;
    // The boss comes second because he lengthens the charge in the row that both share.
    for (const int monsterId : {5210011, 4010010}) {
        MonsterEntity& monster = game.Send(ECamp::Opponent, monsterId, 1000, 1);
        game.Step(1s);
        monster.SkillComponent->Clear();
        if (monster.IsBoss()) row.ChargeTime = 1500;   // longer than he stands
        std::make_shared<ChargeSkill>(row, monster)->StartCast(nullptr);
        game.Step(3s);
        const Vector3 position = monster.Position();
        game.Step(0.5s);
        // Half a second at speed 1 is half a unit, so the charge has given back the normal march.
        EXPECT_NEAR(Distance(monster.Position(), position), 0.5f, 0.1f) << monsterId;
        game.Entities().ReleaseMonster(&monster);
    }
}

// Trap and laser use one row that also asks for a push. The trap deals its 100 without pushing,
// while the laser does push.
TEST(SkillKinds, LasersWarmUpAndTrapsAnnounceTheirEnd) {
    Cells cells;
    SkillCfg row = Attack(cells, {0, 1, 100});
    row.Repel = cells({3, 14000});
    SkillBench game;
    HeroEntity& hero = game.Passive();

    MonsterEntity& trapped = game.Dummy();
    const auto trap = std::make_shared<TrapSkill>(row, hero);
    trap->OnCollisionEnter(hero, trapped);
    EXPECT_EQ(Loss(trapped), 100);
    EXPECT_FALSE(trapped.MoveComp->IsRepel);
    int endings = 0;
    // The listener is bound to this trap's InsID, so it hears only the end of this one.
    const engine::Subscription listener = game.Battle().Context.Messages.Add(
        BattleEventType::TrapFinished, engine::EventName(trap->InsID), [&](const auto&) { ++endings; });
    trap->OnRemove();
    EXPECT_EQ(endings, 1);

    MonsterEntity& lit = game.Dummy();
    Set(lit, AttrType::SkillDmgInc, 1);
    const auto laser = std::make_shared<LaserSkill>(row, hero);
    for (int hit = 0; hit < 3; ++hit) laser->OnCollisionEnter(hero, lit);
    // Each further hit on the same target adds 10, which makes 330 instead of 300.
    EXPECT_EQ(Loss(lit), 100 + 110 + 120);
    EXPECT_TRUE(lit.MoveComp->IsRepel);
}

TEST(SkillKinds, InkWhoseOwnerIsGoneHitsNobody) {
    SkillBench game;
    HeroEntity& pirate = game.Passive();
    // Each round releases the monster at another stage of its attack and then waits 2.5 seconds,
    // long enough for ink that was still on its way to arrive. A hit would show in the pirate's
    // DmgInc.
    for (const auto lifetime : {1.5s, 2.5s}) {   // while the ink hovers, and while it flies
        MonsterEntity& inky = game.Stand(5260011, {0, 0, 0});
        game.Step(lifetime);
        game.Entities().ReleaseMonster(&inky);
        game.Step(2.5s);
        EXPECT_EQ(pirate.GetAttValue(AttrType::DmgInc), 0);
    }
}

TEST(BattleTools, AnArcEndsOnItsTarget) {
    SkillBench game;
    MonsterEntity& monster = game.Dummy({0, -1, 0});
    // A distance of 0.15 is too short for an arc, so no time is returned.
    EXPECT_EQ(XCommonTools::DisplayMove(&monster, {0.15f, -1, 0}, 0.5f, 0.4f), 0);
    EXPECT_FLOAT_EQ(XCommonTools::DisplayMove(&monster, {3, -1, 0}, 0.5f, 0.4f), 1.1f);
    game.Step(0.5s);
    // Half-way the monster is about 1.75 above the line between start and target; after another
    // half second it stands exactly on the target.
    EXPECT_NEAR(monster.Position().y, 0.75f, 0.1f);
    game.Step(0.5s);
    EXPECT_EQ(monster.Position(), (Vector3{3, -1, 0}));
}

TEST(Skills, UnknownRowsGiveNoSkill) {
    SkillBench game;
    HeroEntity& hero = game.Passive();
    ExpectLog("Skill Config Error: 123");
    EXPECT_FALSE(hero.SkillComponent->AddSkill(123, false));
    // Builds a skill from every row in the table, so a row whose type the factory cannot make is
    // named by its ID.
    for (const SkillCfg& row : AllRows<SkillCfg>()) EXPECT_TRUE(SkillFactory::GenSkill(row.ID, hero)) << row.ID;
}

}   // namespace
}   // namespace skill_test
