/*
 * Plays the reward pop-up through a running game: requests open it, later requests add to it, taps
 * close it, and the tests compare the list and the callbacks with what was asked. ShowRewards
 * makes a request, and ShownCells reads the length of the list from the window on screen. Another
 * test calls SimTools::ShowReward directly and compares the player's gold before and after.
 */
#include "data/items/SimDataManager.h"
#include "engine/core/Callback.h"
#include "engine/ui/control/List.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/ShowReward.h"

#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"
#include "support/GameDriver.h"
#include "ui_common/items/ResPopWindow.h"
#include "ui_common/rewards/RewardTools.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

namespace {

// The list is as long as its first reward is many.
void ShowRewards(int count, engine::Callback<void()> callback, std::string title = "") {
    // The parentheses select the vector constructor that repeats one element: a count of 4 gives
    // four equal entries, each with the number 4.
    const std::vector<RewardShow> rewards(size_t(count), RewardTools::GetRewardShowById(100127, count));
    ZaveDedi::UIMgr().ShowWindow<RewardPopPresenter>(rewards, std::move(callback), std::move(title));
}

// The found window is dereferenced unchecked, so call this only while the pop-up is open.
int ShownCells() {
    auto& content = *GameDriver::Find<RewardPopPresenter>()->View().Content();
    return content.Get<engine::List>("act/list_reward1").Count();
}

}   // namespace

TEST(RewardPop, AddsWhatComesWhileItIsOpenAndClosesOnceWithAllCallbacks) {
    GameDriver game;
    game.EnterCity();
    std::string closed;
    ShowRewards(4, [&] { closed += "first "; });
    ShowRewards(3, [&] { closed += "second "; });   // before it appears
    game.Step(2s);
    EXPECT_EQ(ShownCells(), 7);
    // The window is on screen by now, so the list grows at once, from 7 to 9, with no step in
    // between.
    ShowRewards(2, [&] { closed += "third "; });
    EXPECT_EQ(ShownCells(), 9);

    game.Step(2s);
    game.Tap("RewardPopWin/list_reward1/0");   // tells about the reward, and stays
    EXPECT_TRUE(game.WaitFor<ResPopPresenter>());
    game.Step(1s);
    game.Tap(30, 30);   // beside it
    game.Step(1s);
    // The first tap outside must not run a callback. The second one ends the reward window and
    // runs all three, in the order of the requests.
    EXPECT_EQ(closed, "");
    game.Tap(30, 30);
    game.Step(1s);
    EXPECT_EQ(closed, "first second third ");
    EXPECT_FALSE(game.Find<RewardPopPresenter>());

    // An empty callback is allowed. A count of 1, not 10, proves that the nine earlier rewards are
    // gone.
    ShowRewards(1, {});
    game.Step(2s);
    EXPECT_EQ(ShownCells(), 1) << "the next time it begins anew";
}

TEST(RewardPop, ANewListBeginsWithItsFirstRewardAgain) {
    GameDriver game;
    game.EnterCity();
    // A cell counts as shown when the list has an item for it and that item is scaled above zero.
    const auto isShown = [](int cell) {
        auto& list = GameDriver::Find<RewardPopPresenter>()->View().Part<engine::List>("act/list_reward1");
        const engine::UiObject* shown = list.ItemAt(cell);
        return shown && shown->ScaleX() > 0;
    };
    ShowRewards(10, {});
    game.WaitUntil([&] { return isShown(6); }, "the seventh");
    ShowRewards(10, {});
    game.WaitUntil([&] { return isShown(0); }, "the first");
    // The seventh cell was visible before the second request, so its absence proves that the cells
    // appear from the start again.
    EXPECT_FALSE(isShown(6));
}

TEST(RewardPop, PaysOnlyWhenAskedTo) {
    constexpr int gold = 100001;
    GameDriver game;
    game.EnterCity();
    const int held = SimDataManager::Ins().GetResItemNum(gold);
    // Four calls: both types, unpaid and paid. Only the paid ones count, 2 * 7 = 14, and an unpaid
    // one that slipped through would show as 100 more.
    for (const ShowRewardType type : {ShowRewardType::PopWin, ShowRewardType::FlyAnim})
        for (const bool isPaid : {false, true})
            SimTools::ShowReward({.Type = type, .RewardDic = {{gold, isPaid ? 7 : 100}}, .IsAddRwd = isPaid}, "");
    EXPECT_EQ(SimDataManager::Ins().GetResItemNum(gold), held + 14);
}
