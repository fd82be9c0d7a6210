#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/entity/BaseComponent.h"
#include "battle/entity/EntityRef.h"

namespace game::battle {

// Makes death happen once in a life, and remembers its cause.
class DeathComponent : public BaseComponent {
public:
    void Death(DeathType type);
    void Reset();

    DeathType Type = DeathType::ALIVE;
    EntityRef Murderer;

private:
    virtual void DoDeath() = 0;
};

// Announces the death at once, and releases the monster when its animation is over.
class MonsterDeathComponent final : public DeathComponent {
    void DoDeath() override;
};

// The hero stays on his cell.
class HeroDeathComponent final : public DeathComponent {
    void DoDeath() override;
};

// The summon goes back to its pool at once.
class SummonDeathComponent final : public DeathComponent {
    void DoDeath() override;
};

// Lets an entity die by its own attack. None has it yet.
class DeathAttackComponent final : public BaseComponent {
public:
    void OnDeathAttack();
};

}   // namespace game::battle
