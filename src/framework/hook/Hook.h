#pragma once

#include "engine/core/PerRun.h"

#include <functional>
#include <string_view>
#include <type_traits>
#include <utility>

// A hook lets a lower floor call a higher one that it can't include. The lower floor declares its hooks in one struct,
// and the feature fills them in its Register function:
//
//     struct RewardHooks : HookSet<RewardHooks> {
//         Hook<void(int chestId)> CreateTreasureChest{"CreateTreasureChest"};
//         OptionalHook<bool()> IsTutorialFinished{true};
//     };
//
//     RewardHooks::Ins().CreateTreasureChest = [](int chestId) { … };   // in the feature
//     RewardHooks::Ins().CreateTreasureChest(id);                       // in the lower floor; no test is needed
namespace game {

// The base of a struct of hooks. There is one instance per run.
template <class T>
struct HookSet {
    static T& Ins() {
        static engine::PerRun<T> hooks;
        return *hooks;
    }
};

namespace detail {
void LogEmptyHook(std::string_view name);
}

// A hook that must be filled. Calling an empty one logs an error and returns a default value.
template <class Signature>
class Hook;

template <class Result, class... Parameters>
class Hook<Result(Parameters...)> {
public:
    explicit Hook(std::string_view name) : _name(name) {}

    void operator=(std::function<Result(Parameters...)> function) { _function = std::move(function); }

    Result operator()(Parameters... parameters) const {
        if (_function) return _function(std::forward<Parameters>(parameters)...);
        detail::LogEmptyHook(_name);
        return Result();
    }

private:
    std::string_view _name;
    std::function<Result(Parameters...)> _function;
};

// A hook that may stay empty. It then does nothing, and returns the value that it was declared with.
template <class Signature>
class OptionalHook;

template <class Result, class... Parameters>
class OptionalHook<Result(Parameters...)> {
public:
    OptionalHook() = default;
    template <class Fallback>
    requires std::is_convertible_v<Fallback, Result>
    explicit OptionalHook(Fallback fallback) : _function([fallback](Parameters...) -> Result { return fallback; }) {}

    void operator=(std::function<Result(Parameters...)> function) { _function = std::move(function); }

    Result operator()(Parameters... parameters) const {
        return _function ? _function(std::forward<Parameters>(parameters)...) : Result();
    }

private:
    std::function<Result(Parameters...)> _function;
};

}   // namespace game
