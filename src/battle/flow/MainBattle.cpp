/*
 * Runs the watched battle from its first wave to the settlement. Tick regularly lets
 * CheckWaveSystem see whether a turn may start; PlayTurn then runs as a coroutine that starts both
 * waves, waits until a side is done, readies the next turn and pays the silver. The flags
 * `_isInBattle`, `_isTurnRunning` and `_hasEnded` keep turns from overlapping and the end from
 * being settled twice. The systems made by InitSystem do the detailed work, and many methods only
 * forward to them, so InitSystem must run before those are called.
 */
#include "battle/flow/MainBattle.h"

#include "battle/board/AISystem.h"
#include "battle/board/HeroOperateSystem.h"
#include "battle/board/MapSystem.h"
#include "battle/board/OpponentSystem.h"
#include "battle/core/BattleDisplay.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/core/TableDraws.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/buff/BuffDefine.h"
#include "battle/flow/BattleManager.h"
#include "battle/flow/BattleRecords.h"
#include "battle/flow/LoadBattleSystem.h"
#include "battle/flow/RoundStateSystem.h"
#include "battle/flow/SideWaveSystems.h"
#include "battle/flow/UISystem.h"
#include "data/DataManager.h"
#include "data/blocks/LevelData.h"
#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "engine/core/Errors.h"
#include "engine/text/Parse.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/log/Debugger.h"
#include "framework/sound/SoundManager.h"
#include "framework/table/Rows.h"
#include "framework/ui/UIManager.h"
#include "net/MatchDataManager.h"
#include "tables/ArenaRankCfg.h"
#include "tables/HatchMonsterTypeCfg.h"
#include "tables/XLevelCfg.h"

namespace game::battle {
namespace {

using engine::Log;
using engine::LogLevel;

constexpr int autoChessBattleId = 999;
constexpr int captainSkillGuideId = GameConfig::Guide::Guide141;

int LadderLevel(const engine::Args& args) {
    if (args.size() < 2) Debugger::LogError(LogKey::LE, "主线战斗关卡数据未传入");
    // The first argument is the combat type, the second the level. Without a second one the error
    // is logged and the player's current level is used. An id without a row throws here, before
    // the battle is set up with it.
    const int levelId = engine::Arg<int>(args, 1, GetData<LevelData>().CurrentLevel);
    if (!FindRow<XLevelCfg>(levelId)) throw std::runtime_error("XLevelCfg has no row " + std::to_string(levelId));
    return levelId;
}

ESpawnType MatchSpawnType() {
    MatchDataManager& match = MatchDataManager::Ins();
    // The type is drawn only if the match has none yet, so one that is already set is kept. Should
    // there be none even after the refresh, Four is used.
    if (!match.HatchMonsterType) match.RefreshHatchMonsterType();
    return match.HatchMonsterType ? ESpawnType(match.HatchMonsterType->ID) : ESpawnType::Four;
}

// A game of auto-chess also ends as won for a player who was knocked out, so his music follows his place: the upper
// half of the lobby celebrates.
void PlayResultMusic(BattleContext& context, EBattleState state) {
    if (state != EBattleState::Win && state != EBattleState::Lose) return;
    const Opponent& player = context.PlayerData;
    const int sides = int(context.Opponents.GetOpponents().size()) + 1;
    // With 7 opponents there are 8 sides, so places 1 to 4 celebrate. With 6 there are 7 sides,
    // and 7 / 2 = 3 leaves places 1 to 3. A player whose State() holds celebrates a win at any
    // place.
    const bool isVictory = state == EBattleState::Win && (player.State() || player.BattleRank <= sides / 2);
    SoundManager::Ins().PlayBgm(isVictory ? SoundNameDefine::BattleVictory : SoundNameDefine::BattleLost, false);
}

}   // namespace

int MainBattle::PlayerCup() { return GetData<PlayerDB>().CupNum; }

void MainBattle::CreateBattle(const engine::Args& args) {
    if (args.empty()) return;
    // Auto-chess gets a fixed id, and LadderLevel, which needs an existing level row, is not
    // evaluated for it.
    Init({CombatType::Main, Context.Type == CombatType::AutoChess ? autoChessBattleId : LadderLevel(args)});
}

void MainBattle::Init(const BattleInfo& battleInfo) {
    BaseBattle::Init(battleInfo);
    MainLevelWaveId = GetData<LevelData>().MaxLayer;
    // Must be set before the next line, because GetMonsterHpCorrection compares it with the
    // player's current level.
    MainLevelId = battleInfo.BattleId;
    MonsterHpCorrection = GetMonsterHpCorrection();
}

void MainBattle::SetBattleState(EBattleState state) {
    BaseBattle::SetBattleState(state);
    Log(LogLevel::Log, "主线战斗状态：", state);
}

void MainBattle::EnterBattle() {
    BaseBattle::EnterBattle();
    Display().SetTimeCommEnable(true);
    _isInBattle = true;
}

void MainBattle::BeginWave(ECamp camp) {
    BaseBattle::BeginWave(camp);
    SoundManager::Ins().PlayEft(SoundNameDefine::WaveStart);
    Log(LogLevel::Log, "战斗开始第", GetCurrTurnNum(), "波");
}

void MainBattle::EndTurn() {
    TwoSidedBattle::EndTurn();
    // The computer opponent rests until the wait for the next turn is over.
    EnableAI(false);
    GetSystem<MapSystem>()->RoundResetFloorBlocks();
}

void MainBattle::EndBattle(EBattleState state) {
    // The first call decides the result. A later one, even with another state, changes nothing, so
    // trophies and losses are counted once.
    if (std::exchange(_hasEnded, true)) return;
    BaseBattle::EndBattle(state);
    if (EffectManager* effects = EffectManager::Ins()) effects->ClearShareEffect();
    Entities().StopAllAnimation();
    if (Context.Type == CombatType::Main) SettleLadderBattle(state);
    PlayResultMusic(Context, state);
    // From here on CheckWaveSystem starts no further turn.
    _isInBattle = false;
    if (IsFinished()) CalKillCount();
}

void MainBattle::Tick() {
    BaseBattle::Tick();
    _waveTime += engine::Clock::Dt();
    // The ticker stands first in the condition, so it advances in each frame, whatever the waves
    // are doing.
    if (_turnCheck.Tick() && _heroWaveSystem->BeReady() && !_heroWaveSystem->WaitNextWave) CheckWaveSystem();
}

void MainBattle::CheckWaveSystem() {
    if (IsFinished() || !_isInBattle || _isTurnRunning || Entities().GetMonsterNum() > 0) return;
    if (Manager.IsChangingOpponent()) return;
    BeginTurn();
    // The first pass only readies the waves. It leaves `_isTurnRunning` false, so that a later
    // check can go on to PlayTurn.
    if (std::exchange(_firstWaveSpawn, false))
        ReadyFirstTurn();
    else
        Spawn(*this, PlayTurn());
}

void MainBattle::GMEndWave() {
    if (!InBattle() || _isTurnRunning) return;
    _heroWaveSystem->NextWave();
    _enemyWaveSystem->NextWave();
    // The skipped wait would have done these.
    Display().SetTime(0);
    EnableAI(true);
}

WaveSystem& MainBattle::Waves(ECamp camp) const {
    // Each camp other than Player gets the enemy waves. The pointers are not checked, so this
    // works only after InitSystem.
    if (camp == ECamp::Player) return *_heroWaveSystem;
    return *_enemyWaveSystem;
}

LineUp MainBattle::GetHeroPool(ECamp camp, int heroCamp) const {
    return camp == ECamp::Player ? Context.GetHeroData(BottomPlayerDataInsID, heroCamp)
                                 : _opponentSystem->GetHeros(heroCamp);
}

int MainBattle::GetCups(ECamp camp) const {
    return camp == ECamp::Player ? PlayerCup() : ShownOpponent::Ins().OpponentCup;
}

int MainBattle::GetReplacePrice(int synthesisLv) const { return _heroOperateSystem->GetReplacePrice(synthesisLv); }

int MainBattle::GetHeroSynthesisNumb() const { return DataManager::GlobalInt("R7SynthesisNumb"); }

// Can be asked before InitSystem has made the wave systems, and then gives 0.
int MainBattle::GetCurrTurnNum() const { return _heroWaveSystem ? _heroWaveSystem->GetCurrTurnNum() : 0; }

bool MainBattle::IsWaveInProgress(ECamp camp) const { return Waves(camp).IsWaveInProgress(); }

bool MainBattle::IsSelfTurn(ECamp camp) const { return Waves(camp).CheckMyTurn(); }

bool MainBattle::CheckHurt(ECamp camp) const { return _roundStateSystem->CheckHurt(camp); }

bool MainBattle::CheckOpponentBehurt() const { return _roundStateSystem->CheckOpponentBehurt(); }

void MainBattle::Surrender(ECamp camp) { _roundStateSystem->Surrender(camp); }

HeroEntity* MainBattle::GetHeroTemplate(ECamp camp, int heroId, int quality) const {
    return Waves(camp).GetHeroTemplate(heroId, quality);
}

BattleResultInfo MainBattle::GetBattleResult() const {
    // A side that was hurt has lost the round. Both can be hurt, which gives BothLose, or neither,
    // which gives BothWin.
    const bool isEnemyHurt = CheckHurt(ECamp::Opponent);
    if (CheckHurt(ECamp::Player)) return {isEnemyHurt ? EBattleResultType::BothLose : EBattleResultType::OpponentWin};
    return {isEnemyHurt ? EBattleResultType::PlayerWin : EBattleResultType::BothWin};
}

void MainBattle::EachRoundOfBattleEnd() {
    TwoSidedBattle::EachRoundOfBattleEnd();
    const auto loseHearts = [this](ECamp camp) {
        // DeductionHP is called only for a side that was hurt, so a side that held out keeps its
        // hearts. The captain shows the hit only if hearts were really taken.
        const bool hasLost = CheckHurt(camp) && DeductionHP(camp) > 0;
        if (CaptainEntity* captain = hasLost ? GetCaptainEntity(camp) : nullptr) captain->SetHit();
        return hasLost;
    };
    loseHearts(ECamp::Opponent);
    AnnounceTurnResult(loseHearts(ECamp::Player));
}

void MainBattle::AnnounceTurnResult(bool didPlayerLoseHearts) {
    const bool isPlayerHurt = CheckHurt(ECamp::Player), isEnemyHurt = CheckHurt(ECamp::Opponent);
    ERoundDefensive kind = isEnemyHurt ? ERoundDefensive::OpponentFail : ERoundDefensive::AllSuccess;
    // The player's hurt overrides the value chosen above: both hurt gives AllFail, the player
    // alone PlayerFail. Only AllSuccess, with nobody hurt, raises DefenseSuccessfulTimes.
    if (isPlayerHurt) kind = isEnemyHurt ? ERoundDefensive::AllFail : ERoundDefensive::PlayerFail;
    if (kind == ERoundDefensive::AllSuccess) ++DefenseSuccessfulTimes;
    // The second argument is false in one case only: the player was hurt but lost no hearts.
    Display().ShowRoundBannerReward(kind, !isPlayerHurt || didPlayerLoseHearts, _turnSilver);
    _opponentSystem->UpdateCaptainRate(!isEnemyHurt);
}

void MainBattle::LoseByDeath() {
    // The result opens only if GameOver returns true.
    if (_roundStateSystem->GameOver(EBattleState::Lose)) _roundStateSystem->ShowResult();
}

void MainBattle::CreateFirstMonsterWhenOppOneBlood() {
    const BattleHooks& guide = BattleHooks::Ins();
    if (guide.CheckGuideCombatComplete()) return;
    if (CaptainEntity* captain = GetCaptainEntity(ECamp::Player)) captain->SetCanCaptainSkill();
    // The clock stops only if the guide's step is really started; the captain's skill was enabled
    // before that in either case.
    if (guide.CheckAndDoGuide(captainSkillGuideId)) Context.RefreshTimeSpeed(TimeSpeedState::Pause);
}

std::tuple<std::string_view, int, int> MainBattle::GetBattleInfo() const {
    return {"main", MainLevelId, GetCurrTurnNum() + 1};
}

bool MainBattle::CheckTurnTimeOut() const { return _heroWaveSystem->CheckTurnTimeOut(); }

void MainBattle::OnHeroDeath() {
    Context.RefreshTimeSpeed(TimeSpeedState::Pause);
    Entities().StopAllAnimation();
    if (!IsCanRelive()) return LoseByDeath();
    // The window may still be open when the battle is gone. Its callbacks therefore hold a
    // reference that they can test, instead of a bare `this`.
    const engine::Ref<MainBattle> battle = *this;
    const engine::Callback<void()> relive = [battle] {
        if (battle) battle->HeroRelive();
    };
    const engine::Callback<void()> close = [battle] {
        if (battle) battle->LoseByDeath();
    };
    ZaveDedi::UIMgr().ShowWindowWithName("XRelive", {relive, close, false});
}

void MainBattle::HeroRelive() {
    // The answer may come after the battle has ended by another way, and a finished battle must
    // not return to the Battle state.
    if (IsFinished()) return;
    SetBattleState(EBattleState::Battle);
    // Undoes the pause that OnHeroDeath set before it opened the window.
    Context.RefreshTimeSpeed(TimeSpeedState::Combat);
    Entities().Player->AddResurrectSilverCoin();
    Entities().ReleaseAllMonster();
    Entities().OnDestroyHeros();
}

int MainBattle::GetDifficultyLevel() {
    const WeightRows strategies = RankTool::GetMainRank(PlayerCup())->AIStrategy;
    const int count = int(strategies.size());
    // Rows are dropped from the end, but one is kept: of 5 rows, 2 losses leave the first 3, and 7
    // losses leave 1. The outer min matters for an empty list, where the 1 would otherwise reach
    // beyond its end.
    const int kept = std::min(std::max(count - GetData<PlayerDB>().CombatFailCount, 1), count);
    return DrawId({strategies.begin(), size_t(kept)});
}

void MainBattle::InitSystem() {
    _mapSystem = &AddSystem<MapSystem>();
    _uiSystem = &AddSystem<UISystem>();
    AddSystem<LoadBattleSystem>();
    _heroOperateSystem = &AddSystem<HeroOperateSystem>();
    _heroWaveSystem = &AddSystem<HeroWaveSystem>();
    _enemyWaveSystem = &AddSystem<EnemyWaveSystem>();
    // Both sides get the same spawn type, so they face the same kind of waves.
    _heroWaveSystem->SpawnType = _enemyWaveSystem->SpawnType = MatchSpawnType();
    AddSystem<AISystem>();
    _roundStateSystem = &AddSystem<RoundStateSystem>();
    _opponentSystem = &AddSystem<OpponentSystem>();
}

// The rows of "DynamicDifficulty" are [losses in a row, reduction in 1/10,000], ascending.
float MainBattle::GetMonsterHpCorrection() const {
    const LevelData& level = GetData<LevelData>();
    const GlobalCfg* steps = DataManager::GlobalCfgs().Get("DynamicDifficulty");
    // Monsters keep their full health without a table, without losses, or on a level other than
    // the current one, since the losses belong to that one.
    if (!steps || level.MainFailTimes == 0 || MainLevelId != level.CurrentLevel) return 1;
    float correction = 1;
    // The last row whose threshold is reached counts, which is why the order matters. With rows
    // [2, 500] and [4, 1000], 3 losses give (10000 - 500) / 10000 = 0.95 and stop at the second
    // row, while 1 loss leaves 1. A threshold that cannot be parsed counts as 0 and so applies,
    // and such a reduction gives 1.
    for (const auto& step : steps->Num) {
        if (engine::ParseInt(step[0]).value_or(0) > level.MainFailTimes) break;
        correction = float(GameConfig::PERCENT_W - engine::ParseInt(step[1]).value_or(0)) / GameConfig::PERCENT_W;
    }
    return correction;
}

std::array<WaveSystem*, 2> MainBattle::WaveSystems() const { return {_enemyWaveSystem, _heroWaveSystem}; }

void MainBattle::BeginTurn() {
    // Checks may come repeatedly for the same turn number, as around ReadyFirstTurn, but the
    // banner appears once. The initial -1 lets the first turn be announced.
    if (std::exchange(_bannerTurn, GetCurrTurnNum()) != GetCurrTurnNum()) Display().ShowRoundBannerStart();
}

// The first waves start with the next check.
void MainBattle::ReadyFirstTurn() {
    for (WaveSystem* waves : WaveSystems()) {
        waves->ReadyNextTurn();
        // Tick does not reach CheckWaveSystem while the hero waves have this flag set.
        waves->WaitNextWave = false;
    }
    Display().SetWave(GetCurrTurnNum());
    EnableAI(true);
    _heroWaveSystem->ResetTime();
}

// The next turn comes also after a fault in this one.
engine::Task<> MainBattle::PlayTurn() {
    // Set before the first wait, so that no check can start a second turn while this one is
    // suspended.
    _isTurnRunning = true;
    engine::CallGuarded("the beginning of a turn", [this] { StartWaves(); });

    // One finished side is enough to end the turn for both.
    const auto isOver = [this] { return _heroWaveSystem->Done || _enemyWaveSystem->Done; };
    co_await engine::Until(isOver, TokenOf(CancelTokenType::Battlefield));
    // Leaves `_isTurnRunning` set and skips the silver and EndTurn, as no turn follows a finished
    // battle.
    if (IsFinished()) co_return;

    for (WaveSystem* waves : WaveSystems()) {
        EndWave(waves->Camp);
        waves->ReadyNextTurn();
        engine::CallGuarded("the end of a wave's buffs",
                            [waves] { SkillConditionLogic::Ins().RemoveBuff(EBuffRemoveType::WaveEnd, waves->Camp); });
    }
    // Cleared before the silver and EndTurn, so that a fault in either cannot block the next turn.
    _isTurnRunning = false;
    engine::CallGuarded("the silver of a turn", [this] { _turnSilver = _heroWaveSystem->RewardCoin(); });
    EndTurn();
    // EndTurn may have finished the battle, so this is asked again.
    if (!IsFinished()) Display().SetWave(GetCurrTurnNum() + 1);   // the countdown names the turn to come
    _heroWaveSystem->ResetTime();
}

void MainBattle::StartWaves() {
    for (WaveSystem* waves : WaveSystems()) {
        waves->WaitNextWave = false;
        BeginWave(waves->Camp);
    }
    Display().SetWave(GetCurrTurnNum());
}

void MainBattle::SettleLadderBattle(EBattleState state) {
    // Comes before the records, which are handed the whole battle and can then find CupChange
    // filled in.
    CupChange = CupSettlement(state, GetCups(ECamp::Opponent));
    // Saved together with the trophies, since the player may quit before the settlement opens.
    GetData<LevelData>().UnpaidResult = int(state);
    TABattle(*this, state);
    UpdateCombatRecords(*this, state);
    auto& failTimes = GetData<LevelData>().MainFailTimes;
    // A win ends the row of losses and a loss extends it; other results leave it alone.
    // GetMonsterHpCorrection reads this number when a later battle is set up.
    if (state == EBattleState::Win) failTimes = 0;
    if (state != EBattleState::Lose) return;
    // Raised before the event goes out, so its listeners see the new count.
    failTimes += 1;
    ZaveDedi::EventMgr().Send(EventConfig::OnCombatFail);
}

void MainBattle::OnMonsterArrive(MonsterEntity& monster, bool terminal) {
    _roundStateSystem->OnMonsterArrive(monster, terminal);
}

void MainBattle::OnMonsterDie(MonsterEntity& monster) { _roundStateSystem->OnMonsterDie(monster); }

void MainBattle::UpdateMonsterHP(ECamp camp) { _uiSystem->UpdateMonsterHP(camp); }

void MainBattle::OnUpgradeOfferChanged() {
    // The offer can change before InitSystem has made the UI, and is then ignored.
    if (!_uiSystem) return;
    _uiSystem->UpdateUpLvCost();
    TakeFreeCaptainLevel();
}

void MainBattle::TakeFreeCaptainLevel() {
    PlayerEntity* player = Entities().Player;
    // A level that costs 0 is taken at once, without the player asking for it. Before the player's
    // entity exists and after the end of the battle nothing is taken.
    if (player && !IsFinished() && player->GetUpCaptainNextLvPrice().Price == 0) player->DOUpCaptainLevel(true);
}

}   // namespace game::battle
