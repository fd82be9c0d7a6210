#pragma once

#include "battle/flow/TwoSidedBattle.h"
#include "engine/core/Clock.h"
#include "engine/core/value/Value.h"

#include <array>
#include <string_view>
#include <tuple>

namespace game::battle {

class EnemyWaveSystem;
class HeroWaveSystem;
class OpponentSystem;
class RoundStateSystem;
class UISystem;
class WaveSystem;

// The battle that the player watches and plays: GameManager::Battle(). It runs the turns, and settles a ladder battle
// at its end. ShownOpponent holds the opponent's name and trophies.
class MainBattle final : public TwoSidedBattle, private BattleListener {
public:
    static int PlayerCup();

    using TwoSidedBattle::TwoSidedBattle;

    // `args` are those of the scene: the combat type and, for the ladder, the level id.
    void CreateBattle(const engine::Args& args);
    void Init(const BattleInfo& battleInfo) override;
    void SetBattleState(EBattleState state) override;
    void EnterBattle() override;
    void BeginWave(ECamp camp) override;
    void EndTurn() override;
    void EndBattle(EBattleState state) override;
    void Tick() override;

    // Plays one turn, if the field is empty and no turn is running.
    void CheckWaveSystem();
    void GMEndWave();   // ends the wait before the next turn

    WaveSystem& Waves(ECamp camp) const;   // of the camp that sends them
    HeroWaveSystem& HeroWaves() const { return *_heroWaveSystem; }
    RoundStateSystem& Round() const { return *_roundStateSystem; }
    UISystem& UI() const { return *_uiSystem; }
    OpponentSystem& Computer() const { return *_opponentSystem; }
    int PlayerHp() const { return GetCombatant(ECamp::Player)->HP; }
    int OpponentHp() const { return GetCombatant(ECamp::Opponent)->HP; }
    float BattleTime() const { return _waveTime; }   // seconds

    BattleListener& Listener() override { return *this; }
    LineUp GetHeroPool(ECamp camp, int heroCamp) const override;
    int GetCups(ECamp camp) const override;
    int GetReplacePrice(int synthesisLv) const override;
    int GetHeroSynthesisNumb() const override;
    int GetCurrTurnNum() const override;
    bool IsWaveInProgress(ECamp camp) const override;
    bool IsSelfTurn(ECamp camp) const override;
    bool CheckHurt(ECamp camp) const override;
    bool CheckOpponentBehurt() const override;
    void Surrender(ECamp camp) override;
    HeroEntity* GetHeroTemplate(ECamp camp, int heroId, int quality) const override;
    BattleResultInfo GetBattleResult() const override;
    void EachRoundOfBattleEnd() override;

    // Shows the turn's banner, counts a turn in which nobody was hurt, and tells the computer opponent how it went.
    void AnnounceTurnResult(bool didPlayerLoseHearts);

    void IncReliveCount(int value) { _reliveCount += value; }

    // The tutorial's step for the captain's skill, when the opponent is down to his last heart.
    void CreateFirstMonsterWhenOppOneBlood();

    int MainLevelId = 0;
    bool IsMainNewLV = false;
    int MainLevelWaveId = 0;
    int CupChange = 0;   // set by EndBattle

    // Nothing in the game calls these yet.

    // Lets no further turn start.
    void CancelBattle() { _isInBattle = false; }
    std::tuple<std::string_view, int, int> GetBattleInfo() const;   // "main", the level, the coming turn
    bool CheckTurnTimeOut() const;
    // The player has fallen: stops the clock and offers a revival, or loses the battle.
    void OnHeroDeath();
    bool IsCanRelive() const { return _reliveCount > 0; }
    void HeroRelive();
    // Draws a strategy for the computer opponent; each loss in a row removes the hardest one.
    static int GetDifficultyLevel();

private:
    void InitSystem() override;
    float GetMonsterHpCorrection() const;
    std::array<WaveSystem*, 2> WaveSystems() const;   // in the order in which they start
    void BeginTurn();
    void ReadyFirstTurn();
    engine::Task<> PlayTurn();
    void StartWaves();
    void SettleLadderBattle(EBattleState state);
    void LoseByDeath();

    void OnMonsterArrive(MonsterEntity& monster, bool terminal) override;
    void OnMonsterDie(MonsterEntity& monster) override;
    void UpdateMonsterHP(ECamp camp) override;
    void OnUpgradeOfferChanged() override;
    void TakeFreeCaptainLevel();

    UISystem* _uiSystem = nullptr;
    HeroWaveSystem* _heroWaveSystem = nullptr;
    EnemyWaveSystem* _enemyWaveSystem = nullptr;
    RoundStateSystem* _roundStateSystem = nullptr;
    OpponentSystem* _opponentSystem = nullptr;
    engine::Ticker _turnCheck{1};
    float _waveTime = 0;
    int _reliveCount = 1;
    int _bannerTurn = -1;   // the last turn whose start was announced
    int _turnSilver = 0;    // what the last turn paid
    bool _firstWaveSpawn = true;
    bool _isInBattle = false;
    bool _isTurnRunning = false;
    bool _hasEnded = false;
};

}   // namespace game::battle
