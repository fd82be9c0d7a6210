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
    virtual BattleResultInfo GetBattleResult() const { return {}; }
    virtual void EachRoundOfBattleEnd();
    // TakeHearts for a lobby: a side that is out loses nothing, and one that goes out gets its place.
    bool DeductionHP(Opponent& opp);
    void ClearOpponentObjects(ECamp camp);
    // Puts the heroes back on their cells.
    void OrganizeTheBattlefield(std::span<HeroEntity* const> heroes, ECamp camp, bool visible);

    // Takes the hearts that a lost turn costs, and pays the side silver for them. Returns how many.
    int TakeHearts(Opponent& side);
    void EnableAI(bool isEnabled);

    BattleManager& Manager;

protected:
    MapSystemBase* _mapSystem = nullptr;
    HeroOperateSystemBase* _heroOperateSystem = nullptr;

private:
    void PayInjurySilver(ECamp camp);
    void CaptainEndTurn();
    void DropItemEndTurn();

    std::unique_ptr<TargetFactory> _targetFactory;
};

}   // namespace game::battle
