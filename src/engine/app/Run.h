#pragma once

#include "engine/core/Callback.h"
#include "engine/core/task/Loop.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

namespace engine {

struct RunOptions {
    std::string Id = "r7";   // names the folder of the player's data
    std::string Version = "1.0.0";
    std::string Title = "Game";
    int Width = 1080, Height = 1920;   // of the screen, when headless

    // Without a window and without sound. Everything else is the same, but time is virtual: each frame is as long as
    // FrameTime says, and the run goes as fast as it can.
    bool Headless = false;
    double FrameTime = 1.0 / 60;
    int64_t FrameLimit = 0;   // quits after so many; 0: never

    uint64_t Seed = 0;    // 0: another one each time
    std::string Script;   // input, as InputScript.h describes it

    std::filesystem::path ContentFolder;
    std::filesystem::path DataFolder;   // empty: the system's default for the user
    std::string Player;                 // another player on the same machine, with separate data; empty: the owner

    Callback<void()> Start;   // sets the game up, before the first frame
};

// One run of the program, frame by frame. For tests; others call Run.
class Program {
public:
    explicit Program(RunOptions options);
    ~Program();   // quits

    // Waits until a frame is due and plays it. False once the program has quit.
    bool Frame();
    int ExitCode() const;
    // Quits now: runs the quit hooks, unless they have run already, and returns the exit code, which they may change.
    int Finish();

private:
    struct Parts;
    std::unique_ptr<Parts> _parts;
};

// Runs the program until it quits. Returns the exit code.
int Run(RunOptions options);

}   // namespace engine
