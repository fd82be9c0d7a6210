/*
 * Plays through the backpack's windows in a running game and checks what the player holds
 * afterwards. Each test sets the item counts it needs with Hold, opens a window through Open, acts
 * on it and compares counts with those before. Several tests change the count behind an open
 * window or click twice without a frame between, because the amount must be checked when the
 * action happens, not when the window opens.
 */
#include "ui_common/city/CityEntries.h"
#include "ui_common/items/BackpackWindow.h"
#include "ui_common/rewards/RewardPopWindow.h"

#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "engine/ui/control/Button.h"
#include "engine/ui/control/List.h"
#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"
#include "support/GameDriver.h"
#include "tables/EquipCfg.h"
#include "ui_common/items/GoodsTipsWindow.h"
#include "ui_common/items/PropSelectWindow.h"
#include "ui_common/items/ResPopWindow.h"

#include <gtest/gtest.h>

#include <climits>

using namespace game;
using namespace std::chrono_literals;

namespace {

enum {
    Gold = 100001,
    Diamond = 100002,
    Chart = 100127,
    SilverKey = 100130,
    WelcomeChest = 100131,
    SupplyCrate = 100201,
    KrakenMedal = 105101,
    KrakenFrame = 104
};

int Held(int item) { return SimDataManager::Ins().GetResItemNum(item); }
// Counts can only be changed by a difference, so going from 5 to 2 passes -3.
void Hold(int item, int count) { SimDataManager::Ins().ChangeResItemNum(item, count - Held(item), ""); }

class Backpack : public testing::Test {
protected:
    Backpack() { game.EnterCity(); }

    template <class Window>
    Window& Open(engine::Args args) {
        // The window is found by its type, after a second of game time in which it can open.
        ZaveDedi::UIMgr().ShowWindowWithType(typeid(Window), std::move(args));
        game.Step(1s);
        return *game.Find<Window>();
    }

    GameDriver game;
};

}   // namespace

TEST_F(Backpack, AChestOpensOnceAndOnlyIfItIsHeld) {
    Hold(WelcomeChest, 0);
    const int gold = Held(Gold);
    // The cast passes a plain int; without it the argument would have the type of the unnamed
    // enum.
    auto& chest = Open<ResPopPresenter>({int(WelcomeChest), true});
    game.Tap("ResPopWin/btn_open");
    EXPECT_EQ(Held(Gold), gold);

    Hold(WelcomeChest, 2);
    // Both clicks arrive before the game moves on. One of the two chests must be left, so the
    // second click may not open it.
    for (int tap = 0; tap < 2; ++tap) chest.View().Part("NormalAction/btn_open").FireClick(false);
    EXPECT_EQ(Held(WelcomeChest), 1);
    EXPECT_TRUE(game.Find<RewardPopPresenter>()) << "the player sees what was in it";
}

TEST_F(Backpack, AMedalGivesItsKeysAndLeavesItsFrame) {
    Hold(KrakenMedal, 1);
    const int keys = Held(SilverKey);
    Open<ResPopPresenter>({int(KrakenMedal), true});
    game.Tap("ResPopWin/btn_open");
    EXPECT_EQ(Held(KrakenMedal), 0);
    EXPECT_EQ(Held(SilverKey), keys + 2);
    EXPECT_TRUE(PlayerManager::Ins().IsUnlockAvatar(KrakenFrame));
}

TEST_F(Backpack, TheRedDotComesWithTheFirstBox) {
    Hold(WelcomeChest, 0);
    EXPECT_EQ(CityEntries::StateOf("Bag"), BtnState::HideRedPoint);
    Hold(WelcomeChest, 1);
    EXPECT_EQ(CityEntries::StateOf("Bag"), BtnState::ShowRedPonit);
}

TEST_F(Backpack, OnlyPacksThatAreHeldTurnIntoRewards) {
    Hold(SupplyCrate, 2);
    auto& choice = Open<PropSelectPresenter>({int(SupplyCrate)});
    const int diamonds = Held(Diamond);
    // The third plus has no effect, as only two crates are held.
    for (int i = 0; i < 3; ++i) game.Tap("PropSelectWin/list_item/1/plus");
    EXPECT_EQ(choice.CalcNeedNum(), 2);

    // Two packs are still chosen but just one is left, so submitting gives nothing at all, not
    // even the one.
    Hold(SupplyCrate, 1);
    game.Tap("PropSelectWin/btn_submit");
    EXPECT_EQ(Held(Diamond), diamonds);

    // Brings the choice down from 2 to 1. Of the two clicks that follow one counts, which leaves 4
    // of 5 crates and pays 40 diamonds.
    game.Tap("PropSelectWin/list_item/1/minus");
    Hold(SupplyCrate, 5);
    for (int tap = 0; tap < 2; ++tap) choice.View().Part("action/btn_submit").FireClick(false);
    EXPECT_EQ(Held(SupplyCrate), 4);
    EXPECT_EQ(Held(Diamond), diamonds + 40);
}

TEST_F(Backpack, ASalePaysWhatWasTaken) {
    Hold(Chart, 9);
    const int gold = Held(Gold);
    auto& sale = Open<GoodsTipsPresenter>({ItemsStruct{.Id = Chart, .Num = 9}});
    sale.OnCountChanged(4);   // 8 of them
    // The sale was set to 8, but 3 are left. It pays 3 * 20 = 60, and the second call finds
    // nothing to sell.
    Hold(Chart, 3);
    sale.Sell();
    sale.Sell();
    game.Step(3s);
    EXPECT_EQ(Held(Chart), 0);
    EXPECT_EQ(Held(Gold), gold + 3 * 20);

    // Half of INT_MAX at 20 gold each is about 21 billion, far more than an int holds. The gold
    // must stop at INT_MAX instead of wrapping around.
    Hold(Chart, INT_MAX);
    Open<GoodsTipsPresenter>({ItemsStruct{.Id = Chart, .Num = INT_MAX}}).Sell();   // half of them
    game.Step(3s);
    EXPECT_EQ(Held(Gold), INT_MAX);
}

TEST_F(Backpack, AReusedCellKeepsNothingOfItsEquipment) {
    auto& cell =
        Open<BackpackPresenter>({}).View().Part<engine::List>("ActMain/list_content").TakeItem<engine::Button>();
    int taps = 0;
    const ItemLabel label{.Level = 12, .Num = 12'345, .OnClick = [&] { ++taps; }};
    // Gives the same cell four labels in a row. The level has no effect at quality 3, and at
    // qualities 4 and 6 it selects the page, so 4 with level 2 shows page 1.
    for (const auto& [quality, level, page] : {std::tuple(3, 2, 0), {4, 0, 0}, {4, 2, 1}, {6, 3, 3}}) {
        BackpackView::SetItemLabel(
            cell, EquipCfg{.ID = 1, .Icon = "icon_crown", .Quality = quality, .QualityLv = level}, label);
        EXPECT_EQ(cell.GetController("quality_level").Index(), page) << quality;
    }
    cell.FireClick(false);
    // A level takes the place of the number: 12'345 is set too but doesn't appear.
    EXPECT_EQ(cell.Get("level").Title() + cell.Get("number").Title(), "Lv.12");

    BackpackView::SetItemLabel(cell, "icon_crown", 6, {.Num = 12'345});
    cell.FireClick(false);
    // One tap in all shows two things: the four labels before left a single handler, not four, and
    // the plain label without a handler removed it.
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(cell.Get("level").Title() + cell.Get("number").Title(), "12.3K");
    EXPECT_EQ(cell.GetController("quality_level").Index(), 0);
}
