#pragma once

namespace game {

// The trophy ladder: the search for an opponent, and the trophies that a battle brings.
void RegisterLadder();

}   // namespace game
