#include "battle/skill/CollisionSkill.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/anim/HeroAnimatorComponent.h"
#include "battle/entity/buff/BuffComponent.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "battle/entity/state/MonsterStateComponent.h"
#include "battle/skill/Shooter.h"
#include "battle/skill/SkillComponent.h"
#include "battle/skill/SkillConditionManager.h"
#include "battle/skill/TDamageSystem.h"
#include "engine/core/value/Value.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/sound/SoundManager.h"
#include "framework/table/Rows.h"
#include "tables/SkillCfg.h"
#include "tables/SkillConditionCfg.h"
#include "tables/XBuffCfg.h"

namespace game::battle {

namespace {

void PlayCastSound(std::string_view sound) {
    if (sound.starts_with("M_"))
        ZaveDedi::StrEventMgr().Notify(XEventConfig::CombatEventReleaseSkill, {std::string(sound)});
    else if (!sound.empty())
        SoundManager::Ins().PlaySkill(sound);
}

engine::Task<> ReleaseSoon(MapEntity* object) {
    co_await engine::Quiet(engine::Delay(100, TokenOf(CancelTokenType::Skill)));
    object->Battle->Entities().ReleaseMapEntity(object);
}

}   // namespace

engine::Task<> CollisionSkill::DoSkill(EntityRef target) {
    _isFinished = false;
    BeginCast(target.Get());
    co_await Execute();
    if (IsOwnerPresent()) {
        DestroySelf();
        if (IsInitiative() && EAttackTargetType(Config().TargetType) != EAttackTargetType::Enemy)
            CheckAddBuff(target.Get());
    }
    const int restMs = GetAnimationRestMs();
    if (restMs >= 1) co_await engine::Quiet(engine::Delay(restMs, TokenOf(CancelTokenType::Skill)));
    _isFinished = true;
}

void CollisionSkill::OnEndAttack(CombatEntity*, CombatEntity*) {
    Owner->BuffComponent->CheckRemove(EBuffRemoveType::AfterAttack);
}

bool CollisionSkill::CheckReleaseStateAndCD() const {
    return (CheckCD() && CheckState()) || Owner->Type == EntityType::Captain;
}

bool CollisionSkill::CheckReleaseTargets() {
    UpdateTarget();
    return FirstSkillTarget() != nullptr;
}

bool CollisionSkill::IsOwnerFit() const {
    if (!Owner->StateComp) return Owner->Type == EntityType::MapEntity;
    const StateType state = Owner->StateComp->GetStateType();
    return state != StateType::Perpare && state != StateType::Death && state != StateType::Waiting;
}

engine::Task<> CollisionSkill::Execute() {
    co_await Prepare();
    co_await Shoot();
    if (!IsOwnerPresent()) co_return;
    UpdateTarget();
    DoReleaseEffect();
    DoPerpareEffect();
}

engine::Task<> CollisionSkill::Prepare() {
    co_await DoAccumulationAsyncAction(Config().ChargeTime > 0);
    if (IsOwnerPresent()) PlayCastSound(Config().SoundAttID);
}

// A monster that is held charges in its Force state.
engine::Task<> CollisionSkill::DoAccumulationAsyncAction(bool holdsMonster) {
    if (!IsOwnerPresent()) co_return;
    MonsterEntity* held = holdsMonster && !Owner->IsDead() ? AsMonster(Owner) : nullptr;
    const StateType before = held ? held->StateComponent->GetStateType() : StateType::Idle;
    if (held) held->StateComponent->SetState(StateType::Force);

    DoEarlyWarning();
    UpdateCfgCDTime();
    PlayAttackAnimation();
    if (Config().ChargeTime >= 1)
        co_await engine::Delay(AtAttackSpeed(Config().ChargeTime), TokenOf(CancelTokenType::Skill));
    HideEarlyWarning();
    if (held && IsOwnerPresent() && !held->IsDead()) held->StateComponent->SetState(before);
}

engine::Task<> CollisionSkill::Shoot() {
    Shooter* shooter = Battle().GetShooter();
    if (!shooter || !IsOwnerPresent()) return {};
    return shooter->Shoot(shared_from_this());
}

void CollisionSkill::PlayAttackAnimation() {
    PlayHeroAnimation();
    PlayEnemyAnimation();
}

void CollisionSkill::PlayHeroAnimation() {
    if (Owner->IsPirate()) PlayAttack();
}

// Of the others, only monsters are animated while they charge.
void CollisionSkill::PlayEnemyAnimation() {
    if (Owner->IsPirate() || (!Owner->IsMonster() && Config().ChargeTime != 0)) return;
    PlayAttack();
    UpdateCfgCDTime();
}

int CollisionSkill::GetAnimationRestMs() const { return _aniDuration - GetDelayShotTimeCfg(); }

void CollisionSkill::OnBeginAttack() { SkillConditionLogic::Ins().OnCheckAttacksCount(ID, Owner); }

void CollisionSkill::DestroySelf() {
    if (Config().IsDestroy == 1 && Owner->Type == EntityType::MapEntity && IsOwnerPresent())
        Spawn(*Owner, ReleaseSoon(static_cast<MapEntity*>(Owner)));
}

void CollisionSkill::UpdateEntityDir(const CombatEntity* target) {
    const HeroEntity* hero = AsHero(Owner);
    if (!target || !hero || !IsOwnerPresent() || !hero->EntityObj) return;
    hero->AnimatorComponent->UpdateAnimatorDir(target->Position().x < hero->Position().x ? -1 : 1);
}

void CollisionSkill::OnPreHit(CombatEntity& attacker, CombatEntity& target) {
    SkillConditionLogic::Ins().OnBeforePlayerAttackSettlement(&attacker, &target);
}

void CollisionSkill::OnHit(CombatEntity& attacker, CombatEntity& target, float dmgAddition, ESkillCrit critType) {
    TDamageSystem::HitResult hit = TDamageSystem::Process(*this, attacker, target, dmgAddition, critType);
    NextSkillConditionCheck(target, hit.Type, hit.Hurt);
    if (hit.Hemophagia >= 1) {
        DoHemophagia(attacker, target, hit.Hemophagia);
        hit.Type = EHurtType::Hemophagia;
    }
    if (CheckDeathBlow(attacker, target, hit.Hurt)) {
        hit.Hurt = target.GetAttValue(AttrType::HP) - 1;
        hit.Type = EHurtType::DeathBlow;
    }
    if (IsInitiative()) AddBuff(attacker, &target);

    if (hit.Hurt >= 1)
        DoDamage(target, hit.Hurt, hit.Type);
    else
        EffectManager::Ins()->ShowDamage(&target, -hit.Hurt, hit.Type);
    if (hit.FightBack >= 1) DoDamage(attacker, hit.FightBack, EHurtType::FightBack);
    Repel(target);
}

void CollisionSkill::OnAfterHit(CombatEntity& attacker, CombatEntity& target) {
    CountHit(attacker);
    target.OnAfterHurt(&attacker);
}

void CollisionSkill::OnLeaveArea(CombatEntity&, CombatEntity& target) {
    const BuffTable buffs = GetBuffCfg();
    for (size_t index = 0; index < buffs.Count; ++index) {
        const auto* row = FindRow<XBuffCfg>(buffs[index].buffID);
        if (row && EBuffRemoveType(row->RemoveTime) == EBuffRemoveType::LeavArea)
            target.RemoveBuffBySkillId(row->ID, InsID);
    }
}

void CollisionSkill::CountHit(CombatEntity& attacker) {
    SkillConditionLogic::Ins().OnAttacksCount(ID, &attacker);
    Owner->BuffComponent->CheckRemove(EBuffRemoveType::AfterHit);
}

bool CollisionSkill::IsLethal(const CombatEntity& target, int damage) const {
    const int hp = target.GetAttValue(AttrType::HP);
    return 1 <= hp && hp <= damage;
}

bool CollisionSkill::AddBuff(CombatEntity& attacker, CombatEntity* target) {
    const BuffTable buffs = GetBuffCfg();
    bool hasPassed = false;
    for (size_t index = 0; index < buffs.Count; ++index) {
        if (!CheckAllConditions(target, buffs[index].conds)) continue;
        hasPassed = true;
        if (target) target->AddBuff(buffs[index].buffID, target, &attacker, InsID);
    }
    return hasPassed;
}

// The target gets the buffs once for each teammate. An automatic cast has no target, so there only hits give buffs.
void CollisionSkill::CheckAddBuff(CombatEntity* target) {
    if (EAttackTargetType(Config().TargetType) == EAttackTargetType::Self) {
        AddBuff(*Owner, Owner);
    } else if (target) {
        for (size_t times = GetTarget(target, ECamp::Player).size(); times > 0; --times) AddBuff(*Owner, target);
    }
}

// Event rows don't wait for their event here. An empty list never passes.
bool CollisionSkill::CheckAllConditions(CombatEntity* target, CfgArray<int> conds) {
    for (int id : conds) {
        const SkillConditionCfg* row = FindRow<SkillConditionCfg>(id);
        if (!row) return false;
        const auto event = ConditionType(row->Condition);
        TargetList targets;
        if (event == ConditionType::SkillTargetHPValueRate) targets = GetTarget(target, ECamp::Player);
        if (!SkillConditionManager::CheckCondition(Config(), target, row, event, ConditionArgs(targets))) return false;
    }
    return !conds.empty();
}

bool CollisionSkill::CheckState() const {
    return !IsComboSkill && EAutoRelease(Config().AutoRelease) != EAutoRelease::Manual && IsOwnerFit();
}

void CollisionSkill::PlayAttack() {
    if (!Owner->AnimatorComp) return;
    const float speed = std::max(1.f, 1 + Owner->GetAttValueF(AttrType::AtkSpeed) / 10000.f);
    const std::string_view trigger = GetSkillAnimCfg();
    _aniDuration = Owner->AnimatorComp->PlayAttackAnim(
        Config().AnimCount, trigger.empty() ? AnimationDefine::ESkillAnimDefine::Attack : trigger, speed);
}

// A passive skill of the target can leave it with 1 life, once against each skill.
bool CollisionSkill::CheckDeathBlow(CombatEntity& attacker, CombatEntity& target, int damage) {
    if (!IsLethal(target, damage) || target.GetConditionParam(ID, ConditionCounter::DeathBlow)) return false;
    if (!target.SkillComponent->CheckPassiveSkill(&attacker, &target, ConditionType::DeathBlow, ConditionArgs(1)))
        return false;
    target.SetConditionParam(ID, ConditionCounter::DeathBlow, 1);
    return true;
}

void CollisionSkill::Repel(CombatEntity& target) {
    const CfgArray<int> repel = Config().Repel;
    MonsterEntity* monster = AsMonster(&target);
    if (repel.empty() || !monster) return;
    switch (ERepelType(repel[0])) {
        case ERepelType::HitState:
            return DoRepel(target);
        case ERepelType::StepBack:
            return monster->MoveComponent->StepBack(repel[1]);
        case ERepelType::Vanish:
            return monster->SetActionBack(repel);
    }
}

}   // namespace game::battle
