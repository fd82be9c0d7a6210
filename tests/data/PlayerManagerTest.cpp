#include "data/player/PlayerHooks.h"
#include "data/player/PlayerManager.h"

#include "data/RegisterData.h"
#include "data/analytics/Analytics.h"
#include "data/blocks/LevelData.h"
#include "data/blocks/TechnologyData.h"
#include "data/hero/HeroSystemData.h"
#include "data/items/SimDataManager.h"
#include "data/player/IntradayData.h"
#include "data/player/PlayerDB.h"
#include "data/record/DateList.h"
#include "engine/json/Json.h"
#include "engine/scene/Scene.h"
#include "framework/manager/GameModuleManager.h"
#include "support/ExpectLog.h"
#include "support/SaveServer.h"
#include "tables/PlayerIconCfg.h"
#include "tests/data/PlayerFixture.h"

using engine::OrderedMap;
using game::GetData;
using game::LevelData;
using game::PlayerDB;
using game::PlayerManager;
using game::SimDataManager;
using game::TimeManager;

namespace {

class Player : public PlayerFixture {
protected:
    Player()
        : PlayerFixture{{"Global",
                         "ID^Key^Num\nint^string^string[][]\n1^PlayerExp^100004\n2^R7DefaultDifficultyPoint^2\n3^"
                         "PotatoGift^48\n"},
                        {"Items", "ID^Type\nint^int\n100001^1\n100003^1\n100004^1\n100009^1\n"},
                        {"Hero", "ID^CampType^Quality^IsShow\nint^int^int^int\n501001^1^3^1\n501002^1^4^0\n"},
                        {"DivineTreeFruit", "ID^Quality\nint^int\n31^3\n32^3\n41^4\n"},
                        {"PlayerIcon",
                         "ID^Type^LockWay^WayParameter\nint^int^int^int\n11^1^1^501001\n12^1^0^0\n13^1^0^0\n14^1^2^5\n"
                         "15^1^3^100009\n16^1^9^0\n17^1^1^501002\n101^2^0^0\n"},
                        {"ActivityFund", "ID^Type\nint^int\n10^1\n30^1\n40^2\n50^2\n"},
                        {"ShopGiftPack", "ID^LimitType\nint^int\n8^2\n9^1\n"},
                        {"FirstRecharge", "ID^Reward\nint^int[]\n1^7;8;9\n"}} {}

    static PlayerManager& Manager() { return PlayerManager::Ins(); }
    static PlayerDB& Record() { return GetData<PlayerDB>(); }

    // As the start-up does.
    static void StartManagers() {
        game::RegisterData();
        game::GameModuleManager::Register<TimeManager>();
        auto& managers = engine::Scene::Create("managers").Add<game::GameModuleManager>();
        managers.Init();
        managers.StartGame();
    }
    static void AddHero(int cid, int lv, int place) {
        const auto hero = std::make_shared<game::HeroData>(cid, lv);
        if (place >= 0) hero->SetDressedIndex(place);
        GetData<game::HeroSystemData>().AllHeros.Edit().Set(hero->Uid, hero);
    }
};

}   // namespace

TEST_F(Player, RegistersAtTheFirstStart) {
    Manager().Init();
    const int64_t first = now;
    game->Play(2);
    now += 5 * day;
    Restart();
    Manager().Init();
    EXPECT_EQ(Manager().GetRegistTimestamp(), first);
    EXPECT_EQ(Record().RegistTime.Get(), (std::vector<int>{2026, 12, 24, 1, 0, 0}));
}

TEST_F(Player, GetsANameOnce) {
    EXPECT_EQ(Manager().GetPlayerName(), "Playerlayer7") << "from the account";
    Record().NickName = "";
    game::AnalyticsHooks::Ins().Uid = [] { return "abcdefghij"; };
    EXPECT_EQ(Manager().GetPlayerName(), "Playerefghij");
    game::AnalyticsHooks::Ins().Uid = nullptr;
    EXPECT_EQ(Manager().GetPlayerName(), "Playerefghij");

    Record().NickName = "";
    game::ZaveDedi::SetUID("");
    ExpectLog("uid为空，使用随机数作为uid");
    EXPECT_EQ(Manager().GetPlayerName().size(), 12u);
}

TEST_F(Player, CountsByKind) {
    Record().CollectResTimes = {{1, 3}, {2, 4}};
    EXPECT_EQ(Manager().GetCollectTimes(0), 7);
    EXPECT_EQ(Manager().GetCollectTimes(2), 4);
    EXPECT_EQ(Manager().GetCollectTimes(5), 0);
    EXPECT_EQ(Manager().UpdateGetItmesNum(7, 3), 3);
    EXPECT_EQ(Manager().UpdateGetItmesNum(7, 3), 6);
    EXPECT_EQ(Manager().UpdateGiftTimes(7, 2), 2);
    EXPECT_EQ(Manager().GetGiftTimes(7), 2);
    for (const int times : {3, 2}) Manager().UpdatePayAdTimes(7, times);
    EXPECT_EQ(Manager().GetPayAdTimes(7), 2) << "set, not added";
    EXPECT_EQ(Manager().UpdatePetUpgradeTimes(7), 1);
    Record().HeroUpgradeTimes = {{1, 3}, {2, 5}};
    EXPECT_EQ(Manager().GetHeroUpgradeTimes(0), 8);
    EXPECT_EQ(Manager().SetActivityStartTime(3), now);
    EXPECT_EQ(Manager().SetActivityStartTime(3, 55), 55);
    EXPECT_EQ(Manager().UpdateDailyRechage(499), 499);
    EXPECT_EQ(Record().DailyRechage.Get(), (OrderedMap<int, int>{{20'811, 499}}));

    Manager().UpdateFruitComposeTimes({{31, 1}, {41, 2}, {32, 4}});
    EXPECT_EQ(Record().FruitComposeTimes.Get(), (OrderedMap<int, int>{{3, 5}, {4, 2}}));
    Manager().UpdateHeroComposeTimes({{501001, 2}});
    EXPECT_EQ(Record().HeroComposeTimes.Get(), (OrderedMap<int, int>{{3, 2}}));
    Manager().UpdateOldGift(9);
    Manager().UpdateOldGift(9);
    EXPECT_EQ(Record().OldGift.Get(), std::vector<int>{9});
}

TEST_F(Player, SwitchesBetweenTwoBattleSpeeds) {
    for (const auto& speed : {std::pair(2.f, 1.8f), {1.f, 1.2f}}) {
        Record().SwitchSpeed();
        EXPECT_EQ(std::pair(Record().GetCurShowSpeed(), Record().GetCurTimeSpeed()), speed);
    }
}

TEST_F(Player, BeginsEachDayOnceWithFreshCounts) {
    SimDataManager::Ins().ChangeResItemNum(100001, 5, "");
    GetData<game::TechnologyData>().UnlockTech(1, 1);
    Record().AdGoldTimes = 3;
    Record().BuyTicketWithDiamondTimes = 2;
    Record().ShowAnnouncement = 0;
    Record().GiftTimes = {{8, 1}, {9, 1}};
    StartManagers();

    const game::IntradayData& morning = Manager().IntradayData();
    EXPECT_EQ(Record().LastLoginTime, 20'811);
    EXPECT_EQ(Record().LoginDays - morning.LoginDays, 1);
    EXPECT_EQ(Record().AdGoldTimes, 0);
    EXPECT_EQ(Record().BuyTicketWithDiamondTimes, 0);
    EXPECT_EQ(Record().ShowAnnouncement, 1);
    EXPECT_EQ(Record().GiftTimes.Get(), (OrderedMap<int, int>{{8, 0}, {9, 1}})) << "one is limited by day";
    EXPECT_EQ(morning.TalentCount, 1);
    SimDataManager::Ins().ChangeResItemNum(100001, 7, "");
    EXPECT_EQ(Record().GetItmesNum->Get(100001) - morning.GetItemsNum->Get(100001), 7);

    const auto startAt = [this](int64_t seconds) {
        game->Play(2);
        now = seconds;
        Restart();
        StartManagers();
        return Record().LoginDays.Get();
    };
    EXPECT_EQ(startAt(now + 60), 1) << "still the same day";
    EXPECT_EQ(startAt(now + 5 * day), 2);
    SetNow((now / day + 1) * day - 1);
    game->Play(3);
    EXPECT_EQ(Record().LoginDays, 3) << "midnight";
}

TEST_F(Player, IsRewardedOnceForEachNewVersion) {
    const auto play = [](const char* version) { game::SaveParams::Ins().AppVer = version; };
    play("1.9.3");
    EXPECT_FALSE(Manager().CanReceiveAnnouncementReward()) << "began with it";
    EXPECT_TRUE(Manager().CanReceiveVersionPreviewReward());
    Record().VersionPreviewRewardVersion = "1.9";
    EXPECT_FALSE(Manager().CanReceiveVersionPreviewReward());

    play("1.10.0");
    EXPECT_TRUE(Manager().CanReceiveVersionPreviewReward());
    EXPECT_TRUE(Manager().CanReceiveAnnouncementReward());
    Record().AnnouncementRewardVersion = "1.10";
    EXPECT_FALSE(Manager().CanReceiveAnnouncementReward());
    play("1.11.0");
    EXPECT_TRUE(Manager().CanReceiveAnnouncementReward());
}

TEST_F(Player, ReportsTrophiesAndOldHeroesToTheAnalytics) {
    const char* heroes =
        R"({"Name":"HeroSystem_DB","Ver":0,"AllHeros":{"b":{"Uid":"b","Cid":7},"a":{"Uid":"a","Cid":5}}})";
    const engine::Json snapshot = {{"HeroSystem_DB", heroes},
                                   {"PlayerDB", R"({"Name":"PlayerDB","Ver":3,"CupNum":40})"}};
    ASSERT_TRUE(game->Wait(game->store.SyncToDB(snapshot, game::LocalDataManager::Import::Everything)));

    std::vector<std::string> reports;
    game::AnalyticsHooks::Ins().UserSet = [&](std::string_view property, int value) {
        reports.push_back(fmt::format("{} {}", property, value));
    };
    game::AnalyticsHooks::Ins().Track = [&](std::string_view event, std::string properties, bool) {
        reports.push_back(fmt::format("{} {}", event, properties));
    };
    Record().CupNum += 25;
    EXPECT_EQ(reports, (std::vector<std::string>{"player_cup 40", "player_cup 65"}));
    reports.clear();
    GetData<game::HeroSystemData>();
    EXPECT_EQ(reports, std::vector<std::string>{R"(hero_get {"hero_list":[7,5]})"});
}

TEST_F(Player, UnlocksAvatarsByWhatHeOwnsAndPassed) {
    int updates = 0;
    const auto update = Manager().AvatarsUnlocked.Add([&] { ++updates; });
    AddHero(501002, 1, -1);
    GetData<LevelData>().CurrentLevel = 5;
    Manager().EnterScene(nullptr);
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(Record().UnlockAvatarList->Keys(), (std::vector<int>{12, 13, 101}));
    EXPECT_TRUE(Record().NewUnlockAvatarList->empty()) << "free ones are no news";
    EXPECT_EQ(Manager().GetPlayerAvatar()->ID, 12);
    EXPECT_EQ(Manager().GetPlayerAvatarFrame()->ID, 101);

    GetData<LevelData>().CurrentLevel = 6;
    AddHero(501001, 1, -1);
    SimDataManager::Ins().ChangeResItemNum(100009, 1, "");
    SimDataManager::Ins().ChangeResItemNum(100009, 1, "");
    EXPECT_EQ(updates, 2);
    EXPECT_EQ(Record().NewUnlockAvatarList->Keys(), (std::vector<int>{11, 14, 15}));
    Manager().RemoveNewUnlockAvatar(14);
    EXPECT_FALSE(Manager().IsNewUnlockAvatar(14));
    EXPECT_TRUE(Manager().IsUnlockAvatar(14));

    Record().AvatarID = 999;
    ExpectLog("未找到头像，请检查PlayerIcon表，头像ID999");
    EXPECT_EQ(Manager().GetPlayerAvatar(), nullptr);
}

TEST_F(Player, TakesFundRewardsOfPassedLevels) {
    const auto pass = [](int level) { GetData<LevelData>().CurrentLevel = level + 1; };
    pass(9);
    EXPECT_FALSE(Manager().CheckReceiveReward(1));
    EXPECT_EQ(Manager().GetOpenFundViewType(), 1);
    pass(10);
    EXPECT_EQ(Manager().CheckFundBtnState(1), game::BtnState::ShowRedPonit);
    Manager().ReceiveFundReward(1, 10, 0);
    EXPECT_EQ(Manager().CheckFundBtnState(1), game::BtnState::HideRedPoint);
    Manager().BuyFund(1, 1);
    EXPECT_TRUE(Manager().CheckReceiveReward(1));
    Manager().ReceiveFundReward(1, 10, 1);
    EXPECT_FALSE(Manager().CheckReceiveReward(1)) << "premium is not bought";

    pass(29);
    EXPECT_EQ(Manager().CheckFundBtnState(2), game::BtnState::Lock);
    pass(30);
    EXPECT_EQ(Manager().CheckFundBtnState(2), game::BtnState::HideRedPoint);
    pass(40);
    Manager().ReceiveFundReward(1, 30, 0);
    Manager().ReceiveFundReward(1, 30, 1);
    EXPECT_EQ(Manager().GetOpenFundViewType(), 2);
}

TEST_F(Player, TakesTheFirstRechargeOverThreeDays) {
    const auto open = [] {
        std::vector<int> days;
        for (int each = 0; each < 3; ++each)
            if (!Manager().CheckReceiveFirstReward(1, each)) days.push_back(each);
        return days;
    };
    EXPECT_EQ(open(), std::vector<int>{});
    EXPECT_TRUE(Manager().CheckShowFirstCharge());

    SetNow(20'812 * day - 1);   // a second before midnight
    Manager().BuyFirstRecharge(1);
    EXPECT_EQ(open(), std::vector<int>{0});
    SetNow(20'812 * day);
    EXPECT_EQ(open(), (std::vector<int>{0, 1}));
    SetNow(20'830 * day);
    Manager().ReceiveFirstReward(1, 2);
    Manager().ReceiveFirstReward(1, 0);
    EXPECT_EQ(Record().NewFirstRechargeReceive->Get(1), (std::vector<int>{0, 2}));
    EXPECT_EQ(open(), std::vector<int>{1});
    EXPECT_TRUE(Manager().CheckFirstRechargeReceive());
    EXPECT_TRUE(Manager().CheckShowFirstCharge());
    Manager().ReceiveFirstReward(1, 1);
    EXPECT_FALSE(Manager().CheckFirstRechargeReceive());
    EXPECT_FALSE(Manager().CheckShowFirstCharge());
}

TEST_F(Player, SeesTimedOffersAsLongAsTheyRun) {
    EXPECT_TRUE(Manager().CheckPotatoGiftShow());
    Record().PotatoGiftPopTime = game::ToDateList(now);
    SetNow(now + 48 * 3600);
    EXPECT_TRUE(Manager().CheckPotatoGiftShow());
    SetNow(now + 1);
    EXPECT_FALSE(Manager().CheckPotatoGiftShow());

    // Seven days from the player's first one, once the feature is unlocked.
    bool isUnlocked = false;
    int starts = 0;
    game::PlayerHooks::Ins().IsSevenDayUnlocked = [&] { return isUnlocked; };
    const auto start = Manager().SevenDayStarted.Add([&] { ++starts; });
    Record().RegistTime = game::ToDateList(now - 3 * day);
    EXPECT_EQ(Manager().GetSevenTime(), 3 * day);
    EXPECT_EQ(starts, 0);
    isUnlocked = true;
    EXPECT_EQ(Manager().GetSevenTime(), 3 * day);
    EXPECT_EQ(Manager().GetSevenTime(), 3 * day);
    EXPECT_EQ(starts, 1);
    Manager().SetSevenUnlockTime(true);
    EXPECT_EQ(Manager().GetSevenTime(), 0);
}

TEST_F(Player, LeavesTheDeviceWhenTheServerHasEverything) {
    int exitCode = 0;
    const auto leave = [&] {
        exitCode = 0;
        game::SaveParams::Ins().ExitApp = [&](int code) { exitCode = code; };
        engine::Life life;
        Spawn(life, Manager().ChangeAccount());
        game->PlayUntil([&] { return exitCode != 0; });
        return exitCode;
    };
    const auto isStored = [&] { return !std::filesystem::is_empty(folder.Path()); };

    // Without a server the data stays, and the next start must not replace it.
    Record().Lv = 5;
    EXPECT_EQ(leave(), 10001);
    EXPECT_TRUE(isStored());

    SaveServer server;
    server.Start();
    game::SaveParams::Ins().Host = server.Address();
    Record().Lv = 6;
    EXPECT_EQ(leave(), 1002);
    EXPECT_FALSE(isStored());
    EXPECT_NE(server.Saved("player7").Get("PlayerDB").find(R"("Lv":6)"), std::string::npos);
    game.reset();   // hangs up
}
