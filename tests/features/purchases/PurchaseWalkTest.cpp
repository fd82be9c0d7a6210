// Whoever pays gets his goods exactly once. A feature that sells something adds a line to one of the two tables;
// Goods.h says how it describes its goods.
#include "data/blocks/BillData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Device.h"
#include "engine/core/Callback.h"
#include "engine/ui/UiRoot.h"
#include "features/purchases/Goods.h"
#include "features/shop/offers/DailyGiftPackWindow.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/BaseView.h"
#include "framework/ui/WindowKit.h"
#include "net/sdk/LocalGameServices.h"
#include "net/sdk/ReplenishmentHandler.h"
#include "net/sdk/SDKHandler.h"
#include "support/ChildProcess.h"
#include "support/ExpectLog.h"
#include "support/GameDriver.h"
#include "support/RoadDriver.h"
#include "support/ServedTables.h"
#include "support/TempFolder.h"
#include "tables/MoneyTemplateCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/OfferTexts.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <map>
#include <regex>
#include <set>
#include <sstream>

using namespace game;
using namespace goods;
using namespace std::chrono_literals;
using Mood = LocalGameServices::Mood;

namespace {

template <class Good>
struct Seller {
    const char* Name;
    std::vector<Good> (*Goods)();

    friend void PrintTo(const Seller& seller, std::ostream* out) { *out << seller.Name; }
};

const Seller<PaidGood> sellers[] = {
    {"Shop", ShopGoods},
    {"MonthCards", MonthCardGoods},
    {"ChessCards", ChessGoods},
    {"Activities", ActivityGoods},
    {"FirstWeek", FirstWeekGoods},
    {"SeasonPass", SeasonGoods},
    {"PushedPacks", PushedGoods},
    {"DailyGifts", DailyGiftGoods},
    {"WelcomeOffers", WelcomeGoods},
    {"DormantOffers", DormantGoods},
};

const Seller<PricedGood> pricedSellers[] = {
    {"Shop", PricedShopGoods},
    {"SeasonPass", PricedSeasonGoods},
    {"Offers", PricedOffers},
};

// What the player should have of everything that the goods give.
class Ledger {
public:
    void Watch(const std::vector<Gain>& gains) {
        for (const Gain& gain : gains) _lines.try_emplace(gain.Name, gain.Read, gain.Read());
    }
    void Add(const std::vector<Gain>& gains) {
        for (const Gain& gain : gains) _lines.at(gain.Name).second += gain.Amount;
    }
    void Check(const std::string& when) const {
        for (const auto& [name, line] : _lines) EXPECT_EQ(line.first(), line.second) << name << ", " << when;
    }

private:
    std::map<std::string, std::pair<std::function<int64_t()>, int64_t>> _lines;
};

BasePersenter* Find(std::string_view window) { return ZaveDedi::UIMgr().GetWindowWithName(window); }

// While the game doesn't listen, the store takes the money and its answers wait.
void ListenToStore(bool listens) { SDKHandler::Ins().SetEnabled(listens); }

size_t CountOrders(OrderStatus status) {
    size_t count = 0;
    for (const auto& [id, order] : GetData<BillData>().Orders.Get()) count += order.Status == status;
    return count;
}

// Tables in which every good has another price, and every offer for money another good.
std::map<std::string, std::string> OtherPrices() {
    const struct {
        const char *Table, *Column, *Old, *New;
    } changes[] = {{"MoneyTemplate", "Price", "[0-9.]+", "0.5"},       {"ShopGiftPack", "Price", "1;[0-9]+", "1;1"},
                   {"MonthlyCard", "PriceId", "1;[0-9]+", "1;1"},      {"ShopResource", "Price", "[0-9]+", "1"},
                   {"TimeGiftPack", "RechargeId", "[0-9]+", "1"},      {"PiggyBank", "PriceId", "[0-9]+", "1"},
                   {"FirstRecharge", "MoneyTemplateId", "[0-9]+", "1"}};
    std::map<std::string, std::string> tables;
    for (const auto& [table, column, old, price] : changes) {
        std::istringstream lines(TableText(table));
        std::string line;
        std::getline(lines, line);
        tables[table] = line + "\n";
        const auto place = std::ranges::count(line.substr(0, line.find(column)), '^');
        const std::regex cell(fmt::format(R"(^((?:[^^]*\^){{{}}}){}(?=\^|$))", place, old));
        while (std::getline(lines, line))
            tables[table] += std::regex_replace(line, cell, fmt::format("$01{}", price)) + "\n";
    }
    return tables;
}

class Customer {
protected:
    void Launch() {
        game.reset();
        game.emplace(device.Path());
        engine::DevicePreferences().Set(PlayerPrefsDefine::SkipFuncPush, 1);
        engine::DevicePreferences().Set(PlayerPrefsDefine::IsLocalTime, 1);
        engine::Clock::SetDeviceNow(date);
    }
    void Start(const std::map<std::string, std::string>& tables = {}) {
        Launch();
        if (!tables.empty()) ServeTables(*game, device.Path(), tables);
        game->EnterCity();
        PlayerDB& player = GetData<PlayerDB>();
        if (player.MaxCupNum == 0) player.MaxCupNum = player.CupNum = 500;
        player.Lv = 50;   // no level's reward gets in between
        CityEntries::RefreshAll();
    }
    template <class Good>
    void Open(const Good& good) {
        Close({good.Window});
        if (good.Open)
            good.Open();
        else
            ZaveDedi::UIMgr().ShowWindowWithName(good.Window);
        game->WaitUntil([&] { return Find(good.Window) && Find(good.Window)->View().IsOpeningFinished(); },
                        good.Window);
    }
    void Close(std::initializer_list<std::string_view> windows) {
        for (const std::string_view name : windows)
            if (BasePersenter* window = Find(name)) window->Close();
        game->Step(0.05s);
    }
    void ClosePopUps() { Close({"RewardPop", "SeniorReward", "BoxReward", "ConfirmDialog", "ResLackPop"}); }

    TempFolder device;
    std::optional<GameDriver> game;
    int64_t date = 1'796'443'200;   // 2026-12-05, when both activities that sell something are running
};

class PurchaseWalk : public testing::TestWithParam<Seller<PaidGood>>, protected Customer {
protected:
    void SetUp() override {
        Start();
        goods = GetParam().Goods();
        ASSERT_FALSE(goods.empty());
        for (const PaidGood& good : goods) ledger.Watch(good.Gains);
    }
    void Order(const PaidGood& good, Mood mood) {
        LocalGameServices::Behaviour().Pay = mood;
        const size_t before = GetData<BillData>().Orders->size();
        good.Buy();
        ASSERT_EQ(GetData<BillData>().Orders->size(), before + 1) << "no order for good " << good.MoneyId;
        EXPECT_EQ(GetData<BillData>().Orders->Values().back().MoneyCfgId, std::to_string(good.MoneyId));
        game->Step(0.05s);
    }
    // The store has the money for every good afterwards, and the game has not heard of it.
    void PayForAllUnheard() {
        ListenToStore(false);
        for (const PaidGood& good : goods) {
            Open(good);
            Order(good, Mood::Succeed);
            Close({good.Window});
        }
        game->Step(2s);   // closed windows are destroyed, and the orders are saved
    }
    void ExpectAllDeliveredOnce(const std::string& when) {
        game->WaitUntil([] { return engine::DevicePreferences().GetText("KIT_ORDERS") == "[]"; }, "the last order");
        ledger.Check(when);
        EXPECT_EQ(CountOrders(OrderStatus::Success), goods.size()) << when;
    }
    void ExpectMoneyCountedOnce() {
        int cents = 0, announced = 0;
        for (const PaidGood& good : goods)
            cents += int(std::lround(GetRow<MoneyTemplateCfg>(good.MoneyId).Price * 100));
        for (const auto& [day, sum] : GetData<PlayerDB>().DailyRechage.Get()) announced += sum;
        EXPECT_EQ(announced, cents);
    }
    void ExpectAllGoods() {
        for (const PaidGood& good : goods) ledger.Add(good.Gains);
    }
    // Another process pays for all goods and goes on with `ending`, which must kill it.
    void PayInAnotherProcess(const engine::Callback<void()>& ending) {
        ExpectAllGoods();
        game.reset();
        const auto play = [&] {
            Start();
            PayForAllUnheard();
            if (!HasFailure()) ending();
            return 0;
        };
        ASSERT_EQ(ChildProcess(play).Wait(), -1) << "the game was not killed";
    }
    // Starts the game, and leaves the device as a kill would that comes at the last step of this order's grant, before
    // its save. Copying the files is much faster than a process for each good.
    void CutOffInsideGrant(size_t order) {
        namespace fs = std::filesystem;
        const TempFolder remains;
        Launch();
        {
            const auto listening = ZaveDedi::EventMgr().Add(EventConfig::OnRecharge, [&] {
                if (CountOrders(OrderStatus::Success) != order) return;
                engine::Database::CloseAll();                     // what is on its way to the disk arrives
                game->Server().Run([&](server::Store::Texts&) {   // and no upload while the files are copied
                    fs::copy(device.Path(), remains.Path(), fs::copy_options::recursive);
                });
            });
            game->WaitUntil([&] { return !fs::is_empty(remains.Path()); }, "the grant");
        }
        game.reset();
        fs::remove_all(device.Path());
        fs::copy(remains.Path(), device.Path(), fs::copy_options::recursive);
    }
    void ExpectAllOnceAtTheNextStart() {
        Start();
        ExpectAllDeliveredOnce("after the kill");
        ExpectMoneyCountedOnce();
    }

    std::vector<PaidGood> goods;
    Ledger ledger;
};

class PriceWalk : public testing::TestWithParam<Seller<PricedGood>>, protected Customer {
protected:
    void TearDown() override { BeforeClick = {}; }

    // Leaves the player with so many of the price's item, at the button that pays. Returns the place of that button.
    engine::Vector2 Approach(const PricedGood& good, int held) {
        SimDataManager& items = SimDataManager::Ins();
        if (const int change = held - items.GetResItemNum(good.ItemId)) items.ChangeResItemNum(good.ItemId, change, {});
        Open(good);
        if (good.Choose) good.Choose();
        std::optional<engine::Vector2> place;
        const auto standsStill = [&] {
            game->Step(0.1s);
            const auto before = std::exchange(place, engine::UiRoot::Get().FindTapPlace(good.Button));
            return place && place == before;
        };
        game->WaitUntil(standsStill, good.Button);
        return place.value();
    }
    // Returns the tips that have appeared since the last call.
    static std::vector<std::string> TakeTips() {
        std::vector<std::string> tips;
        const BasePersenter* hud = Find("TipHud");
        for (int i = 0; hud && i < hud->View().Content()->ChildCount(); ++i) {
            engine::UiObject& tip = *hud->View().Content()->ChildAt(i);
            if (tip.IsVisible() && !tip.Title().empty()) tips.push_back(tip.Title());
            tip.SetTitle("");
        }
        return tips;
    }
};

const auto nameOfSeller = [](const auto& info) { return info.param.Name; };

}   // namespace

TEST_P(PurchaseWalk, OnlyAPaidOrderIsDelivered) {
    int announcements = 0;
    const auto listening = ZaveDedi::EventMgr().Add(EventConfig::OnRecharge, [&] { ++announcements; });
    for (const PaidGood& good : goods) {
        const std::string name = "good " + std::to_string(good.MoneyId);
        EXPECT_FALSE(good.Gains.empty()) << name;
        Open(good);
        for (const Mood mood : {Mood::Fail, Mood::Pend, Mood::Succeed}) {
            Order(good, mood);
            if (mood == Mood::Succeed) ledger.Add(good.Gains);
            ledger.Check(name);
            EXPECT_EQ(Find("ConfirmDialog") != nullptr, mood == Mood::Pend) << name;
            ClosePopUps();
            EXPECT_FALSE(Find("Waitting")) << name;
        }
    }
    ExpectAllDeliveredOnce("at the end");
    ExpectMoneyCountedOnce();
    EXPECT_EQ(size_t(announcements), goods.size());
    EXPECT_EQ(CountOrders(OrderStatus::Failure), goods.size());
    EXPECT_EQ(CountOrders(OrderStatus::Pending), goods.size());
}

TEST_P(PurchaseWalk, AnOrderIsDeliveredWhenItsWindowIsGone) {
    PayForAllUnheard();
    ledger.Check("before the answers");
    ListenToStore(true);
    ExpectAllGoods();
    ExpectAllDeliveredOnce("after the answers");
}

TEST_P(PurchaseWalk, ALateOrderIsDeliveredAtTheNextStartOnly) {
    for (const PaidGood& good : goods) {
        Open(good);
        Order(good, Mood::PayLater);
        ClosePopUps();
    }
    ledger.Check("while they are pending");
    ExpectAllGoods();
    for (const char* when : {"after a restart", "after another restart"}) {
        Start();
        game->Step(0.2s);
        ExpectAllDeliveredOnce(when);
    }
    ExpectMoneyCountedOnce();
}

// After the kill, each start gets one grant further.
TEST_P(PurchaseWalk, AnOrderIsDeliveredMonthsLaterWhateverItCostsThen) {
    PayForAllUnheard();
    ExpectAllGoods();
    date += 63 * engine::SecondsPerDay;   // the same festival comes again
    Start(OtherPrices());
    ExpectAllDeliveredOnce("with other tables");
}

TEST_P(PurchaseWalk, AKillBeforeOrInsideAnyGrantLosesNoOrder) {
    ExpectLog("the database is closed");   // the game goes on after each copy
    PayInAnotherProcess(DieAfterWrites);
    for (size_t order = 1; order <= goods.size(); ++order) CutOffInsideGrant(order);
    ExpectAllOnceAtTheNextStart();
}

// All are granted and saved in one frame. The store is told only later, so it offers each of them again.
TEST_P(PurchaseWalk, AKillAfterTheGrantDoublesNoOrder) {
    PayInAnotherProcess([&] {
        const std::string owed = engine::DevicePreferences().GetText("KIT_ORDERS");
        ListenToStore(true);
        game->WaitUntil([&] { return CountOrders(OrderStatus::Success) == goods.size(); }, "the grants");
        if (engine::DevicePreferences().GetText("KIT_ORDERS") == owed) DieAfterWrites();
    });
    ExpectAllOnceAtTheNextStart();
}

INSTANTIATE_TEST_SUITE_P(Sellers, PurchaseWalk, testing::ValuesIn(sellers), nameOfSeller);

struct Purchases : testing::Test, protected Customer {};

TEST_F(Purchases, EveryGoodForMoneyIsWalkedAndRefusesAnOrderThatMakesNoSense) {
    Start();
    std::set<int> walked;
    for (const Seller<PaidGood>& seller : sellers)
        for (const PaidGood& good : seller.Goods()) walked.insert(good.MoneyId);
    for (const MoneyTemplateCfg& good : AllRows<MoneyTemplateCfg>())
        EXPECT_EQ(walked.contains(good.ID), ReplenishmentHandler::CanDeliver(good.ID))
            << "good " << good.ID << " of ForPart " << good.ForPart << " needs a delivery and a seller in the table";

    std::map<int, int> firstGoodByPart;
    for (const int id : walked) firstGoodByPart.try_emplace(GetRow<MoneyTemplateCfg>(id).ForPart, id);
    ExpectLog("invalid order for good");
    ExpectLog("参数错误");
    for (const auto& [part, id] : firstGoodByPart)
        for (const char* ext : {"", "x", "-7", "99999999", "99999999999999", "7;", ";7", "7;99999999"})
            EXPECT_FALSE(ReplenishmentHandler::Deliver({}, {id, ext}))
                << "ForPart " << part << " took \"" << ext << '"';
}

TEST_F(Purchases, SeveralLateOrdersAreShownInOneList) {
    Start();
    LocalGameServices::Behaviour().Pay = Mood::PayLater;
    size_t rewards = 0;
    for (const ShopGiftPackCfg& gift : AllRows<ShopGiftPackCfg>()) {
        if (gift.Part != int(EGiftType::Monthly) || gift.Loop != 1 || !DailyGifts::CostsMoney(gift)) continue;
        rewards += RewardTools::GetRewardsByBagIDNew(gift.Reward).size();
        auto& window = ShowWindow<DailyGiftPackPresenter>();
        PayTool::Pay(gift.Price[1], fmt::format("{};{}", gift.Price[1], gift.ID), window);
        game->Step(0.1s);
        ClosePopUps();
    }
    Start();
    game->Step(2s);
    EXPECT_EQ(CountOrders(OrderStatus::Success), 3u);
    auto& window = *GetWindow<RewardPopPresenter>();
    EXPECT_EQ(size_t(window.View().Part<engine::List>("act/list_reward1").Count()), rewards);
}

TEST_P(PriceWalk, AGoodTakesExactlyItsPriceOnceAndRefusesAPlayerWhoIsOneShort) {
    Start();
    for (const PricedGood& good : GetParam().Goods()) {
        SCOPED_TRACE(good.Name);
        BeforeClick = [&](engine::UiObject& part) {
            auto* card = dynamic_cast<engine::UiComponent*>(&part);
            if (engine::UiObject* price = card ? card->Child("text_price") : nullptr) {
                EXPECT_EQ(price->Title(), ItemPriceText(good.ItemId, good.Price));
            }
        };
        std::vector<Gain> changes = good.Gains;
        changes.push_back(ItemGain(good.ItemId, -good.Price));
        for (const bool isShort : {true, false}) {
            const engine::Vector2 button = Approach(good, isShort ? good.Price - 1 : 2 * good.Price);
            Ledger ledger;
            ledger.Watch(changes);
            TakeTips();
            game->Tap(button.x, button.y);
            if (!isShort) game->Tap(button.x, button.y);
            game->Step(0.1s);
            if (isShort) {
                EXPECT_EQ(TakeTips(), good.Tip.empty() ? std::vector<std::string>() : std::vector{Text(good.Tip)});
                EXPECT_EQ(Find("ResLackPop") != nullptr, good.ShowsLack);
                const std::string lack = RoadDriver::TextOf("ResLackPop", "ActMain/title_content");
                EXPECT_EQ(lack.find("]1[") != std::string::npos, good.ShowsLack) << lack;
            } else {
                ledger.Add(changes);
            }
            ledger.Check(isShort ? "one short" : "after two taps");
            ClosePopUps();
        }
        Close({good.Window});
    }
}

INSTANTIATE_TEST_SUITE_P(Sellers, PriceWalk, testing::ValuesIn(pricedSellers), nameOfSeller);
