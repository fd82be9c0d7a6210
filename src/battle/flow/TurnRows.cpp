#include "battle/flow/TurnRows.h"

#include "framework/table/Rows.h"
#include "tables/HatchCfg.h"

namespace game::battle {

const HatchCfg* FindTurnRow(int turn) {
    const Table<HatchCfg> turns = AllRows<HatchCfg>();
    return turns.Find(std::max(std::min(turn, int(turns.size())), 1));
}

// Each turn is paid by the row of the next.
int GetTurnSilver(int turn) {
    const HatchCfg* next = FindTurnRow(turn + 1);
    return next ? next->HatchEndSliverReward : 0;
}

}   // namespace game::battle
