/*
 * Asks the content server for its version and compares it with the version of the running game.
 * Only a failed request leads to the prompt and another round; a different version is a valid
 * answer and ends the loop with false.
 */
#include "framework/version/VersionManager.h"

#include "engine/app/Device.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/net/Http.h"
#include "engine/text/Date.h"
#include "framework/settings/BuildSettings.h"
#include "framework/window/NetworkPromptWindow.h"

namespace game {
namespace {

using engine::Log;
using engine::LogLevel;

std::string LocalTime() {
    const engine::Date now = engine::DateAt(engine::Clock::DeviceNow(), engine::Clock::ZoneOffsetSeconds());
    return engine::WriteDate(now, "yyyy-MM-dd HH:mm:ss");
}

}   // namespace

engine::Task<bool> VersionManager::CheckVersion() {
    const std::string address = BuildSettings::OfThisBuild().Get("R7_VERSION_FILE");
    if (address.empty()) co_return true;
    while (true) {
        Log(LogLevel::Log, "Start Connect Version Url", LocalTime());
        const engine::HttpResult answer = co_await Send(engine::Get(address));
        Log(LogLevel::Log, "Connect Version , ", LocalTime());
        if (answer.IsOk()) {
            Log(LogLevel::Log, "Connect Version State = ", answer.error, ", ", LocalTime());
            // The whole body is compared as text, so "1.10" and "1.10.0" count as different.
            co_return answer.body == engine::Device::ApplicationVersion();
        }
        Log(LogLevel::Error, answer.error);
        // Waits until the prompt has closed, so there is one request for each press of the button.
        co_await NetworkPromptWinPresenter::Ask();
    }
}

}   // namespace game
