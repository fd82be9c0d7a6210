#pragma once

#include "ui_common/rewards/DropBag.h"

#include <vector>

namespace game {

struct ArenaRankCfg;

// Normal: reached, and the reward is not claimed.
enum class RankItemState { Normal, Received, Lock };

// One rank on the rank road.
struct RankItem {
    const ArenaRankCfg* Config = nullptr;
    RankItemState State = RankItemState::Lock;
    int PreCup = 0;      // the trophies at which the rank begins
    RewardMap Rewards;   // at most two
};

// The reward at a season's end for players who have reached a big rank.
struct PreviewInfo {
    const ArenaRankCfg* Config = nullptr;   // the big rank's first rank
    RewardMap Rewards;
};

// The rules of the rank road. Its rewards are those of the season that started last; before the first there are none.
namespace R7RankTools {

// The lowest rank comes first in both.
std::vector<RankItem> GetRankItems();
std::vector<PreviewInfo> GetSeasonPreview();

bool GetRankCabGetReward();   // whether any reward can be claimed

// Grants a rank's reward and returns it. Returns nothing if the rank is locked, claimed or without a reward.
RewardMap Claim(int rankId);

// The address of a big rank's picture, such as "rank_banner_3". The lowest big rank shares its pictures with the next.
std::string RankPicture(std::string_view prefix, const ArenaRankCfg& rank);

}   // namespace R7RankTools

}   // namespace game
