/*
 * Keeps a skill's timing, picks its targets and settles its hits. Values come from two rows, the
 * table's own and that of the owner's side, chosen once at construction. UpdateCDTime raises the
 * ready flag; BeginCast fixes the target and swaps the first cool-down for the regular one, and
 * ResetCDTime starts the next wait. OnCollisionEnter runs the subclass's hooks between two
 * readings of HP and reports the change. Running casts hold a share of the skill, so it can
 * outlive both its removal and the owner's release.
 */
#include "battle/skill/BaseSkill.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleProbe.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/buff/BuffComponent.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "battle/entity/state/MonsterStateComponent.h"
#include "battle/skill/Shooter.h"
#include "battle/skill/SkillComponent.h"
#include "battle/skill/TargetFactory.h"
#include "data/DataManager.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "framework/ZaveDedi.h"
#include "framework/sound/SoundManager.h"
#include "tables/SkillCfg.h"

#include <cmath>

// The skill's row, cool-down, targets and hits. Its triggers are in BaseSkillTriggers.cpp, and what it shows is in
// BaseSkillEffects.cpp.
namespace game::battle {

namespace {

constexpr int shortestCoolDownMs = 50;

// Falls back on the table's row where the side has none of its own. The skill keeps the reference,
// so either row must outlive it.
const SkillCfg& SideRowOf(const SkillCfg& config, const CombatEntity& owner) {
    const SkillCfg* row = owner.Battle->Cards().Rows.Skill(owner.OwnerInsID, config.ID);
    return row ? *row : config;
}

// The parameters live in the coroutine's frame, so the share in the skill is given up only when
// the frame goes.
engine::Task<> Hold([[maybe_unused]] std::shared_ptr<BaseSkill> skill, engine::Task<> task) {
    co_await std::move(task);
}

// Spawned on the boss, so it ends with his life.
engine::Task<> StandWhileCasting(MonsterEntity* boss) {
    boss->StateComponent->SetState(StateType::Idle);
    boss->MoveComponent->IsBossInitiativeSkill = true;
    co_await engine::Delay(DataManager::GlobalInt("BossAttackStayTime"), TokenOf(CancelTokenType::Skill));
    if (!boss->IsDead()) boss->StateComponent->SetState(StateType::Move);
    boss->MoveComponent->IsBossInitiativeSkill = false;
}

}   // namespace

BaseSkill::BaseSkill(const SkillCfg& config, CombatEntity& owner)
    : ID(config.ID),
      InsID(engine::NewId()),
      Owner(&owner),
      _config(config),
      _sideConfig(SideRowOf(config, owner)),
      _ownerLife(owner) {
    InitCD();
    if (_cfgCDTime <= 0) return;   // there is no cool-down for attack speed to shorten
    // The handler captures this. OnRemove ends the subscription, since a running cast can keep a
    // removed skill in memory.
    _atkSpeedChanged = ZaveDedi::StrEventMgr().Add(AttributeComponent::ChangeEvent(owner.InsID, AttrType::AtkSpeed),
                                                   [this](const engine::Args&) { UpdateCfgCDTime(); });
}

BaseSkill::~BaseSkill() {
    if (_warning) engine::Scene::Destroy(&_warning->Object());
}

ESkillType BaseSkill::Kind() const { return ESkillType(_config.SkillType); }

bool BaseSkill::IsInitiative() const { return SkillActionType(_config.SkillActionType) == SkillActionType::Initiative; }

int BaseSkill::GetSkillCDCfg() const { return _sideConfig.SkillCD; }

int BaseSkill::GetDelayShotTimeCfg() const { return _sideConfig.DelayShotTime; }

std::string_view BaseSkill::GetSkillAnimCfg() const { return _sideConfig.SkillAnim; }

CfgArray<int> BaseSkill::GetAttrDamageCfg() const { return _sideConfig.AttrDamage; }

CfgArray<int> BaseSkill::GetSkillEffectCfg() const { return _sideConfig.SkillEffect; }

CfgArray<int> BaseSkill::GetFilterConditiontCfg() const { return _sideConfig.FilterCondition; }

CfgArray<float> BaseSkill::GetTypeParamsCfg() const { return _sideConfig.TypeParams; }

BaseSkill::NextSkill BaseSkill::GetNextIDCfg() const {
    const CfgArray<int> next = _sideConfig.NextId;
    return next.size() < 2 ? NextSkill() : NextSkill{next[0], next[1]};
}

// The shortest of three columns sets the count, so indexing stays within bounds. With 2 buffs in
// the table's row and 3 of each in the side's, Count is 2.
BaseSkill::BuffTable BaseSkill::GetBuffCfg() const {
    const SkillCfg& side = _sideConfig;
    return {side.BuffCondition, side.BuffId,
            std::min({_config.BuffId.size(), side.BuffId.size(), side.BuffCondition.size()})};
}

std::string_view BaseSkill::GetBulletCfg() {
    const CfgArray<std::string_view> groups = _sideConfig.BulletConfig;
    // TickBulletConfigIndex only counts up, and the wrap happens here: with 2 groups the index
    // runs 0, 1, and then 2 becomes 0.
    if (_currBulletConfigIndex >= groups.size()) _currBulletConfigIndex = 0;
    return groups.empty() ? std::string_view() : groups[_currBulletConfigIndex];
}

// An incomplete column counts as factor 1. Percentages are in ten-thousandths, so 15000 gives 1.5,
// while under other flags 300 stays 300.
float BaseSkill::GetAttrDamage() const {
    const CfgArray<int> row = GetAttrDamageCfg();
    if (row.size() < 3) return 1;
    const auto flag = AttrParamFlag(row[AttrParamIndex::Flag]);
    const auto value = float(row[AttrParamIndex::Value]);
    return flag == AttrParamFlag::Percent || flag == AttrParamFlag::CurPercent ? value / 10000.f : value;
}

float BaseSkill::GetAttRange() const { return _config.AttRange + GetRangeAdd(); }

float BaseSkill::GetRangeAdd() const { return float(Owner->GetAttValue(AttrType::SkillRangeAdd)) / 10000.f; }

BaseBattle& BaseSkill::Battle() const { return *Owner->Battle; }

SkillComponent& BaseSkill::OwnerSkills() const { return SkillComponent::Of(*Owner); }

// AtkSpeed is in ten-thousandths: at 5000 the speed is 1.5 and 3000 ms become 2000; at -5000 it is
// 0.5 and they become 6000.
int BaseSkill::AtAttackSpeed(int ms) const {
    // At -100% or below, dividing would give the shortest time instead of a very long one.
    const float speed = std::max(1 + float(Owner->GetAttValue(AttrType::AtkSpeed)) / 10000.f, 0.0001f);
    return engine::ToInt(std::floor(float(ms) / speed));
}

void BaseSkill::InitCD() {
    _cfgCDTime = _config.InitCD > 0 ? _config.InitCD : GetSkillCDCfg();
    UpdateCfgCDTime();
}

// The cast's delay and charge are taken out before attack speed acts. From 5000 with a delay of
// 500 and a charge of 300, 4200 remain, and AtkSpeed 5000 makes them 2800. The lower limit also
// catches a cast longer than the cool-down, where the rest is negative.
void BaseSkill::UpdateCfgCDTime() {
    const int rest = _cfgCDTime - GetDelayShotTimeCfg() - _config.ChargeTime;
    _currCDTime = std::max(IsBondingSkill ? rest : AtAttackSpeed(rest), shortestCoolDownMs);
}

void BaseSkill::UpdateCDTime() {
    const int now = engine::Clock::FixedMs();
    if (_releaseTS == 0) _releaseTS = now;
    // A ready skill stays so until something clears the flag. _lastTK keeps the moment it became
    // ready for ResetCDTime.
    if (_checkCD || now - _releaseTS < _currCDTime) return;
    _checkCD = true;
    _releaseTS = _lastTK = now;
}

// After a short cast the cool-down counts from the moment the skill became ready, so the cast costs no time.
void BaseSkill::ResetCDTime() {
    const int now = engine::Clock::FixedMs();
    _checkCD = false;
    // With a cool-down of 1000, a skill ready at 10000 and reset at 10300 keeps its start and is
    // ready again at 11000. Reset at 11500 with a delay of 200 and no charge, it counts from 11300
    // and is ready at 12300.
    if (now - _lastTK > _currCDTime) _releaseTS = now - GetDelayShotTimeCfg() - _config.ChargeTime;
}

void BaseSkill::SetCDTimeInit() {
    _checkCD = false;
    InitCDTime();
}

void BaseSkill::InitCDTime() { _releaseTS = engine::Clock::FixedMs(); }

void BaseSkill::UsedForComboSkill() {
    IsComboSkill = true;
    _checkCD = false;
}

TargetList BaseSkill::GetAttackTargets() { return FindTargets(); }

void BaseSkill::UpdateTarget() { SkillTargets = FindTargets(); }

CombatEntity* BaseSkill::FirstSkillTarget() const { return SkillTargets.empty() ? nullptr : SkillTargets[0].Get(); }

// Enemy gives just the entity passed in, which may be null, so callers must test each entry.
// Teammate gives a hero the heroes of skillCamp's side, and any other owner all monsters.
TargetList BaseSkill::GetTarget(CombatEntity* target, ECamp skillCamp) const {
    const auto type = EAttackTargetType(_config.TargetType);
    if (type == EAttackTargetType::Enemy) return {target};
    if (type == EAttackTargetType::Self) return {_ownerLife};

    TargetList mates;
    if (type != EAttackTargetType::Teammate) return mates;
    if (AsHero(Owner)) {
        for (const auto& [insID, hero] : Battle().Entities().GetHeros(Battle().GetInsID(skillCamp)))
            mates.push_back(hero);
    } else {
        for (const auto& [insID, monster] : Battle().Entities().Monsters) mates.push_back(monster);
    }
    return mates;
}

// The local share keeps the skill alive while DoSkill runs up to its first wait; from there on
// Detach sees to it.
void BaseSkill::StartCast(CombatEntity* target) {
    const std::shared_ptr<BaseSkill> held = shared_from_this();
    Detach(DoSkill(target));
}

void BaseSkill::OnRemove() {
    _checkCD = false;
    _atkSpeedChanged.End();
}

void BaseSkill::OnCollisionEnter(CombatEntity& attacker, CombatEntity& target, float dmgAddition, ESkillCrit critType) {
    if (target.IsDead()) return;
    const std::shared_ptr<BaseSkill> held = shared_from_this();
    // HP is read before any hook runs, since the reports below compare it with what is left
    // afterwards.
    const int attackerMaxHp = attacker.GetAttValue(AttrType::MaxHP), attackerHp = attacker.GetAttValue(AttrType::HP);
    const int targetMaxHp = target.GetAttValue(AttrType::MaxHP), targetHp = target.GetAttValue(AttrType::HP);

    OnPreHit(attacker, target);
    OnHit(attacker, target, dmgAddition, critType);
    DoHitEffect(target);

    SkillConditionLogic& logic = SkillConditionLogic::Ins();
    logic.OnWhenHitEnemy(&attacker, &target);
    const int attackerHpAfter = attacker.GetAttValue(AttrType::HP), targetHpAfter = target.GetAttValue(AttrType::HP);
    logic.AttackerHPChange(&attacker, attackerMaxHp, attackerHp, attackerHpAfter);
    logic.BeAttackerHPChange(&attacker, &target, targetMaxHp, targetHp, targetHpAfter);
    OnAfterHit(attacker, target);
    if (target.IsDead()) logic.ReportDeath(&attacker, target);
}

// Counts strikes in a row at one target. The first stores 1; the next finds the same InsID, makes
// it 2 and reports it. Another target starts at 1 again, and buffs of the ChangeTarget kind are
// then checked for removal.
void BaseSkill::SetAttackSameTargetTimes(CombatEntity* attacker, CombatEntity* target) {
    if (!attacker || !target) return;
    int times = 1;
    if (target->InsID == _lastAttackId) {
        times += Owner->GetConditionParam(ID, ConditionCounter::ComboCount).value_or(0);
        SkillConditionLogic::Ins().CombatAttack(attacker, target, times);
    }
    if (times == 1) Owner->BuffComponent->CheckRemove(EBuffRemoveType::ChangeTarget);
    Owner->SetConditionParam(ID, ConditionCounter::ComboCount, times);
    _lastAttackId = target->InsID;
}

void BaseSkill::SetBondsSkillTS(int currTS) { _releaseTS = engine::Clock::FixedMs() - currTS; }

void BaseSkill::BeginCast(CombatEntity* target) {
    BattleProbe::Ins().SkillCast(ID);
    // Settled before DoSkillEffect, which needs it. If no target is passed in, the first of
    // SkillTargets serves, so UpdateTarget must have run before.
    Target = target ? target : FirstSkillTarget();
    _cfgCDTime = GetSkillCDCfg();
    UpdateCfgCDTime();
    DoSkillEffect();
    if (IsInitiative() && Owner->Type == EntityType::Boss && IsOwnerPresent() && !Owner->IsDead())
        Spawn(*Owner, StandWhileCasting(AsMonster(Owner)));
}

void BaseSkill::Detach(engine::Task<> task) {
    // Most passive skills are over by now. Spawning the finished task still logs its error.
    if (task.IsDone())
        Spawn(Battle(), std::move(task));
    else
        Spawn(Battle(), Hold(shared_from_this(), std::move(task)));
}

TargetFactory& BaseSkill::Finder() const { return Battle().GetTargetFactory(); }

void BaseSkill::DoDamage(CombatEntity& target, int damage, EHurtType hurtType) {
    if (target.IsDead()) return;
    // While the owner is charmed his strike heals: the damage is added to the target's HP, and no
    // number or sound follows from here.
    if (Owner->GetAttValue(AttrType::Charm) >= 1) {
        target.AttrComponent->SetValue(AttrType::HP, {.Add = float(damage)});
        return;
    }
    target.TakeHurt(Owner, damage);
    EffectManager::Ins()->ShowDamage(&target, -damage, hurtType);
    if (!_config.SoundID.empty()) SoundManager::Ins().PlaySkill(_config.SoundID);
}

void BaseSkill::DoHemophagia(CombatEntity& attacker, CombatEntity& target, int hemophagia) {
    if (hemophagia <= 0) return;
    Owner->AttrComponent->BloodReturn(hemophagia);
    SkillConditionLogic::Ins().OnSuckBloodEvent(&attacker, &target);
}

// Bosses, dead monsters and those with a RepelResist of 10000 or more are not pushed.
void BaseSkill::DoRepel(CombatEntity& target) {
    MonsterEntity* monster = AsMonster(&target);
    if (!monster || monster->IsDead() || monster->IsBoss() || monster->GetAttValue(AttrType::RepelResist) > 9999)
        return;
    MonsterStateComponent& states = *monster->StateComponent;
    if (states.HitState().IsRepeling) return;
    // The state to be interrupted is read before Hit replaces it.
    states.HitState().SetRepel(*Owner, _config.Repel.size() > 1 ? _config.Repel[1] : 0, states.GetStateType());
    states.SetState(StateType::Hit);
}

const TargetList& BaseSkill::FindTargets() {
    const CfgArray<int> filter = GetFilterConditiontCfg();
    // A fixed target skips the search. A next skill needs one to be set, but the Target filter
    // returns its single entry even when that is empty.
    if ((IsNextSkill && Target) || (!filter.empty() && ETargetType(filter[0]) == ETargetType::Target)) {
        _list.assign(1, Target);
        return _list;
    }

    const auto type = EAttackTargetType(_config.TargetType);
    if (type == EAttackTargetType::Enemy || type == EAttackTargetType::Teammate) {
        // A monster's enemies are pirates, and so are the mates of everybody else.
        const bool isEnemy = type == EAttackTargetType::Enemy;
        const ECamp enemyCamp = Owner->Camp == ECamp::Opponent ? ECamp::Player : ECamp::Opponent;
        const ECamp camp = isEnemy ? enemyCamp : Owner->Camp;
        // The comparison covers four cases: a monster seeking enemies and a hero seeking mates get
        // SelectHeroTargets; a hero seeking enemies and a monster seeking mates get SelectTargets
        // around the owner's position.
        if (Owner->IsMonster() == isEnemy) return Finder().SelectHeroTargets(*this, camp);
        return Finder().SelectTargets(*this, Owner->Position(), camp);
    }
    // _list may still hold the answer of an earlier search. An unknown type leaves it empty.
    _list.clear();
    if (type == EAttackTargetType::Self)
        _list.push_back(_ownerLife);
    else
        engine::Log(engine::LogLevel::Error, "暂无此种目标选择类型：", _config.TargetType);
    return _list;
}

}   // namespace game::battle
