/*
 * Checks the city's entry buttons in a running game: how they appear, count down, show red dots
 * and vanish, and how taps are handled. Entries are registered with callbacks that read local
 * variables, so a test changes a variable, lets game time pass and looks at the button again. The
 * last two tests cover taps with two fingers and the mask that covers the city during a flying
 * effect.
 */
#include "ui_common/city/CityWindow.h"
#include "ui_common/reddot/RedDotManager.h"

#include "engine/input/Input.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/Graph.h"
#include "features/system/mail/MailListWindow.h"
#include "features/system/settings/SettingsWindow.h"
#include "support/GameDriver.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

// Offers come and go while the player looks at the city.
TEST(City, AnOfferCountsDownAndLeaves) {
    GameDriver game;
    game.EnterCity();
    auto& city = *game.Find<CityPresenter>();
    // One day, one hour, one minute and one second; from a day upwards the label shows just days
    // and hours.
    int64_t remaining = 90'061;
    int opened = 0, expired = 0;
    const auto offer = [&](std::string id, int order) {
        CityEntries::Register({.Id = std::move(id),
                               .Open = [&](engine::Args) { ++opened; },
                               .HasRedDot = [] { return true; },
                               .RemainSeconds = [&] { return remaining; },
                               .OnExpired = [&] { ++expired; },
                               .Icon = "icon_gift",
                               .Order = order});
    };
    // Registered in the wrong order on purpose: the lower Order must place First above Second,
    // whichever came first.
    offer("Second", 2'000);
    offer("First", 1'500);
    EXPECT_EQ(CityEntries::StateOf("First"), BtnState::ShowRedPonit);
    EXPECT_EQ(city.GetBtnByName("First")->Title(), "1d 1h");
    const float below = city.GetBtnFlyPos("Second").y - city.GetBtnFlyPos("First").y;
    EXPECT_GT(below, 100);

    // The time left is what the callback returns and doesn't run by itself. A little over a second
    // is enough for the label to catch up.
    remaining = 65;
    game.Step(1.1s);
    EXPECT_EQ(city.GetBtnByName("First")->Title(), "00:01:05");
    game.Tap("CityWin/list_left_btn_system/0");
    EXPECT_EQ(opened, 1);

    remaining = 0;
    game.Step(3s);
    // One call for each of the two offers: three seconds at zero must not report the same one
    // again.
    EXPECT_EQ(expired, 2);
    EXPECT_EQ(city.GetBtnByName("First"), nullptr);
    EXPECT_EQ(city.GetBtnByName("Second"), nullptr);
    EXPECT_NE(city.GetBtnByName("Bag"), nullptr);
}

TEST(City, EntriesKeepTheirOwnButtonsAndRedDots) {
    GameDriver game;
    game.EnterCity();
    auto& city = *game.Find<CityPresenter>();
    RedDotManager& dots = RedDotManager::Ins();
    // A lit red dot of the same name exists in the manager, but an entry without a HasRedDot of
    // its own must not pick it up.
    dots.Register("17", &dots.Register("Gifts"), [] { return true; }).Refresh();
    CityEntries::Register({.Id = "17"});
    EXPECT_EQ(CityEntries::StateOf("17"), BtnState::HideRedPoint);

    bool isWaiting = false;
    // Registering an Id again replaces the entry, including its callbacks.
    CityEntries::Register({.Id = "17", .HasRedDot = [&] { return isWaiting; }, .RemainSeconds = [] { return 60; }});
    isWaiting = true;
    CityEntries::Refresh("17");
    EXPECT_EQ(CityEntries::StateOf("17"), BtnState::ShowRedPonit);

    CityEntries::Register({.Id = "Plain"});
    CityEntries::Remove("17");
    game.Step(2s);
    EXPECT_EQ(city.GetBtnByName("17"), nullptr);
    // Once 17 is gone, its countdown must not remain on the button of Plain, which has no time of
    // its own.
    EXPECT_EQ(city.GetBtnByName("Plain")->Title(), "");
}

TEST(City, TwoButtonsThatAreLiftedTogetherOpenOneWindow) {
    GameDriver game;
    game.EnterCity();
    using Kind = engine::InputEvent::Kind;
    for (const Kind what : {Kind::Down, Kind::Up}) {
        // The finger number starts at 0 in each pass, so Mail is finger 0 and Setting finger 1
        // both when pressed and when lifted.
        for (int finger = 0; const char* button : {"Mail", "Setting"}) {
            const engine::Vector2 place = game.Find<CityPresenter>()->GetBtnFlyPos(button);
            // Input counts y in the opposite direction to the button position, so it is turned
            // around by the height of the root.
            const float y = engine::UiRoot::Get().Height() - place.y;
            engine::Input::Feed({.What = what, .Pointer = finger++, .Position = {place.x, y}});
        }
        // Both events of a kind fall into the same frame, which makes the two taps end together.
        // Mail is lifted first and wins.
        game.Frame();
    }
    game.Step(1s);
    EXPECT_TRUE(game.Find<MailListPresenter>());
    EXPECT_FALSE(game.Find<SettingsPresenter>());
}

TEST(City, AFlightBlocksTapsUntilItLands) {
    GameDriver game;
    game.EnterCity();
    CityView& view = game.Find<CityPresenter>()->View();
    auto& light = view.Part<engine::Graph>("effect_fly_graph");
    const engine::Task<> flight = view.EffectFlyToBtn({100, 900}, {700, 300});
    // The effect is there as soon as the call returns, before a frame has passed.
    const engine::Node* effect = light.Hosted();
    ASSERT_TRUE(effect);
    game.Step(0.5s);
    EXPECT_TRUE(view.Part("mask").IsVisible());
    // Makes 1.1 seconds in all, by which time the flight has ended at its target.
    game.Step(0.6s);
    EXPECT_TRUE(flight.IsDone());
    EXPECT_EQ(light.X(), 700);

    (void)view.EffectFlyToBtn({}, {9, 9});   // nobody waits for this one
    // The second flight uses the same effect node again instead of making another.
    EXPECT_EQ(light.Hosted(), effect);
    game.Step(1.1s);
    // The flight runs to its end though its task was dropped at once; otherwise the mask would
    // stay and block the city.
    EXPECT_FALSE(view.Part("mask").IsVisible());
}
