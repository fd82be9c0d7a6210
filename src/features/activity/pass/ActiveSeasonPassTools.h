#pragma once

#include "engine/core/collection/OrderedMap.h"
#include "framework/define/SystemDefine.h"
#include "ui_common/rewards/PassRows.h"

#include <vector>

namespace game {

struct SeasonPassCfg;

// The three tracks of the festival pass. The last two are sold.
enum class SeasonPassLevel { SeasonPassFree, SeasonPassBase, SeasonPassPremium };

// The rules of the festival pass.
namespace ActiveSeasonPassTools {

using Levels = engine::OrderedMap<int, const SeasonPassCfg*>;
// Empty if no pass is open, or if its round has no rows, which is logged once.
const Levels& GetCurSeasonCfgs();

std::vector<SeasonPassStruct> GetLevelStates();
std::vector<SeasonPassItem> GetCanReceive();
bool CheckReceiveReward();                              // whether something can be received
void ReceiveReward(int expLv, SeasonPassLevel level);   // only records the claim

bool CheckSeasonBuy(SeasonPassLevel level);
void BuySeasonPass(SeasonPassLevel level);

void RefreshSeasonExp();   // turns experience into levels
// Also locked when the pass has ended or has no rows. A locked pass gains no levels and sells no tracks.
BtnState CheckSeasonBtnState();

}   // namespace ActiveSeasonPassTools

}   // namespace game
