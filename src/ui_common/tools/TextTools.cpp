#include "ui_common/tools/TextTools.h"

#include "engine/text/Date.h"
#include "engine/text/Parse.h"
#include "framework/language/Text.h"
#include "ui_common/tools/CommonTools.h"

#include <stdexcept>

namespace game::CommonTools {

int64_t GetUtcMilliTimeStamp() { return GetUtcTimeStamp() * 1000; }

std::string GetTodayDateStr() {
    return engine::WriteDate(engine::DateAt(GetUtcTimeStamp(), engine::Utc8), "yyyy-MM-dd");
}

std::string TimeString(int time) { return (time >= 0 && time < 10 ? "0" : "") + std::to_string(time); }

std::string GetRemainFormatTimeWithTag(int second) {
    const std::string minutes = TimeString(second / 60 % 60), seconds = TimeString(second % 60);
    if (second >= 3600) return Text("PROGRESSBAR_H_M", TimeString(second / 3600), minutes);
    return second >= 60 ? Text("PROGRESSBAR_M_S", minutes, seconds) : Text("FOODPRODUCTIONWIN_S", seconds);
}

std::string GetThreeFormat(std::string str, int num, std::string_view separator) {
    if (num <= 0) return str;
    for (int at = int(str.size()) - num; at > 0; at -= num) str.insert(size_t(at), separator);
    return str;
}

std::vector<std::vector<int>> String2Int(const std::vector<std::vector<std::string>>& groups) {
    std::vector<std::vector<int>> numbers;
    for (const std::vector<std::string>& group : groups) {
        std::vector<int>& row = numbers.emplace_back();
        for (const std::string& text : group) {
            const std::optional<int> number = engine::ParseInt(text);
            if (!number) throw std::invalid_argument("not an integer: " + text);
            row.push_back(*number);
        }
    }
    return numbers;
}

}   // namespace game::CommonTools
