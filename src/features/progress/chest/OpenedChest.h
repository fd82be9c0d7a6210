#pragma once

#include "data/blocks/TreasureChestData.h"
#include "ui_common/hero/ChipLabel.h"

#include <vector>

namespace game {

// What a chest held. It is the player's already and only waits to be shown.
struct OpenedChest {
    TreasureChest Chest;
    int Gold = 0;
    std::vector<ShopPopItem> Items = {};
};

}   // namespace game
