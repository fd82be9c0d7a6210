#pragma once

#include "data/record/DataBlock.h"

#include <string>

namespace game {

// The save system's own bookkeeping.
class SaveToServerFlag : public DataBlock {
public:
    SaveToServerFlag();
    Property<int> IsSaving{this, "IsSaving"};   // 1: the server lacks something that is stored here
    Property<int> LastSaveTime{this, "LastSaveTime"};
    Property<std::string> AppVersion{this, "AppVersion", "1.4.1"};   // the highest that played with this data
};

}   // namespace game
