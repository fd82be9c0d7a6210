#pragma once

#include "battle/core/BattleDisplay.h"
#include "battle/flow/BattleManager.h"

#include <span>

namespace game::battle {

class AutoChessBattle;
class TwoSidedBattle;

// Runs an auto-chess lobby. The player fights one opponent on screen while the others meet in side battles. After each
// turn the losers lose hearts and the survivors are paired again, until the player is out or the last one standing.
class AutoBattleManager final : public BattleManager {
public:
    AutoBattleManager();
    ~AutoBattleManager() override;

    void Tick() override;
    void Dispose() override;
    BaseBattle* GetBattle(int insID) const override;   // null for a side that sits this turn out

    void StartEachRoundOfBattle(bool isFirst);
    bool StopEachRoundOfBattle() override;
    void AIDead(int insID) override;
    bool IsChangingOpponent() const override { return _isChangingOpponent; }
    void ChessShowChange(bool isRoundEnd, int insID) override;

    // The side battles of this turn.
    std::span<const std::unique_ptr<AutoChessBattle>> Battles() const { return {_battles.data(), _usedBattles}; }

    // Nothing in the game calls this yet.

    // The position in the standings, from 0; -1 for an unknown id, and before the fight has begun.
    int GetPlayerIndexWithInsID(int insId) const;

private:
    enum class LobbyMoment { Start, TurnStart, TurnEnd };

    void InitOpponents() override { Opponents.InitAuto(); }
    void BeginFight() override;
    std::vector<Opponent*> GetLiveOpponents();

    void OrganizeBattleFirst();
    void OrganizeBattle();
    void StartFight(Opponent& first, Opponent& second, bool setCaptain);
    void SetSides(TwoSidedBattle& battle, int bottomInsID, int topInsID, bool setCaptain);
    void DropSideBattles();

    engine::Task<> ChangeRoundAnim();
    void OrganizeTheBattlefield();
    void SetChangingOpponent(bool isChanging);
    void ShowEnemyCaptain(bool isShow);
    void RefreshMainChessShow(LobbyMoment moment);

    // One that is no longer used stays until the end, since the heroes who fought in it last still point at it.
    std::vector<std::unique_ptr<AutoChessBattle>> _battles;
    size_t _usedBattles = 0;
    Opponent* _aiDeadFirst = nullptr;   // the last one to be knocked out; his ghost evens the numbers
    LobbyStandings _allCombatants;
    bool _isChangingOpponent = false;
};

}   // namespace game::battle
