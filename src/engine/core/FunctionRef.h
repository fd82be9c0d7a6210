#pragma once

#include <memory>
#include <type_traits>
#include <utility>

namespace engine {

// A function that is only called while the call it was passed to runs: no copy, no allocation.
template <class Signature>
class FunctionRef;

template <class Result, class... Parameters>
class FunctionRef<Result(Parameters...)> {
public:
    template <class F>
    requires(!std::is_same_v<std::remove_cvref_t<F>, FunctionRef>) FunctionRef(F&& function)
        : _function(const_cast<void*>(static_cast<const void*>(std::addressof(function)))),
          _call([](void* called, Parameters... parameters) -> Result {
              return (*static_cast<std::remove_reference_t<F>*>(called))(std::forward<Parameters>(parameters)...);
          }) {}

    Result operator()(Parameters... parameters) const {
        return _call(_function, std::forward<Parameters>(parameters)...);
    }

private:
    void* _function;
    Result (*_call)(void*, Parameters...);
};

}   // namespace engine
