/*
 * Plays the pending trophy change and books it bit by bit. Open reads the change and starts Gain
 * or Lose, and both pass each portion through ApplyCups, which moves it from CupAddNum to CupNum.
 * Gain books a portion at each icon's landing, Lose at a fixed pace. Once all portions are booked,
 * both call InitSeasonData, because joining a season depends on the new count, and then close the
 * window.
 */
#include "features/ladder/R7RankTrophyAnimWindow.h"

#include "data/blocks/SeasonData.h"
#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "engine/core/task/Wait.h"
#include "features/ladder/LadderHooks.h"
#include "features/level/MainLevelWindow.h"
#include "framework/event/EventConfig.h"
#include "framework/ui/WindowKit.h"
#include "net/MatchDataManager.h"
#include "tables/ArenaRankCfg.h"
#include "ui_common/city/CityWindow.h"

#include <algorithm>

namespace game {

using engine::Task;

namespace {

constexpr int newcomerCups = 40;
constexpr double lossStepMs = 100;
constexpr double newRankMs = 1200;   // time for the new rank's animation before the next pop-up covers it

// The main-level window updates itself when CupNum changes.
void ApplyCups(int change) {
    // The count stops at 0 but the pending number still shrinks by the full change: with 3
    // trophies and a loss of 5, both end at 0. The maximum is raised before CupNum is set, so
    // whoever reacts to CupNum already finds the new one.
    PlayerDB& player = GetData<PlayerDB>();
    player.CupAddNum = player.CupAddNum - change;
    const int cups = std::max(0, player.CupNum + change);
    player.MaxCupNum = std::max<int>(player.MaxCupNum, cups);
    player.CupNum = cups;
    if (auto* city = ZaveDedi::UIMgr().GetWindow<CityPresenter>()) city->RefreshTrophyView();
}

// A player who joins the season can claim its ranks' rewards again.
void InitSeasonData() {
    LadderHooks::Ins().InitSeasonData();
    if (auto* tab = ZaveDedi::UIMgr().GetWindow<MainLevelPresenter>()) tab->RefreshBoxRedShow();
    // Without a joined season its best count stays untouched. The question must follow the attempt
    // to join above.
    if (!LadderHooks::Ins().JoinedSeasonEnd()) return;
    auto& best = GetData<SeasonData>().SeasonMaxCupNum;
    best = std::max<int>(best, GetData<PlayerDB>().CupNum);
}

}   // namespace

void R7RankTrophyAnimPresenter::Open() {
    const PlayerDB& player = GetData<PlayerDB>();
    const int change = player.CupAddNum, target = player.CupNum + change;
    // Compares the rank at the present count with the one after the whole change, before any
    // trophy is moved.
    const bool isRising = RankTool::GetMainRank(target)->ID > RankTool::GetMainRank(player.CupNum)->ID;
    View().SetMaskShow(isRising || target < newcomerCups);
    if (change == 0) return Close();
    View().Announce(change);
    Spawn(_openLife, change > 0 ? Gain(change) : Lose(-change));
}

Task<> R7RankTrophyAnimPresenter::Gain(int cups) {
    const ArenaRankCfg* before = RankTool::GetMainRank(GetData<PlayerDB>().CupNum);
    const int icons = std::min(cups, TrophyFlight::MostIcons);
    const engine::Callback<void(int)> land = [cups, icons](int landedBefore) {
        // Spreads the remainder over the first icons so that the sum is exact. With 23 trophies on
        // 10 icons, the first three carry 3 each and the other seven 2 each: 9 + 14 = 23.
        ApplyCups(cups / icons + (landedBefore < cups % icons));
    };
    co_await View().PlayAnim(icons, land);

    const ArenaRankCfg* after = RankTool::GetMainRank(GetData<PlayerDB>().CupNum);
    if (after != before) {
        SoundManager::Ins().Play("RankUp");
        MatchDataManager::Ins().UpdateDressHeros();
    }
    InitSeasonData();
    // Sent only when the big rank grows: from {2, 3} to {3, 1}, but not from {3, 1} to {3, 2},
    // which gets just the sound and the delay.
    if (after->Rank[0] > before->Rank[0]) ZaveDedi::EventMgr().Send(EventConfig::OnRankUp, {.BigRank = after->Rank[0]});
    if (after != before) co_await engine::Delay(newRankMs);
    Close();
}

Task<> R7RankTrophyAnimPresenter::Lose(int cups) {
    SoundManager::Ins().Play("TrophyLoss");
    // One trophy per step, so a loss of 8 takes about 0.8 seconds. A stop in between leaves the
    // unbooked ones pending.
    for (int step = 0; step < cups; ++step) {
        co_await engine::Delay(lossStepMs);
        ApplyCups(-1);
    }
    InitSeasonData();
    Close();
}

void R7RankTrophyAnimView::SetMaskShow(bool isShown) { Part("mask").SetVisible(isShown); }

void R7RankTrophyAnimView::Announce(int change) {
    // A negative number brings its own sign, so only the plus is added.
    Part("text_change").SetTitle((change > 0 ? "+" : "") + std::to_string(change));
    Content()->GetTransition("announce").Play();
}

Task<> R7RankTrophyAnimView::PlayAnim(int count, engine::Callback<void(int)> onLanded) {
    return _flight.PlayExplodeFlyAnim(Content(), Part("center").Position(), Part("rank_pb").Position(), count,
                                      std::move(onLanded));
}

}   // namespace game
