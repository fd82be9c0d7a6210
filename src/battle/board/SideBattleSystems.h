#pragma once

#include "battle/board/HeroOperateSystem.h"
#include "battle/entity/MapSystemBase.h"

#include <vector>

namespace engine {
class BehaviorTree;
}

// The systems of an auto-chess side battle, in which two computer opponents build their boards unseen.
namespace game::battle {

// Two hidden boards with the cells of the map on screen. The sides' heroes take their places when the battle begins.
class AutoMapSystem final : public MapSystemBase {
public:
    void OnBeginBattle() override;
};

// Plays each side with a tree "AutoAIOpponent", at the level of its record's luck point.
class AutoAISystem final : public SystemBase {
public:
    void OnBeginBattle() override;
    void OnDispose() override { DestoryBehavior(); }

    void DestoryBehavior();   // stops and destroys both trees

private:
    void CreateAIBehavior(ECamp camp);

    std::vector<engine::Ref<engine::BehaviorTree>> _trees;
};

// Merges at once and without effects.
class AutoHeroOperateSystem final : public HeroOperateSystem {
public:
    void HeroCombine(BattleBlock& currBlock, BattleBlock& targetBlock, ECamp camp, bool isNeedEffect,
                     HeroCallback callback) override;
    // Merges until no pair is left.
    void OpponentHeroCombine(ECamp camp, bool isRandomBlock) override;
};

// Side battles have no loading step and no waves, so none adds these two.
class AutoLoadBattleSystem final : public SystemBase {
public:
    engine::Task<> OnLoading() override;
};

class AutoWaveSystem final : public SystemBase {
public:
    int GetCurrTurnNum() const { return 0; }
    bool IsLastWave() const { return false; }
};

}   // namespace game::battle
