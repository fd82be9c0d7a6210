#pragma once

#include "data/record/DataBlock.h"
#include "engine/core/value/Record.h"

#include <vector>

namespace game {

struct ShowSeniorRewardItem {
    int type = 0;   // a RewardType
    int id = 0;

    bool operator==(const ShowSeniorRewardItem&) const = default;
};
RECORD(ShowSeniorRewardItem, type, id)

// Rare rewards that are presented only once and that the player has seen.
class ShowSeniorRewardData : public DataBlock {
public:
    ShowSeniorRewardData();
    Property<std::vector<ShowSeniorRewardItem>> ShowSeniorRewardItems{this, "ShowSeniorRewardItems"};   // oldest first

    void AddShowHistory(int type, int id) { ShowSeniorRewardItems.Edit().push_back({type, id}); }
    bool CheckHistory(int type, int id) const;
};

}   // namespace game
