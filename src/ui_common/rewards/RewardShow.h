#pragma once

#include "data/items/RewardType.h"

#include <string>

namespace game {

// A reward as windows show it. Rules pass rewards on as a RewardMap.
struct RewardShow {
    RewardType Type = RewardType::UnDefined;
    int Id = 0;
    int Number = 0;
    bool Selected = false;
    bool ShowMask = false;
    int RedDot = 0;
    bool ShowLight = false;
    int Rarity = 0;
    int Quality = 0;
    int QualityLv = 0;   // stars
    std::string Name;
    std::string Icon;
    int SortId = 1;
};

}   // namespace game
