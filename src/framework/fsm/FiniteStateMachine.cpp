/*
 * Keeps states by name and passes updates to the current one, which may ask the machine to switch.
 * Start enters the first state, and OnUpdate does nothing before that or during a pause.
 */
#include "framework/fsm/FiniteStateMachine.h"

#include "engine/core/Log.h"

#include <algorithm>

namespace game {

using engine::Log;
using engine::LogLevel;

void BaseState::AddTransition(std::shared_ptr<BaseTransition> transition) {
    // States are compared by name, and FromState must be set before the transition is added.
    if (!transition->FromState || transition->FromState->Name != Name)
        return Log(LogLevel::Error, "转换FromState必须是本状态");
    if (std::find(_transitions.begin(), _transitions.end(), transition) != _transitions.end())
        return Log(LogLevel::Error, "无法添加，因为转换已存在");
    _transitions.push_back(std::move(transition));
}

void BaseState::OnUpdate() {
    // The order of adding is the priority. A transition whose callback returns false is passed
    // over, and the search goes on.
    for (const auto& transition : _transitions)
        if (transition->OnCheck() && transition->OnCompleteCallBack())
            return StateMachine->ChangeState(transition->ToState);
}

FiniteStateMachine::FiniteStateMachine(BaseState& first) : _curState(&first) { AddState(first); }

void FiniteStateMachine::AddState(BaseState& state) {
    // On a duplicate name the earlier state stays, and the refused one isn't linked to this
    // machine.
    if (!_states.Add(state.Name, &state)) return Log(LogLevel::Error, "状态", state.Name, "已存在， 无法添加");
    state.StateMachine = this;
}

void FiniteStateMachine::RemoveState(const BaseState& state) {
    if (!_states.Remove(state.Name)) Log(LogLevel::Error, "状态", state.Name, "不存在");
}

BaseState* FiniteStateMachine::GetStateByName(std::string_view name) const { return _states.Get(name); }

void FiniteStateMachine::ChangeState(BaseState* next) {
    BaseState* const before = _curState;
    if (before) before->OnExit(next);
    _curState = next;
    // Before Start, the new state only becomes current, and Start enters it later.
    if (_isStart && next) next->OnEnter(before);
}

void FiniteStateMachine::OnUpdate() {
    if (_isStart && _curState) _curState->OnUpdate();
}

void FiniteStateMachine::Start() {
    if (_curState) _curState->OnEnter(nullptr);
    _isStart = true;
}

void FiniteStateMachine::Exit() {
    if (_curState) _curState->OnExit(nullptr);
    _isStart = false;
}

}   // namespace game
