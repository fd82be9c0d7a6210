#pragma once

#include "battle/core/BattleDefine.h"

#include <vector>

namespace game {
struct SkillListCfg;
}

namespace game::battle {

// One side's cards that pay out when a turn ends with a breakthrough or a defence, each for some turns.
class EventCards {
public:
    // A card with too few parameters is ignored.
    void Add(const SkillListCfg& card);
    // Removes the card's oldest entry, unless its turns are over.
    void Remove(const SkillListCfg& card);
    void EndTurn();

    // Returns what each card pays for this outcome, the newest first.
    std::vector<int> GetCoinRewards(EBattleEvent event, bool succeeded) const;
    int GetDamageAddition() const;

private:
    struct EventSkillList {
        const SkillListCfg* Card;
        int Round;   // turns left
    };

    std::vector<EventSkillList> _entries;
};

}   // namespace game::battle
