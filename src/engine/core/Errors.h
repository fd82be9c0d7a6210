#pragma once

#include <concepts>
#include <string_view>

namespace engine {

// Call inside a catch block: logs the caught exception and where it occurred. Cancellation is not logged.
void LogCurrentError(std::string_view place);

// Calls the function. An exception ends only this call and is logged with `place`, which may also be a function that
// returns the string.
template <class Place, class Function>
void CallGuarded(const Place& place, const Function& function) {
    try {
        function();
    } catch (...) {
        if constexpr (std::invocable<Place>)
            LogCurrentError(place());
        else
            LogCurrentError(place);
    }
}

}   // namespace engine
