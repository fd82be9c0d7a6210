#pragma once

namespace game {

// The services around the game: mail, the settings and all that they open, and the notices of the start-up.
void RegisterSystem();

}   // namespace game
