#pragma once

#include "engine/core/Result.h"

namespace engine {
class Database;
}

namespace game {

// Old versions of the game kept all player data in one folder, as plain text. The first user to log in imports it into
// their own database. Returns false if there is nothing to import. The old folder is left unchanged.
engine::Result<bool> ConvertV1ToV2(engine::Database& own);

}   // namespace game
