#pragma once

#include "engine/draw/Color.h"
#include "engine/text/Parse.h"

#include <fmt/format.h>

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// The string of one attribute in a package. A value that can't be parsed is reported with its line and reads as 0.
class AttributeText {
public:
    virtual ~AttributeText() = default;

    virtual std::string_view Text() const = 0;
    virtual void Expected(std::string_view what) = 0;

    // "#rrggbb" or a name, with "/40" for 40 % opacity.
    virtual std::optional<engine::Color> FindColor(std::string_view text) const = 0;

    // The full address of a picture or component that is named here, or a glyph. Empty and reported when unknown.
    virtual std::string Address() = 0;

    float Number();
    bool YesNo();
    engine::Color Color();
    struct Line {
        float Width = 0;
        engine::Color Color = White;
    };
    Line WidthAndColor();   // "3 #ffffff"
    std::vector<std::string_view> Words() const { return SplitWords(Text()); }
    std::vector<float> Numbers(size_t least, size_t most);   // the last one also stands for any that are missing
    template <class T>
    T OneOf(std::initializer_list<std::pair<std::string_view, T>> words) {
        for (const auto& [word, value] : words)
            if (word == Text()) return value;
        std::string list;
        for (const auto& [word, value] : words) list += (list.empty() ? "" : ", ") + std::string(word);
        Expected("one of " + list);
        return words.begin()->second;
    }
};

}   // namespace engine
