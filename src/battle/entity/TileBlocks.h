#pragma once

#include "battle/core/Combatant.h"
#include "battle/entity/BattleBlock.h"
#include "engine/core/Recycling.h"
#include "engine/core/collection/OrderedMap.h"

#include <memory>
#include <span>
#include <vector>

namespace game::battle {

// The board of one camp. Every scan, and every tie that is not drawn at random, follows the order in which the map
// lists the cells.
class TileBlocks {
public:
    static constexpr int ID_SELECT_MAX = 50;   // a random cell is one of the first so many empty ones

    explicit TileBlocks(ECamp camp) : Camp(camp) {}

    // Returns the cell components of this camp's half of the map in the scene.
    std::vector<TileConfig*> GetMapTileConfig() const;
    void InitBlocks(BaseBattle& battle, std::span<TileConfig* const> tiles, bool visibility);

    const std::vector<BattleBlock*>& GetAllBlock() const { return _order; }
    // These return null when there is no such cell.
    BattleBlock* GetBlock(int index) const;
    BattleBlock* GetBlockWithPos(const engine::Node* tile) const;
    BattleBlock* GetEmptyBlockByType() const;   // a random empty cell
    BattleBlock* GetPriorityBlock() const;      // the best empty cell; a tie is drawn
    bool CheckEmptyBlock() const;
    std::vector<BattleBlock*> GetAroundBlocks(GridPos position) const;

    // Returns the first cell whose hero can merge with this cell's, or null.
    BattleBlock* GetSameHeroBlock(const BattleBlock* block) const;
    bool CanSynthesis(const BattleBlock* block) const { return GetSameHeroBlock(block) != nullptr; }
    void UpdateCanSynthesisState();

    void AddBlockHeroEntity(BattleBlock* block, HeroEntity& hero);   // a hero who has just been created
    void SetBlockHeros(BattleBlock* block, HeroEntity* hero);        // a hero who has been dragged
    void UpdateBuffAroundIndex(int index);

    // Puts each hero back on the cell on which he was created.
    void RestoreHerosLocation(std::span<HeroEntity* const> heroes, bool visible);
    void ClearObjs(bool destroy);
    void Clear();

    void InitSentinelTile();
    void ClearSentinelTile();   // the crew also loses what its watch has given it

    const ECamp Camp;

    // Nothing in the game calls these yet.
    void RemoveBlockHeroEntity(BattleBlock* block, int count);
    engine::OrderedMap<int, HeroLocationData> GetHeroLocationList() const;

private:
    engine::RecycledVector<BattleBlock*> EmptyBlocks() const;

    std::vector<std::unique_ptr<BattleBlock>> _battleBlocks;
    std::vector<BattleBlock*> _order;
};

}   // namespace game::battle
