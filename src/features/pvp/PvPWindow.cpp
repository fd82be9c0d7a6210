/*
 * Drives the arena's main screen. Open settles and joins the season, resets the daily counts and
 * draws everything; after that each click goes from the view to the presenter, which changes
 * PvPManager and redraws the part affected. The view keeps no game state besides the list of box
 * rows and whether the purchase panel accepts clicks. OnUpdate runs the countdown and closes the
 * window at the end of the season.
 */
#include "features/pvp/PvPWindow.h"

#include "data/items/SimDataManager.h"
#include "engine/ui/control/ProgressBar.h"
#include "features/pvp/PvPManager.h"
#include "features/pvp/PvPSeasonWindows.h"
#include "framework/define/GameConfig.h"
#include "framework/ui/WindowKit.h"
#include "tables/PvPRankCfg.h"
#include "tables/PvPSeasonCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/dialogs/CommonRulesWindow.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/items/ResLack.h"
#include "ui_common/rewards/BoxPreview.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/OfferTexts.h"

#include <fmt/format.h>

#include <algorithm>

namespace game {

using engine::List;
using engine::UiComponent;
using GameConfig::ItemId::Diamond;

namespace {

PvPManager& Arena() { return PvPManager::Ins(); }

// The result is taken by value because the coroutine outlives the statement in Open that starts
// it. The rewards are already in the player's inventory by now, and their pop-up waits until the
// settlement window is closed.
engine::Task<> ShowResult(PvPSeasonResult result) {
    const engine::Completion<> closed = ShowWindowAsync<PvPSeasonSettlementPresenter>(result.SeasonId, result.Trophies);
    co_await closed;
    if (!result.Rewards.empty()) RewardPopPresenter::Show(result.Rewards);
}

std::string_view BoxPicture(TaskBoxState state) {
    if (state == TaskBoxState::Opened) return "box03_open";
    return state == TaskBoxState::Available ? "box03_on" : "box03_close";
}

}   // namespace

void PvPPresenter::Open() {
    // This comes first, since settlement changes the trophies and boxes that the rest of Open
    // draws.
    if (std::optional<PvPSeasonResult> result = Arena().OnPvPViewOpen()) Spawn(_life, ShowResult(std::move(*result)));
    // If no season is running, the challenge button is disabled, while _season may still point to
    // the next one for the title and countdown.
    _currentSeasonEnd = !Arena().FindCurrentPvPSeasonCfg();
    _season = Arena().FindCloseAreanaSeasonCfg();
    _shownSecond = 0;
    // Must precede RefreshView, which would otherwise show yesterday's remaining attempts.
    Arena().CheckAndResetChallengeCount();
    // Clears the text left from an earlier opening until the first OnUpdate writes the time.
    View().RefreshSeasonTime("");
    RefreshView();
    RefreshBoxList();
}

void PvPPresenter::OnUpdate(float) {
    const int64_t now = CommonTools::GetUtcTimeStamp();
    // Redraws at most once a second. The exchange is evaluated last, so while the window is
    // loading the second isn't marked as shown, and the first update after loading draws at once.
    if (!GetIsLoadDone() || !_season || std::exchange(_shownSecond, now) == now) return;
    const int64_t left = SeasonCalendar<PvPSeasonCfg>::EndOf(*_season) - now;
    if (left <= 0) return Close();
    View().RefreshSeasonTime(TimeLeftText(left));
}

// The attempts and boxes may have changed, and the entry's red dot depends on both.
void PvPPresenter::OnClosed() { CityEntries::Refresh("PVP"); }

// An attempt is only counted: there is no arena battle to start.
void PvPPresenter::EnterChallenge() {
    if (Arena().TakeAttempt()) return RefreshView();
    if (!Arena().CanBuyTimes()) return SimTools::ShowStringTipHud("PVP_03");
    const int price = Arena().GetBuyTimesNeedDiamond();
    // The panel opens even if the player can't pay; the flag only picks the colour of the button.
    View().OpenBuyTimeCom(price, SimDataManager::Ins().GetResItemNum(Diamond) >= price);
}

void PvPPresenter::OnClickBuyTimes() {
    if (Arena().BuyTimes()) {
        SoundManager::Ins().Play("ShopBuy");
        return RefreshView();
    }
    SimTools::ShowStringTipHud("TIPS_PURCHASE_FAIL");
    // A failed purchase leaves the count unchanged, so this is still the price that couldn't be
    // paid.
    PopUpTools::CheckResLackPop(Diamond, Arena().GetBuyTimesNeedDiamond());
}

void PvPPresenter::BoxClick(int rankLevel, const engine::UiObject& box) {
    const TaskBoxState state = Arena().CheckBoxState(rankLevel);
    // A box that is locked or already opened only shows a preview; this roll grants nothing.
    if (state != TaskBoxState::Available)
        return RewardTools::ShowBoxReward(View().BoxTip(), DropBag::Of(GetRow<PvPRankCfg>(rankLevel).RankReward).Roll(),
                                          state, box);
    RewardPopPresenter::Show(Arena().ReceiveBox(rankLevel));
    RefreshBoxList();
}

void PvPPresenter::RefreshView() {
    View().SetSeason(Text(_season ? _season->NameKey : "PVPFunctionName"), _currentSeasonEnd, Arena().GetRemainTimes());
    const PvpOutsidersData card = Arena().GetOutsidersData();
    // The rank is 0 if the table is empty, and then there is no row to draw. Otherwise the view
    // gets the progress within the band: with widths 10 and 20, 14 trophies become 4 of 20.
    if (const PvPRankCfg* rank = FindRow<PvPRankCfg>(card.Rank))
        View().SetRank(*rank, card.Trophies - PvPManager::GetRankTrophyScope(card.Rank).first);
}

void PvPPresenter::RefreshBoxList() {
    std::vector<const PvPRankCfg*> boxes;
    for (const PvPRankCfg& rank : AllRows<PvPRankCfg>())
        if (rank.RankReward > 0) boxes.push_back(&rank);
    const auto isOpened = [](const PvPRankCfg* rank) {
        return Arena().CheckBoxState(rank->ID) == TaskBoxState::Opened;
    };
    // Scrolls to one box before the first unopened one. With the first three opened, next is 3 and
    // the list starts at index 2. If all are opened, next equals the size and the last box is
    // shown; the max covers next being 0.
    const int next = int(std::ranges::find_if_not(boxes, isOpened) - boxes.begin());
    View().RefreshBoxList(std::move(boxes), std::max(next - 1, 0));
}

void PvPView::OnCreated() {
    _resBar.emplace(Part<UiComponent>("resbar"));
    _resBar->SetShopCallback([this] { Close(); });
    CloseOnClick("btn_return");
    OnClick("comp_main/btn_challeng", &PvPPresenter::EnterChallenge);
    OnClick("comp_main/btn_rule", [] { ShowWindow<CommonRulesPresenter>(Text("PVP_01"), Text("PVP_02")); });
    OnClick("btn_seasonReward", [] { ShowWindow<PvPSeasonRewardPresenter>(); });
    OnClick("com_buyTimes/ActMain/btn_buy", [this] {
        // Clicks count only once the opening transition has ended, so a quick second tap can't buy
        // before the player sees the price.
        if (!_isBuyComShow) return;
        Presenter().OnClickBuyTimes();
        // The panel closes after a failed purchase too. Its price would be outdated after a
        // successful one.
        HideBuyTimeCom();
    });
    OnClick("com_buyTimes/ActMain/btn_close", [this] {
        if (_isBuyComShow) HideBuyTimeCom();
    });
    Part<List>("comp_main/box_list").SetRow([this](int index, engine::UiObject& item) {
        RenderBox(*_boxData[size_t(index)], static_cast<UiComponent&>(item).Get<UiComponent>("n0"));
    });
}

void PvPView::OnUpdate(float) { RewardTools::HideBoxRewardOnTouch(BoxTip()); }

void PvPView::RefreshSeasonTime(std::string_view time) { Part("comp_main/text_season_time").SetTitle(time); }

void PvPView::SetSeason(std::string_view name, bool seasonEnd, int remainTimes) {
    Part("comp_main/text_title").SetTitle(name);
    auto& button = Part<UiComponent>("comp_main/btn_challeng");
    button.SetEnabled(!seasonEnd);
    button.GetController("only_title").SetIndex(seasonEnd);
    button.Get("text_title").SetTitle(Text(seasonEnd ? "Common_End" : "ArenaMain_05"));
    button.Get("text_times").SetTitle(Text("Common_LeftTime") + std::to_string(remainTimes));
}

void PvPView::SetRank(const PvPRankCfg& rank, int trophiesInRank) {
    auto& main = Part<UiComponent>("comp_main");
    // A width of 0 marks the open-ended last rank, which has no target. It shows the bare count,
    // and the bar gets a fixed maximum of 100 in place of 0.
    const bool isTop = rank.StartNumb == 0;
    main.GetController("is_max_rank").SetIndex(isTop);
    main.Get("text_level_name").SetTitle(PvPManager::GetPvPRankLevelLanguage(rank.ID));
    main.Get("loader_icon_middle").SetIcon(PvPManager::GetPvPRankLevelIcon(rank.ID));
    main.Get("text_trophy_num")
        .SetTitle(isTop ? std::to_string(trophiesInRank) : fmt::format("{}/{}", trophiesInRank, rank.StartNumb));
    auto& bar = main.Get<engine::ProgressBar>("progress_bar");
    bar.SetMax(isTop ? 100 : rank.StartNumb);
    bar.SetValue(isTop ? 0 : trophiesInRank);
}

void PvPView::RefreshBoxList(std::vector<const PvPRankCfg*> boxes, int firstShown) {
    // The row renderer indexes _boxData, so it must be replaced before the count changes.
    _boxData = std::move(boxes);
    List& list = Part<List>("comp_main/box_list");
    list.SetCount(int(_boxData.size()));
    list.ScrollTo(firstShown, false, true);
}

void PvPView::OpenBuyTimeCom(int needDiamond, bool isAffordable) {
    auto& panel = Part<UiComponent>("com_buyTimes");
    auto& button = panel.Get<UiComponent>("ActMain/btn_buy");
    button.SetTitle(std::to_string(needDiamond));
    button.GetController("color").SetPage(isAffordable ? "gold" : "red");
    panel.SetVisible(true);
    // The flag is set by the transition's callback, not here, so the buttons stay inactive during
    // the animation.
    panel.GetTransition("Open").Play([this] { _isBuyComShow = true; });
}

void PvPView::RenderBox(const PvPRankCfg& rank, UiComponent& box) {
    const TaskBoxState state = Arena().CheckBoxState(rank.ID);
    box.SetTitle(Text("PVP_05") + Text(rank.NameKey));
    box.SetIcon(PathDF::Common + BoxPicture(state));
    // The ID is captured by value, and BoxClick asks for the state again, so a click acts on the
    // current state and not on the one drawn here.
    OnClick(box, [this, &box, id = rank.ID] { Presenter().BoxClick(id, box); });
    // A row can be drawn again after its box was claimed, so the shaking has to be stopped
    // explicitly.
    if (state == TaskBoxState::Available)
        box.GetTransition("shake").Play(-1);
    else
        box.GetTransition("shake").Stop();
}

void PvPView::HideBuyTimeCom() {
    Part("com_buyTimes").SetVisible(false);
    _isBuyComShow = false;
}

}   // namespace game
