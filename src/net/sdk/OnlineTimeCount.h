#pragma once

#include <cstdint>

namespace game {

// How long the game has been played on this device, in seconds. The time between the last update and a pause isn't
// counted.
namespace OnlineTimeCount {

void Restart();   // from now on: at the start and after a pause
int GetOnlineTime();
int UpdateOnlineTime();

}   // namespace OnlineTimeCount

}   // namespace game
