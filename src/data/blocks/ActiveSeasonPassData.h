#pragma once

#include "data/blocks/OperationActivityData.h"
#include "data/record/DataBlock.h"

#include <vector>

namespace game {

class ActiveSeasonPassData : public DataBlock, public IOperationActivityLife {
public:
    ActiveSeasonPassData();
    Property<int> SeasonIdNew{this, "SeasonIdNew", -1};   // of old saves
    Property<int> ActiveCenterId{this, "ActiveCenterId"};
    Property<int> SeasonCurLv{this, "SeasonCurLv", 1};
    Property<std::vector<int>> AllBuy{this, "AllBuy"};   // tiers
    // Tiers whose reward was taken, by level.
    Property<engine::OrderedMap<int, std::vector<int>>> AllReceiveRewards{this, "AllReceiveRewards"};

    void OnActivityOpen(EActivityType type, int activeCfgId) override;
    void OnActivityClose(EActivityType type, int activeCfgId) override;
    void ResetData();
};

}   // namespace game
