#pragma once

#include "engine/core/collection/OrderedMap.h"
#include "framework/fsm/ZkState.h"

#include <memory>
#include <string>
#include <string_view>

namespace game {

// Owns the states of one unit. Their constructors receive the unit.
//
//     ZkState& march = machine.AddState(std::make_unique<MarchState>(monster));
//     machine.SwitchState(&march);
class ZkStateMachine {
public:
    // If the name is taken, returns the state that has it, and destroys the new one.
    ZkState& AddState(std::unique_ptr<ZkState> state);

    ZkState* CurState() const { return _curState; }
    void SetCurState(ZkState* state);   // without hooks; null changes nothing
    void SwitchState(ZkState* state);   // leaves the current one and enters this, also when it is the same

    void OnUpdate(float deltaTime);

    // Nothing in the game calls these yet.

    void OnEnter(ZkState* prev);
    void OnExit(ZkState* next);
    void OnFixedUpdate(float deltaTime);

    // No hook is called. If it was the current state, another one replaces it.
    std::unique_ptr<ZkState> RemoveState(ZkState& state);
    void Clear();

    ZkState* DefaultState() const { return _defaultState; }   // null until a state has been removed
    ZkState* GetStateWithName(std::string_view name) const;
    ZkState* GetStateWithTag(std::string_view tag) const;   // the first of that tag

private:
    engine::OrderedMap<std::string, std::unique_ptr<ZkState>> _states;
    ZkState* _curState = nullptr;
    ZkState* _defaultState = nullptr;
};

}   // namespace game
