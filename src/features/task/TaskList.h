#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Life.h"
#include "engine/core/task/Task.h"
#include "engine/math/Vector.h"
#include "features/task/TaskDefine.h"

#include <vector>

namespace engine {
class List;
class UiComponent;
}   // namespace engine

namespace game {

// The rows of a task window: a list of TaskRow components, see TaskPeriodicWin.xml.
class TaskList {
public:
    // `onTap` is called when a row's button is tapped. The keys name the button's two captions. The colour is that of
    // the count of an unfinished task.
    TaskList(engine::List& list, std::string_view goKey, std::string_view claimKey, std::string_view countColor,
             engine::Callback<void(int taskId)> onTap);

    // With `isAnimated` the old rows slide out first, and the new ones pop in.
    void Show(std::vector<TaskItem> tasks, bool isAnimated = false);
    // Animates the row of a claimed task, which moves to the bottom. The other rows are only filled again.
    void ShowClaim(int taskId, std::vector<TaskItem> tasks);

    // For `onTap`: returns false if the last accepted tap was less than 0.6 s ago.
    bool AcceptTap();

    // The middle of each reward of a task, in units of the UI's root.
    std::vector<engine::Vector2> GetRewardPositions(int taskId) const;

private:
    void Build(const std::vector<TaskItem>& tasks);
    void Fill(engine::UiComponent& row, const TaskItem& task);
    engine::Task<> ShowListAnim(std::vector<TaskItem> tasks);
    engine::Task<> TaskAnimation(int taskId, std::vector<TaskItem> tasks);
    engine::UiComponent& RowAt(int index) const;
    engine::UiComponent* FindRowOf(int taskId) const;

    engine::List& _list;
    std::string_view _goKey, _claimKey, _countColor;
    engine::Callback<void(int)> _onTap;
    double _nextTapTime = 0;
    engine::Life _animation;
};

}   // namespace game
