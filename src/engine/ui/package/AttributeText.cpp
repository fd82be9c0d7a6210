#include "engine/ui/package/AttributeText.h"

namespace engine {

std::vector<float> AttributeText::Numbers(size_t least, size_t most) {
    std::vector<float> numbers;
    const std::vector<std::string_view> words = Words();
    for (const std::string_view word : words)
        if (const auto number = ParseFloat(word)) numbers.push_back(*number);
    if (numbers.size() != words.size() || numbers.size() < least || numbers.size() > most) {
        Expected(most == 1       ? "a number"
                 : least == most ? fmt::format("{} numbers", most)
                                 : fmt::format("{} to {} numbers", least, most));
        numbers.clear();
    }
    numbers.resize(most, numbers.empty() ? 0 : numbers.back());
    return numbers;
}

float AttributeText::Number() { return Numbers(1, 1)[0]; }

bool AttributeText::YesNo() { return OneOf<bool>({{"yes", true}, {"no", false}}); }

Color AttributeText::Color() {
    if (const auto color = FindColor(Text())) return *color;
    Expected("a colour such as #ffcc00");
    return White;
}

AttributeText::Line AttributeText::WidthAndColor() {
    const std::vector<std::string_view> words = Words();
    if (Text() == "0") return {};
    Line line;
    const auto color = words.size() == 2 ? FindColor(words[1]) : std::nullopt;
    if (color) line.Width = ParseFloat(words[0]).value_or(0);
    if (!color || line.Width <= 0) Expected("a width and a colour, such as \"3 #5a2a00\"");
    line.Color = color.value_or(White);
    return line;
}

}   // namespace engine
