#pragma once

namespace game {

// The Shop tab with its pop-ups, its goods and the ways to it.
void RegisterMarket();

}   // namespace game
