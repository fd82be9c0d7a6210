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
//     machine.SetCurState(&march);
//     machine.OnEnter(nullptr);
class ZkStateMachine {
public:
    // If the name is taken, returns the state that has it, and destroys the new one.
    ZkState& AddState(std::unique_ptr<ZkState> state);
    // No hook is called. If it was the current state, another one replaces it.
    std::unique_ptr<ZkState> RemoveState(ZkState& state);
    void Clear();

    ZkState* CurState() const { return _curState; }
    ZkState* DefaultState() const { return _defaultState; }   // null until a state has been removed
    ZkState* GetStateWithName(std::string_view name) const;
    ZkState* GetStateWithTag(std::string_view tag) const;   // the first of that tag

    void SetCurState(ZkState* state);   // without hooks; null changes nothing
    void SwitchState(ZkState* state);   // leaves the current one and enters this, also when it is the same

    void OnEnter(ZkState* prev);
    void OnExit(ZkState* next);
    void OnUpdate(float deltaTime);
    void OnFixedUpdate(float deltaTime);

private:
    engine::OrderedMap<std::string, std::unique_ptr<ZkState>> _states;
    ZkState* _curState = nullptr;
    ZkState* _defaultState = nullptr;
};

}   // namespace game
