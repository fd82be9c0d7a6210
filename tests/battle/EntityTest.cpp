// Attributes, damage, heroes, captains and sides.
#include "battle/core/BattleHooks.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/entity/BattleBlock.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/OpponentEntity.h"
#include "battle/entity/SummonEntity.h"
#include "battle/entity/Weapon.h"
#include "battle/entity/anim/HeroAnimatorComponent.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/death/DeathComponent.h"
#include "battle/entity/state/HeroStateComponent.h"
#include "battle/entity/state/InvincibleFrameComponent.h"
#include "battle/skill/SkillComponent.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "engine/anim/Skeleton.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Node.h"
#include "framework/ZaveDedi.h"
#include "framework/table/Rows.h"
#include "support/BattleDriver.h"
#include "tables/AILuckControlCfg.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/XEquipCfg.h"
#include "tables/XMonsterCfg.h"

#include <gtest/gtest.h>

using namespace game;
using namespace game::battle;
using namespace std::chrono_literals;
using enum AttrType;

namespace {

constexpr int Polly = 501001, Waddle = 502001;
constexpr int PlainMonster = 4020060;   // the ghost ship has no tricks

void Set(CombatEntity& entity, AttrType type, float value) {
    entity.AttrComponent->SetValue(type, {.Override = value});
}

float BarWidth(const CombatEntity& entity, const std::string& bar) {
    return entity.EntityObj->Child(bar + "/ValueSprite")->Get<engine::SpriteRenderer>()->Size().x;
}

}   // namespace

TEST(Attributes, WritesFollowRatesCapsAndResistances) {
    GameDriver game;
    game.EnterCity();
    struct Case {
        const char* Name;
        std::vector<std::pair<AttrType, float>> Before;
        AttrType Type;
        AttributeModifier Write;
        float After;
    };
    const Case cases[] = {
        {"heal bonus", {{MaxHP, 200}, {HP, 100}, {HealAdd, 5000}}, HP, {.Add = 40}, 160},
        {"heal cap", {{MaxHP, 200}, {HP, 100}, {HealAdd, 5000}}, HP, {.Add = 80}, 200},
        {"no heal", {{MaxHP, 200}, {HP, 100}, {HealAdd, -20000}}, HP, {.Add = 80}, 100},
        {"damage ignores the bonus", {{MaxHP, 200}, {HP, 100}, {HealAdd, 5000}}, HP, {.Add = -30}, 70},
        {"not below the range", {{HP, 10}}, HP, {.Add = -30}, 0},
        {"a negative range", {}, AtkSpeed, {.Add = -3000}, -3000},
        {"the rate scales the whole", {{BasicAtk, 100}, {AttrType(217), 1000}}, BasicAtk, {.Add = 10}, 121},
        {"resisted", {{FrozenResist, 1}}, Frozen, {.Add = 1}, 0},
        {"lowering is resisted too", {{Dizziness, 1}, {DizzinessResist, 1}}, Dizziness, {.Add = -1}, 1},
        {"from the default", {}, CanAtk, {.Add = 1}, 2},
        {"without a row", {}, AttrType(5000), {.Add = 7}, 7},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.Name);
        AttributeComponent source, attributes;
        for (const auto& [type, value] : each.Before) source.Add(type, value);
        const float before = source.GetValueF(each.Type);
        attributes.CopyFrom(source);   // a copy keeps the ranges
        EXPECT_NEAR(attributes.SetValue(each.Type, each.Write), each.After - before, 0.001);
        EXPECT_NEAR(attributes.GetValueF(each.Type), each.After, 0.001);
    }
}

TEST(Attributes, SharesAreTakenOfTheBaseOrOfTheCurrentValue) {
    GameDriver game;
    game.EnterCity();
    AttributeComponent attributes;
    attributes.Add(BasicAtk, 100);
    attributes.AddValue(BasicAtk, AttrParamFlag::Value, 100);
    attributes.AddValue(BasicAtk, AttrParamFlag::Percent, 5000);
    EXPECT_EQ(attributes.GetValue(BasicAtk), 250);
    attributes.AddValue(BasicAtk, AttrParamFlag::CurPercent, 5000);
    EXPECT_EQ(attributes.GetValue(BasicAtk), 375);
    attributes.CulAttrValues({int(BasicAtk), int(AttrParamFlag::Percent), 20000});
    EXPECT_EQ(attributes.GetAllAttr(), std::vector<std::string>{"17,750"});
}

TEST(Attributes, LifeFollowsItsMaximumAndRegenerates) {
    BattleDriver game;
    MonsterEntity& monster = game.Send(ECamp::Opponent, PlainMonster, 200, 0);
    const std::pair<AttributeModifier, int> cases[] = {
        {{.Add = 50}, 170}, {{.Add = -150}, 50}, {{.Override = 300}, 120}};
    for (const auto& [write, life] : cases) {
        Set(monster, MaxHP, 200);
        Set(monster, HP, 120);
        monster.AttrComponent->SetValue(MaxHP, write);
        EXPECT_EQ(monster.GetAttValue(HP), life);
    }

    Set(monster, RecoverValue, 1000);
    game.Step(2.2s);
    EXPECT_EQ(monster.GetAttValue(HP), 180);
    EXPECT_EQ(monster.AttrComponent->BloodReturn(500), 120);

    // The timer doesn't carry over into the next life.
    game.Entities().ReleaseMonster(&monster);
    ASSERT_EQ(&game.Send(ECamp::Opponent, PlainMonster, 200, 0), &monster);
    monster.TakeHurt(nullptr, 100);
    game.Step(1.2s);
    EXPECT_EQ(monster.GetAttValue(HP), 100);
}

TEST(Attributes, AListenerMayWriteOtherAttributes) {
    BattleDriver game;
    MonsterEntity& monster = game.Send(ECamp::Opponent, PlainMonster, 200);
    std::optional<int> heard;
    const engine::EventName name = std::string_view(std::to_string(monster.InsID) + "AttributeChange_2");
    const auto listener = ZaveDedi::StrEventMgr().Add(name, [&](const engine::Args& args) {
        heard = engine::Arg<int>(args, 0);
        for (int id = 500; id < 900; ++id) Set(monster, AttrType(id), 1);   // enough to move the whole set
    });
    EXPECT_EQ(monster.AttrComponent->SetValue(HP, {.Add = -30}), -30);
    EXPECT_EQ(heard, 2);
    EXPECT_EQ(monster.CurrHP, 170);
}

TEST(CombatEntity, TheShieldGoesFirstAndOnlyLostLifeIsCredited) {
    BattleDriver game;
    HeroEntity& polly = game.Place(ECamp::Player, 0, Polly);
    MonsterEntity& monster = game.Send(ECamp::Opponent, PlainMonster, 120);
    const float lifeBar = BarWidth(monster, "BloodBar"), shieldBar = BarWidth(monster, "ShieldBar");
    Set(monster, ShieldHP, 100);

    EXPECT_FALSE(monster.TakeHurt(&polly, 40));
    EXPECT_EQ(monster.GetAttValue(HP), 120);
    EXPECT_FLOAT_EQ(BarWidth(monster, "ShieldBar"), shieldBar * 0.6f);

    EXPECT_FALSE(monster.TakeHurt(&polly, 150));
    EXPECT_FLOAT_EQ(BarWidth(monster, "BloodBar"), lifeBar / 4);
    EXPECT_FALSE(monster.EntityObj->Child("ShieldBar")->Shown());

    EXPECT_TRUE(monster.TakeHurt(&polly, 999));
    EXPECT_EQ(monster.DeathComp->Murderer.Get(), &polly);
    EXPECT_EQ(HeroStatisticsManager::Ins()->GetStatisticsData(true).TotalDamage, 120);

    Set(monster, MaxHP, 0);
    EXPECT_EQ(BarWidth(monster, "BloodBar"), 0);

    // In the next life a small shield fills the bar again.
    game.Entities().ReleaseMonster(&monster);
    ASSERT_EQ(&game.Send(ECamp::Opponent, PlainMonster, 120), &monster);
    Set(monster, ShieldHP, 10);
    EXPECT_FLOAT_EQ(BarWidth(monster, "ShieldBar"), shieldBar);
}

TEST(Hero, EveryPirateHasTheLookAndTheAttackOfHisStar) {
    BattleDriver game;
    BattleBlock& cell = game.Cell(ECamp::Player, 0);
    for (const HeroCfg& row : AllRows<HeroCfg>()) {
        if (row.CampType != HeroCamp::Pirate) continue;
        SCOPED_TRACE(row.ID);
        float firstAttack = 0;
        for (int star = 1; star <= 5; ++star) {
            HeroEntity& hero = game.Place(ECamp::Player, 0, row.ID, star);
            if (star == 1) firstAttack = hero.GetAttValueF(BasicAtk);
            const float factor = float(hero.HeroFight->HeroStarAtk[size_t(star - 1)][1]) / 10000;
            EXPECT_NEAR(hero.GetBaseValueF(BasicAtk), firstAttack * factor, 0.01);
            EXPECT_GT(firstAttack, 0);
            EXPECT_FALSE(hero.IsDead());
            EXPECT_EQ(hero.IsMaxLv(), star == 5);
            EXPECT_EQ(hero.AnimatorComponent->PlayAttackAnim(1, "Attack", 2),
                      int(hero.AnimatorComponent->GetAnimDuration("attack") * 500));
            ASSERT_TRUE(hero.GetMeshRenderer());
            EXPECT_EQ(hero.GetMeshRenderer()->InitialSkin, hero.HeroFight->HeroStarSkin[size_t(star - 1)]);
            cell.RemoveHero(LocalPlayerInsID);
        }
    }
}

TEST(Hero, AStarChangeReplacesHimOnHisCell) {
    BattleDriver game;
    HeroEntity& first = game.Place(ECamp::Player, 0, Waddle, 3);
    const EntityRef firstLife = first;
    HeroEntity* second = AsHero(first.ChangeStarLv(4));
    EXPECT_FALSE(firstLife);
    EXPECT_EQ(second, game.Cell(ECamp::Player, 0).HeroEntity);
    EXPECT_EQ(std::pair(second->ID, second->CurStar), std::pair(Waddle, 5));
    EXPECT_EQ(first.ChangeStarLv(-1), &first) << "a retired hero leaves his successor alone";
    EXPECT_EQ(AsHero(second->ChangeStarLv(-9))->CurStar, 1);
}

TEST(Hero, TurnsWithoutMovingHisBars) {
    BattleDriver game;
    HeroEntity& polly = game.Place(ECamp::Player, 0, Polly);
    const engine::Node& bar = *polly.EntityObj->Child("ParrotEnergyBar/ValueSprite");
    const engine::Vector3 barEnd = bar.ToWorld({1, 0, 0});
    for (const int dir : {1, -1, -1, 1}) {
        polly.AnimatorComponent->UpdateAnimatorDir(dir);
        polly.UpdateScale(1);
        EXPECT_GT(polly.EntityObj->LocalScale().x * float(dir), 0);
        EXPECT_LT(Distance(bar.ToWorld({1, 0, 0}), barEnd), 0.001);
    }
}

TEST(Hero, SleepsWithoutEnergyAndDiesInTheHit) {
    BattleDriver game;
    HeroEntity& hero = game.Place(ECamp::Player, 0, Waddle);
    auto& invincible = *hero.GetComponent<InvincibleFrameComponent>();
    invincible.SetInvincibleeForTime(300);
    invincible.SetInvincibleeForTime(400);
    EXPECT_TRUE(hero.IsUnbeatable());
    Set(hero, EnergyEnable, 1);
    game.Step(0.6s);
    EXPECT_FALSE(hero.IsUnbeatable());
    EXPECT_EQ(hero.StateComponent->GetStateType(), StateType::Sleep);
    EXPECT_FALSE(hero.CanAttack());

    EXPECT_TRUE(hero.TakeHurt(nullptr, 100000));
    EXPECT_EQ(hero.StateComponent->GetStateType(), StateType::Death);
    game.Step(1s);
    EXPECT_EQ(game.Cell(ECamp::Player, 0).HeroEntity, &hero);
}

TEST(Captain, CastsDuringAWaveAndThenRests) {
    BattleDriver game;
    CaptainEntity& captain = *game.Battle().GetCaptainEntity(ECamp::Player);
    ASSERT_GT(captain.SkillRemainCd, 0);
    captain.SetCanCaptainSkill();
    EXPECT_FALSE(captain.CheckCaptainSkill()) << "between waves";

    game.StartTurn();
    game.WaitUntil([&] { return captain.CheckCaptainSkill(); }, "a target");
    Set(captain, Silence, 1);
    captain.DoCaptainSkill(false);
    EXPECT_EQ(captain.SkillRemainCd, 0);
    Set(captain, Silence, 0);

    const float scale = captain.EntityObj->LocalScale().y;
    captain.DoCaptainSkill(false);
    const int rest = captain.SkillRemainCd;
    EXPECT_GT(rest, 0);
    game.Step(0.7s);
    EXPECT_EQ(engine::Clock::TimeScale(), 0);
    EXPECT_FLOAT_EQ(captain.EntityObj->LocalScale().y, scale * 1.3f);
    game.WaitUntil([&] { return captain.EntityObj->LocalScale().y == scale; }, "the cast's end");
    EXPECT_EQ(engine::Clock::TimeScale(), 1);
    EXPECT_EQ(game.Battle().Context.PlayerCaptainSkill[LocalPlayerInsID], std::vector{1});

    const float fullBar = BarWidth(captain, "BloodBar");
    game.FinishTurn();
    const Opponent& side = *game.Battle().GetCombatant(ECamp::Player);
    EXPECT_EQ(captain.SkillRemainCd, rest - 1);
    EXPECT_FLOAT_EQ(BarWidth(captain, "BloodBar"), fullBar * float(side.HP) / float(side.MaxHP));
}

TEST(Captain, LeavesABattleStoppedThatAWindowHasStopped) {
    BattleDriver game;
    CaptainEntity& captain = *game.Battle().GetCaptainEntity(ECamp::Player);
    BattleContext& context = game.Battle().Context;
    game.StartTurn();
    for (const auto pausesAfter : {0.2s, 0.7s}) {   // before his own pause, and during it
        captain.SetCanCaptainSkill();
        game.WaitUntil([&] { return captain.CheckCaptainSkill(); }, "a target");
        captain.DoCaptainSkill(false);
        game.Step(pausesAfter);
        context.RefreshTimeSpeed(TimeSpeedState::Pause);
        game.Step(2s);
        EXPECT_EQ(engine::Clock::TimeScale(), 0);
        context.RefreshTimeSpeed(TimeSpeedState::Combat);
        game.Step(3s);
        EXPECT_EQ(engine::Clock::TimeScale(), 1);
    }
}

TEST(Captain, StaysLockedUntilTheTutorialReleasesHim) {
    BattleDriver game;
    game.LeaveBattle();
    BattleHooks::Ins().CheckGuideCombatComplete = [] { return false; };
    game.StartBattle();
    CaptainEntity& captain = *game.Battle().GetCaptainEntity(ECamp::Player);
    for (int turn = 0; turn < 5; ++turn) captain.ChangeWave();
    EXPECT_EQ(captain.SkillRemainCd, CaptainEntity::LockedByGuide);
}

TEST(Side, PaysCorrectedPrices) {
    BattleDriver game;
    PlayerEntity& side = game.Side(ECamp::Player);
    constexpr auto summon = EBattleOperation::SummonHero;
    const int price = side.GetOperationPrice(summon);
    const auto pay = [&] {
        const int before = side.SilverCoin;
        side.OnOperatinoDone(summon);
        return before - side.SilverCoin;
    };
    side.AddSilverCoin(1000);
    const int gained = side.TotalSliverCoin;
    side.GetPriceCorrection(summon).RoundFreeTimes = 1;
    side.GetPriceCorrection(summon).OnceCorrection = -5;
    EXPECT_EQ(pay(), 0);
    EXPECT_EQ(pay(), price - 5);
    EXPECT_EQ(pay(), price);
    side.RoundResetPriceCorrection();
    EXPECT_EQ(pay(), 0);

    side.AddSilverCoin(3 - side.SilverCoin);
    EXPECT_EQ(side.CheckOperation(summon, 0, true), 3 - price);
    EXPECT_EQ(pay(), 0);
    EXPECT_EQ(side.TotalSliverCoin, gained);
}

TEST(Side, CaptainLevelsGetCheaperWhileYouWait) {
    BattleDriver game;
    PlayerEntity& side = game.Side(ECamp::Opponent);
    const int price = side.GetCaptainNextLvPrice();
    side.ChangeWaveData();
    const int reduced = side.GetCaptainNextLvPrice();
    EXPECT_LT(reduced, price);

    side.AddSilverCoin(reduced - 1 - side.SilverCoin);
    EXPECT_EQ(side.DOUpCaptainLevel(false), ECaptainUpgrade::NotAffordable);
    side.AddSilverCoin(1);
    EXPECT_EQ(side.DOUpCaptainLevel(false), ECaptainUpgrade::Done);
    EXPECT_EQ(std::tuple(side.CaptainLevel, side.SilverCoin, side.CurrUpLvDiscountValue), std::tuple(2, 0, 0));

    side.AddSilverCoin(100000);
    while (side.DOUpCaptainLevel(false) == ECaptainUpgrade::Done) continue;
    EXPECT_FALSE(side.GetUpCaptainNextLvPrice().HasNextLevel);
    std::array<int, 6> stars{};
    for (int i = 0; i < 2000; ++i) ++stars.at(size_t(side.RandomSommonLv()));
    for (size_t i = 0; i < side.GetSommonProbability().size(); ++i)
        EXPECT_NEAR(stars[i + 1], side.GetSommonProbability()[i] / 5, 80);
}

TEST(Side, TheFirstOpponentIsPoorAndLuckStaysWithinItsTable) {
    BattleDriver game({.ChallengeTimes = 1});
    EXPECT_LT(game.Side(ECamp::Opponent).TotalSliverCoin, game.Side(ECamp::Player).TotalSliverCoin);
    EXPECT_FLOAT_EQ(game.Side(ECamp::Opponent).GetCoefficient(), 0.15f);

    const auto& luck = PlayerManager::Ins().PlayerData().LuckyPoint;
    for (const bool isWin : {true, false}) {
        for (int i = 0; i < 30; ++i) OpponentEntity::UpdateAIPoint(isWin);
        EXPECT_EQ(luck, isWin ? int(AllRows<AILuckControlCfg>().size()) - 1 : 0);
        EXPECT_TRUE(OpponentEntity::GetAILuckControlCfg(luck));
    }
}

TEST(Summon, InheritsWhatItsRowLeavesAtZeroAndIsReleasedWhenItDies) {
    BattleDriver game;
    HeroEntity& hero = game.Place(ECamp::Player, 0, Waddle);
    Set(hero, HP, 50);
    Set(hero, Dodge, 700);
    Set(hero, AtkSpeed, 4000);
    Set(hero, SummonAtkSpeedPerAtkSpeed, 5000);
    SummonEntity& summon = game.Entities().CreateSummon(PlainMonster, {}, &hero);
    summon.OnRelease();

    const int skill[] = {-1}, life[] = {2, 0}, attack[] = {17, 0}, speed[] = {4, 500};
    const CfgArray<int> attributes[] = {{life, 2}, {attack, 2}, {speed, 2}};
    XMonsterCfg row = *summon.Config;
    row.SkillID = {skill, 1};
    row.Attribute = {attributes, 3};
    summon.OnActive(row, {}, &hero);
    summon.EntityObj->SetShown(true);
    EXPECT_EQ(summon.GetAttValue(BasicAtk), hero.GetAttValue(BasicAtk));
    EXPECT_EQ(summon.GetAttValue(AtkSpeed), 2500);
    EXPECT_EQ(summon.GetAttValue(Dodge), 0);
    game.Step(0.4s);
    EXPECT_EQ(game.Entities().Summons.size(), 1u);

    EXPECT_FALSE(summon.TakeHurt(nullptr, 30));
    EXPECT_TRUE(summon.TakeHurt(nullptr, 30));
    game.Step(0.4s);
    EXPECT_TRUE(game.Entities().Summons.empty());
}

TEST(Summon, TakesTheRowOfItsNewLife) {
    constexpr int oneStar = 5210011, threeStars = 5210013;   // they share a pool
    BattleDriver game;
    const auto expect = [](const CombatEntity& entity, int id) {
        const auto& row = GetRow<XMonsterCfg>(id);
        EXPECT_EQ(entity.ID, id);
        EXPECT_EQ(entity.EntityObj->LocalScale().y, row.Scale);
        EXPECT_TRUE(SkillComponent::Of(entity).GetSkillByID(row.SkillID.back()));
    };
    HeroEntity& hero = game.Place(ECamp::Player, 0, Waddle);
    SummonEntity& summon = game.Entities().CreateSummon(oneStar, {}, &hero);
    game.Entities().ReleaseSummon(&summon);
    EXPECT_EQ(&game.Entities().CreateSummon(threeStars, {}, &hero), &summon);
    expect(summon, threeStars);

    constexpr int lobster = 5240013, lobsterWithoutSkill = 5240011;
    game.Entities().ReleaseSummon(&game.Entities().CreateSummon(lobster, {}, &hero));
    EXPECT_EQ(game.Entities().CreateSummon(lobsterWithoutSkill, {}, &hero).GetAttValue(Shield), 0);

    MapEntity& object = game.Entities().CreateMapEntity(oneStar, {});
    game.Entities().ReleaseMapEntity(&object);
    EXPECT_EQ(&game.Entities().CreateMapEntity(threeStars, {}), &object);
    expect(object, threeStars);
}

TEST(MapEntity, NeverDiesAndStartsEachLifeAfresh) {
    BattleDriver game;
    MapEntity& object = game.Entities().CreateMapEntity(PlainMonster, {1, 2, 0});
    Set(object, BasicAtk, 5);
    game.Step(0.4s);
    EXPECT_FALSE(object.IsDead() || object.CanBeAttacked);
    game.Entities().ReleaseAllMapEntity();
    EXPECT_EQ(&game.Entities().CreateMapEntity(PlainMonster, {3, 0, 0}), &object);
    EXPECT_EQ(object.GetAttValue(BasicAtk), 0);
    EXPECT_EQ(object.Position().x, 3);
}

TEST(Weapon, TakesAttributesAndCritFromItsEquipment) {
    BattleDriver game;
    const int crit[] = {2, 500, 2500}, attack[] = {17, 1, 30};
    const CfgArray<int> attributes[] = {{attack, 3}};
    XEquipCfg row{};
    row.Special = {crit, 3};
    row.Attribute = {attributes, 1};
    row.DamageType = 4;
    HeroEntity& hero = game.Place(ECamp::Player, 0, Waddle);
    Weapon weapon;
    weapon.OnInit(hero);
    weapon.EquipConfig = &row;
    weapon.UpdateAttribute();
    weapon.UpdateAttribute();
    EXPECT_EQ(weapon.GetAttrDamage(BasicAtk), 30);
    EXPECT_EQ(weapon.GetWeaponDamageType(), 4);
    EXPECT_EQ(weapon.GetXEquipSpecialCrit(), std::pair(500, 0.25f));
    EXPECT_TRUE(weapon.ShootPosition() == hero.HitPoint());
}
