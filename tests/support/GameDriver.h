#pragma once

#include "engine/app/Run.h"
#include "framework/ui/UIManager.h"
#include "server/GameServer.h"

#include <chrono>
#include <filesystem>
#include <functional>
#include <string>

// Plays the whole game in the test's own process: no window, virtual time, an empty device. The same seed and steps
// give the same game.
//
//     GameDriver game;
//     game.EnterCity();
//     game.Tap("CityWin/com_avator");
//     game.Step(1s);
class GameDriver {
public:
    // On a device that keeps its data in the folder, also for later runs; or on a new one. Several players can share a
    // device.
    explicit GameDriver(std::filesystem::path device = {}, std::string player = {});
    ~GameDriver();

    // The game server that it plays on, to be made to misbehave.
    server::GameServer& Server();

    // Plays through the start-up, until the player can tap.
    void EnterCity();
    bool IsInCity() const;

    // Returns the window if it is open, otherwise null.
    template <class Presenter>
    static Presenter* Find() {
        const auto* windows = engine::Host::Ins().Get<game::UIManager>();
        return windows ? windows->GetWindow<Presenter>() : nullptr;
    }
    template <class Presenter>
    bool WaitFor() {
        return WaitUntil(Find<Presenter>, std::string(engine::NameOf<Presenter>()));
    }

    // Lets time pass: all frames that begin within it.
    void Step(std::chrono::duration<double> time);
    void Frame() { _program->Frame(); }

    // Plays until it is so. Returns false after 30 s of game time, which also fails the test.
    bool WaitUntil(const std::function<bool()>& condition, const std::string& what);

    // By name, once it can be tapped; or pixels of the picture, y down.
    void Tap(const std::string& name) { Play("tap " + name); }
    void Tap(float x, float y);

    // Steps in the form of engine/input/InputScript.h.
    void Play(const std::string& script);

    // To be looked at.
    void SavePicture(const std::string& file) const;

private:
    std::filesystem::path _folder;
    bool _isNewDevice;
    std::unique_ptr<engine::Program> _program;
};
