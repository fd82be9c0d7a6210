#pragma once

#include <cstdint>
#include <vector>

namespace game {

// A moment as saved data holds it: year, month, day, hour, minute and second in UTC. Moments are seconds since 1970.
std::vector<int> ToDateList(int64_t moment);

// 0 for a list that holds no date.
int64_t FromDateList(const std::vector<int>& list);

}   // namespace game
