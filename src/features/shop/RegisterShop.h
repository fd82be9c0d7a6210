#pragma once

namespace game {

// Purchases, rewarded videos and the shop.
void RegisterShop();

}   // namespace game
