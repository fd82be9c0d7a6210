#pragma once

#include "server/Request.h"
#include "server/World.h"

#include <string>

// The game's start-up requests: the version check, the current table pack and the account's status.
namespace server {

std::string GetStartConfig(Store::Texts& texts, const Request& request, World& world);

struct TablePack {
    std::string md5;
    std::string url;
    int version = 0;
};
RECORD(TablePack, md5, url, version)

struct StartConfig {
    bool need_upd = false;
    bool snrw = false;   // hides announcement, mailbox and gift codes
    std::optional<TablePack> hot_fix;
    int user_data_status = 0;   // 1 locked, 2 load the data again, 3 banned, 4 offline only
};
RECORD(StartConfig, need_upd, snrw, hot_fix, user_data_status)

// Applies to all players; the status is the default for those without their own.
void SetStartConfig(Store::Texts& texts, const StartConfig& config);
void SetAccountStatus(Store::Texts& texts, const std::string& player, int status);

}   // namespace server
