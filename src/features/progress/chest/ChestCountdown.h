#pragma once

#include "data/blocks/TreasureChestData.h"

// The countdowns of the chests in the slots. Only one runs at a time, and its end is a time of the server's clock, so
// it goes on while the game is closed.
namespace game::ChestCountdown {

// Returns the slot whose chest counts down, or -1.
int CountingSlot();
int RemainingSeconds(const TreasureChest& chest);
// Its place in the auto-open queue, or -1. The queue needs the diamond month card.
int QueuePlace(const TreasureChest& chest);

// Starts the countdown of a waiting chest. Returns false if there is none in the slot, or while another one runs.
bool Unlock(int slot);
// Shortens the time of a waiting or counting chest, and opens it when none is left.
void ReduceCountdown(int slot, int seconds);
// Opens the chest whose time has passed, and starts the queued ones after it.
void OpenFinishedChests();

}   // namespace game::ChestCountdown
