#include "net/sdk/Reporting.h"

#include "data/analytics/TAParams.h"
#include "engine/core/event/Hooks.h"
#include "engine/storage/Files.h"
#include "net/sdk/ReplenishmentHandler.h"
#include "net/sdk/TASDK.h"
#include "support/ExpectLog.h"
#include "support/GameDriver.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

namespace {

testing::AssertionResult HoldsInOrder(const std::string& text, std::initializer_list<std::string_view> parts) {
    size_t at = 0;
    for (const std::string_view part : parts)
        if (at = text.find(part, at); at == text.npos) return testing::AssertionFailure() << part << " in " << text;
    return testing::AssertionSuccess();
}

}   // namespace

TEST(Reporting, EachChannelWritesItsOwnFile) {
    const TempFolder device;
    std::string uid;
    {
        GameDriver game(device.Path());
        game.EnterCity();
        TASDK& analytics = TASDK::Ins();
        uid = analytics.Uid();
        analytics.UserAdd("voyages", 3);
        analytics.TimeEvent("voyage");
        game.Step(2s);
        analytics.Track("voyage");
        analytics.Track("voyage", TAParams::CompleteTask{7}, "first \"one\"", false);

        PSSDK::OnLoadSceneCompleted();
        std::string ip;
        const engine::Task<> lookUp = PSSDK::GetIp("127.0.0.1", [&](const std::string& found) { ip = found; });
        game.WaitUntil([&] { return lookUp.IsDone(); }, "the address");
        EXPECT_EQ(ip, "127.0.0.1");

        for (int i = 0; i < 2; ++i) {
            ExpectLog("torn sail");
            engine::CallGuarded("the rigging", [] { throw std::runtime_error("torn sail"); });
        }
    }
    const auto read = [&](std::string name) { return *engine::ReadFile(device / ("shared/" + name + ".jsonl")); };
    EXPECT_TRUE(HoldsInOrder(read("analytics"), {R"("event":"user_add","properties":{"voyages" :3}})",
                                                 R"("event":"voyage","properties":{},"duration":2.0)",
                                                 R"({"task_id":7},"first_check_id":"first \"one\""})"}));
    EXPECT_TRUE(HoldsInOrder(read("performance"), {uid, "level_load", "Main", "level_load_completed"}));
    EXPECT_TRUE(HoldsInOrder(read("crashes"), {uid, "torn sail"}));
    EXPECT_EQ(std::ranges::count(read("crashes"), '\n'), 1);
}

TEST(ReplenishmentHandler, GoodsWithoutADeliveryAreKept) {
    constexpr int firstWeekPart = 8, firstWeekGift = 801, festivalGift = 301;
    GameDriver game;
    game.EnterCity();
    ASSERT_TRUE(ReplenishmentHandler::CanDeliver(firstWeekGift));
    ReplenishmentHandler::UnRegister(firstWeekPart);
    EXPECT_FALSE(ReplenishmentHandler::CanDeliver(firstWeekGift));
    EXPECT_TRUE(ReplenishmentHandler::CanDeliver(festivalGift));
    ReplenishmentHandler::Clear();
    EXPECT_FALSE(ReplenishmentHandler::CanDeliver(festivalGift));
}
