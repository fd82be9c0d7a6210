#include "battle/flow/TwoSidedBattle.h"

#include "battle/board/AISystem.h"
#include "battle/core/BattleDisplay.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/OpponentEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/drop/DropItemNew.h"
#include "battle/flow/BattleManager.h"
#include "battle/skill/TargetFactory.h"
#include "data/DataManager.h"
#include "engine/math/Numbers.h"

namespace game::battle {

TwoSidedBattle::TwoSidedBattle(BattleManager& manager)
    : BaseBattle(manager), Manager(manager), _targetFactory(std::make_unique<TargetFactory>(*this)) {}

TwoSidedBattle::~TwoSidedBattle() = default;

OpponentEntity* TwoSidedBattle::TopPlayerEntity() const { return Entities().Opponents.Get(TopPlayerDataInsID); }

CaptainEntity* TwoSidedBattle::GetCaptainEntity(ECamp camp) const { return Entities().FindCaptain(GetInsID(camp)); }

void TwoSidedBattle::EndTurn() {
    BaseBattle::EndTurn();
    CaptainEndTurn();
    DropItemEndTurn();
}

void TwoSidedBattle::SetOpponentEntity(int plyInsID, int oppInsID, bool setCaptain) {
    const auto bringCaptain = [&](ECamp camp, bool show) {
        CaptainEntity* captain = setCaptain ? GetCaptainEntity(camp) : nullptr;
        if (captain) captain->SetBattle(*this, show);
    };
    // Both ids first: a captain takes his camp from them.
    if (oppInsID != 0) TopPlayerDataInsID = oppInsID;
    if (plyInsID != 0) BottomPlayerDataInsID = plyInsID;
    if (oppInsID != 0) bringCaptain(ECamp::Opponent, false);
    if (plyInsID != 0) bringCaptain(ECamp::Player, IsDisplayer());
    for (ECamp camp : {ECamp::Player, ECamp::Opponent})
        if (PlayerEntity* side = GetPlayerEntity(camp)) side->Camp = camp;
}

void TwoSidedBattle::EachRoundOfBattleEnd() { EnableAI(false); }

void TwoSidedBattle::ClearOpponentObjects(ECamp camp) { GetMapSystem()->GetTileBlocksByCamp(camp).Clear(); }

void TwoSidedBattle::OrganizeTheBattlefield(std::span<HeroEntity* const> heroes, ECamp camp, bool visible) {
    if (heroes.empty()) return;
    EnableAI(true);
    GetMapSystem()->GetTileBlocksByCamp(camp).RestoreHerosLocation(heroes, visible);
}

int TwoSidedBattle::GetFinalDamage(ECamp hurt) const {
    if (!GetCombatant(hurt)->State() || GetPlayerEntity(hurt)->ImmuneTimes > 0) return 0;
    return 1 + Context.Cards().GetDamageAddition(GetInsID(OtherCamp(hurt)));
}

int TwoSidedBattle::DeductionHP(ECamp hurt) {
    Opponent& side = *GetCombatant(hurt);
    if (!side.State()) return 0;   // the ghost that evens a lobby's numbers
    const int hearts = GetFinalDamage(hurt);
    if (hearts == 0) {
        --GetPlayerEntity(hurt)->ImmuneTimes;
        return 0;
    }
    side.HP = std::max(side.HP - hearts, 0);
    PaySilver(hurt, DataManager::GlobalInt("R7InjuryGetSilver"));
    if (!side.State()) Manager.AIDead(side.InsID);
    return hearts;
}

void TwoSidedBattle::PaySilver(ECamp camp, int silver) {
    PlayerEntity& side = *GetPlayerEntity(camp);
    if (camp != ECamp::Player) return side.AddSilverCoin(engine::ToInt(side.GetCoefficient() * float(silver)));
    side.AddSilverCoin(silver);
    Display().CoinIncreaseAnim(camp, silver);
}

void TwoSidedBattle::EnableAI(bool isEnabled) {
    if (AISystem* ai = GetSystem<AISystem>()) ai->EnableAI(isEnabled && !Manager.IsChangingOpponent());
}

void TwoSidedBattle::CaptainEndTurn() {
    for (ECamp camp : {ECamp::Opponent, ECamp::Player})
        if (CaptainEntity* captain = GetCaptainEntity(camp)) captain->ChangeWave();
    if (IsDisplayer()) Manager.RefreshCaptainSkill();
}

void TwoSidedBattle::DropItemEndTurn() {
    // Backwards, since a drop whose time is up leaves the list.
    const std::vector<DropItemNew*>& drops = Entities().DropItemNewList;
    for (size_t i = drops.size(); i-- > 0;) drops[i]->RoundCheck();
}

}   // namespace game::battle
