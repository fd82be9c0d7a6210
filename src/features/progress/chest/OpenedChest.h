#pragma once

#include "data/blocks/TreasureChestData.h"
#include "ui_common/hero/ChipLabel.h"

#include <vector>

namespace game {

// What a chest held. It has been granted and only needs to be shown.
struct OpenedChest {
    TreasureChest Chest;
    int Gold = 0;
    std::vector<ShopPopItem> Items = {};
};

}   // namespace game
