#include "data/blocks/PvPData.h"
#include "data/items/SimDataManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/control/List.h"
#include "features/pvp/PvPManager.h"
#include "features/pvp/PvPSeasonWindows.h"
#include "features/pvp/PvPWindow.h"
#include "framework/language/Text.h"
#include "framework/time/TimeManager.h"
#include "support/GameDriver.h"
#include "tables/PvPRankCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/RewardPopWindow.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;

namespace {

enum { Gold = 100001, Diamond = 100002 };

PvPData& Data() { return GetData<PvPData>(); }
int Held(int item) { return SimDataManager::Ins().GetResItemNum(item); }

PvPPresenter& OpenAt(GameDriver& game, const char* time) {
    HideWindow<PvPPresenter>();
    TimeManager::SetSeconds(CommonTools::FormatUtc8Time(time));
    game.Step(0.2s);
    PvPPresenter& window = ShowWindow<PvPPresenter>();
    game.Step(0.6s);
    return window;
}

}   // namespace

TEST(PvP, TrophiesFallIntoBandsAndTheCityHidesTheArena) {
    GameDriver game;
    game.EnterCity();
    for (const auto& [trophies, rank] : {std::pair{0, 1}, {9, 1}, {10, 2}, {139, 6}, {140, 7}, {9999, 7}})
        EXPECT_EQ(PvPManager::FindRankCfgByTrophies(trophies)->ID, rank) << trophies;
    EXPECT_EQ(PvPManager::GetRankTrophyScope(2), std::pair(10, 24));
    EXPECT_EQ(PvPManager::GetRankTrophyScope(7), std::pair(140, 139));
    EXPECT_FALSE(CityEntries::IsShown(*CityEntries::Find("PVP")));
}

TEST(PvP, AttemptsAreCountedBoughtAndResetAtMidnightInUtc8) {
    GameDriver game;
    game.EnterCity();
    SimDataManager::Ins().ChangeResItemNum(Diamond, 10 + 15 + 20 - Held(Diamond), {});
    PvPPresenter& window = OpenAt(game, "202612262300");
    for (int attempt = 0; attempt < 5; ++attempt) game.Tap("PvPWin/btn_challeng");
    EXPECT_EQ(window.View().Part("comp_main/btn_challeng/text_times").Title(), Text("Common_LeftTime") + "0");
    EXPECT_FALSE(PvPManager::Ins().CheckRedDot());
    for (int purchase = 0; purchase < 3; ++purchase) {
        game.Tap("PvPWin/btn_challeng");
        window.View().Part("com_buyTimes/ActMain/btn_buy").FireClick();
        EXPECT_EQ(Data().PvPDayDiamondBuyCount, purchase) << "the panel is still opening";
        game.Step(0.5s);
        game.Tap("PvPWin/btn_buy");
        game.Tap("PvPWin/btn_challeng");
    }
    game.Tap("PvPWin/btn_challeng");
    EXPECT_FALSE(window.View().Part("com_buyTimes").IsVisible());
    EXPECT_EQ(Data().PvPDayChallengeCount, 8);
    EXPECT_EQ(Held(Diamond), 0);
    EXPECT_FALSE(PvPManager::Ins().BuyTimes());

    OpenAt(game, "202612262358");
    EXPECT_EQ(PvPManager::Ins().GetRemainTimes(), 0);
    OpenAt(game, "202612270001");
    EXPECT_EQ(PvPManager::Ins().GetRemainTimes(), 5);
}

TEST(PvP, BoxesAndTheSeasonRewardArePaidOncePerSeason) {
    GameDriver game;
    game.EnterCity();
    Data().TrophyNum = 24;
    PvPManager::Ins().OnWaveEnd(true);   // into the third rank
    const int gold = Held(Gold);
    PvPPresenter& window = OpenAt(game, "202612302359");
    const auto tapBox = [&](int rank) {
        auto* item = window.View().Part<engine::List>("comp_main/box_list").ItemAt(rank - 2);
        static_cast<engine::UiComponent*>(item)->Get("n0").FireClick();
    };
    for (const int rank : {3, 3, 4}) tapBox(rank);
    EXPECT_EQ(Held(Gold), gold + 1500);
    EXPECT_TRUE(window.View().BoxTip().IsVisible());
    HideWindow<RewardPopPresenter>();
    TimeManager::SetSeconds(CommonTools::FormatUtc8Time("202612310000"));
    game.Step(0.5s);
    EXPECT_FALSE(game.Find<PvPPresenter>()) << "the season is over";

    OpenAt(game, "202612310100");
    game.Tap("PvPSeasonSettlementWin/btn_mask");
    game.WaitFor<RewardPopPresenter>();
    OpenAt(game, "202612310200");
    EXPECT_EQ(Held(Gold), gold + 1500 + 3000);
    EXPECT_EQ(Data().TrophyNum, 10);
    EXPECT_EQ(Data().JoinSeasonID, 14);
    EXPECT_EQ(PvPManager::Ins().CheckBoxState(2), TaskBoxState::Available);
    EXPECT_EQ(PvPManager::Ins().CheckBoxState(3), TaskBoxState::Deficiency);
}

TEST(PvP, BeforeTheFirstSeasonNobodyJoinsOrFights) {
    GameDriver game;
    game.EnterCity();
    PvPPresenter& window = OpenAt(game, "202512300000");
    EXPECT_EQ(Data().JoinSeasonID, 0);
    EXPECT_FALSE(window.View().Part("comp_main/btn_challeng").IsEnabled());
}
