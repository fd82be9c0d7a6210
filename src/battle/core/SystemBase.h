#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/core/task/Life.h"
#include "engine/core/task/Task.h"

namespace game::battle {

class BaseBattle;
class CombatEntity;

// Looks after one concern of a battle, such as the map or one side's waves. The battle calls each hook on all its
// systems in the order they were added. Tasks started with Spawn(*this, …) and subscriptions given to Keep end when the
// system is dropped.
class SystemBase : public engine::Life {
public:
    virtual ~SystemBase() = default;

    virtual void OnAdded(BaseBattle& battle) { Battle = &battle; }
    virtual void OnInit() {}              // all systems have been added
    virtual engine::Task<> OnLoading();   // the next system waits for it
    virtual void OnLoadingFinished() {}
    virtual void OnEnterBattle() {}
    virtual void OnBeginBattle() {}
    virtual void OnEndBattle(EBattleState /*state*/) {}
    virtual void OnBeginWave(ECamp /*camp*/) {}
    virtual void OnEndWave(ECamp /*camp*/) {}
    virtual void OnEndTurn() {}
    virtual void OnHeroCreated(CombatEntity& /*hero*/) {}   // on the player's board
    virtual void OnHeroCombine(CombatEntity& /*hero*/) {}
    virtual void OnHeroSell(CombatEntity& /*hero*/) {}
    virtual void OnPauseBattle() {}
    virtual void OnUnPauseBattle() {}
    virtual void OnUpdate() {}
    virtual void OnFixUpdate() {}
    virtual void OnDispose() {}

    BaseBattle* Battle = nullptr;   // set from OnAdded on
};

}   // namespace game::battle
