#include "battle/board/SkillSelectionManager.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/flow/BattleManager.h"
#include "battle/flow/MainBattle.h"
#include "battle/skill/SkillComponent.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/App.h"
#include "engine/app/Device.h"
#include "engine/core/Clock.h"
#include "engine/ui/UiRoot.h"
#include "features/gm/GMWindow.h"
#include "features/gm/SkillEmulatorStarter.h"
#include "features/hero/HeroSystemManager.h"
#include "features/shop/market/ShopWindow.h"
#include "framework/define/CommonConfig.h"
#include "framework/define/GameConfig.h"
#include "framework/settings/GameSettings.h"
#include "framework/ui/WindowKit.h"
#include "net/sdk/ISSDK.h"
#include "net/sdk/LocalGameServices.h"
#include "support/RoadDriver.h"
#include "support/TempFolder.h"
#include "tables/ShopResourceCfg.h"
#include "ui_common/popups/FuncPushManager.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace game;
using namespace game::battle;
using namespace std::chrono_literals;
using GameConfig::ItemId::Diamond;
using GameConfig::ItemId::Gold;

namespace {

int Held(int id) { return SimDataManager::Ins().GetResItemNum(id); }
bool IsOpen(std::string_view window) { return ZaveDedi::UIMgr().GetWindowWithName(window) != nullptr; }

class Console : public RoadDriver {
public:
    explicit Console(std::filesystem::path device = {}) : RoadDriver(std::move(device)) {
        CommonConfig::Ins().GMOrderEnable = true;
        EnterCity();
    }

    static bool IsPanelShown() { return GetWindow<GMPresenter>()->View().Part("group").IsVisible(); }
    void ShowPanel(bool isShown = true) {
        if (IsPanelShown() != isShown) Play("tap GMWin/btn_action\ntap GMWin/btn_action");
    }
    void Do(GMEnum action) {
        ShowPanel();
        Tap(fmt::format("GMWin/list/{}", int(action)));
        Step(0.2s);
    }
    void Enter(const std::string& input, const std::string& text, const std::string& button) {
        ShowPanel();
        GetWindow<GMPresenter>()->View().Part("group/" + input + "/input").SetTitle(text);
        Tap("GMWin/" + button);
        Step(0.2s);
    }
};

struct Viewer final : IIsRewardedVideo {
    void OnRewardedVideoAdRewarded(const std::string&, const std::string& name, int, bool) override { Rewards += name; }
    std::string Rewards;
};

}   // namespace

TEST(GM, PlayersDontGetTheConsole) {
    GameDriver game;
    game.EnterCity();
    EXPECT_FALSE(GameSettings::Ins().IsOpenGM);
    EXPECT_FALSE(IsOpen("GM"));
}

TEST(GM, GivesThingsInTheCity) {
    Console game;
    game.Play("tap GMWin/btn_action\nwait 0.6\ntap GMWin/btn_action\nwait 0.6");
    EXPECT_FALSE(Console::IsPanelShown()) << "that was no double tap";

    const int gold = Held(Gold), diamonds = Held(Diamond), charts = Held(100127);
    const size_t heroes = HeroSystemManager::Ins().GetAllUnlockedHeros().size();
    for (const GMEnum action : {GMEnum::AddGold, GMEnum::AddDiamonds, GMEnum::WinBattle, GMEnum::AddSilver})
        game.Do(action);
    for (const char* text : {"100002-7", "100002", "gems", "100002-", "1"})
        game.Enter("input_item", text, "btn_addItem");
    game.Enter("input_level", "1", "btn_passLv");
    EXPECT_EQ(Held(Gold), gold + 1'000'000);
    EXPECT_EQ(Held(Diamond), diamonds + 100'107);
    game.Do(GMEnum::AddResources);
    EXPECT_EQ(Held(100127), charts + 100);
    EXPECT_FALSE(Console::IsPanelShown());
    game.Do(GMEnum::AddHeroes);
    EXPECT_GT(HeroSystemManager::Ins().GetAllUnlockedHeros().size(), heroes);

    game.Enter("input_drop", "20101-3", "btn_getDrop");
    EXPECT_TRUE(IsOpen("RewardPop"));

    game.Do(GMEnum::SwitchClock);
    EXPECT_EQ(engine::DevicePreferences().GetInt("IsLocalTime"), 1);
    EXPECT_TRUE(GetWindow<GMPresenter>()->View().Part<engine::List>("group/list").ItemAt(7)->Title().find("本地") !=
                std::string::npos);
}

TEST(GM, AddsTrophiesThroughTheirAnimation) {
    Console game;
    for (const auto& step :
         {std::pair(GMEnum::AddTrophies10, 10), {GMEnum::AddTrophies220, 230}, {GMEnum::AddTrophies1000, 1230}}) {
        game.Do(step.first);
        EXPECT_TRUE(IsOpen("R7RankTrophyAnim"));
        game.DeclineOffers();
        EXPECT_EQ(GetData<PlayerDB>().CupNum, step.second);
    }
}

TEST(GM, DeliversAnOrderThatWasPaidLater) {
    Console game;
    const int diamonds = Held(Diamond);
    const ShopResourceCfg* pack = ShopManager::GetCfgByType(ShopResType::Diamond).front();
    LocalGameServices::Behaviour().Pay = LocalGameServices::Mood::PayLater;
    ShowWindow<ShopPresenter>().ClickResource(pack);
    game.Step(1s);
    EXPECT_EQ(Held(Diamond), diamonds);
    for (int time = 0; time < 2; ++time) {
        game.Do(GMEnum::RedeliverOrders);
        EXPECT_EQ(Held(Diamond), diamonds + pack->ResourceNum[1] + pack->ExtraReward[1]);
    }
}

TEST(GM, OpensTheStorePage) {
    Console game;
    std::string log;
    const engine::LogListener listener([&](engine::LogLevel, std::string_view line) { log += line; },
                                       engine::LogListener::Scope::ThisThread);
    setenv("R7_STORE_PAGE", "https://store.example.org/?id=", true);
    game.Do(GMEnum::OpenStorePage);
    unsetenv("R7_STORE_PAGE");
    EXPECT_NE(log.find("https://store.example.org/?id=com.zelko.r7"), log.npos);
}

TEST(GM, SkipsVideosUntilItIsToldNotTo) {
    Console game;
    const auto viewer = std::make_shared<Viewer>();
    ASSERT_TRUE(ISSDK::Ins().ShowRewardedVideo("test", viewer));
    game.Step(1s);
    EXPECT_EQ(viewer->Rewards, "GM免广告");
    EXPECT_EQ(GetData<PlayerDB>().WatchAdvertisementTimes, 1);

    game.Do(GMEnum::SkipAds);
    game.Do(GMEnum::AdTestSuite);
    game.Tap("KitTestSuiteWin/btn_none");
    EXPECT_FALSE(ISSDK::Ins().ShowRewardedVideo("test", viewer));
}

TEST(GM, SteersABattleAgainstACopyOfThePlayer) {
    Console game;
    GetData<PlayerDB>().ChallengeTimes = 3;
    GetData<PlayerDB>().NickName = "Mirror";
    game.Do(GMEnum::MatchSelf);
    game.Do(GMEnum::DragPirates);
    game.SailOut();
    MainBattle& battle = game.Battle();
    EXPECT_EQ(ShownOpponent::Ins().OpponentName, "Mirror");
    EXPECT_FALSE(BattleHooks::Ins().CombatCanDrag) << "each scene resets it";
    game.Summon();

    const int gold = Held(Gold);
    game.Do(GMEnum::AddGold);
    EXPECT_EQ(Held(Gold), gold);
    EXPECT_FALSE(battle.BottomPlayerEntity()->CheckSliverIsEnough(160));
    game.Do(GMEnum::AddSilver);
    EXPECT_TRUE(battle.BottomPlayerEntity()->CheckSliverIsEnough(160));
    game.Enter("input_fruit", "2", "btn_getFruit");
    game.Enter("input_level", "3", "btn_passLv");
    EXPECT_EQ(battle.Manager.SkillSelection().GetSelectedSkillList(battle.BottomPlayerDataInsID), std::vector{2});
    EXPECT_TRUE(battle.Manager.SkillSelection().GetSelectSkillList(battle.TopPlayerDataInsID).Has(3));

    game.Do(GMEnum::ShowDps);
    game.Do(GMEnum::NextWave);
    game.Do(GMEnum::SpeedUp);
    EXPECT_EQ(engine::Clock::TimeScale(), GMTools::GMSpeed);
    game.WaitUntil([] { return !Console::TextOf("GM", "text_dps").ends_with("：0.00"); }, "some damage");
    HeroStatisticsManager::Ins()->PlayerOverflow += 1'000'000'000;
    game.Find<GMPresenter>()->SetWaveTime();
    game.Step(0.5s);
    const std::string meter = Console::TextOf("GM", "text_dps");
    EXPECT_LT(std::stof(meter.substr(meter.rfind("：") + std::strlen("："))), 1e6) << "it has started again";
    game.Do(GMEnum::SpeedUp);
    EXPECT_EQ(engine::Clock::TimeScale(), 1);

    game.Do(GMEnum::WinBattle);
    EXPECT_EQ(battle.BattleState, EBattleState::Win);
    game.Do(GMEnum::LoseBattle);
    EXPECT_EQ(battle.BattleState, EBattleState::Win);
    EXPECT_TRUE(IsOpen("BattleReport"));
}

TEST(GM, DragsAPirateAndLosesABattle) {
    Console game;
    GetData<PlayerDB>().ChallengeTimes = 3;
    game.SailOut();
    MainBattle& battle = game.Battle();
    const BattleBlock& from = *battle.GetMapSystem()->GetPriorityBlock(ECamp::Player);
    ASSERT_TRUE(game.Summon());
    const BattleBlock& to = *battle.GetMapSystem()->GetPriorityBlock(ECamp::Player);
    const engine::Vector2 start = engine::UiRoot::Get().FromWorld(from.Pos.WithZ());
    const engine::Vector2 end = engine::UiRoot::Get().FromWorld(to.Pos.WithZ());
    for (const bool canDrag : {false, true}) {
        if (canDrag) game.Do(GMEnum::DragPirates);
        game.Play(fmt::format("drag {} {} {} {} 0.25\nwait 0.6", start.x, start.y, end.x, end.y));
        EXPECT_EQ(std::pair(from.IsFull(), to.IsFull()), std::pair(!canDrag, canDrag));
    }

    game.Do(GMEnum::LoseBattle);
    EXPECT_EQ(battle.BattleState, EBattleState::Lose);
    game.ReadTheReport();
    game.GoHome();
    EXPECT_EQ(GetData<PlayerDB>().CombatFailCount, 1);
}

TEST(GM, WipesThePlayersData) {
    const TempFolder device;
    {
        Console game(device.Path());
        game.Do(GMEnum::AddGold);
        game.Step(3s);
        game.Do(GMEnum::ClearData);
        game.Step(5s);
        EXPECT_TRUE(engine::App::IsQuitting());
    }
    Console game(device.Path());
    EXPECT_LT(Held(Gold), 1'000'000);
}

TEST(SkillEmulator, AddsAndRemovesSkillsAndMonsters) {
    GameDriver game;
    SkillEmulatorStarter& menu = SkillEmulatorStarter::Start();
    ASSERT_TRUE(game.WaitUntil([&] { return menu.IsReady(); }, "the workbench"));
    const auto press = [&](float x, float aboveBottom) {
        game.Tap(x, 1920 - aboveBottom);
        game.Step(0.2s);
    };
    const auto has = [&](int id) { return SkillComponent::Of(*menu.CurrentEntity).GetSkillByID(id) != nullptr; };
    constexpr float left = 100, middle = 400, right = 650, skillButtons = 130, monsterButtons = 330;
    constexpr int first = 50101, second = 50301;

    press(600, 50);
    game.Play(fmt::format("text {},{}", first, second));
    game.Step(0.1s);
    press(left, skillButtons);
    EXPECT_TRUE(has(first) && has(second));
    game.Step(15s);
    EXPECT_FALSE(RoadDriver::Battle().IsSelfTurn(ECamp::Opponent));
    menu.inputSkillIdText = fmt::format("{},nonsense,{}", first, second);
    press(middle, skillButtons);
    EXPECT_TRUE(!has(first) && has(second));
    press(right, skillButtons);
    EXPECT_FALSE(has(second));

    EntityManager& entities = RoadDriver::Battle().Entities();
    const int monsters = entities.GetMonsterNum();
    press(left, monsterButtons);
    EXPECT_EQ(entities.GetMonsterNum(), monsters + 1);
    press(left, 50);
    press(60, 510);
    EXPECT_EQ(menu.CurrentEntity->ID, 5210011);
    press(middle, monsterButtons);
    EXPECT_EQ(menu.CurrentEntity->ID, GameConfig::Guide::SummonHeroId);
    EXPECT_EQ(entities.GetMonsterNum(), monsters);
    press(right, monsterButtons);
    EXPECT_EQ(menu.boxText, "清除所有怪物");
    EXPECT_EQ(entities.GetMonsterNum(), monsters - 1);
}
