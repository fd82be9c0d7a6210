#include "framework/log/LogClient.h"

#include "engine/app/Device.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Life.h"
#include "engine/core/task/Post.h"
#include "engine/json/Json.h"
#include "engine/net/Http.h"

#include <optional>

namespace game {
namespace {

using engine::LogLevel;

struct LogContent {
    std::string Device, LogInfo, StackTrace, LogType;
};
RECORD(LogContent, Device, LogInfo, StackTrace, LogType)

struct Client {
    std::string Url, Device;
    std::optional<engine::LogListener> Listener;
    engine::Life Life;
};
engine::PerRun<Client> client;

// A failure is not logged, because that line would be sent as well.
engine::Task<> Send(std::string text) {
    engine::HttpRequest request = engine::PostText(client->Url, std::move(text));
    request.headers = {{"Content-Type", "application/json; charset=utf8"}};
    request.limitSeconds = 5;
    co_await engine::Send(std::move(request));
}

// Any thread.
void Hear(LogLevel level, std::string_view line, const std::string& device) {
    constexpr const char* names[] = {"Log", "Warning", "Error", "Assert", "Exception"};
    const LogContent content{device, std::string(line), level >= LogLevel::Error ? engine::StackTrace() : "",
                             names[int(level)]};
    engine::Post([text = engine::ToJsonText(content)] {
        if (client->Listener) Spawn(client->Life, Send(text));
    });
}

}   // namespace

void LogClient::Init(std::string url, bool isSend) {
    using engine::Device;
    client->Url = std::move(url);
    client->Listener.reset();
    if (!isSend || Device::IsPhone()) return;
    client->Listener.emplace([device = Device::Model() + "_" + Device::Name() + "_" + Device::Type()](
                                 LogLevel level, std::string_view line) { Hear(level, line, device); });
}

void LogClient::OnDestory() {
    client->Listener.reset();
    client->Life.Renew();
}

}   // namespace game
