#pragma once

#include "data/record/DataBlock.h"

#include <string>
#include <vector>

namespace game {

// Battles of past wars: chapters with stages.
class PastWarsData : public DataBlock {
public:
    PastWarsData();
    Property<std::vector<std::string>> ReceivedList{this, "ReceivedList"};   // taken rewards, as "chapter-stage"
    Property<engine::OrderedMap<int, int>> WarsData{this, "WarsData"};       // passed stages by chapter

    int GetWarIndex(int id) const { return WarsData->Get(id); }
    void ReceiveReward(int id, int index);
    bool CheckRewardReveice(int id, int index) const;

    // Nothing in the game calls these yet.
    void PassWar(int id) { ++WarsData.Edit()[id]; }
};

}   // namespace game
