#pragma once

#include "engine/core/Task.h"

namespace game {

class VersionManager {
public:
    // Whether the file that the content server keeps names this version of the game, to the letter. Asks the player to
    // try again for as long as there is no answer. A build without R7_VERSION_FILE does not ask and gives true.
    static engine::Task<bool> CheckVersion();
};

}   // namespace game
