#pragma once

#include "battle/flow/TwoSidedBattle.h"

namespace game::battle {

// A side battle of auto-chess. Two computer opponents build their boards unseen, no monsters march, and after a fixed
// time the winner is drawn. One object serves many pairings: SetOpponentEntity sets the two sides, and CreateBattle
// starts.
class AutoChessBattle final : public TwoSidedBattle {
public:
    static constexpr float ID_DelayTime = 15;   // seconds from the start of a pairing to its result

    using TwoSidedBattle::TwoSidedBattle;

    void SetOpponentEntity(int plyInsID, int oppInsID, bool setCaptain) override;
    void CreateBattle();
    void Init(const BattleInfo& battleInfo) override;
    void Tick() override;
    // Takes the loser's hearts. If this pairing has no result yet, the previous one counts.
    void EachRoundOfBattleEnd() override;
    // Stops both sides and takes their heroes off the boards.
    void DestoryBattle();
    void Reset();   // restarts the clock and drops the systems

    BattleResultInfo GetBattleResult() const override { return _battleResultInfo; }
    int GetCups(ECamp camp) const override;   // of the side that faces this camp
    LineUp GetHeroPool(ECamp camp, int heroCamp) const override;

private:
    void InitSystem() override;
    int GetAtkPoint(int insID) const;
    void ProcessResult();
    void RewardCoin();
    void StopSides();

    float _waveTime = 0;   // seconds since the pairing started
    bool _resultDone = false;
    BattleResultInfo _battleResultInfo;
    int _pairings = 0;   // started so far, with this one
};

}   // namespace game::battle
