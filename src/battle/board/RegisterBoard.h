#pragma once

namespace game::battle {

// Makes the components of the maps and the tasks of the computer opponent known to content.
void RegisterBoard();

}   // namespace game::battle
