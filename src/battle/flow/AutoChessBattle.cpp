/*
 * Plays one unseen pairing at a time on a timer. CreateBattle resets the object, adds the systems
 * and begins; Tick then runs the clock to ID_DelayTime, draws a winner, pays both sides and stops
 * them. EachRoundOfBattleEnd turns the drawn result into lost hearts. SetOpponentEntity has to
 * come before CreateBattle, because Init hands each side's combatant to its system.
 */
#include "battle/flow/AutoChessBattle.h"

#include "battle/board/AutoOpponentSystem.h"
#include "battle/board/SideBattleSystems.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/OpponentEntity.h"
#include "battle/flow/TurnRows.h"
#include "engine/core/Clock.h"
#include "engine/math/Numbers.h"

#include <cmath>

namespace game::battle {
namespace {

constexpr BattleInfo sideBattleInfo = {CombatType::AutoChess, 1};
constexpr ECamp bothCamps[] = {ECamp::Player, ECamp::Opponent};

}   // namespace

void AutoChessBattle::SetOpponentEntity(int plyInsID, int oppInsID, bool setCaptain) {
    TwoSidedBattle::SetOpponentEntity(plyInsID, oppInsID, setCaptain);
    // Each system gets the hearts of the side it faces, not its own. Before the first CreateBattle
    // neither system has been added, so the null checks skip both.
    if (auto* top = GetSystem<AutoOpponentSystem>()) top->UpdateCaptainRate(Context.GetPlayerHp(BottomPlayerDataInsID));
    if (auto* bottom = GetSystem<AutoPlayerSystem>())
        bottom->UpdateCaptainRate(Context.GetPlayerHp(TopPlayerDataInsID));
}

void AutoChessBattle::CreateBattle() {
    // Reset must come before Init, since its Clear would drop the systems that Init adds.
    Reset();
    Init(sideBattleInfo);
    Spawn(*this, Loading());   // no system of a side battle waits
    BeginBattle();
    // Raised only after Init, which therefore sees 0 in the first pairing, while RewardCoin
    // already sees 1.
    ++_pairings;
}

void AutoChessBattle::Init(const BattleInfo& battleInfo) {
    AddSystem<AutoOpponentSystem>().SetOpponent(ECamp::Opponent, *GetCombatant(ECamp::Opponent));
    AddSystem<AutoPlayerSystem>().SetOpponent(ECamp::Player, *GetCombatant(ECamp::Player));
    BaseBattle::Init(battleInfo);
    // The starting silver is paid in this object's first pairing only.
    if (_pairings > 0) return;
    for (ECamp camp : bothCamps) GetPlayerEntity(camp)->SetLevelStartSilverCoin();
}

void AutoChessBattle::Tick() {
    // Once a result is drawn, nothing more runs until Reset clears the flag, so a pairing pays out
    // once.
    if (_resultDone) return;
    TwoSidedBattle::Tick();
    _waveTime += engine::Clock::Dt();
    if (_waveTime < ID_DelayTime) return;
    _resultDone = true;
    ProcessResult();
    RewardCoin();
    for (ECamp camp : bothCamps) GetPlayerEntity(camp)->ChangeWaveData();
    StopSides();
}

void AutoChessBattle::EachRoundOfBattleEnd() {
    // PlayerWin means the bottom side won; any other value costs the bottom side hearts.
    const bool hasBottomWon = _battleResultInfo.BattleResult == EBattleResultType::PlayerWin;
    DeductionHP(hasBottomWon ? ECamp::Opponent : ECamp::Player);
    for (ECamp camp : bothCamps)
        if (CaptainEntity* captain = GetCaptainEntity(camp)) captain->ChangeWave();
}

void AutoChessBattle::DestoryBattle() {
    // Keeps a later Tick from drawing a result or paying silver for a pairing that was broken off.
    _resultDone = true;
    StopSides();
    for (ECamp camp : bothCamps) ClearOpponentObjects(camp);
}

// Leaves _battleResultInfo and _pairings alone, as both must outlast a pairing.
void AutoChessBattle::Reset() {
    _resultDone = false;
    _waveTime = 0;
    BattleState = EBattleState::Battle;
    Clear();
    _mapSystem = nullptr;
    _heroOperateSystem = nullptr;
}

int AutoChessBattle::GetCups(ECamp camp) const { return GetCombatant(OtherCamp(camp))->Cup; }

LineUp AutoChessBattle::GetHeroPool(ECamp camp, int heroCamp) const {
    return OpponentSystem::Of(*this, camp)->GetHeros(heroCamp);
}

void AutoChessBattle::InitSystem() {
    _mapSystem = &AddSystem<AutoMapSystem>();
    AddSystem<AutoAISystem>();
    _heroOperateSystem = &AddSystem<AutoHeroOperateSystem>();
}

int AutoChessBattle::GetAtkPoint(int insID) const {
    // Half the range of an int, so that the two sides' points can be added.
    constexpr int64_t most = std::numeric_limits<int>::max() / 2;
    // Starting at 1 gives an empty board a point too, so the lower bound of the draw stays below
    // the sum of both sides. Heroes with 30 and 50 attack make 81.
    int64_t points = 1;
    for (const auto& [id, hero] : Entities().GetHeros(insID)) points += hero->GetAttValue(AttrType::BasicAtk);
    return int(std::clamp<int64_t>(points, 1, most));
}

// Both sides draw from the same range, and a tie goes to the top side.
void AutoChessBattle::ProcessResult() {
    const int bottom = GetAtkPoint(BottomPlayerDataInsID), top = GetAtkPoint(TopPlayerDataInsID);
    // With 81 and 41 points, both draws get the bounds 41 and 122.
    const int bottomDraw = engine::SharedRandom().Range(std::min(bottom, top), bottom + top);
    const int topDraw = engine::SharedRandom().Range(std::min(bottom, top), bottom + top);
    _battleResultInfo.BattleResult =
        bottomDraw > topDraw ? EBattleResultType::PlayerWin : EBattleResultType::OpponentWin;
}

// The top side's income factor applies to both, and halves round to the even number.
void AutoChessBattle::RewardCoin() {
    const float silver = float(GetTurnSilver(_pairings)) * TopPlayerEntity()->GetCoefficient();
    // A product of 2.5 pays 2, and 3.5 pays 4.
    for (ECamp camp : bothCamps) GetPlayerEntity(camp)->AddSilverCoin(engine::ToInt(std::nearbyint(silver)));
}

// The systems get no OnEndBattle.
void AutoChessBattle::StopSides() {
    // Can run twice for one pairing, from Tick and then from DestoryBattle. Both systems must
    // exist, so Init has to have run.
    GetSystem<AutoAISystem>()->DestoryBehavior();
    GetSystem<AutoHeroOperateSystem>()->FinishOperations();
    BattleState = EBattleState::End;
}

}   // namespace game::battle
