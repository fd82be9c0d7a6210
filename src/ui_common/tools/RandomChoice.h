#pragma once

#include "engine/math/Random.h"
#include "framework/table/CfgArray.h"

#include <algorithm>
#include <vector>

// Random choices by weight.
namespace game::CommonTools {

// Returns a random index by weight. Negative weights count as 0. Returns the last index if none is positive, and 0 for
// an empty list.
int WeightRandom(const std::vector<int>& weights);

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

// Nothing in the game calls these yet.

// Returns that many indices, drawn by weight; without `repeat` they are distinct. Empty if there are too few to draw.
std::vector<int> GenerateWeightedRandom(const std::vector<int>& weights, int times, bool repeat);

// `percent` is a chance from 0 to 1.
inline bool RandomTrigger(float percent) { return engine::SharedRandom().Unit() < percent; }

// Returns a shuffled copy. It leaves the shared generator alone.
template <class T>
std::vector<T> UpSetList(std::vector<T> list) {
    engine::Rng().Shuffle(list);
    return list;
}

// Moves the first such element to the front; the others keep their order.
template <class T>
void ElementToFirst(std::vector<T>& list, const T& element) {
    const auto found = std::find(list.begin(), list.end(), element);
    if (found != list.end()) std::rotate(list.begin(), found, found + 1);
}

}   // namespace game::CommonTools
