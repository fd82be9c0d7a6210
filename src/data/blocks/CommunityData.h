#pragma once

#include "data/record/DataBlock.h"

namespace game {

// Steps that the player takes once; 1: taken.
class CommunityData : public DataBlock {
public:
    CommunityData();
    Property<int> HasSkipFacebook{this, "HasSkipFacebook"};
    Property<int> HasSubmitFeedback{this, "HasSubmitFeedback"};

    void SetSkipFacebook() { HasSkipFacebook = 1; }
    bool HasSendFeedback() const { return HasSubmitFeedback == 1; }
    void SetSendFeedback() { HasSubmitFeedback = 1; }
};

}   // namespace game
