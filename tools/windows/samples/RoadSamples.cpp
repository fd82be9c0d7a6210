#include "battle/core/BattleDefine.h"
#include "battle/core/Combatant.h"
#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/ladder/LadderHooks.h"
#include "features/level/SettlementWindow.h"
#include "net/MatchDataManager.h"
#include "tools/windows/WindowSamples.h"
#include "ui_common/city/CombatTab.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/CommonTools.h"

namespace tools {

using namespace game;
using battle::CombatType;
using battle::EBattleState;
using engine::Args;

namespace {

Args SetCups(int cups, int pending) {
    GetData<PlayerDB>().CupNum = cups;
    GetData<PlayerDB>().CupAddNum = pending;
    return {};
}

Args InSeason() {
    LadderHooks::Ins().JoinedSeasonEnd = [end = CommonTools::GetUtcTimeStamp() + 1'000'000] { return end; };
    return SetCups(1310, 0);
}

Args Search() {
    CombatTab::Hide();
    return SetCups(0, 0);   // players of the first rank are not matched by the server
}

Args Versus() {
    battle::ShownOpponent::Ins() = {1288, "Blackfin Morgan", 1, 101};
    MatchDataManager::Ins().RefreshHatchMonsterType();
    return SetCups(1310, 0);
}

Args Result(EBattleState state, int cupChange) {
    PlayerDB& player = GetData<PlayerDB>();
    player.IsFirstCombatComplete = 1;
    player.Lv = 50;   // in the city, experience would bring a level-up window
    GetData<LevelData>().UpdateCombatRecords({.PlayerCup = 420, .DifCup = cupChange});
    return {state, CombatType::Main};
}

Args WinWithCardAndFullSlots() {
    RewardTools::ReceiveCommonItem(1001001, "", 4);
    SettlementView::VipBenefitFlag() = true;
    return Result(EBattleState::Win, 45);
}

}   // namespace

std::vector<WindowSample> RoadSamples() {
    return {{"MainLevel", "newcomer", [] { return SetCups(0, 0); }},
            {"MainLevel", "season", InSeason},
            {"SearchOpponent", "search", Search},
            {"Match", "versus", Versus},
            {"Settlement", "win", [] { return Result(EBattleState::Win, 32); }},
            {"Settlement", "card", WinWithCardAndFullSlots},
            {"Settlement", "loss", [] { return Result(EBattleState::Lose, -12); }},
            {"Settlement", "tie", [] { return Result(EBattleState::Tie, 0); }},
            {"R7RankTrophyAnim", "loss", [] { return SetCups(1310, -20); }}};
}

}   // namespace tools
