/*
 * Moves chests from waiting through counting down to open, judging only by stored end times and
 * the current time. Unlock starts a countdown by hand, ReduceCountdown shortens one, and
 * OpenFinishedChests has to be called regularly to notice that one has ended. The last two go
 * through Finish, which passes the end time of a counting chest to RefreshAutoOpenQueue, so that
 * the next queued chest follows on from it. The chests themselves belong to TreasureChestManager.
 */
#include "features/progress/chest/ChestCountdown.h"

#include "features/progress/chest/TreasureChestManager.h"
#include "features/shop/MonthCardTool.h"
#include "ui_common/tools/CommonTools.h"

#include <algorithm>

namespace game::ChestCountdown {
namespace {

using State = ETreasureChestState;

TreasureChestManager& Chests() { return TreasureChestManager::Ins(); }
int64_t Now() { return CommonTools::GetUtcTimeStamp(); }

// Each queued chest starts at the moment when the one before it finished. After the month card's deadline no further
// chest starts, and the queue ends.
void RefreshAutoOpenQueue(int64_t end) {
    // With an end of 100, two queued chests of 60 seconds, a time of 200 and a later deadline, the
    // first ends at 160 and opens, and the second counts down to 220. A chest that would end at or
    // past the deadline gets Countdown even if that end has gone by, and the loop in
    // OpenFinishedChests then opens it.
    const int64_t deadline = MonthCardTool::GetDeadline(MonthCardType::Diamond);
    const int64_t until = std::min(deadline, Now());
    for (const TreasureChest* queued : Chests().GetAutoOpenChestQueue()) {
        if (end >= deadline) break;
        TreasureChest& chest = *Chests().EditChest(Chests().FindSlot(queued->Uid));
        end += chest.TotalTime;
        chest.OpenTimestamp = end;
        chest.State = end < until ? State::Open : State::Countdown;
        if (chest.State == State::Countdown) break;
    }
    if (!MonthCardTool::IsMonthCardValid(MonthCardType::Diamond)) Chests().ClearAutoOpenQueue();
}

void Finish(TreasureChest& chest) {
    const bool wasCounting = chest.State == State::Countdown;
    chest.State = State::Open;
    // A waiting chest can be shortened to nothing while another one counts down, so only the end
    // of a countdown moves the queue on.
    if (wasCounting) RefreshAutoOpenQueue(chest.OpenTimestamp);
}

}   // namespace

int CountingSlot() {
    for (const auto& [slot, chest] : Chests().GetChests())
        if (chest.State == State::Countdown) return slot;
    return -1;
}

int RemainingSeconds(const TreasureChest& chest) {
    if (chest.State == State::Countdown) return int(std::max<int64_t>(chest.OpenTimestamp - Now(), 0));
    return chest.State == State::Normal ? chest.TotalTime : 0;
}

int QueuePlace(const TreasureChest& chest) {
    const int place = Chests().GetQueueIndexByChest(chest);
    return MonthCardTool::IsMonthCardValid(MonthCardType::Diamond) ? place : -1;
}

bool Unlock(int slot) {
    TreasureChest* chest = Chests().EditChest(slot);
    if (!chest || chest->State != State::Normal || CountingSlot() >= 0) return false;
    chest->OpenTimestamp = Now() + chest->TotalTime;
    chest->State = chest->TotalTime > 0 ? State::Countdown : State::Open;
    return true;
}

void ReduceCountdown(int slot, int seconds) {
    TreasureChest* chest = Chests().EditChest(slot);
    if (!chest || chest->State == State::Open) return;
    if (chest->State == State::Countdown)
        chest->OpenTimestamp -= seconds;
    else
        chest->TotalTime = std::max(chest->TotalTime - seconds, 0);
    if (RemainingSeconds(*chest) == 0) Finish(*chest);
}

void OpenFinishedChests() {
    // Only an old save has a queue without a countdown.
    if (CountingSlot() < 0 && !Chests().GetAutoOpenChestQueue().empty()) RefreshAutoOpenQueue(Now());
    // Finish may put a queued chest into Countdown, so the slot is looked up again on each pass.
    for (int slot = CountingSlot(); slot >= 0; slot = CountingSlot()) {
        const TreasureChest& chest = *Chests().GetChests().Find(slot);
        // The clock was set back since the countdown began. It starts again, or it could take years.
        if (const int64_t latest = Now() + chest.TotalTime; chest.OpenTimestamp > latest)
            Chests().EditChest(slot)->OpenTimestamp = latest;
        if (chest.OpenTimestamp >= Now()) return;
        Finish(*Chests().EditChest(slot));
    }
}

}   // namespace game::ChestCountdown
