#pragma once

#include "engine/core/event/Subscription.h"

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

namespace server {
class GameServer;
}

namespace game {

// The game server that runs inside the game as long as the settings name no other one. Copies of the game that use the
// same folder live in one world: they meet as opponents and share the ladders.
//
// Make it after ServiceConstant::SetEnvironment and before anything that sends a request; keep it for the whole run.
class LocalServer {
public:
    // Does nothing when there is another server. The folder is that of this machine, unless another one is named.
    explicit LocalServer(std::filesystem::path folder = {});
    ~LocalServer();

    // Empty when there is another server.
    std::string Address() const;
    // What the server wants to hear from those who read, write or delete saved data. Empty when there is another server.
    const std::string& Secret() const { return _secret; }
    // Returns null when there is another server. For tests that make it misbehave.
    server::GameServer* Get() const { return _server.get(); }

private:
    void KeepTime();

    std::atomic<int64_t> _aheadMs = 0;   // of the machine's clock: tests set that of the game
    engine::Subscription _frame;
    std::string _secret;
    std::unique_ptr<server::GameServer> _server;
};

}   // namespace game
