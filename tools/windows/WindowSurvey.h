#pragma once

#include "engine/core/Callback.h"
#include "tools/windows/WindowStage.h"

#include <map>
#include <string>
#include <vector>

namespace tools {

// Returns what is wrong with the window that was just shown, including the warnings and errors in the log.
std::vector<std::string> Complaints(WindowStage& stage, const engine::UiComponent* window);

// Opens every registered window with each of its samples, and checks it. A window without a sample is a fault.
class WindowSurvey {
public:
    using OnShown = engine::Callback<void(const std::string& name, const WindowStage& stage)>;

    explicit WindowSurvey(int width = 1080, int height = 1920) : _width(width), _height(height) {}

    // Returns the faults of the windows whose name contains `filter`. If English was run before, Thai also reports the
    // texts that are still English.
    std::vector<std::string> Run(game::LanguageEnum language, std::string_view filter = {},
                                 const OnShown& onShown = {});

private:
    std::vector<std::string> Untranslated(const std::string& name, game::LanguageEnum language,
                                          const engine::UiComponent& window);

    int _width, _height;
    std::map<std::string, std::map<std::string, std::string>> _english;   // by sample and part
};

}   // namespace tools
