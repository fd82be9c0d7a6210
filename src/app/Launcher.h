#pragma once

#include "app/LocalServer.h"
#include "engine/core/Task.h"
#include "engine/scene/Component.h"
#include "framework/table/TableManager.h"

#include <optional>

namespace game {

// Leads the game from an empty process to the city, one step after the other; the log tells where it is. Its object
// stays for the whole run and carries the managers.
class Launcher final : public engine::Component {
public:
    static constexpr int MaxRetry = 3;   // how often the player's data is asked for

    // None when there is another one. For tests.
    server::GameServer* Server() const { return _server->Get(); }

    void OnCreated() override;
    void OnFirst() override;
    void OnFocus(bool hasFocus) override;

private:
    void InitConfig();
    void CreateModules();
    void CreateServices();
    void CheckGMUserid();

    engine::Task<> StartUp();
    engine::Task<> ShowUpdateDialog();
    engine::Task<> LogIn();
    engine::Task<> UpdateSysInitConfig();
    engine::Task<> CheckNeedUpdate();
    engine::Task<bool> CheckLoadDBAsync();
    engine::Task<bool> LoadFromServer();
    engine::Task<> LoadSceneAsync();

    std::optional<LocalServer> _server;
    std::optional<TableManager> _tables;
};

}   // namespace game
