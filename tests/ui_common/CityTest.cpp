#include "ui_common/city/CityWindow.h"

#include "support/GameDriver.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

// Offers come and go while the player looks at the city.
TEST(City, AnOfferCountsDownAndLeaves) {
    GameDriver game;
    game.EnterCity();
    auto& city = *game.Find<CityPresenter>();
    int64_t remaining = 90'061;
    int opened = 0;
    const auto offer = [&](std::string id, int order) {
        CityEntries::Register({.Id = std::move(id),
                               .Open = [&](engine::Args) { ++opened; },
                               .HasRedDot = [] { return true; },
                               .RemainSeconds = [&] { return remaining; },
                               .Icon = "icon_gift",
                               .Order = order});
    };
    offer("Second", 2'000);
    offer("First", 1'500);
    city.RefreshListBtnShow(ECityListType::Left);
    EXPECT_EQ(CityEntries::StateOf("First"), BtnState::ShowRedPonit);
    EXPECT_EQ(city.GetBtnByName("First")->Title(), "1d1h");
    const float below = city.GetBtnFlyPos("Second").y - city.GetBtnFlyPos("First").y;
    EXPECT_GT(below, 100);

    remaining = 65;
    game.Step(1.1s);
    EXPECT_EQ(city.GetBtnByName("First")->Title(), "00:01:05");
    game.Tap("CityWin/list_left_btn_system/0");
    EXPECT_EQ(opened, 1);

    remaining = 0;
    game.Step(1.1s);
    EXPECT_EQ(city.GetBtnByName("First"), nullptr);
    EXPECT_EQ(city.GetBtnByName("Second"), nullptr);
    EXPECT_NE(city.GetBtnByName("Bag"), nullptr);
}
