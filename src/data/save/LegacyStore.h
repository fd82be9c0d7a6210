#pragma once

#include "engine/core/Result.h"

namespace engine {
class Database;
}

namespace game {

// Old versions of the game kept the data of whoever played in one folder, as plain text. The first user who comes takes
// it over into their own database. Returns false when there is nothing to take over. The old folder stays as it is.
engine::Result<bool> ConvertV1ToV2(engine::Database& own);

}   // namespace game
