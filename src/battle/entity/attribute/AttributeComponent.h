#pragma once

#include "battle/entity/BaseComponent.h"
#include "battle/entity/attribute/AttributeSet.h"
#include "engine/core/event/EventName.h"
#include "engine/math/Numbers.h"
#include "engine/math/Vector.h"

#include <span>
#include <string>
#include <vector>

namespace engine {
class TextBus;
}

namespace game::battle {

struct KFValue;

// The numbers of an entity. An attribute comes into being, with its row's default, when it is first read or written.
// It also works without an entity, for heroes outside a battle; it then sends no events and has no side effects.
class AttributeComponent final : public BaseComponent {
public:
    // The name under which a write is announced on ZaveDedi::StrEventMgr(). The only argument is the attribute's id.
    static engine::EventName ChangeEvent(int insID, AttrType type);
    static int GetDefaultValue(AttrType type);

    void OnInit() override;
    void Reset() {
        AttrSet.Clear();
        InitScale = {};
    }

    AttributeValue& GetAttribute(AttrType type) {
        AttributeValue* found = AttrSet.GetValue(type);
        return found ? *found : CreateAttribute(type);
    }
    int GetValue(AttrType type) { return engine::ToInt(GetValueF(type)); }
    float GetValueF(AttrType type) { return GetAttribute(type).CurValue(); }
    float GetBaseValueF(AttrType type) { return GetAttribute(type).BaseValue(); }
    void UpdateAllCur2BaseAttr();

    // The one way to change a value: `SetValue(AttrType::HP, {.Add = 40})`. It applies resistance, increase rate, heal
    // bonus and cap, and returns the change that was made. Listeners run inside the call and may write again.
    float SetValue(AttrType type, const AttributeModifier& write);
    bool HasResist(AttrType type);

    // Adds an amount: the value itself, or a share of the base or current value, as the flag says.
    void AddValue(AttrType key, AttrParamFlag flag, float value);
    void AddValue(const KFValue& kfv);
    // Sets an attribute. One that the set lacks is created with this base value too, and without side effects.
    void Add(AttrType type, float value);
    // Sets an attribute to the row's value, or to that share of its current value.
    void CulAttrValues(const KFValue& kfv);
    // Heals up to this much and returns the amount, before the heal bonus.
    int BloodReturn(int value);

    void InitDefaultValue();

    AttributeSet AttrSet;
    engine::Vector3 InitScale;   // of the entity's object, before PlayerSize first changed it

    // Nothing in the game calls these yet.
    int GetBaseValue(AttrType type) { return engine::ToInt(GetBaseValueF(type)); }
    void SetBaseValue(AttrType type, float baseValue) { GetAttribute(type).SetBaseValue(baseValue); }
    // Multiplies life by powerUp[0] and attack by powerUp[1].
    void CulLevelValue(std::span<const float> powerUp);
    // Adds the attributes of the other component that this one lacks.
    void CopyFrom(const AttributeComponent& other) { AttrSet.Copy(other.AttrSet); }
    // "id,value" for each attribute that players are shown.
    std::vector<std::string> GetAllAttr() const;

private:
    AttributeValue& CreateAttribute(AttrType type);
    float LimitHeal(float amount);
    void RunSideEffects(AttrType type, const AttributeModifier& modifier);
    void SyncHp(const AttributeModifier& modifier);
    void Resize();
    void Announce(AttrType type);
    void CallHooks(AttrType type, float oldValue, float newValue);
    void OnHpChanged(AttrType type, float oldValue, float newValue);

    engine::EventName _eventPrefix;
    engine::TextBus* _bus = nullptr;
};

}   // namespace game::battle
