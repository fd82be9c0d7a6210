#pragma once

#include "data/record/DataBlock.h"

#include <vector>

namespace game {

// The current or last piggy bank. PiggyBankManager owns the rules. Both times are date lists, see DateList.h.
class PiggyBankData : public DataBlock {
public:
    PiggyBankData();
    Property<bool> CanStart{this, "CanStart"};   // a new period may begin
    Property<std::vector<int>> StartTime{this, "StartTime"};
    Property<int> CId{this, "CId"};                        // its PiggyBankCfg row
    Property<std::vector<int>> BuyTime{this, "BuyTime"};   // empty until it is bought
    Property<int> Schedul{this, "Schedul"};                // how full it is, 0 to 100
    Property<bool> IsSimShowPop{this, "IsSimShowPop"};
};

}   // namespace game
