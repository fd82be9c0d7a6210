#pragma once

#include "engine/core/value/Enum.h"

#include "battle/core/SkillType.h"

// The values of the columns of Skill.csv.
namespace game::battle {

// The column TargetType.
ENUM(EAttackTargetType, Enemy = 1, Self = 2, Teammate = 3)

// The first entry of the column FilterCondition.
ENUM(ETargetType, MinHP = 1, MinDis = 2, Random = 3, MaxHP = 4, MaxDis = 5, Target = 6, EnemySeaMonsterAndPirate = 7,
     TargetRace = 8)

// The first entry of the column Repel.
enum class ERepelType : int { HitState = 1, StepBack = 2, Vanish = 3 };

// The column SkillPosition. Values from FirstPlacement on name a placement area of the map.
namespace SkillPlace {
constexpr int OwnerExact = -1, Owner = 0, Target = 1, NextSkill = 2, FirstPlacement = 100;
}

}   // namespace game::battle
