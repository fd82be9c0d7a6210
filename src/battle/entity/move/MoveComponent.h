#pragma once

#include "battle/entity/BaseComponent.h"
#include "battle/entity/attribute/AttrType.h"
#include "engine/core/event/Subscription.h"

namespace game::battle {

// How fast an entity moves, and whether it may move at all.
class MoveComponent : public BaseComponent {
public:
    void OnInit() override;
    void OnDispose() override { _speedChanged.End(); }

    virtual bool CanMove() const;
    float GetSpeed() const;   // units a second, after all slowing; 0 while it can't move
    int GetSlowDownAttribute() const;
    int GetHPDownRateNum() const;

    void SetRepel(bool isRepel);
    void OnMoveAttrChanged(float oldValue, float curValue);
    // Tells skills, buffs and the listeners of Speed when the entity has stopped or started.
    void OnCanMoveChange();

    bool GameStatePlaying = true;   // false while the battle is paused
    bool IsRepel = false;           // a knock-back by vanishing is running
    bool PreCanMove = false;        // as it was last announced

protected:
    void AttributeChangeSpeed();

private:
    float _speed = 0;
    engine::Subscription _speedChanged;
};

}   // namespace game::battle
