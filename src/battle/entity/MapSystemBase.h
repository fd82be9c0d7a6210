#pragma once

#include "battle/core/PathPoint.h"
#include "battle/core/SystemBase.h"
#include "battle/entity/TileBlocks.h"

namespace game::battle {

// A battle's two boards, and the fixed points of its map. The boards have no cells until the fight begins. A side
// battle has boards but no map, so it has no paths and all its points are the origin.
class MapSystemBase : public SystemBase {
public:
    TileBlocks& GetTileBlocksByCamp(ECamp camp) { return camp == ECamp::Player ? _playerBlocks : _opponentBlocks; }

    // These return null when there is no such cell.
    BattleBlock* GetBlock(int index) { return _playerBlocks.GetBlock(index); }
    BattleBlock* GetEmptyBlockByType(ECamp camp) { return GetTileBlocksByCamp(camp).GetEmptyBlockByType(); }
    BattleBlock* GetRandomBlock(ECamp camp) { return GetEmptyBlockByType(camp); }
    BattleBlock* GetPriorityBlock(ECamp camp) { return GetTileBlocksByCamp(camp).GetPriorityBlock(); }
    const std::vector<BattleBlock*>& GetSortAtkBlock(ECamp camp) { return GetTileBlocksByCamp(camp).GetAllBlock(); }

    void AddBlockHeroEntity(ECamp camp, BattleBlock* block, HeroEntity& hero) {
        GetTileBlocksByCamp(camp).AddBlockHeroEntity(block, hero);
    }

    // Where the player's monsters appear, and where the opponent's do.
    virtual engine::Vector2 HeroSpawnPos() const { return {}; }
    virtual engine::Vector2 EnemySpawnPos() const { return {}; }
    // `camp` is the camp of the monsters. A missing path is logged and returns null. Back paths are always empty.
    virtual const MonsterPath* GetMovePath(ECamp /*camp*/, int /*pathId*/) const { return nullptr; }
    MonsterPath GetMoveBackPath(ECamp /*camp*/, int /*pathId*/) const { return {}; }
    virtual engine::Vector2 GetDiePoint(ECamp /*camp*/) const { return {}; }
    virtual void PlayBornAnimation(ECamp /*camp*/) {}

    // The HUD places the captains' level panels by these. They are set once the map has loaded.
    engine::Ref<engine::Node> MySpawn, EnemySpawn;

    // Nothing in the game calls these yet.
    BattleBlock* GetBlockWithPos(ECamp camp, const engine::Node* tile) {
        return GetTileBlocksByCamp(camp).GetBlockWithPos(tile);
    }
    void SetBlockHeros(ECamp camp, BattleBlock* block, HeroEntity* hero) {
        GetTileBlocksByCamp(camp).SetBlockHeros(block, hero);
    }
    void RemoveBlockHeroEntity(ECamp camp, BattleBlock* block, int count) {
        GetTileBlocksByCamp(camp).RemoveBlockHeroEntity(block, count);
    }

private:
    TileBlocks _playerBlocks{ECamp::Player}, _opponentBlocks{ECamp::Opponent};
};

}   // namespace game::battle
