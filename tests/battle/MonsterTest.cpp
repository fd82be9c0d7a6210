// A monster's life: its march, knock-backs, death and reuse, and the drops that it picks up.
#include "battle/core/BattleEvents.h"
#include "battle/core/PathPoint.h"
#include "battle/entity/EntityFactory.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/anim/MonsterAnimatorComponent.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/death/DeathComponent.h"
#include "battle/entity/drop/CollectableItem.h"
#include "battle/entity/drop/DropItem.h"
#include "battle/entity/drop/DropItemNew.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "battle/entity/state/MonsterStateComponent.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/Callback.h"
#include "framework/ZaveDedi.h"
#include "framework/table/Rows.h"
#include "support/BattleDriver.h"
#include "tables/XMonsterCfg.h"

#include <gtest/gtest.h>

#include <set>

using namespace game;
using namespace game::battle;
using namespace std::chrono_literals;
using enum AttrType;

namespace {

constexpr int Plain = 4020060;   // the ghost ship has no tricks
constexpr ECamp Enemy = ECamp::Opponent;

void Set(CombatEntity& entity, AttrType type, float value) {
    entity.AttrComponent->SetValue(type, {.Override = value});
}

// The length of path that it has yet to walk, on a map without leaps.
float WayLeft(const MonsterEntity& monster) {
    const MonsterPath& path = *monster.Battle->GetMapSystem()->GetMovePath(monster.Camp, 1);
    float length = 0;
    engine::Vector3 from = monster.Position();
    for (size_t i = size_t(monster.MoveComponent->NextPathsIdx); i < path.size(); ++i)
        length += PlaneDistance(std::exchange(from, path[i]->Position()), path[i]->Position());
    return length;
}

}   // namespace

TEST(Monster, EveryRowHasAModelWithTheClipsThatTheRulesWaitFor) {
    BattleDriver game;
    for (const XMonsterCfg& row : AllRows<XMonsterCfg>()) {
        SCOPED_TRACE(row.ID);
        MonsterEntity& monster = game.Send(Enemy, row.ID);
        EXPECT_GT(monster.MonsterAnimatorComponent->GetJumpAnimLength(), 0);
        EXPECT_GT(monster.MonsterAnimatorComponent->GetAnimDuration("dead"), 0.1f);
        EXPECT_TRUE(monster.GetCollider());
        EXPECT_EQ(monster.StateComponent->GetStateType(), StateType::Move);
        game.Entities().ReleaseMonster(&monster);
    }
}

TEST(Monster, SpeedFollowsSlowingAndHolds) {
    BattleDriver game;
    const std::pair<std::vector<std::pair<AttrType, float>>, float> cases[] = {
        {{}, 2},
        {{{SlowDown, 5000}, {SlowDownResist, 5000}}, 1.5f},
        {{{SlowDown, 12000}}, 0},
        {{{HPSlowDownRate, 1000}, {HPSlowDownRateCount, 3}, {HP, 600}}, 1.4f},
        {{{Frozen, 1}}, 0},
        {{{Dizziness, 1}}, 0},
        {{{Petrochemical, 1}}, 0},
        {{{Frozen, 1}, {Frozen, 0}}, 2},
    };
    for (const auto& [writes, speed] : cases) {
        MonsterEntity& monster = game.Send(Enemy, Plain, 1000, 2);
        for (const auto& [type, value] : writes) Set(monster, type, value);
        const float before = WayLeft(monster);
        game.Step(0.5s);
        EXPECT_NEAR(before - WayLeft(monster), speed / 2, 0.1) << "at " << speed;
        EXPECT_EQ(monster.GetMeshRenderer()->Enabled(), monster.GetAttValue(Frozen) == 0);
        game.Entities().ReleaseMonster(&monster);
    }
}

TEST(Monster, AVeryFastOneArrivesOnEveryMap) {
    BattleDriver game;
    std::set<size_t> pathSizes;
    for (uint64_t seed = 1; pathSizes.size() < 3 && seed < 20; ++seed) {
        game.LeaveBattle();
        game.StartBattle({.Seed = seed, .Cups = 800});
        if (!pathSizes.insert(game.Battle().GetMapSystem()->GetMovePath(Enemy, 1)->size()).second) continue;
        MonsterEntity &theirs = game.Send(Enemy, Plain, 1000, 50), &ours = game.Send(ECamp::Player, Plain, 1000, 50);
        game.WaitUntil([&] { return theirs.IsDead() && ours.IsDead(); }, "both arrivals");
        EXPECT_TRUE(game.Battle().CheckHurt(ECamp::Player) && game.Battle().CheckHurt(Enemy));
    }
    EXPECT_GE(pathSizes.size(), 2u);
}

TEST(Monster, OneThatIsKilledOnItsLastStepHurtsNobody) {
    BattleDriver game;
    MonsterEntity& monster = game.Send(Enemy, Plain, 1000, 20);
    game.WaitUntil([&] { return WayLeft(monster) <= MonsterMoveComponent::ArriveDistance; }, "the last step");
    monster.TakeHurt(nullptr, 1000);
    game.Step(1s);
    EXPECT_FALSE(game.Battle().CheckHurt(ECamp::Player));
}

TEST(Monster, DiesOnceAndLeavesAfterItsAnimation) {
    BattleDriver game;
    int deaths = 0;
    const auto listener = ZaveDedi::StrEventMgr().Add(BattleSkillEvent::OnMonsterDead, [&](const auto&) { ++deaths; });
    const auto& kills = PlayerManager::Ins().PlayerData().KillMonsterNum;
    MonsterEntity& monster = game.Send(Enemy, Plain);
    const EntityRef life = monster;
    monster.TakeHurt(nullptr, 1000);
    game.WaitUntil([&] { return deaths > 0; }, "its death");
    monster.SetDead();
    EXPECT_EQ(game.Entities().GetMonsterNum(), 1);
    game.WaitUntil([&] { return !life; }, "its release");
    EXPECT_EQ(std::tuple(deaths, int(kills), game.Entities().GetMonsterNum()), std::tuple(1, 1, 0));

    // Neither a system death nor one of the player's own monsters counts as a kill.
    game.Send(Enemy, Plain).SetDead();
    game.Send(ECamp::Player, Plain).TakeHurt(nullptr, 1000);
    game.Step(1s);
    EXPECT_EQ(std::tuple(deaths, int(kills)), std::tuple(3, 1));
}

TEST(Monster, NothingOfOneLifeReachesTheNext) {
    BattleDriver game;
    HeroEntity& hero = game.Place(ECamp::Opponent, 0, 502001);
    static constexpr int knockBack[] = {3, 14000};
    const engine::Callback<void(MonsterEntity&)> interruptions[] = {
        [](MonsterEntity& monster) { monster.SetDead(); },
        [](MonsterEntity& monster) {
            monster.SetActionBack({knockBack, 2});
        },
        [](MonsterEntity& monster) { monster.MoveComponent->StepBack(30000); },
        [](MonsterEntity& monster) { monster.MoveComponent->IsBossInitiativeSkill = true; },
        [](MonsterEntity& monster) {
            monster.MoveComponent->JumpMove2Pos({3, -1});
        },
        [](MonsterEntity& monster) { Set(monster, Frozen, 1); },
        [&](MonsterEntity& monster) {
            monster.StateComponent->HitState().SetRepel(hero, 300, StateType::Force);
            monster.StateComponent->SetState(StateType::Hit);
        },
    };
    for (const auto& interrupt : interruptions) {
        SCOPED_TRACE(&interrupt - interruptions);
        MonsterEntity& monster = game.Send(Enemy, Plain, 1000, 2);
        game.Step(0.3s);
        interrupt(monster);
        game.Step(0.1s);
        game.Entities().ReleaseAllMonster();

        ASSERT_EQ(&game.Send(Enemy, Plain, 1000, 2), &monster);
        const EntityRef life = monster;
        const float before = WayLeft(monster);
        game.Step(1.2s);
        ASSERT_TRUE(life && !monster.IsDead());
        EXPECT_NEAR(before - WayLeft(monster), 2.4, 0.2);
        EXPECT_EQ(monster.EntityObj->LocalScale().x, 1);
        EXPECT_EQ(monster.StateComponent->GetStateType(), StateType::Move);
        EXPECT_TRUE(monster.CanBeAttacked && monster.GetMeshRenderer()->Enabled());
        EXPECT_TRUE(monster.EntityObj->Child("BloodBar")->Shown());
        game.Entities().ReleaseAllMonster();
    }
}

TEST(Monster, AKnockBackFollowsThePathAroundCorners) {
    BattleDriver game;
    MonsterEntity& monster = game.Send(Enemy, Plain, 1000, 5);
    const float whole = WayLeft(monster);
    game.WaitUntil([&] { return WayLeft(monster) < whole - 9; }, "the first corner");
    const float before = WayLeft(monster);

    const int near[] = {3, 40000}, far[] = {3, 40000, 10000, 10000};
    monster.SetActionBack({near, 2});
    EXPECT_FALSE(monster.CanBeAttacked);
    game.WaitUntil([&] { return monster.CanBeAttacked; }, "its return");
    EXPECT_NEAR(WayLeft(monster), before + 4, 0.15);

    monster.SetActionBack({far, 4});
    game.WaitUntil([&] { return monster.CanBeAttacked; }, "its return");
    EXPECT_NEAR(WayLeft(monster), whole, 0.15);

    Set(monster, RepelResist, 1);
    monster.SetActionBack({near, 2});
    EXPECT_TRUE(monster.CanBeAttacked);
}

TEST(Monster, AKnockBackCountsTheWaySinceALeap) {
    BattleDriver game;
    MonsterEntity& monster = game.Send(Enemy, Plain, 1000, 5);
    const MonsterPath& path = *game.Battle().GetMapSystem()->GetMovePath(Enemy, 1);
    const int& next = monster.MoveComponent->NextPathsIdx;
    const auto wayFrom = [&](int index) { return PlaneDistance(monster.Position(), path[size_t(index)]->Position()); };
    game.WaitUntil([&] { return next >= 3 && wayFrom(next - 1) > 0.9f; }, "a third of its way");
    Set(monster, Speed, 0);
    const int landing = next - 1;
    path[size_t(landing - 1)]->LinkPoint = path[size_t(landing)];
    const float since = wayFrom(landing);

    const int back[] = {3, 5000};
    for (const auto& [passed, way] : {std::pair(landing, since - 0.5f), {landing - 1, 1 - since}}) {
        monster.SetActionBack({back, 2});
        game.WaitUntil([&] { return monster.CanBeAttacked; }, "its return");
        EXPECT_NEAR(wayFrom(passed), way, 0.02);
    }
}

TEST(Monster, GrowsAlsoDuringAKnockBack) {
    BattleDriver game;
    const int back[] = {3, 10000};
    for (const auto moment : {100ms, 450ms}) {   // while it vanishes, and while it reappears
        MonsterEntity& monster = game.Send(Enemy, Plain, 1000, 0);
        monster.SetActionBack({back, 2});
        game.Step(moment);
        monster.AttrComponent->SetValue(PlayerSize, {.Add = 1000});
        game.WaitUntil([&] { return monster.CanBeAttacked; }, "its return");
        EXPECT_FLOAT_EQ(monster.EntityObj->LocalScale().y, monster.Config->Scale * 1.1f);
        game.Entities().ReleaseMonster(&monster);
    }
}

TEST(Monster, TakesItsLifeFromItsHeroAndStar) {
    BattleDriver game;
    game.StartTurn();
    MonsterEntity& monster = *game.Entities().GetMonstersByCamp(Enemy).front();
    HeroEntity& hero = *game.Battle().GetHeroTemplate(Enemy, monster.Config->HeroID, monster.Quality);
    MonsterEntity& other = game.Entities().CreateMonster(game.Battle(), Enemy, monster.ID, {});
    other.ConfigAttrFromHero(*monster.Config, 1, hero);
    EXPECT_NEAR(other.GetAttValueF(HP), hero.GetAttValueF(MaxHP) * 1.8f, 2);
    EXPECT_EQ(other.GetAttValue(Speed), hero.GetAttValue(Speed));

    other.ChangeStarLv(1);
    EXPECT_NEAR(other.GetAttValueF(MaxHP), hero.GetAttValueF(MaxHP) * 3.3f, 4);
    EXPECT_EQ(other.GetAttValue(HP), other.GetAttValue(MaxHP));
    for (const auto& [offset, quality] : {std::pair(9, 4), {1, 4}, {-9, 0}, {-1, 0}}) {
        other.ChangeStarLv(offset);
        EXPECT_EQ(other.Quality, quality);
    }

    Set(other, MaxHP, 400);
    Set(other, HP, 100);
    const float half[] = {0.5f};
    MonsterEntity& ghost = game.Entities().CreateMonster(game.Battle(), Enemy, Plain, {});
    ghost.ConfigAttrFromMoster(*ghost.Config, 0, other, nullptr, half, true);
    EXPECT_EQ(std::pair(ghost.GetAttValue(HP), ghost.GetAttValue(MaxHP)), std::pair(50, 200));
}

TEST(Drop, APearlGoesToTheFirstMonsterOrRunsOut) {
    BattleDriver game;
    MonsterEntity &first = game.Send(Enemy, Plain, 1000, 4), &second = game.Send(Enemy, Plain, 1000, 4);
    DropItemNewInfo pearl{.AttrType = ShieldHP, .Value = 70, .ChildName = "pearl", .Animation = "idle2", .RoundCD = 1};
    pearl.Position = game.Battle().GetMapSystem()->GetMovePath(Enemy, 1)->at(2)->Position();
    game.Entities().CreateDropItemNew(pearl).RoundCheck();
    game.WaitUntil([&] { return game.Entities().DropItemNewList.empty(); }, "the pick-up");
    game.Step(0.3s);
    EXPECT_EQ(first.GetAttValue(ShieldHP) + second.GetAttValue(ShieldHP), 70);

    DropItemNew& reused = game.Entities().CreateDropItemNew(pearl);
    reused.RoundCheck();
    EXPECT_EQ(game.Entities().DropItemNewList.size(), 1u);
    reused.RoundCheck();
    EXPECT_TRUE(game.Entities().DropItemNewList.empty());
}

TEST(Drop, EarningsRiseAndVanish) {
    BattleDriver game;
    engine::Node& marker = game.Entities().ShowEarnFloating("icon_deepblue_spar", "+30", {0, 1, 0});
    game.Step(1.9s);
    EXPECT_NEAR(marker.Position().y, 1.475, 0.02);
    game.Step(0.2s);
    EXPECT_FALSE(marker.Shown());
    EXPECT_EQ(&game.Entities().ShowEarnFloating("icon_deepblue_spar", "+5", {}), &marker);
}

TEST(Drop, ASupplyKnowsWhatItHoldsWhileItIsOut) {
    CollectableItem supply;
    supply.OnGetPool({3, SupplyType::Wood, "Others/Wood", "wood"});
    EXPECT_TRUE(supply.IsShow() && supply.Config().type == SupplyType::Wood);
    supply.OnReleasePool();
    EXPECT_FALSE(supply.IsShow());
}

TEST(Drop, LootFliesOffWithItsGroup) {
    BattleDriver game;
    const auto drop = [](engine::Vector3 position, int group, bool isBoss) -> DropItem& {
        auto& item = *EntityFactory::CreateEffectSkeleton("XGame/Prefabs/Others/DropItem").Get<DropItem>();
        item.Init(1000, false, position, group, isBoss);
        return item;
    };
    DropItem &main = drop({3, 0, 0}, 1, false), &member = drop({0, 6, 0}, 1, true), &other = drop({0, -3, 0}, 2, false);
    main.IsGroupMain = true;
    member.DoFinalBossRandomDropAnim(0.3f, 0.3f);
    game.Step(2.5s);
    EXPECT_EQ(main.Object().Position().Length(), 0);
    EXPECT_EQ(member.Object().Position().Length(), 0);
    EXPECT_NEAR(other.Object().Position().y, -3, 0.41);
}
