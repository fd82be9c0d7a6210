#include "data/blocks/ActiveFindTreasureData.h"
#include "data/blocks/ActiveSeasonPassData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/ui/package/UiPackage.h"
#include "features/activity/ActivityHubWindows.h"
#include "features/activity/Festival.h"
#include "features/activity/OperationActivityManager.h"
#include "features/activity/gift/EndlessGiftTools.h"
#include "features/activity/gift/EndlessGiftWindow.h"
#include "features/activity/pass/ActiveSeasonPassTools.h"
#include "features/activity/treasure/ActiveFindTreasureTool.h"
#include "framework/ui/WindowKit.h"
#include "support/ExpectLog.h"
#include "tables/ActiveCenterCfg.h"
#include "tables/ActiveTemplate02Cfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/CityWindow.h"

#include <set>

using namespace game;
using namespace std::chrono_literals;
using enum EActivityType;

namespace {

using ActivitySchedule = Festival;
using ActivityHubs = Festival;

OperationActivityManager& Activities() { return OperationActivityManager::Ins(); }
int OpenRow(EActivityType type) { return GetData<OperationActivityData>().ActivityDatas->Get(int(type)).ActivityId; }
engine::UiObject* CityButton(int groupId) {
    return GetWindow<CityPresenter>()->GetBtnByName(OperationActivityManager::GetSystemName(groupId));
}

const std::string columns =
    "ID^RoundID^ActiveType^Time^Duration^NeedTrophy^RegisterDuration^Position^CountDown^ActiveIcon^GroupPara\n"
    "int^int^int^string^int^int^int^int^int^string^string[]\n";

}   // namespace

TEST_F(ActivitySchedule, EveryDayUntilTheEndOf2037HasATopActivityAndNoTwoOfATypeOverlap) {
    Start(spring);
    constexpr int64_t firstDay = 1'767'196'800, newYear2038 = 2'145'916'800;
    struct Period {
        const ActiveCenterCfg* Row;
        int64_t Start, End;
    };
    std::vector<Period> periods;
    for (const ActiveCenterCfg& row : AllRows<ActiveCenterCfg>()) {
        const int64_t start = OperationActivityManager::GetStartTimeByID(row.ID);
        periods.push_back({&row, start, start + row.Duration * day});
        EXPECT_EQ((start - firstDay) % day, 0) << row.ID << " begins within a day, which this walk would not see";
        EXPECT_LE(periods.back().End, INT32_MAX) << row.ID;
        EXPECT_EQ(std::ranges::count(row.EndDeleteItem, int(Shovel)), 0) << row.ID;
    }
    for (int64_t now = firstDay; now < newYear2038; now += day) {
        std::set<int> types, atTheTop;
        for (const auto& [row, start, end] : periods) {
            if (now < start || now >= end) continue;
            ASSERT_TRUE(types.insert(row->ActiveType).second) << row->ID << " overlaps another";
            const int group = OperationActivityManager::GroupIdOf(*row);
            if (row->Position == int(ActivePosition::Up)) atTheTop.insert(group != 0 ? group : row->ID);
        }
        ASSERT_EQ(atTheTop.size(), 1u) << "on day " << (now - firstDay) / day;
    }
}

// The packer checks that every round has rows. This plays one turn of the calendar, and the last day of 2037.
TEST_F(ActivitySchedule, EveryThemeOpensWithItsOwnWindowAndContent) {
    Start(spring);
    std::set<std::string> seen, all;
    for (const int64_t now : {spring, spring + 14 * day, pirate, ghost, ghost + 7 * day, int64_t(2'145'916'800 - 60)}) {
        SetNow(now);
        Activities().UpdateAllOperationActivites();
        EXPECT_TRUE(GetWindow<CityPresenter>()->View().Part("Btn_Active").IsVisible());
        for (const auto& [type, window] : {std::pair(ActiveFindTreasure, "ActiveFindTreasure"),
                                           {SeasonPass, "ActiveSeasonPass"},
                                           {EndlessGift, "EndlessGift"}}) {
            const std::string ui = Activities().GetActivityInfo(type).ActiveUI;
            if (ui.empty() || !seen.insert(ui).second) continue;
            Activities().EnterActivityWithType(type);
            game->Step(0.1s);
            BasePersenter* open = ZaveDedi::UIMgr().GetWindowWithName(window);
            ASSERT_TRUE(open) << ui;
            EXPECT_EQ(open->View().PackageName(), ui + "Win");
            EXPECT_GT(open->View().Part<engine::List>(type == EndlessGift ? "action/list" : "list").Count(), 0) << ui;
            open->Close();
        }
        game->Step(1.2s);   // closed windows are destroyed
    }
    for (const ActiveCenterCfg& row : AllRows<ActiveCenterCfg>()) all.emplace(row.ActiveUI);
    EXPECT_EQ(seen, all);
}

TEST_F(ActivitySchedule, ARowIsOpenFromItsStartToItsEndForPlayersWhoQualify) {
    Start(spring - 2 * day);
    UseTables({{"ActiveCenter", columns + "1^1^9^202611120000^7^0^0\n2^1^9^202611120000^7^200^0\n"
                                          "3^1^9^202611120000^7^201^0\n4^1^9^202611120000^7^0^3\n5^1^9^soon^7^0^0\n"}});
    const int64_t senior = PlayerManager::Ins().GetRegistTimestamp() + 3 * day;
    const struct {
        int Row;
        int64_t Now;
        bool IsOpen;
    } cases[] = {{1, spring - 1, false},       {1, spring, true}, {1, spring + 7 * day - 1, true},
                 {1, spring + 7 * day, false}, {2, spring, true}, {3, spring, false},
                 {4, senior - 1, false},       {4, senior, true}, {5, spring, false}};
    ExpectLog("expected a time");
    for (const auto& [row, now, isOpen] : cases) {
        SetNow(now);
        const auto end = OperationActivityManager::CalActivityLoop(GetRow<ActiveCenterCfg>(row));
        EXPECT_EQ(end, isOpen ? std::optional(spring + 7 * day) : std::nullopt) << row << " at " << now - spring;
    }
}

TEST_F(ActivitySchedule, AStoredActivityWhoseRowIsGoneOrChangedMakesWayForTheNext) {
    Start(pirate);
    EndlessGiftPresenter::GetRewardSuccess(GetRow<ShopGiftPackCfg>(1201));
    const auto row = [](int id, const char* rest) { return std::to_string(id) + "^" + rest + "\n"; };
    UseTables({{"ActiveCenter", columns + row(OpenRow(SeasonPass), "2^9^202612030000^7") +   // another type
                                    row(OpenRow(ActiveFindTreasure), "2^1007^^7^0^1") +      // no date
                                    "11^1^1003^202612030000^7\n12^1^1007^202612030000^7\n"
                                    "13^12^1002^202612030000^7\n14^11^1002^202612030000^7\n"}});
    ExpectLog("14和13活动时间重叠");
    Activities().UpdateAllOperationActivites();
    EXPECT_EQ(OpenRow(SeasonPass), 11);
    EXPECT_EQ(OpenRow(ActiveFindTreasure), 12);
    EXPECT_EQ(OpenRow(EndlessGift), 13);
    EXPECT_EQ(EndlessGiftTools::GetGiftEndlessStall(), 1);
    EXPECT_TRUE(EndlessGiftTools::CheckCanBuy(1201, false));
}

TEST_F(ActivitySchedule, ARowWithNewDatesBeginsAnew) {
    for (const bool hasSeenTheEnd : {false, true}) {
        Start(spring);
        UseTables({{"ActiveCenter", columns + "1^1^1003^202611120000^7^0^0\n"}});
        Activities().UpdateAllOperationActivites();
        GetData<ActiveSeasonPassData>().SeasonCurLv = 9;
        SetNow(spring + 20 * day);
        if (hasSeenTheEnd) Activities().UpdateAllOperationActivites();
        UseTables({{"ActiveCenter", columns + "1^1^1003^202612020000^7^0^0\n"}});
        Activities().UpdateAllOperationActivites();
        EXPECT_EQ(OpenRow(SeasonPass), 1);
        EXPECT_EQ(GetData<ActiveSeasonPassData>().SeasonCurLv, 1) << hasSeenTheEnd;
    }
}

TEST_F(ActivitySchedule, CityButtonsCountByTheClockAndLeaveAtTheirEnd) {
    Start(spring);
    UseTables({{"ActiveCenter", columns + "20^1^7^202611120000^1^0^0^1^1^coin\n21^1^8^202611120000^1^0^0^2^0^coin\n"
                                          "22^1^9^202611120000^1^0^0^0^1^coin\n"}});
    SetNow(spring + day - 100);
    Activities().UpdateAllOperationActivites();
    for (int i = 0; i < 20; ++i) CityEntries::RefreshAll();
    ASSERT_TRUE(CityButton(20) && CityButton(21));
    EXPECT_EQ(CityButton(20)->Title(), "00:01:40");
    EXPECT_EQ(CityButton(21)->Title(), "");
    EXPECT_FALSE(CityButton(22));
    EXPECT_FALSE(GetWindow<CityPresenter>()->View().Part("Btn_Active").IsVisible());

    SetNow(spring + day);
    game->Step(1.1s);
    EXPECT_FALSE(CityButton(20) || CityButton(21));
    EXPECT_TRUE(Activities().IsActivityOpen(EActivityType(7)));
}

// The next period is the same festival again, with the same rounds and ids.
TEST_F(ActivitySchedule, APeriodLeavesNothingButShovelsAndTheCountOfDraws) {
    for (const bool isAway : {false, true}) {
        const int64_t start = pirate + (isAway ? 63 * day : 0);
        if (!isAway) Start(start);
        Give(Shovel, 47 - Count(Shovel));
        Give(Stamp, 350);
        for (int i = 0; i < 4; ++i) ActiveFindTreasureTool::Draw(FindTreasureDrawNum::Ten);
        ASSERT_TRUE(ActiveFindTreasureTool::ClaimStage(0));
        ActiveSeasonPassTools::BuySeasonPass(SeasonPassLevel::SeasonPassBase);
        ActiveSeasonPassTools::ReceiveReward(1, SeasonPassLevel::SeasonPassFree);
        EndlessGiftPresenter::GetRewardSuccess(GetRow<ShopGiftPackCfg>(1201));
        Activities().EnterActivityWithType(ActiveFindTreasure);
        game->Step(0.2s);

        if (isAway) {
            Start(start + 63 * day);
        } else {
            SetNow(start + 21 * day);
            game->Step(0.2s);
            const BaseView& hunt = ZaveDedi::UIMgr().GetWindowWithName("ActiveFindTreasure")->View();
            EXPECT_EQ(hunt.Part("text_time").Title(), "Ended");
            ComeBackAt(start + 63 * day);
        }
        EXPECT_EQ(Count(Shovel), 7);
        EXPECT_EQ(GetData<ActiveFindTreasureData>().TotalTimes.Get(), isAway ? 80 : 40);
        EXPECT_EQ(GetData<ActiveFindTreasureData>().GameLoop.Get(), 0);
        EXPECT_TRUE(GetData<ActiveFindTreasureData>().ProgressReward->empty());
        for (const auto& [number, row] : ActiveFindTreasureTool::TreasureBlocks())
            for (const Block& cell : row) {
                EXPECT_EQ(cell.ObtainedTimes, 0);
                EXPECT_EQ(cell.GameLoop, ActiveFindTreasureTool::CurActiveTemplateCfg()->GameLoopID[0]);
            }
        EXPECT_EQ(Count(Stamp), 0);
        EXPECT_EQ(GetData<ActiveSeasonPassData>().SeasonCurLv.Get(), 1);
        EXPECT_FALSE(ActiveSeasonPassTools::CheckSeasonBuy(SeasonPassLevel::SeasonPassBase));
        EXPECT_EQ(ActiveSeasonPassTools::GetCanReceive().size(), 1u);
        EXPECT_EQ(EndlessGiftTools::GetGiftEndlessStall(), 1);
        EXPECT_TRUE(EndlessGiftTools::CheckCanBuy(1201, false));
    }
}

TEST_F(ActivityHubs, TheTabBarSwitchesBetweenItsActivitiesAndClosesThem) {
    Start(spring);
    TapSettled("CityWin/Btn_Active");
    EXPECT_TRUE(IsOpen("ActiveFindTreasure"));
    auto& tabs = GetWindow<ActiveTagPresenter>()->View().Part<engine::List>("list");
    const auto passHasDot = [&] {
        return static_cast<engine::UiComponent*>(tabs.ItemAt(1))->GetController("state").Index();
    };
    EXPECT_TRUE(passHasDot());

    Give(Shovel, 1);
    TapSettled("ActiveFindTreasure_SpringWin/btn_start_1times");
    game->Tap("ActiveTag_GroupWin/list/1");
    game->Tap("ActiveTag_GroupWin/btn_return");
    EXPECT_TRUE(IsOpen("ActiveTag") && IsOpen("ActiveFindTreasure")) << "the bar took a tap during a draw";
    CloseRewards();

    game->Tap("ActiveTag_GroupWin/list/1");
    TapSettled("ActiveSeasonPass_SpringWin/btn_getAll");
    EXPECT_FALSE(IsOpen("ActiveFindTreasure"));
    EXPECT_FALSE(passHasDot());
    EXPECT_FALSE(HasDot("City/Btn_Active", "status"));
    CloseRewards();
    TapSettled("ActiveTag_GroupWin/btn_return");
    EXPECT_FALSE(IsOpen("ActiveTag") || IsOpen("ActiveSeasonPass"));
}

TEST_F(ActivityHubs, TheFairgroundFollowsDotsAndEndsAndMakesWayForTheShop) {
    Start(pirate + 12 * day);
    TapSettled("CityWin/Btn_Active");
    TapSettled("ActiveSum_PirateWin/btn_2");
    EXPECT_FALSE(IsOpen("EndlessGift")) << "it has ended";
    EXPECT_TRUE(HasDot("ActiveSum/btn_1", "state") && HasDot("City/Btn_Active", "status"));

    SetNow(pirate + 14 * day);
    game->Step(1.1s);
    EXPECT_FALSE(HasDot("ActiveSum/btn_1", "state") || HasDot("City/Btn_Active", "status"));
    EXPECT_TRUE(GetWindow<ActiveSumPresenter>()->View().Part("btn_1/text_end").IsVisible());

    game->Tap("ActiveSum_PirateWin/btn_0");
    TapSettled("ActiveFindTreasure_PirateWin/ResBar/Btn_Coin");
    EXPECT_TRUE(IsOpen("Shop"));
    EXPECT_FALSE(IsOpen("ActiveSum") || IsOpen("ActiveFindTreasure"));
}
