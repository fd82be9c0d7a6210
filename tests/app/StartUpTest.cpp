#include "data/player/PlayerDB.h"
#include "data/player/SettingManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/App.h"
#include "engine/app/AppState.h"
#include "engine/app/Device.h"
#include "engine/core/Log.h"
#include "engine/storage/Database.h"
#include "features/system/VersionUpdateWindow.h"
#include "features/system/settings/AnnouncementWindow.h"
#include "framework/ZaveDedi.h"
#include "framework/settings/BuildSettings.h"
#include "framework/window/NetworkPromptWindow.h"
#include "net/ServiceConstant.h"
#include "support/ExpectLog.h"
#include "support/GameDriver.h"
#include "support/HttpPeer.h"
#include "support/TempFolder.h"
#include "ui_common/dialogs/ConfirmDialogWindow.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace std::chrono_literals;
using game::NetworkPromptWinPresenter;
using server::Fault;

namespace {

Fault NoData(int times = 0) {
    return {.What = Fault::Kind::Instead,
            .Path = "/api/data/loadData",
            .Times = times,
            .Status = 200,
            .Body = R"({"code":5,"message":"","data":""})"};
}

Fault Configured(std::string_view data) {
    return {.What = Fault::Kind::Instead,
            .Path = "/api/config/sys_init",
            .Status = 200,
            .Body = R"({"status":"success","data":)" + std::string(data) + "}"};
}

template <class Presenter>
void CloseWhenOpen(GameDriver& game) {
    game.WaitFor<Presenter>();
    game.Step(5s);
    EXPECT_FALSE(game.IsInCity());
    game::ZaveDedi::UIMgr().HideWindow<Presenter>();
}

void ExpectUpdateNotice(GameDriver& game) {
    game.WaitFor<game::ConfirmDialogPresenter>();
    game.Tap("ConfirmDialogWin/btn_confirm");
    game.Step(1s);
    EXPECT_TRUE(engine::App::IsQuitting());
}

}   // namespace

TEST(StartUp, TakesTheDataOfTheDeviceUnlessTheServerIsPreferred) {
    const TempFolder device;
    {
        GameDriver game(device.Path());
        game.EnterCity();
        game::GetData<game::PlayerDB>().Lv = 7;
    }
    {
        GameDriver game(device.Path());
        game.Server().Misbehave(NoData());   // nobody asks
        game.EnterCity();
        EXPECT_EQ(game::GetData<game::PlayerDB>().Lv, 7);
    }
    {
        GameDriver game(device.Path());
        game.Server().Misbehave(NoData());
        game.Server().Misbehave(Configured(R"({"user_data_status":2})"));
        game.WaitFor<NetworkPromptWinPresenter>();
    }
    GameDriver game(device.Path());
    game.Server().Misbehave(NoData());
    engine::DevicePreferences().Set("GAME_SETTING_LOAD_SERVER", "true");
    game.WaitFor<NetworkPromptWinPresenter>();
    game.Server().Behave();
    game.Tap("NetworkPromptWin/btn_submit");
    game.EnterCity();
    EXPECT_EQ(engine::DevicePreferences().GetText("GAME_SETTING_LOAD_SERVER"), "false");
}

TEST(StartUp, AsksForTheDataThreeTimes) {
    for (const int failures : {1, 2, 3}) {
        GameDriver game;
        game.Server().Misbehave(NoData(failures));
        if (failures == 3) ExpectLog("重试次数过多，停止重试");
        for (int prompt = 0; prompt < std::min(failures, 2); ++prompt) {
            ASSERT_TRUE(game.WaitFor<NetworkPromptWinPresenter>());
            game.Tap("NetworkPromptWin/btn_submit");
        }
        if (failures < 3) {
            game.EnterCity();
            continue;
        }
        game.Step(20s);
        EXPECT_FALSE(game.Find<NetworkPromptWinPresenter>() || game.IsInCity());
    }
}

TEST(StartUp, GoesOnWithoutConfiguration) {
    GameDriver game;
    game.Server().Misbehave({.What = Fault::Kind::Instead, .Path = "/api/config/sys_init"});
    game.EnterCity();
}

TEST(StartUp, TellsHowTheAccountStands) {
    const auto isStopped = [](int status) {
        GameDriver game;
        game.Server().Misbehave(Configured(fmt::format(R"({{"user_data_status":{}}})", status)));
        game.WaitFor<game::ConfirmDialogPresenter>();
        game.Tap("ConfirmDialogWin/btn_confirm");
        game.Step(5s);
        return !game.IsInCity();
    };
    EXPECT_TRUE(isStopped(1));    // locked
    EXPECT_TRUE(isStopped(3));    // banned
    EXPECT_FALSE(isStopped(4));   // plays offline
}

TEST(StartUp, WaitsForTheUpdateAndTheAnnouncement) {
    const TempFolder device;
    for (const int start : {1, 2, 3}) {
        GameDriver game(device.Path());
        game.Server().Misbehave(Configured(R"({"need_upd":true})"));
        CloseWhenOpen<game::VersionUpdatePresenter>(game);
        if (start == 2) CloseWhenOpen<game::AnnouncementPresenter>(game);   // not on the first day, and once a day
        game.WaitUntil([&] { return game.IsInCity(); }, "the city");
        game::GetData<game::PlayerDB>().LoginDays = 2;
    }
}

TEST(StartUp, SpeaksThePlayersLanguageBeforeItKnowsHisData) {
    const TempFolder device;
    {
        GameDriver game(device.Path());
        game.EnterCity();
        game::SettingManager::Ins().SetLanguageType(game::LanguageEnum::Thai);
    }
    GameDriver game(device.Path());
    game.Server().Misbehave(Configured(R"({"need_upd":true})"));
    game.WaitFor<game::VersionUpdatePresenter>();
    EXPECT_EQ(game.Find<game::VersionUpdatePresenter>()->View().Part("ActMain/text_title").Title(), "เวอร์ชันใหม่");
}

TEST(StartUp, StopsWhenThereIsAnotherVersion) {
    HttpPeer content;
    content.Answer("HTTP/1.1 200 OK\r\nContent-Length: 5\r\nConnection: close\r\n\r\n9.9.9", true);
    setenv("R7_VERSION_FILE", content.Address("/version").c_str(), true);
    setenv("R7_STORE_PAGE", "https://store.example.org/?id=", true);
    std::string log;
    {
        const engine::LogListener listener([&](engine::LogLevel, std::string_view line) { log += line; },
                                           engine::LogListener::Scope::ThisThread);
        GameDriver game;
        ExpectUpdateNotice(game);
    }
    EXPECT_NE(log.find("https://store.example.org/?id=com.zelko.r7"), log.npos);
    unsetenv("R7_STORE_PAGE");
    unsetenv("R7_VERSION_FILE");
}

// Saving has stopped for good, so the player must hear of it, also when the city comes only later.
TEST(StartUp, AnExitRequestWaitsForTheCity) {
    GameDriver game;
    game.Frame();
    game::ZaveDedi::ExitApp(1002);
    EXPECT_EQ(engine::DevicePreferences().GetText("GAME_SETTING_LOAD_SERVER"), "true");
    game.WaitFor<game::ConfirmDialogPresenter>();
    EXPECT_FALSE(engine::App::IsQuitting());
    game.Tap("ConfirmDialogWin/btn_confirm");
    game.Step(1s);
    EXPECT_TRUE(engine::App::IsQuitting());
}

// On a test server alone, and before the data of the usual player is opened.
TEST(StartUp, ATesterPlaysAsSomebodyElse) {
    const std::string key = game::BuildSettings::OfThisBuild().Get("R7_DATA_KEY_RELEASE");   // of the packed tables
    setenv("R7_DATA_KEY_QA", key.c_str(), true);
    for (const auto environment : {game::APIEnvironment::QA, game::APIEnvironment::Release}) {
        GameDriver game;
        const std::string host = game::ServiceConstant::Host();
        game::ServiceConstant::SetEnvironment(environment);
        game::ServiceConstant::SetHost(host);
        engine::DevicePreferences().Set("GM_TEST_USERID", "tester");
        game.EnterCity();
        const bool isTester = environment == game::APIEnvironment::QA;
        EXPECT_EQ(game::ZaveDedi::UID() == "tester", isTester);
        for (const char* user : {"tester", "abc"})
            EXPECT_EQ(engine::Database::Exists(engine::Device::DataFolder(), user), isTester == (user[0] == 't'));
    }
    unsetenv("R7_DATA_KEY_QA");
}

// The player looks away, or leaves, at any moment.
TEST(StartUp, SurvivesAnImpatientPlayer) {
    for (int frames = 1; frames < 40; frames += 3) {
        GameDriver game;
        for (int i = 0; i < frames; ++i) game.Frame();
        engine::detail::appState->SetFocus(false);
        engine::detail::appState->SetFocus(true);
        game.Frame();
    }
}
