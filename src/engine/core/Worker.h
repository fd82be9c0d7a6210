#pragma once

#include "engine/core/Completion.h"
#include "engine/core/Post.h"
#include "engine/core/Task.h"

#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>

namespace engine {

namespace detail {
// Whichever of the run's worker threads is free does the job.
void AddJob(std::function<void()> job);
}   // namespace detail

// Runs a function on a worker thread; the awaiting task goes on with the deliveries of a frame. The function touches
// nothing that the main thread uses: give it copies. Name a function that holds any before the wait, since g++ 12 destroys
// what a lambda captured twice when it is written inside a co_await:
//
//     const auto unpack = [file] { return Unpack(file); };
//     const Result<> unpacked = co_await Worker(unpack);
template <class Function>
auto Worker(Function function) -> Task<std::invoke_result_t<Function>> {
    using Result = std::invoke_result_t<Function>;
    const OutsideWork open;
    // The job hands the completion back with its result, so that only the main thread ends or drops it.
    auto over = std::make_shared<Completion<Result>>();
    const Completion<Result> awaited = *over;
    detail::AddJob([over = std::move(over), function = std::move(function)]() mutable {
        std::function<void(Completion<Result>&)> end;
        try {
            if constexpr (std::is_void_v<Result>) {
                function();
                end = [](Completion<Result>& c) { c.Resolve(); };
            } else {
                end = [result = std::make_shared<Result>(function())](Completion<Result>& c) {
                    c.Resolve(std::move(*result));
                };
            }
        } catch (...) {
            end = [error = std::current_exception()](Completion<Result>& c) { c.Fail(error); };
        }
        Post([over = std::move(over), end = std::move(end)] { end(*over); });
    });
    co_return co_await awaited;
}

}   // namespace engine
