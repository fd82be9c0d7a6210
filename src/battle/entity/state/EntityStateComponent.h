#pragma once

#include "battle/entity/BaseComponent.h"
#include "battle/entity/state/StateType.h"
#include "engine/core/Callback.h"
#include "framework/fsm/ZkStateMachine.h"

#include <array>
#include <functional>
#include <memory>
#include <string>

namespace game::battle {

// Holds an entity's state machine, and is the only way to read or switch its state. The machine tests one transition
// on each logic tick.
class EntityStateComponent : public BaseComponent {
public:
    void OnUpdate() override;

    // Switching to the current state leaves and enters it again. A state that this kind lacks is ignored.
    void SetState(StateType type);
    void Reset() { SetState(StateType::Perpare); }
    // Hit is reported as Idle, and so is a machine that has not started.
    StateType GetStateType() const;
    ZkState* GetState(StateType type) const { return _states.at(size_t(type)); }

protected:
    using Action = engine::Callback<void()>;

    void AddState(StateType type, std::unique_ptr<ZkState> state);
    void AddState(StateType type, std::string name, Action onEnter = {}, Action onExit = {});
    void AddTransition(StateType from, StateType to, std::string name, std::function<bool()> check);
    void AddDeathTransition(StateType from, std::string name);

private:
    ZkStateMachine _machine;
    std::array<ZkState*, size_t(StateType::Sleep) + 1> _states{};
};

}   // namespace game::battle
