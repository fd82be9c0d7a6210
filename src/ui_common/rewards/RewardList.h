#pragma once

#include "ui_common/rewards/DropBag.h"
#include "ui_common/rewards/RewardShow.h"

#include <vector>

namespace engine {
class List;
}

namespace game {
struct RankBoxCfg;
}

// Fills a list whose items are reward cells, replacing what it showed. A tap on a cell shows the reward's details.
namespace game::RewardList {

void Fill(engine::List& list, const std::vector<RewardShow>& rewards, bool clickPop = true);   // false: no details
void Fill(engine::List& list, const RewardMap& rewards);
void FillFromBag(engine::List& list, int bagId);   // with one roll, which is not granted

// These items are not reward cells: each shows a quality of heroes, and how many of them the chest has chips for.
void FillFromChest(engine::List& list, const RankBoxCfg& chest);

}   // namespace game::RewardList
