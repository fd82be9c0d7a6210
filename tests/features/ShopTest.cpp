#include "battle/flow/MainBattle.h"
#include "data/blocks/BillData.h"
#include "data/blocks/TechnologyData.h"
#include "data/hero/HeroSystemData.h"
#include "data/hero/HeroTool.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Device.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/List.h"
#include "features/shop/market/ShopBoxDetailWindow.h"
#include "features/shop/market/ShopPopWindow.h"
#include "features/shop/market/ShopWindow.h"
#include "features/shop/pay/OrderManager.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/WindowKit.h"
#include "framework/window/WaittingWindow.h"
#include "net/sdk/LocalGameServices.h"
#include "net/sdk/ZKGSDK.h"
#include "support/ChildProcess.h"
#include "support/ExpectLog.h"
#include "support/RoadDriver.h"
#include "support/ServedTables.h"
#include "support/TempFolder.h"
#include "tables/DropCfg.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/MoneyTemplateCfg.h"
#include "tables/RankBoxCfg.h"
#include "tables/ShopBoxCfg.h"
#include "tables/ShopDayCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "tables/ShopResourceCfg.h"
#include "tables/TechnologyCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/items/GoodsTipsWindow.h"
#include "ui_common/items/ResLack.h"
#include "ui_common/items/ResLackPopWindow.h"
#include "ui_common/items/ResPopWindow.h"
#include "ui_common/rewards/DropBag.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/rewards/SeniorRewardWindow.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <map>
#include <set>

using namespace game;
using namespace std::chrono_literals;
using Mood = LocalGameServices::Mood;
using enum TreasureBoxType;

namespace {

enum { Gold = 100001, Diamond = 100002, BronzeKey = 100129, GoldKey = 100132 };

int Held(int item) { return SimDataManager::Ins().GetResItemNum(item); }
void SetHeld(int item, int count) {
    if (count != Held(item)) SimDataManager::Ins().ChangeResItemNum(item, count - Held(item), {});
}
ShopManager& Shop() { return ShopManager::Ins(); }
ShopPresenter& Window() { return *GetWindow<ShopPresenter>(); }

class ShopTest : public testing::Test {
protected:
    void Start() {
        game.reset();
        game.emplace(device.Path());
        game->EnterCity();
        game->Step(0.5s);
    }
    void EnterShop() {
        Start();
        GetData<PlayerDB>().MaxCupNum = 1;
        OpenShop();
    }
    void OpenShop(std::optional<EShopModule> section = {}) {
        ShowWindow<ShopPresenter>(section ? std::optional(int(*section)) : std::nullopt);
        game->Step(section ? 1s : 0.1s);
    }
    void CloseRewards() {
        for (const char* name : {"RewardPop", "SeniorReward", "BoxReward", "ConfirmDialog"})
            if (auto* window = ZaveDedi::UIMgr().GetWindowWithName(name)) window->Close();
        game->Step(0.1s);
    }
    void AnswerVideo(bool watches) {
        game->Tap("ADWin/btn_submit");
        if (watches)
            game->WaitUntil(
                [] {
                    return GetWindow<RewardPopPresenter>() || !GetWindow<ShopPopPresenter>()->View().IsAnimFinished();
                },
                "the reward");
        else
            game->Tap("KitVideoWin/btn_skip");
        game->Step(0.5s);
    }

    TempFolder device;
    std::optional<RoadDriver> game;
};

}   // namespace

TEST_F(ShopTest, AWinnerFindsTheShopAndSpendsHisSpoils) {
    Start();
    EXPECT_EQ(CityEntries::StateOf("Shop"), BtnState::Lock);
    game->SailOut();
    game->Battle().Surrender(battle::ECamp::Opponent);
    game->ReadTheReport();
    game->GoHome();
    EXPECT_EQ(CityEntries::StateOf("Shop"), BtnState::ShowRedPonit);

    game->Tap("MainTagWin/btn1");
    game->Tap("ShopWin/btn_daily");
    game->Step(1s);
    const int diamonds = Held(Diamond), gold = Held(Gold);
    game->Tap("ShopWin/com_daily_goods/good0");
    game->Step(1s);
    EXPECT_EQ(Held(Diamond), diamonds + 30);
    game->Tap(20, 300);
    const DailyShopShow chips = ShopPurchases::GetDailyGoods(EDailyShopType::DailyShop)[1];
    const int owned = Held(chips.Id);
    game->Tap("ShopWin/com_daily_goods/good1");
    game->Step(0.5s);
    game->Tap("ShopPopWin/com_firm/btn_confirm");
    game->Step(1s);
    EXPECT_EQ(Held(Gold), gold - chips.Price * chips.Discount / 10);
    EXPECT_EQ(Held(chips.Id), owned + chips.Number);
    EXPECT_EQ(RoadDriver::TextOf("Shop", "com_shop/com_daily_goods/list/good1/text_note"),
              Text("Common_Forever_Limit_Buy", chips.LimitTimes - 1));
    game->Tap(20, 300);

    game->Tap("ShopWin/Btn_Diamord");
    game->Step(1s);
    game->Tap("ShopWin/com_diamond/good0");
    game->Tap("KitPayWin/btn_buy");
    game->Step(1s);
    EXPECT_EQ(Held(Diamond), diamonds + 30 + 160);
    game->Tap(20, 300);
    game->Tap("ShopWin/btn_return");
    game->Step(0.5s);
    EXPECT_FALSE(GetWindow<ShopPresenter>() || GetWindow<ShopPopPresenter>());
    EXPECT_EQ(GetWindow<MainTagPresenter>()->View().Current(), EMainBtnTag::Combat);
}

// The store has the money from the first frame on, and the game grants in the first or second.
TEST_F(ShopTest, AKillAroundTheGrantNeitherLosesNorDoublesAnOrder) {
    constexpr int kills = 5;
    for (int kill = 0; kill < kills; ++kill) {
        ChildProcess([&] {
            EnterShop();
            game->Step(2s);
            const auto before = ZaveDedi::EventMgr().Add(EventConfig::OnTaskGetItem, [&] {
                if (kill == 0) DieAfterWrites();   // inside the grant
            });
            const auto after = ZaveDedi::EventMgr().Add(EventConfig::OnRecharge, [&] {
                if (kill == 1) DieAfterWrites();   // just before its save
            });
            LocalGameServices::Behaviour().Pay = Mood::Succeed;
            Window().ClickResource(ShopManager::GetCfgByType(ShopResType::Key)[1]);
            game->WaitUntil([&, keys = Held(GoldKey)] { return Held(GoldKey) > keys; }, "the keys");
            if (kill > 2) game->Step(kill == 3 ? 0.05s : 2s);
            DieAfterWrites();
            return 0;
        }).Wait();
    }
    Start();
    game->Step(2s);
    EXPECT_EQ(Held(GoldKey), 3 * kills);
}

TEST_F(ShopTest, AnOrderThatMakesNoSenseGrantsNothingAndIsKept) {
    EnterShop();
    for (const char* ext : {"", "Diamond", "Diamond;", "Diamond;x", "Diamond;7", "Diamond;101;1", "Diamonds;101",
                            "ChapterGift;1", "DailyGift;0;5;1", "DailyGift;0;100001;-5"})
        EXPECT_FALSE(ShopPurchases::Delivery({1, ext})) << ext;

    ExpectLog("invalid order for good 1: Diamond;7");
    LocalGameServices::Behaviour().Pay = Mood::Succeed;
    PayTool::Pay(1, "Diamond;7", Window());
    game->Step(3s);
    EXPECT_FALSE(GetWindow<WaittingPresenter>());
    EXPECT_NE(engine::DevicePreferences().GetText("KIT_ORDERS"), "[]");
}

TEST_F(ShopTest, ALateDailyGiftOnlyCountsAgainstTheSameGift) {
    EnterShop();
    const auto left = [] { return ShopPurchases::GetDailyGoods(EDailyShopType::DailyGift)[0].ResiduesTimes; };
    EXPECT_TRUE(ShopPurchases::Delivery({21, "DailyGift;0;100129;2"}));
    EXPECT_TRUE(ShopPurchases::Delivery({21, "DailyGift;9;100129;2"}));
    EXPECT_EQ(Held(BronzeKey), 4);
    EXPECT_EQ(left(), 1);
    ShopPurchases::Delivery({21, ShopPurchases::ExtOf(ShopPurchases::GetDailyGoods(EDailyShopType::DailyGift)[0])});
    EXPECT_EQ(left(), 0);
}

TEST_F(ShopTest, ThePayLevelRisesWithAPurchaseAndFallsWithTime) {
    EnterShop();
    BillData& bills = GetData<BillData>();
    EXPECT_EQ(bills.LevelId, 4);
    LocalGameServices::Behaviour().Pay = Mood::Succeed;
    for (const int row : {103, 101}) {   // $9.99 and $0.99
        Window().ClickResource(FindRow<ShopResourceCfg>(row));
        game->Step(0.1s);
    }
    EXPECT_EQ(bills.LevelId, 2);
    for (const int late : {0, 1}) {
        bills.LevelChangeTime = TimeManager::GetCurSeconds() - 14 * 86400 - late;
        OrderManager::Ins().EnterScene(nullptr);
        EXPECT_EQ(bills.LevelId, 2 + late);
    }
}

TEST_F(ShopTest, AChestWithoutAFreeSlotIsNotCharged) {
    EnterShop();
    constexpr int slotChest = 1001001;
    RewardTools::ReceiveCommonItem(slotChest, {}, 3);
    const auto isCharged = [](int chests) {
        GetData<ShopData>().UpdateGoods(1, {1201, {{.Id = slotChest, .Number = chests}}, 10},
                                        EDailyShopType::DailyShop);
        SetHeld(Gold, 10'000);
        ShopPurchases::BuyDailyGood(1);
        return Held(Gold) < 10'000;
    };
    EXPECT_FALSE(isCharged(2)) << "only one of them would fit";
    EXPECT_TRUE(isCharged(1));
    EXPECT_FALSE(isCharged(1));
}

TEST_F(ShopTest, ChipsAndChartsSayWhenThePlayerNeedsNoMore) {
    EnterShop();
    constexpr int pollyChip = 100310, chart = 100127;
    const HeroCfg& polly = *HeroTool::FindHeroCfgByChipId(pollyChip);
    int& level = GetData<HeroSystemData>().FindByCid(polly.ID)->Lv;
    const auto tipOf = [&](int item) {
        GetData<ShopData>().UpdateGoods(1, {1201, {{.Id = item, .Number = 5}}, 10}, EDailyShopType::DailyShop);
        Window().ClickGoods(ShopPurchases::GetDailyGoods(EDailyShopType::DailyShop)[1]);
        const std::string tip = RoadDriver::TextOf("ShopPop", "com_firm/act/text_des");
        ShowWindow<ResPopPresenter>(item);
        game->Step(0.3s);
        EXPECT_EQ(RoadDriver::TextOf("ResPop", "NormalAction/title_desc"), tip);
        HideWindow<ResPopPresenter>();
        ShowWindow<GoodsTipsPresenter>(ItemsStruct{.Id = item, .Num = 1});
        game->Step(0.3s);
        EXPECT_EQ(RoadDriver::TextOf("GoodsTips", "item_desc/title_desc"), tip);
        HideWindow<GoodsTipsPresenter>();
        game->Step(0.1s);
        return tip;
    };
    level = polly.HeroLv - 1;
    const int needed = HeroTool::GetHeroChipProgress(polly.ID).Needed;
    SetHeld(pollyChip, needed - 1);
    EXPECT_EQ(tipOf(pollyChip), Text("ITEM_CHIP_TIPS"));
    SetHeld(pollyChip, needed);
    EXPECT_EQ(tipOf(pollyChip), Text("ITEM_PLENTY_TIPS"));
    level = polly.HeroLv - 2;
    EXPECT_EQ(tipOf(pollyChip), Text("ITEM_CHIP_TIPS")) << "two levels need more";
    level = polly.HeroLv;
    SetHeld(pollyChip, 0);
    EXPECT_EQ(tipOf(pollyChip), Text("ITEM_PLENTY_TIPS"));

    TechnologyData& technologies = GetData<TechnologyData>();
    for (const int type : {1, 2}) {
        EXPECT_EQ(tipOf(chart), Text("ITEM_GENE_TIPS"));
        for (const TechnologyCfg* tech : TechnologyData::GetChain(type)) technologies.UnlockTech(tech->ID, type);
    }
    EXPECT_EQ(tipOf(chart), Text("ITEM_PLENTY_TIPS"));
}

TEST_F(ShopTest, AGiftForDiamondsLeadsToTheJewellerOrTakesItsPrice) {
    EnterShop();
    const auto* gift = FindRow<ShopGiftPackCfg>(602);
    SetHeld(Diamond, 149);
    Window().BuyChapterGift(gift);
    EXPECT_TRUE(PopUpTools::IsResPopOpen());
    game->Tap("ResLackPopWin/btn");
    game->Step(1.5s);
    EXPECT_FALSE(PopUpTools::IsResPopOpen());
    ASSERT_TRUE(GetWindow<ShopPresenter>() && GetWindow<ShopPopPresenter>());
    EXPECT_EQ(Window().View().Part<engine::UiComponent>("com_navigation/btn_diamond").GetController("style").Index(),
              1);

    SetHeld(Diamond, 400);
    Window().BuyChapterGift(gift);
    Window().BuyChapterGift(gift);
    EXPECT_EQ(Held(Diamond), 250);
    EXPECT_FALSE(HeroTool::CheckIsNewCard(100427)) << "Anne has joined";
}

TEST_F(ShopTest, AChestForDiamondsShowsItsChipsInTheColorsOfTheirQualities) {
    EnterShop();
    GetData<PlayerDB>().CupNum = 340;   // lower ranks have no legendary heroes yet
    ShopPopView& shown = GetWindow<ShopPopPresenter>()->View();
    shown.ChestClick(*ShopManager::GetCfgByType(ShopResType::Chest).back(), [] {});
    const auto& chips = shown.Part<engine::List>("com_box_pop/act/chip_list");
    std::map<std::string, std::string> colors;
    for (int i = 0; i < chips.Count(); ++i) {
        auto& item = dynamic_cast<engine::UiComponent&>(*chips.ItemAt(i));
        colors[item.Get("text_tag").Title()] = item.GetController("type").Page();
    }
    const std::map<std::string, std::string> all{{Text("R7_HeroQuality_Tip3"), "rare"},
                                                 {Text("R7_HeroQuality_Tip4"), "epic"},
                                                 {Text("R7_HeroQuality_Tip5"), "legendary"}};
    EXPECT_EQ(colors, all);
}

TEST_F(ShopTest, BoxesMatchTheirStatedOddsAndGuarantees) {
    EnterShop();
    struct Stated {
        TreasureBoxType Type;
        double WholeHeroes;
        int EpicWithin, LegendWithin;
    };
    for (const Stated box : {Stated{Merge_Normal, 0.1, 0, 0}, {Merge_Superior, 0.15, 20, 0}, {Merge_S, 0.25, 10, 50}}) {
        constexpr int openings = 600;
        int cards = 0, sinceEpic = 0, sinceLegend = 0, longestEpic = 0, longestLegend = 0;
        for (const ShopPopItem& item : Shop().OpenTreasureBoxes(box.Type, openings, BoxCurrency::Keys).Heroes) {
            const int quality = item.Type == ShopPopType::Chips ? 0 : GetRow<HeroCfg>(item.HeroID).Quality;
            cards += quality > 0;
            longestEpic = std::max(longestEpic, ++sinceEpic);
            longestLegend = std::max(longestLegend, ++sinceLegend);
            if (quality >= 4) sinceEpic = 0;
            if (quality >= 5) sinceLegend = 0;
        }
        const double guaranteed = box.EpicWithin > 0 ? 0.04 : 0;   // on top of the stated odds
        EXPECT_NEAR(double(cards) / openings, box.WholeHeroes + guaranteed, 0.06);
        EXPECT_TRUE(box.EpicWithin == 0 || longestEpic == box.EpicWithin) << longestEpic;
        EXPECT_TRUE(box.LegendWithin == 0 || longestLegend == box.LegendWithin) << longestLegend;
    }

    GetData<ShopData>().BoxMultiLeast.Edit().Set(int(Merge_S), {3, 49});
    Start();
    EXPECT_EQ(Shop().GetLeastTimes(Merge_S), (std::vector{7, 1}));
    EXPECT_EQ(GetRow<HeroCfg>(Shop().OpenTreasureBoxes(Merge_S, 1, BoxCurrency::Keys).Heroes[0].HeroID).Quality, 5);
    EXPECT_EQ(Shop().GetLeastTimes(Merge_S), (std::vector{10, 50}));

    EXPECT_TRUE(Shop().GetBoxPools(Merge_S)[0].IsS);
}

TEST_F(ShopTest, BoxesAndTheDailyShopForgetNoHero) {
    EnterShop();
    std::set<int> found;
    for (const TreasureBoxType type : {Merge_Normal, Merge_S})
        for (const BoxPoolShow& pool : Shop().GetBoxPools(type))
            for (const HeroCfg* hero : pool.ShowList) found.insert(hero->ID);
    const std::set<int> keptForHighRanks = {510001, 526001, 530001};
    for (const HeroCfg& hero : AllRows<HeroCfg>())
        EXPECT_NE(found.contains(hero.ID), keptForHighRanks.contains(hero.ID))
            << "hero " << hero.ID << " must be in a hero box or kept for high ranks";

    // A bag with chips of one hero has those of all that are like him.
    using Kind = std::pair<int, bool>;
    std::map<int, Kind> kinds;   // by chip
    for (const HeroCfg& hero : AllRows<HeroCfg>())
        kinds[hero.ChipToHero[0]] = {hero.Quality, hero.CampType == battle::HeroCamp::Captain};
    std::map<std::pair<int, Kind>, std::map<int, const DropCfg*>> lists;
    for (const DropCfg& row : AllRows<DropCfg>())
        if (row.ContentType == DropBag::HeroChip) lists[{row.DropBagId, kinds.at(row.ContentId)}][row.ContentId] = &row;
    for (const auto& [list, rows] : lists)
        for (const auto& [chip, kind] : kinds) {
            if (kind != list.second) continue;
            const DropCfg& like = *rows.begin()->second;
            const DropCfg& row = rows.contains(chip) ? *rows.at(chip) : DropCfg();
            EXPECT_EQ(std::pair(row.ContentNum, row.ContentWeight), std::pair(like.ContentNum, like.ContentWeight))
                << "bag " << list.first << " of Drop.csv must hold chip " << chip << " as it holds " << like.ContentId;
        }
}

TEST_F(ShopTest, KeysOpenOneBoxOrTen) {
    EnterShop();
    OpenShop(EShopModule::Box);
    const auto finish = [&] {
        game->WaitUntil(
            [&] {
                CloseRewards();
                return GetWindow<ShopPopPresenter>()->View().IsAnimFinished();
            },
            "the reveal");
    };
    SetHeld(GoldKey, 9);
    game->Tap("ShopWin/box_s/btn_open10");
    EXPECT_EQ(Held(GoldKey), 9);

    SetHeld(BronzeKey, 12);
    game->Tap("ShopWin/box_normal/btn_open");
    game->Tap(540, 300);   // only hurries it
    finish();
    EXPECT_EQ(Held(BronzeKey), 2);
    game->Tap(540, 300);
    game->Tap("ShopWin/box_normal/btn_open");
    finish();
    game->Tap("ShopPopWin/btn_again");
    finish();
    EXPECT_EQ(Held(BronzeKey), 0);
    EXPECT_EQ(Shop().GetBoxTimes(Merge_Normal), 200 - 12);
    EXPECT_EQ(PlayerManager::Ins().GetOpenTreasureBox(int(Merge_Normal)), 12);

    GetData<ShopData>().BoxTimes.Edit().Set(int(Merge_Normal), 9);
    SetHeld(BronzeKey, 10);
    game->Tap(540, 300);
    game->Tap("ShopWin/box_normal/btn_open");
    game->Step(0.2s);
    EXPECT_EQ(Held(BronzeKey), 10);
    EXPECT_EQ(game->TextOf("TipHud", "btn_tip"), Text("SHOP_BOX_BUYTIME", 9, 200)) << "the player learns why";
}

TEST_F(ShopTest, ABoxPresentsOnlyHeroesWhomThePlayerDidNotHave) {
    EnterShop();
    const auto isPresented = [&](int hero) {
        const int card = GetRow<HeroCfg>(hero).ItemHeroID;
        const bool isNewCard = HeroTool::CheckIsNewCard(card);
        SimDataManager::Ins().ChangeResItemNum(card, 1, {});
        const ShopPopItem result = GetShopPopItem(card, 1, isNewCard);
        bool isSeen = false;
        for (const size_t count : {1, 10}) {
            GetWindow<ShopPopPresenter>()->View().ShowOpening(Merge_Normal, std::vector(count, result));
            game->WaitUntil(
                [&] {
                    isSeen |= GetWindow<SeniorRewardPresenter>() != nullptr;
                    CloseRewards();
                    return GetWindow<ShopPopPresenter>()->View().IsAnimFinished();
                },
                "the reveal");
        }
        return isSeen;
    };
    constexpr int parrot = 501001, monkey = 506001;
    EXPECT_FALSE(isPresented(parrot)) << "he was there from the start";
    EXPECT_TRUE(isPresented(monkey));
}

TEST_F(ShopTest, ABoxThatTheTablesLeaveOutIsNotOffered) {
    std::string boxes = TableText("ShopBox");
    boxes.resize(boxes.find("\n3^109^") + 1);
    game.emplace(device.Path());
    ServeTables(*game, device.Path(), {{"ShopBox", boxes}});
    game->EnterCity();
    OpenShop(EShopModule::Box);
    EXPECT_FALSE(Window().View().Part("com_shop/com_box/box_normal").IsVisible());
    EXPECT_TRUE(Window().View().Part("com_shop/com_box/box_superior").IsVisible());
    Window().OpenTreasureBox(Merge_Normal, 1);
    EXPECT_FALSE(Shop().IsAdReady(Merge_Normal));
}

TEST_F(ShopTest, ABoxWithoutHeroesGivesARewardForEachKey) {
    constexpr int chart = 100127;
    std::string boxes = TableText("ShopBox");
    const std::string pool = "^30109^";
    boxes.replace(boxes.find(pool), pool.size(), "^31601^");   // five charts
    game.emplace(device.Path());
    ServeTables(*game, device.Path(), {{"ShopBox", boxes}});
    game->EnterCity();
    GetData<PlayerDB>().MaxCupNum = 1;
    OpenShop(EShopModule::Box);
    SetHeld(BronzeKey, 11);
    const ShopPopView& pop = GetWindow<ShopPopPresenter>()->View();
    for (const int charts : {50, 55}) {
        game->Tap("ShopWin/box_normal/btn_open");
        EXPECT_EQ(Held(chart), charts);
        game->WaitUntil([&] { return pop.IsAnimFinished(); }, "the reveal");
        game->Tap(540, 300);
    }
    EXPECT_EQ(Held(BronzeKey), 0);
}

TEST_F(ShopTest, ABoxOfOtherRewardsShowsThemInCells) {
    EnterShop();
    ShopPopView& pop = GetWindow<ShopPopPresenter>()->View();
    const RewardShow fruit = RewardTools::GetRewardShowById(160125, 3);
    const auto reveal = [&](TreasureBoxType type, size_t count) {
        pop.ShowRewardOpening(type, std::vector(count, fruit));
        EXPECT_FALSE(pop.IsAnimFinished());
        game->WaitUntil([&] { return pop.IsAnimFinished(); }, "the reveal");
    };
    reveal(ATK, 10);
    EXPECT_EQ(pop.Part("com_OpenTenth/lab_fruit10/item_icon").Icon(), fruit.Icon);
    game->Tap(540, 300);
    EXPECT_FALSE(pop.Part("com_OpenTenth").IsVisible());

    reveal(ATK, 1);
    EXPECT_EQ(pop.Part("com_OpenOnce/text_title").Title(), fruit.Name);
    EXPECT_TRUE(pop.Part("com_OpenOnce/lab_fruit").IsShown());
    EXPECT_FALSE(pop.Part("com_OpenOnce/lab_hero").IsShown());
    EXPECT_FALSE(pop.Part("com_OpenOnce/btn_again").IsShown()) << "no key opens this box";

    SetHeld(BronzeKey, 1);
    reveal(Merge_Normal, 1);
    game->Tap("ShopPopWin/btn_again");
    game->WaitUntil([&] { return pop.IsAnimFinished(); }, "the hero");
    EXPECT_TRUE(pop.Part("com_OpenOnce/lab_hero").IsShown());
    EXPECT_FALSE(pop.Part("com_OpenOnce/lab_fruit").IsShown());
}

TEST_F(ShopTest, AVideoForDiamondsPaysNoBonusAndUsesUpAGoldVideo) {
    EnterShop();
    const ShopResourceCfg& row = *ShopManager::GetCfgByType(ShopResType::Diamond)[0];
    const int diamonds = Held(Diamond), videos = ShopPurchases::GetGoldOffer().VideosLeft;
    ShopPurchases::TakeVideoResource(row);
    EXPECT_EQ(Held(Diamond), diamonds + row.ResourceNum[1]);
    EXPECT_EQ(ShopPurchases::GetGoldOffer().VideosLeft, videos - 1);
    EXPECT_TRUE(ShopPurchases::HasExtraReward(row)) << "the first purchase is still to come";
}

TEST_F(ShopTest, VideosPayWhenWatchedWithinTheLimitsOfTheDay) {
    EnterShop();
    game->Step(1s);
    const auto* freeGold = ShopManager::GetCfgByType(ShopResType::Gold)[0];
    const auto tapDiamonds = [] { Window().ClickGoods(ShopPurchases::GetDailyGoods(EDailyShopType::DailyShop)[0]); };
    const int diamonds = Held(Diamond);
    tapDiamonds();
    CloseRewards();
    for (const bool watches : {false, true}) {
        tapDiamonds();
        AnswerVideo(watches);
        EXPECT_EQ(Held(Diamond), diamonds + (watches ? 60 : 30));
        CloseRewards();
    }
    for (const bool watches : {false, true}) {
        Window().OpenBoxByAd(Merge_Normal);
        AnswerVideo(watches);
        EXPECT_EQ(Shop().IsAdReady(Merge_Normal), !watches);
        EXPECT_TRUE(Shop().IsAnyAdReady()) << "the other box still has its video";
    }

    GetData<PlayerDB>().AdMonthCardDeadline = TimeManager::GetCurSeconds() + 1000;
    const int gold = Held(Gold);
    for (int i = 0; i < 6; ++i) {
        tapDiamonds();
        Window().ClickResource(freeGold);
        Window().OpenBoxByAd(Merge_Normal);
    }
    EXPECT_EQ(Held(Diamond), diamonds + 90);
    EXPECT_EQ(Held(Gold), gold + 4 * freeGold->ResourceNum[1]);

    ShopPurchases::BuyDailyGood(1);
    Start();
    EXPECT_NEAR(double(Shop().GetAdWaitSeconds(Merge_Normal)), 12 * 3600, 120);
    EXPECT_EQ(Shop().GetDailyShopGoods(EDailyShopType::DailyShop)[1].Purchased, 1);
    OpenShop();
    TimeManager::SetSeconds(TimeManager::Seconds2NextDay() - 2);
    game->Step(4s);
    EXPECT_EQ(Shop().GetDailyShopGoods(EDailyShopType::DailyShop)[1].Purchased, 0);
    EXPECT_EQ(Shop().GetBoxTimes(Merge_Normal), 200);
    EXPECT_TRUE(ShopPurchases::GetGoldOffer().IsFree && ShopPurchases::GetDiamondOffer().IsFree);
}

TEST_F(ShopTest, SlotsOfferTheirHighestUnlockedLevel) {
    EnterShop();
    for (const auto& [cups, level] : {std::pair(0, 1), {600, 2}}) {
        GetData<PlayerDB>().CupNum = cups;
        for (int day = 0; day < 20; ++day) {
            Shop().ShopDataDailyReset();
            for (const int slot : {1, 2, 3})
                EXPECT_EQ(
                    GetRow<ShopDayCfg>(Shop().GetDailyShopGoods(EDailyShopType::DailyShop)[slot].ShopDayId).ShopLv,
                    level);
        }
    }
}

TEST_F(ShopTest, OldBoxDataIsRepairedAtTheStart) {
    Start();
    GetData<ShopData>().AdBoxTiming.Edit().Set(int(Merge_Normal), "26.12.2026 13:00");
    GetData<ShopData>().BoxMultiLeast.Edit().Set(int(Merge_S), {4});
    Start();
    game->Step(2s);
    EXPECT_TRUE(Shop().IsAdReady(Merge_Normal));
    EXPECT_FALSE(Shop().IsAdReady(Merge_S));
    EXPECT_EQ(Shop().GetLeastTimes(Merge_S), (std::vector{6, 50}));
}

TEST_F(ShopTest, AFingerScrollsThePageFromAnyGoodAndBuysNothing) {
    EnterShop();
    const engine::ScrollPane& page = *Window().View().Part<engine::UiComponent>("com_shop").Scroll();
    for (const EShopModule section : {EShopModule::ChapterGift, EShopModule::Diamond}) {
        OpenShop(section);
        game->WaitUntil([&] { return !page.IsMoving(); }, "the section");
        const float before = page.Y();
        const engine::Vector2 start =
            engine::UiRoot::Get()
                .FindTapPlace(section == EShopModule::Diamond ? "ShopWin/com_diamond/good1" : "ShopWin/gift601/btn_buy")
                .value();
        game->Play(fmt::format("drag {0} {1} {0} {2} 0.3", start.x, start.y, start.y / 2));
        game->Step(1s);
        EXPECT_GT(page.Y(), before + 100);
    }
    Window().View().Scroll(1);
    EXPECT_EQ(Window().View().Part<engine::UiComponent>("com_navigation/btn_chest").GetController("style").Index(), 1);
    EXPECT_TRUE(GetData<BillData>().Orders->empty());
}
