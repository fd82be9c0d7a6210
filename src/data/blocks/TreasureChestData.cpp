/*
 * Makes a chest from a table row with a Uid of its own and the row's UnlockTime as countdown;
 * without a row, TotalTime stays 0.
 */
#include "data/blocks/TreasureChestData.h"

#include "data/record/DBNameConfig.h"
#include "engine/math/Random.h"
#include "framework/table/TableManager.h"
#include "tables/RankBoxCfg.h"

namespace game {

TreasureChestData::TreasureChestData() : DataBlock(DBNameConfig::TreasureChestName) {}

TreasureChest::TreasureChest(int cid) : Cid(cid), Uid(engine::NewGuid()) {
    if (const RankBoxCfg* row = Config()) TotalTime = row->UnlockTime;
}

const RankBoxCfg* TreasureChest::Config() const { return TableManager::Ins().GetTableData<RankBoxCfg>(Cid); }

}   // namespace game
