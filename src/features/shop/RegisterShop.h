#pragma once

namespace game {

// Purchases, rewarded videos, the shop, the month cards and the offers.
void RegisterShop();

}   // namespace game
