#pragma once

#include "engine/core/task/Task.h"
#include "ui_common/rewards/RewardShow.h"

#include <optional>
#include <vector>

namespace game {

struct ShowRewardStruct;

enum class CheckInState { NotCheckIn, CheckIn, CanCheckIn };   // not due, taken, due today

// One day of the strip.
struct CheckInItem {
    CheckInState State = CheckInState::NotCheckIn;
    std::vector<RewardShow> Rewards = {};   // one roll of its bag
};

// The seven days that both check-in windows show. CheckInData has the rules of claiming.
namespace CheckInStrip {

inline constexpr int CheckInType = 1;
inline constexpr size_t Days = 7;

// Empty unless the tables have seven rows for the current loop.
std::vector<CheckInItem> GetItems();
bool CanCheckIn();
// Records today's claim and returns the index of its day, or nullopt if it is refused. The caller grants the reward.
std::optional<size_t> Claim();

// Grants and shows the reward of a claim, after the window has closed. The pop-up queue waits for its end.
void ShowReward(ShowRewardStruct show);
engine::Task<> WaitFinish();

}   // namespace CheckInStrip

}   // namespace game
