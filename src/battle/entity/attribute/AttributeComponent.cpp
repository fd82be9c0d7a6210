/*
 * Holds the numbers of one entity and tells the battle when they change. Writes go through
 * SetValue: a resistance can refuse them, the increase rate and the heal limit adjust them, and
 * the set stores them within range. After that come the regeneration and effect check, the side
 * effects, the event and last the entity's hooks. AddValue, CulAttrValues and BloodReturn turn
 * their input into such a write, while SyncHp changes HP past it. With an entity, OnInit has to
 * run before the first write, because announcing needs the prefix and the bus that it sets.
 */
#include "battle/entity/attribute/AttributeComponent.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleEvents.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/SkillHolder.h"
#include "battle/entity/attribute/AttributeLogicComponent.h"
#include "battle/entity/buff/BuffComponent.h"
#include "engine/core/value/Value.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Node.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "tables/AttributeCfg.h"
#include "tables/XMonsterCfg.h"

#include <fmt/core.h>
#include <cmath>

namespace game::battle {

namespace {

using engine::ToInt;

constexpr int incRateOffset = int(AttrType::AttributeIncRate);

// The arguments of each attribute's event, built once so that a write allocates nothing.
const std::vector<engine::Args> ReadyArgs = [] {
    std::vector<engine::Args> all;
    for (int id = 0; id < 2 * incRateOffset; ++id) all.push_back({id});
    return all;
}();

}   // namespace

// Has to join the same parts in the same order as OnInit and Announce do, or listeners would wait
// under a name that no write sends.
engine::EventName AttributeComponent::ChangeEvent(int insID, AttrType type) {
    return engine::EventName(insID) + XEventConfig::AttributeChangePre + int(type);
}

int AttributeComponent::GetDefaultValue(AttrType type) {
    const auto* row = FindRow<AttributeCfg>(int(type));
    return row ? row->DefaultNumb : 0;
}

// The prefix contains InsID, so the entity needs its id before this runs. Reset drops earlier
// values, so starting values have to be written afterwards.
void AttributeComponent::OnInit() {
    Reset();
    _eventPrefix = engine::EventName(Entity->InsID) + XEventConfig::AttributeChangePre;
    _bus = &ZaveDedi::StrEventMgr();
}

AttributeValue& AttributeComponent::CreateAttribute(AttrType type) {
    return AttrSet.AddValue({type, float(GetDefaultValue(type))});
}

void AttributeComponent::UpdateAllCur2BaseAttr() {
    for (AttributeValue& attribute : AttrSet.Attrs()) attribute.UpdateCur2BaseValue();
}

float AttributeComponent::SetValue(AttrType type, const AttributeModifier& write) {
    if (HasResist(type)) return 0;
    // Field by field: copying the caller's fresh struct as a whole stalls the processor for a third of a write.
    AttributeModifier modifier{write.Add, write.Multiply};
    if (write.Override) modifier.Override = *write.Override;
    // The stored rate replaces the caller's Multiply, and a missing rate is not created by looking
    // for it. With 2000 in attribute 203, adding 20 to a MaxHP of 100 gives (100 + 20) * 1.2 =
    // 144. An Override ignores the rate.
    if (int(type) < incRateOffset) {
        if (const AttributeValue* rate = AttrSet.GetValue(AttrType(int(type) + incRateOffset)))
            modifier.Multiply = rate->CurValue() / 10000.f;
    }
    if (type == AttrType::HP && modifier.Add > 0) modifier.Add = LimitHeal(modifier.Add);

    // Taken only now, because HasResist and LimitHeal may create the attributes they read, which
    // would move this one and leave the reference dangling.
    AttributeValue& attribute = GetAttribute(type);
    const float oldValue = attribute.CurValue();
    attribute.UpdateValue(modifier);
    if (!Entity) return attribute.CurValue() - oldValue;

    // From here on listeners may write, which moves the attribute in memory.
    if (Entity->AttrLogicComponent && (attribute.EffectId() > 0 || type == AttrType::RecoverValue))
        Entity->AttrLogicComponent->CheckAttrChange(type, attribute.EffectId(), oldValue, attribute.CurValue());
    RunSideEffects(type, modifier);
    // Read again, because the calls above may have written the attribute meanwhile. The hooks get
    // this value even if a listener of the event writes once more.
    const float newValue = GetValueF(type);
    Announce(type);
    CallHooks(type, oldValue, newValue);
    return newValue - oldValue;
}

// With a HealAdd of 5000 a heal of 8 becomes 12, of which an HP of 90 out of 100 takes only 10.
// The lower bound of 0 keeps a large negative bonus from turning the factor negative.
float AttributeComponent::LimitHeal(float amount) {
    const float heal = std::max(1 + GetValueF(AttrType::HealAdd) / 10000.f, 0.f) * amount;
    const float hp = GetValueF(AttrType::HP), maxHP = GetValueF(AttrType::MaxHP);
    return hp + heal > maxHP ? maxHP - hp : heal;
}

bool AttributeComponent::HasResist(AttrType type) {
    switch (type) {
        case AttrType::Frozen:
            return GetValue(AttrType::FrozenResist) > 0;
        case AttrType::Repel:
            return GetValue(AttrType::RepelResist) > 0;
        case AttrType::Dizziness:
            return GetValue(AttrType::DizzinessResist) > 0;
        default:
            return false;
    }
}

void AttributeComponent::RunSideEffects(AttrType type, const AttributeModifier& modifier) {
    switch (type) {
        case AttrType::HP:
            if (EffectManager* effects = modifier.Add > 0 ? EffectManager::Ins() : nullptr)
                effects->ShowHemophagia(Entity, ToInt(modifier.Add));
            break;
        case AttrType::MaxHP:
            SyncHp(modifier);
            break;
        case AttrType::Snake:
            if (engine::Collider* collider = Entity->GetCollider()) collider->SetEnabled(GetValueF(type) == 0);
            break;
        case AttrType::ShieldHP:
            Entity->OnUpdateShieldHp();
            break;
        case AttrType::ShieldNumb:
            Entity->OnUpdateShieldNum();
            break;
        case AttrType::PlayerSize:
            Resize();
            break;
        default:
            break;
    }
}

// Lets HP follow a change of MaxHP. This is no heal and no hit, so none of HP's own side effects run.
void AttributeComponent::SyncHp(const AttributeModifier& modifier) {
    // MaxHP is stored already, so this is the new limit. Adding 20 to a MaxHP of 100 moves HP from
    // 60 to 80; taking 20 away leaves an HP of 60 alone but cuts 100 to 80.
    const float maxHP = GetValueF(AttrType::MaxHP);
    AttributeValue& hp = GetAttribute(AttrType::HP);
    if (modifier.Override && *modifier.Override > maxHP)
        hp.UpdateValue({.Add = *modifier.Override - maxHP});
    else if (modifier.Add > 0)
        hp.UpdateValue({.Add = modifier.Add});
    else if (modifier.Add < 0 && hp.CurValue() > maxHP)
        hp.UpdateValue({.Override = maxHP});
    else
        return;
    Announce(AttrType::HP);
}

void AttributeComponent::Resize() {
    engine::Node* object = Entity->EntityObj.Get();
    if (!object) return;
    // A monster that is being knocked back has shrunk for the moment.
    if (InitScale == engine::Vector3{}) InitScale = Entity->IsMonster() ? Entity->DefaultScale : object->LocalScale();
    // Scales from the size kept at the first call, so that changes do not pile up: from a scale of
    // 2, PlayerSize 5000 gives 3, and 0 gives 2 again.
    engine::Vector3 scale = InitScale * (1 + GetValueF(AttrType::PlayerSize) / 10000.f);
    scale.x = std::copysign(scale.x, object->LocalScale().x);   // a hero may have turned since
    object->SetLocalScale(scale);
    Entity->DefaultScale = scale;
}

void AttributeComponent::Announce(AttrType type) {
    engine::EventName& name = GetAttribute(type).ChangeEvent;
    if (name.IsEmpty()) name = _eventPrefix + int(type);
    if (size_t(type) < ReadyArgs.size())
        _bus->Notify(name, ReadyArgs[size_t(type)]);
    else
        _bus->Notify(name, {int(type)});
}

void AttributeComponent::CallHooks(AttrType type, float oldValue, float newValue) {
    switch (type) {
        case AttrType::HP:
        case AttrType::MaxHP:
            OnHpChanged(type, oldValue, newValue);
            break;
        case AttrType::CanAtk:
            Entity->OnCanAtk(oldValue, newValue);
            break;
        case AttrType::Frozen:
            Entity->OnFrozen(oldValue, newValue);
            break;
        case AttrType::SlowDown:
        case AttrType::HPSlowDownRate:
            // Speed itself is not written; its event is sent so that listeners to Speed hear of a
            // slowdown too.
            Announce(AttrType::Speed);
            break;
        case AttrType::Petrochemical:
            if (MonsterEntity* monster = AsMonster(Entity)) monster->SetPetrifactionState(newValue >= 1);
            Entity->OnPetrifaction(oldValue, newValue);
            break;
        case AttrType::ShieldHP:
            // Only the step from above 0 to 0 counts, so writing 0 to an empty shield does not
            // report its loss again.
            if (oldValue > 0 && newValue == 0) SkillConditionLogic::Ins().OnShieldHPGone(Entity);
            break;
        case AttrType::CobwebBinding:
            Entity->OnCobwebBinding(oldValue, newValue);
            break;
        case AttrType::Dizziness:
            Entity->OnDizziness(oldValue, newValue);
            break;
        case AttrType::Silence:
            Entity->OnSilence(oldValue, newValue);
            break;
        case AttrType::Frostbite:
            Entity->OnFrostbite(oldValue, newValue);
            break;
        case AttrType::Poisoning:
            Entity->OnPoisoning(oldValue, newValue);
            break;
        case AttrType::Lock:
            Entity->OnLock(oldValue, newValue);
            break;
        default:
            break;
    }
}

void AttributeComponent::OnHpChanged(AttrType type, float oldValue, float newValue) {
    if (type == AttrType::HP) {
        Entity->CurrHP = GetValue(AttrType::HP);
        if (Entity->Type == EntityType::HERO && newValue < oldValue)
            Entity->SkillComponent->CheckPassiveSkill(Entity, Entity, ConditionType::PlayerBeHit);
    }
    if (MonsterEntity* monster = AsMonster(Entity)) {
        if (monster->IsBoss()) {
            _bus->Notify(XEventConfig::BossHpChangePre, {oldValue, monster->Config->MonsterName});
        } else {
            SkillConditionLogic::Ins().MonsterBeHPChange(monster, monster);
        }
    }
    // The ratio is in 1/10,000: an HP write that leaves 30 of 120 gives 2500. A MaxHP of 0 is left
    // out, as it would be the divisor.
    if (const int maxHP = GetValue(AttrType::MaxHP); maxHP > 0) {
        const int ratio = ToInt(newValue / float(maxHP) * 10000.f);
        Entity->BuffComponent->CheckRemove(EBuffRemoveType::AttributeChange, int(AttrType::HP), ratio);
    }
}

// Shares become plain amounts before the write. With a base of 200 and a current value of 300,
// 1000 adds 20 under Percent but 30 under CurPercent. Writes leave the base alone, so repeated
// Percent entries each add the same amount.
void AttributeComponent::AddValue(AttrType key, AttrParamFlag flag, float value) {
    if (flag == AttrParamFlag::CurPercent) value = value / 10000.f * GetValueF(key);
    if (flag == AttrParamFlag::Percent) value = value / 10000.f * GetBaseValueF(key);
    SetValue(key, {.Add = value});
}

void AttributeComponent::AddValue(const KFValue& kfv) {
    AddValue(AttrType(kfv.key), AttrParamFlag(kfv.flag), kfv.value);
}

void AttributeComponent::Add(AttrType type, float value) {
    if (AttrSet.CheckValue(type)) {
        SetValue(type, {.Override = value});
        return;
    }
    AttrSet.AddValue({type, value});
    if (Entity && Enabled) Announce(type);
}

void AttributeComponent::CulAttrValues(const KFValue& kfv) {
    const auto type = AttrType(kfv.key);
    const auto flag = AttrParamFlag(kfv.flag);
    // Both share flags refer to the current value here, unlike in AddValue: 8000 turns 50 into 40.
    // Being an Override, the write skips the increase rate and the heal limit.
    const bool isShare = flag == AttrParamFlag::Percent || flag == AttrParamFlag::CurPercent;
    SetValue(type, {.Override = isShare ? kfv.value / 10000.f * GetValueF(type) : kfv.value});
}

int AttributeComponent::BloodReturn(int value) {
    const float maxHP = GetValueF(AttrType::MaxHP);
    // Rounded down, so that whole points are healed: at an HP of 95.5 out of 100 the gap of 4.5
    // counts as 4, and a value of 10 is cut to 4.
    const int missing = ToInt(std::floor(maxHP - GetValueF(AttrType::HP)));
    if (missing < 1) return 0;
    const int amount = std::min(missing, value);
    SetValue(AttrType::HP, {.Add = float(amount)});
    return amount;
}

void AttributeComponent::InitDefaultValue() {
    for (const AttributeCfg& row : AllRows<AttributeCfg>()) Add(AttrType(row.ID), float(row.DefaultNumb));
}

void AttributeComponent::CulLevelValue(std::span<const float> powerUp) {
    if (powerUp.empty()) return;
    // MaxHP goes first because HP is then filled up to it. With MaxHP 100, attack 10 and powerUp
    // {1.5, 0.05}, life becomes 150 of 150 and attack 1, the minimum, instead of 0.5.
    SetValue(AttrType::MaxHP, {.Override = powerUp[0] * float(GetValue(AttrType::MaxHP))});
    SetValue(AttrType::HP, {.Override = float(GetValue(AttrType::MaxHP))});
    if (powerUp.size() < 2) return;
    SetValue(AttrType::BasicAtk, {.Override = std::max(powerUp[1] * float(GetValue(AttrType::BasicAtk)), 1.f)});
}

// Reads only what the set holds, so an attribute that has not been read or written yet is missing
// from the list.
std::vector<std::string> AttributeComponent::GetAllAttr() const {
    std::vector<std::string> texts;
    for (const AttributeValue& attribute : AttrSet.Attrs())
        if (const AttributeCfg* row = attribute.Config(); row && row->IfShow != 0)
            texts.push_back(fmt::format("{},{}", row->ID, attribute.CurValue()));
    return texts;
}

}   // namespace game::battle
