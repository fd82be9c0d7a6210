#pragma once

#include "engine/core/task/Life.h"
#include "engine/math/Vector.h"

namespace engine {
class Node;
}

namespace game::battle {

// What effects and floating texts need to know of a combat entity.
class EffectTarget {
public:
    enum class Role { Hero, Monster, Other };   // a hero stands on a cell; captains and sides are `Other`

    // Renewed when the entity is released.
    virtual engine::Life& TargetLife() = 0;
    virtual Role TargetRole() const = 0;
    virtual bool IsOnPlayerSide() const = 0;
    virtual bool IsTargetDead() const = 0;
    virtual engine::Node* TargetObject() const = 0;   // the scene object; may be null
    virtual engine::Vector3 TargetHitPoint() const = 0;

    // Both are only called while the entity is alive.
    virtual void PlayHitAnimation() {}
    virtual void UpdateBloodBar() {}

protected:
    ~EffectTarget() = default;
};

// Refers to a target during its present life.
class EffectTargetRef {
public:
    EffectTargetRef() = default;
    EffectTargetRef(EffectTarget* target) : _target(target), _life(target ? &target->TargetLife() : nullptr) {}
    EffectTargetRef(EffectTarget& target) : EffectTargetRef(&target) {}

    EffectTarget* Get() const { return _life ? _target : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    EffectTarget* operator->() const { return Get(); }

private:
    EffectTarget* _target = nullptr;
    engine::Ref<engine::Life> _life;
};

}   // namespace game::battle
