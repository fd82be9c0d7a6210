#pragma once

#include "data/record/DataBlock.h"

namespace game {

// Stored for the sake of old saves; nothing reads it.
class TConfigData : public DataBlock {
public:
    TConfigData();
    Property<int> BuildingMaxCnt{this, "BuildingMaxCnt"};
};

}   // namespace game
