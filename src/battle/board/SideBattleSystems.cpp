/*
 * Sets up and plays both sides of a battle without showing it: boards with their heroes, a
 * behavior tree for each camp, and merges without effects. The trees belong to AutoAISystem from
 * the start of the battle until DestoryBehavior, which disposal also calls. OpponentHeroCombine
 * goes through the class's own HeroCombine and repeats as long as the callback reports a hero.
 */
#include "battle/board/SideBattleSystems.h"

#include "battle/board/AISystem.h"
#include "battle/core/BaseBattle.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/SkillCards.h"
#include "engine/ai/BehaviorTree.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventController.h"
#include "framework/table/Rows.h"
#include "tables/AILevelCfg.h"

namespace game::battle {

void AutoMapSystem::OnBeginBattle() {
    for (ECamp camp : {ECamp::Player, ECamp::Opponent}) {
        TileBlocks& board = GetTileBlocksByCamp(camp);
        board.InitBlocks(*Battle, board.GetMapTileConfig(), false);
    }
    for (ECamp camp : {ECamp::Opponent, ECamp::Player}) {
        const std::vector<HeroEntity*> heroes = Battle->Entities().GetHeros(Battle->GetInsID(camp)).Values();
        GetTileBlocksByCamp(camp).RestoreHerosLocation(heroes, false);
    }
}

void AutoAISystem::OnBeginBattle() {
    for (ECamp camp : {ECamp::Player, ECamp::Opponent}) CreateAIBehavior(camp);
}

void AutoAISystem::DestoryBehavior() {
    // The list is emptied before the first tree is destroyed, so a second call, such as the one
    // from OnDispose, finds nothing to do.
    for (const auto& tree : std::exchange(_trees, {})) {
        if (!tree) continue;
        tree->Disable();
        engine::Scene::Destroy(&tree->Object());
    }
}

void AutoAISystem::CreateAIBehavior(ECamp camp) {
    engine::BehaviorTree* tree = AISystem::CreateBehavior(*Battle, camp, "AutoAIOpponent");
    if (!tree) return;
    // Stored before the level is looked up, so that a tree without a level row is still destroyed
    // with the others.
    _trees.emplace_back(tree);
    const int levelId = AISystem::GetAILevel(*Battle, Battle->GetCombatant(camp)->AiLuckLevel);
    const AILevelCfg* level = FindRow<AILevelCfg>(levelId);
    if (!level) return engine::Log(engine::LogLevel::Error, "AI level cfg not found ", levelId);
    AISystem::SetAIParams(*tree, *level);
}

// Whatever the caller asks for, the base class is told to use no effects.
void AutoHeroOperateSystem::HeroCombine(BattleBlock& currBlock, BattleBlock& targetBlock, ECamp camp, bool,
                                        HeroCallback callback) {
    HeroOperateSystem::HeroCombine(currBlock, targetBlock, camp, false, std::move(callback));
}

void AutoHeroOperateSystem::OpponentHeroCombine(ECamp camp, bool isRandomBlock) {
    // Each pass clears the flag, and only a callback with a hero sets it again, so a failed merge
    // ends the loop. The callback holds a reference to this local flag and must therefore run
    // before HeroCombine returns.
    for (bool hasMerged = true; std::exchange(hasMerged, false);) {
        const auto [landing, emptied] = ChoosePair(camp, isRandomBlock);
        if (!landing) return;
        HeroCombine(*landing, *emptied, camp, false, [this, &hasMerged](HeroEntity* hero) {
            hasMerged = hero != nullptr;
            if (hero) Battle->Cards().OnHeroCombine(nullptr, hero);
        });
    }
}

engine::Task<> AutoLoadBattleSystem::OnLoading() {
    HeroStatisticsManager::Ins()->PlayerBondsSkills.clear();
    ZaveDedi::StrEventMgr().Notify(XEventConfig::AllHerosIsLoaded);
    // With no co_await in the body, this statement is what makes the function a coroutine.
    co_return;
}

}   // namespace game::battle
