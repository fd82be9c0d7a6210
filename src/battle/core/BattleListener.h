#pragma once

#include "battle/core/BattleDefine.h"

namespace game::battle {

class MonsterEntity;

// What entities, skills and the board report to the flow of their battle: battle.Listener(). The defaults are those of
// a side battle, which has no turns and shows nothing.
class BattleListener {
public:
    virtual ~BattleListener() = default;

    // The monster has reached the end of its path; with `terminal`, the end of its way home.
    virtual void OnMonsterArrive(MonsterEntity& /*monster*/, bool /*terminal*/) {}
    // Its death has been carried out. It is still registered.
    virtual void OnMonsterDie(MonsterEntity& /*monster*/) {}

    // A monster of the camp was born, hurt or healed. The wave's panel is redrawn once a frame, so call it freely.
    virtual void UpdateMonsterHP(ECamp /*camp*/) {}
    // The price of the player's next captain level, or his silver, has changed. A free level is taken at once.
    virtual void OnUpgradeOfferChanged() {}
};

}   // namespace game::battle
