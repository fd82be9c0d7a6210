/*
 * Runs the main auto-chess window. Open notes when the season ends, and from then on each update
 * recomputes the time left, while RefreshView fills in the season's name, the points and the VIP
 * state. The view turns clicks into the other windows of the feature; the leaderboards are fetched
 * first.
 */
#include "features/chess/ChessWindow.h"

#include "data/blocks/ChessData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/chess/ChessManager.h"
#include "features/chess/ChessMatchWindows.h"
#include "features/chess/ChessRankWindows.h"
#include "features/chess/ChessVipWindow.h"
#include "framework/ui/WindowKit.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/dialogs/CommonRulesWindow.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/OfferTexts.h"

namespace game {

// The season may have ended while the player waited for the server.
void ChessPresenter::Open() {
    const AutoChessSeasonCfg* season = ChessManager::Ins().CurrentSeasonCfg;
    // Without a season the end is 0, which makes the time left negative and hides the clock.
    _seasonEnd = season ? ChessManager::GetSeasonEndTimestamp(*season) : 0;
    OnTick();
    RefreshView();
}

// Also called by the VIP window when it closes, so that newly bought games show up.
void ChessPresenter::RefreshView() {
    const AutoChessSeasonCfg* season = ChessManager::Ins().CurrentSeasonCfg;
    View().SetView(season ? Text(season->NameKey) : Text("SYSTEM_AUTOCHESS"),
                   CommonTools::FormatNum(GetData<ChessData>().TotalPoint));
    View().SetVipState(GetData<PlayerDB>().ChessVipCount);
}

// Selects the combat tab before closing, if the tab bar is open. SelectAreaPresenter::TurnBack
// leaves auto-chess through this method too.
void ChessPresenter::OnCloseClick() {
    if (auto* tabs = GetWindow<MainTagPresenter>()) tabs->BottomTagChange(EMainBtnTag::Combat, true);
    Close();
}

void ChessPresenter::OnTick() { View().SetTimeLeft(_seasonEnd - CommonTools::GetUtcTimeStamp()); }

engine::Task<> ChessPresenter::OpenBoards() {
    const std::optional<ChessService::RankList> boards = co_await ChessManager::Ins().FetchBoards();
    // Without a reply no window opens.
    if (boards) ShowWindow<ChessRankTagPresenter>(*boards);
}

void ChessView::OnCreated() {
    // The bar needs a part of the created window, which is why the member is an optional filled
    // here.
    _resBar.emplace(Part<engine::UiComponent>("ResBar"));
    OnClick("btn_return", &ChessPresenter::OnCloseClick);
    OnClick("comp_main/btn_rank", &ChessPresenter::OnRankBtnClick);
    OnLateClick("comp_main/btn_challeng", [] { ShowWindow<ChessMatchPresenter>(); });
    for (const char* part : {"comp_main/vip", "comp_main/vip_count"})
        OnClick(part, [] { ShowWindow<ChessVipPresenter>(); });
    OnClick("comp_main/loader_rule",
            [] { ShowWindow<CommonRulesPresenter>(Text("R7_Chess_02"), Text("R7_Chess_03")); });
}

void ChessView::SetView(std::string_view title, std::string_view score) {
    Part("comp_main/text_title").SetTitle(title);
    Part("comp_main/text_damage").SetTitle(score);
}

void ChessView::SetVipState(int gamesLeft) {
    Part<engine::UiComponent>("comp_main").GetController("state").SetIndex(gamesLeft > 0);
    Part("comp_main/text_vip_remind").SetTitle(Text("R7_Chess_08", gamesLeft));
}

void ChessView::SetTimeLeft(int64_t seconds) {
    // This runs on every update, but the texts change at most once a second. The exchange stores
    // the new value and returns the old one; on the first call that is empty, which differs from
    // any number, so the clock is always set once.
    if (std::exchange(_shownSeconds, seconds) == seconds) return;
    engine::UiObject& clock = Part("comp_main/text_time");
    // Zero seconds still count as running; the clock disappears from -1 on.
    clock.SetVisible(seconds >= 0);
    clock.SetTitle(seconds >= 0 ? TimeLeftText(seconds) : "");
}

}   // namespace game
