#include "net/sdk/Reporting.h"

#include "data/analytics/TAEvents.h"
#include "data/analytics/TAParams.h"
#include "engine/app/Device.h"
#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Post.h"
#include "engine/core/task/Wait.h"
#include "engine/crypto/Base64.h"
#include "engine/net/Http.h"
#include "framework/table/TableManager.h"
#include "net/sdk/TASDK.h"
#include "tables/MoneyTemplateCfg.h"

namespace game {

using engine::Log;
using engine::LogLevel;

struct SocialPurchase {
    double price = 0;
    std::string currency;
    int numItems = 0;
    std::string contentId;
};
RECORD(SocialPurchase, price, currency, numItems, contentId)

struct LevelEnd {
    std::string levelName;
    bool success = false;
};
RECORD(LevelEnd, levelName, success)

struct NetworkLatency {
    std::string host;
    int ms = 0;
};
RECORD(NetworkLatency, host, ms)

namespace {

struct PerformanceAgent {
    LocalAnalytics File{engine::Device::SharedFolder() / "performance.jsonl"};
};
engine::PerRun<PerformanceAgent> performance;

void Measure(std::string_view event, const std::string& properties = "{}") {
    if (PerformanceAgent* agent = performance.Existing()) agent->File.Track(event, properties);
}

}   // namespace

std::string& FBSDK::InstallLink() {
    static engine::PerRun<std::string> link;
    return *link;
}

void FBSDK::Init() {
    if (!InstallLink().empty()) engine::Post([] { OnDeferredAppLinkDataFetched(InstallLink()); });
}

void FBSDK::LogEvent(std::string_view eventName) { TASDK::Ins().Track("social_" + std::string(eventName)); }

void FBSDK::LogOnce(std::string_view eventName) {
    engine::Preferences& preferences = engine::DevicePreferences();
    if (preferences.GetInt(eventName) != 0) return;
    preferences.Set(eventName, 1);
    LogEvent(eventName);
}

void FBSDK::LogPurchase(double price, const std::string& currency, int numItems, int goodId) {
    if (const auto* good = TableManager::Ins().GetTableData<MoneyTemplateCfg>(goodId))
        TASDK::Ins().Track("social_purchase", SocialPurchase{price, currency, numItems, std::string(good->GoogleID)},
                           false);
}

void FBSDK::OnDeferredAppLinkDataFetched(const std::string& url) {
    const size_t scheme = url.find("://");
    if (url.empty() || scheme == url.npos) return;
    if (url.substr(0, scheme).find("zkkz") == url.npos) return Log(LogLevel::Warning, "URI scheme error: ", url);
    const size_t path = url.find_first_of("/?#", scheme + 3);
    const bool hasPath = path != url.npos && url[path] == '/';
    const std::string tag = hasPath ? url.substr(path + 1, url.find_first_of("?#", path) - path - 1) : "";
    const std::string whole = engine::ToBase64(url);
    TASDK::Ins().Track(TAEvents::SetAdTag, TAParams::SetAdTag{tag, whole}, false);
    TASDK::Ins().SetSuperProperty("ad_tag", tag);
    TASDK::Ins().SetSuperProperty("ad_tag_base64", whole);
}

void FirebaseSDK::LogLevelEnd(const std::string& levelName, bool success) {
    TASDK::Ins().Track("measured_level_end", LevelEnd{levelName, success}, false);
}

void FirebaseSDK::LogTutorialComplete() { TASDK::Ins().Track("measured_tutorial_complete"); }

engine::Task<> PSSDK::UpdateNTL(std::string host) {
    constexpr double msBetween = 60'000;
    for (;;) {
        const std::optional<int> ms = co_await engine::Ping(host);
        if (ms) {
            Log(LogLevel::Log, "network delay: ", *ms, " ms");
            Measure("network_latency", engine::ToJsonText(NetworkLatency{host, *ms}));
        }
        co_await engine::DelayReal(msBetween);
    }
}

void PSSDK::OnLoadScene(const std::string& sceneName) {
    Log(LogLevel::Log, "scene begins: ", sceneName);
    Measure("level_load", TASDK::OneJson("scene", sceneName));
}

void PSSDK::OnSceneFin() {
    Log(LogLevel::Log, "scene ends");
    Measure("level_fin");
}

void PSSDK::Init() {
    Log(LogLevel::Log, "performance monitor starts");
    performance.Get();
}

void PSSDK::SetUserId(const std::string& openId) {
    if (PerformanceAgent* agent = performance.Existing()) agent->File.Login(openId);
}

void PSSDK::OnLoadSceneCompleted() {
    Log(LogLevel::Log, "scene is loaded");
    Measure("level_load_completed");
}

engine::Task<> PSSDK::GetIp(std::string host, engine::Callback<void(const std::string& ip)> action) {
    const std::optional<std::string> ip = co_await engine::Resolve(host);
    if (ip)
        action(*ip);
    else
        Log(LogLevel::Error, "解析", host, " ip地址失败！ error: = no address");
}

}   // namespace game
