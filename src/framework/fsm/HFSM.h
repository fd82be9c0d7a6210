#pragma once

#include "framework/fsm/ZkStateMachine.h"

namespace game {

// A state machine with a name and a first state. That state is current at once, and is entered by OnEnter. Nothing in
// the game uses it yet.
class HFSM : public ZkStateMachine {
public:
    HFSM(std::string name, std::unique_ptr<ZkState> first) : Name(std::move(name)) {
        SetCurState(&AddState(std::move(first)));
    }

    const std::string Name;
};

}   // namespace game
