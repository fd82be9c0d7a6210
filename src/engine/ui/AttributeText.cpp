/*
 * Reads the text of an attribute as words, numbers, a choice or colours. Numbers and WidthAndColor
 * split the text with Words and then check the parts. A text that doesn't fit is reported through
 * Expected, and the caller still gets a value to go on with, such as zeros or white.
 */
#include "engine/ui/AttributeText.h"

#include <algorithm>
#include <charconv>

namespace engine {

// The words are views into the attribute's text and hold no copy of it. An empty or blank text
// gives none.
std::vector<std::string_view> AttributeText::Words() const {
    std::vector<std::string_view> words;
    for (std::string_view rest = Text();;) {
        const size_t begin = rest.find_first_not_of(" \t\n");
        if (begin == std::string_view::npos) return words;
        // The last word has no space after it; npos is then cut down to the end of the text.
        const size_t end = std::min(rest.find_first_of(" \t\n", begin), rest.size());
        words.push_back(rest.substr(begin, end - begin));
        rest.remove_prefix(end);
    }
}

std::vector<float> AttributeText::Numbers(size_t least, size_t most) {
    std::vector<float> numbers;
    for (const std::string_view word : Words()) {
        float number = 0;
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
        // The whole word must be a number: "3px" stops the loop, and the lower count is then
        // reported.
        if (error != std::errc() || end != word.data() + word.size()) break;
        numbers.push_back(number);
    }
    if (numbers.size() != Words().size() || numbers.size() < least || numbers.size() > most) {
        Expected(most == 1       ? "a number"
                 : least == most ? fmt::format("{} numbers", most)
                                 : fmt::format("{} to {} numbers", least, most));
        numbers.clear();
    }
    // The result has `most` numbers in every case, which Number() relies on. The last one fills
    // the rest: "2 5" with a most of 4 gives 2 5 5 5, and a refused text gives zeros.
    numbers.resize(most, numbers.empty() ? 0 : numbers.back());
    return numbers;
}

float AttributeText::Number() { return Numbers(1, 1)[0]; }

bool AttributeText::YesNo() { return OneOf<bool>({{"yes", true}, {"no", false}}); }

Color AttributeText::Color() {
    if (const auto color = FindColor(Text())) return *color;
    Expected("a colour such as #ffcc00");
    return kWhite;
}

AttributeText::Line AttributeText::WidthAndColor() {
    const std::vector<std::string_view> words = Words();
    if (Text() == "0") return {};
    Line line;
    const auto color = words.size() == 2 ? FindColor(words[1]) : std::nullopt;
    if (color) std::from_chars(words[0].data(), words[0].data() + words[0].size(), line.Width);
    if (!color || line.Width <= 0) Expected("a width and a colour, such as \"3 #5a2a00\"");
    line.Color = color.value_or(kWhite);
    return line;
}

}   // namespace engine
