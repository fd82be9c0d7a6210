#pragma once

#include "battle/board/OpponentSystem.h"

namespace game::battle {

// The top side of an auto-chess side battle. Its pool is rebuilt from its record at every read, and its heroes get
// only the attributes of their level.
class AutoOpponentSystem : public OpponentSystem {
public:
    void SetOpponent(ECamp camp, Opponent& opponent);
    void OnInit() override {}

    // Limits the share for the captain if the other side has few hearts left. The pairing that calls it then begins a
    // new battle, which draws that share again.
    void UpdateCaptainRate(int opponentHP);

private:
    Opponent* Record() const override { return _opponent; }
    void BuildPool() override;

    Opponent* _opponent = nullptr;
};

// The bottom side. It has a class of its own because a battle holds one system of each.
class AutoPlayerSystem final : public AutoOpponentSystem {};

}   // namespace game::battle
