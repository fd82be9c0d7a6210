/*
 * Runs the game headless in this process and drives it frame by frame, so that one window,
 * component, scene or template can come to rest and be pictured. The constructor starts the
 * program on a device folder of its own and plays until the city is there. Show then changes
 * between city and battle as the sample needs, opens the part and plays its opening; Clear closes
 * it again before the next one. _cityWindows, filled on arrival in the city and in a battle, tells
 * Clear which windows to leave open.
 */
#include "tools/windows/WindowStage.h"

#include "app/Game.h"
#include "app/LoadingWindow.h"
#include "engine/app/Screen.h"
#include "engine/core/Clock.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneLoad.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/package/UiPackage.h"
#include "framework/ZaveDedi.h"
#include "framework/define/CommonConfig.h"
#include "framework/scene/SceneManager.h"
#include "framework/ui/UIManager.h"
#include "tools/windows/SampleBattle.h"
#include "tools/windows/WindowSamples.h"
#include "ui_common/city/MainTagWindow.h"

#include <unistd.h>

#include <algorithm>
#include <stdexcept>

namespace tools {

using namespace engine;
using namespace game;

namespace {

constexpr std::string_view presenterEnding = "Presenter";
constexpr double frameTime = 1.0 / 20;   // coarse, since the motion is not shown
// 30 frames of 1/20 second make 1.5 seconds.
constexpr double openingTime = WindowStage::OpeningFrames * frameTime;
// In seconds of unscaled time, for each wait in PlayUntil.
constexpr double longestStart = 60;

bool IsInCity() {
    const auto* scenes = Host::Ins().Get<SceneManager>();
    const BaseScene* scene = scenes ? scenes->CurScene() : nullptr;
    // The scene can be loaded while the loading window still covers it, so both are asked.
    return scene && scene->IsLoadedFinished() && !ZaveDedi::UIMgr().GetWindow<LoadingPresenter>();
}

// With an empty state the first sample of the window matches. Without a match the result is an
// empty sample: the window then opens over the city with no arguments, and only a state that was
// asked for by name is logged as missing.
WindowSample SampleOf(std::string_view window, std::string_view state) {
    for (const WindowSample& sample : AllWindowSamples())
        if (sample.Window == window && (state.empty() || sample.State == state)) return sample;
    if (!state.empty()) Log(LogLevel::Error, window, " has no sample \"", state, "\"");
    return {};
}

// The component's own controller, or the first one of that name below.
Controller* FindController(const UiComponent& component, std::string_view name) {
    if (Controller* own = component.FindController(name)) return own;
    for (int i = 0; i < component.ChildCount(); ++i)
        if (const auto* child = dynamic_cast<const UiComponent*>(component.ChildAt(i)))
            if (Controller* found = FindController(*child, name)) return found;
    return nullptr;
}

// For "status=red tab=1" the first word is "status=red", which sets the controller "status" to the
// page "red"; then "tab=1" is left. The std::min calls turn npos and ends past the text into its
// size, so a last word without a space after it, or a word without "=", stays in range; the latter
// gives an empty page name.
void SetPages(UiComponent& component, std::string_view pages) {
    while (!pages.empty()) {
        const std::string_view word = pages.substr(0, pages.find(' '));
        pages.remove_prefix(std::min(word.size() + 1, pages.size()));
        const size_t equals = std::min(word.find('='), word.size());
        const std::string_view name = word.substr(0, equals);
        if (Controller* found = FindController(component, name))
            found->SetPage(word.substr(std::min(equals + 1, word.size())));
        else
            Log(LogLevel::Error, component.Origin(), " has no controller \"", name, "\"");
    }
}

}   // namespace

WindowStage::WindowStage(LanguageEnum language, int width, int height)
    : _listener([this](LogLevel level, std::string_view line) {
          // Plain log lines are dropped, so that TakeLog returns only what counts as a complaint.
          if (level != LogLevel::Log) _log.emplace_back(line);
      }),
      _folder(std::filesystem::temp_directory_path() / ("r7-window-" + std::to_string(getpid()))) {
    // The folder is named by process number, which the system uses again, so an earlier run may
    // have left one. The game must find an empty save.
    std::filesystem::remove_all(_folder);
    RunOptions options = GameOptions();
    options.Headless = true;
    options.Seed = 7;
    options.FrameTime = frameTime;
    options.Width = width;
    options.Height = height;
    options.DataFolder = _folder / "device";
    // The capture copies the game's own Start before the assignment replaces it. The language has
    // to be set before that Start runs.
    options.Start = [start = options.Start, language] {
        CommonConfig::Ins().InitLanguage = int(language);
        start();
    };
    _program = std::make_unique<Program>(std::move(options));
    Clock::SetDeviceNow(1'797'408'000);   // 2026-12-16, so that the pictures don't depend on the calendar
    EnterCity();
}

WindowStage::~WindowStage() {
    // The game ends before its folder is removed, since its device data lies in there.
    _program.reset();
    std::filesystem::remove_all(_folder);
}

void WindowStage::EnterCity() {
    PlayUntil(IsInCity, "the city");
    // Windows are noted by type, so Clear also leaves a window open if a sample shows one of these
    // types.
    for (BasePersenter* window : ZaveDedi::UIMgr().GetOpenWindows()) _cityWindows.insert(typeid(*window));
}

void WindowStage::SetScene(bool isBattle) {
    // Nothing happens if the right scene is there already, so battle samples that follow each
    // other share one battle.
    if (isBattle == SampleBattle::Exists()) return;
    if (isBattle) {
        SampleBattle::Load();
        PlayUntil(SampleBattle::HasBegun, "the battle");
        SampleBattle::StartTurn();
        Play(SampleBattle::SecondsToPlay);
        // Pauses the battle. Play and PlayUntil measure unscaled time, so they still come to an
        // end.
        Clock::SetTimeScale(0);
        // Adds the battle's own windows to those of the city; types are never taken out of the
        // set.
        for (BasePersenter* window : ZaveDedi::UIMgr().GetOpenWindows()) _cityWindows.insert(typeid(*window));
    } else {
        SampleBattle::Leave();
        PlayUntil([] { return !SampleBattle::Exists() && IsInCity(); }, "the city");
    }
}

// Checks the condition before each frame, so nothing is played if it holds already. It throws when
// the time is up or the program stops, because no sample could be shown after that.
void WindowStage::PlayUntil(bool (*isReached)(), const char* what) {
    const double end = Clock::UnscaledTime() + longestStart;
    while (!isReached())
        if (Clock::UnscaledTime() > end || !_program->Frame())
            throw std::runtime_error(std::string("the game does not reach ") + what);
}

// Zero seconds play no frame, which is the case for samples without ExtraSeconds.
void WindowStage::Play(double seconds) {
    const double end = Clock::UnscaledTime() + seconds;
    while (Clock::UnscaledTime() < end && _program->Frame()) {
    }
}

UiComponent* WindowStage::Show(const std::string& what, std::string_view state) {
    UiComponent* shown = what.ends_with(presenterEnding) ? ShowWindow(what, state) : ShowComponent(what, state);
    if (shown) Play(openingTime);
    return shown;
}

// "MailPresenter" becomes "Mail", the name that both the samples and the UI manager use. The scene
// is set before Prepare runs, since battle samples read cells and cards of the running battle
// there.
UiComponent* WindowStage::ShowWindow(const std::string& presenter, std::string_view sample) {
    const std::string name = presenter.substr(0, presenter.size() - presenterEnding.size());
    const WindowSample found = SampleOf(name, sample);
    SetScene(found.InBattle);
    BasePersenter* window = ZaveDedi::UIMgr().ShowWindowWithName(name, found.Prepare ? found.Prepare() : Args());
    if (window && found.WhenOpen) {
        // About four frames, so that the window has been through its first updates before WhenOpen
        // works on it.
        Play(0.2);
        found.WhenOpen();
    }
    Play(found.ExtraSeconds);
    return window ? &window->View() : nullptr;
}

UiComponent* WindowStage::ShowComponent(const std::string& address, std::string_view pages) {
    // Without a slash the whole address is the package and the item is "Main"; "MailWin/Main" and
    // "MailWin" therefore give the same component.
    const size_t slash = std::min(address.find('/'), address.size());
    const std::string package = address.substr(0, slash);
    const std::string item = slash < address.size() ? address.substr(slash + 1) : "Main";
    if (!UiPackage::Load(package)) return nullptr;
    UiPtr<UiComponent> made = UiPackage::Make(package, item);
    if (!made) return nullptr;
    UiRoot& root = UiRoot::Get();
    // A component of the full design height is a whole window and is stretched to the screen; a
    // smaller one keeps its size and is centred.
    if (made->Height() == 1920)
        made->SetSize(root.Width(), root.Height());
    else
        made->SetPosition((root.Width() - made->Width()) / 2, (root.Height() - made->Height()) / 2);
    SetPages(*made, pages);
    UiComponent& shown = root.Add(std::move(made));
    // Kept for Clear, since the UI manager does not know of a component that was added to the root
    // directly.
    _component = shown;
    return &shown;
}

bool WindowStage::ShowObjects(const std::string& location, double seconds) {
    if (Assets::Exists<SceneData>(location)) {
        const SceneLoad load = LoadScene(location);
        // Loading goes on only while frames are played. This wait has no time limit, unlike
        // PlayUntil.
        while (!load.IsDone() && _program->Frame()) {
        }
    } else if (Assets::Exists<Template>(location)) {
        Camera& camera = Scene::Create("camera").Add<Camera>();
        camera.Object().SetPosition({0, 0, -10});
        // It covers the city with its own background, and draws only the template.
        camera.Depth = 100;
        camera.Background = {70, 150, 180, 255};
        // The camera is limited to the copy, so the city's objects stay out of the picture.
        if (const TemplatePtr original = Assets::Load<Template>(location).Share()) camera.Sees = Scene::Copy(*original);
    } else {
        return false;
    }
    const UiRoot& windows = UiRoot::Get();
    // Hides the city's windows too, which would otherwise lie over the scene or template.
    for (int i = 0; i < windows.ChildCount(); ++i) windows.ChildAt(i)->SetVisible(false);
    Play(seconds);
    return true;
}

void WindowStage::Clear() {
    // Hides what the sample opened, including windows that it opened in passing.
    for (BasePersenter* window : ZaveDedi::UIMgr().GetOpenWindows())
        if (!_cityWindows.contains(typeid(*window))) ZaveDedi::UIMgr().HideWindow(typeid(*window));
    if (_component) _component->Dispose();
    // A sample may have changed the city's tab. The next one is to find the combat tab again, as a
    // new player does.
    if (auto* tabs = ZaveDedi::UIMgr().GetWindow<MainTagPresenter>();
        tabs && tabs->View().Current() != EMainBtnTag::Combat)
        tabs->BottomTagChange(EMainBtnTag::Combat, true);
    // Lets closing windows finish their motion, and brings what they log into the log before the
    // caller takes it.
    Play(openingTime);
}

Pixels WindowStage::Picture() const { return Screen::Picture(); }

// Leaves an empty log behind, so each message is handed out once.
std::vector<std::string> WindowStage::TakeLog() { return std::exchange(_log, {}); }

}   // namespace tools
