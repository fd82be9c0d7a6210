#include "engine/scene/ContentReader.h"

#include "engine/core/Log.h"
#include "engine/json/Json.h"
#include "engine/scene/Node.h"

#include <cmath>
#include <limits>
#include <span>

namespace engine {
namespace {

// Finds the line of a value by following the tree and its text in parallel. This is slow, but only needed for errors.
class LineFinder {
public:
    LineFinder(std::string_view text, const Json& wanted) : _text(text), _wanted(wanted) {}

    int Find(const Json& root) {
        Walk(root);
        return _line;
    }

private:
    bool Walk(const Json& value) {
        SkipTo([](char c) { return !IsFiller(c); });
        if (&value == &_wanted) return true;
        if (value.is_structured()) {
            for (const auto& item : value.items()) {
                SkipTo([](char c) { return !IsFiller(c) && c != '[' && c != '{'; });
                if (value.is_object()) SkipString();
                if (Walk(item.value())) return true;
            }
            SkipTo([](char c) { return c == ']' || c == '}'; });
            Step();
        } else if (value.is_string()) {
            SkipString();
        } else {
            SkipTo([](char c) { return IsFiller(c) || c == ']' || c == '}'; });
        }
        return false;
    }

    static bool IsFiller(char c) { return c <= ' ' || c == ',' || c == ':'; }

    void Step() {
        if (_at < _text.size() && _text[_at++] == '\n') ++_line;
    }
    template <class Test>
    void SkipTo(Test test) {
        while (_at < _text.size() && !test(_text[_at])) Step();
    }
    void SkipString() {
        for (Step(); _at < _text.size() && _text[_at] != '"'; Step())
            if (_text[_at] == '\\') Step();
        Step();
    }

    std::string_view _text;
    const Json& _wanted;
    size_t _at = 0;
    int _line = 1;
};

template <class T>
bool ReadAxes(ContentReader& reader, const Json& json, T* const* axes, size_t least, size_t most) {
    if (!json.is_array() || json.size() < least || json.size() > most) return false;
    for (size_t i = 0; i < json.size(); ++i) ReadContent(reader, json[i], *axes[i]);
    return true;
}

}   // namespace

ContentReader::ContentReader(std::string_view text, std::string file)
    : _text(text), _file(std::move(file)), _root(std::make_unique<Json>()) {
    JsonError error;
    if (std::optional<Json> root = ParseJson(text, &error))
        *_root = std::move(*root);
    else
        Log(LogLevel::Error, _file, ":", error.Line, ": ", error.Message);
}

ContentReader::~ContentReader() = default;

void ContentReader::Expected(std::string_view what, const Json& at) const {
    Log(LogLevel::Error, _file, ":", LineFinder(_text, at).Find(*_root), ": expected ", what);
}

void ContentReader::ForEach(const Json& list, FunctionRef<void(const Json&)> visit) const {
    if (list.is_null()) return;
    if (!list.is_array()) return Expected("a list", list);
    for (const Json& element : list) visit(element);
}

void ContentReader::AddLink(const Link& link) {
    if (!link.At->is_string()) return Expected("the path of an object", *link.At);
    _links.push_back(link);
}

size_t ContentReader::LinkCount() const { return _links.size(); }

void ContentReader::SetLinks(Node& root, size_t first) {
    for (const Link& link : std::span(_links).subspan(first)) {
        const auto& path = link.At->get_ref<const std::string&>();
        Node* target = path.empty() ? &root : root.Child(path);
        if (!target || !link.Set(link.Field, *target)) Expected("an object of this data that fits", *link.At);
    }
    _links.resize(first);
}

void ReadContent(ContentReader& reader, const Json& json, bool& value) {
    if (!json.is_boolean()) return reader.Expected("true or false", json);
    value = json.get<bool>();
}

void ReadContent(ContentReader& reader, const Json& json, std::string& value) {
    if (!json.is_string()) return reader.Expected("a text", json);
    value = json.get_ref<const std::string&>();
}

void ReadContent(ContentReader& reader, const Json& json, Vector2& value) {
    if (json.is_number()) {
        ReadContent(reader, json, value.x);
        value.y = value.x;
        return;
    }
    float* const axes[] = {&value.x, &value.y};
    if (!ReadAxes(reader, json, axes, 2, 2)) reader.Expected("[x, y]", json);
}

void ReadContent(ContentReader& reader, const Json& json, Vector3& value) {
    if (json.is_number()) {
        ReadContent(reader, json, value.x);
        value.y = value.z = value.x;
        return;
    }
    float* const axes[] = {&value.x, &value.y, &value.z};
    if (!ReadAxes(reader, json, axes, 2, 3)) reader.Expected("[x, y, z]", json);
}

void ReadContent(ContentReader& reader, const Json& json, Color& value) {
    const auto color = json.is_string() ? Color::Parse(json.get_ref<const std::string&>()) : std::nullopt;
    if (!color) return reader.Expected("a colour such as \"#ff8800\"", json);
    value = *color;
}

// A key is [time, value] or [time, value, slope before, slope after]. Keys without slopes are joined by straight lines.
void ReadContent(ContentReader& reader, const Json& json, Curve& value) {
    std::vector<CurveKey> keys;
    if (Child(json, size_t(0)).is_number()) {   // evenly spaced from 0 to 1
        keys.resize(json.size());
        for (size_t i = 0; i < keys.size(); ++i) {
            keys[i].time = i == 0 ? 0 : float(i) / float(keys.size() - 1);
            ReadContent(reader, json[i], keys[i].value);
        }
        value = Curve::Smooth(std::move(keys));
        return;
    }
    std::vector<bool> isStraight;
    reader.ForEach(json, [&](const Json& element) {
        CurveKey key;
        float* const parts[] = {&key.time, &key.value, &key.slopeIn, &key.slopeOut};
        if (element.size() == 3 || !ReadAxes(reader, element, parts, 2, 4))
            return reader.Expected("[time, value] or [time, value, slope before, slope after]", element);
        keys.push_back(key);
        isStraight.push_back(element.size() == 2);
    });
    for (size_t i = 1; i < keys.size(); ++i) {
        const float time = keys[i].time - keys[i - 1].time;
        if (time <= 0) return reader.Expected("keys in the order of their times", json);
        const float slope = (keys[i].value - keys[i - 1].value) / time;
        if (isStraight[i - 1]) keys[i - 1].slopeOut = slope;
        if (isStraight[i]) keys[i].slopeIn = slope;
    }
    value = Curve(std::move(keys));
}

std::optional<int> ReadEnum(ContentReader& reader, const Json& json, const EnumNames& names) {
    if (const auto number = json.is_string() ? names.Find(json.get_ref<const std::string&>()) : std::nullopt)
        return number;
    std::string expected = "one of";
    for (const auto& entry : names.Entries()) expected += " " + entry.Name;
    reader.Expected(expected, json);
    return std::nullopt;
}

std::optional<size_t> ReadListSize(ContentReader& reader, const Json& json) {
    if (json.is_array()) return json.size();
    reader.Expected("a list", json);
    return std::nullopt;
}

std::optional<double> ReadNumber(ContentReader& reader, const Json& json, bool isWhole) {
    const double largest = isWhole ? double(std::numeric_limits<int>::max()) : std::numeric_limits<float>::max();
    const bool isRight = isWhole ? json.is_number_integer() : json.is_number();
    if (isRight && std::abs(json.get<double>()) <= largest) return json.get<double>();
    reader.Expected(isWhole ? "a whole number" : "a number", json);
    return std::nullopt;
}

}   // namespace engine
