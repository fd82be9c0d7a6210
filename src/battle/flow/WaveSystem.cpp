/*
 * Drives one camp's cycle of wait and wave from a tick of one second. ReadyNextTurn opens a wait,
 * CheckWave counts it and calls NextWave at its end, and OnBeginWave then plans, shows and spawns
 * the wave. From there CheckWave watches for an empty board and sets Done. `_turn` ties the steps
 * together: it picks the length of the wait, the silver and the boss, and goes up only in
 * NextWave.
 */
#include "battle/flow/WaveSystem.h"

#include "battle/core/BattleDisplay.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/OpponentEntity.h"
#include "battle/flow/TurnRows.h"
#include "battle/flow/UISystem.h"
#include "battle/skill/SkillComponent.h"
#include "data/DataManager.h"
#include "data/hero/HeroData.h"
#include "engine/math/Numbers.h"
#include "engine/text/Parse.h"
#include "framework/table/Rows.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"

#include <algorithm>

namespace game::battle {
namespace {

constexpr int secondMs = 1000;
constexpr int aiWakeUpMs = 3000;   // into the wait

}   // namespace

void WaveSystem::OnInit() {
    _monsterRefreshTime = DataManager::GlobalInt("R7MonsterRefreshTime");
    _defenseSuccessHpGrowth = DataManager::GlobalInt("R7DefenseSuccessHpGrowth");
    const char* key = Battle->Context.Type == CombatType::AutoChess ? "R7AutoChessWaveTime" : "R7WaveTime";
    // One second more, so that a wait of 10 shows 10 down to 0.
    if (const GlobalCfg* waits = DataManager::GlobalCfgs().Get(key))
        for (std::string_view seconds : waits->Num[0])
            _waveIntervalList.push_back(engine::ParseInt(seconds).value_or(0) + 1);
    // GetWaveInterval reads the last entry, so the list must not stay empty.
    if (_waveIntervalList.empty()) _waveIntervalList.push_back(1);
}

void WaveSystem::OnBeginBattle() {
    ReadyNextTurn();
    _beReady = true;
}

void WaveSystem::OnBeginWave(ECamp camp) {
    // Both camps' turns are announced here, and this object handles only its own.
    if (camp != Camp) return;
    Done = false;
    WaveTimeCount = 0;
    _isSelfTurn = true;
    _hasSpawnWave = true;
    const std::vector<int> thresholds = PlanWave();
    // Must be settled before the next two steps, since the display and the making of the monsters
    // both depend on it. PlanWave comes earlier still, because it fills the SpawnInfos they read.
    IsBossWave = BossOfTurn() ? WaveBossState::BossShow : WaveBossState::Normal;
    ShowWaveStart(thresholds);
    Spawn(*this, SpawnWaveMonster());
}

void WaveSystem::OnEndWave(ECamp camp) {
    if (camp != Camp) return;
    _isSelfTurn = false;
    EffectManager::Ins()->ClearShareEffect();
}

void WaveSystem::OnUpdate() {
    // Outside a battle the ticker is not even asked, as the first test already returns.
    if (!Battle->InBattle() || !_second.Tick()) return;
    ++WaveTimeCount;
    CheckWave();
    if (Camp == ECamp::Player) Battle->Entities().TickMonsterTimeCD(1);   // those of both camps, so only once
}

void WaveSystem::ReadyNextTurn() {
    _offsetTime = 0;
    Done = true;
    WaitNextWave = true;
    _isSelfTurn = false;
}

void WaveSystem::NextWave() {
    _offsetTime = 0;
    WaitNextWave = false;
    // Keeps CheckWave from taking the still empty board for a beaten wave until OnBeginWave has
    // run.
    _hasSpawnWave = false;
    _isSelfTurn = false;
    _beReady = true;
    ++_turn;
    Done = false;
    // The first second of the wave is counted in full from here.
    _second.Restart();
}

int WaveSystem::RewardCoin() {
    const int silver = GetCoinAddNum();
    for (ECamp camp : {ECamp::Player, ECamp::Opponent}) Main().PaySilver(camp, silver);
    return silver;
}

int WaveSystem::GetCoinAddNum() const { return GetTurnSilver(_turn); }

int WaveSystem::GetWaveInterval() const {
    // With entries 11 and 21, turn 0 waits 11000 ms, and turn 1 and all later ones wait 21000 ms.
    return _waveIntervalList[std::min(size_t(_turn), _waveIntervalList.size() - 1)] * secondMs;
}

const BossEntry* WaveSystem::BossOfTurn() const {
    for (const BossEntry& boss : Battle->Context.BossID)
        if (boss.Turn == _turn) return &boss;
    return nullptr;
}

engine::OrderedMap<int, int> WaveSystem::GetHeroMonsterMap() const {
    engine::OrderedMap<int, int> heroByMonster;
    for (const auto& hero : GerHerosData(HeroCamp::SeaMonster))
        if (const auto* fight = FindRow<HeroFightCfg>(hero->Config()->HeroFightStarID))
            for (int monsterId : fight->SummonMonsterId) heroByMonster.Add(monsterId, hero->Cid);
    return heroByMonster;
}

engine::Task<> WaveSystem::WaitTurn() {
    co_await engine::Quiet(engine::Delay(2 * secondMs, TokenOf(CancelTokenType::Battlefield)));
}

void WaveSystem::DoSummonSkills(const std::vector<HeroEntity*>& heroes) {
    // With an interval of 200 ms, three heroes cast after 0, 200 and 400 ms.
    for (size_t i = 0; i < heroes.size(); ++i) Spawn(*this, DoSummonSingle(heroes[i], int(i) * _monsterRefreshTime));
}

std::shared_ptr<HeroData> WaveSystem::GetTemplateData(int cid) const {
    return Battle->GetCombatant(Camp)->GetHeroData(cid);
}

void WaveSystem::CheckWave() {
    _offsetTime += secondMs;
    if (!WaitNextWave) {
        // The monster count is asked for without a camp, so a wave is over only when the whole
        // registry is empty. Testing Done as well gives each wave a single entry in
        // WaveDuationList.
        if (!_hasSpawnWave || Done || Battle->Entities().GetMonsterNum() > 0) return;
        Done = true;
        WaveDuationList.push_back(WaveTimeCount);
        return;
    }
    // In the first battle the opponent's wait is longer, but the player's ends it for both.
    if (Camp == ECamp::Player) Battle->Display().SetTime((GetWaveInterval() - _offsetTime) / secondMs);
    // The count moves in steps of 1000, so equality is met exactly, and once in a wait.
    if (_offsetTime == aiWakeUpMs) Main().EnableAI(true);
    // With an entry of 11, the first tick shows (11000 - 1000) / 1000 = 10, and the eleventh shows
    // 0 and ends the wait.
    if (_offsetTime >= GetWaveInterval()) NextWave();
}

std::vector<int> WaveSystem::PlanWave() {
    HeroInfos.clear();
    std::vector<int> stars;
    for (const auto& [insID, hero] : Battle->Entities().GetHerosByCamp(Camp)) {
        // Stored flat in pairs: id, star, id, star. This happens in turn 0 too, although the stars
        // are dropped for it below.
        HeroInfos.insert(HeroInfos.end(), {hero->ID, hero->CurStar});
        stars.push_back(hero->CurStar);
    }

    LineUp kinds = Battle->GetCombatant(Camp)->GetHeroDataByCampType(HeroCamp::SeaMonster);
    // The tutorial starts the opponent's first wave before his first wait has ended. It is the smallest, of all kinds.
    if (_turn == 0)
        stars.clear();
    else
        kinds = WavePlan::DrawKinds(kinds, int(SpawnType));
    // Without stars the totals hold just the default number, all of the lowest quality.
    std::vector<int> thresholds = WavePlan::GetHeroQuality(stars, DataManager::GlobalInt("R7MonsterHeroRate"),
                                                           DataManager::GlobalInt("R7WaveDefaultMonsterNum"));
    // GetWaveMonsters makes nothing without kinds, so the counters drawn from these totals must
    // show nothing either.
    if (kinds.empty()) std::ranges::fill(thresholds, 0);
    SpawnInfos = WavePlan::GetWaveMonsters(WavePlan::OrderByPriority(kinds), thresholds);
    return thresholds;
}

void WaveSystem::ShowWaveStart(const std::vector<int>& thresholds) {
    const bool isNormal = IsBossWave == WaveBossState::Normal;
    if (isNormal) {
        Main().UI().SetMonsterCount(Camp, thresholds);
        Battle->Display().PlayMonsterInfoTS(false);
    }
    // The list appears when the flights from the player's heroes land, so without any it appears now.
    const bool hasFlights = !Battle->Entities().GetHerosByCamp(ECamp::Player).empty() && !SpawnInfos.empty();
    if (isNormal && Camp == ECamp::Player && !hasFlights) Battle->Display().ShowMonsterList(false);
    if (isNormal && Camp == ECamp::Player) ProcessPlayerMonsterUIAnimation(thresholds);
}

// Each hero sends one monster of his star to the wave's counter.
void WaveSystem::ProcessPlayerMonsterUIAnimation(const std::vector<int>& thresholds) {
    // A copy of the list, from which a hero is struck once he has sent his monster.
    std::vector<HeroEntity*> heroes = Battle->Entities().GetHerosByCamp(ECamp::Player).Values();
    for (const SpawnMonsterInfo& monster : SpawnInfos) {
        // Quality counts from 0 and stars from 1. With heroes of 1 and 3 stars and qualities 2, 2,
        // 0, 0, the first 2 and the first 0 fly, and the others find no hero left.
        const auto hero = std::ranges::find(heroes, monster.Quality + 1, &HeroEntity::CurStar);
        if (hero == heroes.end()) continue;
        Main().UI().MonsterFlyToUIAnim((*hero)->Position(), monster.Quality, thresholds);
        heroes.erase(hero);
    }
}

engine::Task<> WaveSystem::DoSummonSingle(engine::Ref<HeroEntity> hero, int delayMs) {
    if (delayMs > 0) co_await engine::Delay(delayMs, TokenOf(CancelTokenType::EnemyBorn));
    // The Ref shows whether the hero is still there after the delay.
    if (hero) SkillComponent::Of(*hero).DoSummonSkillAsync();
}

}   // namespace game::battle
