#pragma once

#include "data/record/DataBlock.h"

namespace game {

// Stored for the sake of old saves; nothing reads it.
class BattleRecord : public DataBlock {
public:
    BattleRecord();
    Property<int> BattleType{this, "BattleType"};
    Property<int> CurrentWaveIndex{this, "CurrentWaveIndex"};
    Property<int> BattleState{this, "BattleState"};
};

}   // namespace game
