#pragma once

namespace game {

// The Shop tab with its pop-ups and goods, and the links to it from other windows.
void RegisterMarket();

}   // namespace game
