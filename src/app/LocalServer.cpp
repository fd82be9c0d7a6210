#include "app/LocalServer.h"

#include "engine/app/Device.h"
#include "engine/core/Clock.h"
#include "engine/core/task/Loop.h"
#include "framework/settings/BuildSettings.h"
#include "net/ServiceConstant.h"
#include "server/GameServer.h"

#include <fmt/format.h>

#include <random>

namespace game {

using server::MachineNowMs;

namespace {

std::string NewSecret() {
    std::random_device random;
    std::string secret;
    for (int i = 0; i < 4; ++i) secret += fmt::format("{:08x}", random());
    return secret;
}

}   // namespace

LocalServer::LocalServer(std::filesystem::path folder) {
    if (!ServiceConstant::Host().empty()) return;
    KeepTime();
    _frame = engine::Loop::At(engine::Step::Events).Add([this] { KeepTime(); });

    server::Settings settings;
    settings.Folder = folder.empty() ? engine::Device::SharedFolder() / "server" : std::move(folder);
    settings.DataKey = ServiceConstant::DataKey();
    settings.AppKey = ServiceConstant::Appkey();
    settings.Secret = _secret = NewSecret();
    settings.AppVersion = engine::Device::ApplicationVersion();
    const BuildSettings build = BuildSettings::OfThisBuild();
    const auto dataKey = [key = settings.DataKey] { return key; };
    settings.Tables = std::make_unique<TableReader>(FilesBelow(build.ContentFolder()), ReadBytes(),
                                                    CryptoUtility(dataKey, build.Get("R7_TABLE_START")));
    settings.NowMs = [this] { return MachineNowMs() + _aheadMs; };
    _server = std::make_unique<server::GameServer>(std::move(settings));
    ServiceConstant::SetHost(_server->Address());
}

LocalServer::~LocalServer() = default;

std::string LocalServer::Address() const { return _server ? _server->Address() : ""; }

void LocalServer::KeepTime() { _aheadMs = engine::Clock::DeviceNowMs() - MachineNowMs(); }

}   // namespace game
