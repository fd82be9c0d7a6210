#pragma once

namespace game {

// Purchases, rewarded videos, the shop and the month cards.
void RegisterShop();

}   // namespace game
