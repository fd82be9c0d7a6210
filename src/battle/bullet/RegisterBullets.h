#pragma once

namespace game::battle {

// Makes the components of bullet groups, shots and markers known to templates.
void RegisterBullets();

}   // namespace game::battle
