#pragma once

#include "engine/core/Record.h"

#include <nlohmann/json.hpp>

#include <cstddef>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// A JSON text as a tree. Objects keep the order of their keys; whole numbers and floats stay apart.
// Never reach into it by `json["key"]` when it came from outside: a missing key crashes there. Use Child and Get.
using Json = nlohmann::ordered_json;

struct JsonError {
    int Line = 0;   // from 1
    std::string Message;
};

// None when the text is malformed or nested deeper than 100; the error then tells where and what was expected.
std::optional<Json> ParseJson(std::string_view text, JsonError* error = nullptr);

// What stands for an enumeration and for 'no value' (an empty optional or pointer).
enum class JsonForm {
    Plain,    // number; null
    Stored,   // {"value__":number}; null. The form of saved blocks
    Kit,      // number; "" for a text, [] for a list, {} for a map, else null. The form of kits and analytics
};

// Writes a value by its type: `ToJsonText(hero)`, `ToJsonText(heroesById)`, `ToJsonText(json)`. Records are written by
// their list of fields. Throws std::logic_error when a record refers back to one that is being written.
template <class T>
std::string ToJsonText(const T& value, JsonForm form = JsonForm::Plain);
template <class T>
std::string ToIndentedJsonText(const T& value, JsonForm form = JsonForm::Plain);
template <class T>
Json ToJson(const T& value, JsonForm form = JsonForm::Plain);

// Reads what fits and leaves the rest as it is: missing keys, unknown keys and values of another kind change nothing.
// Numbers, texts and bools convert into each other. Null empties texts, lists, maps, optionals and pointers.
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

// None when the text is malformed.
template <class T>
std::optional<T> FromJsonText(std::string_view text) {
    const std::optional<Json> json = ParseJson(text);
    return json ? std::optional(FromJson<T>(*json)) : std::nullopt;
}

// The value under a key or at a place of a list; a null value when there is none. `Child(Child(answer, "data"), 0)`.
const Json& Child(const Json& json, std::string_view key);
const Json& Child(const Json& json, std::size_t place);

// `Get<int>(answer, "code", -1)`: the fallback when the key is missing or null.
template <class T>
T Get(const Json& json, std::string_view key, T fallback = T()) {
    const Json& child = Child(json, key);
    if (!child.is_null()) ReadJson(child, fallback);
    return fallback;
}

// Writes a JSON text piece by piece, for what is no record:
//     JsonWriter writer;
//     writer.BeginObject().Key("Name").Write(name).Key("Heroes").Write(heroes).EndObject();
//     return writer.Take();
class JsonWriter {
public:
    explicit JsonWriter(JsonForm form = JsonForm::Plain, bool isIndented = false)
        : _form(form), _isIndented(isIndented) {}

    JsonWriter& BeginObject() { return Begin('{'); }
    JsonWriter& EndObject() { return End('}'); }
    JsonWriter& BeginList() { return Begin('['); }
    JsonWriter& EndList() { return End(']'); }
    JsonWriter& Key(std::string_view key);

    template <class T>
    JsonWriter& Write(const T& value) {
        return Write(&value, DataTypeOf<T>);
    }
    JsonWriter& Write(const void* value, const DataType& type);
    JsonWriter& Write(std::string_view text);
    JsonWriter& Write(const std::string& text) { return Write(std::string_view(text)); }
    JsonWriter& Write(const char* text) { return Write(std::string_view(text)); }
    JsonWriter& WriteNull() { return WriteReady("null"); }

    // A value that is JSON text already.
    JsonWriter& WriteReady(std::string_view json);

    std::string Take() { return std::move(_text); }

private:
    struct Place {
        const void* Value;
        const DataType* Type;
    };

    JsonWriter& Begin(char bracket);
    JsonWriter& End(char bracket);
    void BeginValue();
    void NewLine();
    void Quote(std::string_view text);
    template <class Number>
    void WriteNumber(Number number);
    template <class Number>
    void WriteFloat(Number number);
    void WriteTree(const Json& json);
    void WriteRecord(const void* record, const DataType& type);
    void WritePointer(const void* pointer, const DataType& type);
    void WriteMapKey(const void* key, const DataType& type);

    std::string _text;
    JsonForm _form;
    bool _isIndented;
    bool _isFirst = true;   // no comma before the next value or key
    int _depth = 0;
    std::vector<Place> _open;   // what is being written, to notice a cycle
};

template <class T>
std::string ToJsonText(const T& value, JsonForm form) {
    return JsonWriter(form).Write(value).Take();
}

template <class T>
std::string ToIndentedJsonText(const T& value, JsonForm form) {
    return JsonWriter(form, true).Write(value).Take();
}

template <class T>
Json ToJson(const T& value, JsonForm form) {
    return ParseJson(ToJsonText(value, form)).value();
}

}   // namespace engine
