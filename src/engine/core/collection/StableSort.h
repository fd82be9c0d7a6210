#pragma once

#include <algorithm>
#include <functional>

namespace engine {

// The only sort of the game: equal elements keep their order, so every run sorts alike. `less` must be strict.
template <class List, class Less = std::less<>>
void StableSort(List& list, Less less = {}) {
    // The library's sort allocates a buffer, which costs more than sorting a short list by insertion.
    constexpr size_t longestForInsertion = 32;
    if (list.size() > longestForInsertion) return std::stable_sort(list.begin(), list.end(), less);
    for (auto next = list.begin(); next != list.end(); ++next)
        std::rotate(std::upper_bound(list.begin(), next, *next, less), next, next + 1);
}

// Sorts in ascending order of `key`: `StableSortBy(heroes, &HeroData::Level)`.
template <class List, class Key>
void StableSortBy(List& list, Key key) {
    StableSort(list, [&](const auto& a, const auto& b) { return std::invoke(key, a) < std::invoke(key, b); });
}

}   // namespace engine
