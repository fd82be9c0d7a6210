#pragma once

#include "engine/core/event/EventName.h"
#include "engine/core/event/IntBus.h"

#include <string_view>

// The names of the battle's events. They travel on ZaveDedi::StrEventMgr() unless a comment names the dispatcher,
// BattleContext::Messages. Each comment lists the arguments.
namespace game::battle {

class MonsterEntity;

struct MonsterDeathEvent {
    MonsterEntity* Monster = nullptr;
};

namespace XEventConfig {

// EventName(InsID) + AttributeChangePre + attribute id: [attribute id]
inline constexpr std::string_view AttributeChangePre = "AttributeChange_";
inline constexpr engine::EventName BossHpChangePre = "BossHpChangePre";   // [previous value, MonsterName]
inline constexpr engine::EventName AllHerosIsLoaded = "AllHerosIsLoaded";
inline constexpr engine::EventName CombatEventReleaseSkill = "CombatEvent_ReleaseSkill";   // [sound id]

namespace XGame {
inline constexpr engine::EventId<MonsterDeathEvent> OnMonsterDeath{1003};   // on ZaveDedi::EventMgr()
}

}   // namespace XEventConfig

namespace BattleEntityEvent {
inline constexpr engine::EventName PlayerDeath = "PlayerDeath_EntityEvent";
}

namespace BattleSkillEvent {
inline constexpr engine::EventName OnMonsterBorn = "OnMonsterActive_SkillEvent";   // [monster]
inline constexpr engine::EventName OnMonsterDead = "OnMonsterDead_SkillEvent";     // [monster]
}   // namespace BattleSkillEvent

namespace BattleConditionEvent {
inline constexpr engine::EventName ItemAdd = "ItemAdd_ConditionEvent";
}

namespace BattleEmoji {
inline constexpr engine::EventName EmojiEvent = "BattleEmoji";   // see XGameConfig::EmojiEvent
}

namespace BattleEventType {
// On the dispatcher, with the skill's InsID as the filter.
inline constexpr engine::EventName TrapFinished = "TrapFinished";
// On the dispatcher, with the filter DropItemEvent.
inline constexpr engine::EventName WaveEnd = "MsgWaveEnd", LevelEnd = "MsgLevelEnd", DropItemEvent = "DropItemEvent";
inline constexpr engine::EventName DropPickUp = "MsgDropPickUp";   // [group id, target position]
}   // namespace BattleEventType

}   // namespace game::battle
