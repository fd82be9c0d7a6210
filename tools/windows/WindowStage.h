#pragma once

#include "engine/app/Run.h"
#include "engine/core/Log.h"
#include "engine/draw/Pixels.h"
#include "engine/ui/UiComponent.h"
#include "framework/language/Language.h"

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace tools {

// The headless game with a single window on the screen, in one language and on one kind of phone.
class WindowStage {
public:
    explicit WindowStage(game::LanguageEnum language, int width = 1080, int height = 1920);
    ~WindowStage();

    // "MailPresenter" opens the window as the game does; "MailWin/Main", or "MailWin", shows what its package says.
    // The state is a sample of that window, or pages of the component: "status=red tab=1". None, and a log line, when
    // there is no such thing.
    engine::UiComponent* Show(const std::string& what, std::string_view state = {});
    void Clear();

    engine::Pixels Picture() const;

    // Warnings and errors since the last call.
    std::vector<std::string> TakeLog();

private:
    engine::UiComponent* ShowWindow(const std::string& presenter, std::string_view sample);
    engine::UiComponent* ShowComponent(const std::string& address, std::string_view pages);
    void Play(double seconds);

    std::vector<std::string> _log;
    engine::LogListener _listener;
    std::filesystem::path _folder;
    std::unique_ptr<engine::Program> _program;
};

// Every <window> of content/ui: "MailWin/Main", in the order of the alphabet.
std::vector<std::string> AllWindows();

}   // namespace tools
