/*
 * Watches short messages come and go on screen, counting game time in steps. Each tip has its own
 * duration and a callback for its end, and reward tips appear one after another. The last test
 * counts the event that a certain message key sends to the piggy bank.
 */
#include "ui_common/dialogs/TipHudWindow.h"

#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "support/GameDriver.h"
#include "ui_common/dialogs/Tips.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

TEST(TipHud, EveryTipIsShownForItsTime) {
    GameDriver game;
    game.EnterCity();
    const auto shown = [] {
        std::string texts;
        auto& content = *GameDriver::Find<TipHudPresenter>()->View().Content();
        // Hidden children are skipped, as only visible ones are on screen.
        for (int i = 0; i < content.ChildCount(); ++i)
            if (content.ChildAt(i)->IsVisible()) texts += content.ChildAt(i)->Title() + " ";
        return texts;
    };
    std::string gone;
    const auto tell = [&](std::string text, float seconds) {
        // The callback runs after tell has returned, so it holds its own copy of the text. A time
        // of 0 selects the default duration.
        SimTools::ShowStringTipHud(Tip{.Content = text, .Time = seconds, .Callback = [&gone, text] { gone += text; }});
    };
    tell("a", 0);
    tell("a", 0);
    tell("b", 0.5f);
    game.Step(0.4s);
    EXPECT_EQ(shown(), "a a b ");   // the newest on top
    game.Step(0.2s);
    EXPECT_EQ(shown(), "a a ");
    EXPECT_EQ(gone, "b");
    tell("c", 0);
    game.Step(1.5s);
    EXPECT_EQ(shown(), "c ");
    // The short "b" went first, though it came last; both equal tips ran their own callback.
    EXPECT_EQ(gone, "baa");

    game.Step(1s);
    SimTools::ShowRewardTips({"x", "y"});
    game.Step(0.5s);
    EXPECT_EQ(shown(), "x ");
    // The second tip follows the first with a delay: missing at 0.5 seconds, there at 0.7.
    game.Step(0.2s);
    EXPECT_EQ(shown(), "x y ");
}

TEST(TipHud, TheSecondKeyDecidesWhetherThePiggyBankHearsOfIt) {
    GameDriver game;
    game.EnterCity();
    int checks = 0;
    const engine::Subscription heard = ZaveDedi::EventMgr().Add(EventConfig::PiggyBank::Check, [&] { ++checks; });
    SimTools::ShowStringTipHud("TIPS_PURCHASE_FAIL", "Notice_tips");
    EXPECT_EQ(checks, 0);
    SimTools::ShowStringTipHud("Notice_tips", "TIPS_PURCHASE_FAIL");
    EXPECT_EQ(checks, 1);
}
