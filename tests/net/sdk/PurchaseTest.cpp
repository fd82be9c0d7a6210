#include "engine/app/Run.h"
#include "engine/core/Loop.h"
#include "net/sdk/LocalGameServices.h"
#include "net/sdk/ReplenishmentHandler.h"
#include "net/sdk/ZKGSDK.h"
#include "support/ExpectLog.h"
#include "support/TempFolder.h"
#include "support/TestTables.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <optional>

using namespace game;
using Mood = LocalGameServices::Mood;

namespace {

// A device whose store answers as it is told. Restart() ends the game and starts it again.
class PurchaseTest : public testing::Test {
protected:
    PurchaseTest() { Restart(); }

    void Restart() {
        sdk.reset();
        program.reset();
        engine::RunOptions options;
        options.Headless = true;
        options.DataFolder = folder / "data";
        program.emplace(std::move(options));
        sdk.emplace(std::make_unique<LocalGameServices>());
        sdk->Init("en", [](std::optional<SDKError>) {});
    }

    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            program->Frame();
            sdk->OnUpdate();
        }
    }

    void Pay(Mood mood, const std::string& order) {
        LocalGameServices::Behaviour().Pay = mood;
        sdk->Pay(order, "gems_small", R"({"FuncId":7,"Ext":"x"})", [this](const PayCallbackParams& answer) {
            answers += fmt::format("{}:{} ", answer.CPOrderId, answer.Error ? answer.Error->Code : 0);
        });
    }

    TempFolder folder;
    TestTables tables{{"MoneyTemplate",
                       "ID^Name^ForPart^GoogleID^AppleID^Price\nint^string^int^string^string^float\n"
                       "7^Gems^5^gems_small^^0.99\n"}};
    std::optional<engine::Program> program;
    std::optional<ZKGSDK> sdk;
    std::string answers;
};

}   // namespace

TEST_F(PurchaseTest, EachOrderIsAnsweredOnce) {
    Pay(Mood::Succeed, "a");
    Pay(Mood::Succeed, "a");   // still open
    Pay(Mood::Pend, "b");
    Pay(Mood::Fail, "c");
    Pay(Mood::StaySilent, "d");
    EXPECT_EQ(answers, "") << "never inside the call";
    Frames(3);
    EXPECT_EQ(answers, "a:0 b:-10001 c:3 ");
}

TEST_F(PurchaseTest, BeforeTheStartItFails) {
    sdk.emplace(std::make_unique<LocalGameServices>());
    ExpectLog("ZKSDK未初始化");
    Pay(Mood::Succeed, "a");
    Frames(1);
    EXPECT_EQ(answers, "a:-1 ");
}

TEST_F(PurchaseTest, MissedOrdersAreDeliveredOnceAlsoAfterARestart) {
    for (const char* order : {"a", "b", "c"}) Pay(Mood::PayLater, order);
    Frames(2);
    EXPECT_EQ(answers, "");

    Restart();
    std::string delivered;
    sdk->SetReplenishmentOrderCallback(ReplenishmentHandler::Invoke);
    ExpectLog("a paid order can't be delivered yet: 7");   // nobody sells such goods yet, so they are kept
    sdk->ReplenishmentOrder();
    Frames(5);

    Restart();
    ReplenishmentHandler::Register(5, [&](const PaidOrder& order, const OrderExtData& ext) {
        delivered += fmt::format("{}{}{:.2f} ", order.CPOrderId, ext.Ext, order.Price);
    });
    sdk->SetReplenishmentOrderCallback(ReplenishmentHandler::Invoke);
    sdk->ReplenishmentOrder();
    Frames(2);
    const size_t afterOne = delivered.size();
    Frames(1);
    EXPECT_GT(delivered.size(), afterOne) << "one a frame";
    Frames(3);
    EXPECT_EQ(delivered, "ax0.99 bx0.99 cx0.99 ");

    Restart();
    sdk->SetReplenishmentOrderCallback(ReplenishmentHandler::Invoke);
    sdk->ReplenishmentOrder();
    Frames(5);
    EXPECT_EQ(delivered, "ax0.99 bx0.99 cx0.99 ");
}
