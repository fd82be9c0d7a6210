#pragma once

namespace game {

// Chests.
void RegisterProgress();

}   // namespace game
