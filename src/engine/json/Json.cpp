#include "engine/json/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

namespace engine {

namespace {
constexpr std::size_t MaxDepth = 100;

// Builds the tree itself, because the library's own builder searches the whole object for every key.
class TreeBuilder {
public:
    explicit TreeBuilder(Json& root) : _root(root) {}

    const std::string& Error() const { return _error; }
    std::size_t ErrorPosition() const { return _errorPosition; }

    bool null() { return Put(nullptr); }
    bool boolean(bool value) { return Put(value); }
    bool number_integer(Json::number_integer_t value) { return Put(value); }
    bool number_unsigned(Json::number_unsigned_t value) {
        constexpr auto max = static_cast<Json::number_unsigned_t>(std::numeric_limits<Json::number_integer_t>::max());
        return value > max ? Put(value) : Put(static_cast<Json::number_integer_t>(value));
    }
    bool number_float(Json::number_float_t value, const std::string&) { return Put(value); }
    bool string(std::string& value) { return Put(std::move(value)); }
    bool binary(Json::binary_t&) { return false; }
    bool start_object(std::size_t) { return Open(Json::value_t::object); }
    bool start_array(std::size_t) { return Open(Json::value_t::array); }
    bool end_array() { return Close(); }

    bool key(std::string& name) {
        auto& members = _open.back()->get_ref<Json::object_t&>();
        members.Json::object_t::Container::emplace_back(std::move(name), nullptr);
        _next = &members.back().second;
        return true;
    }

    bool end_object() {
        KeepLastOfDoubleKeys(_open.back()->get_ref<Json::object_t&>());
        return Close();
    }

    bool parse_error(std::size_t position, const std::string&, const nlohmann::detail::exception& error) {
        // "[json.exception.parse_error.101] parse error at line 1, column 2: syntax error while …"
        const std::string_view message = error.what();
        const std::size_t start = message.find(": ");
        _error = message.substr(start == std::string_view::npos ? 0 : start + 2);
        _errorPosition = position;
        return false;
    }

private:
    template <class T>
    bool Put(T&& value) {
        Place() = std::forward<T>(value);
        return true;
    }

    Json& Place() {
        if (_open.empty()) return _root;
        if (_open.back()->is_object()) return *_next;
        return _open.back()->get_ref<Json::array_t&>().emplace_back();
    }

    bool Open(Json::value_t type) {
        if (_open.size() == MaxDepth) {
            _error = "nested deeper than 100";
            return false;
        }
        Json& place = Place();
        place = Json(type);
        _open.push_back(&place);
        return true;
    }

    bool Close() {
        _open.pop_back();
        return true;
    }

    static void KeepLastOfDoubleKeys(Json::object_t& members) {
        if (members.size() < 2) return;
        OrderedMap<std::string_view, Json*> last;
        for (auto& [name, value] : members) last.Set(name, &value);
        if (last.size() == members.size()) return;
        Json::object_t kept;
        for (const auto& [name, value] : last) {
            kept.Json::object_t::Container::emplace_back(std::string(name), std::move(*value));
        }
        members = std::move(kept);
    }

    Json& _root;
    std::vector<Json*> _open;
    Json* _next = nullptr;   // where the value of the last key goes
    std::string _error;
    std::size_t _errorPosition = 0;
};

// Where the bracket stands that opens one level too many.
std::size_t FindTooDeep(std::string_view text) {
    std::size_t depth = 0;
    bool isInText = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char letter = text[i];
        if (isInText) {
            if (letter == '\\') ++i;
            isInText = letter != '"';
        } else if (letter == '"') {
            isInText = true;
        } else if (letter == '{' || letter == '[') {
            if (depth++ == MaxDepth) return i;
        } else if (letter == '}' || letter == ']') {
            --depth;
        }
    }
    return text.size();
}

int LineOf(std::string_view text, std::size_t position) {
    return 1 + static_cast<int>(std::count(text.begin(), text.begin() + std::min(position, text.size()), '\n'));
}
}   // namespace

std::optional<Json> ParseJson(std::string_view text, JsonError* error) {
    Json root;
    TreeBuilder builder(root);
    if (Json::sax_parse(text, &builder)) return root;
    if (error) {
        const std::size_t position = builder.ErrorPosition() ? builder.ErrorPosition() - 1 : FindTooDeep(text);
        *error = {LineOf(text, position), builder.Error()};
    }
    return std::nullopt;
}

const Json& Child(const Json& json, std::string_view key) {
    static const Json none;
    if (!json.is_object()) return none;
    const auto& members = json.get_ref<const Json::object_t&>();
    const auto found =
        std::ranges::find(members, key, [](const auto& member) -> const std::string& { return member.first; });
    return found == members.end() ? none : found->second;
}

const Json& Child(const Json& json, std::size_t place) {
    static const Json none;
    return json.is_array() && place < json.size() ? json[place] : none;
}

// Reading

namespace {
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

std::int64_t Truncate(double number) {
    if (std::isnan(number)) return 0;
    if (number >= 9223372036854775808.0) return INT64_MAX;
    return number < -9223372036854775808.0 ? INT64_MIN : static_cast<std::int64_t>(number);
}

std::optional<double> ToFloat(const Json& json) {
    if (json.is_number()) return json.get<double>();
    if (json.is_boolean()) return json.get<bool>();
    return json.is_string() ? ParseNumber<double>(json.get_ref<const std::string&>()) : std::nullopt;
}

std::optional<std::int64_t> ToInt(const Json& json) {
    if (json.is_number_integer() && !json.is_number_unsigned()) return json.get<std::int64_t>();
    if (json.is_string()) {
        if (const auto whole = ParseNumber<std::int64_t>(json.get_ref<const std::string&>())) return whole;
    }
    const std::optional<double> number = ToFloat(json);
    return number ? std::optional(Truncate(*number)) : std::nullopt;
}

template <class Number>
void StoreInt(void* value, std::int64_t number) {
    using Limits = std::numeric_limits<Number>;
    if constexpr (sizeof(Number) < 8) number = std::clamp<std::int64_t>(number, Limits::min(), Limits::max());
    const auto narrow = static_cast<Number>(number);
    std::memcpy(value, &narrow, sizeof narrow);
}

void StoreInt(void* value, const DataType& type, std::int64_t number) {
    switch (type.Size) {
        case 1:
            return type.IsSigned ? StoreInt<std::int8_t>(value, number) : StoreInt<std::uint8_t>(value, number);
        case 2:
            return type.IsSigned ? StoreInt<std::int16_t>(value, number) : StoreInt<std::uint16_t>(value, number);
        case 4:
            return type.IsSigned ? StoreInt<std::int32_t>(value, number) : StoreInt<std::uint32_t>(value, number);
        default:
            return StoreInt<std::int64_t>(value, number);
    }
}

template <class Number>
std::int64_t LoadInt(const void* value) {
    Number number;
    std::memcpy(&number, value, sizeof number);
    return static_cast<std::int64_t>(number);
}

std::int64_t LoadInt(const void* value, const DataType& type) {
    switch (type.Size) {
        case 1:
            return type.IsSigned ? LoadInt<std::int8_t>(value) : LoadInt<std::uint8_t>(value);
        case 2:
            return type.IsSigned ? LoadInt<std::int16_t>(value) : LoadInt<std::uint16_t>(value);
        case 4:
            return type.IsSigned ? LoadInt<std::int32_t>(value) : LoadInt<std::uint32_t>(value);
        default:
            return LoadInt<std::int64_t>(value);
    }
}

std::optional<std::int64_t> ToEnumNumber(const Json& json, const DataType& type) {
    if (json.is_object()) return ToInt(Child(json, "value__"));
    if (json.is_string() && type.Names) {
        if (const auto named = type.Names().Find(json.get_ref<const std::string&>())) return *named;
    }
    return ToInt(json);
}

void ReadInt(const Json& json, const DataType& type, void* value) {
    if (json.is_number_unsigned() && type.Size == 8 && !type.IsSigned) {   // above the range of int64
        const auto number = json.get<std::uint64_t>();
        std::memcpy(value, &number, sizeof number);
    } else if (const auto number = ToInt(json)) {
        StoreInt(value, type, *number);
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

bool ReadMapKey(const std::string& text, const DataType& type, void* key) {
    if (type.Kind == DataKind::Text) {
        *static_cast<std::string*>(key) = text;
        return true;
    }
    const auto number = type.Kind == DataKind::Enum ? ToEnumNumber(text, type) : ParseNumber<std::int64_t>(text);
    if (number) StoreInt(key, type, *number);
    return number.has_value();
}

void ReadList(const Json& json, const DataType& type, void* list) {
    if (!json.is_array() && !json.is_null()) return;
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
    for (const auto& [name, child] : json.items()) {
        type.Add(map, [&](void* key, void* item) {
            ReadJson(child, *type.Item, item);
            return ReadMapKey(name, *type.Key, key);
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
        expected = static_cast<std::size_t>(field - &fields[0]) + 1;
        if (field->IsReadBack) ReadJson(child, *field->Type, field->In(record));
    }
}
}   // namespace

void ReadJson(const Json& json, const DataType& type, void* value) {
    switch (type.Kind) {
        case DataKind::Bool:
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
            if (const auto number = ToEnumNumber(json, type)) StoreInt(value, type, *number);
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

// Writing

namespace {
// The length of the UTF-8 sequence at the start, or 0 when it is none.
std::size_t SequenceLength(std::string_view text) {
    const auto byte = [&](std::size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
    const auto follows = [&](std::size_t i) { return (byte(i) & 0xC0) == 0x80; };
    const unsigned first = byte(0);
    if (first < 0x80) return 1;
    if (first >= 0xC2 && first < 0xE0) return follows(1) ? 2 : 0;
    if (first >= 0xE0 && first < 0xF0) {
        const bool isShort = first == 0xE0 && byte(1) < 0xA0;
        const bool isSurrogate = first == 0xED && byte(1) >= 0xA0;
        return follows(1) && follows(2) && !isShort && !isSurrogate ? 3 : 0;
    }
    if (first >= 0xF0 && first < 0xF5) {
        const bool isShort = first == 0xF0 && byte(1) < 0x90;
        const bool isBeyond = first == 0xF4 && byte(1) >= 0x90;
        return follows(1) && follows(2) && follows(3) && !isShort && !isBeyond ? 4 : 0;
    }
    return 0;
}

// What stands for the letter within quotes; empty when it stands for itself.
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
    if (_isIndented) _text.append("\n").append(static_cast<std::size_t>(_depth) * 4, ' ');
}

void JsonWriter::BeginValue() {
    if (!_isFirst) _text += ',';
    if (!_isFirst || (!_text.empty() && _text.back() == '[')) NewLine();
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
    std::size_t plain = 0;   // where the part begins that is copied as it is
    for (std::size_t i = 0; i < text.size();) {
        const char letter = text[i];
        const std::size_t length = SequenceLength(text.substr(i));
        const std::string_view escape = EscapeOf(letter);
        const bool isControl = static_cast<unsigned char>(letter) < 0x20;
        if (length && escape.empty() && !isControl) {
            i += length;
            continue;
        }
        _text += text.substr(plain, i - plain);
        if (!length) {
            _text += "\uFFFD";   // broken text must not make the whole block unreadable
        } else if (!escape.empty()) {
            _text += escape;
        } else {
            constexpr std::string_view digits = "0123456789abcdef";
            _text.append("\\u00").append(1, digits[letter >> 4 & 1]).append(1, digits[letter & 15]);
        }
        plain = ++i;
    }
    _text += text.substr(plain);
    _text += '"';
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
            const std::int64_t number = LoadInt(value, type);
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
            WriteNumber(LoadInt(value, type));
            if (_form == JsonForm::Stored) EndObject();
            break;
        case DataKind::List:
            BeginList();
            type.Walk(value, [&](const void*, const void* item) { Write(item, *type.Item); });
            EndList();
            break;
        case DataKind::Map:
            BeginObject();
            type.Walk(value, [&](const void* key, const void* item) {
                WriteMapKey(key, *type.Key);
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
    const std::int64_t number = LoadInt(key, type);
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
            if (!_isFirst) _text += ',';
            _text += field.JsonKey;
            _isFirst = true;
        }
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
        if (isOpen) throw std::logic_error(CycleMessage(DataKind::Pointer));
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
