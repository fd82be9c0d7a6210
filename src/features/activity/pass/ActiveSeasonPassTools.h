#pragma once

#include "engine/core/OrderedMap.h"
#include "features/activity/pass/SeasonPassLevel.h"
#include "framework/table/CfgArray.h"

#include <vector>

namespace game {

struct SeasonPassCfg;

enum class SeasonPassState { CanReceive = 1, Received, Lock };

// The rewards of one level on one track.
struct SeasonPassItem {
    CfgArray<CfgArray<int>> Reward = {};   // id and count
    int Lv = 0;
    SeasonPassLevel Grade = {};
    SeasonPassState State = SeasonPassState::Lock;
    bool IsFuncLock = false;   // the track is not bought
};

struct SeasonPassStruct {
    int Lv = 0;
    std::vector<SeasonPassItem> AllItem = {};   // by track
};

// The levels of the running festival pass, and what the player can take from them.
namespace ActiveSeasonPassTools {

using Levels = engine::OrderedMap<int, const SeasonPassCfg*>;
// Empty if no pass is open. Also if its round has no rows, which is logged once.
const Levels& GetCurSeasonCfgs();

std::vector<SeasonPassStruct> GetLevelStates();
std::vector<SeasonPassItem> GetCanReceive();

}   // namespace ActiveSeasonPassTools

}   // namespace game
