#include "net/sdk/SDKHandler.h"

#include "data/analytics/TAEvents.h"
#include "engine/app/Device.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/task/Completion.h"
#include "engine/scene/Scene.h"
#include "engine/text/Date.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/scene/SceneManager.h"
#include "framework/settings/BuildSettings.h"
#include "framework/settings/GameSettings.h"
#include "framework/window/NetworkPromptWindow.h"
#include "net/ServiceConstant.h"
#include "net/sdk/CSSDK.h"
#include "net/sdk/ISSDK.h"
#include "net/sdk/OnlineTimeCount.h"
#include "net/sdk/Reporting.h"
#include "net/sdk/TASDK.h"
#include "net/sdk/ZKGSDK.h"

namespace game {

using engine::Log;
using engine::LogLevel;
using engine::Task;

namespace {

constexpr int shortestVisit = 120;   // seconds; a pause sooner is no logout
constexpr const char* analyticsFile = "analytics.jsonl";

// Returns the scene if it is the city, otherwise null.
BaseScene* City() {
    const auto* scenes = engine::Host::Ins().Get<SceneManager>();
    BaseScene* scene = scenes ? scenes->CurScene() : nullptr;
    return scene && scene->Type() == SceneType::SimScene ? scene : nullptr;
}

Task<> AskToTryAgain() {
    Log(LogLevel::Log, "打开重连页面");
    co_await NetworkPromptWinPresenter::Ask();
}

}   // namespace

int PackageConfig::GetCPS_ID() {
    return ServiceConstant::CurrentEnvironment() == APIEnvironment::Release ? 10002 : 10001;
}

SDKHandler& SDKHandler::Ins() {
    engine::Node& object = engine::Scene::FindOrCreate("SDKInitializer");
    SDKHandler* handler = object.Get<SDKHandler>();
    return handler ? *handler : object.Add<SDKHandler>();
}

void SDKHandler::OnCreated() {
    engine::Scene::Keep(&Object());
    OnlineTimeCount::Restart();
}

void SDKHandler::OnFrame() {
    ZKGSDK::Ins().OnUpdate();
    ISSDK::Ins().OnUpdate();
}

Task<> SDKHandler::InitZKSDK() {
    for (;;) {
        const bool isStarted = co_await StartKits();
        if (isStarted) break;
        co_await AskToTryAgain();
    }
    for (;;) {
        const bool isLoggedIn = co_await LogIn();
        if (isLoggedIn) break;
        co_await AskToTryAgain();
    }
    ReportLogin();
}

Task<bool> SDKHandler::StartKits() {
    const engine::Completion<std::optional<SDKError>> started;
    ZKGSDK::Ins().Init("en", [started](std::optional<SDKError> error) mutable {
        engine::Completion<std::optional<SDKError>>(started).Resolve(std::move(error));
    });
    const std::optional<SDKError> error = co_await started;
    if (error) {
        Log(LogLevel::Warning, "ZSDK初始化失败", error->Error);
        co_return false;
    }
    Log(LogLevel::Log, "ZSDK初始化成功");
    StartReporting();
    ISSDK::Ins().Init();
    co_return true;
}

void SDKHandler::StartReporting() {
    const bool isDebug = GameSettings::Ins().IsTADebug;
    TASDK::Ins().Init(std::make_unique<LocalAnalytics>(engine::Device::SharedFolder() / analyticsFile), isDebug);
    TASDK::Ins().SetSuperProperty("fpkid", PackageConfig::GetCPS_ID());
    CSSDK::Init();
    PSSDK::Init();
    FBSDK::Init();
    // The delay to the built-in server is not worth measuring.
    const std::string server = BuildSettings::OfThisBuild().GetForEnvironment("R7_HOST");
    if (!server.empty()) Spawn(*this, PSSDK::UpdateNTL(server));
}

Task<bool> SDKHandler::LogIn() {
    const engine::Completion<LoginAnswer> answered;
    ZKGSDK::Ins().Login([answered](LoginAnswer answer) mutable {
        engine::Completion<LoginAnswer>(answered).Resolve(std::move(answer));
    });
    _account = co_await answered;
    if (_account.Error)
        Log(LogLevel::Warning, "ZSDK登陆失败", _account.Error->Error);
    else
        Log(LogLevel::Log, "ZSDK登陆成功");
    co_return !_account.Error;
}

void SDKHandler::ReportLogin() {
    TASDK& analytics = TASDK::Ins();
    analytics.Login(_account.Uid);
    analytics.UserSetOnce("zk_account_id", _account.Uid);
    analytics.SetSuperProperty("zk_account_id", _account.Uid);
    PSSDK::SetUserId(_account.Uid);
    CSSDK::SetUserId(_account.Uid);

    engine::Preferences& preferences = engine::DevicePreferences();
    if (preferences.GetInt(PlayerPrefsDefine::Register) == 0) {
        preferences.Set(PlayerPrefsDefine::Register, 1);
        const engine::Date now = engine::DateAt(engine::Clock::DeviceNow(), engine::Clock::ZoneOffsetSeconds());
        if (_account.IsNew) analytics.Track(TAEvents::AccRegister);
        analytics.UserSetOnce("register_time", engine::WriteDate(now, "yyyy-MM-dd HH:mm:ss"));
        analytics.UserSetOnce("zone_offset", engine::Clock::StandardZoneOffsetSeconds() / 3600);
        analytics.UserSetOnce("register_cid", PackageConfig::CID_Android);
        analytics.Track(TAEvents::Register);
        analytics.UserSet("player_cup", 0);
    }
    analytics.Track(TAEvents::AccLogin);
    analytics.UserSet("cid", PackageConfig::CID_Android);
    analytics.UserSet("cps_id", PackageConfig::GetCPS_ID());
    analytics.SetSuperProperty("cid", PackageConfig::CID_Android);
    analytics.Track(TAEvents::StartGameLoadingStart);
}

void SDKHandler::OnPause() {
    if (const BaseScene* city = City())
        engine::DevicePreferences().Set(PlayerPrefsDefine::SimSceneTime,
                                        int(engine::Clock::DeviceNow() - city->EnterTime));
    const bool wasLong = _resumeTime != 0 && engine::Clock::DeviceNow() - _resumeTime > shortestVisit;
    if (wasLong) TASDK::Ins().Track(TAEvents::AccLogout, true);
}

void SDKHandler::OnResume() {
    OnlineTimeCount::Restart();
    if (BaseScene* city = City()) city->EnterTime = engine::Clock::DeviceNow();
    _resumeTime = engine::Clock::DeviceNow();
}

}   // namespace game
