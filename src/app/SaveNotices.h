#pragma once

#include "engine/core/task/Task.h"

#include <filesystem>

// Tells the player what is wrong with his saved game and what he can do about it.
namespace game::SaveNotices {

// For the start-up, in the language that was last played in.

// Ends when the player has read it, or after some seconds.
engine::Task<> TellAlreadyRunning();
// Ends when the player wants to try again.
engine::Task<> AskToFixFolder(std::filesystem::path folder);
// The same, when the server answered with a copy that can't be read.
engine::Task<> AskToRetryServerCopy();

// For the rest of the run: reports data that was damaged, and writes that fail. It never interrupts a battle.
engine::Task<> Watch();

}   // namespace game::SaveNotices
