#pragma once

#include "engine/core/collection/OrderedMap.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Nothing in the game uses these classes yet. The battle has ZkStateMachine.
namespace game {

class BaseState;
class FiniteStateMachine;

struct BaseTransition {
    virtual ~BaseTransition() = default;
    virtual bool OnCheck() { return true; }
    virtual bool OnCompleteCallBack() { return true; }

    BaseState* FromState = nullptr;
    BaseState* ToState = nullptr;
};

// The simple kind of state: each update takes the first of its transitions that is open.
class BaseState {
public:
    explicit BaseState(std::string name) : Name(std::move(name)) {}
    virtual ~BaseState() = default;

    // One from another state, or one that is known, is refused and logged.
    void AddTransition(std::shared_ptr<BaseTransition> transition);

    virtual void OnEnter(BaseState* preState) = 0;
    virtual void OnExit(BaseState* nextState) = 0;
    virtual void OnUpdate();

    const std::string Name;
    int Timestamp = 0;
    FiniteStateMachine* StateMachine = nullptr;

private:
    std::vector<std::shared_ptr<BaseTransition>> _transitions;
};

// Runs one of its states at a time, once started. It doesn't own the states.
class FiniteStateMachine {
public:
    explicit FiniteStateMachine(BaseState& first);

    void AddState(BaseState& state);
    void RemoveState(const BaseState& state);
    BaseState* GetStateByName(std::string_view name) const;
    BaseState* GetCurState() const { return _curState; }

    void ChangeState(BaseState* next);
    void OnUpdate();

    void Start();
    void Pause() { _isStart = false; }
    void Resume() { _isStart = true; }
    void Exit();

private:
    engine::OrderedMap<std::string, BaseState*> _states;
    BaseState* _curState = nullptr;
    bool _isStart = false;
};

}   // namespace game
