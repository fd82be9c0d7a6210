#include "ui_common/reddot/RedDotManager.h"

#include "engine/core/PerRun.h"
#include "support/ExpectLog.h"
#include "support/GameDriver.h"

#include <gtest/gtest.h>

using namespace game;

TEST(RedDot, LightsWhatLiesAboveIt) {
    RedDotManager dots;
    bool hasGift = true, hasMail = false;
    RedDotNode& shop = dots.Register("Shop");
    RedDotNode& tab = dots.Register("Week", &shop, [&] { return hasMail; });
    dots.Register("17", &tab, [&] { return hasGift; });
    dots.Register("Week", &shop, [] { return true; });   // known: the first test stays
    EXPECT_FALSE(dots.IsActive("Shop"));

    dots.RefreshAll("Shop");
    EXPECT_TRUE(dots.IsActive("Shop"));
    EXPECT_TRUE(dots.IsActive("17"));   // by the last part of its key

    hasMail = true;
    hasGift = false;
    dots.Refresh("17");   // goes up as far as something changes
    EXPECT_TRUE(dots.IsActive("Shop/Week"));
    hasMail = false;
    dots.Refresh("Shop/Week");
    EXPECT_FALSE(dots.IsActive("Shop"));
    EXPECT_FALSE(dots.IsActive("Nobody"));
}

TEST(RedDot, OneThatShowsOnceStaysOffAfterItWasSeen) {
    GameDriver game;
    game.EnterCity();
    for (const ERedDotTriggerType type : {ERedDotTriggerType::Default, ERedDotTriggerType::Once}) {
        const std::string key = "News" + std::to_string(int(type));
        RedDotNode& dot = RedDotManager::Ins().Register(
            key, nullptr, [] { return true; }, "1", type);
        dot.Refresh();
        EXPECT_TRUE(dot.IsActive());
        dot.Consume();
        EXPECT_FALSE(dot.IsActive());
        dot.Refresh();
        EXPECT_EQ(dot.IsActive(), type == ERedDotTriggerType::Default);
    }
}

TEST(RedDot, AnAmbiguousNameIsReported) {
    RedDotManager dots;
    RedDotNode& a = dots.Register("A");
    RedDotNode& b = dots.Register("B");
    RedDotNode& first = dots.Register("X", &a);
    RedDotNode& second = dots.Register("X", &b);
    EXPECT_EQ(dots.FindNode("X", &b), &second);
    ExpectLog("存在多个末级 key 为 X 的红点节点");
    EXPECT_EQ(dots.FindNode("X"), &first);
    EXPECT_THROW(dots.Register("Y", nullptr, {}, "", ERedDotTriggerType::Once), std::invalid_argument);
    EXPECT_EQ(dots.FindNode("Y"), nullptr);
}
