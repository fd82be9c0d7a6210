#pragma once

#include "ui_common/rewards/RewardShow.h"

#include <vector>

namespace game {

enum class EExchangeType { Able, Disable, Empty };   // Disable: the player can't pay. Empty: none is left

// A row of ActivityExchangeCfg, which exchanges items for a reward, with its current state for this player.
struct ExchangeStruct {
    int ID = 0;
    int MaxTimes = 0, ResidueTimes = 0;
    int NeedHasNum = 0;   // how many of the cost item the player holds
    RewardShow NeedShow, RwdShow;
    EExchangeType State = EExchangeType::Able;
};

namespace CommonTools {

// Nothing in the game calls these yet.

// In table order. A row whose bag doesn't give exactly one reward is logged and skipped.
std::vector<ExchangeStruct> GetExchangeCfg(int activityType);

bool HasExchangebleByType(int activityType);

}   // namespace CommonTools

}   // namespace game
