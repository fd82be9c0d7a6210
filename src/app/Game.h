#pragma once

#include "engine/app/Run.h"

namespace game {

// The tutorial, the stories and the notices of new features. Players get them; tests, tools and benches that are
// about something else skip them, and begin in the city.
enum class Introductions { Skipped, Shown };

// Whether the log has every line, or only errors unless the settings say IsShowLog.
enum class Logging { Full, BySettings };

// The options that run the game: its title, its content folder and its start function.
engine::RunOptions GameOptions(Introductions introductions = Introductions::Skipped, Logging logging = Logging::Full);

}   // namespace game
