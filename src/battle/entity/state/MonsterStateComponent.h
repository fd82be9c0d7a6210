#pragma once

#include "battle/entity/state/EntityStateComponent.h"
#include "framework/fsm/ZkState.h"

namespace game::battle {

class MonsterEntity;

// Holds a monster for the length of a knock-back.
class MonsterHitState final : public ZkState {
public:
    explicit MonsterHitState(MonsterEntity& monster) : ZkState("MonsterHitState"), _monster(monster) {}

    // Pushes the monster away from the attacker; the caller then switches it to Hit. The distance is the second number
    // of the skill's Repel. Afterwards the monster returns to stateType.
    void SetRepel(const CombatEntity& attacker, int repelDistance, StateType stateType);
    void OnEnter(ZkState* prev) override;

    bool IsRepeling = false;

private:
    MonsterEntity& _monster;
};

// The states of a monster decide its pose and start its death. Its march goes on in any of them.
class MonsterStateComponent final : public EntityStateComponent {
public:
    void OnInit() override;
    void OnRelease() override { HitState().IsRepeling = false; }

    MonsterHitState& HitState() const { return static_cast<MonsterHitState&>(*GetState(StateType::Hit)); }
};

}   // namespace game::battle
