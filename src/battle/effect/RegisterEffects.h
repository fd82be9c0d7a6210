#pragma once

namespace game::battle {

// Registers the components of this folder, so that templates can name them.
void RegisterEffects();

}   // namespace game::battle
