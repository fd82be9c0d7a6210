/*
 * Turns numbers into text and back, and splits text into words. The four number readers share the
 * template Parse, which trims the text and leaves digits and range to std::from_chars. Failure is
 * an empty optional, and the words are views into the text passed in.
 */
#include "engine/text/Parse.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {
namespace {

bool IsBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

std::string_view WithoutBlanks(std::string_view text) {
    while (!text.empty() && IsBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
    return text;
}

template <class Number>
std::optional<Number> Parse(std::string_view text) {
    text = WithoutBlanks(text);
    // std::from_chars takes a minus but no plus, so the plus is removed here. Without the second
    // test "+-5" would be read as -5.
    if (text.starts_with('+')) {
        text.remove_prefix(1);
        if (text.starts_with('-')) return {};
    }
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Rejects numbers out of range and leftovers, as in "12px".
    if (error != std::errc{} || end != text.data() + text.size()) return {};
    // std::from_chars also accepts "inf" and "nan".
    if constexpr (std::floating_point<Number>)
        if (!std::isfinite(number)) return {};
    return number;
}

}   // namespace

std::string ToText(float value) { return fmt::format("{}", value); }
std::string ToText(double value) { return fmt::format("{}", value); }

std::optional<int> ParseInt(std::string_view text) { return Parse<int>(text); }
std::optional<int64_t> ParseInt64(std::string_view text) { return Parse<int64_t>(text); }
std::optional<float> ParseFloat(std::string_view text) { return Parse<float>(text); }
std::optional<double> ParseDouble(std::string_view text) { return Parse<double>(text); }

std::vector<std::string_view> SplitWords(std::string_view text, std::string_view separators) {
    std::vector<std::string_view> words;
    while (true) {
        // If just separators are left, the search finds nothing and the whole rest is removed,
        // which ends the loop.
        text.remove_prefix(std::min(text.find_first_not_of(separators), text.size()));
        if (text.empty()) return words;
        const size_t end = std::min(text.find_first_of(separators), text.size());
        words.push_back(text.substr(0, end));
        text.remove_prefix(end);
    }
}

}   // namespace engine
