#include "engine/json/JsonWriter.h"

#include "engine/json/Json.h"
#include "engine/text/Utf8.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>
#include <stdexcept>

namespace engine {

namespace {
// Returns the escape sequence for a character within quotes; empty if it needs none.
std::string_view EscapeOf(char letter) {
    switch (letter) {
        case '"':
            return "\\\"";
        case '\\':
            return "\\\\";
        case '\n':
            return "\\n";
        case '\r':
            return "\\r";
        case '\t':
            return "\\t";
        case '\b':
            return "\\b";
        case '\f':
            return "\\f";
        default:
            return {};
    }
}

const char* CycleMessage(DataKind holder) {
    switch (holder) {
        case DataKind::List:
            return "List item is referring to earlier object. This would cause circular JSON.";
        case DataKind::Map:
            return "Dictionary value is referring to earlier object. This would cause circular JSON.";
        default:
            return "Class field is referring to earlier object. This would cause circular JSON.";
    }
}
}   // namespace

void JsonWriter::NewLine() {
    if (!_isIndented) return;
    _text += '\n';
    _text.append(static_cast<std::size_t>(_depth) * 4, ' ');
}

void JsonWriter::BeginValue() {
    if (!_isFirst) _text += ',';
    if (!_isFirst || _text.ends_with('[')) NewLine();
    _isFirst = false;
}

JsonWriter& JsonWriter::Begin(char bracket) {
    BeginValue();
    _text += bracket;
    _isFirst = true;
    ++_depth;
    return *this;
}

JsonWriter& JsonWriter::End(char bracket) {
    --_depth;
    if (!_isFirst) NewLine();
    _text += bracket;
    _isFirst = false;
    return *this;
}

JsonWriter& JsonWriter::Key(std::string_view key) {
    if (!_isFirst) _text += ',';
    NewLine();
    Quote(key);
    _text += _isIndented ? ": " : ":";
    _isFirst = true;
    return *this;
}

JsonWriter& JsonWriter::WriteReady(std::string_view json) {
    BeginValue();
    _text += json;
    return *this;
}

JsonWriter& JsonWriter::Write(std::string_view text) {
    BeginValue();
    Quote(text);
    return *this;
}

void JsonWriter::Quote(std::string_view text) {
    _text += '"';
    while (!text.empty()) {
        const auto isPlain = [](char c) { return c >= ' ' && c <= '~' && c != '"' && c != '\\'; };
        const auto plain = std::ranges::find_if_not(text, isPlain) - text.begin();
        _text += text.substr(0, static_cast<std::size_t>(plain));
        text.remove_prefix(static_cast<std::size_t>(plain));
        if (!text.empty()) QuoteSpecial(text);
    }
    _text += '"';
}

// Writes one special character. Invalid bytes are replaced, or the JSON could not be parsed again.
void JsonWriter::QuoteSpecial(std::string_view& text) {
    const char letter = text.front();
    const std::string_view escape = EscapeOf(letter);
    const char32_t character = TakeCharacter(text);
    if (!escape.empty()) {
        _text += escape;
    } else if (character < U' ') {
        fmt::format_to(std::back_inserter(_text), "\\u{:04x}", static_cast<unsigned>(character));
    } else {
        AppendCharacter(_text, character);
    }
}

template <class Number>
void JsonWriter::WriteNumber(Number number) {
    BeginValue();
    char digits[32];
    _text.append(digits, std::to_chars(digits, digits + sizeof digits, number).ptr);
}

template <class Number>
void JsonWriter::WriteFloat(Number number) {
    if (!std::isfinite(number)) {
        WriteNull();
        return;
    }
    const std::size_t start = _text.size();
    WriteNumber(number);
    if (_text.find_first_of(".e", start) == std::string::npos) _text += ".0";   // stays a float when read
}

JsonWriter& JsonWriter::Write(const void* value, const DataType& type) {
    switch (type.Kind) {
        case DataKind::Bool:
            WriteReady(*static_cast<const bool*>(value) ? "true" : "false");
            break;
        case DataKind::Int: {
            const std::int64_t number = type.LoadInt(value);
            type.Size == 8 && !type.IsSigned ? WriteNumber(static_cast<std::uint64_t>(number)) : WriteNumber(number);
            break;
        }
        case DataKind::Float:
            type.Size == sizeof(float) ? WriteFloat(*static_cast<const float*>(value))
                                       : WriteFloat(*static_cast<const double*>(value));
            break;
        case DataKind::Text:
            Write(*static_cast<const std::string*>(value));
            break;
        case DataKind::Enum:
            if (_form == JsonForm::Stored) BeginObject().Key("value__");
            WriteNumber(type.LoadInt(value));
            if (_form == JsonForm::Stored) EndObject();
            break;
        case DataKind::List:
            BeginList();
            type.Walk(value, [&](const void*, const void* item) {
                _holder = DataKind::List;
                Write(item, *type.Item);
            });
            EndList();
            break;
        case DataKind::Map:
            BeginObject();
            type.Walk(value, [&](const void* key, const void* item) {
                WriteMapKey(key, *type.Key);
                _holder = DataKind::Map;
                Write(item, *type.Item);
            });
            EndObject();
            break;
        case DataKind::Pointer:
            WritePointer(value, type);
            break;
        case DataKind::Record:
            WriteRecord(value, type);
            break;
        case DataKind::Tree:
            WriteTree(*static_cast<const Json*>(value));
            break;
        case DataKind::Own:
            type.Write(value, *this);
            break;
    }
    return *this;
}

void JsonWriter::WriteMapKey(const void* key, const DataType& type) {
    if (type.Kind == DataKind::Text) {
        Key(*static_cast<const std::string*>(key));
        return;
    }
    const std::int64_t number = type.LoadInt(key);
    const std::string_view name = type.Names ? type.Names().NameOf(static_cast<int>(number)) : std::string_view();
    if (!name.empty()) {
        Key(name);
        return;
    }
    char digits[32];
    Key({digits, std::to_chars(digits, digits + sizeof digits, number).ptr});
}

void JsonWriter::WriteRecord(const void* record, const DataType& type) {
    _open.push_back({record, &type});
    BeginObject();
    for (const Field& field : type.Fields()) {
        if (_isIndented) {
            Key(field.Name);
        } else {
            _text += std::string_view(field.JsonKey).substr(_isFirst);
            _isFirst = true;
        }
        _holder = DataKind::Record;
        Write(field.In(record), *field.Type);
    }
    EndObject();
    _open.pop_back();
}

void JsonWriter::WritePointer(const void* pointer, const DataType& type) {
    bool isEmpty = true;
    type.Walk(pointer, [&](const void*, const void* item) {
        isEmpty = false;
        const bool isOpen = std::ranges::any_of(
            _open, [&](const Place& place) { return place.Value == item && place.Type == type.Item; });
        if (isOpen) throw std::logic_error(CycleMessage(_holder));
        Write(item, *type.Item);
    });
    if (!isEmpty) return;
    const DataKind kind = _form == JsonForm::Kit ? type.Item->Kind : DataKind::Pointer;
    WriteReady(kind == DataKind::Text ? "\"\"" : kind == DataKind::List ? "[]" : kind == DataKind::Map ? "{}" : "null");
}

void JsonWriter::WriteTree(const Json& json) {
    switch (json.type()) {
        case Json::value_t::object:
            BeginObject();
            for (const auto& [name, child] : json.get_ref<const Json::object_t&>()) {
                Key(name);
                WriteTree(child);
            }
            EndObject();
            break;
        case Json::value_t::array:
            BeginList();
            for (const Json& child : json) WriteTree(child);
            EndList();
            break;
        case Json::value_t::string:
            Write(json.get_ref<const std::string&>());
            break;
        case Json::value_t::boolean:
            WriteReady(json.get<bool>() ? "true" : "false");
            break;
        case Json::value_t::number_integer:
            WriteNumber(json.get<std::int64_t>());
            break;
        case Json::value_t::number_unsigned:
            WriteNumber(json.get<std::uint64_t>());
            break;
        case Json::value_t::number_float: {
            // A number that was a float reads 4.99 and not 4.989999771118164.
            const double number = json.get<double>();
            const auto narrow = static_cast<float>(number);
            static_cast<double>(narrow) == number ? WriteFloat(narrow) : WriteFloat(number);
            break;
        }
        default:
            WriteNull();
    }
}

}   // namespace engine
