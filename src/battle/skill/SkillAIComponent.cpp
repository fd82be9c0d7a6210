#include "battle/skill/SkillAIComponent.h"

#include "battle/core/BattleEvents.h"
#include "battle/entity/CombatEntity.h"
#include "battle/skill/SkillComponent.h"
#include "engine/core/Log.h"
#include "engine/core/value/Value.h"
#include "framework/ZaveDedi.h"

namespace game::battle {

void SkillAIComponent::OnFixedUpdate() {
    if (IsActive) SkillComponent::Of(*Entity).ProcessSkill();
}

void HeroSkillAIComponent::OnFixedUpdate() {
    if (!Entity->IsDead()) SkillAIComponent::OnFixedUpdate();
}

void HeroSkillAIComponent::Init() {
    _playerDeath = ZaveDedi::StrEventMgr().Add(BattleEntityEvent::PlayerDeath, [this](const engine::Args& args) {
        if (IsActive && args.size() < 2) engine::Log(engine::LogLevel::Error, "传入参数列表有误！");
    });
}

}   // namespace game::battle
