#pragma once

namespace game {

// The ladder's seasons and the season pass.
void RegisterSeason();

}   // namespace game
