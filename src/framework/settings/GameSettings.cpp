/*
 * Builds the settings on first use: the packed asset is deciphered, parsed as JSON and laid over
 * the defaults of GameSettings. AppVer is filled in before that, and a failure in any step is
 * logged rather than passed on, so Ins() has a record to return even when the asset can't be used.
 */
#include "framework/settings/GameSettings.h"

#include "engine/app/Device.h"
#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/json/Json.h"
#include "framework/settings/PlayerPrefsHelp.h"

#include <stdexcept>

namespace game {
namespace {

engine::Json ReadText() {
    const auto asset = engine::Assets::Load<engine::TextAsset>("gameSettings");
    if (!asset) throw std::runtime_error("the settings are missing");
    const std::optional<std::string> text = PlayerPrefsHelp::Decrypt(asset->Bytes);
    // Decrypt returns nullopt for text that isn't Base64 too, so a damaged asset also ends here.
    if (!text) throw std::runtime_error("the settings were enciphered with another key");
    engine::JsonError error;
    std::optional<engine::Json> json = engine::ParseJson(*text, &error);
    if (!json) throw std::runtime_error(error.Message);
    return *std::move(json);
}

std::unique_ptr<GameSettings> ReadGameSettings() {
    auto settings = std::make_unique<GameSettings>();
    settings->AppVer = engine::Device::ApplicationVersion();
    try {
        engine::ReadJson(ReadText(), *settings);
    } catch (const std::exception& error) {
        engine::Log(engine::LogLevel::Error, "ReadGameSettings Error: ", error.what());
    }
    return settings;
}

engine::PerRun<GameSettings> settings(ReadGameSettings);

}   // namespace

const GameSettings& GameSettings::Ins() { return *settings; }

}   // namespace game
