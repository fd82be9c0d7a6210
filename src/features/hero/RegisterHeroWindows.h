#pragma once

namespace game {

// The Hero tab and the windows behind it.
void RegisterHeroWindows();

}   // namespace game
