#pragma once

#include "engine/core/task/Task.h"
#include "net/VersionUpdateService.h"

#include <filesystem>
#include <optional>
#include <string>

namespace game {

// Keeps what the server said at the start, and the pack of newer config tables that it may have offered. A table of the
// pack replaces the built-in one of the same name.
class HotFixManager {
public:
    // Asks the server and brings the pack up to date, before the first table is read. Throws ServerException when there
    // was no answer.
    static engine::Task<SysInitConfig> UpdateSysInitConfigAndHotFix();

    // Without an answer from the server, these describe a normal account.
    static UserDataStatus GetUserDataStatus();
    static bool IsNeedUpdate();
    static bool IsNeedSnrw();
    static bool IsLimitNet();
    static int HotFixVersion();   // 0: no pack

    // Returns the bytes of a table in the pack, such as "Hero.bytes". Throws if it is missing.
    static std::string ReadCsv(const std::string& filename);

    // Makes sure that this pack is completely on the device. On failure there is no pack, and the reason is logged.
    static engine::Task<> CheckAndDownloadTableZip(std::string md5, std::string url);
    static void ClearHotfixDir();
    static std::optional<std::string> CalculateMD5(const std::filesystem::path& file);

    // Nothing in the game calls these yet.
    static bool IsSysInitComplete();   // whether the server was asked, answered or not
};

}   // namespace game
