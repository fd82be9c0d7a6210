#pragma once

#include "battle/entity/PlayerEntity.h"

namespace game {
struct AILuckControlCfg;
}

namespace game::battle {

// The side of a computer opponent: its income depends on its level, which follows the player's luck point.
class OpponentEntity final : public PlayerEntity {
public:
    OpponentEntity(BaseBattle& battle, battle::Opponent& opponent);

    float GetCoefficient() override;

    static const AILuckControlCfg* GetAILuckControlCfg(int luckyPint);   // null when no row has that point
    // Moves the player's luck point at the end of a battle.
    static void UpdateAIPoint(bool isWin);

    battle::Opponent* const Opponent;   // the same record as Combatant
    int AILevel = 1;                    // a row of AILevelCfg

private:
    int GetStartSilver() const override;
    void OnSilverChanged(int num) override;

    float _r7AISilverFactor = 1;
};

}   // namespace game::battle
