#include "data/blocks/EndlessGiftData.h"

#include "data/player/PlayerManager.h"
#include "data/record/DBNameConfig.h"
#include "framework/table/TableManager.h"
#include "tables/ActiveCenterCfg.h"
#include "tables/ShopGiftPackCfg.h"

namespace game {

EndlessGiftData::EndlessGiftData() : DataBlock(DBNameConfig::EndlessGiftDBName) {}

void EndlessGiftData::OnActivityOpen(EActivityType, int activeCfgId) { ActiveCenterId = activeCfgId; }
void EndlessGiftData::OnActivityClose(EActivityType, int activeCfgId) { ResetEndlessData(activeCfgId); }

void EndlessGiftData::ResetEndlessData(int activeCenterId) {
    Stall = 1;
    const auto* activity = TableManager::Ins().GetTableData<ActiveCenterCfg>(activeCenterId);
    if (!activity) return;
    for (const ShopGiftPackCfg& pack : TableManager::Ins().GetTable<ShopGiftPackCfg>())
        if (pack.Part == activity->RoundID) PlayerManager::Ins().UpdateGiftTimes(pack.ID, 0);
}

}   // namespace game
