#include "battle/flow/MainBattle.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "features/shop/ADTool.h"
#include "features/shop/cards/MonthCardWindows.h"
#include "framework/ZaveDedi.h"
#include "framework/language/Text.h"
#include "framework/time/TimeManager.h"
#include "support/RoadDriver.h"
#include "support/TempFolder.h"
#include "tables/MonthlyCardCfg.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/rewards/RewardPopWindow.h"

#include <gtest/gtest.h>

using namespace game;
using namespace game::MonthCardTool;
using namespace std::chrono_literals;
using enum MonthCardType;
using enum MonthCardDurationType;

namespace {

constexpr int64_t day = 86400;
constexpr int dailyDiamonds = 40;

PlayerDB& Player() { return GetData<PlayerDB>(); }
int Diamonds() { return SimDataManager::Ins().GetResItemNum(100002); }
int64_t Now() { return TimeManager::GetCurSeconds(); }
bool HasButton(const char* id) { return CityEntries::IsShown(*CityEntries::Find(id)); }

// A button moves while its window pops up.
void TapSettled(GameDriver& game, const std::string& path) {
    game.Step(0.6s);
    game.Tap(path);
}

}   // namespace

TEST(MonthCards, DaysAreDueUntilTheDayBeforeAnExpiredDeadline) {
    GameDriver game;
    game.EnterCity();
    struct Case {
        int PaidDaysAgo, EndsInDays, Due;
    };
    for (const Case each : {Case{0, 7, 0}, {2, 5, 2}, {9, -2, 6}, {3, -3, 0}, {-1, 5, 0}}) {
        Player().LastDiamondMonthCardReceiveTime = Now() - each.PaidDaysAgo * day;
        Player().DiamondMonthCardDeadline = Now() + each.EndsInDays * day;
        EXPECT_EQ(CheckMonthCardCanReceive(), each.Due) << each.PaidDaysAgo;
        const int before = Diamonds();
        AddMonthCard(Diamond, Week);
        EXPECT_EQ(Diamonds() - before,
                  (each.Due + (each.EndsInDays < 0)) * dailyDiamonds + GetCardCfg(Diamond, Week).BuyReward[1]);
        EXPECT_EQ(GetDeadline(Diamond), Now() + (std::max(0, each.EndsInDays) + 7) * day);
        EXPECT_EQ(CheckMonthCardCanReceive(), 0);
    }

    const int64_t midnight = engine::NextMidnight(Now(), engine::Utc8) - day;
    for (const int early : {0, 1}) {
        Player().LastDiamondMonthCardReceiveTime = midnight - early;
        EXPECT_EQ(CheckMonthCardCanReceive(), early);
    }

    SimDataManager::Ins().ChangeResItemNum(103305, 1, {});
    SimDataManager::Ins().ChangeResItemNum(103302, 2, {});
    EXPECT_EQ(GetDeadline(AD), ForeverDeadline);
    EXPECT_EQ(GetDeadline(Diamond), ForeverDeadline);
}

TEST(MonthCards, TheRewardWindowPaysWhatItShowsAndNoDayTwice) {
    GameDriver game;
    game.EnterCity();
    const int64_t noon = engine::NextMidnight(Now(), engine::Utc8) + day / 2;
    struct Case {
        int64_t CardEndsAfter, WaitsFor;
        int DueAfterwards;
    };
    for (const Case each : {Case{day, 60, 0}, {60, 120, 0}, {day, day * 3 / 4, 1}}) {
        TimeManager::SetSeconds(noon);
        Player().LastDiamondMonthCardReceiveTime = noon - 2 * day;
        Player().DiamondMonthCardDeadline = noon + each.CardEndsAfter;
        ShowWindow<MonthCardRewardPresenter>(CheckMonthCardCanReceive());
        game.Step(0.5s);
        TimeManager::SetSeconds(noon + each.WaitsFor);
        const int before = Diamonds();
        TapSettled(game, "MonthCardRewardWin/btn_receive");
        game.Step(0.2s);
        EXPECT_EQ(Diamonds(), before + 2 * dailyDiamonds) << each.WaitsFor;
        EXPECT_EQ(CheckMonthCardCanReceive(), each.DueAfterwards) << each.WaitsFor;
    }

    ShowWindow<MonthCardRewardPresenter>(CheckMonthCardCanReceive());
    game.Step(0.5s);
    CardSalePresenter::Delivery(Diamond, {.Ext = "101"});
    EXPECT_FALSE(game.Find<MonthCardRewardPresenter>()) << "a late order has paid its day";
}

TEST(MonthCards, AreOfferedOnceAndPayOnTheWayHome) {
    const TempFolder device;
    int diamonds = 0;
    {
        GameDriver game(device.Path());
        game.EnterCity();
        EXPECT_FALSE(HasButton("MonthCard"));
        Player().Lv = 6;
    }
    {
        GameDriver game(device.Path());
        game.EnterCity();
        EXPECT_TRUE(HasButton("MonthCard"));
        TapSettled(game, "FirstChargeWin/btn_close");
        TapSettled(game, "MonthCardWin/btn_month/btn");
        TapSettled(game, "KitPayWin/btn_buy");
        game.Step(1s);
        game.Tap(20, 300);
        TapSettled(game, "MonthCardWin/btn_close");
        TapSettled(game, "AdMonthCardWin/btn_close");
        game.Step(0.5s);
        EXPECT_TRUE(!HasButton("MonthCard") && HasButton("MonthCardMark") && HasButton("AdMonthCard"));
        Player().LastDiamondMonthCardReceiveTime = Now() - 3 * day;
        diamonds = Diamonds();
    }
    GameDriver game(device.Path());
    game.EnterCity();
    TapSettled(game, "MonthCardRewardWin/btn_receive");
    game.Step(1s);
    EXPECT_EQ(Diamonds(), diamonds + 3 * dailyDiamonds);
    EXPECT_EQ(CheckMonthCardCanReceive(), 0);

    const CityPresenter& city = *game.Find<CityPresenter>();
    EXPECT_TRUE(city.GetBtnByName("MonthCardMark") && !city.GetBtnByName("MonthCard"));
    Player().DiamondMonthCardDeadline = Now() + 1;
    game.Step(4s);
    EXPECT_TRUE(!city.GetBtnByName("MonthCardMark") && city.GetBtnByName("MonthCard")) << "it ran out meanwhile";
}

TEST(MonthCards, TheAdFreeCardPaysTheWaitingVideoAndAddsTrophies) {
    RoadDriver game;
    game.EnterCity();
    EXPECT_FALSE(TakeExtraCup());
    int paid = 0;
    ADTool::CheckOrShowAdConfirmDialog("", [&] { ++paid; });
    TapSettled(game, "ADWin/btn_ad");
    TapSettled(game, "AdMonthCardWin/btn_week/btn");
    TapSettled(game, "KitPayWin/btn_buy");
    game.Step(1s);
    game.Tap(20, 300);
    TapSettled(game, "AdMonthCardWin/btn_close");
    game.Step(0.5s);
    EXPECT_EQ(paid, 1);

    game.SailOut();
    game.Battle().Surrender(battle::ECamp::Opponent);
    game.ReadTheReport();
    EXPECT_GE(game.Battle().CupChange, 45);
    EXPECT_EQ(RoadDriver::TextOf("Settlement", "lab_vip_win"), Text("R7_Battle_Tip14", 4, 5));
    for (int use = 2; use <= 6; ++use) EXPECT_EQ(TakeExtraCup(), use <= 5);
    Player().LastExtraCupReceiveTime = Now() - day;
    EXPECT_TRUE(TakeExtraCup());
    Player().LastFailedCupProtectTime = Now() + day;
    EXPECT_FALSE(TakeFailedCupProtect()) << "the clock was set back";
}

TEST(MonthCards, TheExchangeTakesItsPriceOnce) {
    GameDriver game;
    game.EnterCity();
    SimDataManager::Ins().ChangeResItemNum(100002, 499 - Diamonds(), {});
    ShowWindow<MonthCardExchangePresenter>();
    TapSettled(game, "MonthCardExchangeWin/btn_receive");
    TapSettled(game, "ResLackPopWin/btn_close");
    EXPECT_FALSE(IsMonthCardValid(Diamond));
    SimDataManager::Ins().ChangeResItemNum(100002, 1, {});
    TapSettled(game, "MonthCardExchangeWin/btn_receive");
    game.Step(0.2s);
    EXPECT_EQ(Diamonds(), dailyDiamonds);
    EXPECT_NEAR(double(GetDeadline(Diamond) - Now()), 7 * day, 5);
}

TEST(MonthCards, TheTradeMarkIsOffUntilItIsAskedFor) {
    GameDriver game;
    game.EnterCity();
    ShowWindow<MonthCardPresenter>();
    game.Step(0.5s);
    CardSaleView& view = GetWindow<MonthCardPresenter>()->View();
    EXPECT_FALSE(view.Part("action/dot").IsShown());
    view.SetExchangeRedPoint(true);
    EXPECT_TRUE(view.Part("action/dot").IsShown());
}
