#pragma once

#include "engine/app/Run.h"

namespace game {

// The game as a program: what it is called, where its content lies, and how it starts.
engine::RunOptions GameOptions();

}   // namespace game
