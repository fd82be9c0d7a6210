#pragma once

namespace game {
struct HatchCfg;
}

namespace game::battle {

// What the table says about a turn, which counts from 1. Its last row serves all later turns. Null without any row.
const HatchCfg* FindTurnRow(int turn);

// What a side gets at the end of the turn, before its income factor.
int GetTurnSilver(int turn);

}   // namespace game::battle
