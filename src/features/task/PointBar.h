#pragma once

#include "engine/core/Callback.h"
#include "engine/math/Vector.h"
#include "framework/define/SystemDefine.h"

#include <string_view>
#include <vector>

namespace engine {
class UiComponent;
}

namespace game {

// The points of a list of tasks on a bar, with its boxes along it. The panel holds "loader_active", "text_activity",
// "loader_progress" and "comp_box_reward".
class PointBar {
public:
    static constexpr std::string_view BoxName = "Button_Reward_Box";   // the component, in the window's package

    PointBar(engine::UiComponent& panel, std::string_view package, engine::Callback<void(int index)> onBoxTap);

    void Show(SubTaskType type, bool isAnimated);
    // Shows what a box holds, until the next touch.
    void ShowBoxReward(int index);
    void OnUpdate();

    // In units of the UI's root.
    engine::Vector2 GetBoxPos(int index) const;
    engine::Vector2 GetIconPos() const;

    // The share of the bar that `points` fill, from 0 to 1. In the first week each box has an equal share of it.
    static float GetBoxProgress(SubTaskType type, int points);

private:
    void SetActivityBox();
    engine::UiComponent& BoxAt(size_t index);

    engine::UiComponent& _panel;
    std::string_view _package;
    engine::Callback<void(int)> _onBoxTap;
    SubTaskType _type = SubTaskType::DailyTask;
    std::vector<engine::UiComponent*> _boxList;
};

}   // namespace game
