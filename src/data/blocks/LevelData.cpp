#include "data/blocks/LevelData.h"

#include <algorithm>
#include "data/record/DBNameConfig.h"

namespace game {
namespace {

constexpr size_t keptLogs = 20;
constexpr int boxesPerChapter = 3;

}   // namespace

LevelData::LevelData() : DataBlock(DBNameConfig::LevelDBName, 1) {}

void LevelData::ResetPatrolTimes() {
    PatrolTimes = 0;
    AFKAdTimes = 0;
}

void LevelData::UpdateCombatRecords(CombatLog combatReports) {
    std::vector<CombatLog>& logs = CombatLogs.Edit();
    logs.resize(std::min(logs.size(), keptLogs - 1));
    logs.insert(logs.begin(), std::move(combatReports));
}

// Boxes were not noted at first: those of all passed chapters are taken as opened.
bool LevelData::OnCompatible(const engine::Json&, int) {
    if (!LevelBox->empty()) return true;
    engine::OrderedSet<int>& opened = LevelBox.Edit();
    for (int id = 1; id <= boxesPerChapter * (CurrentChapterLevel - 1); ++id) opened.Add(id);
    return true;
}

void LevelData::UpdateLevelBox(int id) {
    if (!LevelBox->Has(id)) LevelBox.Edit().Add(id);
}

}   // namespace game
