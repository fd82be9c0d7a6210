#include "data/blocks/ActiveSeasonPassData.h"

#include "data/record/DBNameConfig.h"
namespace game {

ActiveSeasonPassData::ActiveSeasonPassData() : DataBlock(DBNameConfig::ActiveSeasonPassDBName) {}

void ActiveSeasonPassData::OnActivityOpen(EActivityType, int activeCfgId) { ActiveCenterId = activeCfgId; }
void ActiveSeasonPassData::OnActivityClose(EActivityType, int) { ResetData(); }

void ActiveSeasonPassData::ResetData() {
    AllBuy = {};
    AllReceiveRewards = {};
    SeasonCurLv = 1;
}

}   // namespace game
