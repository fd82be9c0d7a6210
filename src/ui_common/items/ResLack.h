#pragma once

#include "engine/core/task/Task.h"
#include "ui_common/rewards/DropBag.h"

#include <functional>

namespace game::PopUpTools {

// Opens the window that shows what is missing and where to get it. Returns false if nothing is missing or the item has
// no source.
bool CheckResLackPop(int itemId, int needNum);

// Registers the jump to an item's source, by its number in ItemsCfg::Obtain. The text "lack_text_{0}" names it.
void RegisterSkipType(int type, std::function<engine::Task<>()> go);
engine::Task<> OnSkipType(int type);

// Nothing in the game calls these yet.
bool CheckResLackPop(const RewardMap& needDic);   // for the first item that lacks
bool IsResPopOpen();

}   // namespace game::PopUpTools
