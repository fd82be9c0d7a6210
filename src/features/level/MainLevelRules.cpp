/*
 * Derives the level row, wave progress, box states and arrow dots from the saved level data and
 * the tables. Nothing is stored here, so callers must ask again after the save changes. Boxes are
 * numbered straight through all levels, which lets the arrow dots test whole ranges of them.
 */
#include "features/level/MainLevelRules.h"

#include "battle/core/XCommonTools.h"
#include "data/blocks/LevelData.h"
#include "data/save/LocalDataManager.h"
#include "framework/language/Text.h"
#include "framework/table/Rows.h"
#include "tables/MapTitleCfg.h"
#include "tables/XLevelCfg.h"
#include "ui_common/tools/CommonTools.h"

#include <algorithm>

namespace game::MainLevelRules {
namespace {

constexpr int longestRow = 5, boxesPerLevel = 3;

// Both ends are included. A range whose end lies before its start is empty and gives false, as 1
// to 0 does for the first page.
bool IsAnyUnopened(int firstBox, int lastBox) {
    for (int box = firstBox; box <= lastBox; ++box)
        if (!GetData<LevelData>().LevelBox->Has(box)) return true;
    return false;
}

TaskBoxState StateOf(int box, int level, int wavesNeeded) {
    const LevelData& data = GetData<LevelData>();
    if (data.LevelBox->Has(box)) return TaskBoxState::Opened;
    // Every box of a level below the current one is earned. In the current level the waves reached
    // decide, and later levels have none.
    const bool isEarned = level < data.CurrentLevel || (level == data.CurrentLevel && data.MaxLayer >= wavesNeeded);
    return isEarned ? TaskBoxState::Available : TaskBoxState::Deficiency;
}

}   // namespace

std::vector<MainLevelNode> GetLevelRow(const MapTitleCfg& chapter) {
    const CfgArray<int>& levels = chapter.leveltype;
    const int total = int(levels.size()), count = std::min(total, longestRow);
    const int ownChapter = CommonTools::GetCurChapter(), ownLevel = GetData<LevelData>().CurrentLevel;
    std::vector<MainLevelNode> row;
    if (count == 0) return row;
    // An earlier chapter is passed throughout; its first levels, five at most, come in descending
    // order.
    if (chapter.ID < ownChapter) {
        for (int i = count - 1; i >= 0; --i) row.push_back({levels[size_t(i)], EMainLevelState::Pass});
        return row;
    }

    // A level that isn't in the chapter is found at the end, and is then taken as the last index.
    const int own = std::min(int(std::ranges::find(levels, ownLevel) - levels.begin()), total - 1);
    const bool isOwn = chapter.ID == ownChapter;
    // The own level stands in the middle where possible. With 8 levels, index 4 gives a start of 2
    // and shows 2 to 6; index 7 gives 5, clamped to 3, and shows 3 to 7.
    const int start = isOwn ? std::clamp(own - (count - 1) / 2, 0, total - count) : 0;
    for (int i = start; i < start + count; ++i) {
        const int id = levels[size_t(i)];
        row.push_back({id, isOwn && id < ownLevel ? EMainLevelState::Pass : EMainLevelState::Normal});
    }
    // In the own chapter the last node is the boss only if the row reaches the chapter's end. It
    // replaces a Pass set above.
    if (!isOwn || start + count == total) row.back().State = EMainLevelState::Boss;
    return row;
}

WaveProgress GetLevelProgress(int level) {
    const LevelData& data = GetData<LevelData>();
    const auto waves = battle::XCommonTools::GetLevelWaves(level);
    const int total = waves ? int(waves->size()) : 0;
    return {level < data.CurrentLevel ? total : level == data.CurrentLevel ? data.MaxLayer.Get() : 0, total};
}

std::vector<MainLevelBoxStruct> GetBoxes(int level) {
    const auto& rewards = GetRow<XLevelCfg>(level).PassReward;
    std::vector<MainLevelBoxStruct> boxes;
    for (size_t i = 0; i < std::min<size_t>(boxesPerLevel, rewards.size()); ++i) {
        // Level 4 has the boxes 10 to 12. A reward entry holds the waves needed first and the drop
        // second.
        const int box = boxesPerLevel * (level - 1) + int(i) + 1, waves = rewards[i][0];
        boxes.push_back(
            {box, rewards[i][1], StateOf(box, level, waves), std::to_string(waves) + Text("Fight_Main_15")});
    }
    return boxes;
}

ArrowDots GetArrowDots(int pageIndex) {
    const int reached = GetData<LevelData>().CurrentChapterLevel;
    if (pageIndex >= reached) return {};
    // On page 2 with 6 reached, the left range is 1 to 6 and the right one 10 to 15. The page's
    // own boxes, 7 to 9, and those of the reached level are left out.
    return {IsAnyUnopened(1, boxesPerLevel * pageIndex),
            IsAnyUnopened(boxesPerLevel * (pageIndex + 1) + 1, boxesPerLevel * (reached - 1))};
}

}   // namespace game::MainLevelRules
