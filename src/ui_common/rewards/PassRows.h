#pragma once

#include "engine/core/Callback.h"
#include "engine/core/collection/OrderedMap.h"
#include "framework/define/ItemsStruct.h"
#include "framework/table/CfgArray.h"

#include <vector>

namespace engine {
class ProgressBar;
class UiComponent;
}   // namespace engine

namespace game {

enum class SeasonPassState { CanReceive = 1, Received, Lock };

// The rewards of one level on one track.
struct SeasonPassItem {
    int Lv = 0, Track = 0;   // track 0 is the free one
    std::vector<ItemsStruct> Reward = {};
    bool IsFuncLock = false;   // the track has not been bought
    bool IsReached = false, IsTaken = false;

    SeasonPassState State() const;
    bool CanReceive() const { return State() == SeasonPassState::CanReceive; }
};

struct SeasonPassStruct {
    int Lv = 0;
    std::vector<SeasonPassItem> AllItem = {};   // by track
};

// What the season pass, the festival pass and the funds have in common: a list of levels along a line, each with
// rewards on a free track and on some that are sold.
namespace PassRows {

using Levels = std::vector<SeasonPassStruct>;   // in ascending order

std::vector<ItemsStruct> RewardsOf(CfgArray<CfgArray<int>> idsAndCounts);
// `claims` is the saved list of tracks that were taken, by level.
bool IsTaken(const engine::OrderedMap<int, std::vector<int>>& claims, int level, int track);

// The index of the first level with something to take, or else of the last one that is reached, or else 0.
int GetFocusIndex(const Levels& levels, int curLv);

// Fills a row's "text_level", "line_bar", controller "state" and, if it has one, "line_cur". Each row covers
// `levelsPerRow` levels of the line, half of them before its own. With a `firstLead` of 1, the first row's line begins
// a whole row before its level, and so shows the progress towards it from the start.
void FillLevel(engine::UiComponent& row, const Levels& levels, int index, int curLv, float firstLead = 0.5f,
               int levelsPerRow = 1);
// Fills a row's lists "list_0", "list_1" and so on, whose items are PassCells.
void FillTracks(engine::UiComponent& row, const SeasonPassStruct& level,
                const engine::Callback<void(const SeasonPassItem& item, int rewardId)>& onTap);
void FillCell(engine::UiComponent& cell, const SeasonPassItem& item, const ItemsStruct& reward);   // a PassCell

// The bar has the parts "text_lv" and "text_value".
void FillExp(engine::ProgressBar& bar, int curLv, int curExp, int needExp);

}   // namespace PassRows

}   // namespace game
