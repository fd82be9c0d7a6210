#pragma once

#include "engine/core/Callback.h"
#include "support/daily/DailyPlayer.h"

#include <filesystem>
#include <vector>

// A player's days. He starts the game at 8:00, 13:00 and 20:00, fights twice each time, and runs his errands before and
// after that. His last battle of a day is a game of auto-chess, once that is open.
struct Routine {
    using Activity = engine::Callback<void(DailyPlayer&)>;

    // Days count from 0. Returns the day's battles. If he gets stuck, the exception names a picture of the screen.
    std::vector<FoughtBattle> PlayDay(int index) const;

    std::filesystem::path Device;
    int Seed = 1;       // each begins on another date, and so meets other festivals and season ends
    Activity Errands;   // starts and ends in the harbour
    Activity AtNight;   // before he quits for the day
};
