#pragma once

#include "data/record/DataBlock.h"

namespace game {

// The story points whose story the player has read or skipped.
class StoryData : public DataBlock {
public:
    StoryData();
    Property<engine::OrderedMap<int, int>> RecordStory{this, "RecordStory"};   // 1 by point id

    int GetStoryIsShown(int pointId) const { return RecordStory->Get(pointId); }
    void StoryShown(int pointId) { RecordStory.Edit().Set(pointId, 1); }
};

}   // namespace game
