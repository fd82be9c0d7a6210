#pragma once

namespace game {

// Auto-chess outside the battle: its tab, windows, seasons and VIP cards.
void RegisterChess();

}   // namespace game
