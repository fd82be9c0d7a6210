#pragma once

#include "app/LocalServer.h"
#include "engine/core/task/Task.h"
#include "engine/scene/Component.h"
#include "engine/storage/FolderLock.h"
#include "framework/table/TableManager.h"

#include <optional>

namespace game {

// Runs the start-up steps from an empty process to the city, and logs each. Its object lasts for the whole run and
// carries the managers.
class Launcher final : public engine::Component {
public:
    static constexpr int MaxRetry = 3;   // attempts to load the player's data

    // Returns null when there is another one. For tests.
    server::GameServer* Server() const { return _server ? _server->Get() : nullptr; }

    void OnCreated() override;
    void OnFirst() override;
    void OnFocus(bool hasFocus) override;

    // Nothing in the game calls this yet. Stops the framework's modules for good and loads the bare main scene.
    static void RestartGame();

private:
    void InitConfig();
    bool StartServer();
    void CreateModules();
    void CreateServices();
    void CheckGMUserid();

    engine::Task<> StartUp();
    engine::Task<bool> ClaimDevice();
    engine::Task<> ShowUpdateDialog();
    engine::Task<> LogIn();
    engine::Task<> UpdateSysInitConfig();
    engine::Task<> CheckNeedUpdate();
    engine::Task<> OpenStore();
    engine::Task<bool> CheckLoadDBAsync();
    engine::Task<bool> LoadFromServer();
    engine::Task<> LoadSceneAsync();

    std::optional<engine::FolderLock> _running;   // keeps a second copy away from this player's data
    std::optional<LocalServer> _server;
    std::optional<TableManager> _tables;
};

}   // namespace game
