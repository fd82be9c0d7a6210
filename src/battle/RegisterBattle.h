#pragma once

namespace game::battle {

// Makes the battle's components, behaviour tasks and windows known. Part of the start-up.
void RegisterBattle();

}   // namespace game::battle
