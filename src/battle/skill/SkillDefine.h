#pragma once

// The values of the columns of Skill.csv.
namespace game::battle {

// The column SkillType. SkillFactory turns it into a class.
enum class ESkillType : int {
    Trajectory = 1,
    Targetentity = 2,
    Charge = 3,
    DirShoot = 4,
    Area = 5,
    SummonWave = 6,
    SummonCommon = 7,
    TrapSkill = 8,
    Laser = 10,
    AssignTarget = 12,
    Thunder = 13,
    BlackHole = 14,
    SkillCast = 15,
    SelectTargets = 16,
    DropMonster = 17,
    SummonMulti = 18,
    ContinuousSkill = 19,
    HealChain = 20,
    GainBuff = 21,
    AreaBuff = 22,
    BindSkill = 23,
    SwallowSkill = 24,
    SummonJackCaptain = 25,
    ChangeFloor = 26,
    CreateDropItem = 27,
    ParrotEnergy = 28,
    ReplaceHero = 29,
    AddBuff = 30,
    Projectile = 31,
    Steal = 32,
    SpecialFlag_AddWeapon = 998,
    SpecialFlag = 999,
};

// The column TargetType.
enum class EAttackTargetType : int { Enemy = 1, Self = 2, Teammate = 3 };

// The first entry of the column FilterCondition.
enum class ETargetType : int {
    MinHP = 1,
    MinDis = 2,
    Random = 3,
    MaxHP = 4,
    MaxDis = 5,
    Target = 6,
    EnemySeaMonsterAndPirate = 7,
    TargetRace = 8,
};

// The first entry of the column Repel.
enum class ERepelType : int { HitState = 1, StepBack = 2, Vanish = 3 };

// The column SkillPosition. Values from FirstPlacement on name a placement area of the map.
namespace SkillPlace {
constexpr int OwnerExact = -1, Owner = 0, Target = 1, NextSkill = 2, FirstPlacement = 100;
}

}   // namespace game::battle
