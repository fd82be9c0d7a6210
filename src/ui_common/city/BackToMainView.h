#pragma once

namespace game::PopUpTools {

// Closes every window but those of the main menu, and selects the Combat tab.
void BackToMainView();

}   // namespace game::PopUpTools
