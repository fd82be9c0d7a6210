/*
 * Runs the game headless inside the test's process and moves it on frame by frame. The constructor
 * builds the program and then sets the device clock; Step, WaitUntil and Play advance that one
 * program, and stop early once its Frame returns false. Waits are measured in unscaled game time.
 * The destructor adds the time played to a total for the whole process, which the next driver
 * starts from.
 */
#include "support/GameDriver.h"

#include "app/Game.h"
#include "app/Launcher.h"
#include "app/LoadingWindow.h"
#include "engine/app/Screen.h"
#include "engine/core/task/Task.h"
#include "engine/input/InputScript.h"
#include "engine/scene/Scene.h"
#include "features/system/settings/AnnouncementWindow.h"
#include "framework/scene/SceneManager.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

namespace {

// Seasons and activities depend on the date, so every test begins on the same day: 2026-12-16 08:00 UTC.
constexpr int64_t firstStart = 1'797'408'000;
double secondsPlayed = 0;   // by the earlier runs of this process, so that time goes on after a restart

}   // namespace

GameDriver::GameDriver(std::filesystem::path device, std::string player)
    : _folder(std::move(device)), _isNewDevice(_folder.empty()) {
    // The process id keeps test processes that run side by side out of each other's folder.
    if (_isNewDevice) _folder = std::filesystem::temp_directory_path() / ("r7-game-" + std::to_string(getpid()));
    if (_isNewDevice) std::filesystem::remove_all(_folder);
    engine::RunOptions options = game::GameOptions();
    options.Headless = true;
    options.Seed = 7;
    options.DataFolder = _folder;
    options.Player = std::move(player);
    _program = std::make_unique<engine::Program>(std::move(options));
    engine::Clock::SetDeviceNow(firstStart + int64_t(secondsPlayed));
}

GameDriver::~GameDriver() {
    // The extra second makes the next start later than this end, although the constructor's cast
    // drops the fraction: a run that ends at 40.7 s leaves 41.7, and the next begins 41 s after
    // firstStart.
    secondsPlayed += engine::Clock::UnscaledTime() + 1;
    // The program goes first, so that the folder isn't removed under a running game.
    _program.reset();
    if (_isNewDevice) std::filesystem::remove_all(_folder);
}

server::GameServer& GameDriver::Server() { return *engine::Scene::Find("Launcher")->Get<game::Launcher>()->Server(); }

void GameDriver::EnterCity() {
    const auto closeNewsAndCheck = [this] {
        if (auto* news = Find<game::AnnouncementPresenter>()) news->Close();
        return IsInCity();
    };
    WaitUntil(closeNewsAndCheck, "the city");
}

bool GameDriver::IsInCity() const {
    const auto* scenes = engine::Host::Ins().Get<game::SceneManager>();
    const game::BaseScene* scene = scenes ? scenes->CurScene() : nullptr;
    return scene && scene->IsLoadedFinished() && !Find<game::LoadingPresenter>();
}

void GameDriver::Step(std::chrono::duration<double> time) {
    // Without this microsecond, rounding in the summed frame times could cost one frame too many.
    const double end = engine::Clock::UnscaledTime() + time.count() - 1e-6;
    while (engine::Clock::UnscaledTime() < end && _program->Frame()) {
    }
}

bool GameDriver::WaitUntil(const std::function<bool()>& condition, const std::string& what) {
    const double end = engine::Clock::UnscaledTime() + 30;
    while (!condition()) {
        if (engine::Clock::UnscaledTime() < end && _program->Frame()) continue;
        ADD_FAILURE() << "waited in vain for " << what;
        return false;
    }
    return true;
}

void GameDriver::Tap(float x, float y) { Play(fmt::format("tap {} {}", x, y)); }

void GameDriver::Play(const std::string& script) {
    const engine::Task<> task = engine::PlayInputScript(script);
    while (!task.IsDone() && _program->Frame()) {
    }
}

void GameDriver::SavePicture(const std::string& file) const { engine::SavePng(engine::Screen::Picture(), file); }
