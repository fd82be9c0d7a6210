#pragma once

#include "battle/entity/BaseComponent.h"
#include "engine/core/event/Subscription.h"

namespace game::battle {

// Makes its entity cast by itself: it runs the skill component's cast pass on every physics step.
class SkillAIComponent : public BaseComponent {
public:
    void OnFixedUpdate() override;

    bool IsActive = true;   // monsters are switched off until they are born
};

using EnemySkillAIComponent = SkillAIComponent;
using MapEntitySkillAIComponent = SkillAIComponent;

// For heroes and summons, who stop casting when they are dead.
class HeroSkillAIComponent final : public SkillAIComponent {
public:
    void OnFixedUpdate() override;

    // Nothing in the game calls these yet. They start and stop checking the arguments of the event PlayerDeath.
    void Init();
    void Destory() { _playerDeath.End(); }

private:
    engine::Subscription _playerDeath;
};

}   // namespace game::battle
