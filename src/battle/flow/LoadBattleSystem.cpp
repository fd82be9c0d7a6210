/*
 * Acts at two moments of a battle: loading sets up the condition logic and lets a frame pass, and
 * the beginning empties the bond skills and shows or hides the captain's level.
 */
#include "battle/flow/LoadBattleSystem.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleDisplay.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/entity/SkillConditionLogic.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"

namespace game::battle {

engine::Task<> LoadBattleSystem::OnLoading() {
    SkillConditionLogic::Ins().Init();
    co_await engine::NextFrame();
}

void LoadBattleSystem::OnBeginBattle() {
    HeroStatisticsManager::Ins()->PlayerBondsSkills.clear();
    Battle->Display().ShowCaptainLevel(CheckShowCaptainLevel());
}

// The tutorial introduces the captain's level during the second battle.
bool LoadBattleSystem::CheckShowCaptainLevel() const {
    constexpr int guidedBattles = 2;
    // A ladder battle under the guide hides the level while ChallengeTimes is 2 or less, and shows
    // it from 3 on.
    return Battle->Context.Type != CombatType::Main || !BattleHooks::Ins().CheckSystemGuide() ||
           GetData<PlayerDB>().ChallengeTimes > guidedBattles;
}

}   // namespace game::battle
