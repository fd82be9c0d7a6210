/*
 * Stores attributes in a list, with a table of places that finds ids below IndexedIds directly;
 * other ids are searched for. AddValue and Clear have to change both together, because GetValue
 * relies on the table to index the list.
 */
#include "battle/entity/attribute/AttributeSet.h"

#include "framework/table/Rows.h"
#include "tables/AttributeCfg.h"

#include <algorithm>

namespace game::battle {

AttributeValue::AttributeValue(AttrType name, float value) : _name(name), _baseValue(value) {
    if (const AttributeCfg* config = Config()) {
        _effectId = config->EffectId;
        if (config->range.size() == 2) {
            _min = float(config->range[0]);
            _max = float(config->range[1]);
        }
    }
    // Only the current value is held within the range; the base keeps the value as it was given.
    _curValue = LimitToRange(value);
}

const AttributeCfg* AttributeValue::Config() const { return FindRow<AttributeCfg>(int(_name)); }

AttributeValue& AttributeSet::AddValue(const AttributeValue& value) {
    if (AttributeValue* stored = GetValue(value.Name())) return *stored;
    _attrs.emplace_back(value).ChangeEvent = {};   // a copy may come from another entity
    // The size after appending is the index plus 1, which leaves 0 free for absent attributes.
    if (unsigned(value.Name()) < IndexedIds) _places[unsigned(value.Name())] = uint16_t(_attrs.size());
    return _attrs.back();
}

void AttributeSet::Clear() {
    _attrs.clear();
    _places.fill(0);
}

void AttributeSet::Copy(const AttributeSet& other) {
    for (const AttributeValue& value : other._attrs) AddValue(value);
}

AttributeValue* AttributeSet::Search(AttrType type) {
    const auto found = std::ranges::find(_attrs, type, &AttributeValue::Name);
    return found == _attrs.end() ? nullptr : &*found;
}

}   // namespace game::battle
