#include "battle/entity/SkillConditionLogic.h"

#include "battle/core/BaseBattle.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/EntityList.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonoComponent.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/OpponentEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/SkillHolder.h"
#include "battle/entity/buff/BaseBuff.h"
#include "battle/entity/buff/BuffComponent.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "framework/table/Rows.h"
#include "tables/SkillCfg.h"
#include "tables/SkillConditionCfg.h"
#include "tables/XBuffCfg.h"

#include <algorithm>

namespace game::battle {

namespace {

using enum ConditionType;

bool Raise(ConditionType type, CombatEntity* receiver, CombatEntity* attacker, CombatEntity* target,
           const ConditionArgs& args = {}) {
    return receiver && receiver->SkillComponent->CheckPassiveSkill(attacker, target, type, args);
}

// Over a copy, since a passive skill can replace heroes.
template <class Visit>
void ForEachHero(int ownerInsID, Visit visit) {
    if (!BattleContext::Current()) return;
    EntityList heroes;
    for (const auto& [insID, hero] : BattleContext::Current()->Entities().GetHeros(ownerInsID)) heroes.push_back(hero);
    for (const EntityRef& hero : heroes)
        if (hero) visit(hero.Get());
}

void RaiseCrossing(ConditionType low, ConditionType high, CombatEntity* receiver, CombatEntity* attacker,
                   CombatEntity* target, int maxHp, int beforeHp, int afterHp) {
    if (maxHp < 1 || beforeHp == afterHp) return;
    const ConditionArgs ratios(float(beforeHp) / float(maxHp), float(afterHp) / float(maxHp));
    Raise(low, receiver, attacker, target, ratios);
    Raise(high, receiver, attacker, target, ratios);
}

// Monsters that are playing their death animation don't count.
bool IsAnyAlive(const EntityManager& entities, ECamp camp, std::span<const int> monsterIds) {
    for (const auto& [insID, monster] : entities.Monsters)
        if (monster->Camp == camp && std::ranges::count(monsterIds, monster->ID) && !monster->IsDead()) return true;
    return false;
}

}   // namespace

SkillConditionLogic::SkillConditionLogic() = default;
SkillConditionLogic::~SkillConditionLogic() = default;

void SkillConditionLogic::Init() {
    NeedCheckIdleStateTime = NeverIdleEnough;
    _idleStamps.clear();
}

void SkillConditionLogic::TimeTick(CombatEntity* entity, float idleTime) {
    if (!entity || NeedCheckIdleStateTime == NeverIdleEnough) return;
    int& stamp = _idleStamps[entity->InsID];
    if (idleTime < float(stamp)) stamp = 0;   // the hero has begun to idle again
    if (idleTime - float(stamp) <= 1) return;
    stamp = engine::ToInt(idleTime);
    if (idleTime < NeedCheckIdleStateTime) return;
    engine::Log(engine::LogLevel::Log, "idleTime:", idleTime);
    EnterIdleStateByTime(entity, idleTime);
}

void SkillConditionLogic::EnterIdleStateByTime(CombatEntity* entity, float time) {
    Raise(StandTenSec, entity, entity, nullptr, ConditionArgs(time));
}

void SkillConditionLogic::EnterIdleState(CombatEntity* entity) { Raise(PlayerIdle, AsHero(entity), entity, nullptr); }

void SkillConditionLogic::OnHeroCreated(CombatEntity* entity) {
    if (!AsHero(entity)) return;
    Raise(HeroSelfCreated, entity, entity, entity);
    OnCrewComplete(entity->OwnerInsID);
}

void SkillConditionLogic::OnCrewComplete(int ownerInsID) {
    ForEachHero(ownerInsID, [](CombatEntity* hero) { Raise(HeroCampCreated, hero, hero, hero); });
}

void SkillConditionLogic::OnHeroCombine(CombatEntity* fromEntity, CombatEntity* toEntity) {
    CombatEntity* hero = toEntity ? toEntity : fromEntity;
    if (!hero) return;
    hero->Battle->Cards().OnHeroCombine(fromEntity, toEntity);
    Raise(HeroCombine, hero, hero, nullptr, ConditionArgs(hero->ID));
}

void SkillConditionLogic::OnParrotEnergyAdd(int playerInsID) {
    ForEachHero(playerInsID, [](CombatEntity* hero) { Raise(ParrotEnergyAdd, hero, hero, nullptr); });
}

void SkillConditionLogic::SkillAdded(CombatEntity* entity, const SkillCfg& skillCfg) {
    for (int id : skillCfg.Condition) {
        const auto* row = FindRow<SkillConditionCfg>(id);
        if (row && ConditionKind(row->Type) == ConditionKind::Event && ConditionType(row->Condition) == StandTenSec &&
            !row->Params.empty())
            NeedCheckIdleStateTime = std::min(NeedCheckIdleStateTime, float(row->Params[0]));
    }
    Raise(OnAddSkillSelf, entity, entity, nullptr, ConditionArgs(skillCfg.ID));
}

void SkillConditionLogic::RemoveBuff(EBuffRemoveType type, ECamp camp) {
    if (const BaseBattle* battle = CurrentBattle())
        ForEachHero(battle->GetInsID(camp), [type](CombatEntity* hero) { hero->BuffComponent->CheckRemove(type); });
}

void SkillConditionLogic::MonsterCreateEndByTime(CombatEntity* attacker) {
    const EntityRef self[] = {attacker};
    Raise(ConditionType::MonsterCreateEndByTime, attacker, attacker, nullptr, ConditionArgs(self));
}

void SkillConditionLogic::OnMonsterSpawn(CombatEntity* entity, CombatEntity* monster) {
    if (!monster) return;
    const ConditionArgs id(monster->ID);
    Raise(MonsterSpawn, entity, entity, monster, id);
    ForEachHero(LocalPlayerInsID, [&](CombatEntity* hero) { Raise(MonsterSpawn, hero, hero, monster, id); });
    Raise(BeAttackerHPHig, monster, monster, monster, ConditionArgs(0, 1));
}

void SkillConditionLogic::OnMonsterStartMove(CombatEntity* entity) { Raise(MonsterStartMove, entity, entity, entity); }

void SkillConditionLogic::MonsterTurningACorner(CombatEntity* entity) {
    Raise(ConditionType::MonsterTurningACorner, entity, entity, entity);
}

void SkillConditionLogic::OnMonsterArrive(CombatEntity* monster) {
    if (!monster) return;
    Raise(ConditionType::OnMonsterArrive, monster->Battle->GetPlayerEntity(OtherCamp(monster->Camp)), monster, nullptr);
}

void SkillConditionLogic::OnMonsterPoisoning(CombatEntity* monster, float currValue) {
    if (!monster) return;
    const ConditionArgs poison(engine::ToInt(currValue));
    Raise(PoisoningReach, monster, monster, monster, poison);
    ForEachHero(LocalPlayerInsID, [&](CombatEntity* hero) { Raise(PoisoningReach, hero, hero, monster, poison); });
}

void SkillConditionLogic::MonsterBeHPChange(CombatEntity* attacker, CombatEntity* target) {
    Raise(ConditionType::MonsterBeHPChange, attacker, attacker, target);
}

void SkillConditionLogic::OnShieldHPGone(CombatEntity* entity) { Raise(ShieldHPGone, entity, entity, entity); }

void SkillConditionLogic::OnCheckAttacksCount(int skillID, CombatEntity* attacker) {
    if (!attacker) return;
    const std::optional<int> count = attacker->GetConditionParam(skillID, ConditionCounter::AttackCount);
    if (count && Raise(AttackCount, attacker, attacker, nullptr, ConditionArgs(*count)))
        attacker->SetConditionParam(skillID, ConditionCounter::AttackCount, 0);
}

void SkillConditionLogic::CombatAttack(CombatEntity* attacker, CombatEntity* target, int num) {
    if (target && num > 1 && !target->IsDead()) Raise(ComboCount, attacker, attacker, target);
}

void SkillConditionLogic::AttackSameTarget(CombatEntity* entity, CombatEntity* target) {
    if (!entity || !target) return;
    if (entity->SameTargetConditionParams == target->InsID)
        Raise(ConditionType::AttackSameTarget, entity, entity, target);
    else
        entity->SameTargetConditionParams = target->InsID;
}

void SkillConditionLogic::OnLaserHitMainTarget(CombatEntity* attacker, CombatEntity* target) {
    Raise(LaserHitMainTarget, attacker, attacker, target);
}

void SkillConditionLogic::OnLaserHitMainTarget(CombatEntity* attacker, const engine::Node& hitObject) {
    CombatEntity* target = MonoComponent::EntityOf(hitObject);
    if (target && target->GetAttValue(AttrType::HP) > 0) OnLaserHitMainTarget(attacker, target);
}

void SkillConditionLogic::OnBeforePlayerAttackSettlement(CombatEntity* attacker, CombatEntity* target) {
    Raise(BeforePlayerAttackSettlement, attacker, attacker, target);
    Raise(AfterPlayerAttackSettlement, target, attacker, target);
}

void SkillConditionLogic::OnEventOnDodge(CombatEntity* attacker, CombatEntity* target) {
    Raise(Dodge, attacker, attacker, target);
    if (EffectManager* effects = EffectManager::Ins()) effects->ShowMiss(target);
}

void SkillConditionLogic::OnEventOnCrit(CombatEntity* attacker, CombatEntity* target) {
    Raise(Crit, attacker, attacker, target);
}

void SkillConditionLogic::OnSuckBloodEvent(CombatEntity* attacker, CombatEntity* target) {
    if (target) Raise(SuckBlood, attacker, attacker, target);
}

void SkillConditionLogic::OnWhenHitEnemy(CombatEntity* attacker, CombatEntity* target) {
    if (target && !target->IsDead()) Raise(WhenHitEnemy, attacker, attacker, target);
}

void SkillConditionLogic::AttackerHPChange(CombatEntity* attacker, int maxHp, int beforeHp, int afterHp) {
    RaiseCrossing(AttackerHPLow, AttackerHPHig, attacker, attacker, nullptr, maxHp, beforeHp, afterHp);
}

void SkillConditionLogic::BeAttackerHPChange(CombatEntity* attacker, CombatEntity* beAttacker, int maxHp, int beforeHp,
                                             int afterHp) {
    RaiseCrossing(BeAttackerHPLow, BeAttackerHPHig, beAttacker, attacker, beAttacker, maxHp, beforeHp, afterHp);
}

void SkillConditionLogic::OnAttacksCount(int skillID, CombatEntity* attacker) {
    if (attacker) attacker->IncConditionParam(skillID, ConditionCounter::AttackCount, 1);
}

void SkillConditionLogic::ReportDeath(CombatEntity* killer, CombatEntity& victim) {
    if (std::exchange(victim.IsTriggerDead, true)) return;
    OnDead(killer, &victim);
    OnDead(&victim, &victim);
}

void SkillConditionLogic::OnDead(CombatEntity* attacker, CombatEntity* target) {
    if (!attacker) return;
    if (attacker == target && EffectManager::Ins()) EffectManager::Ins()->RemoveShareLink(*target);
    Raise(Dead, attacker, attacker, target);
    if (MonsterEntity* monster = AsMonster(target)) CheckAllTargetMonsterDie(*monster);
}

void SkillConditionLogic::PlayerLvUp(CombatEntity* attacker) {
    Raise(ConditionType::PlayerLvUp, attacker, attacker, nullptr);
}

void SkillConditionLogic::EnterMoveState(CombatEntity* entity) {
    if (AsHero(entity) && !entity->Battle->InBattle()) Raise(PlayerMove, entity, entity, nullptr);
}

void SkillConditionLogic::OnPlayerLvUp() {
    ForEachHero(LocalPlayerInsID, [this](CombatEntity* hero) { PlayerLvUp(hero); });
}

void SkillConditionLogic::OnEventOnRelive(CombatEntity* sender) { Raise(Relive, sender, sender, nullptr); }

void SkillConditionLogic::OnPickUpDrop(CombatEntity* entity, int dropId) {
    Raise(PickUpDrop, entity, entity, nullptr, ConditionArgs(dropId));
}

void SkillConditionLogic::OnRunway(CombatEntity* entity) { Raise(PlayerRunway, entity, entity, nullptr); }

void SkillConditionLogic::OnSellWeapon(CombatEntity* entity) { Raise(SellWeapon, entity, entity, entity); }

void SkillConditionLogic::OnGetTargetItem(CombatEntity* entity, int quality) {
    Raise(GetQualityItem, entity, entity, entity, ConditionArgs(quality));
}

void SkillConditionLogic::MoveDistance(CombatEntity* entity, float preDis, float curDis) {
    Raise(ConditionType::MoveDistance, entity, entity, entity, ConditionArgs(preDis, curDis));
}

// RemoveTimeParam is [0 if the holder is of the dying monster's camp or 1 if of the other, monster ids…].
void SkillConditionLogic::CheckAllTargetMonsterDie(MonsterEntity& monster) {
    const EntityManager& entities = monster.Battle->Entities();
    if (IsAnyAlive(entities, monster.Camp, std::span(&monster.ID, 1))) return;

    for (ECamp camp : {ECamp::Player, ECamp::Opponent}) {
        const int relation = camp == monster.Camp ? 0 : 1;
        for (MonsterEntity* holder : entities.GetMonstersByCamp(camp)) {
            BuffComponent& buffs = *holder->BuffComponent;
            for (const auto& buff : buffs.GetBuffsByRemoveType(EBuffRemoveType::TargetMonsterTypesAllDie)) {
                const CfgArray<int> param = buff->Config().RemoveTimeParam;
                if (param.empty() || param[0] != relation) continue;
                if (!IsAnyAlive(entities, camp, {param.begin() + 1, param.end()})) buffs.RemoveBuffByID(buff->ID);
            }
        }
    }
}

}   // namespace game::battle
