#include "data/analytics/Analytics.h"
#include "data/items/ItemEffects.h"
#include "data/items/ItemsData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "support/ExpectLog.h"
#include "tables/ItemsCfg.h"
#include "tests/data/PlayerFixture.h"

using namespace game::EventConfig;
using game::GetData;
using game::ItemEffects;
using game::ItemsStruct;
using game::PlayerDB;
using game::PlayerManager;
using game::SimDataManager;
using game::GameConfig::ItemId::Diamond;
using game::GameConfig::ItemId::Exp;
using game::GameConfig::ItemId::Gold;
using game::GameConfig::ItemId::Ticket;

namespace {

constexpr int most = std::numeric_limits<int>::max();
constexpr int heroCard = 100501, bag = 102001, chipBox = 102101, pearl = 100306, sword = 100701;

class Items : public PlayerFixture {
protected:
    Items()
        : PlayerFixture{
              {"Global", "ID^Key^Num\nint^string^string[][]\n1^PlayerExp^100004\n2^R7DefaultDifficultyPoint^2\n"},
              {"Items",
               "ID^Type^TypePar^Quality^Overlay\nint^int^int[]^int^int\n"
               "100001^1^^1^1\n100002^1^^1^1\n100003^1^^1^1\n100004^1^^1^1\n100306^2^^1^1\n"
               "100501^9^^1^1\n100701^7^2^3^0\n102001^100^77^1^1\n102101^101^5^1^1\n"},
              {"PlayerExp", "ID^Exp\nint^int\n1^100\n2^200\n3^300\n"},
              {"PlayerIcon", "ID\nint\n"}} {}

    static SimDataManager& Purse() { return SimDataManager::Ins(); }
    static int Count(int item) { return Purse().GetResItemNum(item); }
};

}   // namespace

TEST_F(Items, NewPlayerStartsWithTheStockAndKeepsWhatHeEarns) {
    EXPECT_EQ(Count(Gold), 2500);
    EXPECT_EQ(Count(pearl), 5);
    EXPECT_EQ(Purse().GetAllItems().size(), 2u);

    EXPECT_EQ(Purse().ChangeResItemNum(Gold, 500, "MailReceive"), 3000);
    EXPECT_EQ(Purse().ChangeResItemNum(Gold, -1200, "ShopBuy"), 1800);
    EXPECT_EQ(Purse().ChangeResItemNum(Diamond, 30, ""), 30);
    game->Play(2);   // the store writes by itself

    Restart();
    EXPECT_EQ(Count(Gold), 1800);
    EXPECT_EQ(Count(Diamond), 30);
    EXPECT_EQ(PlayerManager::Ins().GetAcquiredItemsNum(Gold), 500);
    EXPECT_EQ(PlayerManager::Ins().GetCostItemsNum(Gold), 1200);
}

TEST_F(Items, SpendingMoreThanThereIsDoesNotHappen) {
    const auto heard = Hear({OnResCost});
    EXPECT_EQ(Purse().ChangeResItemNum(Gold, -2501, "ShopBuy"), 2500);
    EXPECT_EQ(PlayerManager::Ins().GetCostItemsNum(Gold), 0);
    EXPECT_EQ(heard->Events.size(), 0u) << "and no task counts it";

    EXPECT_FALSE(Purse().TicketChanged(-1, "FightMain"));
    EXPECT_TRUE(Purse().TicketChanged(5, "AdGetGood"));
    EXPECT_TRUE(Purse().TicketChanged(-5, "FightMain"));
    EXPECT_EQ(Count(Ticket), 0);

    const auto [held, missing] = Purse().ConsumeResItemList({{nullptr, Gold, 100}, {nullptr, pearl, 8}}, "ShopBuy");
    EXPECT_EQ(Count(Gold), 2400);
    EXPECT_EQ(Count(pearl), 5);
    EXPECT_EQ(held.at(1).Num, 5);
    ASSERT_EQ(missing.size(), 1u);
    EXPECT_EQ(missing[0].Num, 3);

    for (const int change : {4, -7, -3}) Purse().ChangeTowerBoxNum(pearl, change, "");
    EXPECT_EQ(Count(pearl), 2);

    ExpectLog("无此道具，传入资源ID错误！ID:199999");
    EXPECT_EQ(Purse().ChangeResItemNum(199999, -1, ""), 0);
}

TEST_F(Items, CountsStopAtTheHighestNumber) {
    EXPECT_EQ(Purse().ChangeResItemNum(Gold, most - 10, ""), most);
    EXPECT_EQ(Purse().ChangeResItemNum(Gold, 11, ""), most);
    EXPECT_EQ(PlayerManager::Ins().GetAcquiredItemsNum(Gold), most);
    game->Play(2);
    Restart();
    EXPECT_EQ(Count(Gold), most);
}

TEST_F(Items, TellsWhoeverShowsAndCountsThem) {
    const auto heard = Hear({OnResourceChange, OnGoldChange, OnTicketChange, OnTaskGetItem, OnResCost, Upgrade, Check});
    const auto events = [&] { return std::exchange(heard->Events, {}); };
    using Events = std::vector<engine::AnyEventId>;

    Purse().ChangeResItemNum(Ticket, 5, "");
    EXPECT_EQ(events(), (Events{OnTicketChange, OnTaskGetItem, OnResourceChange, Upgrade}));
    Purse().ChangeResItemNum(Gold, -5, "");
    EXPECT_EQ(events(), (Events{OnResCost, OnResourceChange, Upgrade}));

    // The piggy bank looks when few diamonds are left.
    Purse().ChangeResItemNum(Diamond, 2001, "");
    events();
    Purse().ChangeResItemNum(Diamond, -1, "");
    EXPECT_EQ(events(), (Events{OnResCost, OnResourceChange, Upgrade}));
    Purse().ChangeResItemNum(Diamond, -1, "");
    EXPECT_EQ(events(), (Events{Check, OnResCost, OnResourceChange, Upgrade}));

    // The counter of flying gold changes when it arrives.
    std::vector<game::AnimStruct> flights;
    ItemEffects::Ins().Fly = [&](game::AnimStruct flight) { flights.push_back(std::move(flight)); };
    Purse().ChangeResItemNum(Gold, 50, "", {.FlyFrom = {{3, 4}}});
    EXPECT_EQ(events(), (Events{OnTaskGetItem, Upgrade}));
    ASSERT_EQ(flights.size(), 1u);
    EXPECT_EQ(flights[0].Num, 50);
    flights[0].callback();
    EXPECT_EQ(events(), Events{OnGoldChange});
}

TEST_F(Items, ReportsGoldAndDiamondsWithAReason) {
    std::vector<std::string> reports;
    game::AnalyticsHooks::Ins().Track = [&](std::string_view event, const std::string& properties, bool) {
        reports.push_back(std::string(event) + properties);
    };
    Purse().ChangeResItemNum(Gold, 100, "MailReceive");
    Purse().ChangeResItemNum(Gold, 100, "");
    Purse().ChangeResItemNum(pearl, 1, "MailReceive");
    EXPECT_EQ(reports, std::vector<std::string>{
                           R"(gold_change{"gold_after":2600,"gold_before":2500,"gold_count":100,"gold_is_added":1,)"
                           R"("gold_item_id":100001,"gold_reason":"MailReceive"})"});
}

TEST_F(Items, SomeTurnIntoSomethingElse) {
    std::vector<std::string> seen;
    const auto note = [&seen](const char* what) {
        return [&seen, what](int id, int num) { seen.push_back(fmt::format("{} {} {}", what, id, num)); };
    };
    std::vector<ItemsStruct> inBag = {{nullptr, Gold, 70}};
    ItemEffects& effects = ItemEffects::Ins();
    effects.Item2MonthCard = note("month card");
    effects.CardExchange = note("hero card");
    effects.RollBag = [&](int dropId, std::string_view) { return dropId == 77 ? inBag : std::vector<ItemsStruct>(); };
    effects.GrantOther = [&](int id, std::string_view) { seen.push_back(fmt::format("grant {}", id)); };

    EXPECT_EQ(Purse().ChangeResItemNum(103302, 2, ""), 0);
    EXPECT_EQ(Count(103302), 0);
    EXPECT_EQ(Purse().ChangeResItemNum(heroCard, 3, ""), 3);

    EXPECT_EQ(Purse().ChangeResItemNum(bag, 1, ""), 2570);
    EXPECT_EQ(Purse().ChangeResItemNum(bag, 3, ""), 0);
    EXPECT_EQ(Count(Gold), 2500 + 4 * 70);
    EXPECT_EQ(Count(bag), 0);
    inBag = {{nullptr, 501001, 1}};
    Purse().ChangeResItemNum(bag, 1, "");
    EXPECT_EQ(seen, (std::vector<std::string>{"month card 103302 2", "hero card 100501 3", "grant 501001"}));

    inBag.clear();
    ExpectLog("DropId:102001没有对应的掉落种类或不为1");
    EXPECT_EQ(Purse().ChangeResItemNum(bag, 1, ""), 0);
}

TEST_F(Items, AreFoundByKind) {
    Purse().ChangeResItemNum(sword, 3, "");
    Purse().ChangeResItemNum(chipBox, 3, "");
    EXPECT_EQ(Purse().GetSingleItemByType(7).size(), 3u) << "they don't stack";
    ASSERT_EQ(Purse().GetSingleItemByType(101).size(), 1u);
    EXPECT_EQ(Purse().GetSingleItemByType(101)[0].Num, 3);
    EXPECT_EQ(Purse().GetItemsByTypeAndTypeParAndQuality(7, 2, 3)->ID, sword);
    EXPECT_EQ(Purse().GetItemsByTypeAndTypeParAndQuality(7, 2, 4), nullptr);
}

TEST_F(Items, APriceIsTakenWholeOrNotAtAll) {
    Purse().ChangeResItemNum(Gold, 100 - Count(Gold), "");
    Purse().ChangeResItemNum(pearl, 5 - Count(pearl), "");
    const auto price = [](int gold, int pearls, int moreGold) {
        return std::vector<ItemsStruct>{{nullptr, Gold, gold}, {nullptr, pearl, pearls}, {nullptr, Gold, moreGold}};
    };
    for (const auto& refused : {price(50, 6, 0), price(60, 5, 41), price(-1, 0, 0)})
        EXPECT_FALSE(Purse().TrySpend(refused, ""));
    EXPECT_EQ(Count(Gold), 100);
    EXPECT_TRUE(Purse().TrySpend(price(60, 5, 40), ""));
    EXPECT_EQ(Count(Gold) + Count(pearl), 0);
}

TEST_F(Items, AMonthCardThatNobodyTakesIsReported) {
    ExpectLog("the hook Item2MonthCard was called");
    Purse().ChangeResItemNum(game::GameConfig::ItemId::VipWeekCard, 1, "");
}

TEST_F(Items, ExperienceBecomesLevelsInTheCity) {
    const auto heard = Hear({CityLvUp, Upgrade, OnProsperityUpgrade, OnTaskRedPointEvent, EXPChange});
    int windows = 0;
    ItemEffects::Ins().PayLevels = [&](int, int, bool isShown) { windows += isShown; };

    EnterScene("XGame");
    EXPECT_EQ(Purse().ChangeResItemNum(Exp, 350, "FightEnd_Main"), 350);
    EXPECT_EQ(GetData<PlayerDB>().Lv, 1);
    EXPECT_TRUE(heard->Events.empty());

    EnterScene("Main");
    EXPECT_EQ(Purse().ChangeResItemNum(Exp, 0, ""), 50);
    EXPECT_EQ(GetData<PlayerDB>().Lv, 3);
    EXPECT_EQ(heard->Events, (std::vector<engine::AnyEventId>{CityLvUp, Upgrade, OnProsperityUpgrade,
                                                              OnTaskRedPointEvent, EXPChange}));
    EXPECT_EQ(windows, 1) << "for both levels";

    GetData<game::ItemsData>().AddItem(Exp, 249, "");
    EXPECT_FALSE(Purse().CheckPlayerLvUpgrade());
    GetData<game::ItemsData>().AddItem(Exp, 1, "");
    EXPECT_TRUE(Purse().CheckPlayerLvUpgrade()) << "with exactly what is needed";
    GetData<game::ItemsData>().AddItem(Exp, 750, "");
    EXPECT_FALSE(Purse().CheckPlayerLvUpgrade());
    EXPECT_EQ(GetData<PlayerDB>().Lv, 4);
    EXPECT_EQ(PlayerManager::Ins().GetEXP(), 750) << "there is no fifth level";
    EXPECT_EQ(windows, 1);
}
