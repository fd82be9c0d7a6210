/*
 * Registers the properties of a record, reports their writes and converts them from and to JSON.
 * Each Property adds itself to its owner while the record is constructed, and that order is also
 * the order of the JSON. A write goes from Property through Written to OnPropertyChanged, then to
 * the callbacks of the property and last to the listeners of the whole record. Reading JSON
 * bypasses this path and fills the values directly.
 */
#include "data/record/NotifyPropertyChanged.h"

#include "engine/json/Json.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace game {
namespace {

using engine::DataKind;
using engine::DataType;
using engine::Json;
using engine::JsonForm;
using engine::JsonWriter;
using engine::Value;

// No property has the address 0, so this key can't collide with one from KeyOf.
constexpr uint64_t allProperties = 0;

// The address serves as the key, which works because properties can't be copied and stay in their
// record.
uint64_t KeyOf(const PropertyBase& property) { return reinterpret_cast<uintptr_t>(&property); }

void CheckName(std::string_view name) {
    if (name.find_first_not_of(" \t\r\n") == name.npos)
        throw std::invalid_argument("Value cannot be white space or null.");
}

[[noreturn]] void RefuseValue(const Value& value, const Value& present, std::string_view name) {
    if (value.IsNone())
        throw std::invalid_argument(
            fmt::format("Cannot assign a null value to a property of a non nullable type.\nProperty name: {}\n"
                        "Property type: {}",
                        name, present.TypeName()));
    throw std::invalid_argument(
        fmt::format("Cannot assign a new value to a property because their types are not compatible.\nValue type: {}\n"
                    "Property name: {}\nProperty type: {}",
                    value.TypeName(), name, present.TypeName()));
}

bool HasValue(const void* value, const DataType& type) {
    bool hasValue = type.Kind != DataKind::Pointer;
    // Walk visits the item of a pointer only if there is one, so an empty optional gives false and
    // WriteProperty leaves out its key.
    if (!hasValue) type.Walk(value, [&](const void*, const void*) { hasValue = true; });
    return hasValue;
}

// Whether ReadJson can convert it. For other values it would leave the property unchanged without an error.
bool Fits(const Json& json, const DataType& type) {
    switch (type.Kind) {
        case DataKind::List:
            return json.is_array() || json.is_null();
        case DataKind::Map:
        case DataKind::Record:
            return json.is_object() || json.is_null();
        case DataKind::Pointer:
            return json.is_null() || Fits(json, *type.Item);
        case DataKind::Bool:
        case DataKind::Int:
        case DataKind::Float:
        case DataKind::Text:
            // Any single value passes, also null or a text for a number; only lists and objects
            // are refused.
            return json.is_primitive();
        default:
            return true;
    }
}

}   // namespace

NotifyPropertyChanged::NotifyPropertyChanged() = default;
NotifyPropertyChanged::~NotifyPropertyChanged() = default;

PropertyBase::PropertyBase(NotifyPropertyChanged* owner, std::string_view name, const DataType& type, void* value)
    : _owner(owner), _name(name), _type(&type), _value(value) {
    CheckName(name);
    // PlaceOf returns the number of properties for an unknown name, so a smaller place means that
    // the name is taken.
    if (owner->PlaceOf(name) < owner->_properties.size())
        throw std::invalid_argument(
            fmt::format("This instance already contains a registered property named '{}'.", name));
    owner->_properties.push_back(this);
}

// A listener of any property counts, not just of this one. Without listeners a write skips the
// copies of the old and the new value.
bool PropertyBase::IsHeard() const { return _owner->_callbacks.Keys() != 0; }

void PropertyBase::Written(const Value& oldValue) {
    // With the callbacks switched off, a write doesn't reach OnPropertyChanged either, so a
    // DataBlock isn't marked for saving by it.
    if (_owner->IsPropertyChangedCallbackInvokingEnabled) _owner->OnPropertyChanged();
    if (IsHeard()) _owner->Tell(*this, oldValue);
}

bool PropertyBase::IsEqual(const void* other) const {
    // Compares the stored JSON texts, which works for lists, maps and records without an
    // operator== of their own.
    return JsonWriter(JsonForm::Stored).Write(_value, *_type).Take() ==
           JsonWriter(JsonForm::Stored).Write(other, *_type).Take();
}

// Goes straight to the record: listeners hear nothing of an edit in place, and the switch for
// callbacks has no effect on it.
void PropertyBase::Edited() { _owner->OnPropertyChanged(); }

engine::Subscription NotifyPropertyChanged::RegisterPropertyChangedCallback(std::string_view propertyName,
                                                                            PropertyChangedCallbackHandler callback) {
    return _callbacks.Add(KeyOf(FindOrThrow(propertyName)), std::move(callback));
}

void NotifyPropertyChanged::Tell(PropertyBase& property, const Value& oldValue) {
    // Both rounds share these args, so a Handled set by a callback is still seen by the listeners
    // of the whole record.
    PropertyChangedCallbackArgs args{*this, property.Name(), oldValue, property.ToValue()};
    if (IsPropertyChangedCallbackInvokingEnabled) _callbacks.CallOldestFirst(KeyOf(property), args);
    if (IsPropertyChangedEventInvokingEnabled) _callbacks.CallOldestFirst(allProperties, args);
}

std::string NotifyPropertyChanged::ToJSON() const {
    JsonWriter writer(JsonForm::Stored);
    writer.BeginObject();
    WriteMembers(writer);
    writer.EndObject();
    return writer.Take();
}

Value NotifyPropertyChanged::GetValue(std::string_view propertyName) const {
    return FindOrThrow(propertyName).ToValue();
}

void NotifyPropertyChanged::SetValue(const Value& value, std::string_view propertyName, bool forceSetValue) {
    PropertyBase& property = FindOrThrow(propertyName);
    // Assign returns true for an equal value that it skips, so only a value of the wrong type is
    // refused.
    if (!property.Assign(value, forceSetValue)) RefuseValue(value, property.ToValue(), propertyName);
}

engine::Subscription NotifyPropertyChanged::PropertyChanged(PropertyChangedCallbackHandler listener) {
    return _callbacks.Add(allProperties, std::move(listener));
}

void NotifyPropertyChanged::WriteMembers(JsonWriter& writer) const {
    for (const PropertyBase* property : _properties) WriteProperty(writer, *property);
}

void NotifyPropertyChanged::WriteProperty(JsonWriter& writer, const PropertyBase& property) const {
    if (HasValue(property._value, *property._type)) writer.Key(property.Name()).Write(property._value, *property._type);
}

bool NotifyPropertyChanged::ReadProperties(const Json& json) {
    size_t expected = 0;   // keys mostly come in the order of the properties
    // Throws if the JSON is no object, so callers check that first.
    for (const auto& [name, child] : json.get_ref<const Json::object_t&>()) {
        // Tries the place after the last match and searches only if that fails. With properties A,
        // B, C and keys A, C, the key C misses at 1, is found at 2, and 3 is expected next.
        const size_t place =
            expected < _properties.size() && _properties[expected]->Name() == name ? expected : PlaceOf(name);
        // An unknown key is skipped and leaves the expected place alone. Its value isn't kept, so
        // the next write of the record drops it.
        if (place == _properties.size()) continue;
        const PropertyBase& property = *_properties[place];
        // Properties read before this one keep their new values; nothing is rolled back.
        if (!Fits(child, *property._type)) return false;
        ReadJson(child, *property._type, property._value);
        expected = place + 1;
    }
    return true;
}

size_t NotifyPropertyChanged::PlaceOf(std::string_view name) const {
    const auto found = std::ranges::find(_properties, name, &PropertyBase::Name);
    return size_t(found - _properties.begin());
}

PropertyBase& NotifyPropertyChanged::FindOrThrow(std::string_view name) const {
    // A blank name gets its own message, apart from that for an unknown one.
    CheckName(name);
    const size_t place = PlaceOf(name);
    if (place < _properties.size()) return *_properties[place];
    throw std::invalid_argument(fmt::format("There is no registered property called '{}' in this instance.", name));
}

}   // namespace game
