#pragma once

#include "data/player/PlayerOffers.h"
#include "ui_common/rewards/PassRows.h"

#include <vector>

namespace game {

struct ActivityFundCfg;
struct OrderExtData;

// Funds give rewards for passed main levels, in a free column and in two that are bought once. Each type covers a band
// of levels. Main levels don't advance in this game, so the feature stays locked. PlayerOffers has what the player
// owns.
namespace FundTools {

int GetCurPassLv();
std::vector<int> GetConfigType();
std::vector<int> GetUnlockConfigType();
std::vector<const ActivityFundCfg*> GetFundConfig(int type);
int GetFundPriceId(int type, FundLevel level);   // a row of MoneyTemplate: 2001 is the base fund of type 2
bool CheckRedDot();

PassRows::Levels GetMilestones(int type);   // their tracks are the values of FundLevel

// The order's text is the price id.
bool Delivery(const OrderExtData& extData);

}   // namespace FundTools

}   // namespace game
