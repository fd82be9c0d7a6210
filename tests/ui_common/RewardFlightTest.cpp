#include "engine/app/Screen.h"
#include "engine/ui/control/Loader.h"
#include "ui_common/rewards/RewardAnimWindow.h"

#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"
#include "support/GameDriver.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/dialogs/CommonRulesWindow.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;
using engine::Vector2;

namespace {

enum { Gold = 100001, Diamond = 100002, SevenDayActivity = 100007, Chart = 100127, CombatCoin = 109999 };

std::vector<Vector2> FlyingIcons() {
    std::vector<Vector2> places;
    auto& content = *GameDriver::Find<RewardAnimPresenter>()->View().Content();
    for (int i = 0; i < content.ChildCount(); ++i) {
        const auto* icon = dynamic_cast<engine::Loader*>(content.ChildAt(i));
        if (icon && icon->IsVisible() && icon->Name() != "img_warehouse") places.push_back(icon->Position());
    }
    return places;
}

// Where the icons are when they have arrived, and how many there are.
std::pair<Vector2, size_t> Fly(GameDriver& game, AnimStruct flight) {
    bool hasArrived = false;
    flight.callback = [&] { hasArrived = true; };
    ShowRewardFlight(std::move(flight));
    std::vector<Vector2> last;
    size_t most = 0;
    game.WaitUntil(
        [&] {
            const std::vector<Vector2> icons = FlyingIcons();
            most = std::max(most, icons.size());
            if (!icons.empty()) last = icons;
            return hasArrived;
        },
        "the end of the flight");
    return {last.empty() ? Vector2() : last[0], most};
}

Vector2 MiddleOf(const engine::UiObject& object) { return object.ToRoot({object.Width() / 2, object.Height() / 2}); }

void ExpectNear(Vector2 place, Vector2 wanted) {
    EXPECT_NEAR(place.x, wanted.x, 2);
    EXPECT_NEAR(place.y, wanted.y, 2);
}

}   // namespace

TEST(RewardFlight, EndsWhereThePlayerFindsTheItem) {
    GameDriver game;
    game.EnterCity();
    auto& city = *game.Find<CityPresenter>();
    ResourcesBar& bar = city.View().ResBar();

    ExpectNear(Fly(game, {.Id = Gold, .Num = 500}).first, MiddleOf(*bar.GoldBtn().Child("icon")));
    ExpectNear(Fly(game, {.Id = Diamond}).first, MiddleOf(*bar.DiamondBtn().Child("icon")));
    ExpectNear(Fly(game, {.EndPos = {300, 400}, .Id = SevenDayActivity}).first, {300, 400});
    ExpectNear(Fly(game, {.Id = Chart}).first, MiddleOf(*city.GetBtnByName("Bag")));

    std::optional<Vector2> coinsOfBattle = Vector2{500, 60};
    RegisterFlightTarget(CombatCoin, [&] { return coinsOfBattle; });
    ExpectNear(Fly(game, {.Id = CombatCoin}).first, {500, 60});
    coinsOfBattle.reset();
    EXPECT_EQ(Fly(game, {.Id = CombatCoin}).second, 0u);

    ZaveDedi::UIMgr().ShowWindow<CommonRulesPresenter>("Rules");
    engine::Screen::SetResolution(1080, 1600);
    const Vector2 end = Fly(game, {.Id = Chart}).first;
    ExpectNear(end, MiddleOf(game.Find<RewardAnimPresenter>()->View().Part("img_warehouse")));
    ExpectNear(Fly(game, {.Id = Gold}).first, MiddleOf(*bar.GoldBtn().Child("icon")));

    // Without its place on the screen nothing flies, but the count is told.
    ZaveDedi::UIMgr().HideWindow<CityPresenter>();
    EXPECT_EQ(Fly(game, {.Id = Gold}).second, 0u);
}

TEST(RewardFlight, ABurstHasTenIconsAtMost) {
    GameDriver game;
    game.EnterCity();
    game.Step(3s);
    ShowRewardFlight({.Id = Gold, .Num = 10, .IsUpSpring = true});
    EXPECT_EQ(FlyingIcons().size(), 1u) << "they leave one after the other";
    game.Step(3s);

    EXPECT_EQ(Fly(game, {.Id = Gold, .Num = 25}).second, 1u);
    EXPECT_EQ(Fly(game, {.Id = Gold, .Num = 25, .IsUpSpring = true}).second, 10u);
    EXPECT_EQ(Fly(game, {.Id = Gold, .Num = 0, .IsUpSpring = true}).second, 0u);
}
