/*
 * Shows the treasure hunt and plays back draws that the rules have already made and granted. A
 * start button calls Tool::Draw, and the task ShowDraws then animates each result and moves the
 * shown state on by one draw. That state, _curLoop and the grids in _allRoundData, lags behind the
 * save while the task runs, so the window must be refreshed from it and not from the Tool's
 * present grid. The view works on its own copy, which SetRoundData replaces.
 */
#include "features/activity/treasure/ActiveFindTreasureWindow.h"

#include "data/blocks/ActiveFindTreasureData.h"
#include "data/items/SimDataManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Device.h"
#include "engine/core/task/Wait.h"
#include "engine/math/Random.h"
#include "engine/ui/control/Graph.h"
#include "features/activity/ActivityHubWindows.h"
#include "features/activity/ActivityParts.h"
#include "features/activity/OperationActivityManager.h"
#include "framework/define/GameConfig.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/event/EventConfig.h"
#include "framework/log/Debugger.h"
#include "framework/ui/WindowKit.h"
#include "tables/ActiveTemplate02_WaveRewardCfg.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/AssetPaths.h"
#include "ui_common/tools/CommonTools.h"
#include "ui_common/tools/UiEffects.h"

#include <algorithm>

namespace game {

using engine::UiComponent;
using enum FindTreasureDrawNum;
namespace Tool = ActiveFindTreasureTool;

namespace {

constexpr EActivityType activityType = EActivityType::ActiveFindTreasure;

constexpr double singleStepMs = 100, tenStepMs = 50, topPrizeMs = 400, stopMs = 600, skippedStopMs = 100;
constexpr float runningAlpha = 0.3f, stoppedAlpha = 0.5f;

// Works for a loop's page and for a row alike, as both hold a child named "list". The cast is
// unchecked, so the item must be a component.
engine::List& ListOf(engine::UiObject& item) { return static_cast<UiComponent&>(item).Get<engine::List>("list"); }

// Sets the list's number of items and fills them.
template <class Fill>
void FillList(engine::List& list, size_t count, Fill fill) {
    // The count is set only if it differs, but the items are filled either way, so a refresh
    // reuses the items that are there.
    if (list.Count() != int(count)) list.SetCount(int(count));
    for (size_t i = 0; i < count; ++i) fill(i, static_cast<UiComponent&>(*list.ItemAt(int(i))));
    list.Settle();
}

}   // namespace

void ActiveFindTreasurePresenter::OnOpened() {
    if (!Tool::CurActiveTemplateCfg()) return Close();
    _curLoop = GetData<ActiveFindTreasureData>().GameLoop.Get();
    // The map holds a copy of the grid, so later draws don't change what is shown until ShowDraws
    // puts their grids in.
    _allRoundData = {{_curLoop, Tool::TreasureBlocks()}};
    const ActivityInfo info = OperationActivityManager::Ins().GetActivityInfo(activityType);
    View().SetView(info.Title, info.Des);
    View().SetSkipBtn(IsSkip());
    RefreshRes();
    RefreshRoundReward();
    // The strip must have its stages, which RefreshRoundReward sets, before it can scroll to one.
    View().Stages().ScrollToNext();
    // A change of resources refreshes only the prices and the stock. The grids follow the
    // animation.
    _openLife.Keep(ZaveDedi::EventMgr().Add(EventConfig::OnResourceChange, [this] { RefreshRes(); }));
}

void ActiveFindTreasurePresenter::OnUpdate(float) {
    ActivityParts::ShowTimeLeft(*View().Content(), ActivityParts::SecondsLeft(activityType), true);
}

// The window may close before ShowDraws reaches its own SetDrawing(false), and the hub would then
// stay unclickable.
void ActiveFindTreasurePresenter::OnClosed() { SetDrawing(false); }

void ActiveFindTreasurePresenter::OnStartBtnClick(FindTreasureDrawNum times) {
    // Must come before Draw, which takes the price and grants the prizes at once.
    if (_isDrawing) return;
    std::vector<TreasureDraw> draws = Tool::Draw(times);
    if (!draws.empty()) Spawn(_openLife, ShowDraws(std::move(draws), times));
}

// The draws are taken by value, so that they live in the task across its waits.
engine::Task<> ActiveFindTreasurePresenter::ShowDraws(std::vector<TreasureDraw> draws, FindTreasureDrawNum times) {
    SetDrawing(true);
    RewardMap total;
    for (const TreasureDraw& draw : draws) {
        MergeIntDic(total, draw.Rewards);
        // The view must still hold the grid from before this draw, because StartAnim runs over the
        // cells that were left then. The new grid is therefore set only afterwards.
        co_await View().StartAnim(draw.Row, draw.Index, times);
        _allRoundData.Set(draw.Loop, draw.GridAfter);
        // A completed loop keeps its final grid, and the next one is added after it: when loop 2
        // ends, key 2 gets GridAfter and key 3 the new grid, which adds a page to the list.
        if (draw.NextGrid) _allRoundData.Set(++_curLoop, *draw.NextGrid);
        RefreshRoundReward();
        if (!draw.NextGrid) continue;
        // The frame lies over the old page and would stay in place while the page turns.
        View().HideSelectCom();
        // The next draw's cell is on the new page, so its position can be measured only once the
        // page has stopped.
        SoundManager::Ins().Play("TreasureCleared");
        while (View().IsTurningPage()) co_await engine::NextFrame();
    }
    // Input is released before the reward window opens. That window shows the sum of all draws in
    // one list.
    SetDrawing(false);
    ShowWindow<RewardPopPresenter>(RewardTools::CommonItemDict2RewardShowList(total));
}

void ActiveFindTreasurePresenter::SetDrawing(bool isDrawing) {
    _isDrawing = isDrawing;
    View().HideSelectCom();
    View().SetMask(isDrawing);
    if (auto* hub = GetWindow<ActiveTagPresenter>()) hub->SetClickable(!isDrawing);
}

void ActiveFindTreasurePresenter::OnStageRewardClick(int index, int rewardId) {
    // The claim is tried first. If the reward isn't due, the click shows what it contains.
    if (Tool::ClaimStage(index))
        RefreshRewardProgressView();
    else
        PopUpTools::ShowPopUp(rewardId, false);
}

bool ActiveFindTreasurePresenter::IsSkip() {
    // Any value but 1 plays the full animation.
    return engine::DevicePreferences().GetInt(PlayerPrefsDefine::SKIP_FINDTREASURE_ANIM) == 1;
}

void ActiveFindTreasurePresenter::OnSkipBtnClick() {
    engine::DevicePreferences().Set(PlayerPrefsDefine::SKIP_FINDTREASURE_ANIM, IsSkip() ? 0 : 1);
    View().SetSkipBtn(IsSkip());
}

void ActiveFindTreasurePresenter::RefreshRes() {
    // If the hunt has ended while the window is open, the last prices stay.
    if (const ActiveTemplate02Cfg* cfg = Tool::CurActiveTemplateCfg())
        View().SetPrices(Tool::GetPrice(*cfg, Once), Tool::GetPrice(*cfg, Ten));
}

void ActiveFindTreasurePresenter::RefreshRoundReward() {
    View().SetRoundData(_allRoundData);
    RefreshRewardProgressView();
}

void ActiveFindTreasurePresenter::RefreshRewardProgressView() {
    // The shown loop is used instead of the saved one, or the strip would reveal a completed loop
    // before its draw has been animated.
    const std::vector<Tool::Stage> stages = Tool::GetStages(_curLoop);
    std::vector<TreasureStageStrip::Entry> entries;
    for (const Tool::Stage& stage : stages) {
        const std::vector<RewardShow> rewards = RewardTools::GetRewardsByBagIDNew(stage.BagId);
        // The strip has room for one reward per stage. Any other number is logged and leaves the
        // strip as it was.
        if (rewards.size() != 1) return Debugger::LogError(LogKey::LC, "阶段奖励类型数量不为1");
        entries.push_back({stage, rewards.front()});
    }
    View().Stages().SetStageReward(std::move(entries),
                                   Tool::GetStageProgress(stages, _curLoop, _allRoundData[_curLoop]));
}

// The window is destroyed when it closes, because the next hunt uses another package.
void ActiveFindTreasureView::SetUIConfig() {
    SetConfig(ActivityParts::PackageOf(activityType, "ActiveFindTreasureWin"), UILayer::Active, CacheTime::Once);
}

void ActiveFindTreasureView::OnCreated() {
    ActivityParts::CloseBeforeShop(_resBar.emplace(Part<UiComponent>("ResBar")), Presenter());
    ActivityParts::ShowEffects(*Content(), PackageName());
    _stages.emplace(*Content(), PackageName(),
                    [this](int index, int rewardId) { Presenter().OnStageRewardClick(index, rewardId); });
    // The effect is created once. Highlight hides it, and StartAnim shows it for a top prize.
    CommonTools::CreatEffect(Part<engine::Graph>("com_select/effect"),
                             CommonTools::EffectPath("City/effect_pigzhuanpan"), {180, 180, 180});
    // The player can't turn the pages. SetRoundData keeps the last loop in view, and CellAt relies
    // on the last page.
    Part<engine::List>("list").Scroll()->SetTouchable(false);
    CloseOnClick("btn_return");
    OnClick("btn_rule", [] { ActivityParts::ShowRules(activityType); });
    OnClick("btn_skip", &ActiveFindTreasurePresenter::OnSkipBtnClick);
    OnClick("btn_start_1times", &ActiveFindTreasurePresenter::OnStartBtnClick, Once);
    OnClick("btn_start_10times", &ActiveFindTreasurePresenter::OnStartBtnClick, Ten);
}

// On a short screen the grid is scaled down to the room that is left.
void ActiveFindTreasureView::OnUpdate(float) {
    engine::UiObject& list = Part("list");
    // With 900 of room for a list 1200 high, the scale is 0.75. The limit of 1 keeps the grid from
    // growing on a tall screen.
    list.SetScale(std::min(1.f, Part("room").Height() / list.Height()));
}

void ActiveFindTreasureView::SetView(std::string_view titleKey, std::string_view desKey) {
    ActivityParts::SetTitleVar(*Content(), "text_title", titleKey);
    ActivityParts::SetTitleVar(*Content(), "text_des", desKey);
}

void ActiveFindTreasureView::SetPrices(const ItemsStruct& once, const ItemsStruct& ten) {
    SetPrice("btn_start_1times", once);
    SetPrice("btn_start_10times", ten);
    // The dot marks a free single draw.
    Part<UiComponent>("btn_start_1times").GetController("red_dot").SetIndex(once.Num == 0);

    // Shows how many the player has of the item that pays for a single draw. Gold and diamonds are
    // left out.
    engine::UiObject& stock = Part("btn_res");
    stock.SetVisible(once.Id != GameConfig::ItemId::Gold && once.Id != GameConfig::ItemId::Diamond);
    stock.SetIcon(RewardTools::GetRewardShowById(once.Id, 0).Icon);
    stock.SetTitle(CommonTools::FormatNum(SimDataManager::Ins().GetResItemNum(once.Id)));
    // The id is captured by value, because the click comes long after the price has gone out of
    // scope.
    OnClick(stock, [id = once.Id] { PopUpTools::ShowPopUp(id, false); });
}

// A price of 0 hides the icon and shows the text for a free draw instead of a number.
void ActiveFindTreasureView::SetPrice(std::string_view button, const ItemsStruct& price) {
    auto& part = Part<UiComponent>(button);
    part.Get("item_icon").SetIcon(RewardTools::GetRewardShowById(price.Id, 0).Icon);
    part.Get("item_icon").SetVisible(price.Num > 0);
    part.Get("text_num").SetTitle(price.Num > 0 ? std::to_string(price.Num) : Text("Common_Free"));
    part.GetController("short").SetIndex(!SimDataManager::Ins().CanAfford({price}));
}

void ActiveFindTreasureView::SetSkipBtn(bool isSkip) {
    Part<UiComponent>("btn_skip").GetController("state").SetIndex(isSkip);
}

void ActiveFindTreasureView::SetMask(bool isShown) { Part("mask").SetVisible(isShown); }

void ActiveFindTreasureView::HideSelectCom() { Part("com_select").SetVisible(false); }

void ActiveFindTreasureView::SetRoundData(engine::OrderedMap<int, TreasureGrid> roundData) {
    _roundData = std::move(roundData);
    auto& list = Part<engine::List>("list");
    FillList(list, _roundData.size(), [this](size_t index, UiComponent& item) { RefreshRoundList(int(index), item); });
    // The newest loop is the last page. With a single loop there is no page to turn, so the second
    // argument is false.
    list.ScrollTo(list.Count() - 1, list.Count() > 1, true);
}

bool ActiveFindTreasureView::IsTurningPage() const { return Part<engine::List>("list").Scroll()->IsMoving(); }

void ActiveFindTreasureView::RefreshRoundList(int index, UiComponent& item) {
    const int loop = _roundData.Keys()[size_t(index)];
    const TreasureGrid& grid = _roundData[loop];
    const std::vector<int> rows = grid.Keys();
    // A completed loop gives 0, which matches no row number, so none of its rows is shown as
    // active.
    const int activeRow = Tool::GetActiveRow(grid);
    item.Get("text_round").SetTitle(Text("Active_05_05", loop + 1));
    FillList(ListOf(item), rows.size(), [&](size_t place, UiComponent& wave) {
        // The grid starts at its last row, so the item at place 0 is the top of the pyramid.
        RefreshWaveList(*grid.Find(rows[place]), place == 0, rows[place] == activeRow, wave);
    });
}

void ActiveFindTreasureView::RefreshWaveList(const std::vector<Block>& cells, bool isHighest, bool isActive,
                                             UiComponent& item) {
    engine::List& list = ListOf(item);
    FillList(list, cells.size(), [&](size_t i, UiComponent& cell) { RefreshCell(cells[i], isHighest, cell); });
    item.GetController("active").SetIndex(isActive);

    // The rows form a pyramid: each is as wide as its cells.
    constexpr float overhang = 36;
    engine::UiObject& step = item.Get("step");
    // Four cells 100 wide give 400 + 2 * 36 = 472. In an item 720 wide, the step then starts at
    // (720 - 472) / 2 = 124.
    step.SetWidth(list.ItemSize().x * float(cells.size()) + 2 * overhang);
    step.SetX((item.Width() - step.Width()) / 2);
}

void ActiveFindTreasureView::RefreshCell(const Block& block, bool isHighest, UiComponent& cell) {
    constexpr int highestRowFrame = 6, firstCellFrame = 5, decorations = 3;
    const RewardShow prize = RewardTools::GetRewardShowById(block.Cfg->ItemsID, block.Cfg->ItemsNum);
    // The highest row comes first, so its first cell also gets frame 6. In the other rows the
    // first cell gets 5, and the rest use the prize's quality.
    const int frame = isHighest ? highestRowFrame : block.Index == 0 ? firstCellFrame : prize.Quality;
    cell.Get("bg").SetIcon(fmt::format("ui://{}/item_bg{}", PackageName(), frame));
    cell.Get("icon").SetIcon(prize.Icon);
    cell.Get("text_num").SetTitle(CommonTools::FormatNum(prize.Number));
    cell.Get("text_remain").SetTitle(fmt::format("{}[size=30]{}[/size]", Text("Common_Left"), block.RemainTimes()));
    cell.GetController("isSpecial").SetIndex(block.IsUp);
    cell.GetController("isMask").SetIndex(block.IsExhausted());
    OnClick(cell, [id = prize.Id] { PopUpTools::ShowPopUp(id, false); });

    engine::UiObject& decoration = cell.Get("decorate_loader");
    // An icon that is already set means an earlier fill chose the decoration. It is kept, or it
    // would change and jump with every draw.
    if (isHighest || !decoration.Icon().empty()) return;
    engine::Rng random;
    decoration.SetIcon(fmt::format("ui://{}/decorate_{}", PackageName(), random.Range(0, decorations)));
    decoration.SetX(random.Range(0.f, cell.Width() - decoration.Width()));
}

// Finds the cell on the last page. The row number must be turned into a place first: with rows 3,
// 2, 1 in the grid, row 1 is the item at place 2. The row must exist in the grid.
UiComponent& ActiveFindTreasureView::CellAt(int row, int index) {
    auto& loops = Part<engine::List>("list");
    const std::vector<int> rows = _roundData[_roundData.Keys().back()].Keys();
    const int place = int(std::ranges::find(rows, row) - rows.begin());
    engine::UiObject& wave = *ListOf(*loops.ItemAt(loops.Count() - 1)).ItemAt(place);
    return static_cast<UiComponent&>(*ListOf(wave).ItemAt(index));
}

void ActiveFindTreasureView::Highlight(UiComponent& cell, float alpha) {
    const engine::UiObject& bg = cell.Get("bg");
    // The frame isn't a child of the cell, so the cell's area is converted through the root into
    // the window's coordinates. This also accounts for the scale that OnUpdate gives the list.
    const engine::Rect area = Content()->AreaFromRoot(bg.AreaToRoot({0, 0, bg.Width(), bg.Height()}));
    auto& frame = Part<UiComponent>("com_select");
    frame.SetSize(area.W, area.H);
    frame.SetPosition(area.X, area.Y);
    frame.Get("light").SetAlpha(alpha);
    frame.Get("effect").SetVisible(false);
    frame.SetVisible(true);
}

engine::Task<> ActiveFindTreasureView::StartAnim(int row, int index, FindTreasureDrawNum times) {
    // A copy, because the task waits between its steps and must not depend on the view's data
    // staying in place.
    const std::vector<Block> cells = _roundData[_roundData.Keys().back()].Get(row);
    std::vector<int> path;
    // The light passes over the whole row once and then runs again up to the drawn cell, skipping
    // exhausted cells. With four cells, cell 1 exhausted and index 2 drawn, the path is 0, 2, 3,
    // 0, 2, which takes 500 ms for a single draw.
    for (const int last : {int(cells.size()) - 1, index})
        for (int i = 0; i <= last; ++i)
            if (!cells[size_t(i)].IsExhausted()) path.push_back(i);

    const bool isSkip = ActiveFindTreasurePresenter::IsSkip();
    // An empty path leaves only the stop at the drawn cell.
    if (isSkip) path = {};
    const double stepMs = times == Once ? singleStepMs : tenStepMs;
    for (const int step : path) {
        co_await engine::Delay(stepMs);
        Highlight(CellAt(row, step), runningAlpha);
        SoundManager::Ins().Play("TreasureTick");
    }

    const bool isTopPrize = cells[size_t(index)].IsUp;
    Highlight(CellAt(row, index), stoppedAlpha);
    CellAt(row, index).GetTransition("found").Play();
    SoundManager::Ins().Play(isTopPrize ? "TreasureTopPrize" : "TreasureFound");
    // Must follow Highlight, which hides the effect.
    Part("com_select/effect").SetVisible(isTopPrize);
    // A top prize adds its time to the stop: 400 + 600 = 1000 ms, or 400 + 100 = 500 ms when
    // skipped.
    const double pauseMs = (isTopPrize ? topPrizeMs : 0) + (isSkip ? skippedStopMs : stopMs);
    co_await engine::Delay(pauseMs);
}

}   // namespace game
