#include "framework/fsm/ZkStateMachine.h"

namespace game {

ZkState& ZkStateMachine::AddState(std::unique_ptr<ZkState> state) {
    auto& place = _states[state->Name];
    if (!place) {
        place = std::move(state);
        place->_parent = this;
    }
    return *place;
}

void ZkStateMachine::SetCurState(ZkState* state) {
    if (state) _curState = state;
}

void ZkStateMachine::SwitchState(ZkState* state) {
    if (!state) return;
    ZkState* const before = _curState;
    if (before) before->OnExit(state);
    _curState = state;
    state->OnEnter(before);
}

void ZkStateMachine::OnUpdate(float deltaTime) {
    if (_curState) _curState->Step(deltaTime);
}

void ZkStateMachine::OnEnter(ZkState* prev) {
    if (_curState) _curState->OnEnter(prev);
}

void ZkStateMachine::OnExit(ZkState* next) {
    if (_curState) _curState->OnExit(next);
}

std::unique_ptr<ZkState> ZkStateMachine::RemoveState(ZkState& state) {
    std::unique_ptr<ZkState>* place = _states.Find(state.Name);
    if (!place || place->get() != &state) return nullptr;
    std::unique_ptr<ZkState> removed = std::move(*place);
    _states.Remove(state.Name);
    const bool wasCurrent = _curState == &state;
    if (wasCurrent) _curState = _states.empty() ? nullptr : _states.begin()->Value.get();
    if (_defaultState == &state || (!_defaultState && !wasCurrent)) _defaultState = _curState;
    return removed;
}

void ZkStateMachine::Clear() {
    _curState = _defaultState = nullptr;
    _states.clear();
}

ZkState* ZkStateMachine::GetStateWithName(std::string_view name) const {
    const auto* state = _states.Find(name);
    return state ? state->get() : nullptr;
}

ZkState* ZkStateMachine::GetStateWithTag(std::string_view tag) const {
    for (const auto& [name, state] : _states)
        if (state->Tag == tag) return state.get();
    return nullptr;
}

void ZkStateMachine::OnFixedUpdate(float deltaTime) {
    if (_curState) _curState->OnFixedUpdate(deltaTime);
}

}   // namespace game
