#pragma once

#include "battle/entity/CombatEntity.h"
#include "framework/table/CfgArray.h"

#include <array>

namespace game {
struct CaptainLevelCfg;
}

namespace game::battle {

struct Opponent;

// What cards have done to the price of one operation.
struct PriceCorrection {
    EBattleOperation Operation{};
    int EachCorretion = 0;    // added to every price
    int OnceCorrection = 0;   // added until the operation is next paid for
    int RoundFreeTimes = 0;   // free uses a turn
    int UsedFreeTimes = 0;
};

struct CaptainUpgradeOffer {
    bool HasNextLevel = false;
    bool IsAffordable = false;
    int Price = 0;
};

enum class ECaptainUpgrade { NotAffordable, Done, NoNextLevel };

// One side of a battle and its economy: silver, captain level and prices. It has no scene object and is not ticked.
class PlayerEntity : public CombatEntity {
public:
    static constexpr int NoPrice = 99999;

    // Prices and displays are always those of this battle, the one on screen, also for a side that fights elsewhere.
    PlayerEntity(BaseBattle& battle, battle::Opponent& combatant);

    void AddSilverCoin(int num);   // negative to spend
    void UpdateSilverCoin();       // refreshes the HUD
    bool SilverCoinIsEnough(int num) const { return SilverCoin >= num; }
    bool CheckSliverIsEnough(int num) const { return SilverCoinIsEnough(num); }
    void SetLevelStartSilverCoin();
    virtual float GetCoefficient() { return 1; }   // factor on the income of turns and lost hearts

    PriceCorrection& GetPriceCorrection(EBattleOperation operation) { return PriceCorrections.at(size_t(operation)); }
    // The arg is the star of the hero to replace, or the captain level to reach.
    int GetOperationPrice(EBattleOperation operation, int arg = 0) const;
    // Returns the price, which is 0 for a free use. With isNeedReturnSubNum, a price that the side can't pay is
    // returned as the (negative) shortfall.
    int CheckOperation(EBattleOperation operation, int arg, bool isNeedReturnSubNum) const;
    void OnOperatinoDone(EBattleOperation operation, int arg = 0);   // pays for it
    void RoundResetPriceCorrection();

    bool IsCanUpCaptainLevel() const;
    int GetCaptainNextLvPrice() const;   // 0 at the highest level
    CaptainUpgradeOffer GetUpCaptainNextLvPrice() const;
    ECaptainUpgrade DOUpCaptainLevel(bool isPlayerSelf);
    const CaptainLevelCfg* GetCurrCaptainLevelCfg() const;
    CfgArray<int> GetSommonProbability() const;   // by star, in 1/10,000
    int RandomSommonLv() const;                   // draws the star of a summon

    // At the end of a turn the next captain level gets cheaper. ChangeWave also refreshes the HUD.
    void ChangeWave();
    void ChangeWaveData();

    void UpdateSummonRate(int summonExistingRate, int mergeExistingRate);
    void PlayHurt(int hurt, int maxHP);

    battle::Opponent* const Combatant;
    int SilverCoin = 0;
    int TotalSliverCoin = 0;   // all that was gained
    int CaptainLevel = 1;
    int CurrUpLvDiscountValue = 0;
    std::array<PriceCorrection, 3> PriceCorrections;   // by EBattleOperation
    int Exp = 0, Lv = 1;
    int SummonExistingRate = -1, CommbineExistingRate = -1;
    int ImmuneTimes = 0, MoreSelect = 0, ParrotEnergy = 0;   // kept for cards and skills
    std::vector<int> ArrivingHeroes;                         // the stars of those who are still to drop onto the board

    // Nothing in the game calls these yet.
    void AddResurrectSilverCoin();
    void ChangeUpgradeExp(int exp);

protected:
    virtual int GetStartSilver() const;
    virtual void OnSilverChanged(int num);

private:
    void ReportUpgradeOffer();
};

}   // namespace game::battle
