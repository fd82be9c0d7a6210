#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// A number or string to fill in. Strings are not copied: they must live until Format returns.
class FormatArg {
public:
    FormatArg(std::integral auto value) : _value(int64_t(value)) {}
    FormatArg(float value) : _value(value) {}
    FormatArg(double value) : _value(value) {}
    FormatArg(std::string_view value) : _value(value) {}
    FormatArg(const std::string& value) : _value(std::string_view(value)) {}
    FormatArg(const char* value) : _value(std::string_view(value)) {}

    using Value = std::variant<int64_t, float, double, std::string_view>;
    const Value& Get() const { return _value; }

private:
    Value _value;
};

// Fills arguments into a format string that is known only at run time, such as one from the language tables:
//
//     {0}       as it is          7, 4.99, "Kraken"
//     {0:D2}    at least 2 digits      7 -> 07      {0:00} does the same
//     {0:F1}    1 decimal              3 -> 3.0
//     {0:0.##}  at most 2 decimals     2.50 -> 2.5
//     {0:P1}    percent, 1 decimal     0.05 -> 5.0%
//
// Halves round away from zero, judged by the decimal representation: 2.675 becomes 2.68. {{ and }} are literal braces.
// A missing argument is left empty. A malformed format is logged and returned unchanged.
std::string Format(std::string_view text, std::span<const FormatArg> arguments);

template <std::convertible_to<FormatArg>... Arguments>
std::string Format(std::string_view text, const Arguments&... arguments) {
    const std::array<FormatArg, sizeof...(Arguments)> list{FormatArg(arguments)...};
    return Format(text, std::span<const FormatArg>(list));
}

}   // namespace engine
