#include "data/blocks/ActiveFindTreasureData.h"

#include "data/record/DBNameConfig.h"
namespace game {

ActiveFindTreasureData::ActiveFindTreasureData() : DataBlock(DBNameConfig::ActiveFindTreasureDBName) {}

void ActiveFindTreasureData::OnActivityOpen(EActivityType, int activeCfgId) { ActiveCenterId = activeCfgId; }
void ActiveFindTreasureData::OnActivityClose(EActivityType, int) { Clear(); }

void ActiveFindTreasureData::Clear() {
    GameLoop = 0;
    BlockReward = {};
    ProgressReward = {};
}

void ActiveFindTreasureData::GameLoopAdd() {
    ++GameLoop;
    BlockReward = {};
}

}   // namespace game
