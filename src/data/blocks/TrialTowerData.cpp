/*
 * Registers the block under its record name and puts its counters back to 0, SweepAdTimes to 1 and
 * Skills to empty.
 */
#include "data/blocks/TrialTowerData.h"

#include "data/record/DBNameConfig.h"
namespace game {

TrialTowerData::TrialTowerData() : DataBlock(DBNameConfig::TrialTowerDBName) {}

void TrialTowerData::ResetData() {
    SweepTimes = 0;
    SweepAdTimes = 1;
    IsConfirmSkill = 0;
    FailedTimes = 0;
    SkillRandomTimes = 0;
    ExtraTimes = 0;
    InitLayerToday = 0;
    RepetLayerTimesToday = 0;
    Skills = {};
}

}   // namespace game
