#include "support/GameDriver.h"

#include "app/Game.h"
#include "engine/app/Screen.h"
#include "engine/core/Task.h"
#include "engine/input/InputScript.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

GameDriver::GameDriver() : _folder(std::filesystem::temp_directory_path() / ("r7-game-" + std::to_string(getpid()))) {
    std::filesystem::remove_all(_folder);
    engine::RunOptions options = game::GameOptions();
    options.Headless = true;
    options.Seed = 7;
    options.DataFolder = _folder;
    _program = std::make_unique<engine::Program>(std::move(options));
}

GameDriver::~GameDriver() {
    _program.reset();
    std::filesystem::remove_all(_folder);
}

void GameDriver::Step(std::chrono::duration<double> time) {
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
