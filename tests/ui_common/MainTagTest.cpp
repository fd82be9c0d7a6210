#include "ui_common/city/BackToMainView.h"
#include "ui_common/city/MainTagWindow.h"

#include "data/blocks/ShopData.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "framework/ZaveDedi.h"
#include "framework/define/CommonConfig.h"
#include "framework/ui/UIManager.h"
#include "framework/ui/WindowKit.h"
#include "support/ExpectLog.h"
#include "support/GameDriver.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/dialogs/CommonRulesWindow.h"
#include "ui_common/dialogs/TipHudWindow.h"
#include "ui_common/items/BackpackWindow.h"
#include "ui_common/profile/PlayerInfoWindow.h"
#include "ui_common/reddot/RedDotManager.h"
#include "ui_common/tools/ClassFuncs.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;
using enum EMainBtnTag;

namespace {

template <class Window>
MainTab TabOf(std::string system) {
    return {.System = std::move(system),
            .Open = [](engine::Args) -> engine::Task<bool> {
                ZaveDedi::UIMgr().ShowWindowWithType(typeid(Window), {"Rules"});
                co_return true;
            },
            .Windows = {typeid(Window)}};
}

// Two tabs with windows of their own; the shop is locked at first.
struct MenuGame : GameDriver {
    MenuGame() {
        EnterCity();
        MainTabs::Register(Shop, TabOf<BackpackPresenter>("Shop"));
        MainTabs::Register(Hero, TabOf<CommonRulesPresenter>(""));
        MainTabs::AddWindow<PlayerInfoPresenter>(Combat);
        Bar().RefreshStatus();
        Step(1s);
    }
    static MainTagPresenter& Bar() { return *Find<MainTagPresenter>(); }
    static EMainBtnTag Current() { return Bar().View().Current(); }
    static BtnState StatusOf(EMainBtnTag tag) {
        const std::string name = "btn" + std::to_string(int(tag));
        auto* button = dynamic_cast<engine::Button*>(Bar().View().GetObjectWithName(name));
        return BtnState(button->GetController("status").Index());
    }
};

}   // namespace

TEST(MainTag, LeadsFromTabToTab) {
    MenuGame game;
    EXPECT_EQ(game.Current(), Combat);
    EXPECT_EQ(game.StatusOf(Shop), BtnState::Lock);
    EXPECT_EQ(game.StatusOf(Hero), BtnState::HideRedPoint);
    EXPECT_EQ(game.StatusOf(Temp2), BtnState::Lock);

    MainTagView& bar = game.Bar().View();
    const auto tap = [&](EMainBtnTag tag) { bar.ClickTagBtn(tag, true, false, {}); };
    tap(Shop);   // locked: it only tells why
    EXPECT_EQ(game.Current(), Combat);
    tap(Hero);   // too soon after the last tap
    EXPECT_EQ(game.Current(), Combat);
    game.Step(0.4s);
    tap(Hero);
    EXPECT_EQ(game.Current(), Hero);
    EXPECT_TRUE(game.Find<CommonRulesPresenter>());

    GetData<PlayerDB>().MaxCupNum = 30;
    game.Find<CityPresenter>()->RefreshAllBtn();
    EXPECT_EQ(game.StatusOf(Shop), BtnState::ShowRedPonit) << "free goods are waiting";
    GetData<PlayerDB>().FreeDimondTimes = 1;
    GetData<PlayerDB>().FreeGoldTimes = 1;
    GetData<PlayerDB>().AdDimondTimes = 2;
    GetData<ShopData>().AdBoxTiming.Edit() = {};
    game.Find<CityPresenter>()->RefreshSystemRedState("Shop");
    EXPECT_EQ(game.StatusOf(Shop), BtnState::HideRedPoint);
    game.Bar().BottomTagChange(Shop, true);   // a window may do so at any time
    EXPECT_EQ(game.Current(), Shop);
    EXPECT_TRUE(game.Find<BackpackPresenter>());
    EXPECT_FALSE(game.Find<CommonRulesPresenter>());
    EXPECT_TRUE(game.Find<CityPresenter>());

    game.Bar().BottomTagChange(Combat, true);
    EXPECT_TRUE(game.Find<PlayerInfoPresenter>());
    game.Bar().BottomTagChange(Shop, true);
    EXPECT_FALSE(game.Find<PlayerInfoPresenter>());

    game.Step(0.4s);
    const auto heroTab = CommonTools::CallClassFunc("MainTag", "GetHeroGuide");
    EXPECT_EQ(heroTab.Get<engine::UiObject*>(), game.Bar().View().GetObjectWithName("btn2/low"));
    CommonTools::CallClassFunc("MainTag", "OnHeroClickGuide");
    game.Step(0.2s);
    EXPECT_EQ(game.Current(), Hero);
    ExpectLog("检查方法名--注意使用public MainTag.GetIsland");
    CommonTools::CallClassFunc("MainTag", "GetIsland");

    PopUpTools::BackToMainView();
    EXPECT_EQ(game.Current(), Combat);
    EXPECT_FALSE(game.Find<BackpackPresenter>());
}

TEST(MainTag, ATapOnTheGoldLeadsToTheShopsTab) {
    MenuGame game;
    GetData<PlayerDB>().MaxCupNum = 30;
    game.Tap("CityWin/Btn_Coin");
    EXPECT_EQ(game.Current(), Shop);
}

TEST(MainTag, ATabThatWaitsForItsNoticeSaysSo) {
    MenuGame game;
    CommonConfig::Ins().HasIntroductions = true;
    GetData<PlayerDB>().Lv = 50;
    game.Tap("MainTagWin/btn4");
    EXPECT_EQ(game.Current(), Combat);
    EXPECT_EQ(game.Find<TipHudPresenter>()->View().Part("btn_tip").Title(), Text("SYSTEM_OPENS_AFTER_BATTLE"));
}
