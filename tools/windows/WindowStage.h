#pragma once

#include "engine/app/Run.h"
#include "engine/core/Log.h"
#include "engine/draw/pixel/Pixels.h"
#include "engine/ui/UiComponent.h"
#include "framework/language/Language.h"

#include <filesystem>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace tools {

// The headless game of a new player who has just reached the city, to look at one window at a time.
class WindowStage {
public:
    static constexpr int OpeningFrames = 30;   // that Show plays, until a window has come to rest

    explicit WindowStage(game::LanguageEnum language, int width = 1080, int height = 1920);
    ~WindowStage();

    // "MailPresenter" opens the window as the game does, with the sample of that name (WindowSamples.h).
    // "MailWin/Main", or "MailWin", shows the package's component, on the given pages: "status=red tab=1". Logs and
    // returns null if there is no such thing.
    engine::UiComponent* Show(const std::string& what, std::string_view state = {});
    // A scene, or a template such as an effect in the middle of an empty one, as it is after so many seconds. Returns
    // false for anything else.
    bool ShowObjects(const std::string& location, double seconds);
    void Clear();
    void Play(double seconds);

    engine::Pixels Picture() const;

    // Warnings and errors since the last call.
    std::vector<std::string> TakeLog();

private:
    engine::UiComponent* ShowWindow(const std::string& presenter, std::string_view sample);
    engine::UiComponent* ShowComponent(const std::string& address, std::string_view pages);
    void EnterCity();
    void SetScene(bool isBattle);
    void PlayUntil(bool (*isReached)(), const char* what);

    std::vector<std::string> _log;
    engine::LogListener _listener;
    std::filesystem::path _folder;
    std::unique_ptr<engine::Program> _program;
    std::set<std::type_index> _cityWindows;   // they stay
    engine::Ref<engine::UiObject> _component;
};

}   // namespace tools
