#pragma once

#include "engine/core/value/Enum.h"

namespace game {

// How requests to the game server end. The game makes up the first two failures itself, the others are the server's
// answers about the player's data.
ENUM(EServerErrorCode, Success, NetworkError = 101, ServerError = 102,
     SaveUserNoUser = 1001,    // it has no data of this player
     SaveUserRelogin = 1002,   // log in again and load the data again
     UpgradeVersion = 1003,    // this version of the game is too old
     ResaveData = 1004,        // send the named tables again
     Relogin = 10001)          // log in again

}   // namespace game
