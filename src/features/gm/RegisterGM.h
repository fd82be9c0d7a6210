#pragma once

namespace game {

// Registers the developer's console, and lets its switches reach the opponent search and the rewarded videos.
void RegisterGM();

}   // namespace game
