#pragma once

#include <memory>
#include <string>
#include <vector>

namespace game {

class ZkState;
class ZkStateMachine;

// A transition from one state to another. Derived classes decide when it is open.
class ZkTransition {
public:
    ZkTransition(std::string name, ZkState* from, ZkState* to) : Name(std::move(name)), FromState(from), ToState(to) {}
    virtual ~ZkTransition() = default;

    virtual bool OnCheck() { return true; }
    // Called after a successful check. While it returns false, the state doesn't run and only this transition is
    // polled.
    virtual bool OnCompleteCallBack() { return true; }

    const std::string Name;
    ZkState* const FromState;
    ZkState* const ToState;
};

// A state of a battle unit: march, attack, die. Each step checks one of its transitions, in turn.
class ZkState {
public:
    explicit ZkState(std::string name) : Name(std::move(name)) {}
    virtual ~ZkState() = default;
    ZkState(const ZkState&) = delete;
    ZkState& operator=(const ZkState&) = delete;

    const std::string Name;
    std::string Tag;

    void AddTransition(std::unique_ptr<ZkTransition> transition) { _transitions.push_back(std::move(transition)); }
    const std::vector<std::unique_ptr<ZkTransition>>& Transitions() const { return _transitions; }

    float Timer() const { return _timer; }   // seconds since it was entered
    ZkStateMachine* Parent() const { return _parent; }

    // Overrides must call these.
    virtual void OnEnter(ZkState* prev);
    virtual void OnExit(ZkState* next);

    // Not called in a state without transitions, nor in a step that ends in one.
    virtual void OnUpdate(float /*deltaTime*/) {}
    virtual void OnFixedUpdate(float /*deltaTime*/) {}

    // Nothing in the game calls these yet.
    ZkState* PreState() const { return _preState; }     // while it is entered
    ZkState* NextState() const { return _nextState; }   // after it was left

private:
    friend class ZkStateMachine;

    void Step(float deltaTime);
    void DoTransition(ZkTransition& transition);

    std::vector<std::unique_ptr<ZkTransition>> _transitions;
    ZkTransition* _workingTransition = nullptr;   // checked in the next step
    size_t _index = 0;
    float _timer = 0;
    bool _isWork = false;
    ZkStateMachine* _parent = nullptr;
    ZkState* _preState = nullptr;
    ZkState* _nextState = nullptr;
};

}   // namespace game
