#pragma once

namespace game {

// Tells the game what it consists of: each feature registers its managers, windows and hooks in one function of its
// own.
void RegisterFeatures();

}   // namespace game
