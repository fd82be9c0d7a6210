#pragma once

namespace game::battle {

// Lets templates name the components of this folder.
void RegisterLasers();

}   // namespace game::battle
