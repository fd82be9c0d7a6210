#include "net/sdk/TASDK.h"

#include "data/analytics/Analytics.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "framework/define/GameConfig.h"
#include "framework/time/TimeManager.h"
#include "net/HotFixManager.h"
#include "net/sdk/OnlineTimeCount.h"
#include "net/sdk/Reporting.h"

#include <fmt/format.h>

#include <fstream>

namespace game {

namespace {

constexpr size_t longestQueue = 64 * 1024;
constexpr uintmax_t longestFile = 16 * 1024 * 1024;

}   // namespace

TASDK& TASDK::Ins() {
    static engine::PerRun<TASDK> sdk;
    return *sdk;
}

void TASDK::Init(std::unique_ptr<AnalyticsKit> kit, bool isDebug) {
    if (isDebug)
        engine::Log(engine::LogLevel::Warning,
                    "*************TA打点DEBUG模式已开启，正式环境请关闭DEBUG模式**************");
    _kit = std::move(kit);
    AnalyticsHooks& hooks = AnalyticsHooks::Ins();
    hooks.Track = [this](std::string_view event, std::string properties, bool common) {
        Send(event, properties, common);
    };
    hooks.UserSet = [this](std::string_view key, int value) { UserSet(key, value); };
    hooks.Flush = [this] { Flush(); };
    hooks.LogSocialOnce = FBSDK::LogOnce;
    hooks.Uid = [this] { return _uid; };
}

AnalyticsKit* TASDK::CheckInit() {
    if (!_kit) engine::Log(engine::LogLevel::Error, "TASDK未初始化");
    return EanbleUpload ? _kit.get() : nullptr;
}

void TASDK::Login(const std::string& uid) {
    _uid = uid;
    if (AnalyticsKit* kit = CheckInit()) kit->Login(uid);
}

void TASDK::Send(std::string_view event, const std::string& properties, bool withCommon,
                 std::string_view firstCheckId) {
    AnalyticsKit* kit = CheckInit();
    if (!kit) return;
    if (withCommon) SetCommonProperties();
    if (firstCheckId.empty())
        kit->Track(event, properties);
    else
        kit->TrackFirst(event, properties, firstCheckId);
}

void TASDK::SetCommonProperties() {
    // They are unknown until the player's data is loaded.
    if (!SimDataManager::Existing()) return;
    const PlayerDB& player = GetData<PlayerDB>();
    const int64_t now = TimeManager::GetCurSeconds();
    SetSuperProperty("player_cup", player.CupNum);
    SetSuperProperty("gold", SimDataManager::Ins().GetResItemNum(GameConfig::ItemId::Gold));
    SetSuperProperty("dia", SimDataManager::Ins().GetResItemNum(GameConfig::ItemId::Diamond));
    SetSuperProperty("online_time", OnlineTimeCount::UpdateOnlineTime());
    SetSuperProperty("is_vip", player.DiamondMonthCardDeadline >= now ? "True" : "False");
    SetSuperProperty("no_ad", player.AdMonthCardDeadline >= now ? "True" : "False");
    SetSuperProperty("cfg_v", HotFixManager::HotFixVersion());
}

void TASDK::UserSet(std::string_view key, const std::string& value) {
    if (AnalyticsKit* kit = CheckInit()) kit->SetUser(AnalyticsKit::UserValue::Set, OneJson(key, value));
}
void TASDK::UserSet(std::string_view key, int value) {
    if (AnalyticsKit* kit = CheckInit()) kit->SetUser(AnalyticsKit::UserValue::Set, OneJson(key, value));
}
void TASDK::UserSetOnce(std::string_view key, const std::string& value) {
    if (AnalyticsKit* kit = CheckInit()) kit->SetUser(AnalyticsKit::UserValue::SetOnce, OneJson(key, value));
}
void TASDK::UserSetOnce(std::string_view key, int value) {
    if (AnalyticsKit* kit = CheckInit()) kit->SetUser(AnalyticsKit::UserValue::SetOnce, OneJson(key, value));
}
void TASDK::SetSuperProperty(std::string_view key, const std::string& value) {
    if (AnalyticsKit* kit = CheckInit()) kit->SetSuperProperties(OneJson(key, value));
}
void TASDK::SetSuperProperty(std::string_view key, int value) {
    if (AnalyticsKit* kit = CheckInit()) kit->SetSuperProperties(OneJson(key, value));
}

void TASDK::Flush() {
    if (AnalyticsKit* kit = CheckInit()) kit->Flush();
}

std::string TASDK::OneJson(std::string_view key, std::string_view value) {
    return fmt::format("{{\"{}\" :{}}}", key, engine::ToJsonText(std::string(value)));
}
std::string TASDK::OneJson(std::string_view key, int value) { return fmt::format("{{\"{}\" :{}}}", key, value); }

void TASDK::UserAdd(std::string_view key, int value) {
    if (AnalyticsKit* kit = CheckInit()) kit->SetUser(AnalyticsKit::UserValue::Add, OneJson(key, value));
}

void TASDK::TimeEvent(std::string_view event) {
    if (AnalyticsKit* kit = CheckInit()) kit->TimeEvent(event);
}

LocalAnalytics::LocalAnalytics(std::filesystem::path file)
    : _file(std::move(file)), _pause(engine::App::PauseHooks().Add(1, [this] { Flush(); })) {
    std::error_code none;
    if (const uintmax_t size = std::filesystem::file_size(_file, none); !none && size > longestFile)
        std::filesystem::remove(_file, none);
}

void LocalAnalytics::Login(const std::string& uid) { Write("login", TASDK::OneJson("uid", uid)); }

void LocalAnalytics::Track(std::string_view event, const std::string& properties) {
    Write(event, properties, StopTimer(event));
}

void LocalAnalytics::TrackFirst(std::string_view event, const std::string& properties, std::string_view firstCheckId) {
    Write(event, properties, StopTimer(event) + ",\"first_check_id\":" + engine::ToJsonText(std::string(firstCheckId)));
}

void LocalAnalytics::TimeEvent(std::string_view event) { _timedSince[std::string(event)] = engine::Clock::RealTime(); }

std::string LocalAnalytics::StopTimer(std::string_view event) {
    const auto timer = _timedSince.find(event);
    if (timer == _timedSince.end()) return {};
    const double seconds = engine::Clock::RealTime() - timer->second;
    _timedSince.erase(timer);
    return fmt::format(",\"duration\":{:.3f}", seconds);
}

void LocalAnalytics::SetUser(UserValue how, const std::string& properties) {
    constexpr std::string_view names[] = {"user_set", "user_set_once", "user_add"};
    Write(names[int(how)], properties);
}

void LocalAnalytics::SetSuperProperties(const std::string& properties) { Write("common", properties); }

void LocalAnalytics::Write(std::string_view event, const std::string& properties, std::string_view moreFields) {
    _lines += fmt::format("{{\"time\":{},\"event\":\"{}\",\"properties\":{}{}}}\n", engine::Clock::DeviceNow(), event,
                          properties, moreFields);
    if (_lines.size() > longestQueue) Flush();
}

void LocalAnalytics::Flush() {
    if (_lines.empty()) return;
    std::ofstream(_file, std::ios::app) << _lines;
    _lines.clear();
}

}   // namespace game
