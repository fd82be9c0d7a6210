#pragma once

#include "tables/BattleStrengthenCfg.h"

#include <vector>

namespace game::battle {

// The column StrengthenType of BattleStrengthenCfg.
enum class EStrengthenType { Probability = 1, Property };

// The levels of one kind of battle strengthening, and the one that has been reached. No battle has any yet.
struct StrengthenListData {
    // Null if no row has the current level.
    const BattleStrengthenCfg* GetCurrCfg() const {
        if (currLv > int(configs.size())) return nullptr;
        for (const BattleStrengthenCfg* row : configs)
            if (row->Level == currLv) return row;
        return nullptr;
    }
    bool IsLast() const { return currLv >= int(configs.size()); }

    std::vector<const BattleStrengthenCfg*> configs;
    int currLv = 0;
};

}   // namespace game::battle
