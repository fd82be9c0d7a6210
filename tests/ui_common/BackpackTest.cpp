#include "ui_common/city/CityEntries.h"
#include "ui_common/items/BackpackWindow.h"
#include "ui_common/rewards/RewardPopWindow.h"

#include "data/items/SimDataManager.h"
#include "framework/ZaveDedi.h"
#include "framework/ui/UIManager.h"
#include "support/GameDriver.h"
#include "ui_common/items/GoodsTipsWindow.h"
#include "ui_common/items/PropSelectWindow.h"
#include "ui_common/items/ResPopWindow.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

namespace {

enum { Gold = 100001, Diamond = 100002, Chart = 100127, WelcomeChest = 100131, SupplyCrate = 100201 };

int Held(int item) { return SimDataManager::Ins().GetResItemNum(item); }
void Hold(int item, int count) { SimDataManager::Ins().ChangeResItemNum(item, count - Held(item), ""); }

class Backpack : public testing::Test {
protected:
    Backpack() { game.EnterCity(); }

    template <class Window>
    Window& Open(engine::Args args) {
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
    auto& chest = Open<ResPopPresenter>({int(WelcomeChest), true});
    game.Tap("ResPopWin/btn_open");
    EXPECT_EQ(Held(Gold), gold);

    Hold(WelcomeChest, 2);
    for (int tap = 0; tap < 2; ++tap) chest.View().Part("NormalAction/btn_open").FireClick(false);
    EXPECT_EQ(Held(WelcomeChest), 1);
    EXPECT_TRUE(game.Find<RewardPopPresenter>()) << "the player sees what was in it";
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
    for (int i = 0; i < 3; ++i) game.Tap("PropSelectWin/list_item/1/plus");
    EXPECT_EQ(choice.CalcNeedNum(), 2);

    Hold(SupplyCrate, 1);
    game.Tap("PropSelectWin/btn_submit");
    EXPECT_EQ(Held(Diamond), diamonds);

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
    Hold(Chart, 3);
    sale.Sell();
    sale.Sell();
    game.Step(3s);
    EXPECT_EQ(Held(Chart), 0);
    EXPECT_EQ(Held(Gold), gold + 3 * 20);
}
