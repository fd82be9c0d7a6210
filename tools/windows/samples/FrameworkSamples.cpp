#include "engine/core/Callback.h"
#include "tools/windows/WindowSamples.h"

namespace tools {

std::vector<WindowSample> FrameworkSamples() {
    const auto nothing = [] {};
    return {
        {"NetworkPromptWin", "", [=] { return engine::Args{engine::Callback<void()>(nothing)}; }},
        {"Waitting", "", [] { return engine::Args{}; }},
        {"SwitchScene", "", [] { return engine::Args{}; }},
        {"Loading", "", [] { return engine::Args{}; }},
    };
}

}   // namespace tools
