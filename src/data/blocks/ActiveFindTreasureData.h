#pragma once

#include "data/blocks/OperationActivityData.h"
#include "data/record/DataBlock.h"

#include <vector>

namespace game {

// The treasure hunt: boards of hidden rewards.
class ActiveFindTreasureData : public DataBlock, public IOperationActivityLife {
public:
    ActiveFindTreasureData();
    Property<int> ActiveCenterId{this, "ActiveCenterId"};
    Property<int> GameLoop{this, "GameLoop"};                                  // cleared boards
    Property<int> TotalTimes{this, "TotalTimes"};                              // draws, over all activities
    Property<std::vector<int>> ProgressReward{this, "ProgressReward"};         // taken ones
    Property<engine::OrderedMap<int, int>> BlockReward{this, "BlockReward"};   // found on this board, by reward

    void OnActivityOpen(EActivityType type, int activeCfgId) override;
    void OnActivityClose(EActivityType type, int activeCfgId) override;
    void Clear();
    void GameLoopAdd();   // on to the next board
    void UpdateBlockReward(int id, int times) { BlockReward.Edit()[id] += times; }
};

}   // namespace game
