#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "framework/time/TimeManager.h"
#include "net/sdk/ISSDK.h"
#include "net/sdk/TASDK.h"
#include "support/GameDriver.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

namespace {

struct Viewer final : IIsRewardedVideo {
    explicit Viewer(std::string& seen) : notes(seen) {}
    void OnRewardedVideoAdOpened() override { notes += "opened "; }
    void OnRewardedVideoAdClosed() override { notes += "closed "; }
    void OnRewardedVideoAdRewarded(const std::string&, const std::string&, int, bool isVip) override {
        notes += isVip ? "vip " : "rewarded ";
    }
    void OnRewardedVideoAdClicked(const std::string&, const std::string&, int) override { notes += "clicked "; }
    void OnRewardedVideoAvailabilityChanged(bool isAvailable) override { notes += isAvailable ? "ready " : "none "; }
    void OnRewardedVideoAdShowFailed(int, const std::string&) override { notes += "failed "; }

    std::string& notes;
};

}   // namespace

TEST(RewardedVideo, EachRequestGetsItsOwnAnswersInOrder) {
    GameDriver game;
    game.EnterCity();
    std::string first, second, third, fourth;
    const auto show = [](std::string& notes) {
        return ISSDK::Ins().ShowRewardedVideo("DefaultRewardedVideo", std::make_shared<Viewer>(notes));
    };
    ISSDK::Behaviour() = ISSDK::Mood::Reward;
    EXPECT_TRUE(show(first));
    ISSDK::Behaviour() = ISSDK::Mood::Fail;
    EXPECT_TRUE(show(second));
    ISSDK::Behaviour() = ISSDK::Mood::NoVideo;
    EXPECT_FALSE(show(third));
    EXPECT_EQ(first, "");
    game.Step(0.1s);
    EXPECT_EQ(first, "ready opened rewarded closed ");
    EXPECT_EQ(second, "failed ");
    EXPECT_EQ(GetData<PlayerDB>().WatchAdvertisementTimes, 1);

    // The stand-in plays for some seconds; who skips it gets nothing.
    ISSDK::Behaviour() = ISSDK::Mood::Play;
    show(third);
    EXPECT_FALSE(show(fourth)) << "one at a time";
    game.Tap("KitVideoWin/ship");
    game.Step(7s);
    EXPECT_EQ(third, "none ready opened clicked rewarded closed ");
    show(fourth);
    game.Tap("KitVideoWin/btn_skip");
    game.Step(1s);
    EXPECT_EQ(fourth, "opened closed ");

    GetData<PlayerDB>().AdMonthCardDeadline = TimeManager::GetCurSeconds() + 10;
    fourth.clear();
    show(fourth);
    EXPECT_EQ(fourth, "opened vip closed ");
}

TEST(Analytics, TextsAreEscaped) {
    EXPECT_EQ(TASDK::OneJson("cid", 1), "{\"cid\" :1}");
    EXPECT_EQ(TASDK::OneJson("is_vip", "False"), "{\"is_vip\" :\"False\"}");
    EXPECT_EQ(TASDK::OneJson("ad_tag", "a\"}"), "{\"ad_tag\" :\"a\\\"}\"}");
}
