#pragma once

#include "engine/core/Callback.h"
#include "engine/core/event/Subscription.h"
#include "features/task/TaskDefine.h"
#include "ui_common/unlock/PlayerSystemUnlock.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace game {

// All that is special about a kind of task. P0 and P1 are the numbers of its row, see TaskType.
struct TaskKind {
    // A lifetime counter, and where it stood when the day began.
    struct Counter {
        int64_t Now = 0, Morning = 0;
    };
    // Returns the new progress of a task. A lower one is ignored.
    using Rule = std::function<int64_t(int p0, int p1, int64_t progress)>;
    using Advance = engine::Callback<void(const Rule&)>;
    // Subscribes to an event, and calls `advance` with what each one means for the tasks of this kind.
    using Listener = std::function<engine::Subscription(Advance advance)>;

    // What advances the task. Without an event, TaskManager counts it itself.
    Listener Event = nullptr;
    // What the player has done before the task is created, and what of it counts for a task that begins from zero.
    std::function<Counter(int p0, int p1)> Before = nullptr;
    int AtCreation = 0;
    int (*Target)(int p0, int p1) = [](int p0, int) { return p0; };
    // The texts for {0}, {1} … of the title.
    std::vector<std::string> (*Title)(int p0, int p1) = [](int p0, int) { return std::vector{std::to_string(p0)}; };
    std::string (*ProgressText)(int progress) = [](int progress) { return std::to_string(progress); };

    // The feature that must be unlocked.
    std::optional<PlayerSystemUnlock> Feature = {};
    // Whether a daily task can be done today. If not, it counts as locked.
    bool (*IsPossible)() = [] { return true; };
    // Whether the player has the gold for a daily task. If not, it stays open, but "all tasks" don't need it.
    bool (*IsAffordable)() = [] { return true; };
    // Opens the place where the task can be done, if there is one.
    void (*Go)() = [] {};
};

// A number that isn't in the list, as a newer table may have, gets a kind that never advances.
const TaskKind& GetTaskKind(TaskType type);

}   // namespace game
