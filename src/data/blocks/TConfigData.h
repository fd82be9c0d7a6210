#pragma once

#include "data/record/DBNameConfig.h"
#include "data/record/DataBlock.h"

namespace game {

// Stored for the sake of old saves; nothing reads it.
class TConfigData : public DataBlock {
public:
    TConfigData() : DataBlock(DBNameConfig::ConfigDBName) {}
    Property<int> BuildingMaxCnt{this, "BuildingMaxCnt"};
};

}   // namespace game
