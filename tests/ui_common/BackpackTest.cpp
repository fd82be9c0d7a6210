#include "ui_common/items/BackpackWindow.h"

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

// The second tap comes while the window closes.
TEST_F(Backpack, AChestOpensOnce) {
    Hold(WelcomeChest, 2);
    auto& chest = Open<ResPopPresenter>({int(WelcomeChest), true});
    chest.OnClickBoxSubmit({});
    const int gold = Held(Gold);
    chest.OnClickBoxSubmit({});
    EXPECT_EQ(Held(WelcomeChest), 1);
    EXPECT_EQ(Held(Gold), gold);
}

TEST_F(Backpack, OnlyPacksThatAreHeldTurnIntoRewards) {
    Hold(SupplyCrate, 2);
    auto& choice = Open<PropSelectPresenter>({int(SupplyCrate)});
    const int diamonds = Held(Diamond);
    for (int i = 0; i < 3; ++i) choice.OnPlusBtnClick(1);
    EXPECT_EQ(choice.CalcNeedNum(), 2);
    Hold(SupplyCrate, 1);
    choice.OnSubmitBtnClick();
    EXPECT_EQ(Held(Diamond), diamonds);
    choice.OnMinusBtnClick(1);
    choice.OnSubmitBtnClick();
    Hold(SupplyCrate, 5);
    choice.OnSubmitBtnClick();
    EXPECT_EQ(Held(SupplyCrate), 5);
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
