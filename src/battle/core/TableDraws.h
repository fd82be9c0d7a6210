#pragma once

#include "framework/table/CfgArray.h"

#include <vector>

// Random draws from table cells that list [id, weight] pairs.
namespace game::battle {

using WeightRows = CfgArray<CfgArray<int>>;

// Up to `count` different ids.
std::vector<int> DrawIds(WeightRows rows, int count);

// One id; the last when no weight is positive. Throws for an empty cell.
int DrawId(WeightRows rows);

}   // namespace game::battle
