#pragma once

#include "engine/app/Run.h"

#include <chrono>
#include <filesystem>
#include <functional>
#include <string>

// Plays the whole game in the test's own process: no window, virtual time, an empty device. The same seed and steps
// give the same game.
//
//     GameDriver game;
//     game.Tap("CityWin/btn_mail");
//     game.Step(1s);
class GameDriver {
public:
    GameDriver();
    ~GameDriver();

    // Lets time pass: all frames that begin within it.
    void Step(std::chrono::duration<double> time);
    void Frame() { _program->Frame(); }

    // Plays until it is so. False after 30 s of game time, which also fails the test.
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
    std::unique_ptr<engine::Program> _program;
};
