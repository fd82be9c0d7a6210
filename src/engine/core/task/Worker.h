#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Completion.h"
#include "engine/core/task/Post.h"
#include "engine/core/task/Task.h"
#include "engine/core/task/Wait.h"

#include <memory>
#include <optional>
#include <type_traits>
#include <utility>

namespace engine {

namespace detail {
// Gives the job to the first free worker thread of the run.
void AddJob(Callback<void()> job);

template <class Function>
auto RunJob(Function function) -> Task<std::invoke_result_t<Function>> {
    using Result = std::invoke_result_t<Function>;
    const OutsideWork open;
    // The job hands the completion back with its result, so that only the main thread ends or drops it.
    auto over = std::make_shared<Completion<Result>>();
    const Completion<Result> awaited = *over;
    detail::AddJob([over = std::move(over), function = std::move(function)]() mutable {
        Callback<void(Completion<Result>&)> end;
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
}   // namespace detail

// Runs a function on a worker thread; the awaiting task resumes in a frame's delivery step. The function must not touch
// anything that the main thread uses, so pass it copies. A lambda with captures needs a name before the wait:
//
//     const auto unpack = [file] { return Unpack(file); };
//     const Result<> unpacked = co_await Worker(unpack);
template <class Function>
auto Worker(const Function& function) {
    return detail::RunJob(function);
}
template <class Function>
auto Worker(const Function&& function) {
    detail::CheckAwaited<Function>();
    return detail::RunJob(function);
}

}   // namespace engine
