#pragma once

#include "battle/entity/attribute/AttrType.h"
#include "engine/core/Recycling.h"
#include "engine/core/event/EventName.h"

#include <array>
#include <cstdint>

namespace game {
struct AttributeCfg;
}

namespace game::battle {

// One attribute: its current value, held within the range of its row, and the base that percentages refer to.
class AttributeValue {
public:
    static constexpr float DefaultMax = 2147483646.f;

    AttributeValue(AttrType name, float value);   // with the range of its row

    AttrType Name() const { return _name; }
    const AttributeCfg* Config() const;   // null without a row
    int EffectId() const { return _effectId; }

    float CurValue() const { return _curValue; }
    float BaseValue() const { return _baseValue; }
    void UpdateCur2BaseValue() { _baseValue = _curValue; }

    void UpdateValue(const AttributeModifier& modifier) { _curValue = GetTargetValue(modifier, _curValue); }
    // Returns what the modifier would make of currValue.
    float GetTargetValue(const AttributeModifier& modifier, float currValue) const {
        return LimitToRange(modifier.Override ? *modifier.Override
                                              : (currValue + modifier.Add) * (1 + modifier.Multiply));
    }

    engine::EventName ChangeEvent;   // cached by the component; empty until the first announcement

    // Nothing in the game calls this yet.
    void SetBaseValue(float value) { _baseValue = value; }

private:
    float LimitToRange(float value) const { return value < _min ? _min : value > _max ? _max : value; }

    AttrType _name;
    float _curValue, _baseValue;
    float _min = 0, _max = DefaultMax;
    int _effectId = 0;
};

// The attributes that an entity has read or written, in that order. Adding one moves the others, so keep no pointer.
class AttributeSet {
public:
    // Returns null when the set lacks the attribute.
    AttributeValue* GetValue(AttrType type) {
        if (unsigned(type) >= IndexedIds) return Search(type);
        const int place = _places[unsigned(type)];
        return place ? &_attrs[size_t(place - 1)] : nullptr;
    }
    bool CheckValue(AttrType type) { return GetValue(type) != nullptr; }

    // Returns the stored attribute: one that is there already stays as it is.
    AttributeValue& AddValue(const AttributeValue& value);
    void Clear();

    engine::RecycledVector<AttributeValue>& Attrs() { return _attrs; }
    const engine::RecycledVector<AttributeValue>& Attrs() const { return _attrs; }

    // Nothing in the game calls this yet.

    // Adds the attributes of the other set that this one lacks.
    void Copy(const AttributeSet& other);

private:
    static constexpr unsigned IndexedIds = 400;   // all attributes and their increase rates

    AttributeValue* Search(AttrType type);

    engine::RecycledVector<AttributeValue> _attrs;
    std::array<uint16_t, IndexedIds> _places{};   // index + 1, or 0
};

}   // namespace game::battle
