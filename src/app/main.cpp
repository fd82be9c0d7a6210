#include "app/Game.h"
#include "engine/app/App.h"
#include "engine/app/DesktopWindow.h"
#include "engine/app/QuitSignals.h"
#include "engine/app/Screen.h"
#include "engine/core/Clock.h"
#include "engine/storage/Files.h"
#include "engine/text/Parse.h"
#include "features/gm/SkillEmulatorStarter.h"

#include <fmt/format.h>

#include <cstdio>
#include <exception>
#include <map>
#include <stdexcept>

namespace {

constexpr const char* help =
    "./play opens the game in a window.\n"
    "  --headless        runs without a window or sound, as fast as possible\n"
    "  --seconds N       exits after N seconds of game time (default when headless: 60)\n"
    "  --script FILE     plays the taps and keys in FILE; see src/engine/input/InputScript.h\n"
    "  --seed N          seeds the random numbers, so that a run can be repeated\n"
    "  --player NAME     plays as another local player, who has his own saved game\n"
    "  --picture FILE    saves the last frame as a PNG\n"
    "  --log             prints the whole log, not only errors\n"
    "  --skill-emulator  opens the developers' workbench for skills; see CONTRIBUTING.md\n";

struct Arguments {
    bool help = false, headless = false, log = false, emulator = false;
    std::string picture;
};

template <class Number>
Number Positive(const std::string& name, const std::optional<Number>& number) {
    if (!number || *number <= 0) throw std::runtime_error(name + " needs a number above 0");
    return *number;
}

// As a player of its own, so that nobody's saved game changes.
void UseSkillEmulator(engine::RunOptions& options) {
    options.Player = "skill-emulator";
    options.Start = [startGame = game::GameOptions().Start] {
        startGame();
        game::SkillEmulatorStarter::Start();
    };
}

Arguments ReadArguments(int count, char** arguments, engine::RunOptions& options) {
    Arguments given;
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        const auto value = [&]() -> std::string {
            if (i + 1 == count) throw std::runtime_error(name + " needs a value");
            return arguments[++i];
        };
        if (name == "--help") {
            given.help = true;
        } else if (name == "--headless") {
            given.headless = true;
        } else if (name == "--log") {
            given.log = true;
        } else if (name == "--skill-emulator") {
            given.emulator = true;
        } else if (name == "--seconds") {
            options.FrameLimit = int64_t(Positive(name, engine::ParseDouble(value())) / options.FrameTime + 0.5);
        } else if (name == "--seed") {
            options.Seed = uint64_t(Positive(name, engine::ParseInt64(value())));
        } else if (name == "--script") {
            const auto script = engine::ReadFile(value());
            if (!script) throw std::runtime_error(script.Error());
            options.Script = *script;
        } else if (name == "--player") {
            options.Player = value();
        } else if (name == "--picture") {
            given.picture = value();
        } else {
            throw std::runtime_error("unknown option " + name + "; see --help");
        }
    }
    return given;
}

int Play(const engine::RunOptions& options, const std::string& picture) {
    engine::CatchQuitSignals();
    engine::Program program(options);
    while (program.Frame()) {
    }
    if (!picture.empty()) engine::SavePng(engine::Screen::Picture(), picture);
    if (options.Headless) fmt::print("Played {:.0f} seconds.\n", engine::Clock::UnscaledTime());
    return program.Finish();
}

}   // namespace

int main(int count, char** arguments) {
    try {
        engine::RunOptions options = game::GameOptions(game::Introductions::Shown, game::Logging::BySettings);
        const Arguments given = ReadArguments(count, arguments, options);
        if (given.help) {
            fmt::print(help);
            return 0;
        }
        if (given.log) options.Start = game::GameOptions(game::Introductions::Shown, game::Logging::Full).Start;
        if (given.emulator) UseSkillEmulator(options);
        options.Headless = given.headless || !engine::DesktopWindow::IsPossible();
        if (options.Headless && options.FrameLimit == 0) options.FrameLimit = 3600;
        if (options.Headless && !given.headless)
            fmt::print("There is no display here, so the game plays without a window.\n");
        return Play(options, given.picture);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
