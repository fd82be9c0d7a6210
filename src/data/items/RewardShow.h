#pragma once

#include "engine/core/value/Enum.h"
#include "engine/core/value/Record.h"

#include <string>

namespace game {

// The kind of thing that an id names, which follows from its range.
ENUM(RewardType, Item, Hero, TreasureChest, UnDefined = 100)

// A reward as windows show it. The shop also stores its goods like this.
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
RECORD(RewardShow, Type, Id, Number, Selected, ShowMask, RedDot, ShowLight, Rarity, Quality, QualityLv, Name, Icon,
       SortId)

}   // namespace game
