#pragma once

#include "battle/core/BaseManager.h"
#include "engine/math/Vector.h"

#include <memory>
#include <vector>

namespace engine {
class Node;
}

namespace game {
class InputController;
}   // namespace game

namespace game::battle {

class BattleBlock;

// Turns touches on the player's half into actions. A tap on a cell opens its window and shows its hero's reach. As on a
// button, the pointer may move during the tap. With the developers' switch BattleHooks::CombatCanDrag, a drag swaps the
// heroes of two cells.
class InputManager final : public SharedManager<InputManager> {
public:
    InputManager();
    ~InputManager() override;

    void EnterBattle() override;
    void ExitBattle() override;
    void Tick() override;

private:
    void OnDown(engine::Vector3 point);
    void OnMove(engine::Vector3 point);
    void OnUp(engine::Vector3 point);
    void Select(BattleBlock& block);
    void ShowDragLine(const BattleBlock& from, const BattleBlock& to);
    void Drop();

    std::unique_ptr<InputController> _controller;
    std::vector<engine::Subscription> _gestures;
    engine::Ref<engine::Node> _draggedFloor;   // where the touch went down
    engine::Ref<engine::Node> _lastFloor;      // the other cell that it last moved onto
    bool _isDragging = false;                  // a pirate has left his cell with the pointer
    engine::Ref<engine::Node> _dragLine, _rangeMarker;
};

}   // namespace game::battle
