#pragma once

#include "framework/define/SystemDefine.h"

#include <string>
#include <vector>

namespace game {

struct MapTitleCfg;

enum class EMainLevelState { Normal, Pass, Boss };

struct MainLevelNode {
    int Id = 0;
    EMainLevelState State = EMainLevelState::Normal;

    bool operator==(const MainLevelNode&) const = default;
};

// One of the three reward boxes of a level. Level L has the boxes 3L - 2 to 3L.
struct MainLevelBoxStruct {
    int Id = 0;
    int DropId = 0;
    TaskBoxState State = TaskBoxState::Deficiency;
    std::string Title;
};

// How far the player has come in the main levels, for the level row and the boxes of the Battle tab. Main levels don't
// advance, so the tab keeps both hidden, and nothing in the game calls these yet.
namespace MainLevelRules {

// Up to five levels of a chapter. In the player's own chapter they surround his level.
std::vector<MainLevelNode> GetLevelRow(const MapTitleCfg& chapter);

struct WaveProgress {
    int Passed = 0, Total = 0;
};
WaveProgress GetLevelProgress(int level);

std::vector<MainLevelBoxStruct> GetBoxes(int level);

// Whether unopened boxes lie before and after the page of a level, counted from 0.
struct ArrowDots {
    bool Left = false, Right = false;
};
ArrowDots GetArrowDots(int pageIndex);

}   // namespace MainLevelRules

}   // namespace game
