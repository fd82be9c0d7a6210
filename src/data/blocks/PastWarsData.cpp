/*
 * Remembers taken stage rewards as texts and looks them up by building the same text again.
 */
#include "data/blocks/PastWarsData.h"

#include <fmt/format.h>
#include "data/record/DBNameConfig.h"

#include <algorithm>

namespace game {

namespace {

// Stage 2 of chapter 3 gives "3-2". Stored lists hold this form, so changing it would make taken
// rewards look untaken.
std::string RewardName(int chapter, int stage) { return fmt::format("{}-{}", chapter, stage); }

}   // namespace

PastWarsData::PastWarsData() : DataBlock(DBNameConfig::PastWarsDBName) {}

// Adds without looking for duplicates, so call CheckRewardReveice first.
void PastWarsData::ReceiveReward(int id, int index) { ReceivedList.Edit().push_back(RewardName(id, index)); }

bool PastWarsData::CheckRewardReveice(int id, int index) const {
    return std::ranges::find(ReceivedList.Get(), RewardName(id, index)) != ReceivedList->end();
}

}   // namespace game
