#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The server's clock, and the formats of times and numbers. RandomChoice.h, UiPlaces.h and ClassFuncs.h declare more of
// CommonTools.
namespace game::CommonTools {

// Seconds since 1970-01-01 00:00:00 UTC by the server's clock. The device's own is engine::Clock::DeviceNow.
int64_t GetUtcTimeStamp();

// Parses a time of the tables, "yyyyMMddHHmm" in UTC+8.
int64_t FormatUtc8Time(std::string_view time);

// How long is left: 07:03:09, and from a day on 2d 3h in the player's language.
std::string GetRemainFormatTime(int64_t totalSeconds);

// Minutes and seconds: 01:05, 125:30.
std::string GetFormatTime(int totalSeconds);

// The last one, two or three of hours, minutes and seconds.
std::string Time2String(int second, int length);

// 9999, 12.3K, 1.2M, 2.5B, 1T: cut off, never rounded.
std::string FormatNum(int64_t num);

// Returns the icon for the highest rarity, in the package Common; empty for the others.
std::string GetRarityIcon(int rarity);

// The chapter of a main level, without one that of the next level to pass. The last one when no chapter has it.
int GetCurChapter(int level = -1);

}   // namespace game::CommonTools
