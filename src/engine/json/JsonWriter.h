#pragma once

#include "engine/core/value/DataType.h"

#include <cstddef>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// How enumerations and missing values (an empty optional or pointer) are written.
enum class JsonForm {
    Plain,    // number; null
    Stored,   // {"value__":number}; null. The form of saved blocks
    Kit,      // number; "" for a string, [] for a list, {} for a map, else null. The form of kits and analytics
};

// Writes a value by its type: `ToJsonText(hero)`, `ToJsonText(heroesById)`, `ToJsonText(json)`. Records are written by
// their list of fields. Throws std::logic_error when a record refers back to one that is being written.
template <class T>
std::string ToJsonText(const T& value, JsonForm form = JsonForm::Plain);
template <class T>
std::string ToIndentedJsonText(const T& value, JsonForm form = JsonForm::Plain);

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

    std::string Take() { return std::exchange(_text, {}); }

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
    void QuoteSpecial(std::string_view& text);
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
    std::vector<Place> _open;              // the records being written, to notice a cycle
    DataKind _holder = DataKind::Record;   // the kind of container that holds the value being written
};

template <class T>
std::string ToJsonText(const T& value, JsonForm form) {
    return JsonWriter(form).Write(value).Take();
}

template <class T>
std::string ToIndentedJsonText(const T& value, JsonForm form) {
    return JsonWriter(form, true).Write(value).Take();
}

}   // namespace engine
