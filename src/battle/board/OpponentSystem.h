#pragma once

#include "battle/core/Combatant.h"
#include "battle/core/SystemBase.h"

#include <optional>
#include <string>

namespace game::battle {

class AttributeComponent;

// The computer side of the player's battle: the heroes it fields and their attributes, its summons, and how much of
// its silver it will spend on a captain level.
class OpponentSystem : public SystemBase {
public:
    // The system that plays this camp. Returns null for the local player's.
    static OpponentSystem* Of(const BaseBattle& battle, ECamp camp);

    void OnInit() override;
    void OnBeginBattle() override;

    // The pool. In auto-chess it follows whoever is the opponent now.
    const LineUp& GetAllHeros();
    LineUp GetHeros(int campType);                    // those of one HeroCamp that are in the game
    std::shared_ptr<HeroData> GetHeroData(int cid);   // null if he is not in the pool
    void ReplaceInPool(const std::shared_ptr<HeroData>& leaving, const std::shared_ptr<HeroData>& arriving);
    const LineUp& GetMatchedHeros() const { return _matchedHeros; }   // the pool before any trade

    // Summons onto the best empty cell, or a random one. The caller pays.
    void CreateHero(ECamp camp, bool isRandom);

    // At the end of each turn. `aiWin` is true unless the computer side was hurt.
    void UpdateCaptainRate(bool aiWin);
    // Whether the next captain level costs no more than that share of the side's silver.
    bool CheckUpgradeCaptain(ECamp camp) const;

    // Nothing in the game calls these yet.

    // These two return nullopt for a hero who is not in the pool.
    std::optional<AttributeValues> GetOpponentAttribute(const std::string& uid) const;
    std::optional<AttributeValues> GetOpponentAttributeByCid(int cid);
    float CaptainUpgradeRate() const { return _captainUpgradeRate; }

protected:
    virtual Opponent* Record() const;
    virtual void BuildPool();
    void StoreAttributes(const HeroData& hero, const AttributeComponent& component);
    void LimitCaptainRate(int hp);   // with few hearts left
    void LogRate(const char* text) const;

    ECamp _camp = ECamp::Opponent;
    LineUp _herosPool;
    float _captainUpgradeRate = 0.5f;

private:
    LineUp GetHeroPool() const;
    LineUp InitFirstMatchHeroPool() const;
    LineUp InitLocalAI() const;
    void UpdateAllHeroAttr();

    LineUp _matchedHeros;
};

}   // namespace game::battle
