#pragma once

#include "engine/core/Ref.h"

#include <array>
#include <span>

namespace game::battle {

class CombatEntity;

// The events that passive skills wait for: the column Condition of SkillCondition.csv. HPBetween and AtSentinel name
// states instead.
enum class ConditionType : int {
    None = 0,
    Dead = 1,
    Relive = 2,
    Dodge = 3,
    Crit = 4,
    PickUpDrop = 5,
    SuckBlood = 6,
    StartBattle = 7,
    PlayerLvUp = 8,
    BulletMiss = 9,
    PickSupplyTank = 10,
    BeforePlayerAttackSettlement = 11,
    AttackerHPLow = 12,
    BeAttackerHPLow = 13,
    MonsterSpawn = 14,
    PlayerIdle = 15,
    WaveStart = 16,
    PlayerMove = 17,
    PlayerRunway = 18,
    ShopBuy = 19,
    OnAddSkillSelf = 20,
    WhenHitEnemy = 21,
    StandTenSec = 22,
    CritKill = 23,
    PlayerBeHit = 24,
    WaveEnd = 25,
    KillMonsterNum = 26,
    MoveDistance = 27,
    WeaponDamage = 28,
    ShopRefresh = 29,
    AddProtein100 = 30,
    ConsumeProtein100 = 31,
    SellWeapon = 32,
    GetQualityItem = 33,
    AttackCount = 34,
    ComboCount = 35,
    DeathBlow = 36,
    WallAddHPAtk = 37,
    WallAddShieldAtk = 38,
    SkillTargetHPValueRate = 39,
    MonsterCreateEndByTime = 40,
    WallBeAttackCount = 41,
    WallDistanceLessThan = 42,
    AttackerHPHig = 44,
    BeAttackerHPHig = 45,
    MonsterStartMove = 46,
    LaserHitMainTarget = 47,
    PoisoningReach = 48,
    AfterPlayerAttackSettlement = 49,
    OnMonsterArrive = 50,
    HPBetween = 51,
    MonsterBeHPChange = 52,
    ShieldHPGone = 53,
    MonsterTurningACorner = 54,
    AttackSameTarget = 55,
    HeroCombine = 56,
    ParrotEnergyAdd = 57,
    HeroSelfCreated = 58,
    AtSentinel = 59,
    HeroCampCreated = 60,
};

// The column Type of SkillCondition.csv.
enum class ConditionKind : int { Percent = 1, State = 2, Event = 3 };

// What an event brings along: up to two numbers, or entities. It owns nothing and allocates nothing, since every hit
// raises several events.
struct ConditionArgs {
    ConditionArgs() = default;
    explicit ConditionArgs(double first) : Numbers{first}, Count(1) {}
    ConditionArgs(double first, double second) : Numbers{first, second}, Count(2) {}
    explicit ConditionArgs(std::span<const engine::Ref<CombatEntity>> entities) : Entities(entities) {}

    std::array<double, 2> Numbers{};   // a double holds every int and every float exactly
    int Count = 0;
    std::span<const engine::Ref<CombatEntity>> Entities;
};

}   // namespace game::battle
