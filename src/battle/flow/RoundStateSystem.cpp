#include "battle/flow/RoundStateSystem.h"

#include "battle/board/SkillSelectionManager.h"
#include "battle/core/BattleDisplay.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/XGameConfig.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/OpponentEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/flow/BattleManager.h"
#include "battle/flow/BattleRecords.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/UISystem.h"
#include "battle/flow/WindowsByName.h"
#include "data/DataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Errors.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"

namespace game::battle {
namespace {

namespace Emoji = XGameConfig::EmojiEvent;

constexpr int lostHeartEffect = 202;
constexpr int breakthroughGuideId = GameConfig::Guide::Guide120, captainLevelGuideId = GameConfig::Guide::Guide130;

void SendEmoji(const engine::Args& args) { ZaveDedi::StrEventMgr().Notify(BattleEmoji::EmojiEvent, args); }

// The next ladder opponents play better after a win and worse after a loss.
void AdjustDifficulty(EBattleState state) {
    auto& failCount = GetData<PlayerDB>().CombatFailCount;
    if (state == EBattleState::Win) failCount = 0;
    if (state == EBattleState::Lose) failCount += 1;
    OpponentEntity::UpdateAIPoint(state == EBattleState::Win);
}

}   // namespace

void RoundStateSystem::OnBeginBattle() {
    const bool isChess = Battle->Context.Type == CombatType::AutoChess;
    _limitTime = DataManager::GlobalInt(isChess ? "R7AutoChessLimitTime" : "R7BattleLimitTime");
    _limitTimeDelay = DataManager::GlobalInt(isChess ? "R7AutoChessLimitTimeDelay" : "R7BattleLimitTimeDelay");
    for (ECamp camp : {ECamp::Opponent, ECamp::Player}) {
        Opponent& side = *Battle->GetCombatant(camp);
        side.HP = side.MaxHP = OpponentManager::StartHp();
        ShowHp(camp);
    }
}

void RoundStateSystem::OnBeginWave(ECamp) {
    _clearFlag = false;
    _firstRriveCamp = ECamp::None;
    _currEndCDTime = -1;
    _countdownSecond.Restart();
}

void RoundStateSystem::OnEndTurn() {
    engine::CallGuarded("the score of a turn", [this] { ScoreTurn(); });
    if (!Battle->IsFinished()) _playerTakeHurtInTurn = _enemyTakeHurtInTurn = false;
}

void RoundStateSystem::ScoreTurn() {
    InitEndCDInfo(false);
    // In auto-chess the manager takes the hearts of all battles together.
    const bool isChess = Battle->Context.Type == CombatType::AutoChess;
    if (!isChess) SettleHearts(ECamp::Opponent);
    const bool didPlayerLoseHearts = !isChess && SettleHearts(ECamp::Player);
    RoundEventCheck();
    if (const std::optional<EBattleState> outcome = GetOutcome(); outcome && !isChess) {
        if (GameOver(*outcome)) Spawn(*this, ShowDefeat(*outcome));
        return;
    }

    for (ECamp camp : {ECamp::Player, ECamp::Opponent}) Battle->GetPlayerEntity(camp)->ChangeWave();
    if (!isChess) {
        Main().AnnounceTurnResult(didPlayerLoseHearts);
        Main().UI().ShowBossNoticeAgain();
        CheckUpGuide();
    } else if (Main().Manager.StopEachRoundOfBattle() && GameOver(EBattleState::Win)) {
        ShowResult();
    }
    SendTurnEmoji();
    TATurn(Main());
    Main().Manager.SkillSelection().EventsRoundCheck();
    for (ECamp camp : {ECamp::Player, ECamp::Opponent}) Battle->GetPlayerEntity(camp)->RoundResetPriceCorrection();
}

void RoundStateSystem::OnUpdate() {
    if (_currEndCDTime < 1 || !_countdownSecond.Tick()) return;
    if (--_currEndCDTime > _limitTime) return;
    if (_currEndCDTime > 0)
        Battle->Display().SetEndCD(true, _currEndCDTime);
    else
        WaveEndByCD();
}

bool RoundStateSystem::CheckOpponentBehurt() const {
    const Opponent& opponent = *Battle->GetCombatant(ECamp::Opponent);
    return opponent.HP < opponent.MaxHP;
}

void RoundStateSystem::OnMonsterArrive(MonsterEntity& monster, bool terminal) {
    const ECamp camp = monster.Camp;
    if (!terminal && camp != ECamp::None) {
        MarkHurt(OtherCamp(camp));
        Main().UI().OnBreakthrough(camp);
        Battle->Entities().SetCampAllMonsterDead(camp);
        if (camp == ECamp::Player) CheckEndGuide();
    }
    CheckEventEnd();
    SendEmoji({Emoji::MonsterEnter, OtherCamp(camp)});
    monster.TreasureCount = 0;
    SkillConditionLogic::Ins().OnMonsterArrive(&monster);
}

void RoundStateSystem::OnMonsterDie(MonsterEntity& monster) {
    const ECamp camp = monster.Camp, defender = OtherCamp(camp);
    if (monster.TreasureCount != 0) {
        Battle->GetCombatant(defender)->HP += monster.TreasureCount;
        ShowHp(defender);
    }
    Main().UI().UpdateMonsterHP(camp);
    CheckEventEnd();
    // The dying monster is still registered, so this asks for the dead rather than for an empty registry.
    if (!_clearFlag && !CheckHurt(defender) && Battle->Entities().IsMonsterAllDead(camp)) {
        _clearFlag = true;
        SendEmoji({Emoji::RoundClear, defender});
    }
}

bool RoundStateSystem::GameOver(EBattleState state) {
    if (!Battle->InBattle()) return false;
    InitEndCDInfo(false);
    Battle->Entities().SetActive(false);
    Battle->BattleState = state;
    Spawn(*this, FinishBattle(state));
    return true;
}

void RoundStateSystem::Surrender(ECamp camp) {
    if (GameOver(camp == ECamp::Opponent ? EBattleState::Win : EBattleState::Lose)) Spawn(*this, ShowSurrender(camp));
}

void RoundStateSystem::ShowResult() { Spawn(*this, OpenResultWindow()); }

void RoundStateSystem::MarkHurt(ECamp camp) {
    bool& isHurt = camp == ECamp::Player ? _playerTakeHurtInTurn : _enemyTakeHurtInTurn;
    const bool wasHurt = std::exchange(isHurt, true);
    CaptainEntity* captain = Battle->GetCaptainEntity(camp);
    if (!captain) return;
    captain->SetHit();
    if (!wasHurt && Main().GetFinalDamage(camp) > 0)
        EffectManager::Ins()->ShowEffect(lostHeartEffect, captain->HitPoint());
}

void RoundStateSystem::ShowHp(ECamp camp) {
    const Opponent& side = *Battle->GetCombatant(camp);
    if (camp == ECamp::Player)
        Battle->Display().SetPlayerHp(side.HP, side.MaxHP);
    else
        Battle->Display().SetOpponentHp(side.HP, side.MaxHP);
}

// Starts the countdown, once a wave, when only one camp has monsters left. It stops when those are dead, even if a
// skill has brought new ones to the other camp meanwhile.
void RoundStateSystem::CheckEventEnd() {
    const bool arePlayersDead = Battle->Entities().IsMonsterAllDead(ECamp::Player);
    const bool areOpponentsDead = Battle->Entities().IsMonsterAllDead(ECamp::Opponent);
    if (arePlayersDead && areOpponentsDead) return InitEndCDInfo(false);
    if (arePlayersDead == areOpponentsDead) return;
    const ECamp left = arePlayersDead ? ECamp::Opponent : ECamp::Player;
    if (_firstRriveCamp == ECamp::None) {
        _firstRriveCamp = left;
        InitEndCDInfo(true);
    } else if (_firstRriveCamp != left) {
        InitEndCDInfo(false);
    }
}

void RoundStateSystem::InitEndCDInfo(bool isRunning) {
    _currEndCDTime = isRunning ? _limitTime + _limitTimeDelay : -1;
    Battle->Display().SetEndCD(false, _limitTime);
}

// The monsters that outlast the countdown count as having got through.
void RoundStateSystem::WaveEndByCD() {
    InitEndCDInfo(false);
    MarkHurt(OtherCamp(_firstRriveCamp));
    Battle->Entities().SetCampAllMonsterDead(_firstRriveCamp);
}

// Returns whether the side lost any.
bool RoundStateSystem::SettleHearts(ECamp camp) {
    const int lost = CheckHurt(camp) ? Main().DeductionHP(camp) : 0;
    if (lost == 0) return false;
    if (camp == ECamp::Player) Battle->BottomPlayerEntity()->PlayHurt(lost, Battle->GetCombatant(camp)->MaxHP);
    ShowHp(camp);
    return true;
}

void RoundStateSystem::RoundEventCheck() {
    SkillSelectionManager& cards = Main().Manager.SkillSelection();
    for (ECamp attacker : {ECamp::Player, ECamp::Opponent}) {
        const bool gotThrough = CheckHurt(OtherCamp(attacker));
        cards.EventCheck(EBattleEvent::Attack, Battle->GetInsID(attacker), gotThrough);
        cards.EventCheck(EBattleEvent::Defense, Battle->GetInsID(OtherCamp(attacker)), !gotThrough);
    }
}

std::optional<EBattleState> RoundStateSystem::GetOutcome() const {
    const bool isPlayerAlive = Main().PlayerHp() > 0, isOpponentAlive = Main().OpponentHp() > 0;
    if (isPlayerAlive) return isOpponentAlive ? std::nullopt : std::optional(EBattleState::Win);
    return isOpponentAlive ? EBattleState::Lose : EBattleState::Tie;
}

void RoundStateSystem::SendTurnEmoji() {
    const int playerHp = Main().PlayerHp(), opponentHp = Main().OpponentHp();
    SendEmoji({Emoji::RoundSettlement, -int(_playerTakeHurtInTurn), -int(_enemyTakeHurtInTurn)});
    SendEmoji({Emoji::HpValue, playerHp, opponentHp});
    SendEmoji({Emoji::HpDif, playerHp - opponentHp});
}

void RoundStateSystem::CheckEndGuide() {
    if (BattleHooks::Ins().CheckGuideCombatComplete()) return;
    HideWindowIfOpen("Guide");
    BattleHooks::Ins().CheckAndDoGuide(breakthroughGuideId);
}

void RoundStateSystem::CheckUpGuide() {
    const bool isDue = Battle->GetCurrTurnNum() > 1 && GetData<PlayerDB>().ChallengeTimes > 1 &&
                       BattleHooks::Ins().CheckSystemGuide() &&
                       !PlayerManager::Ins().CheckGuideComplete(captainLevelGuideId);
    if (!isDue) return;
    ShowWindowNamed("GuideBg");
    Battle->Display().SetBannerCloseCallback([battle = engine::Ref<BaseBattle>(Battle)] {
        if (!battle) return;
        HideWindowIfOpen("GuideBg");
        battle->Display().ShowCaptainLevel(true);
        if (BattleHooks::Ins().CheckAndDoGuide(captainLevelGuideId))
            battle->Context.RefreshTimeSpeed(TimeSpeedState::Pause);
    });
}

engine::Task<> RoundStateSystem::FinishBattle(EBattleState state) {
    // In real time, since a window may have stopped the battle's clock.
    constexpr double endDelayMs = 100;
    _isEnding = true;
    co_await engine::DelayReal(endDelayMs);
    _isEnding = false;
    engine::CallGuarded("the end of the battle", [this, state] { Battle->EndBattle(state); });
    GameManager::Ins()->ExitBattle();   // whatever has happened, since it turns saving on again
    if (Battle->Context.Type == CombatType::Main) AdjustDifficulty(state);
    if (Battle->Context.Type == CombatType::AutoChess) BattleHooks::Ins().NoteChessGame(state);
    HideWindowIfOpen("SkillSelection");
}

engine::Task<> RoundStateSystem::ShowDefeat(EBattleState state) {
    constexpr double defeatMs = 1500;
    for (ECamp camp : {ECamp::Player, ECamp::Opponent}) {
        const bool hasLost = state != (camp == ECamp::Player ? EBattleState::Win : EBattleState::Lose);
        CaptainEntity* captain = hasLost ? Battle->GetCaptainEntity(camp) : nullptr;
        if (captain) Spawn(*captain, captain->GoOverboard());
    }
    co_await engine::DelayReal(defeatMs);
    ShowResult();
}

engine::Task<> RoundStateSystem::ShowSurrender(ECamp camp) {
    co_await engine::Quiet(Battle->Display().ShowSurrenderBanner(camp));
    ShowResult();
}

engine::Task<> RoundStateSystem::OpenResultWindow() {
    while (_isEnding) co_await engine::NextFrame();
    if (Battle->Context.Type == CombatType::AutoChess)
        ShowWindowNamed("Settlement", {Battle->BattleState, CombatType::AutoChess});
    else
        ShowWindowNamed("BattleReport", {Battle->BattleState, CombatType::Main});
}

}   // namespace game::battle
