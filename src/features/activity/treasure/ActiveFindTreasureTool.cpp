/*
 * Builds the grids of the treasure hunt from the wave and prize tables, draws weighted cells from
 * them and grants the prizes. The present grid is cached, and each draw changes it in place while
 * writing the same counts to the save, from which InitTreasureData restores them. Draw first
 * checks that the grids can be completed, then takes the price, and only then lets RandomTreasure
 * make the draws one by one. When a loop ends, the cached grid is dropped and the next one is
 * built.
 */
#include "features/activity/treasure/ActiveFindTreasureTool.h"

#include "data/analytics/Analytics.h"
#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "data/blocks/ActiveFindTreasureData.h"
#include "data/items/SimDataManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "features/activity/OperationActivityManager.h"
#include "features/shop/offers/OfferTools.h"
#include "framework/table/Rows.h"
#include "tables/ActiveTemplate02Cfg.h"
#include "tables/ActiveTemplate02_WaveCfg.h"
#include "tables/ActiveTemplate02_WaveRewardCfg.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/RandomChoice.h"

#include <algorithm>

namespace game {

// The count is kept from going below 0 if the save holds more than the table allows: a limit of 3
// with 5 obtained gives 0, not -2.
int Block::RemainTimes() const { return std::max(0, Cfg->LimitNum - ObtainedTimes); }

namespace ActiveFindTreasureTool {

using engine::Log;
using engine::LogLevel;
namespace Reason = TAEvents::NewResChangeReason;

namespace {

constexpr EActivityType activityType = EActivityType::ActiveFindTreasure;

// An unset optional means that the grid must be built on its next use.
engine::PerRun<std::optional<TreasureGrid>> treasureRewards;

ActiveFindTreasureData& Data() { return GetData<ActiveFindTreasureData>(); }
OperationActivityManager& Activities() { return OperationActivityManager::Ins(); }

std::vector<Block> BuildRow(const ActiveTemplate02_WaveCfg& wave) {
    std::vector<Block> row;
    for (const ActiveTemplate02_WaveRewardCfg& prize : AllRows<ActiveTemplate02_WaveRewardCfg>())
        if (prize.WaveGroupID == wave.WaveGroupID)
            row.push_back({.Cfg = &prize, .Row = wave.WaveID, .Index = int(row.size()), .GameLoop = wave.GameLoopID});
    // The prize with the lowest ID is the top prize, wherever it stands: with IDs 12, 10 and 11,
    // the cell at index 1 is marked. An empty row has no cell to mark.
    if (!row.empty()) std::ranges::min_element(row, {}, [](const Block& cell) { return cell.Cfg->ID; })->IsUp = true;
    return row;
}

// With nothing obtained yet. Returns an empty grid if a row number appears twice.
TreasureGrid BuildGrid(int loopId) {
    TreasureGrid grid;
    for (const ActiveTemplate02_WaveCfg& wave : AllRows<ActiveTemplate02_WaveCfg>())
        if (wave.GameLoopID == loopId && !grid.Add(wave.WaveID, BuildRow(wave))) return {};
    return grid;
}

// Whether every draw will find a cell until the last top prize completes the loop.
bool CanBeCompleted(const TreasureGrid& grid) {
    // Rows must be numbered from 1 without gaps: with rows 1, 2 and 4, the size is 3 and the
    // search for row 3 fails.
    const int lastRow = int(grid.size());
    for (int number = 1; number <= lastRow; ++number) {
        const std::vector<Block>* row = grid.Find(number);
        if (!row || row->empty()) return false;
        const Block& top = *std::ranges::find_if(*row, &Block::IsUp);
        // A top prize without weight could never be picked. In the last row it must also have some
        // left, since only drawing it ends the loop; in a lower row, using up the other cells is
        // enough to move on.
        if (top.Cfg->Probability < 1 || (number == lastRow && top.IsExhausted())) return false;
    }
    return lastRow > 0;
}

// Ten draws may go on into later loops, so their grids must be valid as well.
bool HasCellsToDraw(const ActiveTemplate02Cfg& cfg) {
    // The present grid is tested with its saved counts, the layouts as if nothing were obtained.
    return CanBeCompleted(TreasureBlocks()) &&
           std::ranges::all_of(cfg.GameLoopID, [](int loopId) { return CanBeCompleted(BuildGrid(loopId)); });
}

Block& Pick(std::vector<Block>& row) {
    // In row 1, the player's second draw ever always wins the top prize.
    const auto top = std::ranges::find_if(row, &Block::IsUp);
    // TotalTimes is the total from before the present call of Draw, which raises it only after its
    // last draw.
    if (top->Row == 1 && Data().TotalTimes.Get() == 1 && !top->IsExhausted()) return *top;
    std::vector<Block*> cells;
    std::vector<int> weights;
    // The random index refers to the cells that are left, not to the row: if cell 1 of four is
    // exhausted, index 1 means cell 2. Pointers are kept so that the caller changes the cell in
    // the grid itself.
    for (Block& cell : row) {
        if (cell.IsExhausted()) continue;
        cells.push_back(&cell);
        weights.push_back(cell.Cfg->Probability);
    }
    return *cells[size_t(CommonTools::WeightRandom(weights))];
}

RewardMap GetReward(std::vector<Block>& row, Block& drawn) {
    RewardMap prizes;
    // The cached grid and the save must change together, or a rebuilt grid would differ from the
    // one in use.
    const auto obtain = [&prizes](Block& cell, int times) {
        if (times < 1) return;
        AddIntDic(prizes, cell.Cfg->ItemsID, times * cell.Cfg->ItemsNum);
        cell.ObtainedTimes += times;
        Data().UpdateBlockReward(cell.Cfg->ID, times);
    };
    // The top prize grants all that is left in the row: a cell with 2 times left and 5 items each
    // time adds 10.
    if (drawn.IsUp)
        for (Block& cell : row) obtain(cell, cell.RemainTimes());
    else
        obtain(drawn, 1);
    RewardTools::CalRandomItems(prizes);
    RewardTools::ReceiveCommonItemDict(prizes, Reason::FindTreasureReceive);
    return prizes;
}

TreasureDraw RandomTreasure() {
    TreasureGrid& grid = TreasureBlocks();
    // The check in Draw must have passed, because without an active row this would be row 0, which
    // no grid has.
    TreasureDraw draw{.Loop = Data().GameLoop.Get(), .Row = GetActiveRow(grid)};
    std::vector<Block>& row = grid[draw.Row];
    Block& cell = Pick(row);
    draw.Index = cell.Index;
    Log(LogLevel::Log, "宝藏抽奖 轮次:", draw.Loop, " ID:", cell.Cfg->ID, " 层:", draw.Row, " 位置:", cell.Index + 1,
        " 剩余可选格子数量次数:", GetResumeBlockByRow(grid, draw.Row));
    draw.Rewards = GetReward(row, cell);
    // The copy must be taken after the prize is counted and before the cached grid can be dropped
    // below.
    draw.GridAfter = grid;
    if (cell.IsUp && draw.Row == int(grid.size())) {
        // The loop number goes up first, because it selects the layout of the new grid. After the
        // reset, grid, row and cell refer to destroyed objects and must not be used.
        Data().GameLoopAdd();
        SetTreasureRewards();
        draw.NextGrid = TreasureBlocks();
    }
    return draw;
}

bool Consume(const ItemsStruct& price) {
    // A price of 0 is a free draw and skips the spending altogether.
    if (price.Num == 0 || SimDataManager::Ins().TrySpend(price.Id, price.Num, Reason::FindTreasureConsume)) return true;
    SimTools::ShowStringTipHud("Tips_item_error_1");
    return false;
}

// Needs at least one draw. Positions and loops are sent counting from 1, and a ten-draw that runs
// on into other rows or loops is reported under the loop and row where it began.
void TrackDraws(FindTreasureDrawNum times, const std::vector<TreasureDraw>& draws) {
    TAParams::ActiveTemplate02_draw event;
    event.draw_type = times == FindTreasureDrawNum::Once ? 1 : 2;
    event.draw_total = Data().TotalTimes.Get();
    for (const TreasureDraw& draw : draws) event.draw_result.push_back(draw.Index + 1);
    event.draw_loop = draws.front().Loop + 1;
    event.dragon_wave = draws.front().Row;
    Analytics::Track(TAEvents::ActiveTemplate02_draw, event);
}

}   // namespace

const ActiveTemplate02Cfg* CurActiveTemplateCfg() {
    if (!Activities().IsActivityOpen(activityType)) return nullptr;
    return FindRow<ActiveTemplate02Cfg>(Activities().GetActivityInfo(activityType).RoundID);
}

TreasureGrid InitTreasureData() {
    const ActiveTemplate02Cfg* cfg = CurActiveTemplateCfg();
    // An empty list must stop here, as size() - 1 would wrap round below. With layouts {5, 6, 7},
    // loop 1 uses 6 and loop 9 uses 7.
    if (!cfg || cfg->GameLoopID.empty()) return {};
    // Further loops use the last layout again.
    TreasureGrid grid = BuildGrid(cfg->GameLoopID[std::min(size_t(Data().GameLoop.Get()), cfg->GameLoopID.size() - 1)]);
    // Counts are saved by the prize's ID, so they don't depend on where the cell stands.
    for (auto& [number, row] : grid)
        for (Block& cell : row) cell.ObtainedTimes = Data().BlockReward->Get(cell.Cfg->ID);
    return grid;
}

// The reference holds only until SetTreasureRewards(), so a grid that is needed for longer must be
// copied.
TreasureGrid& TreasureBlocks() {
    if (!*treasureRewards) *treasureRewards = InitTreasureData();
    return **treasureRewards;
}

void SetTreasureRewards() { treasureRewards->reset(); }

// Counts up from 1 instead of following the grid's order, which starts at the last row.
int GetActiveRow(const TreasureGrid& grid) {
    for (int row = 1; row <= int(grid.size()); ++row)
        if (GetResumeBlockByRow(grid, row) > 0) return row;
    return 0;
}

int GetResumeBlockByRow(const TreasureGrid& grid, int row) {
    const std::vector<Block>* cells = grid.Find(row);
    return cells ? int(std::ranges::count(*cells, false, &Block::IsExhausted)) : 0;
}

// Cells are counted, not times: with 2 of 6 cells exhausted it is a third, however often the
// others were drawn. An empty grid gives 0 instead of a division by zero.
float GetCurProgress(const TreasureGrid& grid) {
    int all = 0, left = 0;
    for (const auto& [number, row] : grid) {
        all += int(row.size());
        left += GetResumeBlockByRow(grid, number);
    }
    return all == 0 ? 0 : float(all - left) / float(all);
}

ItemsStruct GetPrice(const ActiveTemplate02Cfg& cfg, FindTreasureDrawNum times) {
    // The price of ten draws is an entry of its own, not ten times the first.
    const CfgArray<int>& price = cfg.Consume[times == FindTreasureDrawNum::Ten ? 1 : 0];
    return {.Id = price[0], .Num = price[1]};
}

std::vector<TreasureDraw> Draw(FindTreasureDrawNum times) {
    const ActiveTemplate02Cfg* cfg = CurActiveTemplateCfg();
    if (!cfg) return {};
    if (!HasCellsToDraw(*cfg)) {
        Log(LogLevel::Error, "the treasure hunt ", cfg->ID, " has a grid that can't be completed");
        return {};
    }
    if (!Consume(GetPrice(*cfg, times))) return {};
    std::vector<TreasureDraw> draws;
    for (int i = 0; i < int(times); ++i) draws.push_back(RandomTreasure());
    // Raised before TrackDraws, so that the reported total includes these draws.
    Data().TotalTimes = Data().TotalTimes.Get() + int(times);
    TrackDraws(times, draws);
    Activities().RefreshReddotWithType(activityType);
    return draws;
}

std::vector<Stage> GetStages(int completedLoops) {
    const ActiveTemplate02Cfg* cfg = CurActiveTemplateCfg();
    if (!cfg) return {};
    std::vector<Stage> stages;
    // An entry is {loops, bag} with an optional third value: {3, 201, 1} is a special stage,
    // reached from 3 loops on. Claims are saved by the entry's position, so moving entries in the
    // table would move the claims to other stages.
    for (const CfgArray<int>& entry : cfg->TotalReward)
        stages.push_back({.Loops = entry[0],
                          .BagId = entry[1],
                          .IsSpecial = entry.size() > 2 && entry[2] == 1,
                          .IsReached = completedLoops >= entry[0],
                          .IsClaimed = std::ranges::count(Data().ProgressReward.Get(), int(stages.size())) > 0});
    return stages;
}

// Needs the stages in rising order of loops. With stages at 2 and 5 loops, 3 loops completed and
// half a grid done, one stage is reached and the result is 1 + (1 + 0.5) / 3 = 1.5. When all are
// reached there is no next stage to measure against, so the result is their number.
float GetStageProgress(const std::vector<Stage>& stages, int completedLoops, const TreasureGrid& grid) {
    const auto reached = size_t(std::ranges::count_if(stages, &Stage::IsReached));
    if (reached == stages.size()) return float(reached);
    const int from = reached == 0 ? 0 : stages[reached - 1].Loops;
    const int span = std::max(1, stages[reached].Loops - from);
    return float(reached) + (float(completedLoops - from) + GetCurProgress(grid)) / float(span);
}

bool ClaimStage(int index) {
    const int loops = Data().GameLoop.Get();
    const std::vector<Stage> stages = GetStages(loops);
    if (index < 0 || index >= int(stages.size()) || !stages[size_t(index)].CanClaim()) return false;
    const Stage& stage = stages[size_t(index)];
    // The claim is recorded before the grant, so that whatever the grant sets off already finds
    // the stage claimed.
    ReceiveProgressReward(index);
    OfferTools::GrantBag(stage.BagId, Reason::FindTreasureStateReceive);
    Analytics::Track(TAEvents::ActiveTemplate02_total_draw, TAParams::ActiveTemplate02_total_draw{loops, stage.Loops});
    return true;
}

void ReceiveProgressReward(int index) { Data().ProgressReward.Edit().push_back(index); }

BtnState CheckActiveFindTreasureBtnState() {
    return Activities().IsActivityOpen(activityType) ? BtnState::HideRedPoint : BtnState::Lock;
}

}   // namespace ActiveFindTreasureTool

}   // namespace game
