#include "data/blocks/ActiveSeasonPassData.h"
#include "data/blocks/BillData.h"
#include "data/blocks/EndlessGiftData.h"
#include "data/save/LocalDataManager.h"
#include "features/activity/Festival.h"
#include "features/activity/OperationActivityManager.h"
#include "features/activity/gift/EndlessGiftTools.h"
#include "features/activity/gift/EndlessGiftWindow.h"
#include "features/activity/pass/ActiveSeasonPassWindow.h"
#include "features/activity/treasure/ActiveFindTreasureTool.h"
#include "features/task/TaskManager.h"
#include "features/task/TaskTool.h"
#include "framework/ui/WindowKit.h"
#include "net/sdk/LocalGameServices.h"
#include "support/ExpectLog.h"
#include "tables/SeasonPassCfg.h"
#include "tables/ShopGiftPackCfg.h"
#include "ui_common/city/CityEntries.h"

using namespace game;
using namespace std::chrono_literals;
using enum SeasonPassLevel;

namespace {

using FestivalPass = Festival;
using EndlessGift = Festival;

OperationActivityManager& Activities() { return OperationActivityManager::Ins(); }
int PassLevel() { return GetData<ActiveSeasonPassData>().SeasonCurLv.Get(); }
int Stall() { return EndlessGiftTools::GetGiftEndlessStall(); }

std::string PassEntry() {
    return OperationActivityManager::GetSystemName(Activities().GetGroupIdWithType(EActivityType::SeasonPass));
}
bool PassHasDot() { return CityEntries::StateOf(PassEntry()) == BtnState::ShowRedPonit; }

// The diamonds on these tracks of the running pass, up to a level.
int DiamondsUpTo(int level, std::initializer_list<CfgArray<CfgArray<int>> SeasonPassCfg::*> tracks) {
    int sum = 0;
    for (const auto& [number, row] : ActiveSeasonPassTools::GetCurSeasonCfgs())
        for (const auto track : tracks)
            for (const CfgArray<int>& reward : row->*track)
                sum += number <= level && reward[0] == 100002 ? reward[1] : 0;
    return sum;
}

}   // namespace

TEST_F(FestivalPass, StampsRaiseTheLevelAndEachRewardIsTakenOnce) {
    Start(ghost);
    const std::string window = "ActiveSeasonPass_GhostWin/";
    const int gold = Count(Gold), diamonds = Count(Diamond);
    CityEntries::Open(PassEntry());
    TapSettled(window + "list/1/list_0/0");
    TapSettled(window + "list/0/list_1/0");
    EXPECT_FALSE(IsOpen("RewardPop")) << "a level that is not reached, or a track that is not bought";
    for (int tap = 0; tap < 2; ++tap) {
        game->Tap(window + "list/0/list_0/0");
        if (tap == 0) CloseRewards();
        EXPECT_EQ(Count(Gold), gold + GetRow<SeasonPassCfg>("3_1").Free[0][1]);
    }
    EXPECT_FALSE(PassHasDot());

    Give(Stamp, 99);
    EXPECT_FALSE(PassHasDot());
    Give(Stamp, 331);
    EXPECT_EQ(PassLevel(), 5);
    EXPECT_EQ(Count(Stamp), 30);
    EXPECT_TRUE(PassHasDot());
    EXPECT_EQ(RoadDriver::TextOf("ActiveSeasonPass", "probar/text_value"), "30/100");
    game->Tap(window + "btn_getAll");
    CloseRewards();
    EXPECT_FALSE(PassHasDot());

    LocalGameServices::Behaviour().Pay = LocalGameServices::Mood::Succeed;
    game->Tap(window + "btn_third");
    game->WaitUntil(PassHasDot, "the royal track");
    for (const auto& [lock, isLocked] : {std::pair("lock_second", true), {"lock_third", false}})
        EXPECT_EQ(GetWindow<ActiveSeasonPassPresenter>()->View().Part(lock).IsVisible(), isLocked);
    TapSettled(window + "btn_getAll");
    CloseRewards();
    TapSettled(window + "btn_getAll");
    EXPECT_FALSE(IsOpen("RewardPop"));
    EXPECT_EQ(Count(Diamond), diamonds + DiamondsUpTo(5, {&SeasonPassCfg::Free, &SeasonPassCfg::Advanced}));

    Give(Stamp, 5000);
    EXPECT_EQ(PassLevel(), 20);
    EXPECT_EQ(Count(Stamp), 5030 - 1500);
}

TEST_F(FestivalPass, AnEndedPassSellsNothingAndALateOrderWaitsForTheNext) {
    Start(ghost + 13 * day);
    CityEntries::Open(PassEntry());
    LocalGameServices::Behaviour().Pay = LocalGameServices::Mood::PayLater;
    TapSettled("ActiveSeasonPass_GhostWin/btn_second");
    SetNow(ghost + 14 * day);
    GetWindow<ActiveSeasonPassPresenter>()->OnBuyClick(SeasonPassPremium);
    EXPECT_EQ(GetData<BillData>().Orders->size(), 1u);
    Give(Stamp, 100);
    EXPECT_EQ(PassLevel(), 1);

    for (const int now : {15, 16}) {
        Start(ghost + now * day);
        game->Step(0.5s);
        EXPECT_FALSE(ActiveSeasonPassTools::CheckSeasonBuy(SeasonPassBase));
        EXPECT_EQ(IsOpen("ConfirmDialog"), now == 15) << "it says once that the pass comes later";
    }
    const int64_t paidAt = GetData<BillData>().Orders->Values().back().DealTimestamp;
    Give(Stamp, 200);
    Start(ghost + 21 * day);
    game->Step(0.5s);
    EXPECT_EQ(GetData<BillData>().Orders->Values().back().DealTimestamp, paidAt);
    EXPECT_TRUE(ActiveSeasonPassTools::CheckSeasonBuy(SeasonPassBase));
    EXPECT_EQ(PassLevel(), 3) << "stamps from between two passes count for the second";
}

TEST_F(FestivalPass, TakesNoMoneyAfterItsEndAndKeepsWhatWasPaidJustBefore) {
    Start(ghost + 14 * day - 60);
    CityEntries::Open(PassEntry());
    TapSettled("ActiveSeasonPass_GhostWin/btn_second");
    EXPECT_TRUE(IsOpen("KitPay"));
    LocalGameServices::Behaviour().Pay = LocalGameServices::Mood::Succeed;
    GetWindow<ActiveSeasonPassPresenter>()->OnBuyClick(SeasonPassPremium);
    SetNow(ghost + 14 * day);
    game->Step(0.2s);
    EXPECT_FALSE(IsOpen("KitPay"));
    EXPECT_TRUE(IsOpen("ConfirmDialog")) << "it says that the second one comes later";
    Start(ghost + 21 * day);
    game->Step(0.5s);
    EXPECT_FALSE(ActiveSeasonPassTools::CheckSeasonBuy(SeasonPassBase));
    EXPECT_TRUE(ActiveSeasonPassTools::CheckSeasonBuy(SeasonPassPremium));
}

TEST_F(FestivalPass, APassWithoutRowsIsLocked) {
    Start(spring + 15 * day);
    UseTables({{"SeasonPass", "ID^SeasonId\nstring^int\nother^9\n"}});
    ExpectLog("没有找到赛季配置:2");
    ComeBackAt(pirate);
    Give(Stamp, 500);
    EXPECT_EQ(Count(Stamp), 500);
    EXPECT_EQ(ActiveSeasonPassTools::CheckSeasonBtnState(), BtnState::Lock);
    EXPECT_FALSE(ActiveSeasonPassPresenter::Delivery({15, "15"}));
    Activities().EnterActivityWithType(EActivityType::SeasonPass);
    game->Step(0.2s);
    EXPECT_FALSE(IsOpen("ActiveSeasonPass"));
}

// From the end of one pass to the end of the next. The tasks' own tests show that the points cost no money.
TEST_F(FestivalPass, TheDailyBoxesAloneFillThePassAndPayForSeveralRoundsOfDigging) {
    constexpr int dailyPoints = 100005;
    Start(spring + 14 * day + day / 2);
    for (int today = 0; today < 21; ++today) {
        SetNow(spring + (14 + today) * day + day / 2);
        Activities().UpdateAllOperationActivites();
        const std::vector<TaskBox> boxes = TaskTool::GetActivityRewards(SubTaskType::DailyTask);
        Give(dailyPoints, boxes.back().Activity);
        for (size_t box = 0; box < boxes.size(); ++box)
            TaskManager::Ins().GetPeriodicReward(SubTaskType::DailyTask, {}, int(box), {}, {});
    }
    EXPECT_EQ(PassLevel(), int(ActiveSeasonPassTools::GetCurSeasonCfgs().size()));
    while (Count(Shovel) >= 10) ASSERT_FALSE(ActiveFindTreasureTool::Draw(FindTreasureDrawNum::Ten).empty());
    EXPECT_TRUE(ActiveFindTreasureTool::ClaimStage(2));
}

TEST_F(EndlessGift, APlayerWalksTheChainUpToItsFirstPrice) {
    Start(spring + 15 * day);
    const auto button = [](int cell) { return fmt::format("ActiveEndlessGift_SpringWin/action/list/{}/btn", cell); };
    const int gold = Count(Gold), diamonds = Count(Diamond);
    TapSettled("CityWin/Btn_Active");
    TapSettled(button(1));
    EXPECT_EQ(Stall(), 1) << "the second gift is locked";
    for (const int cell : {0, 1, 3}) {
        TapSettled(button(cell));
        CloseRewards();
        game->Tap(button(cell));
        EXPECT_TRUE(HasDot("City/Btn_Active", "status"));
    }
    EXPECT_EQ(Stall(), 4);

    for (const bool watches : {false, true}) {
        TapSettled(button(2));
        TapSettled("ADWin/btn_submit");
        if (watches)
            CloseRewards();
        else
            game->Tap("KitVideoWin/btn_skip");
        game->Step(0.3s);
        EXPECT_EQ(Stall(), watches ? 5 : 4);
    }
    TapSettled(button(4));
    CloseRewards();
    EXPECT_FALSE(HasDot("City/Btn_Active", "status"));
    EXPECT_EQ(Count(Gold), gold + 200);
    EXPECT_EQ(Count(Diamond), diamonds + 30);
    EXPECT_EQ(Count(Shovel), 3);
}

TEST_F(EndlessGift, ALateOrderIsPaidButMovesOnlyItsOwnChainAndOnlyOnce) {
    Start(pirate);
    const int diamonds = Count(Diamond);
    // The second is for the sixth step, and from the festival's last visit.
    for (const auto& [gift, reached, next] :
         {std::tuple("1106", 1, 1), {"1206", 1, 1}, {"1206", 6, 7}, {"1206", 7, 7}}) {
        GetData<EndlessGiftData>().Stall = reached;
        EXPECT_TRUE(EndlessGiftPresenter::Delivery({301, gift}));
        EXPECT_EQ(Stall(), next) << gift;
    }
    EXPECT_EQ(Count(Diamond), diamonds + 4 * 80);
    EXPECT_EQ(GiftPackTool::GetResidueNum(GetRow<ShopGiftPackCfg>(1106)), 1);
}

TEST_F(EndlessGift, TheChainWindsThroughTwoColumns) {
    const struct {
        int Steps;
        const char* Cells;   // the step and where its arrow points
    } chains[] = {{1, "1none"},
                  {3, "1right 2down - 3none"},
                  {7, "1right 2down 4down 3left 5right 6down - 7none"},
                  {8, "1right 2down 4down 3left 5right 6down 8none 7left"}};
    Start(pirate);
    for (const auto& [steps, expected] : chains) {
        std::string rows = "ID^Part^Stall^Price^LimitNum^Reward\nint^int^int^int[]^int^int\n";
        for (int step = steps; step > 0; --step) rows += fmt::format("{0}^12^{0}^2;0^1^75201\n", step);
        UseTables({{"ShopGiftPack", rows}});
        auto& window = ShowWindow<EndlessGiftPresenter>();
        game->Step(0.1s);
        std::string cells;
        int index = 0;
        for (const GiftStruct& gift : EndlessGiftPresenter::GetGiftCfg(12)) {
            auto& cell =
                static_cast<engine::UiComponent&>(*window.View().Part<engine::List>("action/list").ItemAt(index++));
            cells += cell.Alpha() == 0 ? " -" : fmt::format(" {}{}", gift.Id, cell.GetController("arrow").Page());
        }
        EXPECT_EQ(cells.substr(1), expected);
        window.Close();
        game->Step(0.1s);
    }
}
