#pragma once

#include "engine/core/value/Enum.h"

// The values of the columns of XBuff.csv.
namespace game::battle {

ENUM(BuffType, GainBuff = 1, Debuff = 2, ShareDamageBuff = 3, VariableAttrBuff = 4, ChangeQualityBuff = 6)

ENUM(BuffEffectType, ChangeAttribute = 1, AddSkill = 2, ChangeStarLv = 3)

enum class EBuffDeathRemoveType : int { DeathNotRemove = 0, DeathRemove = 1 };

// What happens when an entity gets a buff that it already carries.
ENUM(BuffOverlayType, Only = 1, CoExist = 2, Replace = 3)

// The event that ends a buff: the column RemoveTime.
ENUM(EBuffRemoveType, LeavArea = 1, TimeOver = 2, AfterAttack = 3, Move = 4, Idle = 5, ShopBuy = 6, WaveEnd = 7,
     ChangeTarget = 8, AfterHit = 9, AttributeChange = 10, MonsterExitState = 11, TargetMonsterTypesAllDie = 12,
     NoRaccoonInSentinel = 13)

// Whose attribute a help row reads.
enum class EBuffHelpType : int { Mounter = 0, Caster = 1, Wall = 2 };

}   // namespace game::battle
