#include "battle/flow/SideWaveSystems.h"

#include "battle/board/OpponentSystem.h"
#include "battle/core/BattleHooks.h"
#include "data/DataManager.h"

namespace game::battle {

void HeroWaveSystem::OnInit() {
    WaveSystem::OnInit();
    if (!BattleHooks::Ins().CheckGuideCombatComplete()) _waveIntervalList.front() = 1;
}

void HeroWaveSystem::OnBeginBattle() {
    WaveSystem::OnBeginBattle();
    ResetTime();
}

void HeroWaveSystem::ChangeSpawn() {
    if (SpawnType < ESpawnType::One || SpawnType > ESpawnType::Four) return;
    SpawnType = SpawnType == ESpawnType::One ? ESpawnType::Four : ESpawnType(int(SpawnType) - 1);
}

bool HeroWaveSystem::CheckTurnTimeOut() const {
    return engine::Clock::FixedTime() - _turnTime > DataManager::GlobalInt("R7WaveCountDown");
}

void EnemyWaveSystem::ChangeSpawn() {
    SpawnType = ESpawnType(engine::SharedRandom().Range(int(ESpawnType::One), int(ESpawnType::Four) + 1));
}

// In a first battle the pool may hold fewer heroes than the line-up from which the wave is drawn.
std::shared_ptr<HeroData> EnemyWaveSystem::GetTemplateData(int cid) const {
    std::shared_ptr<HeroData> pooled = Main().Computer().GetHeroData(cid);
    return pooled ? pooled : WaveSystem::GetTemplateData(cid);
}

}   // namespace game::battle
