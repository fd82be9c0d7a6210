#pragma once

#include "framework/table/CfgArray.h"

#include <vector>

// Chance by weight, for whatever the tables leave to luck.
namespace game::CommonTools {

// An index, as likely as its weight. Negative weights count as 0; the last index when none is positive, 0 without any.
int WeightRandom(const std::vector<int>& weights);

// So many indices, drawn by weight; without `repeat` none of them twice. Empty when there are too few to draw.
std::vector<int> GenerateWeightedRandom(const std::vector<int>& weights, int times, bool repeat);

struct WeightedId {
    int Id = 0;
    int Weight = 0;
};

// Up to `count` different ids in the order they were drawn. Ends early once nothing with a weight is left.
std::vector<int> SelectByWeight(const std::vector<WeightedId>& options, int count);
// The same for a table cell of [id, weight] groups.
std::vector<int> SelectByWeight(const CfgArray<CfgArray<int>>& rows, int count);

// Up to `count` different numbers from `min` to `max` - 1 in the order they were drawn.
std::vector<int> GenerateRandomNumbers(int min, int max, int count);

}   // namespace game::CommonTools
