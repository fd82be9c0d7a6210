#pragma once

#include "battle/flow/WaveSystem.h"

namespace game::battle {

// The player's waves. Its clock decides when a turn starts.
class HeroWaveSystem final : public WaveSystem {
public:
    HeroWaveSystem() : WaveSystem(ECamp::Player) {}

    void OnInit() override;
    void OnBeginBattle() override;
    void ChangeSpawn() override;   // one kind fewer; after One comes Four

    void ResetTime() { _turnTime = engine::Clock::FixedTime(); }

    // Nothing in the game calls this yet.
    bool CheckTurnTimeOut() const;

private:
    double _turnTime = 0;   // when the turn began, on the physics clock
};

// The opponent's waves.
class EnemyWaveSystem final : public WaveSystem {
public:
    EnemyWaveSystem() : WaveSystem(ECamp::Opponent) {}

    void ChangeSpawn() override;   // at random

private:
    std::shared_ptr<HeroData> GetTemplateData(int cid) const override;
};

}   // namespace game::battle
