/*
 * Keeps the Battle tab in step with the player's trophies, the season clock and the chapters
 * reached. Opening fills the chapter list and the rank panel, then subscribes to the trophy count,
 * so each later change runs through SetRank again. The presenter remembers the rank shown last to
 * notice a promotion, while the view keeps the chapter data that its list callback reads whenever
 * a page is drawn. The level row forms a loop of its own: a click on a node rebuilds the row and
 * the progress below it.
 */
#include "features/level/MainLevelWindow.h"

#include "data/analytics/TAEvents.h"
#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/control/Graph.h"
#include "engine/ui/control/ProgressBar.h"
#include "features/ladder/LadderHooks.h"
#include "features/ladder/R7RankWindow.h"
#include "features/ladder/SearchOpponentWindow.h"
#include "framework/log/Debugger.h"
#include "framework/ui/WindowKit.h"
#include "tables/ArenaRankCfg.h"
#include "tables/MapTitleCfg.h"
#include "tables/XLevelCfg.h"
#include "tables/XMonsterCfg.h"
#include "ui_common/city/CombatTab.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/hero/HeroLabel.h"
#include "ui_common/rewards/BoxPreview.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/SimTools.h"
#include "ui_common/tools/UiEffects.h"

#include <algorithm>

namespace game {

using engine::Graph;
using engine::List;
using engine::UiComponent;

namespace {

constexpr float bossScale = 100, upEffectScale = 200;

// Chapters without levels are dropped here, because BossOf needs at least one level to pick from.
// The pointers refer to the table's own rows.
std::vector<const MapTitleCfg*> ChaptersUpTo(int lastChapter) {
    std::vector<const MapTitleCfg*> chapters;
    for (const MapTitleCfg& chapter : AllRows<MapTitleCfg>())
        if (!chapter.leveltype.empty() && chapter.ID <= lastChapter) chapters.push_back(&chapter);
    return chapters;
}

const XMonsterCfg& BossOf(const MapTitleCfg& chapter, int levelIndex) {
    // The selected index may come from a longer chapter, so it is held within this one: index 6 in
    // a chapter of 5 levels gives the last, 4.
    const int level = chapter.leveltype[size_t(std::clamp(levelIndex, 0, int(chapter.leveltype.size()) - 1))];
    return GetRow<XMonsterCfg>(GetRow<XLevelCfg>(level).BossID[0]);
}

}   // namespace

void MainLevelPresenter::Open(std::optional<battle::CombatType>, std::optional<int> levelId,
                              std::optional<bool> isNewLevel) {
    // The tag bar may not be open, and then there is no tab to mark.
    if (auto* bar = ZaveDedi::UIMgr().GetWindow<MainTagPresenter>()) bar->BottomTagChange(EMainBtnTag::Combat, true);
    const int current = CommonTools::GetCurChapter();
    // An empty isNewLevel doesn't equal false, so the level's own chapter is shown only when the
    // caller says outright that the level wasn't new.
    const int shown = levelId && isNewLevel == false ? CommonTools::GetCurChapter(*levelId) : current;
    // One chapter more than the current one is listed, and it appears as a locked page.
    View().SetChpater(ChaptersUpTo(current + 1), current, shown);
    SetRank();
    // Subscribed after the first SetRank, so the landing transition plays for changes and not for
    // the opening itself. The registration is handed to _openLife, since the callback uses this
    // presenter and its view.
    _openLife.Keep(GetData<PlayerDB>().RegisterPropertyChangedCallback("CupNum", [this](PropertyChangedCallbackArgs&) {
        SetRank();
        View().Content()->GetTransition("cup_landed").Play();
    }));
}

void MainLevelPresenter::OnUpdate(float) {
    // The countdown is refreshed when the ticker fires, not on every frame.
    if (_second.Tick()) RefreshCountdown();
}

void MainLevelPresenter::SetRank() {
    const int cups = GetData<PlayerDB>().CupNum;
    const ArenaRankCfg* rank = RankTool::GetMainRank(cups);
    // The old rank is null on the very first call, so that one can't count as a promotion. Open
    // doesn't clear it, so a rank gained between two openings of the same presenter is still
    // noticed.
    const ArenaRankCfg* before = std::exchange(_curArenaRankCfg, rank);
    // Ranks are compared by ID, so a higher ID means a promotion. A drop in rank updates the panel
    // without the effect.
    if (before && before->ID < rank->ID) {
        // Leaving rank 1 counts even if the player skips rank 2 and lands on 3.
        if (before->ID == 1) LadderHooks::Ins().OnFirstRankUpgrade();
        View().ShowUpEffect();
    }
    const ArenaRankCfg* below = RankTool::CalLastRankLevel(cups);
    // The rank's band begins where the one below ends, or at 0 if there is none below.
    View().SetRank(*rank, cups, below ? below->UpRank : 0);
    RefreshCountdown();
    RefreshBoxRedShow();
}

void MainLevelPresenter::RefreshBoxRedShow() {
    View().Part("redPoint").SetVisible(LadderHooks::Ins().GetRankCabGetReward());
}

void MainLevelPresenter::OnChallengeClick() {
    ZaveDedi::UIMgr().ShowWindow<SearchOpponentPresenter>();
    CombatTab::Hide();
}

void MainLevelPresenter::OnRankClick() { ShowWindow<R7RankPresenter>(); }

void MainLevelPresenter::OnBoxClick(const MainLevelBoxStruct& box, const engine::UiObject& button) {
    LevelData& levels = GetData<LevelData>();
    // The box is a copy whose state may be out of date, so the saved record is asked as well. A
    // second click with the same copy then shows the contents and grants nothing.
    const bool isDue = box.State == TaskBoxState::Available && !levels.LevelBox->Has(box.Id);
    // Rolled once and used for both the grant and the popup, so the player sees exactly what was
    // received.
    const RewardMap rewards = DropBag::Of(box.DropId).Roll();
    if (!isDue)
        return RewardTools::ShowBoxReward(View().Part<UiComponent>("comp_box_reward"), rewards, box.State, button);
    RewardTools::ReceiveCommonItemDict(rewards, TAEvents::NewResChangeReason::MainBoxReceive);
    levels.UpdateLevelBox(box.Id);
    RewardPopPresenter::Show(rewards);
}

void MainLevelPresenter::RefreshCountdown() {
    const std::optional<int64_t> end = LadderHooks::Ins().JoinedSeasonEnd();
    // Without a joined season the remaining time is 0, which hides the countdown. An end that has
    // passed gives a negative number and hides it too.
    View().SetCountdown(end ? *end - CommonTools::GetUtcTimeStamp() : 0);
}

// Registers functions under the name "MainLevel", so that the guide can reach parts of this window
// by string. The strings are the contract: renaming a part or function here breaks whoever looks
// it up.
void MainLevelView::OfferToGuide() {
    struct Names {
        const char *Part, *Get, *Click;
    };
    for (const Names names : {Names{"btn_challenge", "GetGuideChallengeBtn", "OnGuideChallengeBtnClick"},
                              Names{"cup", "GetCupObj", "OnCupClick"}}) {
        CommonTools::AddClassFunc("MainLevel", names.Get,
                                  [names](BaseView& view, const engine::Args&) { return &view.Part(names.Part); });
        // The click is fired on the part itself, so it takes the same path as a player's tap. The
        // names are captured by value because the loop variable is gone when the function runs.
        CommonTools::AddClassFunc("MainLevel", names.Click, [names](BaseView& view, const engine::Args&) {
            view.Part(names.Part).FireClick();
            return engine::Value();
        });
    }
    CommonTools::AddClassFunc("MainLevel", "GetObjectWithName", [](BaseView& view, const engine::Args& args) {
        // A missing or unfit argument becomes an empty name instead of an error.
        return view.Content()->Child(engine::Arg<std::string>(args, 0).value_or(""));
    });
}

void MainLevelView::OnCreated() {
    OnClick("btn_challenge", &MainLevelPresenter::OnChallengeClick);
    for (const char* part : {"rank_back", "cup"}) OnClick(part, &MainLevelPresenter::OnRankClick);
    List& chapters = Part<List>("com/list_chapter");
    chapters.SetRow(
        [this](int index, engine::UiObject& item) { RenderChpaterItem(index, static_cast<UiComponent&>(item)); });
    OnClick("btn_left", [this, &chapters] { chapters.SetPage(_curChapter - 2, true); });
    OnClick("btn_right", [this, &chapters] { chapters.SetPage(_curChapter, true); });

    Graph& effect = Part<Graph>("effect_up");
    // The effect is built once and stays hidden until ShowUpEffect needs it.
    effect.SetVisible(false);
    CommonTools::CreatEffect(effect, CommonTools::EffectPath("Combat/Trophy_Up"),
                             engine::Vector3{1, 1, 1} * upEffectScale);
}

void MainLevelView::OnUpdate(float) { RewardTools::HideBoxRewardOnTouch(Part("comp_box_reward")); }

// Hidden again on closing, or a reopened window would still have the effect switched on.
void MainLevelView::OnClosed() { Part("effect_up").SetVisible(false); }

void MainLevelView::SetChpater(std::vector<const MapTitleCfg*> chapters, int curChapter, int shownChapter) {
    // The data and the current chapter must be set before the list gets its count, because drawing
    // a page reads both.
    _cptData = std::move(chapters);
    _curChapter = curChapter;
    List& list = Part<List>("com/list_chapter");
    list.SetCount(int(_cptData.size()));
    // Chapter n is on page n - 1. This holds as long as the listed chapters are numbered from 1
    // without gaps.
    list.SetPage(shownChapter - 1);
    const MapTitleCfg& current = GetRow<MapTitleCfg>(curChapter);
    Part("com/title").SetTitle(std::to_string(current.ID) + "." + Text(current.Title));
    for (const char* arrow : {"btn_left", "btn_right"}) Part(arrow).SetVisible(_cptData.size() > 1);
}

// Beyond the last rank's bound the band is empty, and the bar is full.
void MainLevelView::SetRank(const ArenaRankCfg& rank, int cups, int bandStart) {
    // The bar measures progress within the band, but its title shows totals. With a start of 100,
    // a bound of 300 and 150 cups, it stands at 50 of 200 and reads "150/300".
    const int band = rank.UpRank - bandStart;
    auto& bar = Part<engine::ProgressBar>("rank_pb");
    bar.SetMax(band > 0 ? band : 1);
    bar.SetValue(band > 0 ? cups - bandStart : 1);
    bar.SetTitle(band > 0 ? engine::Format("{0}/{1}", cups, rank.UpRank) : std::to_string(cups));
    Part("rank_level").SetTitle(Text(rank.NameKey));
    Part("cup").SetIcon(PathDF::Common + engine::Format("Rank_{0}_{1}", rank.Rank[0], rank.Rank[1]));
}

void MainLevelView::SetCountdown(int64_t seconds) {
    // The comparison serves as the controller's page: 1 while time is left, otherwise 0.
    Content()->GetController("season_countdown").SetIndex(seconds > 0);
    if (seconds > 0) Part("text_time").SetTitle(CommonTools::GetRemainFormatTime(seconds));
}

// Showing the effect again restarts it.
void MainLevelView::ShowUpEffect() {
    Part("effect_up").SetVisible(false);
    Part("effect_up").SetVisible(true);
    Content()->GetTransition("rank_up").Play();
}

void MainLevelView::RefreshLevel(const std::vector<MainLevelNode>& levels, int highLightIndex) {
    constexpr float nodeDistance = 150;
    List& list = Part<List>("com/group_level/list_level");
    // The items of the previous row go back first, or the new nodes would be added to the old
    // ones.
    list.ReturnAll();
    // The line spans the gaps between nodes, so 5 levels give 4 times 150, or 600. The lower limit
    // of 1 keeps the unsigned subtraction from wrapping when the row is empty.
    Part("com/group_level/n14").SetWidth(float(std::max<size_t>(levels.size(), 1) - 1) * nodeDistance);
    for (int index = 0; const MainLevelNode& level : levels) {
        UiComponent& item = list.TakeItem();
        item.GetController("state").SetIndex(int(level.State));
        item.GetController("highLight").SetIndex(index == highLightIndex);
        item.SetTitle(std::to_string(index + 1));
        // The click rebuilds the row, this item and its handler included. It therefore passes on a
        // fresh copy of the levels and not a reference to the one held by the running handler.
        // Levels beyond the player's current one don't react.
        OnClick(item, [this, levels, index, id = level.Id] {
            if (id <= GetData<LevelData>().CurrentLevel) RefreshLevel(std::vector(levels), index);
        });
        ++index;
    }
    SelectedLvChanged(highLightIndex);
    Part("com/group_level").SetVisible(true);
}

void MainLevelView::UpdateSwitchBtn(int pageIndex) {
    const MainLevelRules::ArrowDots dots = MainLevelRules::GetArrowDots(pageIndex);
    Part("btn_left/reddot").SetVisible(dots.Left);
    Part("btn_right/reddot").SetVisible(dots.Right);
}

void MainLevelView::RenderChpaterItem(int index, UiComponent& item) {
    if (index >= int(_cptData.size())) return;
    const MapTitleCfg& chapter = *_cptData[size_t(index)];
    const XMonsterCfg& boss = BossOf(chapter, _curSelectedLvIndex);
    // The index counts from 0 and the chapter from 1, so with chapter 3 current the pages 0 to 2
    // are open and page 3 is locked. A locked page shows the boss as a grey picture, an open one
    // as a model.
    const bool isLocked = index >= _curChapter;
    engine::UiObject &map = item.Get("loader_map"), &head = item.Get("loader_boss");
    map.SetIcon(PathDF::XCommon + chapter.Picture);
    map.SetGreyed(isLocked);
    head.SetIcon(PathDF::XCommon + boss.HeadIcon);
    head.SetGreyed(isLocked);
    head.SetVisible(isLocked);
    item.Get("loader_lock").SetVisible(isLocked);
    Graph& model = item.Get<Graph>("graph_boss");
    model.SetVisible(!isLocked);
    // The table's scale is relative: 1.5 makes the model 150.
    if (!isLocked)
        HeroTool::ShowModel(model, std::string("Monsters/").append(boss.MonsterModel), bossScale * boss.Scale);
}

void MainLevelView::SelectedLvChanged(int index) {
    // Stored before the checks below, so it may exceed the chapter's levels; BossOf clamps it when
    // a page is drawn.
    _curSelectedLvIndex = index;
    const auto* chapter = FindRow<MapTitleCfg>(_curChapter);
    if (!chapter) return Debugger::LogError(LogKey::LE, "关卡配置读取有误 : cpt ", _curChapter);
    if (index >= int(chapter->leveltype.size()))
        return Debugger::LogError(LogKey::LE, "iconIndex:", index, " cpt:", _curChapter);

    // A negative index, meaning no highlighted node, shows the progress of the first level.
    const auto [passed, total] = MainLevelRules::GetLevelProgress(chapter->leveltype[size_t(std::max(index, 0))]);
    auto& bar = Part<engine::ProgressBar>("com/group_level/bar_level");
    // Whole percent, rounded down: 3 of 8 waves give 37. A level without waves stays at 0 and
    // avoids a division by zero.
    bar.SetValue(total > 0 ? 100 * passed / total : 0);
    bar.Get("text").SetTitle(engine::Format("{0}/{1}", passed, total));
    Part("com/group_level/text_record").SetTitle(Text("Fight_Main_14") + std::to_string(passed));
}

}   // namespace game
