#pragma once

#include <vector>

namespace game::battle {

class Opponent;

struct LobbyPair {
    Opponent *First = nullptr, *Second = nullptr;
};

// Pairs the player and the others at random for the next turn of auto-chess, and records nothing. Everybody avoids
// those he met most recently, as far as that is possible. Of an odd number one is left over, but never the player.
std::vector<LobbyPair> DrawLobbyPairs(Opponent& player, const std::vector<Opponent*>& others);

}   // namespace game::battle
