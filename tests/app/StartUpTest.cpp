#include "data/LocalDataManager.h"
#include "data/PlayerDB.h"
#include "engine/app/Device.h"
#include "framework/window/NetworkPromptWindow.h"
#include "support/ExpectLog.h"
#include "support/GameDriver.h"
#include "support/TempFolder.h"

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
