#pragma once

#include "engine/core/task/Cancel.h"
#include "engine/core/task/Task.h"
#include "net/ServicePars.h"

#include <filesystem>
#include <string>

namespace engine {
struct HttpRequest;
}

namespace game {

// The base of the game's server APIs. A service derives from it and adds one operation for each request:
//
//     Task<int> ChessService::GetArea() {
//         const std::string data = co_await Get("/auto_chess/get_area");
//         co_return ...;
//     }
//
// Requests are signed, and repeated when no answer comes: that can take half a minute. They fail with the exceptions of
// ServiceErrors.h; the callers decide what the player sees.
class ServiceBase {
public:
    ServiceBase() = default;
    virtual ~ServiceBase() = default;
    ServiceBase(const ServiceBase&) = delete;
    ServiceBase& operator=(const ServiceBase&) = delete;

    static constexpr int ID_REQUEST_TIMEOUT = 6;   // seconds, for each attempt

    virtual void Start() {}
    virtual void Stop() { _cancelGet.Cancel(); }   // ends the latest request
    virtual void OnUpdate() {}

    // The "data" of the server's reply as JSON text. The path begins with "/".
    engine::Task<std::string> Get(std::string path, ServicePars pars = {});
    engine::Task<std::string> Post(std::string path, ServicePars pars = {});

    // An unsigned file from any address.
    engine::Task<> Download(std::string url, std::filesystem::path path);

    // Adds the user, the device and the version.
    static ServicePars AddCommonParams(ServicePars pars);

private:
    engine::Task<std::string> Request(engine::HttpRequest request);

    engine::CancelSource _cancelGet;   // of the latest request
};

}   // namespace game
