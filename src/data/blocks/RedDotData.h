#pragma once

#include "data/record/DataBlock.h"

#include <string>

namespace game {

class RedDotData : public DataBlock {
public:
    RedDotData();
    // Full paths of the dots that are shown only once and that the player has seen.
    Property<engine::OrderedMap<std::string, bool>> RedDotFlag{this, "RedDotFlag"};
};

}   // namespace game
