/*
 * Turns the parameter list of a presenter's Open into a type that checks, packs and unpacks the
 * arguments of a window. Takes checks a typed call at compile time and Pack stores its arguments;
 * Accepts makes the check at run time for arguments that arrive ready-made. Call then reads the
 * values back and calls Open. All of them work from the same parameter types, so a value is looked
 * up as the type it was stored for.
 */
#pragma once

#include "engine/core/value/TypeName.h"
#include "engine/core/value/Value.h"

#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

// Connects the parameters of a presenter's Open function with the engine::Args that carry them.
namespace game::detail {

// A parameter that can be null may be left out.
template <class T>
constexpr bool IsNullable = engine::detail::IsOptional<T> || std::is_same_v<engine::detail::Found<T>, T>;

// Strips std::optional, so that a std::optional<bool> parameter is checked as bool. Other types
// stay as they are.
template <class T>
struct Unwrapped : std::type_identity<T> {};
template <class T>
struct Unwrapped<std::optional<T>> : std::type_identity<T> {};

// Like a function call, but bool, integers and floats don't convert into each other.
template <class Given, class Parameter, class From = std::decay_t<Given>,
          class To = typename Unwrapped<Parameter>::type>
constexpr bool Fits = std::is_convertible_v<Given, Parameter> &&
                      (std::is_same_v<From, Parameter> || std::is_same_v<From, std::nullopt_t> ||
                       !std::is_arithmetic_v<To> ||
                       (std::is_same_v<From, bool> == std::is_same_v<To, bool> &&
                        std::is_floating_point_v<From> == std::is_floating_point_v<To>));

void LogWrongArgument(std::string_view window, size_t index, std::string_view expected, const engine::Value& given);

template <class... Parameters>
class OpenParameters {
    template <size_t Index>
    using At = std::tuple_element_t<Index, std::tuple<Parameters...>>;

public:
    // Checks the number and the types of the arguments. For Open(int, std::optional<bool>), one
    // int is enough: index 1 has no argument, but can be null. An empty call fails, because index
    // 0 is an int.
    template <class... Given>
    static constexpr bool Takes() {
        // More arguments than parameters must be ruled out first, since At has no type for an
        // index beyond the last parameter.
        if constexpr (sizeof...(Given) > sizeof...(Parameters)) {
            return false;
        } else {
            size_t index = 0;
            const bool isComplete = ((index++ < sizeof...(Given) || IsNullable<Parameters>)&&...);
            return isComplete&&[]<size_t... I>(std::index_sequence<I...>) { return (Fits<Given, At<I>> && ...); }
            (std::index_sequence_for<Given...>());
        }
    }

    template <class... Given>
    static engine::Args Pack(Given&&... given) {
        // The cast to the parameter type comes before the value is stored: an int given for an
        // int64_t parameter is stored as int64_t. Parameters left out add no entry, so the Args
        // can be shorter than the parameter list.
        return [&]<size_t... I>(std::index_sequence<I...>) {
            return engine::Args{engine::Value(static_cast<At<I>>(std::forward<Given>(given)))...};
        }
        (std::index_sequence_for<Given...>());
    }

    // Logs the first argument that is missing or has the wrong type. Further arguments are ignored.
    static bool Accepts([[maybe_unused]] std::string_view window, [[maybe_unused]] const engine::Args& args) {
        [[maybe_unused]] size_t index = 0;
        return (AcceptsOne<Parameters>(window, args, index++) && ...);
    }

    template <class Presenter>
    static void Call(Presenter& presenter, const engine::Args& args) {
        [&]<size_t... I>(std::index_sequence<I...>) { presenter.Open(Unpack<Parameters>(args, I)...); }
        (std::index_sequence_for<Parameters...>());
    }

private:
    template <class T>
    static bool AcceptsOne(std::string_view window, const engine::Args& args, size_t index) {
        using Plain = typename Unwrapped<T>::type;
        // A missing argument becomes a none value, so it is treated like a none that was passed
        // explicitly.
        const engine::Value given = index < args.size() ? args[index] : engine::Value();
        if (given.IsNone() && IsNullable<T>) return true;
        if constexpr (engine::detail::IsFunction<T>) {
            if (given.Get<const T*>()) return true;   // also an empty one
        } else if (given.Get<Plain>()) {
            return true;
        }
        LogWrongArgument(window, index, engine::detail::FullName<Plain>(), given);
        return false;
    }

    // Reads one argument as its parameter type. Only nullable parameters may find nothing; the
    // others are dereferenced without a test, so the Args must have passed Accepts before.
    template <class T>
    static T Unpack(const engine::Args& args, size_t index) {
        if constexpr (IsNullable<T>)
            return engine::Arg<typename Unwrapped<T>::type>(args, index);
        else
            return *engine::Arg<T>(args, index);
    }
};

// Declared only for the decltype below. Removing const and references makes a const std::string&
// parameter a std::string in the Args. Open must be a single, non-const function that returns
// void, or the deduction fails.
template <class Presenter, class... Parameters>
OpenParameters<std::remove_cvref_t<Parameters>...> ParametersOf(void (Presenter::*)(Parameters...));

template <class Presenter>
using OpenParametersOf = decltype(ParametersOf(&Presenter::Open));

}   // namespace game::detail
