#pragma once

#include <algorithm>
#include <functional>

namespace engine {

// The only sort of the game: equal elements keep their order, so every run sorts alike. `less` must be strict.
template <class List, class Less = std::less<>>
void StableSort(List& list, Less less = {}) {
    std::stable_sort(list.begin(), list.end(), less);
}

// Sorts in ascending order of `key`: `StableSortBy(heroes, &HeroData::Level)`.
template <class List, class Key>
void StableSortBy(List& list, Key key) {
    StableSort(list, [&](const auto& a, const auto& b) { return std::invoke(key, a) < std::invoke(key, b); });
}

}   // namespace engine
