#include "tools/windows/WindowSamples.h"

namespace tools {

std::vector<WindowSample> FrameworkSamples() {
    const auto nothing = [] {};
    return {
        {"NetworkPromptWin", "", [=] { return engine::Args{std::function<void()>(nothing)}; }},
    };
}

}   // namespace tools
