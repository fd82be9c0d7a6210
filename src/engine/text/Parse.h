#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Numbers as text and back, the same in every country: the decimal sign is ".".

// Returns the shortest string that parses back to the same number: 4.99, 5, 0.8.
std::string ToText(float value);
std::string ToText(double value);
std::string ToText(std::integral auto value) { return std::to_string(value); }

// The whole text must be one number that the type can hold. Blanks around it and a sign are allowed.
std::optional<int> ParseInt(std::string_view text);
std::optional<int64_t> ParseInt64(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);

// Returns the parts between the separators, without empty ones.
std::vector<std::string_view> SplitWords(std::string_view text, std::string_view separators = " \t\r\n");

}   // namespace engine
