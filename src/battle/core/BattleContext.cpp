/*
 * Gives battle code one place to reach the current battle, its combatants and the display, and
 * controls the speed of time. The lookups answer with null, 0 or an empty value when there is no
 * battle or no such combatant. Pauses share one state and one change counter, by which a timed
 * pause sees whether it may still resume the game.
 */
#include "battle/core/BattleContext.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleDisplay.h"
#include "engine/core/Clock.h"
#include "engine/core/task/Wait.h"

namespace game::battle {

// One draw from the shared generator seeds a separate one, so later draws from the shared one
// don't shift the battle's own sequence.
BattleContext::BattleContext(CombatType type) : Type(type), CommRandom(engine::SharedRandom().Bits()) {
    _current = this;
}

BattleContext::~BattleContext() {
    // If a newer context has already taken over, it stays the current one.
    if (_current == this) _current = nullptr;
}

BaseBattle* BattleContext::GetBattle(int insID) const { return _battle && _battle->HasSide(insID) ? _battle : nullptr; }

bool BattleContext::IsFinished() const { return !_battle || _battle->IsFinished(); }

// The window reference tells whether the display may still be used; the plain pointer can't.
BattleDisplay& BattleContext::Display() const { return _displayWindow ? *_display : BattleDisplay::Nothing(); }

EBattleState BattleContext::GetBattleState() const { return _battle ? _battle->BattleState : EBattleState::None; }

void BattleContext::SetDisplay(BattleDisplay& display, engine::Referable& window) {
    _display = &display;
    _displayWindow = window;
}

Opponent* BattleContext::GetOpponentData() { return _battle ? _battle->GetCombatant(ECamp::Opponent) : nullptr; }

LineUp BattleContext::GetHeroData(int playerInsID, int heroCamp) {
    const Opponent* combatant = GetOpponentDataByInsID(playerInsID);
    return combatant ? combatant->GetHeroDataByCampType(heroCamp) : LineUp();
}

std::shared_ptr<HeroData> BattleContext::GetHeroDataByCid(int playerInsID, int cid) {
    const Opponent* combatant = GetOpponentDataByInsID(playerInsID);
    return combatant ? combatant->GetHeroData(cid) : nullptr;
}

int BattleContext::GetPlayerHp(int playerInsID) {
    const Opponent* combatant = GetOpponentDataByInsID(playerInsID);
    return combatant ? combatant->HP : 0;
}

void BattleContext::RefreshTimeSpeed(TimeSpeedState state) {
    // Counts every call, even one that sets the same state again, so that PauseFor notices it.
    ++_timeSpeedChanges;
    _timeSpeed = state;
    engine::Clock::SetTimeScale(state == TimeSpeedState::Pause ? 0.f : 1.f);
}

engine::Task<> BattleContext::PauseFor(int ms) {
    const bool isMine = _timeSpeed != TimeSpeedState::Pause;
    if (isMine) RefreshTimeSpeed(TimeSpeedState::Pause);
    // Read after its own change: if that made the count 5 and somebody else's call makes it 6
    // during the wait, the game isn't resumed here.
    const int changes = _timeSpeedChanges;
    // Real time is needed, as game time stands still at scale 0.
    co_await engine::DelayReal(ms);
    if (isMine && _timeSpeedChanges == changes) RefreshTimeSpeed(TimeSpeedState::Default);
}

int BattleContext::GetCurrWaveNum() const { return _battle ? _battle->GetCurrTurnNum() : 0; }

}   // namespace game::battle
