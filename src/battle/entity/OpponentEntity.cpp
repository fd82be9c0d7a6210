/*
 * Gives the computer's side its income factor and starting silver, with special values for the
 * player's first challenge, and moves the player's luck point after a battle. The point lives in
 * the player's saved data, so it outlasts this entity.
 */
#include "battle/entity/OpponentEntity.h"

#include "battle/core/BaseBattle.h"
#include "data/DataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "engine/text/Parse.h"
#include "framework/log/Debugger.h"
#include "framework/table/Rows.h"
#include "tables/AILevelCfg.h"
#include "tables/AILuckControlCfg.h"

namespace game::battle {

namespace {

bool IsFirstChallenge() { return PlayerManager::Ins().PlayerData().ChallengeTimes == 1; }

}   // namespace

OpponentEntity::OpponentEntity(BaseBattle& battle, battle::Opponent& opponent)
    : PlayerEntity(battle, opponent), Opponent(&opponent) {
    Camp = ECamp::Opponent;
}

float OpponentEntity::GetCoefficient() {
    if (IsFirstChallenge()) return DataManager::GlobalFloat("FirstEnemyAiPara") / 10000.f;
    // A missing row or unreadable text leaves the last good factor in place, which is 1 at the
    // start.
    if (const auto* level = FindRow<AILevelCfg>(AILevel))
        _r7AISilverFactor = engine::ParseFloat(level->AISilverFactor).value_or(_r7AISilverFactor);
    return _r7AISilverFactor;
}

const AILuckControlCfg* OpponentEntity::GetAILuckControlCfg(int luckyPint) {
    for (const AILuckControlCfg& row : AllRows<AILuckControlCfg>())
        if (row.DifficultyPoint == luckyPint) return &row;
    return nullptr;
}

void OpponentEntity::UpdateAIPoint(bool isWin) {
    auto& luckyPoint = PlayerManager::Ins().PlayerData().LuckyPoint;
    const int point = luckyPoint;
    // Points are expected to run from 0 without gaps, so 10 rows make 9 the highest.
    const int highest = int(AllRows<AILuckControlCfg>().size()) - 1;
    // Both changes are added, so the one for a loss has to be negative to lower the point.
    luckyPoint = isWin ? std::min(point + DataManager::GlobalInt("R7WinDifficultyPointChange"), highest)
                       : std::max(point + DataManager::GlobalInt("R7LoseDifficultyPointChange"), 0);
}

int OpponentEntity::GetStartSilver() const {
    // AutoChess battles use the normal starting silver even in the first challenge.
    if (Battle->Context.Type != CombatType::AutoChess && IsFirstChallenge())
        return DataManager::GlobalInt("FirstEnemyInitSilver");
    return PlayerEntity::GetStartSilver();
}

void OpponentEntity::OnSilverChanged(int num) {
    Debugger::Log(LogKey::LC, " AIAI ", Camp, " ", num, " 当前银币：", SilverCoin, "， 最高银币：", TotalSliverCoin);
}

}   // namespace game::battle
