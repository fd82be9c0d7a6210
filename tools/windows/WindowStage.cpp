#include "tools/windows/WindowStage.h"

#include "app/Features.h"
#include "app/Game.h"
#include "engine/app/Screen.h"
#include "engine/assets/Assets.h"
#include "engine/core/Clock.h"
#include "engine/ui/UiPackage.h"
#include "engine/ui/UiRoot.h"
#include "framework/ZaveDedi.h"
#include "framework/language/LanguageManager.h"
#include "framework/settings/BuildSettings.h"
#include "framework/table/TableManager.h"
#include "framework/ui/UIManager.h"

#include <unistd.h>
#include <pugixml.hpp>

#include <algorithm>

namespace tools {

using namespace engine;
using namespace game;

namespace {

constexpr double openingTime = 1.5;   // seconds, until windows have come to rest

// What the tables of the game need; it lives as long as the run.
void OpenTables() {
    static std::unique_ptr<TableManager> tables;
    const BuildSettings settings = BuildSettings::OfThisBuild();
    tables.reset();
    tables = std::make_unique<TableManager>(
        FilesBelow(settings.ContentFolder()), [](const std::string&) { return std::nullopt; },
        CryptoUtility([settings] { return settings.GetForEnvironment("R7_DATA_KEY"); },
                      settings.Get("R7_TABLE_START")));
}

void StartFramework(LanguageEnum language) {
    OpenTables();
    RegisterFeatures();
    ZaveDedi::CreateModules();
    LanguageManager::Ins().SetLanguageType(language);
    LanguageManager::Ins().Init();
    SetLanguageFont(language);
}

}   // namespace

WindowStage::WindowStage(LanguageEnum language, int width, int height)
    : _listener([this](LogLevel level, std::string_view line) {
          if (level != LogLevel::Log) _log.emplace_back(line);
      }),
      _folder(std::filesystem::temp_directory_path() / ("r7-window-" + std::to_string(getpid()))) {
    RunOptions options = GameOptions();
    options.Headless = true;
    options.Seed = 7;
    options.Width = width;
    options.Height = height;
    options.DataFolder = _folder;
    options.Start = [language] { StartFramework(language); };
    _program = std::make_unique<Program>(std::move(options));
    UiRoot::Get().FitTo(width, height);
}

WindowStage::~WindowStage() {
    _program.reset();
    std::filesystem::remove_all(_folder);
}

void WindowStage::Play(double seconds) {
    const double end = Clock::UnscaledTime() + seconds;
    while (Clock::UnscaledTime() < end && _program->Frame()) {
    }
}

UiComponent* WindowStage::Show(const std::string& what, std::string_view state) {
    UiComponent* shown = what.ends_with("Presenter") ? ShowWindow(what, state) : ShowComponent(what, state);
    if (shown) Play(openingTime);
    return shown;
}

UiComponent* WindowStage::ShowWindow(const std::string& presenter, std::string_view) {
    const std::string_view stem = std::string_view(presenter).substr(0, presenter.size() - 9);
    BasePersenter* window = ZaveDedi::UIMgr().ShowWindowWithName(stem);
    return window ? &window->View() : nullptr;
}

UiComponent* WindowStage::ShowComponent(const std::string& address, std::string_view pages) {
    const size_t slash = std::min(address.find('/'), address.size());
    const std::string package = address.substr(0, slash);
    const std::string item = slash < address.size() ? address.substr(slash + 1) : "Main";
    if (!UiPackage::Load(package)) return nullptr;
    UiPtr<UiComponent> made = UiPackage::Make(package, item);
    if (!made) return nullptr;
    UiRoot& root = UiRoot::Get();
    UiComponent& shown = root.Add(std::move(made));
    if (shown.Height() == 1920)
        shown.SetSize(root.Width(), root.Height());
    else
        shown.SetPosition((root.Width() - shown.Width()) / 2, (root.Height() - shown.Height()) / 2);
    while (!pages.empty()) {
        const std::string_view word = pages.substr(0, pages.find(' '));
        pages.remove_prefix(std::min(word.size() + 1, pages.size()));
        const size_t equals = std::min(word.find('='), word.size());
        shown.GetController(word.substr(0, equals)).SetPage(word.substr(std::min(equals + 1, word.size())));
    }
    return &shown;
}

void WindowStage::Clear() {
    ZaveDedi::UIMgr().CleanAll();
    UiRoot::Get().DisposeChildren();
    Play(0.1);
}

Pixels WindowStage::Picture() const { return Screen::Picture(); }

std::vector<std::string> WindowStage::TakeLog() { return std::exchange(_log, {}); }

std::vector<std::string> AllWindows() {
    std::vector<std::string> found;
    const auto folder = BuildSettings::OfThisBuild().ContentFolder() / "UIPackages";
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        pugi::xml_document package;
        if (entry.path().extension() != UiPackage::Suffix || !package.load_file(entry.path().c_str())) continue;
        for (const pugi::xml_node window : package.child("package").children("window"))
            found.push_back(entry.path().stem().string() + "/" + window.attribute("name").value());
    }
    std::ranges::sort(found);
    return found;
}

}   // namespace tools
