#include "battle/entity/CombatEntity.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/core/PathConfig.h"
#include "battle/effect/EffectHelper.h"
#include "battle/effect/EffectManager.h"
#include "battle/effect/FlashEffect.h"
#include "battle/entity/DamageSharing.h"
#include "battle/entity/EntityFactory.h"
#include "battle/entity/MonoComponent.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SkillHolder.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/attribute/AttributeLogicComponent.h"
#include "battle/entity/buff/BuffComponent.h"
#include "battle/entity/death/DeathComponent.h"
#include "battle/entity/display/LayerComponent.h"
#include "battle/entity/display/UIComponent.h"
#include "battle/entity/display/XBattleObjData.h"
#include "battle/entity/move/MoveComponent.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Scene.h"
#include "framework/table/Rows.h"
#include "tables/SkillCfg.h"
#include "tables/SkillConditionCfg.h"
#include "tables/SkillListCfg.h"

#include <algorithm>

namespace game::battle {

namespace {

// The sorting order of an attribute effect on a hero, and the one that it goes back to its pool with.
constexpr int heroEffectOrder = 3, usualEffectOrder = 4;

uint64_t CounterName(int skillID, int key) { return (engine::EventName(skillID) + key).Hash(); }

void SetSortingOrder(const EffectRef& effect, int order) {
    if (!effect) return;
    if (auto* group = effect->Object().Get<engine::SortingGroup>()) group->SortingOrder = order;
}

template <class Key, class Value>
Value* FindIn(engine::RecycledVector<std::pair<Key, Value>>& list, Key key) {
    const auto found = std::ranges::find(list, key, &std::pair<Key, Value>::first);
    return found == list.end() ? nullptr : &found->second;
}

}   // namespace

CombatEntity::CombatEntity(EntityType type, BaseBattle& battle) : Entity(type), Battle(&battle) {}

CombatEntity::~CombatEntity() {
    if (_mono) _mono->SetEntity(nullptr);
}

void CombatEntity::InitCoreComponents() {
    AttrComponent = &AddComponent<AttributeComponent>();
    SkillComponent = static_cast<SkillHolder*>(&AddComponent(Battle->Context.MakeSkillHolder()));
    BuffComponent = &AddComponent<battle::BuffComponent>();
}

void CombatEntity::InitComponents(engine::Node& object) {
    EntityObj = object;
    _objData = object.GetOrAdd<XBattleObjData>();
    _effectHelper = object.GetOrAdd<EffectHelper>();
    _collider = object.Get<engine::Collider>();
    _skeleton = object.Get<engine::Skeleton>();
    const auto flashes = object.AllBelow<HitFlash>(true);
    _flash = flashes.empty() ? &object.Add<FlashEffect>() : flashes.front();

    InitCoreComponents();
    _mono = object.Add<MonoComponent>();
    _mono->SetEntity(this);
    AddComponent<LayerComponent>();
    AttrLogicComponent = &AddComponent<AttributeLogicComponent>();
    UIComponent = &AddComponent<battle::UIComponent>();
}

void CombatEntity::InitSkin(std::string_view skinName) {
    if (_skeleton && !skinName.empty()) _skeleton->SetSkin(skinName);
}

void CombatEntity::OnActive() {
    IsTriggerDead = false;
    UnPauseBattle();
    ShowEventFlag(false);
    _conditionParams.clear();
}

void CombatEntity::OnRelease() {
    Entity::OnRelease();
    ReleaseAttributeEffects();
    SameTargetConditionParams = 0;
    Renew();
}

void CombatEntity::StopFighting() {
    IsActive = false;
    if (EntityObj) EntityObj->SetShown(false);
    SkillComponent->Clear();
    BuffComponent->Clear();
}

void CombatEntity::ReleaseAttributeEffects() {
    while (!_attributeEffects.empty()) SetAttributeEffectState(_attributeEffects.back().first, false, 0);
}

void CombatEntity::Clear() {
    _conditionParams.clear();
    Entity::Clear();
    engine::Scene::Destroy(std::exchange(EntityObj, nullptr).Get());
}

int CombatEntity::GetAttValue(AttrType type) const { return AttrComponent->GetValue(type); }
float CombatEntity::GetAttValueF(AttrType type) const { return AttrComponent->GetValueF(type); }
float CombatEntity::GetBaseValueF(AttrType type) const { return AttrComponent->GetBaseValueF(type); }

bool CombatEntity::TakeHurt(CombatEntity* from, int damage, bool isShare) {
    // Through the component, because a summon answers GetAttValue with the numbers in its row.
    const int shield = AttrComponent->GetValue(AttrType::ShieldHP);
    if (shield > damage) {
        AttrComponent->SetValue(AttrType::ShieldHP, {.Add = -float(damage)});
        return false;
    }
    if (shield >= 1) {
        AttrComponent->SetValue(AttrType::ShieldHP, {.Override = 0.f});
        damage -= shield;
    }
    if (MonsterEntity* monster = AsMonster(this); monster && !isShare) damage = ShareDamage(from, *monster, damage);

    // Read only now: a skill set off by the broken shield or by a share may have changed it.
    const int hp = AttrComponent->GetValue(AttrType::HP);
    const int applied = std::min(hp, damage);
    const int newHP = hp - applied;
    if (newHP < 1 && DeathComp) DeathComp->Murderer = from;
    if (auto* statistics = HeroStatisticsManager::Ins(); from && statistics) {
        statistics->UpdateDamage(from->ID, applied, from->Camp);
        if (from->Camp == ECamp::Player) statistics->PlayerOverflow += damage - applied;
    }
    AttrComponent->SetValue(AttrType::HP, {.Override = float(newHP)});
    Battle->Listener().UpdateMonsterHP(Camp);
    OnTakeHurt();
    return newHP == 0;
}

bool CombatEntity::IsDead() const {
    return !DeathComp || DeathComp->Type != DeathType::ALIVE || GetAttValue(AttrType::HP) < 1;
}

bool CombatEntity::CanAttack() const {
    using enum AttrType;
    for (const AttrType state : {Dizziness, Frozen, Silence, CobwebBinding, Lock})
        if (GetAttValue(state) != 0) return false;
    return GetAttValue(CanAtk) >= 1;
}

bool CombatEntity::IsCanNotAtk() const {
    return GetAttValue(AttrType::CanNotAttack) >= 1 || GetAttValue(AttrType::CanAtk) < 1;
}

void CombatEntity::SetCanAttack(bool canAttack) {
    AttrComponent->SetValue(AttrType::CanAtk, {.Override = canAttack ? 1.f : 0.f});
}

std::optional<int> CombatEntity::GetConditionParam(int skillID, int key) const {
    if (_conditionParams.empty()) return std::nullopt;
    const uint64_t name = CounterName(skillID, key);
    for (const auto& [each, value] : _conditionParams)
        if (each == name) return value;
    return std::nullopt;
}

void CombatEntity::SetConditionParam(int skillID, int key, int value) {
    const uint64_t name = CounterName(skillID, key);
    if (int* counter = FindIn(_conditionParams, name))
        *counter = value;
    else
        _conditionParams.emplace_back(name, value);
}

void CombatEntity::IncConditionParam(int skillID, int key, int value) {
    SetConditionParam(skillID, key, engine::ClampToInt(int64_t(GetConditionParam(skillID, key).value_or(0)) + value));
}

void CombatEntity::RemoveConditionParam(int skillID, int key) {
    std::erase_if(_conditionParams, [name = CounterName(skillID, key)](auto& each) { return each.first == name; });
}

bool CombatEntity::IsInConditionState(const SkillConditionCfg& cfg) const {
    return GetAttValue(AttrType(cfg.Condition)) >= cfg.Params[0];
}

void CombatEntity::AddBuff(int buffID, CombatEntity* target, CombatEntity* attacker, int insID) {
    if (buffID <= 0) return engine::Log(engine::LogLevel::Warning, "buffID:", buffID, " is invalid");
    BuffComponent->AddBuff(buffID, target, attacker, insID);
}

void CombatEntity::RemoveBuffBySkillId(int buffID, int skillInsId) {
    BuffComponent->RemoveBuffBySkillId(buffID, skillInsId);
}

std::vector<const SkillCfg*> CombatEntity::GetSkillCfg(int skillListID) {
    std::vector<const SkillCfg*> skills;
    const auto* list = skillListID < 1 ? nullptr : FindRow<SkillListCfg>(skillListID);
    if (!list) return skills;
    for (const int skillID : list->SkillEffect)
        if (const auto* skill = FindRow<SkillCfg>(skillID)) skills.push_back(skill);
    return skills;
}

engine::Vector3 CombatEntity::Position() const { return EntityObj ? EntityObj->Position() : engine::Vector3{}; }

engine::Vector3 CombatEntity::AnchorPosition() const {
    return _objData && _objData->AnchorPoint ? _objData->AnchorPoint->Position() : Position();
}

engine::Vector3 CombatEntity::AtkPoint() const {
    return _objData && _objData->AttackPoint ? _objData->AttackPoint->Position() : Position();
}

engine::Vector3 CombatEntity::HitPoint() const {
    return _objData && _objData->HitPoint ? _objData->HitPoint->Position() : Position();
}

void CombatEntity::ShowFlash() {
    if (_flash) _flash->ShowFlash();
}

void CombatEntity::ShowAimEffect(bool isShow) {
    if (_effectHelper) _effectHelper->ShowAimEffect(isShow);
}

void CombatEntity::ShowEventFlag(bool isShow) {
    if (isShow && !_eventFlag && _objData) {
        engine::Node* flagRoot = _objData->GetFlagRoot();
        _eventFlag = EntityFactory::CreateEffectSkeleton(PathConfig::GetEventFlagPath());
        _eventFlag->SetParent(flagRoot ? flagRoot : EntityObj.Get(), false);
        _eventFlag->SetLocalPosition({});
    }
    if (_eventFlag) _eventFlag->SetShown(isShow);
}

void CombatEntity::SetAttributeEffectState(AttrType attrType, bool isEnable, int effectId) {
    EffectManager* effects = EffectManager::Ins();
    const EffectRef* held = FindIn(_attributeEffects, attrType);
    if (isEnable && !held && effects) {
        _attributeEffects.emplace_back(attrType, effects->ShowEffect(effectId, EntityObj));
    } else if (!isEnable && held) {
        if (effects) effects->ReleaseEffect(*held);
        std::erase_if(_attributeEffects, [&](const auto& each) { return each.first == attrType; });
    }
}

void CombatEntity::SetHeroAttributeEffectState(AttrType attrType, bool isEnable, int effectId) {
    if (const EffectRef* held = FindIn(_attributeEffects, attrType); held && !isEnable)
        SetSortingOrder(*held, usualEffectOrder);
    CombatEntity::SetAttributeEffectState(attrType, isEnable, effectId);
    if (const EffectRef* shown = FindIn(_attributeEffects, attrType)) SetSortingOrder(*shown, heroEffectOrder);
    if (attrType == AttrType::Frozen && _skeleton) _skeleton->SetEnabled(!isEnable);
}

void CombatEntity::OnMoveAttrChanged(float oldValue, float curValue) {
    if (MoveComp) MoveComp->OnMoveAttrChanged(oldValue, curValue);
}

EffectTarget::Role CombatEntity::TargetRole() const {
    return Type == EntityType::HERO ? Role::Hero : IsMonster() ? Role::Monster : Role::Other;
}

void CombatEntity::UpdateBloodBar() {
    if (UIComponent) UIComponent->UpdateBloodBarValue();
}

int CombatEntity::GetPlayerInsID() const {
    const BaseBattle* battle = CurrentBattle();
    return battle ? battle->GetInsID(Camp) : 0;
}

int CombatEntity::GetBaseValue(AttrType type) const { return AttrComponent->GetBaseValue(type); }

}   // namespace game::battle
