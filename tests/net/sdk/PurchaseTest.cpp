#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Device.h"
#include "engine/storage/Files.h"
#include "net/sdk/LocalGameServices.h"
#include "net/sdk/ReplenishmentHandler.h"
#include "net/sdk/TAUtils.h"
#include "net/sdk/ZKGSDK.h"
#include "support/ExpectLog.h"
#include "support/GameDriver.h"
#include "support/TempFolder.h"
#include "support/TestTables.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <optional>

using namespace game;
using namespace std::chrono_literals;
using Mood = LocalGameServices::Mood;

namespace {

// A device whose store answers as it is told. Restart() ends the game and starts it again.
class PurchaseTest : public testing::Test {
protected:
    PurchaseTest() { Restart(); }

    void Restart() { Start(device.Path()); }
    void Start(const std::filesystem::path& folder) {
        game.reset();
        game.emplace(folder);
        tables.emplace(std::initializer_list<std::pair<const std::string, std::string>>{
            {"MoneyTemplate",
             "ID^Name^ForPart^GoogleID^AppleID^Price\nint^string^int^string^string^float\n"
             "7^Gems^99^gems_small^^0.99\n"}});
    }

    void Pay(Mood mood, const std::string& order) {
        LocalGameServices::Behaviour().Pay = mood;
        ZKGSDK::Ins().Pay(order, "gems_small", R"({"FuncId":7,"Ext":"x"})", [this](const PayCallbackParams& answer) {
            answers += fmt::format("{}:{} ", answer.CPOrderId, answer.Error ? answer.Error->Code : 0);
            return true;
        });
    }

    TempFolder device;
    std::optional<TestTables> tables;
    std::optional<GameDriver> game;
    std::string answers;
};

}   // namespace

TEST_F(PurchaseTest, EachOrderIsAnsweredOnce) {
    ExpectLog("ZKSDK未初始化");
    Pay(Mood::Succeed, "early");
    game->Frame();
    EXPECT_EQ(std::exchange(answers, ""), "early:-1 ");

    game->EnterCity();
    Pay(Mood::Succeed, "a");
    Pay(Mood::Succeed, "a");   // still open
    Pay(Mood::Pend, "b");
    Pay(Mood::Fail, "c");
    Pay(Mood::StaySilent, "d");
    EXPECT_EQ(answers, "") << "never inside the call";
    game->Step(0.1s);
    EXPECT_EQ(std::exchange(answers, ""), "a:0 b:-10001 c:3 ");

    Pay(Mood::Ask, "e");
    Pay(Mood::Ask, "f");   // one at a time
    game->Tap("KitPayWin/btn_buy");
    game->Step(0.1s);
    EXPECT_EQ(answers, "f:3 e:0 ");
}

// One a frame, also when the game ends before the store has heard that the player has his good.
TEST_F(PurchaseTest, MissedOrdersAreDeliveredOnce) {
    game->EnterCity();
    for (const char* order : {"a", "b", "c"}) Pay(Mood::PayLater, order);
    game->Step(0.1s);
    EXPECT_EQ(answers, "a:-10001 b:-10001 c:-10001 ");

    Restart();
    ExpectLog("a paid order can't be delivered yet: 7");   // nobody sells such goods, so they are kept
    game->EnterCity();

    std::string delivered;
    std::vector<int64_t> frames;
    const auto sell = [&] {
        ReplenishmentHandler::Register(99, [&](const PaidOrder& order, const OrderExtData& ext) {
            delivered += fmt::format("{}{}{:.2f}/{} ", order.CPOrderId, ext.Ext, order.Price, ext.FuncId);
            frames.push_back(engine::Clock::FrameNumber());
            ++GetData<PlayerDB>().CompleteTimes;
            return true;
        });
    };
    Restart();
    sell();
    game->WaitUntil([&] { return frames.size() == 3; }, "the goods");
    EXPECT_EQ(delivered, "ax0.99/7 bx0.99/7 cx0.99/7 ");
    EXPECT_EQ(frames[2] - frames[0], 2);
    const int goods = GetData<PlayerDB>().CompleteTimes;
    const TempFolder broken;   // what a device holds that loses its power now: neither goods nor their receipt
    std::filesystem::copy(device.Path(), broken.Path(), std::filesystem::copy_options::recursive);

    Restart();
    sell();
    game->EnterCity();
    game->Step(3s);
    EXPECT_EQ(frames.size(), 3u);
    EXPECT_EQ(GetData<PlayerDB>().CompleteTimes, goods);
    EXPECT_EQ(engine::DevicePreferences().GetText("KIT_ORDERS"), "[]");

    Start(broken.Path());
    sell();
    game->EnterCity();
    EXPECT_EQ(frames.size(), 6u);
    EXPECT_EQ(GetData<PlayerDB>().CompleteTimes, goods);
    game.reset();
}

TEST_F(PurchaseTest, AnErrorWhileTheGoodIsGrantedCostsNoOrder) {
    int attempts = 0;
    const auto sell = [&] {
        ReplenishmentHandler::Register(99, [&](const PaidOrder&, const OrderExtData&) {
            if (++attempts == 1) throw std::out_of_range("the good has no row");
            return true;
        });
    };
    sell();
    game->EnterCity();
    LocalGameServices::Behaviour().Pay = Mood::Succeed;
    ExpectLog("the good has no row");
    ZKGSDK::Ins().Pay("a", "gems_small", R"({"FuncId":7,"Ext":"x"})",
                      [](const PayCallbackParams& answer) { return ReplenishmentHandler::Invoke(answer); });
    game->Step(3s);
    EXPECT_EQ(attempts, 1);

    Restart();
    sell();
    game->EnterCity();
    game->Step(3s);
    EXPECT_EQ(attempts, 2) << "the player has paid";
    EXPECT_EQ(engine::DevicePreferences().GetText("KIT_ORDERS"), "[]");
    game.reset();
}

TEST_F(PurchaseTest, StatisticsNameTheGood) {
    game->EnterCity();
    PaidOrder order;
    order.Price = 0.99;
    order.Currency = "USD";
    TAUtils::TrackRecharge(order, 7);
    Restart();
    EXPECT_NE(engine::ReadFile(device / "shared/analytics.jsonl")
                  ->find(R"("goods_id":"7","price":0.99,"currency":"USD","paychannel":"google",)"
                         R"("goods_type":"gems_small","goods_name":"Gems")"),
              std::string::npos);
}

TEST_F(PurchaseTest, TheAccountCentreTellsOneEventAFrame) {
    game->EnterCity();
    LocalGameServices::Behaviour().AccountEvents = {"EVENT_SWITCH_GOOGLE", "EVENT_DELETE_ACCOUNT"};
    std::string heard;
    ZKGSDK::Ins().ShowAccountCenter([&](const AccountCenterCallbackParams& event) {
        heard += event.Status == SDKStatusCode::Close ? "closed" : event.EventStr + " ";
    });
    game->Frame();
    EXPECT_EQ(heard, "EVENT_SWITCH_GOOGLE ");
    game->Step(0.1s);
    EXPECT_EQ(heard, "EVENT_SWITCH_GOOGLE EVENT_DELETE_ACCOUNT closed");
}
