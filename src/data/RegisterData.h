#pragma once

namespace game {

// Adds the managers of the player's data. Part of the start-up.
void RegisterData();

}   // namespace game
