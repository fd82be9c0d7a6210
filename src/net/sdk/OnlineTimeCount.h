#pragma once

#include <cstdint>

namespace game {

// How long the game has been played on this device, in seconds. What lies between the last look and a pause isn't
// counted.
namespace OnlineTimeCount {

void Restart();   // from now on: at the start and after a pause
int GetOnlineTime();
int UpdateOnlineTime();

}   // namespace OnlineTimeCount

}   // namespace game
