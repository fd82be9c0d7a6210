#pragma once

namespace game {

// Registers all features. Each registers its managers, windows and hooks in one function of its own.
void RegisterFeatures();

}   // namespace game
