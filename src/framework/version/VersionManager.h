#pragma once

#include "engine/core/task/Task.h"

namespace game {

class VersionManager {
public:
    // Returns whether the content server's version file names exactly this version of the game. It prompts the player
    // to retry until there is an answer. A build without R7_VERSION_FILE returns true without a request.
    static engine::Task<bool> CheckVersion();
};

}   // namespace game
