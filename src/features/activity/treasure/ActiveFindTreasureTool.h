#pragma once

#include "engine/core/collection/OrderedMap.h"
#include "framework/define/ItemsStruct.h"
#include "framework/define/SystemDefine.h"
#include "ui_common/rewards/DropBag.h"

#include <optional>
#include <vector>

namespace game {

struct ActiveTemplate02Cfg;
struct ActiveTemplate02_WaveRewardCfg;

// A cell of the treasure hunt.
struct Block {
    const ActiveTemplate02_WaveRewardCfg* Cfg = nullptr;
    int Row = 0;     // from 1
    int Index = 0;   // in its row, from 0
    int ObtainedTimes = 0;
    bool IsUp = false;   // the row's top prize; drawing it also grants the rest of the row
    int GameLoop = 0;    // the id of the grid's layout

    int RemainTimes() const;
    bool IsExhausted() const { return RemainTimes() < 1; }
};

// The cells by row number, in the order of the table: from the last row down to row 1.
using TreasureGrid = engine::OrderedMap<int, std::vector<Block>>;

enum class FindTreasureDrawNum { Once = 1, Ten = 10 };

// A draw whose prize has been granted, with the data that its animation needs.
struct TreasureDraw {
    RewardMap Rewards = {};
    int Loop = 0;   // loops completed before it
    int Row = 0, Index = 0;
    TreasureGrid GridAfter = {};
    std::optional<TreasureGrid> NextGrid = {};   // if it completed the loop
};

// The rules of the treasure hunt. The player draws cells from the lowest row that has any left. The top prize of the
// last row completes a loop, and completed loops earn stage rewards.
namespace ActiveFindTreasureTool {

// Returns null if no hunt is open or its round has no row.
const ActiveTemplate02Cfg* CurActiveTemplateCfg();

TreasureGrid InitTreasureData();   // of the present loop, with the saved counts
TreasureGrid& TreasureBlocks();    // the same, kept until the loop ends
void SetTreasureRewards();         // the next TreasureBlocks() builds it anew

int GetActiveRow(const TreasureGrid& grid);                   // 0 if nothing is left
int GetResumeBlockByRow(const TreasureGrid& grid, int row);   // cells that are not exhausted
float GetCurProgress(const TreasureGrid& grid);               // the share of exhausted cells

ItemsStruct GetPrice(const ActiveTemplate02Cfg& cfg, FindTreasureDrawNum times);

// Takes the price, makes all draws and grants their prizes at once, so that they are saved together. Returns no draws,
// and takes nothing, if the player can't pay or the tables leave nothing to draw.
std::vector<TreasureDraw> Draw(FindTreasureDrawNum times);

// A reward for completed loops: an entry of ActiveTemplate02Cfg::TotalReward.
struct Stage {
    int Loops = 0;
    int BagId = 0;
    bool IsSpecial = false;
    bool IsReached = false, IsClaimed = false;

    bool CanClaim() const { return IsReached && !IsClaimed; }
};
std::vector<Stage> GetStages(int completedLoops);
// The fill of the stages' bar, in stages.
float GetStageProgress(const std::vector<Stage>& stages, int completedLoops, const TreasureGrid& grid);
// Grants and shows the reward. Returns false if it is not due.
bool ClaimStage(int index);
void ReceiveProgressReward(int index);   // only records the claim

BtnState CheckActiveFindTreasureBtnState();

}   // namespace ActiveFindTreasureTool

}   // namespace game
