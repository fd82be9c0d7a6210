#pragma once

#include "data/record/DataBlock.h"

namespace game {

// Steps that the player takes once; 1: taken.
class CommunityData : public DataBlock {
public:
    CommunityData();
    Property<int> HasSkipFacebook{this, "HasSkipFacebook"};
    Property<int> HasSubmitFeedback{this, "HasSubmitFeedback"};
};

}   // namespace game
