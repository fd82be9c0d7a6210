#pragma once

#include <iterator>
#include <utility>

namespace engine {

// Goes through a list from its end: for (const auto& each : Reversed(list)). The clang tools of Debian 12 can't read a
// file that uses std::views, which have the same.
template <class List>
class Reversed {
public:
    explicit Reversed(List&& list) : _list(std::forward<List>(list)) {}

    auto begin() const { return std::rbegin(_list); }
    auto end() const { return std::rend(_list); }

private:
    List _list;   // a reference, unless it was given a temporary list
};

template <class List>
Reversed(List&&) -> Reversed<List>;

}   // namespace engine
