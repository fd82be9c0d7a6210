#include "battle/core/BattleHooks.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/flow/GameManager.h"
#include "battle/flow/MainBattle.h"
#include "battle/flow/RoundStateSystem.h"
#include "battle/view/BattleReportWindow.h"
#include "battle/view/XMainWindow.h"
#include "data/blocks/StoryData.h"
#include "data/player/PlayerDB.h"
#include "data/record/DateList.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/AppState.h"
#include "engine/app/Device.h"
#include "engine/app/Screen.h"
#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/math/Random.h"
#include "engine/storage/Files.h"
#include "engine/ui/UiRoot.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideWindow.h"
#include "features/guide/StoryWindow.h"
#include "features/hero/HeroRoleManager.h"
#include "features/hero/HeroSystemManager.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "framework/event/EventConfig.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/WindowKit.h"
#include "support/ChildProcess.h"
#include "support/ExpectLog.h"
#include "support/GuideDriver.h"
#include "support/ServedTables.h"
#include "support/TempFolder.h"
#include "tables/GuideConfigCfg.h"
#include "tables/SystemUnlockCfg.h"
#include "ui_common/items/ResLack.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/profile/ProsperityUpgradeWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <gtest/gtest.h>

#include <set>
#include <sstream>

using namespace game;
using namespace std::chrono_literals;
using battle::EBattleState;
using battle::GameManager;
using engine::Rect;
using engine::UiObject;

namespace {

enum { Welcome = 10001, LastSummon = 112, Cannons = 141, FirstChest = 20001, SecondBattle = 20015, Odds = 133 };
constexpr int Monkey = 506001, WelcomeChest = 1007001;

PlayerDB& Player() { return GetData<PlayerDB>(); }
bool IsOpen(std::string_view window) { return ZaveDedi::UIMgr().GetWindowWithName(window) != nullptr; }
bool IsFighting() { return GameManager::Battle() && GameManager::Battle()->InBattle(); }

bool IsFreeInCity() {
    return IsOpen("City") && !FuncPushManager::Ins().IsRunning() && !GuideManager::Ins().IsRunning() &&
           !IsOpen("Story") && !IsOpen("Loading");
}

void FollowTo(GuideDriver& game, int step) {
    if (!game.FollowUntil([step] { return GuideDriver::IsRecorded(step); }))
        throw std::runtime_error("step " + std::to_string(step) + " was not reached");
}

void WinNow() {
    if (GameManager::Battle()->Round().GameOver(EBattleState::Win)) GameManager::Battle()->Round().ShowResult();
}

// A player in the city who has completed these chains.
void BeginAfter(GuideDriver& game, std::initializer_list<int> chains) {
    game.WaitUntil([] { return engine::Host::Ins().Get<UIManager>() && GameDriver::Find<StoryPresenter>(); },
                   "the welcome");
    for (const int step : chains) Player().AddConditionGuideId(step);
    for (const int point : {1, 2}) GetData<StoryData>().StoryShown(point);
    Player().ChallengeTimes = 2;
    battle::BattleHooks::Ins().BackToCity({});
    game.FollowUntil(IsFreeInCity);
}

Rect AreaOf(const UiObject& part) { return part.AreaToRoot({0, 0, part.Width(), part.Height()}); }

// The highlight is on the screen and clear of the speech, and a tap there would reach its target without the guide.
void ExpectSoundHighlight() {
    const int id = GuideDriver::ShownStep();
    if (id == 0) return;
    GuidePresenter& guide = *GetWindow<GuidePresenter>();
    GuideView& view = guide.View();
    if (!view.Part("action_group").IsVisible()) return;
    engine::UiRoot& root = engine::UiRoot::Get();
    const Rect lit = AreaOf(view.Part("action_btn")), speech = AreaOf(view.Part("speak_group"));
    EXPECT_TRUE(lit.X > -1 && lit.Y > -1 && lit.Right() < root.Width() + 1 && lit.Bottom() < root.Height() + 1) << id;
    if (view.Part("speak_group").IsVisible()) {
        EXPECT_TRUE(speech.Bottom() < lit.Y || speech.Y > lit.Bottom()) << id << " is hidden by its speech";
    }
    const UiObject* target = guide.Target();
    if (!target || guide.Step()->GuideWin == "XBossInfo") return;   // that window takes no taps
    const Rect wanted = AreaOf(*target);
    EXPECT_NEAR(lit.X + lit.W / 2, wanted.X + wanted.W / 2, 2) << id;
    EXPECT_NEAR(lit.Y + lit.H / 2, wanted.Y + wanted.H / 2, 2) << id;
    view.SetTouchable(false);
    const UiObject* hit = root.HitTest({lit.X + lit.W / 2, lit.Y + lit.H / 2});
    view.SetTouchable(true);
    EXPECT_TRUE(hit && hit->IsInside(ZaveDedi::UIMgr().GetWindowWithName(guide.Step()->GuideWin)->View())) << id;
}

// The city's later chains become due with trophies.
void FollowLaterChains(GuideDriver& game) {
    for (const int trophies : {50, 1100, 1}) {
        Player().CupAddNum = trophies;
        FuncPushManager::Ins().PopViews();
        game.FollowUntil([] { return !FuncPushManager::Ins().IsRunning() && !GuideManager::Ins().IsRunning(); });
        game.Step(0.5s);
        for (const char* window : {"R7Rank", "HeroLeaderShow"})
            if (IsOpen(window)) ZaveDedi::UIMgr().GetWindowWithName(window)->Close();
    }
}

// The tests are named before any game has loaded the table.
std::vector<int> AllSteps() {
    std::vector<int> ids;
    std::istringstream rows(TableText("GuideConfig"));
    for (std::string row; std::getline(rows, row);)
        if (const int id = std::atoi(row.c_str())) ids.push_back(id);
    return ids;
}

// Plays the tutorial, and wins each battle as soon as it can't lead to the step any more.
void PlayTowards(GuideDriver& game, int step) {
    constexpr int Gates = 100, Breakthrough = 121;
    const bool isInFirstBattle = step <= Breakthrough || step == Cannons;
    FollowTo(game, isInFirstBattle ? Breakthrough : Gates);
    if (isInFirstBattle) {
        GuideDriver::Battle().GetCombatant(battle::ECamp::Opponent)->HP = 2;
        FollowTo(game, Cannons);
    }
    WinNow();
    FollowTo(game, step <= Odds ? Odds : 60001);
    WinNow();
    game.FollowUntil(IsFreeInCity);
    FollowLaterChains(game);
}

// Follows the tutorial, if there is any, until the player is on his own at the pier.
void ReturnToThePier(GuideDriver& game) {
    game.FollowUntil([] {
        if (IsFighting()) WinNow();
        return IsFreeInCity();
    });
    game.Step(0.5s);
    for (const char* exit : {"R7RankWin/preview_com/confirm_btn", "R7RankWin/btn_ok", "HeroLeaderShowWin/btn_close"})
        if (engine::UiRoot::Get().FindTapPlace(exit)) game.Play("tap " + std::string(exit) + "\nwait 0.5");
    game.Tap("MainTagWin/btn3");
}

// Quits in the first battle, and starts again.
void LeaveTheFirstBattle(const std::filesystem::path& device) {
    GuideDriver game(device);
    FollowTo(game, 100);
}

// Until the settlement. It costs and brings no trophies.
void LoseTheNextBattle(GuideDriver& game) {
    game.Tap("MainLevelWin/btn_challenge");
    game.FollowUntil(IsFighting);
    game.FollowUntil([] { return !IsOpen("XBossInfo") && !IsOpen("Guide") && !IsOpen("Story"); });
    battle::ShownOpponent::Ins().OpponentCup = 0;
    game.Surrender();
    game.ReadTheReport();
}

int CountWelcomeRewards() {
    const auto isWelcomeChest = [](const TreasureChest& chest) { return chest.Cid == WelcomeChest; };
    return int(std::ranges::count_if(TreasureChestManager::Ins().GetChests().Values(), isWelcomeChest)) +
           (HeroSystemManager::Ins().GetHeroByCid(Monkey) != nullptr);
}

class GuideOnScreens : public testing::TestWithParam<int> {};
class GuideInterrupted : public testing::TestWithParam<int> {};
class GuideTappedAtRandom : public testing::TestWithParam<int> {};

}   // namespace

TEST(Guide, LeadsANewPlayerWhoOnlyTapsWhatIsHighlightedToHisSecondBattle) {
    GuideDriver game;
    game.FollowUntil([] { return GuideDriver::ShownStep() == 100; });
    EXPECT_LT(engine::Clock::UnscaledTime(), 30);
    EXPECT_FALSE(IsOpen("City"));

    game.FollowUntil([] { return IsOpen("BattleReport"); });
    EXPECT_EQ(GuideDriver::Battle().BattleState, EBattleState::Win);
    for (const int step : {LastSummon, Cannons}) EXPECT_TRUE(GuideDriver::IsRecorded(step)) << step;

    game.FollowUntil([] { return IsFighting() && Player().ChallengeTimes == 2; });
    const HeroData* monkey = HeroSystemManager::Ins().GetHeroByCid(Monkey);
    ASSERT_TRUE(monkey);
    EXPECT_EQ(monkey->Lv, 2);
    EXPECT_GE(monkey->GetDressedIndex(), 0);
    EXPECT_TRUE(SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Shop));
    EXPECT_EQ(engine::DevicePreferences().GetInt("fb_mobile_tutorial_completion"), 1);
}

TEST(Guide, LetsThePlayerSummonOnOtherCellsUntilHisSilverIsSpent) {
    GuideDriver game;
    game.FollowUntil([] { return GuideDriver::ShownStep() == 109; });
    const Rect lit = AreaOf(GetWindow<GuidePresenter>()->View().Part("action_btn"));
    for (const battle::BattleBlock* cell :
         game.Battle().GetMapSystem()->GetTileBlocksByCamp(battle::ECamp::Player).GetAllBlock()) {
        const engine::Vector2 place = engine::UiRoot::Get().FromWorld({cell->Pos.x, cell->Pos.y, 0});
        if (cell->IsFull() || lit.Contains(place.x, place.y)) continue;
        EXPECT_EQ(GuideDriver::ShownStep(), 109);
        game.Tap(place.x, place.y);
        game.Step(0.3s);
        game.Tap("X_RoleDetail/btn_summon");
        game.Step(0.3s);
        EXPECT_TRUE(cell->IsFull());
        if (game.Battle().BottomPlayerEntity()->SilverCoin == 0) break;
    }
    EXPECT_EQ(GuideDriver::ShownStep(), 0) << "he can't pay for what it asks";
}

TEST(Guide, KeepsTheScreenEquallyDarkBetweenTwoSteps) {
    GuideDriver game;
    game.FollowUntil([] { return GuideDriver::ShownStep() == 100; });
    game.Step(1s);
    const GuideView& guide = GetWindow<GuidePresenter>()->View();
    const auto darkLayers = [&] {
        const auto* backdrop = GetWindow<GuideBgPresenter>();
        return (guide.Part("layer/bg").IsShownOnRoot() && guide.Content()->Alpha() > 0) +
               (backdrop && backdrop->View().Part("dim").IsShownOnRoot());
    };
    using Kind = engine::InputEvent::Kind;
    for (int frame = 0; frame < 30; ++frame) {
        if (frame < 2) engine::Input::Feed({.What = frame ? Kind::Up : Kind::Down, .Position = {20, 900}});
        game.Frame();
        EXPECT_EQ(darkLayers(), 1) << frame;
    }
    EXPECT_EQ(GuideDriver::ShownStep(), 101);
}

// The opponent's own wait is longer in this battle, and ends with the player's.
TEST(Guide, TheClockOfTheFirstBattleRunsDownToTheTurn) {
    GuideDriver game;
    FollowTo(game, 121);
    game.Step(2.5s);
    const engine::UiObject& clock = GetWindow<battle::XMainPresenter>()->View().Part("channel/TimeText");
    EXPECT_LE(clock.Title(), "00:07");
}

TEST(Guide, TheScriptOfTheContinuousIntegrationPlaysThrough) {
    GuideDriver game;
    game.Play(*engine::ReadFile(".ci/tutorial.taps"));
    EXPECT_TRUE(GuideDriver::IsRecorded(60001));
}

// Every row of the table is played here, so a wrong window, hook or text fails it.
TEST_P(GuideOnScreens, ShowsEveryStepWithItsHighlightOnItsTarget) {
    GuideDriver game;
    engine::Screen::FitTo(1080, GetParam());
    std::set<int> shown;
    game.BeforeTap = [&] {
        if (GuideDriver::ShownStep() != 0) game.Step(0.3s);
        shown.insert(GuideDriver::ShownStep());
        ExpectSoundHighlight();
    };
    FollowTo(game, 121);
    GuideDriver::Battle().GetCombatant(battle::ECamp::Opponent)->HP = 2;   // he is about to lose one
    FollowTo(game, Cannons);
    game.Step(3s);
    WinNow();
    FollowTo(game, Odds);
    EXPECT_EQ(engine::Clock::TimeScale(), 1);
    WinNow();
    game.FollowUntil(IsFreeInCity);
    FollowLaterChains(game);

    for (const GuideConfigCfg& step : AllRows<GuideConfigCfg>()) {
        const bool isPointing = step.Type == int(GuideType::MapGuide) || step.Type == int(GuideType::UIGuide);
        EXPECT_TRUE(GuideDriver::IsRecorded(step.ID) && (!isPointing || shown.contains(step.ID))) << step.ID;
    }
}
INSTANTIATE_TEST_SUITE_P(Heights, GuideOnScreens, testing::Values(1440, 1920, 2400));

// The game is killed while the step waits for its tap. After the next start he sails out once more.
TEST_P(GuideInterrupted, LeavesThePlayerFreeAndKeepsHisChest) {
    const TempFolder device;
    const auto playAndDie = [&] {
        GuideDriver game(device.Path());
        game.BeforeTap = [] {
            if (GuideManager::Ins().RunningStep() == GetParam()) raise(SIGKILL);
        };
        PlayTowards(game, GetParam());
        return 0;
    };
    ASSERT_EQ(ChildProcess(playAndDie).Wait(), -1) << "the step was not reached";

    GuideDriver game(device.Path());
    engine::Clock::SetDeviceNow(engine::Clock::DeviceNow() + 600);
    ReturnToThePier(game);
    game.Tap("MainLevelWin/btn_challenge");
    ASSERT_TRUE(game.FollowUntil(IsFighting));
    if (Player().IsFirstCombatComplete == 0) ReturnToThePier(game);
    EXPECT_EQ(CountWelcomeRewards(), 1);
}
INSTANTIATE_TEST_SUITE_P(Steps, GuideInterrupted, testing::ValuesIn(AllSteps()), testing::PrintToStringParamName());

TEST(Guide, ThePlayerWhoQuitsOnHisFirstReportGetsTheWelcomeChestAtTheNextStart) {
    const TempFolder device;
    {
        GuideDriver game(device.Path());
        FollowTo(game, 121);
        WinNow();
        game.WaitFor<battle::BattleReportPresenter>();
    }
    GuideDriver game(device.Path());
    ReturnToThePier(game);
    EXPECT_EQ(CountWelcomeRewards(), 1);
}

TEST(Guide, LeavesTheCrewAsThePlayerHasChangedItHimself) {
    constexpr const char* takesTheMonkeyAboard = R"(
        tap CityWin/list_right_btn_system/0
        tap BackpackWin/list_content/0
        wait 0.5
        tap ResPopWin/btn_open
        wait 3
        tap SeniorRewardWin/action
        wait 1
        tap RewardPopWin/btn_mask
        wait 1
        tap ProsperityUpgradeWin/btn_mask
        key Escape
        tap MainTagWin/btn2
        tap HeroV2Win/com_ready/lab_pirate/list/3/hero
        tap HeroV2Win/lab_pool/list/0/label
        tap HeroV2Win/btn_equip
        tap HeroV2Win/lab_ready/list/3/hero)";
    constexpr const char* putsFangAshore = R"(
        wait 0.5
        tap MainTagWin/btn2
        tap HeroV2Win/com_ready/lab_pirate/list/3/hero
        tap HeroV2Win/btn_detail
        wait 0.5
        tap HeroInfoWin/btn_equip_hero)";
    for (const std::string change : {takesTheMonkeyAboard, putsFangAshore}) {
        const TempFolder device;
        LeaveTheFirstBattle(device.Path());
        GuideDriver game(device.Path());
        ReturnToThePier(game);
        const std::vector<int> before = HeroRoleManager::Ins().GetHeroCidAndLvList();
        game.Play(change + "\ntap HeroV2Win/btn_done\nwait 0.5\ntap MainTagWin/btn3");
        const std::vector<int> crew = HeroRoleManager::Ins().GetHeroCidAndLvList();
        ASSERT_NE(crew, before);
        LoseTheNextBattle(game);
        FollowTo(game, SecondBattle);
        EXPECT_TRUE(GuideDriver::IsRecorded(FirstChest));
        EXPECT_EQ(HeroRoleManager::Ins().GetHeroCidAndLvList(), crew);
    }
}

TEST(Guide, ComesBeforeTheHeroesToWhomADefeatHasLed) {
    const TempFolder device;
    LeaveTheFirstBattle(device.Path());
    GuideDriver game(device.Path());
    ReturnToThePier(game);
    LoseTheNextBattle(game);
    game.Tap("X_SettlementWin/btn_fail_hero");
    EXPECT_TRUE(game.FollowUntil([] { return GuideDriver::ShownStep() == FirstChest; }));
    EXPECT_FALSE(IsOpen("HeroV2"));
}

TEST(Guide, WaitsForTheChestToOpenThoughTheComputerHangs) {
    constexpr int ReadyChest = 20004;
    GuideDriver game;
    FollowTo(game, 121);
    WinNow();
    game.FollowUntil([] { return GuideManager::Ins().RunningStep() == ReadyChest && IsOpen("Guide"); });
    game.Step(0.3s);
    EXPECT_EQ(GuideDriver::ShownStep(), 0);
    double& frameTime = engine::detail::appState->options.FrameTime;
    const double usual = std::exchange(frameTime, 8);
    game.Frame();
    frameTime = usual;
    EXPECT_TRUE(game.FollowUntil([] { return GuideDriver::ShownStep() == ReadyChest; }));
}

TEST_P(GuideTappedAtRandom, StillArrivesAtTheSecondBattle) {
    GuideDriver game;
    engine::Rng random{uint64_t(GetParam())};
    const auto tapAround = [&] {
        for (int i = 0; i < 3 && (IsOpen("Guide") || IsOpen("GuideBg")); ++i)
            game.Tap(random.Range(0.f, 1080.f), random.Range(0.f, 1920.f));
    };
    const auto followTo = [&](const std::function<bool()>& isReached) {
        return game.FollowUntil([&] { return tapAround(), isReached(); });
    };
    ASSERT_TRUE(followTo([] { return GuideDriver::IsRecorded(121); }));
    EXPECT_EQ(engine::Clock::TimeScale(), 1);
    WinNow();
    ASSERT_TRUE(followTo([] { return GuideDriver::IsRecorded(Odds); }));
    EXPECT_EQ(engine::Clock::TimeScale(), 1);
    EXPECT_EQ(HeroSystemManager::Ins().GetHeroByCid(Monkey)->Lv, 2);
    const std::vector<int> steps = Player().ConditionGuideIds;
    EXPECT_EQ(std::set(steps.begin(), steps.end()).size(), steps.size());
}
INSTANTIATE_TEST_SUITE_P(Seeds, GuideTappedAtRandom, testing::Range(1, 4));

TEST(Guide, BeginsAtThePierThoughTheLastPopUpWouldLeadToTheShop) {
    GuideDriver game;
    BeginAfter(game, {Welcome});
    Player().CupAddNum = 30;
    FuncPushManager::Ins().PopViews();
    game.FollowUntil(IsFreeInCity);
    RewardTools::ReceiveCommonItem(WelcomeChest, "", 1);
    constexpr int toTheGold = 2;
    Detach(PopUpTools::OnSkipType(toTheGold));
    FuncPushManager::Ins().PopViews();
    game.Step(1s);
    EXPECT_FALSE(IsOpen("Shop"));
    EXPECT_TRUE(game.FollowUntil([] { return GuideDriver::ShownStep() == FirstChest; }));
}

TEST(Guide, BeginsAtThePierThoughAnEarlierPopUpWouldLeadToTheShop) {
    const TempFolder device;
    {
        GuideDriver game(device.Path());
        BeginAfter(game, {Welcome});
        Player().CupAddNum = 30;
        FuncPushManager::Ins().PopViews();
        game.FollowUntil(IsFreeInCity);
        game.Tap("MainLevelWin/btn_challenge");
        game.FollowUntil(IsFighting);
        WinNow();
        game.WaitFor<battle::BattleReportPresenter>();
    }
    GuideDriver game(device.Path());
    game.FollowUntil([] { return IsOpen("Settlement"); });
    game.Step(2s);
    game.Tap("X_SettlementWin/reward_list/0");
    game.Step(0.5s);
    game.Tap("ResPopWin/btn_go");
    EXPECT_TRUE(game.FollowUntil([] { return GuideDriver::ShownStep() == FirstChest; }));
}

TEST(Guide, GoesOnWithoutItsFirstStepAndPastAWindowThatNeverOpens) {
    const TempFolder device;
    GuideDriver game(device.Path());
    const std::string table = TableText("GuideConfig");
    const std::string header = table.substr(0, table.find("\n10001^") + 1);
    ServeTables(game, device.Path(),
                {{"GuideConfig", header + "100^^^^1^900^1^^1^2;1^200^200^0^^^^0^0\n"
                                          "900^Mail^^GetNothing^2^0^2^^1^0;0^^^^^^^0^0\n"}});
    ExpectLog("GuideConfig has no step 10001");
    FollowTo(game, 100);
    EXPECT_EQ(engine::Clock::TimeScale(), 0);
    FollowTo(game, 900);
    EXPECT_EQ(engine::Clock::TimeScale(), 1);
    EXPECT_TRUE(GuideDriver::IsRecorded(Welcome));
    EXPECT_TRUE(game.Summon()) << "nothing covers the board";
}

TEST(Guide, LetsTheBattleGoOnWhenThePlayerCannotPayForTheLevel) {
    GuideDriver game;
    BeginAfter(game, {Welcome, 60001});
    game.SailOut();
    game.FollowUntil([] { return GuideDriver::ShownStep() == 130; });
    battle::PlayerEntity& side = *GuideDriver::Battle().BottomPlayerEntity();
    while (side.CheckSliverIsEnough(1)) side.AddSilverCoin(-1);
    game.FollowUntil([] { return !GuideManager::Ins().IsRunning(); });
    EXPECT_FALSE(GuideDriver::IsRecorded(131));
    EXPECT_EQ(engine::Clock::TimeScale(), 1);
}

TEST(Guide, IgnoresEarlyTapsAndEndsAStepOnce) {
    GuideDriver game;
    BeginAfter(game, {Welcome});
    GuideConfigCfg step = GetRow<GuideConfigCfg>(SecondBattle);
    static constexpr int endsAtAnyTap[] = {int(ClickMaskType::DoneUIGuide), 0};
    step.ClickMaskType = std::span<const int>(endsAtAnyTap);
    std::vector<StepEnd> ends;
    ShowWindow<GuidePresenter>(&std::as_const(step),
                               engine::Callback<void(StepEnd)>([&](StepEnd end) { ends.push_back(end); }));
    game.Step(0.5s);
    game.Tap(20, 900);
    EXPECT_TRUE(ends.empty());
    game.Step(0.3s);
    game.Tap(20, 900);
    ZaveDedi::EventMgr().Send(EventConfig::CompleteGuide);
    game.Step(0.3s);
    EXPECT_EQ(ends, std::vector{StepEnd::Done});
}

TEST(Guide, AMapStepRunsTheCallbacksThatItIsGiven) {
    GuideDriver game;
    BeginAfter(game, {Welcome});
    GuideConfigCfg step = GetRow<GuideConfigCfg>(100);
    static constexpr float somewhere[] = {1, 1, 0};
    static constexpr int withoutMask[] = {int(ClickMaskType::NoMask), 0};
    step.GuidePos = std::span<const float>(somewhere);
    std::string calls;
    const auto open = [&]() -> GuidePresenter& {
        auto& guide = ShowWindow<GuidePresenter>(&std::as_const(step),
                                                 engine::Callback<void(StepEnd)>([&](StepEnd) { calls += "?"; }));
        game.Step(0.1s);
        guide.SetDoneCallBack([&](StepEnd end) { calls += end == StepEnd::Done ? "done " : "left "; });
        guide.SetClickMapBtnCallback([&] { calls += "button "; });
        guide.SetClickMapMaskCallback([&] { calls += "mask "; });
        guide.OnRefreshMapGuideUIPos({540, 900});
        guide.SetHandShow(true, {540, 900}, {540, 1200});
        game.Step(0.8s);
        return guide;
    };

    GuidePresenter& guide = open();
    EXPECT_GT(guide.View().Part("hand").Y(), 900);
    game.Tap(20, 900);
    game.Tap(540, 900);
    guide.DoneCallback();
    game.Step(0.3s);
    EXPECT_EQ(calls, "mask button done ");
    EXPECT_TRUE(IsOpen("Guide"));

    calls.clear();
    step.ClickMaskType = std::span<const int>(withoutMask);
    const GuideView& view = open().View();
    EXPECT_TRUE(view.Part("layer/image").IsShown());
    EXPECT_FALSE(view.Part("btn_mask").IsShown());
    game.Tap(540, 900);
    game.Step(0.3s);
    EXPECT_EQ(calls, "button done ");
    EXPECT_FALSE(IsOpen("Guide"));
}

TEST(Guide, AnnouncesNewFeaturesLaterRowFirstAndOnlyThenOpensThem) {
    GuideDriver game;
    BeginAfter(game, {Welcome, 30001});
    SystemUnlockManager& unlocks = SystemUnlockManager::Ins();
    std::vector<std::string> announced;
    game.BeforeTap = [&] {
        if (!IsOpen("FuncUnlock")) return;
        const std::string name = GuideDriver::TextOf("FuncUnlock", "group/text_func");
        if (announced.empty() || announced.back() != name) announced.push_back(name);
        EXPECT_FALSE(unlocks.CheckSystemUnlock(PlayerSystemUnlock::Shop));
    };
    Player().CupAddNum = 30;
    FuncPushManager::Ins().PopViews();
    game.FollowUntil(IsFreeInCity);
    EXPECT_EQ(announced, (std::vector<std::string>{"Maiden Voyage", "Shop"}));
    EXPECT_TRUE(unlocks.CheckSystemUnlock(PlayerSystemUnlock::Shop));

    constexpr int never = 2;
    for (const SystemUnlockCfg& row : AllRows<SystemUnlockCfg>())
        EXPECT_FALSE(row.IsPopView == 1 && (row.Type1 == never || row.Icon.empty())) << row.SystemUnlock;
}

TEST(Guide, DoesNotAnnounceAFirstWeekThatIsOver) {
    GuideDriver game;
    BeginAfter(game, {Welcome, 30001});
    std::vector<std::string> announced;
    game.BeforeTap = [&] {
        if (IsOpen("FuncUnlock")) announced.push_back(GuideDriver::TextOf("FuncUnlock", "group/text_func"));
    };
    Player().RegistTime = ToDateList(TimeManager::GetCurSeconds() - 8 * engine::SecondsPerDay);
    Player().CupAddNum = 30;
    FuncPushManager::Ins().PopViews();
    game.FollowUntil(IsFreeInCity);
    EXPECT_EQ(std::set(announced.begin(), announced.end()), std::set<std::string>{"Shop"});
}

TEST(Guide, FindsThePartsOfTheCityThatNoStepUsesYet) {
    GameDriver game;
    game.EnterCity();
    const auto find = [](const char* window, const char* getter, const engine::Args& args = {}) {
        return CommonTools::CallClassFunc(window, getter, args).Get<UiObject*>();
    };
    EXPECT_TRUE(find("City", "GetMainTaskGuide"));
    EXPECT_EQ(find("MainTag", "GetObjectWithName", {std::string("btn1/low")}), find("MainTag", "GetShopBtnGuide"));

    PayLevels(1, 2, true);
    game.Step(2s);
    EXPECT_TRUE(find("ProsperityUpgrade", "GetExitBtn"));
    CommonTools::CallClassFunc("ProsperityUpgrade", "OnExitBtnClick");
    EXPECT_FALSE(IsOpen("ProsperityUpgrade"));
}

TEST(Stories, FollowTheirTriggersInTurnAndEndOnce) {
    namespace Story = EventConfig::StoryTriggerEvent;
    const TempFolder device;
    GuideDriver game(device.Path());
    ServeTables(
        game, device.Path(),
        {{"Story", TableText("Story") + "901^^hero_parrot^1^STORY_101^902\n902^^hero_parrot^2^STORY_102^901\n"},
         {"StoryPoint", TableText("StoryPoint") + "3^6^123^1^401\n4^8^123^1^401\n5^8^123;2^0^901\n6^2^7^2^401\n"}});
    BeginAfter(game, {Welcome});
    std::vector<int> ended;
    const auto listening = ZaveDedi::StrEventMgr().Add(
        Story::StoryEnd, [&](const engine::Args& args) { ended.push_back(*args[0].Get<int>()); });
    const auto trigger = [](engine::Args args) { ZaveDedi::StrEventMgr().Notify(Story::StoryTrigger, args); };

    trigger({int(Story::TASKSTEPBEGIN), 7});   // never
    trigger({int(Story::BATTLELVEND), 0});     // told already
    EXPECT_FALSE(IsOpen("Story"));

    ExpectLog("line 901 repeats");
    trigger({int(Story::BUILDINGBEGIN), 1234567});
    trigger({int(Story::BUILDINGUPGRADE), 1234567, 2});
    game.Tap("StoryWin/btn_skip");
    EXPECT_EQ(ended, std::vector{3});
    game.Step(0.5s);
    for (int tap = 0; tap < 5; ++tap) game.Tap(540, 900);   // two lines, and three taps too many
    game.Step(0.4s);
    EXPECT_EQ(ended, (std::vector{3, 5}));
    EXPECT_FALSE(IsOpen("Story"));

    trigger({int(Story::BUILDINGUPGRADE), 1234567, 2});
    EXPECT_FALSE(IsOpen("Story"));
    trigger({int(Story::BUILDINGBEGIN), 1234567});
    EXPECT_TRUE(IsOpen("Story"));
}
