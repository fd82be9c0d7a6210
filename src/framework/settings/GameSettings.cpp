#include "framework/settings/GameSettings.h"

#include "engine/app/Device.h"
#include "engine/core/PerRun.h"
#include "framework/settings/BuildSettings.h"

namespace game {
namespace {

std::unique_ptr<GameSettings> ReadGameSettings() {
    auto settings = std::make_unique<GameSettings>();
    settings->AppVer = engine::Device::ApplicationVersion();
    const std::string environment = BuildSettings::OfThisBuild().Get("R7_API_ENVIRONMENT");
    settings->APIEnvironment = engine::ParseEnum<APIEnvironment>(environment).value_or(APIEnvironment::Release);
    return settings;
}

engine::PerRun<GameSettings> settings(ReadGameSettings);

}   // namespace

const GameSettings& GameSettings::Ins() { return *settings; }

}   // namespace game
