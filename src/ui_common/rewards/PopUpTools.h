#pragma once

namespace game {

namespace PopUpTools {

// Shows a reward's details. From the backpack the player can use it there.
void ShowPopUp(int fromId, bool isFromBag);

}   // namespace PopUpTools

}   // namespace game
