#pragma once

namespace game {

// Registers mail, the settings with the windows behind them, and the notices at the start.
void RegisterSystem();

}   // namespace game
