#pragma once

namespace game {

// The city's Battle tab, and the screens before and after a battle.
void RegisterLevel();

}   // namespace game
