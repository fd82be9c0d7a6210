#pragma once

#include "engine/core/value/Enum.h"
#include "engine/core/value/Record.h"
#include "net/ServiceBase.h"

#include <optional>
#include <string>

namespace game {

// The state of the account on the server.
ENUM(UserDataStatus, Pass, Lock, Reload, Ban, LimitNet)

// A pack of newer config tables.
struct HotFixConfig {
    std::string md5;
    std::string url;
    int version = 0;
};
RECORD(HotFixConfig, md5, url, version)

// The server's start-up configuration.
struct SysInitConfig {
    bool need_upd = false;   // the game itself is too old
    bool snrw = false;       // hides the announcement, the mailbox of the settings and the gift codes
    std::optional<HotFixConfig> hot_fix;
    UserDataStatus user_data_status = UserDataStatus::Pass;
};
RECORD(SysInitConfig, need_upd, snrw, hot_fix, user_data_status)

class VersionUpdateService : public ServiceBase {
public:
    // Returns nullopt after any failure.
    engine::Task<std::optional<SysInitConfig>> SysInit();
};

}   // namespace game
