#pragma once

#include "battle/flow/MainBattleSystem.h"
#include "battle/flow/WavePlan.h"
#include "engine/math/Vector.h"

#include <vector>

namespace game::battle {

// One camp's side of the turn cycle. It counts the wait between turns in whole seconds, turns the side's heroes into a
// wave when MainBattle starts the turn, and notices when the board is empty. WaveSpawning.cpp holds the births.
class WaveSystem : public MainBattleSystem {
public:
    explicit WaveSystem(ECamp camp) : Camp(camp) {}

    void OnInit() override;
    engine::Task<> OnLoading() override;
    void OnBeginBattle() override;
    void OnBeginWave(ECamp camp) override;
    void OnEndWave(ECamp camp) override;
    void OnUpdate() override;

    void ReadyNextTurn();   // starts the wait
    void NextWave();        // ends it
    int RewardCoin();       // pays both sides the turn's silver, and returns the player's

    int GetCurrTurnNum() const { return _turn; }   // 0 before the first wave, and 1 during it
    int GetCoinAddNum() const;                     // what this turn will pay
    int GetWaveInterval() const;                   // the current wait in milliseconds
    bool IsWaveInProgress() const { return !WaitNextWave && !Done; }
    bool CheckMyTurn() const { return _isSelfTurn; }   // the wave has been started and not yet ended
    bool BeReady() const { return _beReady; }
    const BossEntry* BossOfTurn() const;   // null in a normal turn

    HeroEntity* GetHeroTemplate(int heroId, int quality) const;   // null until such a monster has been made

    const ECamp Camp;
    ESpawnType SpawnType = ESpawnType::One;
    WaveBossState IsBossWave = WaveBossState::Normal;
    bool Done = false;           // no wave is running, or all its monsters are gone
    bool WaitNextWave = false;   // between turns
    int WaveTimeCount = 0;       // seconds since the wave began
    std::vector<int> WaveDuationList;
    std::vector<SpawnMonsterInfo> SpawnInfos;
    std::vector<int> HeroInfos;   // id and star of each hero on the board when the wave began

    // Nothing in the game calls these yet.
    int CurrentTurnIndex() const { return _turn - 1; }   // 0 during the first wave
    int GetWinWaveCount() const { return _turn + 1; }    // 2 during the first wave
    void ClearWaveIndex() { _turn = 0; }
    bool IsEnableSelectSkill() const { return WaitNextWave; }
    LineUp GerHerosData(int campType) const { return Main().GetHeroPool(Camp, campType); }
    engine::OrderedMap<int, int> GetHeroMonsterMap() const;   // monster id to the Cid of its hero
    static engine::Task<> WaitTurn();                         // two seconds, or until the battle is left
    // Lets the heroes cast their summon skills, one birth interval apart.
    void DoSummonSkills(const std::vector<HeroEntity*>& heroes);
    virtual void ChangeSpawn() = 0;

protected:
    virtual std::shared_ptr<HeroData> GetTemplateData(int cid) const;

    std::vector<int> _waveIntervalList;   // seconds before each turn; the last serves all later ones

private:
    using Monsters = std::vector<engine::Ref<MonsterEntity>>;

    void CheckWave();
    std::vector<int> PlanWave();   // returns the quality thresholds
    void ShowWaveStart(const std::vector<int>& thresholds);
    void ProcessPlayerMonsterUIAnimation(const std::vector<int>& thresholds);
    engine::Task<> DoSummonSingle(engine::Ref<HeroEntity> hero, int delayMs);

    engine::Task<> SpawnWaveMonster();
    Monsters CreateAllMonstersForWave();
    MonsterEntity* CreateSingleMonster(const SpawnMonsterInfo& info);
    void UpdateAttribute(MonsterEntity& monster, int quality);
    void ApplyGrowth(MonsterEntity& monster) const;
    engine::Task<> SpawnMonstersWithAnimation(Monsters monsters);
    bool ShouldStopSpawning() const;
    engine::Task<> SpawnBoss(Monsters monsters, BossEntry entry);
    engine::Task<> BossPreShow(Monsters monsters, engine::Vector3 from, engine::Vector3 to);

    engine::Ticker _second{1};
    int _turn = 0;                 // the ended waits
    int _offsetTime = 0;           // milliseconds counted in the current wait
    int _monsterRefreshTime = 0;   // milliseconds between births
    int _defenseSuccessHpGrowth = 0;
    bool _hasSpawnWave = false;
    bool _isSelfTurn = false;
    bool _beReady = false;
    // By owner, since the top side changes in auto-chess, and then by hero id * 10 + quality.
    engine::OrderedMap<int, engine::OrderedMap<int, HeroEntity*>> _heroTemplates;
};

}   // namespace game::battle
