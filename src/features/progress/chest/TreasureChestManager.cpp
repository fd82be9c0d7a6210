/*
 * Takes a chest from its arrival in a slot to the granting and showing of its contents, and keeps
 * the day's video count and the auto-open queue. CreateTreasureChest fills a slot or opens the
 * chest at once; CollectChest empties a slot whose chest is open. Both can lead to Open, which
 * rolls and grants the contents and leaves the display to RevealAll, one window at a time. The
 * queue stores slot numbers rather than chests, so entries go stale when a chest changes, and
 * RefreshQueue weeds them out before the queue is handed to a caller.
 */
#include "features/progress/chest/TreasureChestManager.h"

#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "engine/text/Date.h"
#include "features/progress/chest/BoxRewardWindow.h"
#include "features/progress/chest/ChestRoll.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "net/sdk/TASDK.h"
#include "tables/RankBoxCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/CommonTools.h"

#include <algorithm>

namespace game {
namespace {

TreasureChestData& Data() { return GetData<TreasureChestData>(); }

void ReportOpening(const TreasureChest& chest, const RewardMap& rewards) {
    TAParams::RankboxOpen report{chest.Cid, int(Data().Chests->size()), {}, chest.AdCount, chest.DiamondCount};
    for (const auto& [id, count] : rewards) report.rankbox_reward.push_back({"item", id, count});
    TASDK::Ins().Track(TAEvents::RankboxOpen, report);
}

}   // namespace

void TreasureChestManager::ExitScene(BaseScene*) {
    _reveals.Renew();
    // Open starts RevealAll only for the first entry, so an entry left behind here would keep
    // later chests from being shown. The contents were granted before, so only their display is
    // dropped.
    _unrevealed.clear();
}

void TreasureChestManager::CreateTreasureChest(int cid) {
    const TreasureChest chest(cid);
    const RankBoxCfg* row = chest.Config();
    if (!row) return engine::Log(engine::LogLevel::Error, "there is no chest ", cid);
    if (row->IsOpen == 1) return Open(chest);
    if (IsTreasureChestFull()) return engine::Log(engine::LogLevel::Log, "宝箱位已满");

    int slot = 0;
    while (GetChests().Has(slot)) ++slot;
    RefreshQueue();   // the slot's last chest may still be queued
    Data().Chests.Edit().Set(slot, chest);
    TASDK::Ins().Track(TAEvents::RankboxGet, TAParams::RankboxGet{cid, row->UnlockTime, int(GetChests().size())});
}

bool TreasureChestManager::IsTreasureChestFull() const { return GetChests().size() >= MAX_CHEST_COUNT; }

bool TreasureChestManager::HasRoomFor(const RewardMap& rewards) const {
    // With 2 chests held and 3 among the rewards that need slots, the sum is 5 and they don't fit.
    // Ids without a row in RankBoxCfg aren't chests and take no room.
    auto chests = int64_t(GetChests().size());
    for (const auto& [id, count] : rewards)
        if (const auto* row = FindRow<RankBoxCfg>(id); row && row->IsOpen != 1) chests += count;
    if (chests <= MAX_CHEST_COUNT) return true;
    SimTools::ShowStringTipHud("R7RankBoxTip6");
    return false;
}

const engine::OrderedMap<int, TreasureChest>& TreasureChestManager::GetChests() const { return Data().Chests.Get(); }

int TreasureChestManager::FindSlot(std::string_view chestUid) const {
    for (const auto& [slot, chest] : GetChests())
        if (chest.Uid == chestUid) return slot;
    return -1;
}

TreasureChest* TreasureChestManager::EditChest(int slot) { return Data().Chests.Edit().Find(slot); }

void TreasureChestManager::RemoveChest(int slot) { Data().Chests.Edit().Remove(slot); }

bool TreasureChestManager::CollectChest(int slot) {
    const TreasureChest* held = GetChests().Find(slot);
    if (!held || !held->Config() || held->State != ETreasureChestState::Open) return false;
    // A copy, because removing the chest leaves the pointer invalid while Open still needs the
    // contents.
    const TreasureChest chest = *held;
    RemoveChest(slot);
    Open(chest);
    return true;
}

void TreasureChestManager::CheckAndResetAdCount() {
    const engine::Date now = engine::DateAt(CommonTools::GetUtcTimeStamp(), engine::Utc8);
    const std::string today = engine::WriteDate(now, "yyyy-MM-dd");
    // The days are compared for equality, so a clock moved back to another day resets the count as
    // well. At 17:00 UTC the next day has already begun here.
    if (Data().AdDay.Get() == today) return;
    Data().AdDay = today;
    Data().AdCount = 0;
}

int TreasureChestManager::GetAdCount() const { return Data().AdCount; }

int TreasureChestManager::GetAdMaxCount() const { return DataManager::GlobalInt("R7RankBoxADLimit"); }

void TreasureChestManager::AddAdCount() { Data().AdCount = GetAdCount() + 1; }

int TreasureChestManager::CalDiamondPrice(int64_t remainingSeconds) {
    // The price is rounded up: at 600 seconds per diamond, 600 seconds cost 1 and 601 cost 2,
    // while 0 or less costs nothing. The lower bound of 1 avoids a division by zero.
    const int64_t perDiamond = std::max(1, DataManager::GlobalInt("R7RankBoxDiamondTime"));
    return int((std::max<int64_t>(remainingSeconds, 0) + perDiamond - 1) / perDiamond);
}

void TreasureChestManager::RefreshQueue() {
    // A new chest in a reused slot would pass this test and inherit the old entry, which is why
    // CreateTreasureChest refreshes the queue before it fills the slot.
    const auto isStale = [this](int slot) {
        const TreasureChest* chest = GetChests().Find(slot);
        return !chest || chest->State != ETreasureChestState::Normal;
    };
    if (std::ranges::any_of(Data().AutoOpenQueue.Get(), isStale)) std::erase_if(Data().AutoOpenQueue.Edit(), isStale);
}

int TreasureChestManager::GetQueueIndexByChest(const TreasureChest& chest) {
    const std::vector<const TreasureChest*> queue = GetAutoOpenChestQueue();
    const auto found = std::ranges::find_if(queue, [&chest](const TreasureChest* queued) { return *queued == chest; });
    return found == queue.end() ? -1 : int(found - queue.begin());
}

std::vector<const TreasureChest*> TreasureChestManager::GetAutoOpenChestQueue() {
    // Without this, Find could return null for an emptied slot. The pointers lead into the stored
    // chests and must not be kept once one of those is removed.
    RefreshQueue();
    std::vector<const TreasureChest*> queue;
    for (const int slot : Data().AutoOpenQueue.Get()) queue.push_back(GetChests().Find(slot));
    return queue;
}

void TreasureChestManager::AddTreasureToAutoOpenQueue(int slot) {
    if (std::ranges::count(Data().AutoOpenQueue.Get(), slot)) return;
    RefreshQueue();
    Data().AutoOpenQueue.Edit().push_back(slot);
}

void TreasureChestManager::RemoveTreasureFromAutoOpenQueue(int slot) {
    RefreshQueue();
    std::erase(Data().AutoOpenQueue.Edit(), slot);
}

void TreasureChestManager::ClearAutoOpenQueue() { Data().AutoOpenQueue.Edit().clear(); }

// The contents are granted before they are shown, so that they can't be lost if the game ends or another chest opens.
void TreasureChestManager::Open(const TreasureChest& chest) {
    const RankBoxCfg* row = chest.Config();
    if (!row) return engine::Log(engine::LogLevel::Error, "there is no chest ", chest.Cid);
    constexpr std::string_view reason = TAEvents::NewResChangeReason::R7BoxRewardReceive;
    const RewardMap rewards = RollChest(*row);
    OpenedChest opened{chest, row->NormalReward};
    for (const auto& [id, count] : rewards) {
        // Asked before the grant, since afterwards the card would no longer count as new.
        const bool isNewCard = HeroTool::CheckIsNewCard(id);
        RewardTools::ReceiveCommonItem(id, reason, count);
        opened.Items.push_back(GetShopPopItem(id, count, isNewCard));
    }
    RewardTools::ReceiveCommonItem(GameConfig::ItemId::Gold, reason, opened.Gold);
    ReportOpening(chest, rewards);

    _unrevealed.push_back(opened);
    // With more than one entry a RevealAll is already running and will come to this chest by
    // itself.
    if (_unrevealed.size() == 1) Spawn(_reveals, RevealAll());
}

// The window that gave the chest opens in the same frame and is shown first.
engine::Task<> TreasureChestManager::RevealAll() {
    while (!_unrevealed.empty()) {
        co_await engine::Until([] { return !GetWindow<RewardPopPresenter>(); });
        const engine::Completion<> closed = ShowWindowAsync<BoxRewardPresenter>(_unrevealed.front());
        co_await closed;
        // Removed only after its window has closed, so that a chest opened meanwhile finds the
        // list filled and Open starts no second loop.
        _unrevealed.pop_front();
    }
}

}   // namespace game
