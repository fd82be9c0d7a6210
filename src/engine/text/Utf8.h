#pragma once

#include <string>
#include <string_view>

namespace engine {

// The replacement for an invalid byte.
constexpr char32_t BrokenCharacter = 0xfffd;

// Removes the first character from a non-empty string and returns it.
char32_t TakeCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);

// Length limits and short ids count 16-bit units: one for most characters, two for an emoji. A character is never cut
// in half, so the parts may be one unit shorter than asked for.
int Utf16Length(std::string_view text);
std::string_view Utf16First(std::string_view text, int units);
std::string_view Utf16Last(std::string_view text, int units);

}   // namespace engine
