#include "engine/app/AppState.h"
#include "engine/storage/Files.h"
#include "framework/window/NetworkPromptWindow.h"
#include "net/sdk/LocalGameServices.h"
#include "net/sdk/Reporting.h"
#include "support/GameDriver.h"
#include "support/TempFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace game;
using Mood = LocalGameServices::Mood;

namespace {

// What the statistics of a device hold of it: an event, or a property.
int Count(const TempFolder& device, std::string_view text) {
    const std::string lines = *engine::ReadFile(device / "shared/analytics.jsonl");
    int count = 0;
    for (size_t at = lines.find(text); at != lines.npos; at = lines.find(text, at + 1)) ++count;
    return count;
}
int CountEvents(const TempFolder& device, std::string_view event) {
    return Count(device, fmt::format("\"event\":\"{}\"", event));
}

void SetPaused(bool isPaused) { engine::detail::appState->SetPaused(isPaused); }

}   // namespace

TEST(Login, IsTriedUntilItSucceeds) {
    const TempFolder device;
    {
        GameDriver game(device.Path());
        FBSDK::InstallLink() = "zkkz://open/summer?x=/1";
        LocalGameServices::Behaviour() = {.Init = Mood::Fail, .Login = Mood::Fail};
        game.WaitFor<NetworkPromptWinPresenter>();
        LocalGameServices::Behaviour().Init = Mood::Succeed;
        game.Tap("NetworkPromptWin/btn_submit");
        game.WaitFor<NetworkPromptWinPresenter>();
        LocalGameServices::Behaviour().Login = Mood::Succeed;
        game.Tap("NetworkPromptWin/btn_submit");
        game.EnterCity();
    }
    EXPECT_EQ(Count(device, "fpkid"), 1) << "the kits start once";
    EXPECT_EQ(Count(device, R"({"ad_tag" :"summer"})"), 1);
    {
        GameDriver game(device.Path());
        FBSDK::InstallLink() = "https://elsewhere/abc";
        game.EnterCity();
    }
    for (const char* event : {"acc_register", "register", "set_ad_tag"}) EXPECT_EQ(CountEvents(device, event), 1);
    for (const char* event : {"acc_login", "start_game_loading_start", "start_game_loading_end"})
        EXPECT_EQ(CountEvents(device, event), 2);
}

TEST(Login, ALongVisitEndsWithAPause) {
    const TempFolder device;
    GameDriver game(device.Path());
    game.EnterCity();
    SetPaused(true);
    SetPaused(false);
    for (const int seconds : {120, 121}) {
        engine::Clock::SetDeviceNow(engine::Clock::DeviceNow() + seconds);
        SetPaused(true);
        EXPECT_EQ(CountEvents(device, "acc_logout"), seconds > 120);
        SetPaused(false);
    }
}
