/*
 * Runs a state step by step, polling one transition per step and switching the machine's current
 * state when one completes.
 */
#include "framework/fsm/ZkState.h"

#include "framework/fsm/ZkStateMachine.h"

namespace game {

void ZkState::OnEnter(ZkState* prev) {
    _timer = 0;
    _index = 0;
    _isWork = true;
    _preState = prev;
    _nextState = nullptr;
}

void ZkState::OnExit(ZkState* next) {
    _timer = 0;
    _index = 0;
    _isWork = false;
    _preState = nullptr;
    _nextState = next;
}

void ZkState::Step(float deltaTime) {
    if (!_isWork) return;
    _timer += deltaTime;
    if (_transitions.empty()) return;
    if (_workingTransition && _workingTransition->OnCheck()) {
        if (_workingTransition->OnCompleteCallBack()) DoTransition(*_workingTransition);
        return;
    }
    // Advances before picking, so with three transitions the order after entry is 1, 2, 0. The
    // pick is checked in the next step.
    _index = (_index + 1) % _transitions.size();
    _workingTransition = _transitions[_index].get();
    OnUpdate(deltaTime);
}

void ZkState::DoTransition(ZkTransition& transition) {
    ZkStateMachine& machine = *_parent;
    // The old state exits while it is still the machine's current one.
    if (machine.CurState()) machine.CurState()->OnExit(transition.ToState);
    machine.SetCurState(transition.ToState);
    if (machine.CurState()) machine.CurState()->OnEnter(transition.FromState);
}

}   // namespace game
