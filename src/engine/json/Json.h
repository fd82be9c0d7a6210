#pragma once

#include "engine/core/value/Record.h"
#include "engine/json/JsonWriter.h"
#include "engine/math/Vector.h"

#include <nlohmann/json.hpp>

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A JSON document. Objects keep the order of their keys; whole numbers and floats stay apart.
// Never reach into it by `json["key"]` when it came from outside: a missing key crashes there. Use Child and Get.
using Json = nlohmann::ordered_json;

RECORD(Vector2, x, y)
RECORD(Vector3, x, y, z)

struct JsonError {
    int Line = 0;   // from 1
    std::string Message;
};

// Returns nullopt if the text is malformed or nested deeper than 100; `error` then says where and why.
std::optional<Json> ParseJson(std::string_view text, JsonError* error = nullptr);

// Returns a value as a JSON tree instead of a string.
template <class T>
Json ToJson(const T& value, JsonForm form = JsonForm::Plain) {
    return ParseJson(ToJsonText(value, form)).value();
}

// Reads a value leniently: missing keys, unknown keys and values of another type change nothing.
// Numbers, strings and bools convert into each other. Null empties strings, lists, maps, optionals and pointers.
template <class T>
void ReadJson(const Json& json, T& value) {
    ReadJson(json, DataTypeOf<T>, &value);
}
void ReadJson(const Json& json, const DataType& type, void* value);

template <class T>
T FromJson(const Json& json) {
    T value{};
    ReadJson(json, value);
    return value;
}

// Returns nullopt if the text is malformed.
template <class T>
std::optional<T> FromJsonText(std::string_view text) {
    const std::optional<Json> json = ParseJson(text);
    return json ? std::optional(FromJson<T>(*json)) : std::nullopt;
}

// Returns the value under a key or at an index, or a JSON null. `Child(Child(answer, "data"), 0)`.
const Json& Child(const Json& json, std::string_view key);
const Json& Child(const Json& json, std::size_t place);

// `Get<int>(answer, "code", -1)`: the fallback when the key is missing or null.
template <class T>
T Get(const Json& json, std::string_view key, T fallback = T()) {
    const Json& child = Child(json, key);
    if (!child.is_null()) ReadJson(child, fallback);
    return fallback;
}

}   // namespace engine
