/*
 * Runs a battle by passing each of its events to its systems, in the order in which they were
 * added. Init has the derived class add the systems, and Clear drops them again. The state is set
 * before the hooks that belong to it, so a system that asks InBattle() inside a hook gets the new
 * answer. Wave, turn and battle endings guard each system separately; in the plain loops an
 * exception leaves the remaining systems uncalled.
 */
#include "battle/core/BaseBattle.h"

#include "battle/core/BattleDisplay.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"

namespace game::battle {
namespace {

std::string NextBattleID() {
    // An empty value counts as -1, so the first battle gets "0" and the next "1".
    static engine::PerRun<std::optional<int>> last;
    *last = last->value_or(-1) + 1;
    return std::to_string(**last);
}

void LogStep(std::string_view name) { engine::Log(engine::LogLevel::Log, name); }

// A fault in one system must not keep the others from their part of a turn, or the battle would never go on.
template <class Hook, class... Args>
void CallEach(const std::vector<SystemBase*>& systems, const char* step, Hook hook, Args... args) {
    // The arguments are passed on as copies and not moved, since the next system needs them too.
    for (SystemBase* system : systems) engine::CallGuarded(step, [&] { (system->*hook)(args...); });
}

}   // namespace

BaseBattle::BaseBattle(BattleContext& context) : Context(context), ID(NextBattleID()) {}

BaseBattle::~BaseBattle() = default;

void BaseBattle::SetBattleState(EBattleState state) {
    BattleState = state;
    // End, Win, Lose and Tie lead on to the end hooks; Init, Battle and Pause only change the
    // state.
    if (IsFinished()) EndBattle(state);
}

std::string BaseBattle::GetDescription() const {
    return "Battle:" + ID + " " + std::to_string(BottomPlayerDataInsID) + " - " + std::to_string(TopPlayerDataInsID);
}

LineUp* BaseBattle::GetHeros(ECamp camp) const {
    Opponent* combatant = GetCombatant(camp);
    return combatant ? &combatant->DressHeros : nullptr;
}

CaptainEntity* BaseBattle::GetCaptainEntity(int insID) const {
    // The id is checked first because the choice below would take any unknown id for the
    // opponent's.
    if (HasSide(insID)) return GetCaptainEntity(insID == BottomPlayerDataInsID ? ECamp::Player : ECamp::Opponent);
    engine::Log(engine::LogLevel::Error, "This BaseBattle Have No This InsID!");
    return nullptr;
}

// A side battle gets a display that does nothing, so callers needn't ask which battle they are in.
BattleDisplay& BaseBattle::Display() const { return IsDisplayer() ? Context.Display() : BattleDisplay::Nothing(); }

BattleListener& BaseBattle::Listener() {
    static BattleListener nobody;
    return nobody;
}

void BaseBattle::CalKillCount() {
    // The count is back at 0 before the event goes out, so kills added by a listener count towards
    // the next report.
    ZaveDedi::EventMgr().Send(EventConfig::OnKillMonster, {.Num = std::exchange(_curKillCount, 0)});
}

void BaseBattle::Init(const BattleInfo& battleInfo) {
    // Data and state are in place before InitSystem, because a system's OnAdded runs as soon as it
    // is added. The state is then set again through the virtual call, now with the systems
    // present. All of them exist before the first OnInit, so there one can look up another.
    BattleData = battleInfo;
    BattleState = EBattleState::Init;
    InitSystem();
    SetBattleState(EBattleState::Init);
    for (SystemBase* system : _systemOrder) system->OnInit();
}

engine::Task<> BaseBattle::Loading() {
    // Systems load one after another. The loop goes by index because a system added during a wait
    // may move the vector's storage, which would break an iterator; such a system is loaded as
    // well.
    for (size_t i = 0; i < _systemOrder.size(); ++i) co_await _systemOrder[i]->OnLoading();
}

void BaseBattle::LoadingFinished() {
    for (SystemBase* system : _systemOrder) system->OnLoadingFinished();
}

void BaseBattle::EnterBattle() {
    for (SystemBase* system : _systemOrder) system->OnEnterBattle();
}

void BaseBattle::BeginBattle() {
    SetBattleState(EBattleState::Battle);
    for (SystemBase* system : _systemOrder) system->OnBeginBattle();
}

void BaseBattle::BeginWave(ECamp camp) {
    SetBattleState(EBattleState::Battle);
    CallEach(_systemOrder, "the beginning of a wave", &SystemBase::OnBeginWave, camp);
    LogStep("BeginWave");
}

void BaseBattle::EndWave(ECamp camp) {
    CallEach(_systemOrder, "the end of a wave", &SystemBase::OnEndWave, camp);
    LogStep("EndWave");
}

void BaseBattle::EndTurn() { CallEach(_systemOrder, "the end of a turn", &SystemBase::OnEndTurn); }

void BaseBattle::HeroCreated(CombatEntity& hero) {
    for (SystemBase* system : _systemOrder) system->OnHeroCreated(hero);
    LogStep("HeroCreated");
}

void BaseBattle::EndBattle(EBattleState state) {
    // Sets the field directly, since SetBattleState would call back into this method without end.
    BattleState = state;
    CallEach(_systemOrder, "the end of the battle", &SystemBase::OnEndBattle, state);
    LogStep("EndBattle");
}

void BaseBattle::Tick() {
    // Runs in every state, paused and finished ones included.
    for (SystemBase* system : _systemOrder) system->OnUpdate();
}

void BaseBattle::PhysicsTick() {
    for (SystemBase* system : _systemOrder) system->OnFixUpdate();
}

// Takes over the system, which is destroyed on return. It leaves the order first, so that no later
// hook reaches it, and its tasks end before OnDispose. Null means that nothing was removed.
void BaseBattle::DisposeSystem(std::unique_ptr<SystemBase> system) {
    if (!system) return;
    std::erase(_systemOrder, system.get());
    system->Renew();
    system->OnDispose();
}

void BaseBattle::Clear() {
    // A system's Life is its base class and would end only after its members.
    for (SystemBase* system : _systemOrder) system->Renew();
    // A second loop, so that no system's tasks are still running when the first one is disposed
    // of. All systems still exist during these calls.
    for (SystemBase* system : _systemOrder) system->OnDispose();
    // The order holds plain pointers to what the next line destroys, so it is emptied first.
    _systemOrder.clear();
    _allSystems.clear();
}

void BaseBattle::OnDispose() {
    // The battle's own tasks may use the systems and therefore end before them.
    Renew();
    Clear();
}

void BaseBattle::HeroCombine(CombatEntity& hero) {
    for (SystemBase* system : _systemOrder) system->OnHeroCombine(hero);
    LogStep("HeroCombine");
}

void BaseBattle::HeroSell(CombatEntity& hero) {
    for (SystemBase* system : _systemOrder) system->OnHeroSell(hero);
    LogStep("HeroSell");
}

void BaseBattle::PauseBattle() {
    // Pause isn't a final state, so this doesn't end the battle, but InBattle() is false from here
    // on.
    SetBattleState(EBattleState::Pause);
    for (SystemBase* system : _systemOrder) system->OnPauseBattle();
    LogStep("PauseBattle");
}

void BaseBattle::UnPauseBattle() {
    SetBattleState(EBattleState::Battle);
    for (SystemBase* system : _systemOrder) system->OnUnPauseBattle();
    LogStep("UnPauseBattle");
}

}   // namespace game::battle
