#include "net/VersionUpdateService.h"

#include "engine/json/Json.h"

#include <exception>

namespace game {

engine::Task<std::optional<SysInitConfig>> VersionUpdateService::SysInit() {
    try {
        const std::string data = co_await Get("/config/sys_init");
        co_return engine::FromJsonText<SysInitConfig>(data);
    } catch (const std::exception&) {
        co_return std::nullopt;
    }
}

}   // namespace game
