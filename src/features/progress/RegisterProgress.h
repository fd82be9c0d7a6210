#pragma once

namespace game {

// Chests, technologies and the divine tree.
void RegisterProgress();

}   // namespace game
