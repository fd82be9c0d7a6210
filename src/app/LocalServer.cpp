#include "app/LocalServer.h"

#include "engine/app/Device.h"
#include "engine/core/Clock.h"
#include "engine/core/task/Loop.h"
#include "framework/settings/BuildSettings.h"
#include "net/ServiceConstant.h"
#include "server/GameServer.h"

namespace game {

using server::MachineNowMs;

LocalServer::LocalServer(std::filesystem::path folder) {
    if (!ServiceConstant::Host().empty()) return;
    KeepTime();
    _frame = engine::Loop::At(engine::Step::Events).Add([this] { KeepTime(); });

    server::Settings settings;
    settings.Folder = folder.empty() ? engine::Device::SharedFolder() / "server" : std::move(folder);
    settings.DataKey = ServiceConstant::DataKey();
    settings.AppKey = ServiceConstant::Appkey();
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
