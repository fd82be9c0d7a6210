#pragma once

#include "data/player/PlayerOffers.h"
#include "framework/define/ItemsStruct.h"

#include <vector>

namespace game {

struct ActivityFundCfg;
struct OrderExtData;

enum class FundState { CanReceive = 1, Received, Lock };

struct FundItem {
    ItemsStruct Reward = {};
    FundState State = FundState::Lock;
    bool IsFuncLock = false;   // its column has not been bought
};

// A milestone with its three rewards, in the order of FundLevel.
struct FundStruct {
    int Lv = 0;
    std::vector<FundItem> AllItem = {};
};

// Funds pay for passed main levels, in a free column and in two that are bought once. Each type covers a band of
// levels. Main levels don't advance in this game, so the feature stays locked. PlayerOffers has what the player owns.
namespace FundTools {

int GetCurPassLv();
std::vector<int> GetConfigType();
std::vector<int> GetUnlockConfigType();
std::vector<const ActivityFundCfg*> GetFundConfig(int type);
int GetFundPriceId(int type, FundLevel level);   // a row of MoneyTemplate: 2001 is the base fund of type 2
bool CheckRedDot();

std::vector<FundStruct> GetMilestones(int type);
// The first one with something to take, or else the last one that is reached, or else 0.
int GetFocusIndex(const std::vector<FundStruct>& milestones);

// The order's text is the price id.
bool Delivery(const OrderExtData& extData);

}   // namespace FundTools

}   // namespace game
