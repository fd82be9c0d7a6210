/*
 * Reads a JSON tree into a value of any described type. ReadJson picks a reader by the kind of the
 * type, and the readers for lists, maps, pointers and records call it again for their parts.
 * Scalars pass through ToFloat, ToInt or ToEnumNumber, which return nullopt for what they can't
 * convert; the target then keeps its old value. That is how a record keeps its defaults for fields
 * that the JSON lacks or gets wrong.
 */
#include "engine/json/Json.h"

#include "engine/text/Parse.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine {

namespace {
// Cuts towards zero, so -3.9 gives -3. The limits are checked first because casting a double
// outside the range is undefined. INT64_MAX has no exact double, so the upper check uses the next
// number, 2 to the power of 63.
std::int64_t Truncate(double number) {
    if (std::isnan(number)) return 0;
    if (number >= 9223372036854775808.0) return INT64_MAX;
    return number < -9223372036854775808.0 ? INT64_MIN : static_cast<std::int64_t>(number);
}

std::optional<double> ToFloat(const Json& json) {
    if (json.is_number()) return json.get<double>();
    if (json.is_boolean()) return json.get<bool>();
    return json.is_string() ? ParseDouble(json.get_ref<const std::string&>()) : std::nullopt;
}

std::optional<std::int64_t> ToInt(const Json& json) {
    // Comes before the check for integers, which is true for unsigned numbers too. Larger ones are
    // capped at INT64_MAX instead of turning negative.
    if (json.is_number_unsigned()) {
        return static_cast<std::int64_t>(std::min<std::uint64_t>(json.get<std::uint64_t>(), INT64_MAX));
    }
    if (json.is_number_integer()) return json.get<std::int64_t>();
    if (json.is_string()) {
        // Tried before the way through double, which would round whole numbers above 2 to the
        // power of 53: 9007199254740993 would become 9007199254740992.
        if (const auto whole = ParseInt64(json.get_ref<const std::string&>())) return whole;
    }
    const std::optional<double> number = ToFloat(json);
    return number ? std::optional(Truncate(*number)) : std::nullopt;
}

// Accepts an object with the number under "value__", a name of the enum, or anything that ToInt
// converts. Names come first; a text that isn't one may still be a number.
std::optional<std::int64_t> ToEnumNumber(const Json& json, const DataType& type) {
    if (json.is_object()) return ToInt(Child(json, "value__"));
    if (json.is_string() && type.Names) {
        if (const auto named = type.Names().Find(json.get_ref<const std::string&>())) return *named;
    }
    return ToInt(json);
}

void ReadInt(const Json& json, const DataType& type, void* value) {
    // ToInt would cap these at INT64_MAX, so they are copied as they are.
    if (json.is_number_unsigned() && type.Size == 8 && !type.IsSigned) {   // above the range of int64
        const auto number = json.get<std::uint64_t>();
        std::memcpy(value, &number, sizeof number);
    } else if (const auto number = ToInt(json)) {
        type.StoreInt(value, *number);
    }
}

void ReadFloat(const Json& json, const DataType& type, void* value) {
    const std::optional<double> number = ToFloat(json);
    if (!number) return;
    if (type.Size == sizeof(float)) {
        *static_cast<float*>(value) = static_cast<float>(*number);
    } else {
        *static_cast<double*>(value) = *number;
    }
}

void ReadText(const Json& json, std::string& text) {
    if (json.is_string()) {
        text = json.get_ref<const std::string&>();
    } else if (json.is_null()) {
        text.clear();
    } else if (json.is_primitive()) {
        text = ToJsonText(json);
    }
}

// JSON keys are always texts, so numbers and enums are parsed from them. It returns false if that
// fails, and ReadMap passes this on to Add.
bool ReadMapKey(const std::string& text, const DataType& type, void* key) {
    if (type.Kind == DataKind::Text) {
        *static_cast<std::string*>(key) = text;
        return true;
    }
    const auto number = type.Kind == DataKind::Enum ? ToEnumNumber(text, type) : ParseInt64(text);
    if (number) type.StoreInt(key, *number);
    return number.has_value();
}

void ReadList(const Json& json, const DataType& type, void* list) {
    if (!json.is_array() && !json.is_null()) return;
    // The new items replace the old ones instead of joining them. For null the loop has nothing to
    // visit, so the list ends up empty.
    type.Clear(list);
    for (const Json& child : json) {
        type.Add(list, [&](void*, void* item) {
            ReadJson(child, *type.Item, item);
            return true;
        });
    }
}

void ReadMap(const Json& json, const DataType& type, void* map) {
    if (!json.is_object() && !json.is_null()) return;
    type.Clear(map);
    for (const auto& entry : json.items()) {
        const Json& child = entry.value();
        if (child.is_null() && type.Item->Kind == DataKind::Pointer) continue;   // users of a map expect no null in it
        type.Add(map, [&](void* key, void* item) {
            ReadJson(child, *type.Item, item);
            return ReadMapKey(entry.key(), *type.Key, key);
        });
    }
}

void ReadPointer(const Json& json, const DataType& type, void* pointer) {
    if (json.is_null()) {
        type.Clear(pointer);
    } else {
        type.Add(pointer, [&](void*, void* item) {
            ReadJson(json, *type.Item, item);
            return true;
        });
    }
}

void ReadRecord(const Json& json, const DataType& type, void* record) {
    if (!json.is_object()) return;
    const FieldList& fields = type.Fields();
    std::size_t expected = 0;   // keys mostly come in the order of the fields
    for (const auto& [name, child] : json.get_ref<const Json::object_t&>()) {
        const Field* field =
            expected < fields.size() && fields[expected].Name == name ? &fields[expected] : fields.Find(name);
        if (!field) continue;
        // Counts on from the field just found: with fields x, y, z and the keys x, z, the second
        // key misses y, is searched for, and moves this to 3. Unknown keys leave it as it was.
        expected = static_cast<std::size_t>(field - &fields[0]) + 1;
        // Checked only here, so that a field that isn't read back still moves the expected place
        // on.
        if (field->IsReadBack) ReadJson(child, *field->Type, field->In(record));
    }
}
}   // namespace

void ReadJson(const Json& json, const DataType& type, void* value) {
    switch (type.Kind) {
        case DataKind::Bool:
            // Compares with JSON strings. A real bool fails both comparisons and gets through
            // ToFloat as 1 or 0, as do numbers and numeric strings.
            if (json == "true" || json == "True") {
                *static_cast<bool*>(value) = true;
            } else if (json == "false" || json == "False") {
                *static_cast<bool*>(value) = false;
            } else if (const auto number = ToFloat(json)) {
                *static_cast<bool*>(value) = *number != 0;
            }
            return;
        case DataKind::Int:
            return ReadInt(json, type, value);
        case DataKind::Float:
            return ReadFloat(json, type, value);
        case DataKind::Text:
            return ReadText(json, *static_cast<std::string*>(value));
        case DataKind::Enum:
            if (const auto number = ToEnumNumber(json, type)) type.StoreInt(value, *number);
            return;
        case DataKind::List:
            return ReadList(json, type, value);
        case DataKind::Map:
            return ReadMap(json, type, value);
        case DataKind::Pointer:
            return ReadPointer(json, type, value);
        case DataKind::Record:
            return ReadRecord(json, type, value);
        case DataKind::Tree:
            *static_cast<Json*>(value) = json;
            return;
        case DataKind::Own:
            return type.Read(value, json);
    }
}

}   // namespace engine
