#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The less common forms of times and numbers. The usual ones are in CommonTools.h.
namespace game::CommonTools {

// Nothing in the game calls these yet.
std::string TimeString(int time);   // at least two characters: 07
int64_t GetUtcMilliTimeStamp();     // always whole seconds, like the server's clock
std::string GetTodayDateStr();      // "yyyy-MM-dd" in UTC+8

// The two largest units in the player's language: 01h 02m, 02m 05s, or 05s alone.
std::string GetRemainFormatTimeWithTag(int second);

// Puts the separator between groups of `num` characters, counted from the right: 1,234,567.
std::string GetThreeFormat(std::string str, int num, std::string_view separator);

// Throws std::invalid_argument if a string is not an integer.
std::vector<std::vector<int>> String2Int(const std::vector<std::vector<std::string>>& groups);

}   // namespace game::CommonTools
