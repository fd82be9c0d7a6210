#include "battle/entity/attribute/AttrType.h"
#include "data/blocks/TechnologyData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/UiRoot.h"
#include "features/hero/HeroRoleManager.h"
#include "features/hero/PeripheryAttrManager.h"
#include "features/progress/tech/TechnologyPopWindow.h"
#include "features/progress/tech/TechnologyWindow.h"
#include "features/shop/market/ShopWindow.h"
#include "framework/table/Rows.h"
#include "support/RoadDriver.h"
#include "support/TempFolder.h"
#include "tables/TechnologyCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

namespace {

enum { Charts = 100127, Powder = 1001 };

int ChartsHeld() { return SimDataManager::Ins().GetResItemNum(Charts); }
void SetCharts(int count) { SimDataManager::Ins().ChangeResItemNum(Charts, count - ChartsHeld(), ""); }

void UnlockFeature() {
    GetData<PlayerDB>().CupNum = 250;
    GetData<PlayerDB>().MaxCupNum = 250;
    SystemUnlockManager::Ins().OnSystemUnlock(PlayerSystemUnlock::Power);
}

float AttackOfFirstHero() {
    const auto hero = HeroRoleManager::Ins().GetLineUp().front();
    PeripheryAttrManager& attributes = PeripheryAttrManager::Ins();
    attributes.UpdateAttr(hero->Uid, 1, battle::CombatType::Main);
    return attributes.GetAllAttrs(hero->Uid)->Get(int(battle::AttrType::BasicAtk));
}

void TapTech(GameDriver& game, int id) {
    game.Step(0.5s);
    const engine::UiObject* button = game.Find<TechnologyPresenter>()->View().FindButton(id);
    ASSERT_TRUE(button) << id;
    const engine::Vector2 middle = button->ToRoot({button->Width() / 2, button->Height() / 2});
    game.Tap(middle.x, middle.y);
    game.Step(0.5s);
}

}   // namespace

TEST(Technology, IsBoughtAfterADefeatAndMakesTheCrewStronger) {
    const TempFolder device;
    float attack = 0;
    {
        RoadDriver game(device.Path());
        game.EnterCity();
        UnlockFeature();
        GetData<PlayerDB>().ChallengeTimes = 5;
        game.SailOut();
        game.Surrender();
        game.ReadTheReport();
        EXPECT_LT(GetData<PlayerDB>().CupAddNum, 0) << "the trophy animation comes first";
        game.GoHome("btn_fail_talent");
        ASSERT_TRUE(game.WaitFor<TechnologyPresenter>());
        SetCharts(5);
        attack = AttackOfFirstHero();

        TapTech(game, Powder);
        EXPECT_EQ(game.TextOf("TechnologyPop", "pop/btn_update/num"), "1");
        const engine::Vector2 buy = engine::UiRoot::Get().FindTapPlace("TechnologyPopWin/btn_update").value();
        for (int tap = 0; tap < 2; ++tap) game.Tap(buy.x, buy.y);
        game.Step(0.5s);
        HideWindow<TechnologyPopPresenter>();   // the second tap may have hit the mast
        TapTech(game, Powder);
        game.Find<TechnologyPopPresenter>()->OnUnlockBtnClick();
        EXPECT_EQ(ChartsHeld(), 4);

        game.Tap("MainTagWin/btn3");
        game.Step(1.5s);
        EXPECT_EQ(game.Find<TechnologyPresenter>(), nullptr) << "the current tab closes it too";
    }
    GameDriver game(device.Path());
    game.EnterCity();
    EXPECT_EQ(ChartsHeld(), 4);
    EXPECT_GT(AttackOfFirstHero(), attack);
}

TEST(Technology, NeedsItsLevelItsPredecessorAndItsPrice) {
    GameDriver game;
    game.EnterCity();
    GetData<PlayerDB>().Lv = 6;
    SetCharts(7);
    using enum TechObstacle;
    const std::pair<int, TechObstacle> attempts[] = {
        {1002, Previous}, {1001, None}, {1001, Owned}, {1004, Previous}, {1019, Level},
        {2002, Previous}, {2001, None}, {2002, Price}, {1002, None},     {1003, Price}};
    for (const auto& [id, obstacle] : attempts) {
        EXPECT_EQ(TechLadder::FindObstacle(GetRow<TechnologyCfg>(id)), obstacle) << id;
        EXPECT_EQ(TechLadder::Buy(GetRow<TechnologyCfg>(id)), obstacle == None) << id;
    }
    EXPECT_EQ(ChartsHeld(), 0);
}

TEST(Technology, ItsPopUpStaysWhileThePriceIsMissingAndTheBarLeadsToTheShop) {
    GameDriver game;
    game.EnterCity();
    UnlockFeature();
    SetCharts(0);
    TechnologyPresenter& mast = ShowWindow<TechnologyPresenter>();
    game.Step(0.5s);
    mast.OnTechClick(Powder + 1, {540, 1200});
    for (const int charts : {0, 100}) {
        SetCharts(charts);
        game.Tap("TechnologyPopWin/btn_update");
        game.Step(0.5s);
        EXPECT_EQ(game.Find<TechnologyPopPresenter>() != nullptr, charts == 0);
        EXPECT_EQ(ChartsHeld(), charts) << "its predecessor is locked";
    }

    game.Tap("TechnologyWin/Btn_Coin");
    game.Step(1s);
    EXPECT_TRUE(game.Find<ShopPresenter>());
    EXPECT_FALSE(game.Find<TechnologyPresenter>());
}

TEST(Technology, TheRedDotLeadsUpTheWholeMast) {
    GameDriver game;
    game.EnterCity();
    UnlockFeature();
    GetData<PlayerDB>().Lv = 30;
    SetCharts(10'000);
    ASSERT_TRUE(CityEntries::Open("Power"));
    game.Step(0.5s);
    TechnologyView& view = game.Find<TechnologyPresenter>()->View();
    EXPECT_EQ(CommonTools::CallClassFunc("Technology", "GetGuideLeftFirstBtn").Get<engine::UiObject*>(),
              view.FindButton(Powder));
    EXPECT_EQ(CommonTools::CallClassFunc("Technology", "GetGuideRightBtn").Get<engine::UiObject*>(),
              view.FindButton(2001));

    for (const TechnologyCfg& tech : AllRows<TechnologyCfg>()) {
        const TechnologyData& data = GetData<TechnologyData>();
        ASSERT_EQ(tech.Type == 1 ? data.GetNormalReddotId() : data.GetSpecialReddotId(), tech.ID);
        if (tech.Type == 1) {
            view.Presenter().OnOpened();
            ASSERT_TRUE(view.FindButton(tech.ID)) << tech.ID << " is out of view";
        }
        ASSERT_TRUE(TechLadder::Buy(tech)) << tech.ID;
    }
    EXPECT_FALSE(TechLadder::HasRedDot());
}
