/*
 * Converts moments to lists of six numbers and back; 0 becomes 1970, 1, 1, 0, 0, 0.
 */
#include "data/record/DateList.h"

#include "engine/text/Date.h"

namespace game {

std::vector<int> ToDateList(int64_t moment) {
    const engine::Date date = engine::DateAt(moment);
    return {date.year, date.month, date.day, date.hour, date.minute, date.second};
}

int64_t FromDateList(const std::vector<int>& list) {
    // An empty list ends here; entries after the sixth are ignored.
    if (list.size() < 6) return 0;
    const engine::Date date{list[0], list[1], list[2], list[3], list[4], list[5]};
    return IsReal(date) ? MomentOf(date) : 0;
}

}   // namespace game
