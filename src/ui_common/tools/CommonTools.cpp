#include "ui_common/tools/CommonTools.h"

#include "data/blocks/LevelData.h"
#include "data/hero/HeroQuality.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/text/Date.h"
#include "framework/language/LanguageManager.h"
#include "framework/table/TableManager.h"
#include "framework/time/TimeManager.h"
#include "tables/MapTitleCfg.h"

#include <fmt/format.h>

#include <algorithm>

namespace game::CommonTools {

int64_t GetUtcTimeStamp() { return TimeManager::GetCurSeconds(); }

int64_t FormatUtc8Time(std::string_view time) {
    const auto date = engine::ReadDate(time, "yyyyMMddHHmm");
    if (date) return engine::MomentOf(*date, engine::Utc8);
    engine::Log(engine::LogLevel::Error, "expected a time such as 202401011200, found \"", time, "\"");
    return 0;
}

std::string GetRemainFormatTime(int64_t totalSeconds) {
    const int64_t rest = totalSeconds % engine::SecondsPerDay;
    if (totalSeconds < engine::SecondsPerDay) return Time2String(int(std::max<int64_t>(rest, 0)), 3);
    const LanguageManager& language = LanguageManager::Ins();
    std::string text = fmt::format("{}{}", totalSeconds / engine::SecondsPerDay, language.GetString("Tag_Day"));
    if (rest >= 3600) text += fmt::format("{}{}", rest / 3600, language.GetString("Tag_Hour"));
    return text;
}

std::string GetFormatTime(int totalSeconds) { return fmt::format("{:02}:{:02}", totalSeconds / 60, totalSeconds % 60); }

std::string Time2String(int second, int length) {
    const int hours = second / 3600, minutes = second / 60 % 60, seconds = second % 60;
    if (length == 1) return fmt::format("{:02}", seconds);
    if (length == 2) return fmt::format("{:02}:{:02}", minutes, seconds);
    return fmt::format("{:02}:{:02}:{:02}", hours, minutes, seconds);
}

std::string FormatNum(int64_t num) {
    if (num < 10'000) return std::to_string(num);
    int64_t unit = 1000;
    std::string_view letters = "KMBT";
    while (letters.size() > 1 && num / unit >= 1000) {
        unit *= 1000;
        letters.remove_prefix(1);
    }
    const int64_t digit = num / (unit / 10) % 10;
    return digit == 0 ? fmt::format("{}{}", num / unit, letters[0])
                      : fmt::format("{}.{}{}", num / unit, digit, letters[0]);
}

std::string GetRarityIcon(int rarity) { return rarity == TopRarity ? "comm_rankicon1" : ""; }

int GetCurChapter(int level) {
    const auto chapters = TableManager::Ins().GetTable<MapTitleCfg>();
    const int wanted = level == -1 ? GetData<LevelData>().CurrentLevel : level;
    for (const MapTitleCfg& chapter : chapters)
        if (std::ranges::find(chapter.leveltype, wanted) != chapter.leveltype.end()) return chapter.ID;
    return int(chapters.size());
}

}   // namespace game::CommonTools
