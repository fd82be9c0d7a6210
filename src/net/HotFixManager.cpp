/*
 * Asks the server for its configuration at the start, keeps the answer for the run, and brings the
 * pack of tables on the device in line with it. UpdateSysInitConfigAndHotFix drives this: it
 * discards what another app version left, stores the answer, and hands the offered digest and
 * address to CheckAndDownloadTableZip. A pack is downloaded beside the folder, checked and
 * unpacked on a worker, and moved in last as the mark of completeness. The status methods read the
 * stored answer, which ServiceBase also consults before its signed requests.
 */
#include "net/HotFixManager.h"

#include "data/save/SaveParams.h"
#include "engine/app/Device.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Worker.h"
#include "engine/crypto/Archive.h"
#include "engine/crypto/Digest.h"
#include "engine/storage/Files.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "net/ServiceErrors.h"
#include "net/ServiceManager.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

namespace game {
namespace {

namespace fs = std::filesystem;
using engine::LogLevel;
using engine::Result;
using engine::Task;

struct State {
    std::optional<SysInitConfig> sysInitConfig;
    bool isSysInitComplete = false;
};
engine::PerRun<State> state;

fs::path Folder() { return engine::Device::DataFolder() / "hotfix"; }
// The pack is moved here last, so its presence means that all its tables are there.
fs::path PackFile() { return Folder() / "hotfix.zip"; }

void SetVersion(int version) { engine::DevicePreferences().Set(PlayerPrefsDefine::HOTFIX_VERSION_CODE, version); }

// Hex digits may come in either case, so "AB" equals "ab". The parameters are unsigned because
// tolower is undefined for negative characters.
bool IsSameDigest(const std::string& one, const std::string& other) {
    return std::ranges::equal(one, other, [](unsigned char a, unsigned char b) { return tolower(a) == tolower(b); });
}

// Runs on a worker. The pack is kept next to the folder until its tables are in place.
Result<> Unpack(const fs::path& pack, const std::string& md5, const fs::path& folder, const fs::path& place) {
    // The digest comes first, so that nothing of a damaged download is unpacked.
    const Result<std::string> digest = engine::Md5OfFile(pack);
    if (!digest) return engine::Failure{digest.Error()};
    if (!IsSameDigest(*digest, md5)) return engine::Failure{"the table pack is damaged"};
    std::error_code error;
    // The old mark goes before the first table is overwritten. If unpacking stops halfway,
    // PackFile() is missing and the folder does not count as a pack.
    fs::remove(place, error);
    if (Result<> unpacked = engine::Unzip(pack, folder, ".bytes"); !unpacked) return unpacked;
    return engine::MoveIntoPlace(pack, place);
}

Task<> DownloadAndUnpack(std::string md5, std::string url) {
    const fs::path pack = Folder().string() + ".download";
    co_await ServiceManager::Ins().GetService<VersionUpdateService>()->Download(url, pack);
    // Captures copies, because the worker outlives no reference safely across the suspension; both
    // paths are worked out before it starts.
    const auto unpack = [=, folder = Folder(), place = PackFile()] { return Unpack(pack, md5, folder, place); };
    const Result<> unpacked = co_await engine::Worker(unpack);
    std::error_code ignored;
    // After success the pack has been moved away and there is nothing to remove; after a failure
    // this deletes the rejected download. The error_code overload does not throw, so the reason in
    // unpacked is the one reported.
    fs::remove(pack, ignored);
    if (!unpacked) throw std::runtime_error(unpacked.Error());
}

}   // namespace

Task<SysInitConfig> HotFixManager::UpdateSysInitConfigAndHotFix() {
    engine::Preferences& preferences = engine::DevicePreferences();
    const std::string& appVer = SaveParams::Ins().AppVer;
    // After an update of the app, say from 1.2 to 1.3, the flag differs and the tables fetched for
    // 1.2 go. Otherwise they would keep replacing the built-in ones of 1.3.
    if (preferences.GetText(PlayerPrefsDefine::HOTFIX_VERSION_FLAG) != appVer) {
        preferences.Set(PlayerPrefsDefine::HOTFIX_VERSION_FLAG, appVer);
        ClearHotfixDir();
    }
    // Without the pack file a stored version number describes nothing. This also covers the
    // clearing just above.
    if (!fs::exists(PackFile())) SetVersion(0);

    state->sysInitConfig = co_await ServiceManager::Ins().GetService<VersionUpdateService>()->SysInit();
    state->isSysInitComplete = true;
    if (!state->sysInitConfig) throw ServerException(-1, "sys init failed");
    // A copy, so that pack, a reference into it, stays valid while the coroutine is suspended.
    const SysInitConfig config = *state->sysInitConfig;
    const auto& pack = config.hot_fix;
    // Nothing is fetched when the app itself must be updated first. An offer without a digest or
    // an address counts as none, and a pack already present stays.
    if (!config.need_upd && pack && !pack->md5.empty() && !pack->url.empty())
        co_await CheckAndDownloadTableZip(pack->md5, pack->url);
    co_return config;
}

// An equal digest saves the download, but the version is still written. A present file whose
// digest can't be computed gives nullopt and is fetched again.
Task<> HotFixManager::CheckAndDownloadTableZip(std::string md5, std::string url) {
    const std::optional<std::string> present = fs::exists(PackFile()) ? CalculateMD5(PackFile()) : std::nullopt;
    try {
        if (!present || !IsSameDigest(*present, md5)) co_await DownloadAndUnpack(md5, url);
        const auto& config = state->sysInitConfig;
        SetVersion(config && config->hot_fix ? config->hot_fix->version : 0);
    } catch (const std::exception& error) {
        // The failure ends here, so the caller goes on without a pack. The folder must go along
        // with the version, because ReadCsv would still serve tables from a half-unpacked one.
        engine::Log(LogLevel::Error, error.what());
        ClearHotfixDir();
        SetVersion(0);
    }
}

// Removes the tables together with the pack file. A missing folder is no error for remove_all.
void HotFixManager::ClearHotfixDir() {
    std::error_code error;
    fs::remove_all(Folder(), error);
    if (error) engine::Log(LogLevel::Error, "the table pack can't be removed: ", error.message());
}

std::optional<std::string> HotFixManager::CalculateMD5(const fs::path& file) {
    if (!fs::exists(file)) {
        engine::Log(LogLevel::Warning, "文件未找到: ", file.string());
        return std::nullopt;
    }
    const Result<std::string> digest = engine::Md5OfFile(file);
    if (digest) return *digest;
    engine::Log(LogLevel::Error, "计算 MD5 哈希值时发生错误: ", digest.Error());
    return std::nullopt;
}

// Looks for this one file and not for the pack file, so call it only once the pack has been
// brought up to date.
std::string HotFixManager::ReadCsv(const std::string& filename) {
    const fs::path file = Folder() / filename;
    if (!fs::exists(file)) throw std::runtime_error("文件未找到: " + file.string());
    Result<std::string> bytes = engine::ReadFile(file);
    if (!bytes) throw std::runtime_error(bytes.Error());
    return *std::move(bytes);
}

// Until an answer is stored this is Pass. IsLimitNet is then false, and ServiceBase lets requests
// through.
UserDataStatus HotFixManager::GetUserDataStatus() {
    return state->sysInitConfig ? state->sysInitConfig->user_data_status : UserDataStatus::Pass;
}
bool HotFixManager::IsNeedUpdate() { return state->sysInitConfig && state->sysInitConfig->need_upd; }
bool HotFixManager::IsNeedSnrw() { return state->sysInitConfig && state->sysInitConfig->snrw; }
bool HotFixManager::IsLimitNet() { return GetUserDataStatus() == UserDataStatus::LimitNet; }
int HotFixManager::HotFixVersion() {
    return engine::DevicePreferences().GetInt(PlayerPrefsDefine::HOTFIX_VERSION_CODE);
}

bool HotFixManager::IsSysInitComplete() { return state->isSysInitComplete; }

}   // namespace game
