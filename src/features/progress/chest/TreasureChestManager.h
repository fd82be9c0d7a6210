#pragma once

#include "data/blocks/TreasureChestData.h"
#include "engine/core/task/Task.h"
#include "features/progress/chest/OpenedChest.h"
#include "framework/manager/BaseManager.h"
#include "ui_common/rewards/DropBag.h"

#include <deque>
#include <vector>

namespace game {

// The player's four chest slots, the number of videos left today that shorten a countdown, and the queue of chests that
// unlock one after the other. The countdowns themselves are in ChestCountdown.h.
class TreasureChestManager final : public BaseManager<TreasureChestManager> {
public:
    static constexpr int MAX_CHEST_COUNT = 4;

    void ExitScene(BaseScene*) override;

    // Puts a new chest into the lowest free slot; without one it is lost. A chest whose row says IsOpen opens at once.
    void CreateTreasureChest(int cid);
    bool IsTreasureChestFull() const;
    // Whether each chest among the rewards would get the slot that it needs. Shows a tip if not.
    bool HasRoomFor(const RewardMap& rewards) const;
    const engine::OrderedMap<int, TreasureChest>& GetChests() const;   // by slot
    int FindSlot(std::string_view chestUid) const;                     // -1 if the chest is in none
    // Returns the chest of a slot in order to change it, and saves it. Null for an empty slot.
    TreasureChest* EditChest(int slot);
    void RemoveChest(int slot);
    // Empties the slot and grants the chest's contents in one step, then shows them. Returns false unless it was open.
    bool CollectChest(int slot);

    // Starts the count again on a new day in UTC+8.
    void CheckAndResetAdCount();
    int GetAdCount() const;
    int GetAdMaxCount() const;
    bool IsAdMaxCount() const { return GetAdCount() >= GetAdMaxCount(); }
    void AddAdCount();

    // The diamonds that finish a countdown.
    static int CalDiamondPrice(int64_t remainingSeconds);

    // Removes the chests that no longer wait in their slots.
    void RefreshQueue();
    int GetQueueIndexByChest(const TreasureChest& chest);   // -1 if it isn't queued
    std::vector<const TreasureChest*> GetAutoOpenChestQueue();
    void AddTreasureToAutoOpenQueue(int slot);
    void RemoveTreasureFromAutoOpenQueue(int slot);
    void ClearAutoOpenQueue();

private:
    void Open(const TreasureChest& chest);
    engine::Task<> RevealAll();

    std::deque<OpenedChest> _unrevealed;   // the first one is on screen
    engine::Life _reveals;
};

}   // namespace game
