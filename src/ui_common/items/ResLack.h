#pragma once

#include "engine/core/Task.h"
#include "ui_common/rewards/DropBag.h"

#include <functional>

namespace game::PopUpTools {

// Opens the window that tells what is lacking and where to get it. False: nothing lacks, or there is no way to get it.
bool CheckResLackPop(int itemId, int needNum);
bool CheckResLackPop(const RewardMap& needDic);   // for the first item that lacks
bool IsResPopOpen();

// Where an item can be got: the numbers of ItemsCfg::Obtain. The feature that gives it registers how to go there, and
// the text "lack_text_{0}" names it.
void RegisterSkipType(int type, std::function<engine::Task<>()> go);
engine::Task<> OnSkipType(int type);

}   // namespace game::PopUpTools
