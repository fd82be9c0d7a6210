#pragma once

#include "battle/core/BaseManager.h"
#include "battle/core/Combatant.h"
#include "battle/entity/HeroOperateSystemBase.h"
#include "engine/math/Vector.h"

#include <set>
#include <utility>

namespace engine {
class Node;
}

namespace game {
struct HeroCfg;
}

namespace game::battle {

// The hero bag: draws a pirate from a side's line-up and puts him on its board.
class XBackpackManager final : public SharedManager<XBackpackManager> {
public:
    XBackpackManager() : SharedManager(XManagerPriority::BattleManager, "BattleManager") {}

    // Returns the pirates that a side can summon.
    static LineUp GetPirates(const BaseBattle& battle, ECamp camp);

    // Creates a hero on the cell, or on a random empty one if `block` is null, and returns that cell. Returns null if
    // the cell is taken or no hero qualifies. HeroOperateSystemBase::PlaceHero also refreshes the board's marks.
    BattleBlock* CreateRandomHero(BaseBattle& battle, ECamp camp, BattleBlock* block, const HeroRoll& roll);
    // The draw itself, for the side with this owner id. Returns null only if `heros` is empty.
    static std::shared_ptr<HeroData> GetRandomHeroData(const BaseBattle& battle, int insID, const LineUp& heros,
                                                       const HeroRoll& roll);

    // Swaps a random pirate of each line-up for the rest of the battle. Those on the boards stay.
    static void ExchangeHero(int insId);

    // For the tutorial. They return null if the player lacks the hero, or the map the cell.
    static HeroEntity* CreateGuideHero(BattleBlock& block, int heroId);
    static BattleBlock* GetGuideBlock(int index);

    // Where the captains stand. They return null until the map has loaded.
    static engine::Node* GetPlayerTreasure();
    static engine::Node* GetEnemyTreasure();

private:
    void CheckHeroBubble(const BaseBattle& battle, const HeroCfg& hero, int star, engine::Vector3 pos);

    std::set<std::pair<int, int>> _heroBubble;   // hero id and star of the tips that have been shown
};

namespace XCommonTools {
// Whether the battle's extras (new cards, all cards, a revival) are paid for with an advert.
bool CheckCombatAd();
}   // namespace XCommonTools

}   // namespace game::battle
