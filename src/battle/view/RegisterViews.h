#pragma once

namespace game::battle {

// Registers the battle's windows, and their functions that the tutorial calls by name.
void RegisterBattleViews();

}   // namespace game::battle
