#include "app/MainScene.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/hero/screen/HeroV2Window.h"
#include "features/shop/market/ShopWindow.h"
#include "framework/ZaveDedi.h"
#include "framework/scene/SceneManager.h"
#include "support/ExpectLog.h"
#include "support/GameDriver.h"
#include "ui_common/dialogs/FuncPushMaskWindow.h"
#include "ui_common/items/BackpackWindow.h"
#include "ui_common/items/ResLack.h"
#include "ui_common/popups/FuncPushManager.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace game;
using namespace std::chrono_literals;

namespace {

// The backpack stands for any pop-up; `shown` gets the letter of each one that was closed.
FuncWindowObj PopUp(std::string& shown, char letter, EnterGamePopView view, EPushType type) {
    return {.Window = "Backpack",
            .PopViewType = view,
            .PushType = type,
            .Id = std::string(1, letter),
            .OnFinalized = [&shown, letter] { shown += letter; }};
}

void CloseAll(GameDriver& game) {
    game.WaitUntil(
        [&game] {
            auto* window = game.Find<BackpackPresenter>();
            if (window && window->GetIsLoadDone()) window->Close();
            return !FuncPushManager::Ins().IsRunning();
        },
        "the end of the pop-ups");
    game.Step(0.1s);
}

}   // namespace

TEST(FuncPush, PopUpsComeInOrderAndAsOftenAsTheyMay) {
    GameDriver game;
    game.EnterCity();
    std::string shown;
    FuncPushManager::Register(PopUp(shown, 'e', EnterGamePopView::MonthCard, EPushType::OnceEver));
    FuncPushManager::Register(PopUp(shown, 'd', EnterGamePopView::FirstRecharge, EPushType::OnceDay));
    FuncPushManager::Register(PopUp(shown, 'l', EnterGamePopView::FirstRecharge, EPushType::OncePerLifetime));
    FuncWindowObj afterwards = PopUp(shown, 'a', EnterGamePopView::MonthCardReward, EPushType::Always);
    afterwards.CheckFunc = [&shown] { return !shown.empty(); };
    FuncPushManager::Register(afterwards);
    EXPECT_THROW(FuncPushManager::Register({.Window = "Backpack", .PushType = EPushType::OnceDay}),
                 std::invalid_argument);

    FuncPushManager& queue = FuncPushManager::Ins();
    EXPECT_EQ(queue.GetNeedPopViewCount(), 3);
    queue.PopViews([&shown] { shown += '.'; });
    queue.PopViews();
    EXPECT_NE(game.Find<FuncPushMaskPresenter>(), nullptr);
    FuncPushManager::Register(PopUp(shown, 'n', EnterGamePopView::TrophyChange, EPushType::OncePerLifetime));
    CloseAll(game);
    EXPECT_EQ(shown, "ldean.");
    EXPECT_EQ(game.Find<FuncPushMaskPresenter>(), nullptr);

    queue.OnDailyChange();
    queue.PopViews();
    CloseAll(game);
    EXPECT_EQ(shown, "ldean.da");
}

TEST(FuncPush, AGuideThatStartsAfterThePopUpsCancelsTheJump) {
    GameDriver game;
    game.EnterCity();
    std::string shown;
    FuncPushManager::Register(PopUp(shown, 'e', EnterGamePopView::MonthCard, EPushType::OnceEver));
    FuncPushHooks::Ins().CheckSimGuide = [] { return true; };
    FuncPushManager::Ins().PopViews([&shown] { shown += '.'; });
    CloseAll(game);
    EXPECT_EQ(shown, "e");
}

TEST(FuncPush, AWayToTheShopOpensItAfterTheLastPopUp) {
    GameDriver game;
    game.EnterCity();
    GetData<PlayerDB>().MaxCupNum = 1;   // opens the shop
    std::string shown;
    for (const char letter : {'a', 'b'})
        FuncPushManager::Register(PopUp(shown, letter, EnterGamePopView::MonthCard, EPushType::OnceEver));
    FuncPushManager::Ins().PopViews([] { ShowWindow<HeroV2Presenter>(); });
    ASSERT_TRUE(game.WaitFor<BackpackPresenter>());
    constexpr int toTheGold = 2;
    Detach(PopUpTools::OnSkipType(toTheGold));
    game.Step(1s);
    EXPECT_EQ(shown, "b");
    EXPECT_FALSE(game.Find<ShopPresenter>());
    CloseAll(game);
    game.Step(1s);
    EXPECT_TRUE(game.Find<ShopPresenter>());
    EXPECT_FALSE(game.Find<HeroV2Presenter>());
}

TEST(FuncPush, NeitherAnErrorNorASceneChangeBlocksTheQueue) {
    GameDriver game;
    game.EnterCity();
    std::string shown;
    bool isBroken = true;
    FuncWindowObj broken = PopUp(shown, 'x', EnterGamePopView::CheckIn, EPushType::Always);
    broken.CheckFunc = [&isBroken] { return std::exchange(isBroken, false) ? throw std::runtime_error("no") : false; };
    FuncPushManager::Register(broken);
    FuncPushManager::Register(PopUp(shown, 'e', EnterGamePopView::MonthCard, EPushType::OnceEver));
    ExpectLog("弹出窗口失败");
    FuncPushManager::Ins().PopViews();
    ASSERT_TRUE(game.WaitFor<BackpackPresenter>());

    ZaveDedi::SceneMgr().LoadScene<MainScene>();
    EXPECT_FALSE(FuncPushManager::Ins().IsRunning());
    EXPECT_EQ(shown, "") << "it was cut short";
    game.EnterCity();
    CloseAll(game);
    EXPECT_EQ(shown, "e");
}
