#pragma once

namespace game {

namespace PopUpTools {

// Tells about a reward. From the backpack the player can use it there.
void ShowPopUp(int fromId, bool isFromBag);

}   // namespace PopUpTools

}   // namespace game
