#pragma once

#include "battle/flow/MainBattleSystem.h"

#include <optional>

namespace game::battle {

// Keeps the score of the duel: which side was hurt in a turn, the hearts that it loses, the countdown that cuts a wave
// short, and the end of the battle. A monster hurts the camp that is not its own.
class RoundStateSystem final : public MainBattleSystem {
public:
    void OnBeginBattle() override;
    void OnBeginWave(ECamp camp) override;
    void OnEndTurn() override;
    void OnUpdate() override;

    bool CheckHurt(ECamp camp) const { return camp == ECamp::Player ? _playerTakeHurtInTurn : _enemyTakeHurtInTurn; }
    bool CheckOpponentBehurt() const;

    void OnMonsterArrive(MonsterEntity& monster, bool terminal);
    void OnMonsterDie(MonsterEntity& monster);

    // Both act only while the state is Battle, so the first call wins. GameOver sets the state at once, ends the battle
    // 100 ms later, and returns whether it acted. Only Surrender opens the result window.
    bool GameOver(EBattleState state);
    void Surrender(ECamp camp);
    // Opens the report, or in auto-chess the settlement, once the battle has ended. Until then the trophies aren't
    // settled and saving is off.
    void ShowResult();

private:
    void ScoreTurn();
    void MarkHurt(ECamp camp);
    void ShowHp(ECamp camp);
    void CheckEventEnd();
    void InitEndCDInfo(bool isRunning);
    void WaveEndByCD();
    bool SettleHearts(ECamp camp);
    void RoundEventCheck();
    std::optional<EBattleState> GetOutcome() const;
    void SendTurnEmoji();
    void CheckEndGuide();
    void CheckUpGuide();
    engine::Task<> FinishBattle(EBattleState state);
    engine::Task<> ShowDefeat(EBattleState state);
    engine::Task<> ShowSurrender(ECamp camp);
    engine::Task<> OpenResultWindow();

    bool _playerTakeHurtInTurn = false, _enemyTakeHurtInTurn = false;
    bool _isEnding = false;    // between GameOver and the end of the battle
    bool _clearFlag = false;   // the emoji event for a cleared camp has been sent in this wave
    // The camp whose monsters were left when the other's were all dead.
    ECamp _firstRriveCamp = ECamp::None;
    int _currEndCDTime = -1;   // seconds; -1 while no countdown runs
    int _limitTime = 0;        // the last seconds of the countdown, which are shown
    int _limitTimeDelay = 0;   // the silent ones before them
    engine::Ticker _countdownSecond{1};
};

}   // namespace game::battle
