#pragma once

#include "data/blocks/OperationActivityData.h"
#include "data/record/DataBlock.h"

namespace game {

// A chain of gifts; one must be taken to see the next.
class EndlessGiftData : public DataBlock, public IOperationActivityLife {
public:
    EndlessGiftData();
    Property<int> ActiveCenterId{this, "ActiveCenterId"};
    Property<int> Stall{this, "Stall", 1};   // the player's position, from 1

    void OnActivityOpen(EActivityType type, int activeCfgId) override;
    void OnActivityClose(EActivityType type, int activeCfgId) override;
    void ResetEndlessData(int activeCenterId);
};

}   // namespace game
