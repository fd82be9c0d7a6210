/*
 * Follows the window that presents a newly won hero: heroes queue up, too early taps are ignored,
 * and a hero presented once needs an explicit request to come again. The second test takes the way
 * through the items, where a hero card turns into the hero or, if the player has it, into chips.
 * ShownHero reads the name on display.
 */
#include "data/hero/HeroSystemData.h"
#include "data/items/SimDataManager.h"
#include "data/save/LocalDataManager.h"
#include "framework/table/Rows.h"
#include "tables/HeroCfg.h"
#include "ui_common/rewards/SeniorRewardWindow.h"
#include "ui_common/rewards/ShowReward.h"

#include "support/GameDriver.h"
#include "ui_common/rewards/RewardTools.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;
using ShowSeniorRewardTool::ShowSeniorReward;

namespace {

enum { Parrot = 501001, Penguin = 502001, Monkey = 506001, Gold = 100001 };

// Returns an empty string when no window is open, so a comparison with "" also tells whether it
// has closed.
std::string ShownHero() {
    auto* window = GameDriver::Find<SeniorRewardPresenter>();
    return window ? window->View().Content()->Get("action/text_skill").Title() : "";
}

}   // namespace

TEST(SeniorReward, HeroesFollowOneAnotherAndComeOnce) {
    GameDriver game;
    game.EnterCity();
    EXPECT_TRUE(ShowSeniorReward(Gold, true).IsOver());   // no hero: nothing that could block the game
    EXPECT_EQ(game.Find<SeniorRewardPresenter>(), nullptr);

    // The completion of the first call lasts until the whole queue has been seen, while a call
    // that joins the queue gets one that is over already.
    const engine::Completion<> closed = ShowSeniorReward(Parrot);
    EXPECT_TRUE(ShowSeniorReward(Penguin).IsOver());
    ShowSeniorReward(Monkey);
    for (const int hero : {Parrot, Penguin, Monkey}) {
        game.Step(0.5s);
        EXPECT_EQ(ShownHero(), RewardTools::GetRewardShowById(hero, 1).Name);
        game.Tap(540, 500);   // too soon
        // Half a second after the start a tap does nothing; 1.1 seconds after it, the tap below
        // moves on to the next hero.
        game.Step(0.6s);
        EXPECT_NE(ShownHero(), "");
        EXPECT_FALSE(closed.IsOver());
        game.Tap(540, 500);
    }
    game.Step(0.2s);
    EXPECT_TRUE(closed.IsOver());

    // The parrot was presented above, so it stays away unless the second argument insists.
    ShowSeniorReward(Parrot);
    EXPECT_EQ(game.Find<SeniorRewardPresenter>(), nullptr);
    ShowSeniorReward(Parrot, true);
    EXPECT_NE(game.Find<SeniorRewardPresenter>(), nullptr);
}

TEST(SeniorReward, ACardBringsItsHeroOrChipsAndIsPresentedOnlyOnRequest) {
    GameDriver game;
    game.EnterCity();
    SimDataManager& items = SimDataManager::Ins();
    const HeroCfg& monkey = GetRow<HeroCfg>(Monkey);
    // ChipToHero holds the id of the chip item first and then the number of chips.
    const int chips = items.GetResItemNum(monkey.ChipToHero[0]);
    items.ChangeResItemNum(monkey.ItemHeroID, 1, "");
    EXPECT_TRUE(GetData<HeroSystemData>().FindByCid(Monkey));
    EXPECT_EQ(items.GetResItemNum(monkey.ChipToHero[0]), chips);
    EXPECT_FALSE(game.Find<SeniorRewardPresenter>());

    // The hero came with the first card, so the second card is exchanged for chips.
    items.ChangeResItemNum(monkey.ItemHeroID, 1, "");
    EXPECT_EQ(items.GetResItemNum(monkey.ChipToHero[0]), chips + monkey.ChipToHero[1]);

    const RewardMap parrotCard{{GetRow<HeroCfg>(Parrot).ItemHeroID, 1}};
    SimTools::ShowReward({.RewardDic = parrotCard}, "");
    EXPECT_FALSE(game.Find<SeniorRewardPresenter>()) << "the parrot was there from the start";
    SimTools::ShowReward({.RewardDic = parrotCard}, "", true);
    EXPECT_TRUE(game.Find<SeniorRewardPresenter>());
}
