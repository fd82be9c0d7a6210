/*
 * Draws the rank road as a list with one entry per big rank, the highest at the top. The presenter
 * fetches ranks, trophies and season data and passes them to SetData, which groups the ranks. The
 * list then has UpdateRankListNew build each entry from its group. Rewards are claimed through
 * OnRankItemClickNew, after which the whole road is built again. The season bar exists twice, once
 * inside the list and once fixed on the window, and OnRankListScroll decides which one shows. Row
 * callbacks read _groups, _cupNum and _startIndex, so these must be set before the list is filled.
 */
#include "features/ladder/R7RankWindow.h"

#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "engine/core/collection/Reversed.h"
#include "engine/ui/package/UiPackage.h"
#include "features/ladder/SeasonManager.h"
#include "features/level/MainLevelWindow.h"
#include "framework/ui/WindowKit.h"
#include "tables/ArenaRankCfg.h"
#include "tables/HeroCfg.h"
#include "ui_common/hero/HeroLabel.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/ShowReward.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/tools/CommonTools.h"

#include <algorithm>

namespace game {

using engine::List;
using engine::UiComponent;
using engine::UiObject;

namespace {

// The heights of an entry's lowest rank with its island, and of the season bar below it.
constexpr float islandLabelHeight = 800, seasonBarRoom = 200;
constexpr float markerReach = 26;   // how far a trophy marker reaches up and down from the upper edge of its label

}   // namespace

void R7RankPresenter::OnUpdate(float) {
    const int64_t now = CommonTools::GetUtcTimeStamp();
    // Lets the rest run only when the second has changed, however often the update comes.
    if (std::exchange(_countdownSecond, now) == now) return;
    // Must precede the read of CurrentEndTimestamp, so that the countdown uses the refreshed
    // season. A passed end counts as 0.
    SeasonManager::Ins().RefreshSeasonCfg();
    View().SetCountdown(std::max<int64_t>(SeasonManager::Ins().CurrentEndTimestamp - now, 0));
}

void R7RankPresenter::OnClosed() {
    // Claims made here can change whether the tab should still show its hint.
    if (auto* tab = GetWindow<MainLevelPresenter>()) tab->RefreshBoxRedShow();
}

void R7RankPresenter::RefreshView() { View().SetRes(GetData<PlayerDB>().CupNum); }

void R7RankPresenter::RefreshViewNew(bool isFirst) {
    RefreshView();
    // The rank in which the season's trophy threshold lies. Its big rank's entry carries the
    // season bar.
    const int firstSeasonRank = RankTool::GetMainRank(SeasonManager::Ins().CupThreshold())->ID;
    View().SetData(R7RankTools::GetRankItems(), GetData<PlayerDB>().CupNum, firstSeasonRank, isFirst);
    // No clock reading equals -1, so the next update writes the countdown into the rebuilt entry
    // at once.
    _countdownSecond = -1;
}

void R7RankPresenter::OnRankItemClickNew(int configID) {
    const std::vector<RewardShow> rewards = RewardTools::CommonItemDict2RewardShowList(R7RankTools::Claim(configID));
    // An empty result means that the rank is locked, already claimed or without a reward, so the
    // click has no effect.
    if (rewards.empty()) return;
    ShowWindow<RewardPopPresenter>(rewards, engine::Callback<void()>(), Text("reward_tips"));
    SimTools::ShowSeniorReward(rewards, false);
    // Passing false leaves out the jump to the boat, since the player is already looking at the
    // claimed rank.
    RefreshViewNew(false);
}

void R7RankPresenter::PreviewConfirmClick() {
    std::vector<PreviewInfo> infos = R7RankTools::GetSeasonPreview();
    // The highest rank comes first, as on the road. With UpRank 900, 500 and 200 and 300 trophies,
    // two are ahead, so index 1 is shown: the nearest one still to pass. If none is ahead, the
    // highest is shown.
    std::ranges::reverse(infos);
    const int cups = GetData<PlayerDB>().CupNum;
    const auto ahead = std::ranges::count_if(infos, [cups](const auto& info) { return info.Config->UpRank > cups; });
    View().SetPreview(std::move(infos), std::max(int(ahead) - 1, 0));
}

// Registers functions under names that the tutorial can call without knowing this class. The cast
// in the wrapper requires that views registered as "R7Rank" are R7RankViews.
void R7RankView::OfferToGuide() {
    const auto offer = [](std::string_view name, engine::Value (*func)(R7RankView&)) {
        CommonTools::AddClassFunc("R7Rank", name, [func](BaseView& view, const engine::Args&) {
            return func(static_cast<R7RankView&>(view));
        });
    };
    // The tutorial claims the first reward of the second big rank.
    offer("GetRewardObj", [](R7RankView& view) -> engine::Value {
        // Groups run from the highest to the lowest, so the second big rank is the last but one:
        // entry 4 of 6. The card is scrolled into view before it is handed out.
        UiObject& card = view.Entry(int(view._groups.size()) - 2).Get("n1/n18");
        view.ScrollToCentre(card);
        return &card;
    });
    offer("OnRewardClick", [](R7RankView& view) {
        // The last rank of a group is its lowest, the same one that label n1 shows. With fewer
        // than two groups, at() throws.
        view.Presenter().OnRankItemClickNew(view._groups.at(view._groups.size() - 2).back().Config->ID);
        return engine::Value();
    });
    offer("GetGuideCenter", [](R7RankView& view) -> engine::Value {
        // Without a season entry _startIndex is -1, and the road goes to its top instead.
        view.Road().ScrollTo(std::max(view._startIndex, 0), false, true);
        return &view.Part("guide");
    });
    offer("GetGuideSeasonBox", [](R7RankView& view) -> engine::Value {
        // Hands out the button of whichever bar is visible, so that the guide doesn't point at a
        // hidden one.
        UiComponent* bar = view.EntryBar();
        return &(bar && bar->IsVisible() ? bar->Get("box_btn") : view.Part("bar_com/box_btn"));
    });
    offer("OnGuideSeasonBoxClick", [](R7RankView& view) {
        // The fixed bar's button works for both cases, as BindSeasonBar gives both bars the same
        // action.
        view.Part("bar_com/box_btn").FireClick();
        return engine::Value();
    });
    CommonTools::AddGuideButton("R7Rank", "GetGuideCloseBtn", "OnGuideCloseBtnClick", "btn_ok");
    // These two names need no action here, but a call to them still finds a function.
    for (const char* name : {"OnGuideCenterClick", "SrollToStart"})
        offer(name, [](R7RankView&) { return engine::Value(); });
}

void R7RankView::OnCreated() {
    CloseOnClick("btn_ok");
    BindSeasonBar(Part<UiComponent>("bar_com"));
    for (const char* button :
         {"info_com/btn_close", "info_com/confirm_btn", "preview_com/btn_close", "preview_com/confirm_btn"})
        OnClick(button, [this] { HidePanels(); });
    HidePanels();

    Road().SetRow([this](int index, UiObject& item) { UpdateRankListNew(index, static_cast<UiComponent&>(item)); });
    Road().On(engine::UiEvents::Scroll, [this] { OnRankListScroll(); });
    Part<List>("preview_com/list").SetRow([this](int index, UiObject& item) {
        UpdatePreviewList(_previewInfos.at(size_t(index)), static_cast<UiComponent&>(item));
    });
}

void R7RankView::SetData(const std::vector<RankItem>& items, int cups, int firstSeasonRankId, bool isFirst) {
    _cupNum = cups;
    _groups.clear();
    _startIndex = -1;
    // Goes from the highest rank down and opens a new group whenever the big rank changes. Ranks
    // {1,1}, {1,2}, {2,1} become the groups [{2,1}] and [{1,2}, {1,1}]. So the front of a group is
    // its highest rank, the back its lowest, and no group is empty.
    for (const RankItem& item : engine::Reversed(items)) {
        if (_groups.empty() || _groups.back().back().Config->Rank[0] != item.Config->Rank[0]) _groups.emplace_back();
        _groups.back().push_back(item);
        if (item.Config->ID == firstSeasonRankId) _startIndex = int(_groups.size()) - 1;
    }
    // The pointer belongs to the previous build. SetProgress sets it again while the rows are
    // filled, so it may be read only after Settle.
    _boat = nullptr;
    Road().SetCount(int(_groups.size()));
    Road().Settle();
    if (isFirst && _boat)
        ScrollToCentre(*_boat);
    else if (isFirst)
        Road().ScrollTo(0, false, true);
    // Chooses the right season bar for the new layout without waiting for the player to scroll.
    OnRankListScroll();
}

void R7RankView::SetRes(int cups) { Part("res_num").SetTitle(std::to_string(cups)); }

void R7RankView::SetCountdown(int64_t seconds) {
    const std::string text = seconds > 0 ? CommonTools::GetRemainFormatTime(seconds) : Text("ArenaMain_20");
    Part("bar_com/countdown_text").SetTitle(text);
    // Both bars get the text, so the time doesn't jump when one takes over from the other.
    if (UiComponent* bar = EntryBar()) bar->Get("countdown_text").SetTitle(text);
}

void R7RankView::SetPreview(std::vector<PreviewInfo> infos, int shownIndex) {
    // The row callback reads _previewInfos, so the new list must be in place before SetCount.
    _previewInfos = std::move(infos);
    List& list = Part<List>("preview_com/list");
    list.SetCount(int(_previewInfos.size()));
    list.ScrollTo(shownIndex);
    ShowPanel("preview_com", "preview");
}

List& R7RankView::Road() const { return Part<List>("list_rank"); }

// Throws for an index without an entry, so callers can use the reference without a check.
UiComponent& R7RankView::Entry(int index) const {
    auto* entry = static_cast<UiComponent*>(Road().ItemAt(index));
    if (!entry) throw std::out_of_range("the rank road has no entry " + std::to_string(index));
    return *entry;
}

// Null when no entry carries the bar, which is the case as long as _startIndex is -1.
UiComponent* R7RankView::EntryBar() const {
    return _startIndex >= 0 ? &Entry(_startIndex).Get<UiComponent>("n1/bar_com") : nullptr;
}

void R7RankView::BindSeasonBar(UiComponent& bar) {
    OnClick(bar.Get("box_btn"), &R7RankPresenter::PreviewConfirmClick);
    OnClick(bar.Get("info_btn"), [this] { ShowPanel("info_com", "info"); });
}

void R7RankView::ShowPanel(std::string_view panel, std::string_view transition) {
    Part("mask_btn").SetVisible(true);
    Part(panel).SetVisible(true);
    Content()->GetTransition(transition).Play();
}

void R7RankView::HidePanels() {
    for (const char* part : {"mask_btn", "info_com", "preview_com"}) Part(part).SetVisible(false);
}

// Stacks the upper ranks of the group from the top and puts the lowest one, with its island, below
// them. Say entry 0 starts at 260 and has two upper labels of 300: they sit at 260 and 560, n1 at
// 860. With the season bar the entry is then 860 + 800 + 200 = 1860 high.
void R7RankView::UpdateRankListNew(int index, UiComponent& entry) {
    const Group& group = _groups.at(size_t(index));
    // Not a <list>, which would cut off the boat and the markers that reach out of their labels.
    auto& upper = entry.Get<UiComponent>("list");
    const int upperCount = int(group.size()) - 1;
    // Labels are reused if their number fits. Otherwise all are removed, and the loop makes each
    // one anew because its index then equals the child count.
    if (upper.ChildCount() != upperCount) upper.DisposeChildren();
    float y = index == 0 ? RoadMargin() : 0;
    for (int i = 0; i < upperCount; ++i) {
        UiObject& label =
            i < upper.ChildCount() ? *upper.ChildAt(i) : upper.Add(engine::UiPackage::Make("R7RankWin/Rank"));
        label.SetY(y);
        y += label.Height();
        SetLab(static_cast<UiComponent&>(label), group[size_t(i)]);
    }

    auto& lowest = entry.Get<UiComponent>("n1");
    auto& bar = lowest.Get<UiComponent>("bar_com");
    const bool hasBar = index == _startIndex;
    bar.SetVisible(hasBar);
    if (hasBar) BindSeasonBar(bar);
    lowest.SetY(y);
    // The room for the bar depends on the entry and not on the bar's visibility, so hiding the bar
    // while scrolling doesn't shift the road.
    lowest.SetHeight(islandLabelHeight + (hasBar ? seasonBarRoom : 0));
    entry.SetHeight(lowest.Y() + lowest.Height());
    entry.GetController("side").SetIndex(index % 2);
    SetLab(lowest, group.back());
    SetIsland(lowest, group.back());
}

void R7RankView::SetIsland(UiComponent& label, const RankItem& rank) {
    const ArenaRankCfg& row = *rank.Config;
    label.Get("loader_banner").SetIcon(R7RankTools::RankPicture("rank_banner_", row));
    label.Get("loader_rank_icon").SetIcon(PathDF::Common + engine::Format("Rank_{0}_0", row.Rank[0]));
    label.Get("text_name").SetTitle(Text(row.NameKey));
    label.Get("text_rank_cup").SetTitle(engine::Format("{0} - {1}", rank.PreCup, row.UpRank));

    // Page 0 is for ranks that unlock heroes, page 1 for those without.
    label.GetController("reward").SetIndex(row.UnlockHero.empty());
    List& cards = label.Get<List>("hero_list");
    cards.ReturnAll();
    // The table nests the hero IDs in lists, and both levels are laid out as one row of cards.
    for (const CfgArray<int>& heroIds : row.UnlockHero)
        for (const int id : heroIds) {
            auto& item = cards.TakeItem();
            item.Get("name").SetTitle(Text(GetRow<HeroCfg>(id).HeroName));
            auto& card = item.Get<UiComponent>("lab");
            HeroTool::SetHeroLabelV2(card, HeroTool::HeroConfig2HeroItemShow(GetRow<HeroCfg>(id)),
                                     [id] { PopUpTools::ShowPopUp(id, false); });
            for (const char* part : {"pb", "text_pb"}) card.Get(part).SetVisible(false);
        }
}

void R7RankView::SetLab(UiComponent& label, const RankItem& rank) {
    const ArenaRankCfg& row = *rank.Config;
    // The state is used as a page index: Normal 0, Received 1, Lock 2. A change to the order of
    // RankItemState would show the wrong page.
    label.GetController("status").SetIndex(int(rank.State));
    label.Get("loader_level").SetIcon(R7RankTools::RankPicture("rank_title_", row));
    label.Get("cup_num").SetTitle(std::to_string(row.UpRank));
    label.Get("text_level").SetTitle(Text(row.NameKey));
    OnClick(label.Get("n18"), &R7RankPresenter::OnRankItemClickNew, row.ID);

    const std::vector<RewardShow> rewards = RewardTools::CommonItemDict2RewardShowList(rank.Rewards);
    // The slot advances only for a filled cell. With one reward, item1 shows it and item2 is
    // hidden, which also clears what a reused label showed before.
    for (size_t slot = 0; const char* name : {"item1", "item2"}) {
        auto& cell = label.Get<UiComponent>(name);
        cell.SetVisible(slot < rewards.size());
        if (!cell.IsVisible()) continue;
        // A copy, so the mask for a claimed reward is set for this cell only.
        RewardShow reward = rewards[slot++];
        reward.ShowMask = rank.State == RankItemState::Received;
        RewardTools::SetRewardLabel(cell, reward, true);
        cell.SetTouchable(rank.State != RankItemState::Normal);   // the card below claims the reward
    }
    SetProgress(label, rank);
}

// The route fills from the bottom. The boat is at the end of the filled part.
void R7RankView::SetProgress(UiComponent& label, const RankItem& rank) {
    const UiObject& track = label.Get("progressbar_top");
    UiObject &fill = label.Get("progressbar_top1"), &boat = label.Get("img_boat");
    // At least 1, so a rank that ends where it begins doesn't divide by zero.
    const int span = std::max(rank.Config->UpRank - rank.PreCup, 1);
    // For a rank from 100 to 300 and 150 trophies the share is 50 / 200 = 0.25. On a track 400
    // high the fill is 0.25 * 400 + 2 = 102 high and starts 299 below the track's top. Its lower
    // end thus stays 1 below the track's end, whatever the height.
    const float share = std::clamp(float(_cupNum - rank.PreCup) / float(span), 0.f, 1.f);
    fill.SetVisible(_cupNum >= rank.PreCup);
    fill.SetHeight(std::max(share * track.Height() + 2, 5.f));
    fill.SetY(track.Y() + track.Height() + 1 - fill.Height());

    // Only the highest rank's label may show a boat that has left the road.
    const bool isBeyond = IsBeyondRoad() && rank.Config == _groups.front().front().Config;
    // The upper limit is excluded: at exactly 300 the boat leaves the rank 100 - 300 and appears
    // in 300 - 500, so two neighbours don't both show it.
    boat.SetVisible(isBeyond || (_cupNum >= rank.PreCup && _cupNum < rank.Config->UpRank));
    if (!boat.IsVisible()) return;
    // It covers neither the number ahead nor the one behind.
    const float highest = markerReach, lowest = label.Height() - boat.Height() - markerReach;
    // Beyond the road the position is negative, which puts the boat above the label in the space
    // that RoadMargin leaves. Otherwise the boat's middle follows the fill's upper end. The clamp
    // needs a label at least 52 higher than the boat, or its limits would cross.
    boat.SetY(isBeyond ? -boat.Height() - markerReach : std::clamp(fill.Y() - boat.Height() / 2, highest, lowest));
    boat.SetTitle(std::to_string(_cupNum));
    // Kept for SetData, which centres the road on it at the first opening.
    _boat = &boat;
}

// The first rank of the first group is the highest of all. Needs a filled _groups, which holds
// while a row is being built.
bool R7RankView::IsBeyondRoad() const { return _cupNum >= _groups.front().front().Config->UpRank; }

// Above the highest rank, where the boat of a player who has passed it needs its place.
float R7RankView::RoadMargin() const { return IsBeyondRoad() ? 260 : 100; }

void R7RankView::UpdatePreviewList(const PreviewInfo& info, UiComponent& item) {
    item.SetIcon(R7RankTools::RankPicture("rank_title_", *info.Config));
    item.SetTitle(Text(info.Config->NameKey));
    List& list = item.Get<List>("list");
    // A reused row still holds the cells of its previous rank, so they are returned first.
    list.ReturnAll();
    for (const RewardShow& reward : RewardTools::CommonItemDict2RewardShowList(info.Rewards)) {
        UiComponent& cell = list.TakeItem();
        cell.SetIcon(reward.Icon);
        cell.SetTitle("x" + std::to_string(reward.Number));
        cell.GetController("quality").SetIndex(reward.Quality);
    }
}

void R7RankView::ScrollToCentre(const UiObject& part) {
    List& road = Road();
    // Takes the part's middle through root coordinates into those of the list and moves the scroll
    // position by its distance from the list's middle. At 900 in a list 1000 high, a position of
    // 2000 becomes 2400.
    const float y = road.FromRoot(part.ToRoot({0, part.Height() / 2})).y;
    road.Scroll()->SetY(road.Scroll()->Y() + y - road.Height() / 2);
}

// Shows the fixed season bar when the one in the list has been scrolled out at the bottom.
void R7RankView::OnRankListScroll() {
    // A scroll event can come while the list has fewer entries than _startIndex needs, and Entry
    // would throw then.
    UiComponent* bar = _startIndex < Road().Count() ? EntryBar() : nullptr;
    UiObject& fixed = Part("bar_com");
    // Compares the upper edges in root coordinates, where a greater y is further down. Without a
    // bar in the list the fixed one stays hidden too.
    fixed.SetVisible(bar && bar->ToRoot().y > fixed.ToRoot().y);
    if (bar) bar->SetVisible(!fixed.IsVisible());
}

}   // namespace game
