#pragma once

#include "engine/core/value/Enum.h"

namespace game::battle {

// The column SkillType of Skill.csv. SkillFactory turns it into a class.
ENUM(ESkillType, Trajectory = 1, Targetentity = 2, Charge = 3, DirShoot = 4, Area = 5, SummonWave = 6, SummonCommon = 7,
     TrapSkill = 8, Laser = 10, AssignTarget = 12, Thunder = 13, BlackHole = 14, SkillCast = 15, SelectTargets = 16,
     DropMonster = 17, SummonMulti = 18, ContinuousSkill = 19, HealChain = 20, GainBuff = 21, AreaBuff = 22,
     BindSkill = 23, SwallowSkill = 24, SummonJackCaptain = 25, ChangeFloor = 26, CreateDropItem = 27,
     ParrotEnergy = 28, ReplaceHero = 29, AddBuff = 30, Projectile = 31, Steal = 32, SpecialFlag_AddWeapon = 998,
     SpecialFlag = 999)

}   // namespace game::battle
