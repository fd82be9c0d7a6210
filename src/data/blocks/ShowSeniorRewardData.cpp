/*
 * Looks up whether a reward was already presented.
 */
#include "data/blocks/ShowSeniorRewardData.h"

#include <algorithm>
#include "data/record/DBNameConfig.h"

namespace game {

ShowSeniorRewardData::ShowSeniorRewardData() : DataBlock(DBNameConfig::ShowSeniorDBName) {}

// Type and id must both match: {2, 7} is not found by {3, 7}.
bool ShowSeniorRewardData::CheckHistory(int type, int id) const {
    return std::ranges::find(ShowSeniorRewardItems.Get(), ShowSeniorRewardItem{type, id}) !=
           ShowSeniorRewardItems->end();
}

}   // namespace game
