#include "engine/draw/text/RichText.h"

#include "engine/text/Parse.h"

#include <algorithm>
#include <optional>

namespace engine {
namespace {

// Drawing takes memory by the area.
constexpr float largestLetter = 300, largestPicture = 1080;

bool IsDark(Color color) { return 0.3f * color.R + 0.59f * color.G + 0.11f * color.B < 100; }

// Parses "name=value name='value'" inside a tag.
std::optional<std::string_view> Attribute(std::string_view tag, std::string_view name) {
    for (size_t at = tag.find(name); at != std::string_view::npos; at = tag.find(name, at + 1)) {
        size_t begin = at + name.size();
        const bool isWhole = at > 0 && tag[at - 1] == ' ' && begin < tag.size() && tag[begin] == '=';
        if (!isWhole) continue;
        ++begin;
        const char quote = begin < tag.size() && (tag[begin] == '\'' || tag[begin] == '"') ? tag[begin] : ' ';
        if (quote != ' ') ++begin;
        return tag.substr(begin, std::min(tag.find(quote, begin), tag.size()) - begin);
    }
    return {};
}

class Parser {
public:
    Parser(std::string_view text, const TextStyle& style, const FindInlineObject& find) : _text(text), _find(find) {
        _open.push_back({"", style});
    }

    std::vector<TextSpan> Parse() {
        while (_at < _text.size()) {
            const size_t mark = std::min(_text.find_first_of("[<", _at), _text.size());
            AddText(_text.substr(_at, mark - _at));
            _at = mark;
            if (_at < _text.size() && !ReadTag()) {
                AddText(_text.substr(_at, 1));
                ++_at;
            }
        }
        if (_spans.empty()) _spans.push_back({"", Style()});
        return std::move(_spans);
    }

private:
    struct Open {
        std::string_view Name;
        TextStyle Style;
    };

    const TextStyle& Style() const { return _open.back().Style; }

    void AddText(std::string_view text) {
        if (text.empty()) return;
        const bool goesOn = !_spans.empty() && _spans.back().Object.Width == 0 && _spans.back().Style == Style();
        if (goesOn)
            _spans.back().Text += text;
        else
            _spans.push_back({std::string(text), Style()});
    }

    // Reads the tag at the current position; returns false if there is none.
    bool ReadTag() {
        const char close = _text[_at] == '[' ? ']' : '>';
        const size_t end = _text.find(close, _at);
        if (end == std::string_view::npos) return false;
        const std::string_view tag = _text.substr(_at + 1, end - _at - 1);
        if (!(close == ']' ? ReadStyleTag(tag) : ReadObjectTag(tag))) return false;
        _at = end + 1;
        return true;
    }

    bool ReadStyleTag(std::string_view tag) {
        if (tag == "[" || tag == "<") {
            AddText(tag);
            return true;
        }
        if (tag.starts_with('/')) return CloseTag(tag.substr(1));
        const size_t equals = std::min(tag.find('='), tag.size());
        const std::string_view name = tag.substr(0, equals), value = tag.substr(std::min(equals + 1, tag.size()));
        TextStyle style = Style();
        if (name == "color") {
            const size_t comma = std::min(value.find(','), value.size());
            const auto top = Color::Parse(value.substr(0, comma));
            const auto bottom = comma < value.size() ? Color::Parse(value.substr(comma + 1)) : top;
            if (!top || !bottom) return false;
            style.Top = *top;
            style.Bottom = *bottom;
            // A red price would be lost in the dark outline that suits white letters.
            if (IsDark(*top) && IsDark(*bottom) && IsDark(style.Outline)) style.Outline = White;
        } else if (name == "size") {
            const auto size = ParseFloat(value);
            if (!size || !(*size > 0)) return false;
            style.Size = std::min(*size, largestLetter);
        } else if (tag == "b") {
            style.Bold = true;
        } else if (tag == "u") {
            style.Underline = true;
        } else {
            return false;
        }
        _open.push_back({name, style});
        return true;
    }

    bool CloseTag(std::string_view name) {
        const auto open = std::find_if(_open.rbegin(), _open.rend(), [&](const Open& o) { return o.Name == name; });
        if (name.empty() || open == _open.rend()) return false;
        _open.erase(std::prev(open.base()), _open.end());
        return true;
    }

    bool ReadObjectTag(std::string_view tag) {
        if (tag == "br" || tag == "br/" || tag == "br /") {
            AddText("\n");
            return true;
        }
        if (!tag.starts_with("img ")) return false;
        const auto source = Attribute(tag, "src");
        if (!source) return false;
        const auto measure = [&](std::string_view name) {
            std::string_view value = Attribute(tag, name).value_or("");
            const bool isShare = value.ends_with('%');
            if (isShare) value.remove_suffix(1);
            const float length = ParseFloat(value).value_or(0) * (isShare ? Style().Size / 100 : 1);
            return length > 0 ? std::min(length, largestPicture) : 0;
        };
        if (!_find) return true;
        InlineObject object = _find(*source, measure("width"), measure("height"));
        if (object.Width > 0) _spans.push_back({"", Style(), std::move(object)});
        return true;
    }

    std::string_view _text;
    const FindInlineObject& _find;
    size_t _at = 0;
    std::vector<Open> _open;   // the innermost last
    std::vector<TextSpan> _spans;
};

}   // namespace

std::vector<TextSpan> ParseRichText(std::string_view text, const TextStyle& style, const FindInlineObject& find) {
    return Parser(text, style, find).Parse();
}

std::string EscapeMarkup(std::string_view text) {
    std::string escaped;
    for (const char letter : text) {
        if (letter == '[' || letter == '<')
            escaped += {'[', letter, ']'};
        else
            escaped += letter;
    }
    return escaped;
}

std::string PlainText(std::string_view richText) {
    std::string plain;
    for (const TextSpan& span : ParseRichText(richText, {})) plain += span.Text;
    return plain;
}

}   // namespace engine
