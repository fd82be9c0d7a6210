#pragma once

namespace game {

// Rewarded videos.
void RegisterShop();

}   // namespace game
