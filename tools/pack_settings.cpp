// pack_settings FILE: adds the server environment of this build to the game's settings, and writes them enciphered into
// its content folder as gameSettings.txt.
#include "engine/json/Json.h"
#include "framework/settings/BuildSettings.h"
#include "framework/settings/PlayerPrefsHelp.h"
#include "tools/Files.h"

#include <iostream>

int main(int argc, char** argv) {
    if (argc != 2) {
        std::cerr << "usage: pack_settings FILE\n";
        return 2;
    }
    try {
        const std::string file = argv[1];
        engine::JsonError error;
        // Bad JSON leaves settings empty instead of throwing, so the fault can be printed with its
        // file and line.
        std::optional<engine::Json> settings = engine::ParseJson(tools::ReadFile(file), &error);
        if (!settings) {
            std::cerr << file << ':' << error.Line << ": error: " << error.Message << '\n';
            return 1;
        }
        // Only the exact value QA gives 0, and every other one gives 1. An APIEnvironment that the
        // file already holds is replaced in the output.
        const game::BuildSettings build = game::BuildSettings::OfThisBuild();
        (*settings)["APIEnvironment"] = build.Get("R7_API_ENVIRONMENT") == "QA" ? 0 : 1;
        const std::string text = game::PlayerPrefsHelp::Encrypt(settings->dump());
        // The folder has to exist before the file can be written. If it is there already, this
        // call changes nothing.
        std::filesystem::create_directories(build.ContentFolder());
        tools::WriteChanged(build.ContentFolder() / "gameSettings.txt", text);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "pack_settings: " << error.what() << '\n';
        return 1;
    }
}
