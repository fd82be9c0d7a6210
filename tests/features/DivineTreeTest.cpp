#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/progress/tree/DivineFruitDetailWindow.h"
#include "features/progress/tree/DivineFruitRefineWindow.h"
#include "features/progress/tree/DivineTreeDetailWindow.h"
#include "features/progress/tree/DivineTreeWindow.h"
#include "framework/table/Rows.h"
#include "support/GameDriver.h"
#include "support/TempFolder.h"
#include "tables/DivineTreeFruitCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/RewardPopWindow.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

namespace {

enum { Gold = 100001, SunTree = 1 };

// Of the first tree.
constexpr int FruitId(int skillType, int quality) { return 160100 + 10 * skillType + quality; }

DivineTreeManager& Trees() { return DivineTreeManager::Ins(); }
const DivineTree& Tree() { return *Trees().GetTreeByCid(SunTree); }
int Held(int fruitId) { return Trees().GetFruitByCid(fruitId)->Number; }

void Hang(int fruitId, int slot) {
    Trees().AddFruit(fruitId, 1);
    Trees().EditTree(SunTree).AttachFruit(*Trees().GetFruitByCid(fruitId), slot);
}

int HeldOfQuality(int quality) {
    int count = 0;
    for (const Fruit* fruit : Trees().GetAllFruitsByTreeCid(SunTree, quality)) count += fruit->Number;
    return count;
}

void TapAndWait(GameDriver& game, const std::string& path) {
    game.Tap(path);
    game.Step(0.4s);
}

}   // namespace

TEST(DivineTree, StaysLockedAndItsListClosesAtATabTap) {
    GameDriver game;
    game.EnterCity();
    GetData<PlayerDB>().Lv = 50;
    GetData<PlayerDB>().MaxCupNum = 5000;
    EXPECT_FALSE(CityEntries::Open("DivineTree"));
    ShowWindow<DivineTreePresenter>();
    TapAndWait(game, "MainTagWin/btn3");
    EXPECT_EQ(game.Find<DivineTreePresenter>(), nullptr);
}

TEST(DivineTree, StepsAndRedDotsFollowTheFruits) {
    GameDriver game;
    game.EnterCity();
    Hang(FruitId(1, 5), 0);
    Hang(FruitId(2, 4), 1);
    EXPECT_EQ(Trees().GetActivateTreeNum(1), 0);
    Hang(FruitId(3, 3), 4);
    EXPECT_EQ(Trees().GetSkillListIds(), (std::vector{800013, 800015, 800024, 800033}));
    EXPECT_EQ(Trees().GetActivateTreeNum(1), 1);
    EXPECT_EQ(Trees().GetAttachedFruitNumByQuality(4), 2);
    EXPECT_EQ(Trees().GetTreeRedDotType(SunTree), ERedDotType::New);
    EXPECT_EQ(Trees().GetMainRedDotType(), ERedDotType::Hide) << "fruits on a tree don't count";

    Trees().AddFruit(FruitId(3, 3), 3);
    EXPECT_FALSE(Trees().CheckMix(Tree()));
    EXPECT_EQ(Trees().ProposeMix(Tree()).Consumed.Get(FruitId(3, 3)), 3);
    Trees().AddFruit(FruitId(1, 3), 1);
    EXPECT_EQ(Trees().GetMainRedDotType(), ERedDotType::Reddot);
}

TEST(DivineTree, TheArrowsAndTabsShowWhereSomethingWaits) {
    GameDriver game;
    game.EnterCity();
    Trees().AddFruit(FruitId(1, 3), 1);
    DivineTreeDetailView& view = ShowWindow<DivineTreeDetailPresenter>(1).View();
    game.Step(0.4s);
    const auto dotOf = [&](const char* tab) {
        return ERedDotType(view.Part<engine::UiComponent>(tab).GetController("state").Index());
    };
    EXPECT_EQ(view.Content()->GetController("left_reddot").Index(), int(ERedDotType::Reddot));
    EXPECT_EQ(view.Content()->GetController("right_reddot").Index(), int(ERedDotType::Hide));
    EXPECT_EQ(dotOf("btn_fruit"), ERedDotType::Hide);

    view.SetTreeTabRedDot(ERedDotType::New);
    TapAndWait(game, "DivineTreeDetailWin/btn_left");
    EXPECT_FALSE(view.Part("group_left").IsVisible());
    EXPECT_EQ(dotOf("btn_fruit"), ERedDotType::Reddot);
    EXPECT_EQ(dotOf("btn_tree"), ERedDotType::New);
}

TEST(DivineTree, FruitsAreHungReplacedAndTakenOffByTaps) {
    const TempFolder device;
    {
        GameDriver game(device.Path());
        game.EnterCity();
        for (int slot = 0; slot < 5; ++slot) Hang(FruitId(slot + 1, 4), slot);
        for (const int id : {FruitId(2, 5), FruitId(6, 4), FruitId(1, 3)}) Trees().AddFruit(id, 1);
        ShowWindow<DivineTreePresenter>();
        TapAndWait(game, "DivineTreeWin/btn_tree_1");
        TapAndWait(game, "DivineTreeDetailWin/btn_left");

        TapAndWait(game, "DivineTreeDetailWin/list_fruit/2");
        TapAndWait(game, "DivineFruitDetailWin/btn_equip");
        EXPECT_EQ(Tree().Fruits.Get(0), FruitId(1, 4)) << "a weaker fruit replaces none";
        TapAndWait(game, "DivineTreeDetailWin/list_fruit/1");
        TapAndWait(game, "DivineFruitDetailWin/fruit_list/3");
        EXPECT_EQ(Tree().Fruits.Get(3), FruitId(4, 4)) << "nobody has asked for a slot yet";
        TapAndWait(game, "DivineFruitDetailWin/btn_equip");
        TapAndWait(game, "DivineFruitDetailWin/fruit_list/3");
        TapAndWait(game, "DivineTreeDetailWin/list_fruit/0");
        TapAndWait(game, "DivineFruitDetailWin/btn_equip");

        TapAndWait(game, "DivineTreeDetailWin/list_equip_fruit/4");
        game.Tap(8, 1500);
        game.Step(0.2s);
        EXPECT_EQ(game.Find<DivineFruitDetailPresenter>(), nullptr) << "a touch beside it closes it";
        TapAndWait(game, "DivineTreeDetailWin/list_equip_fruit/0");
        TapAndWait(game, "DivineFruitDetailWin/btn_unload");
        TapAndWait(game, "DivineTreeDetailWin/btn_return");
        game.Step(1.5s);
    }
    GameDriver game(device.Path());
    game.EnterCity();
    const int expected[] = {0, FruitId(2, 5), FruitId(3, 4), FruitId(6, 4), FruitId(5, 4)};
    for (int slot = 0; slot < 5; ++slot) EXPECT_EQ(Tree().Fruits.Get(slot), expected[slot]) << slot;
    EXPECT_EQ(Held(FruitId(2, 4)), 1);
    EXPECT_FALSE(Trees().GetFruitByCid(FruitId(3, 4))->New);
}

TEST(DivineTree, AHungFruitThatTheTablesLeaveOutIsNotShown) {
    constexpr int lost = 169999;
    GameDriver game;
    game.EnterCity();
    Hang(FruitId(2, 4), 1);
    Trees().EditTree(SunTree).AttachFruit(GetData<DivineTreeSystemData>().Fruits.Edit().Set(lost, Fruit(lost)), 0);
    Trees().AddFruit(FruitId(1, 4), 1);
    ShowWindow<DivineTreePresenter>();
    TapAndWait(game, "DivineTreeWin/btn_tree_0");
    TapAndWait(game, "DivineTreeDetailWin/list_fruit/0");
    TapAndWait(game, "DivineFruitDetailWin/btn_equip");
    EXPECT_EQ(Tree().Fruits.Get(2), FruitId(1, 4));
}

TEST(DivineTree, AMixTakesSpareFruitsInTheirOrderAndOnlyOnce) {
    GameDriver game;
    game.EnterCity();
    Hang(FruitId(6, 3), 0);
    Trees().AddFruit(FruitId(6, 3), 4);
    Trees().AddFruit(FruitId(1, 3), 3);
    Trees().AddFruit(FruitId(2, 4), 4);
    const FruitMix stale = Trees().ProposeMix(Tree());
    ShowWindow<DivineTreeDetailPresenter>(0);
    TapAndWait(game, "DivineTreeDetailWin/btn_mix");
    TapAndWait(game, "DivineFruitMixWin/btn_sure");
    EXPECT_TRUE(game.Find<RewardPopPresenter>());
    EXPECT_FALSE(Trees().Mix(stale));
    EXPECT_EQ(Held(FruitId(6, 3)), 1);
    EXPECT_EQ(Held(FruitId(1, 3)), 1);
    EXPECT_EQ(HeldOfQuality(4), 1 + 2);
    EXPECT_EQ(HeldOfQuality(5), 1);
    EXPECT_EQ(GetData<PlayerDB>().FruitComposeTimes->Get(4), 2);
}

TEST(DivineTree, RefiningChargesOnlyForAFruitThatItGives) {
    GameDriver game;
    game.EnterCity();
    SimDataManager& items = SimDataManager::Ins();
    items.ChangeResItemNum(Gold, 1499 - items.GetResItemNum(Gold), "");
    Hang(FruitId(2, 4), 0);
    EXPECT_EQ(Trees().Refine(FruitId(2, 4)), 0) << "its only copy hangs on the tree";
    Trees().AddFruit(FruitId(1, 4), 1);
    ShowWindow<DivineTreeDetailPresenter>(0);
    TapAndWait(game, "DivineTreeDetailWin/list_fruit/0");
    TapAndWait(game, "DivineFruitDetailWin/btn_refine");

    for (int tap = 0; tap < 2; ++tap) game.Tap("DivineFruitRefineWin/btn_sure");
    EXPECT_EQ(items.GetResItemNum(Gold), 999);
    EXPECT_EQ(Held(FruitId(1, 4)), 0);
    for (int tap = 0; tap < 2; ++tap) {
        game.Step(1s);
        game.Tap("DivineFruitRefineWin/btn_sure");
    }
    EXPECT_EQ(items.GetResItemNum(Gold), 499);
    EXPECT_EQ(HeldOfQuality(4), 2);
}

TEST(DivineTree, TheOnlyFruitOfItsQualityIsNotRefined) {
    GameDriver game;
    game.EnterCity();
    for (const int other : DivineTreeManager::RefineCandidates(FruitId(1, 4)))
        const_cast<DivineTreeFruitCfg&>(GetRow<DivineTreeFruitCfg>(other)).Quality = 5;
    SimDataManager& items = SimDataManager::Ins();
    items.ChangeResItemNum(Gold, 5000 - items.GetResItemNum(Gold), "");
    Trees().AddFruit(FruitId(1, 4), 1);
    EXPECT_EQ(Trees().Refine(FruitId(1, 4)), 0);
    EXPECT_EQ(items.GetResItemNum(Gold), 5000);
    EXPECT_EQ(Held(FruitId(1, 4)), 1);
}
