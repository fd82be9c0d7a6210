/*
 * Wraps a ZkStateMachine for the subclasses, which fill it first with states and then with the
 * transitions between them. The machine owns the states, and _states keeps a plain pointer to each
 * under its StateType. States can be built from a pair of callbacks and transitions from a check,
 * so a subclass needs no class of its own for them.
 */
#include "battle/entity/state/EntityStateComponent.h"

#include "battle/entity/CombatEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "engine/core/Callback.h"
#include "engine/core/Clock.h"
#include "framework/fsm/ZkState.h"

namespace game::battle {

namespace {

class XState final : public ZkState {
public:
    XState(std::string name, engine::Callback<void()> onEnter, engine::Callback<void()> onExit)
        : ZkState(std::move(name)), _onEnter(std::move(onEnter)), _onExit(std::move(onExit)) {}

    void OnEnter(ZkState* prev) override {
        ZkState::OnEnter(prev);
        // Either callback may be empty, as for a state that only waits.
        if (_onEnter) _onEnter();
    }

    void OnExit(ZkState* next) override {
        ZkState::OnExit(next);
        if (_onExit) _onExit();
    }

private:
    engine::Callback<void()> _onEnter, _onExit;
};

class XTransition final : public ZkTransition {
public:
    XTransition(std::string name, ZkState* from, ZkState* to, std::function<bool()> check)
        : ZkTransition(std::move(name), from, to), _check(std::move(check)) {}

    bool OnCheck() override { return _check(); }

private:
    std::function<bool()> _check;
};

}   // namespace

void EntityStateComponent::OnUpdate() { _machine.OnUpdate(engine::Clock::Dt()); }

void EntityStateComponent::SetState(StateType type) {
    if (ZkState* state = GetState(type)) _machine.SwitchState(state);
}

StateType EntityStateComponent::GetStateType() const {
    const ZkState* current = _machine.CurState();
    // The position in _states is the StateType. Hit is passed over, so a monster in a knock-back
    // falls through to Idle below, as does a null current state.
    for (size_t i = 0; current && i < _states.size(); ++i)
        if (_states[i] == current && StateType(i) != StateType::Hit) return StateType(i);
    return StateType::Idle;
}

void EntityStateComponent::AddState(StateType type, std::unique_ptr<ZkState> state) {
    _states.at(size_t(type)) = &_machine.AddState(std::move(state));
}

void EntityStateComponent::AddState(StateType type, std::string name, Action onEnter, Action onExit) {
    AddState(type, std::make_unique<XState>(std::move(name), std::move(onEnter), std::move(onExit)));
}

void EntityStateComponent::AddTransition(StateType from, StateType to, std::string name, std::function<bool()> check) {
    // Both states must have been added already: the transition is stored with the first, and takes
    // the two pointers as they are now.
    GetState(from)->AddTransition(
        std::make_unique<XTransition>(std::move(name), GetState(from), GetState(to), std::move(check)));
}

void EntityStateComponent::AddDeathTransition(StateType from, std::string name) {
    // From the component, because a summon answers GetAttValue with the number in its row.
    AddTransition(from, StateType::Death, std::move(name),
                  [this] { return Entity->AttrComponent->GetValue(AttrType::HP) < 1; });
}

}   // namespace game::battle
