#include "data/player/PlayerDB.h"

#include "data/DataManager.h"
#include "data/analytics/Analytics.h"
#include "data/record/DBNameConfig.h"
#include "framework/define/GameConfig.h"

#include <algorithm>
#include <iterator>

namespace game {
namespace {

const GameConfig::Speed& SpeedAt(int index) {
    return GameConfig::CombatSpeed[std::clamp(index, 0, int(std::size(GameConfig::CombatSpeed)) - 1)];
}

constexpr int firstPack = 1;

}   // namespace

PlayerDB::PlayerDB() : DataBlock(DBNameConfig::PlayDBName, 3) {
    LuckyPoint = DataManager::GlobalInt("R7DefaultDifficultyPoint");
    _cupChange = RegisterPropertyChangedCallback("CupNum", [this](PropertyChangedCallbackArgs&) { ReportCups(); });
}

void PlayerDB::ReportCups() const { Analytics::UserSet("player_cup", CupNum); }

bool PlayerDB::CheckConditionGuideId(int id) const {
    return std::ranges::find(ConditionGuideIds.Get(), id) != ConditionGuideIds->end();
}

bool PlayerDB::OnCompatible(const engine::Json&, int oldVer) {
    // The only pack became the first of several. If the new map already has it, that entry is more recent.
    if (IsFirstRecharge &&
        std::ranges::find(NewFirstRechargeBuyIds.Get(), firstPack) == NewFirstRechargeBuyIds->end()) {
        NewFirstRechargeBuyIds.Edit().push_back(firstPack);
        NewFirstRechargeBuyTime.Edit().Set(firstPack, FirstRechargeTime);
        NewFirstRechargeReceive.Edit().Set(firstPack, FirstRechargeReceive);
    }
    if (oldVer <= 2) CupNum = std::min<int>(CupNum, 1700);
    return true;
}

void PlayerDB::SwitchSpeed() {
    SpeedIndex = SpeedIndex + 1 < int(std::size(GameConfig::CombatSpeed)) ? SpeedIndex + 1 : 0;
}

float PlayerDB::GetCurShowSpeed() const { return SpeedAt(SpeedIndex).Shown; }

float PlayerDB::GetCurTimeSpeed() const { return SpeedAt(SpeedIndex).TimeScale; }

}   // namespace game
