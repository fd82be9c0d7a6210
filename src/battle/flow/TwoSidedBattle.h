#pragma once

#include "battle/core/BaseBattle.h"

#include <memory>
#include <span>

namespace game::battle {

class BattleManager;

// The part that the player's battle and the side battles of auto-chess share: who the two sides are, what the end of a
// turn does to their captains, and how they lose hearts.
class TwoSidedBattle : public BaseBattle {
public:
    explicit TwoSidedBattle(BattleManager& manager);
    ~TwoSidedBattle() override;

    OpponentEntity* TopPlayerEntity() const final;
    using BaseBattle::GetCaptainEntity;
    CaptainEntity* GetCaptainEntity(ECamp camp) const final;
    MapSystemBase* GetMapSystem() const final { return _mapSystem; }
    HeroOperateSystemBase* GetHeroOperateSystem() const final { return _heroOperateSystem; }
    TargetFactory& GetTargetFactory() const final { return *_targetFactory; }

    void EndTurn() override;

    // The heroes of one HeroCamp that a side can field.
    virtual LineUp GetHeroPool(ECamp camp, int heroCamp) const = 0;

    // For auto-chess, which pairs the sides again after every turn.

    // Sets the two sides, and with `setCaptain` moves their captains into this battle. An id of 0 changes nothing.
    virtual void SetOpponentEntity(int plyInsID, int oppInsID, bool setCaptain);
    virtual void EachRoundOfBattleEnd();
    void ClearOpponentObjects(ECamp camp);
    // Puts the heroes back on their cells.
    void OrganizeTheBattlefield(std::span<HeroEntity* const> heroes, ECamp camp, bool visible);

    // What a turn costs the side if it was hurt: no heart if it has none or is immune, or one and those that its
    // opponent's cards add.
    int GetFinalDamage(ECamp hurt) const;
    // The side was hurt in this turn, so it loses its immunity or these hearts, and gets silver for them. Returns how
    // many it has lost. One that goes out of a lobby gets its place there.
    int DeductionHP(ECamp hurt);
    // The top side's silver is scaled by its income factor.
    void PaySilver(ECamp camp, int silver);
    void EnableAI(bool isEnabled);

    BattleManager& Manager;

    // Nothing in the game calls this yet.
    virtual BattleResultInfo GetBattleResult() const { return {}; }

protected:
    MapSystemBase* _mapSystem = nullptr;
    HeroOperateSystemBase* _heroOperateSystem = nullptr;

private:
    void CaptainEndTurn();
    void DropItemEndTurn();

    std::unique_ptr<TargetFactory> _targetFactory;
};

}   // namespace game::battle
