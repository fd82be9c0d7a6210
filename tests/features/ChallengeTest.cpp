// The dormant modes, and the chapter interlude.
#include "data/blocks/DailyChallengeData.h"
#include "data/blocks/PastWarsData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "engine/ui/control/List.h"
#include "engine/ui/control/ProgressBar.h"
#include "features/level/ChapterInterludeWindow.h"
#include "features/level/XWaveSettlementWindow.h"
#include "features/level/challenge/ChallengeTagWindow.h"
#include "features/level/challenge/DailyChallengeManager.h"
#include "features/level/challenge/DailyChallengeWindow.h"
#include "features/level/challenge/PastWarsManager.h"
#include "features/level/challenge/PastWarsWindow.h"
#include "features/shop/offers/GetTicketWindow.h"
#include "framework/event/EventConfig.h"
#include "framework/language/Text.h"
#include "framework/table/Rows.h"
#include "framework/time/TimeManager.h"
#include "support/ExpectLog.h"
#include "support/RoadDriver.h"
#include "tables/FightDayCfg.h"
#include "tables/SystemUnlockCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <gtest/gtest.h>

#include <set>

using namespace game;
using namespace std::chrono_literals;
using engine::UiComponent;
using Daily = DailyChallengeManager;

namespace {

constexpr int gold = 100001, diamond = 100002, ticket = 100003;

DailyChallengeData& Today() { return GetData<DailyChallengeData>(); }
int Held(int item) { return SimDataManager::Ins().GetResItemNum(item); }
void Hold(int item, int count) { SimDataManager::Ins().ChangeResItemNum(item, count - Held(item), ""); }

template <class Kind = UiComponent>
Kind& PartOf(std::string_view window, std::string_view path) {
    return ZaveDedi::UIMgr().GetWindowWithName(window)->View().Part<Kind>(path);
}

class Challenges : public testing::Test {
protected:
    Challenges() { game.EnterCity(); }
    ~Challenges() override { SetUnlockType(never); }

    // No player can open the two modes, so the test changes their rows.
    void Unlock() { SetUnlockType(0); }
    void Press(const std::string& path) {
        game.Step(0.4s);
        game.Tap(path);
        game.Step(0.1s);
    }
    void NextDay() {
        TimeManager::SetSeconds(TimeManager::Seconds2NextDay() + 5);
        game.Step(1.5s);
    }

    RoadDriver game;

private:
    static constexpr int never = 2;
    static void SetUnlockType(int type) {
        for (const auto system : {PlayerSystemUnlock::FightDay, PlayerSystemUnlock::FightPastChallenge})
            const_cast<SystemUnlockCfg*>(SystemUnlockManager::Ins().AllSystemUnlockCfgDict().Get(system))->Type1 = type;
    }
};

}   // namespace

TEST_F(Challenges, TheHubOpensOnlyUnlockedModesAndAnyTabLeavesIt) {
    ShowWindow<ChallengeTagPresenter>(ChallengeView::FightDay);
    Press("ChallengeTagWin/content/com_pastwars/btn_enter");
    EXPECT_FALSE(game.Find<DailyChallengePresenter>() || game.Find<PastWarsPresenter>());
    EXPECT_EQ(PartOf<engine::List>("ChallengeTag", "content/com_challenge/reward_list").Count(), 2);
    EXPECT_EQ(game.TextOf("ChallengeTag", "content/com_pastwars/text_lock"), Text("SYSTEM_NOT_AVAILABLE"));
    Press("MainTagWin/com_tag/btn3");
    EXPECT_FALSE(game.Find<ChallengeTagPresenter>());
    EXPECT_FALSE(CityEntries::Open("FightDay"));

    Unlock();
    EXPECT_TRUE(CityEntries::Open("FightDay") && game.WaitFor<ChallengeTagPresenter>());
    Press("MainTagWin/com_tag/btn3");
    ShowWindow<ChallengeTagPresenter>(ChallengeView::FightDay);
    ASSERT_TRUE(game.WaitFor<DailyChallengePresenter>());
    EXPECT_EQ(PartOf("ChallengeTag", "content/com_challenge/btn_enter").GetController("reddot").Index(), 1);
    ShowWindow<ChallengeTagPresenter>(ChallengeView::PastWars);
    game.Step(0.2s);
    EXPECT_TRUE(game.Find<PastWarsPresenter>() && !game.Find<DailyChallengePresenter>());
}

TEST_F(Challenges, ATutorialCouldLeadThroughBothModes) {
    Unlock();
    const auto follow = [this](const char* window, const char* get, const char* click) {
        game.Step(0.5s);
        EXPECT_TRUE(CommonTools::CallClassFunc(window, get).Get<engine::UiObject*>()) << get;
        CommonTools::CallClassFunc(window, click);
    };
    ShowWindow<ChallengeTagPresenter>();
    follow("ChallengeTag", "GetDailyBtnGuide", "OnDailyBtnClickGuide");
    follow("DailyChallenge", "GetChallengeBuffGuide", "OnChallengeBuffClickGuide");
    follow("DailyChallenge", "GetChallengeBtnGuide", "OnChallengeBtnClickGuide");
    follow("DailyChallenge", "GetStartChallengeBtnGudie", "StartChallengeBtnClickGudie");
    follow("ChallengeTag", "GetPastWarBtnGuide", "OnPastWarBtnClickGuide");
    follow("PastWars", "GetLevelBtnGuide", "OnLevelBtnClickGuide");
    follow("PastWars", "GetSkillGuide", "OnSkillClickGuide");
    follow("PastWars", "GetRewardGuide", "OnRewardClickGuide");
    EXPECT_TRUE(PartOf("PastWars", "com_submit").IsVisible());
}

TEST_F(Challenges, ARunTakesAnAttemptAndTicketsAndOneMoreCanBeBought) {
    int runs = 0;
    const auto listening = ZaveDedi::EventMgr().Add(EventConfig::OnDailyChallenge, [&] { ++runs; });
    const auto fight = [&] { Press("DailyChallengeWin/comp_challenge_main/btn_challeng"); };
    Hold(ticket, 7);
    ShowWindow<DailyChallengePresenter>();
    fight();
    EXPECT_EQ(game.TextOf("DailyChallenge", "comp_challenge_main/btn_challeng/text_title"),
              Text("FIGHT_DAY_STRAT") + " 1/2");
    fight();
    EXPECT_TRUE(game.Find<GetTicketPresenter>()) << "two tickets are too few";
    HideWindow<GetTicketPresenter>();
    EXPECT_EQ(Held(ticket), 2);

    Hold(ticket, 20);
    Hold(diamond, 99);
    fight();
    GetWindow<DailyChallengePresenter>()->BuyTimesCost();
    EXPECT_EQ(Today().ChallengeTimes, 0);
    if (BasePersenter* lack = ZaveDedi::UIMgr().GetWindowWithName("ResLackPop")) lack->Close();
    Hold(diamond, 100);
    fight();
    Press("DailyChallengeWin/comp_buy_times/act/btn_buy");
    EXPECT_EQ(Held(diamond), 0);
    fight();
    fight();
    EXPECT_FALSE(PartOf("DailyChallenge", "comp_buy_times").IsVisible());
    EXPECT_EQ(runs, 3);
    EXPECT_EQ(GetData<PlayerDB>().DailyChallengeTimes, 3);
    EXPECT_EQ(Held(ticket), 10);
}

TEST_F(Challenges, AVideoBuysTheExtraAttemptToo) {
    GetData<PlayerDB>().AdMonthCardDeadline = TimeManager::GetCurSeconds() + 3600;   // pays without the video
    Today().ChallengeTimes = 0;
    ShowWindow<DailyChallengePresenter>();
    Press("DailyChallengeWin/comp_challenge_main/btn_challeng");
    Press("DailyChallengeWin/comp_buy_times/act/btn_ad");
    EXPECT_EQ(Today().ChallengeTimes, 1);
    EXPECT_EQ(Today().BuyTimes, 1);
}

TEST_F(Challenges, ABoxPaysOnceAndANewDayStartsOver) {
    const std::vector<int> firstBuffs = {400108, 400201, 400204, 400207};
    EXPECT_EQ(Today().BuffList.Get(), firstBuffs);
    Today().Score = 8;
    Today().ChallengeTimes = 0;
    ShowWindow<DailyChallengePresenter>();
    const int before = Held(gold);
    for (const char* box : {"btn_box1", "btn_box3", "btn_box1"})
        Press(std::string("DailyChallengeWin/comp_challenge_main/") + box);
    EXPECT_EQ(Held(gold), before + Daily::GetBoxReward(0).begin()->Value);
    EXPECT_TRUE(PartOf("DailyChallenge", "comp_box_reward").IsVisible());
    const auto& bar = PartOf<engine::ProgressBar>("DailyChallenge", "comp_challenge_main/loader_progress2");
    EXPECT_EQ(bar.Value() / bar.Max(), 0.5);

    NextDay();
    EXPECT_EQ(Today().ChallengeTimes, 2);
    EXPECT_EQ(Today().BoxRewardList.Get(), std::vector<int>(3));
    EXPECT_EQ(Today().BuffList.Get(), firstBuffs) << "a locked mode keeps its buffs";
    EXPECT_EQ(game.TextOf("DailyChallenge", "comp_challenge_main/text_score"), Text("FIGHT_DAY_SCORE") + "0");
    EXPECT_TRUE(Today().BossList->empty());
    HideWindow<DailyChallengePresenter>();
    game.Step(0.1s);
    ShowWindow<DailyChallengePresenter>();
    game.Step(0.1s);
    EXPECT_FALSE(Today().BossList->empty());
}

TEST_F(Challenges, NoDayHasClashingBuffsOrTheSameBossTwice) {
    Unlock();
    std::set<std::vector<int>> seen;
    for (int day = 0; day < 200; ++day) {
        Daily::ResetData();
        Daily::SetDifficulty(Daily::Difficulty::Normal);
        const std::vector<int>& buffs = Today().BuffList;
        ASSERT_EQ(buffs.size(), 1 + AllRows<FightDayCfg>().size());
        for (const auto& clash : Daily::GetCurDifficultyCfg().ClashSkill)
            ASSERT_LT(std::ranges::count(buffs, clash[0]) + std::ranges::count(buffs, clash[1]), 2);
        ASSERT_NE(Today().BossList->at(0), Today().BossList->at(1));
        seen.insert(buffs);
    }
    EXPECT_GT(seen.size(), 10u);
}

TEST_F(Challenges, PassedStagesOfPastWarsPayOnce) {
    using enum PastWarDefine;
    Unlock();
    ShowWindow<ChallengeTagPresenter>(ChallengeView::PastWars);
    game.Step(0.3s);
    PastWarsView& view = GetWindow<PastWarsPresenter>()->View();
    EXPECT_EQ(view.Part<engine::List>("list").Count(), 3) << "two chapters, and the hint at the next";
    view.StageItem(1, 1)->FireClick();
    EXPECT_FALSE(view.Part("com_submit").IsVisible());
    view.StageItem(1, 0)->FireClick();
    Press("PastWarsWin/com_submit/com_sure/btn_close");
    EXPECT_EQ(PastWarsManager::CheckCurState(), BtnState::HideRedPoint);

    PastWarsManager::Ins().PassCombat();
    EXPECT_EQ(PastWarsManager::CheckCurState(), BtnState::ShowRedPonit);
    EXPECT_EQ(DailyChallengeManager::CheckChallengBtnState(), BtnState::ShowRedPonit);
    const int before = Held(gold);
    view.StageItem(1, 0)->FireClick();
    view.StageItem(1, 0)->FireClick();
    EXPECT_TRUE(game.WaitFor<RewardPopPresenter>());
    EXPECT_EQ(Held(gold), before + 500);
    for (int stage = 0; const PastWarDefine state : {Received, Cur, Lock})
        EXPECT_EQ(view.StageItem(1, stage++)->GetController("state").Index(), int(state));
    EXPECT_EQ(PastWarsManager::CheckCurState(), BtnState::HideRedPoint);

    GetData<PastWarsData>().WarsData.Edit().Set(1, 7);
    GetData<PastWarsData>().WarsData.Edit().Set(3, 2);
    EXPECT_EQ(PastWarsManager::CountPassedStages(), 5 + 1) << "no more than a chapter has, and none of a closed one";
}

TEST_F(Challenges, TheWaveResultAddsTheTrophyOrTakesTheLife) {
    const auto shown = [](const char* list) {
        std::string slots;
        const auto& items = PartOf<engine::List>("XWaveSettlement", list);
        for (int i = 0; i < items.Count(); ++i)
            slots += static_cast<UiComponent*>(items.ItemAt(i))->Get("loader_icon").Alpha() > 0.5f ? 'x' : '-';
        return slots;
    };
    struct Case {
        bool IsWin;
        int Fought, Won;
        std::string Before, After;
    };
    for (const Case& wave : {Case{true, 2, 2, "x--xxx", "xx-xxx"}, Case{false, 3, 1, "x--xx-", "x--x--"},
                             Case{true, 9, 4, "xxx---", "xxx---"}}) {
        ShowWindow<XWaveSettlementPresenter>(wave.IsWin, wave.Fought, wave.Won);
        game.Step(0.3s);
        EXPECT_EQ(shown("action/list_trophy") + shown("action/list_hp"), wave.Before);
        PartOf("XWaveSettlement", "action/btn_next").FireClick();
        game.Step(2s);
        ASSERT_TRUE(game.Find<XWaveSettlementPresenter>()) << "a tap in the first second does nothing";
        EXPECT_EQ(shown("action/list_trophy") + shown("action/list_hp"), wave.After);
        Press("X_WaveSettlementWin/action/btn_next");
        EXPECT_FALSE(game.Find<XWaveSettlementPresenter>());
        game.Step(2s);
    }
    ExpectLog("波次结算场次参数错误!");
    ShowWindow<XWaveSettlementPresenter>(true);
    game.Step(0.2s);
}

TEST_F(Challenges, TheInterludeWaitsForItsOpeningAndCallsBackOnce) {
    int calls = 0;
    ShowWindow<ChapterInterludePresenter>(
        engine::Callback<void()>([&] { calls += game.Find<ChapterInterludePresenter>() != nullptr; }));
    Press("ChapterInterludeWin/btn_mask");
    game.Step(2s);
    EXPECT_EQ(calls, 0);
    EXPECT_EQ(game.TextOf("ChapterInterlude", "text_chapter"), "Prologue");
    game.Tap(540, 900);
    game.Tap(540, 900);
    game.Step(1s);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(game.Find<ChapterInterludePresenter>());
}
