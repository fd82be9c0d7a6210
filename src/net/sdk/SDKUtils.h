#pragma once

namespace game::SDKUtils {

// Shows the player where to get the game's newest version, if this build knows a store.
void OpenStorePage();

}   // namespace game::SDKUtils
