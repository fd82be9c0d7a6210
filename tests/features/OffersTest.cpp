#include "battle/flow/MainBattle.h"
#include "data/blocks/BillData.h"
#include "data/blocks/DailyGiftPackData.h"
#include "data/blocks/GiftPackPushData.h"
#include "data/blocks/LevelData.h"
#include "data/blocks/PiggyBankData.h"
#include "data/hero/HeroData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Device.h"
#include "engine/core/Callback.h"
#include "engine/ui/UiRoot.h"
#include "features/ladder/SeasonManager.h"
#include "features/purchases/Goods.h"
#include "features/shop/market/ShopManager.h"
#include "features/shop/offers/ChapterAchievementWindow.h"
#include "features/shop/offers/DailyGiftPackWindow.h"
#include "features/shop/offers/FirstRechargeWindow.h"
#include "features/shop/offers/FundTools.h"
#include "features/shop/offers/GetTicketWindow.h"
#include "features/shop/offers/GiftPackPushManager.h"
#include "features/shop/offers/PiggyBankManager.h"
#include "features/shop/offers/PotatoGiftWindow.h"
#include "features/task/checkin/CheckInStrip.h"
#include "framework/define/PlayerPrefsDefine.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/time/TimeManager.h"
#include "framework/ui/WindowKit.h"
#include "net/sdk/LocalGameServices.h"
#include "support/RoadDriver.h"
#include "support/TempFolder.h"
#include "tables/ShopGiftPackCfg.h"
#include "tables/TimeGiftPackCfg.h"
#include "tables/TimeGiftPackGroupCfg.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/popups/FuncPushManager.h"
#include "ui_common/reddot/RedDotManager.h"

#include <gtest/gtest.h>

using namespace game;
using namespace std::chrono_literals;
using goods::Click;
using enum DailyGiftPackType;

namespace {

enum { Gold = 100001, Diamond = 100002, Ticket = 100003, BronzeKey = 100129, SilverKey = 100130, TigerChips = 100317 };
enum { Hour = 3600, Day = 24 * Hour, Tiger = 508001 };

PlayerDB& Player() { return GetData<PlayerDB>(); }
GiftPackPushManager& Packs() { return GiftPackPushManager::Ins(); }
int Held(int item) { return SimDataManager::Ins().GetResItemNum(item); }
void Give(int item, int count) { SimDataManager::Ins().ChangeResItemNum(item, count, {}); }
int64_t Now() { return TimeManager::GetCurSeconds(); }
void SetNow(int64_t moment) {
    engine::Clock::SetDeviceNow(moment);
    TimeManager::SetSeconds(moment);
}
int64_t InUtc8(int month, int day, int hour = 0) { return engine::MomentOf({2027, month, day, hour}, engine::Utc8); }
BasePersenter* Find(std::string_view window) { return ZaveDedi::UIMgr().GetWindowWithName(window); }
engine::UiObject* CityButton(std::string_view id) { return GetWindow<CityPresenter>()->GetBtnByName(id); }
bool HasRedDot(std::string_view id) { return CityEntries::StateOf(id) == BtnState::ShowRedPonit; }

class Offers : public testing::Test {
protected:
    void SetUp() override { Start(); }
    void Start() {
        game.reset();
        game.emplace(device.Path());
        engine::DevicePreferences().Set(PlayerPrefsDefine::IsLocalTime, 1);
        engine::Clock::SetDeviceNow(engine::MomentOf({2026, 12, 5, 4}));   // early in a season, far from both midnights
        game->EnterCity();
        game->Step(0.2s);
    }
    void Unlock() {
        Player().Lv = 50;
        Player().MaxCupNum = 1;
        CityEntries::RefreshAll();
    }
    void JumpTo(int64_t moment) {
        SetNow(moment);
        game->Step(1.1s);
    }
    // A button moves while its window pops up.
    void Tap(const std::string& path) {
        game->Step(0.4s);
        game->Tap(path);
        game->Step(0.1s);
    }
    void TapInCity(std::string_view id) {
        const engine::UiObject* button = CityButton(id);
        ASSERT_TRUE(button) << id;
        const engine::Vector2 place = button->ToGlobal({button->Width() / 2, button->Height() / 2});
        game->Tap(place.x, place.y);
        game->Step(0.1s);
    }
    void PayInStore() {
        game->Step(0.1s);
        EXPECT_TRUE(engine::UiRoot::Get().FindTapPlace("KitPayWin/btn_buy"));
        Tap("KitPayWin/btn_buy");
    }
    void Close(std::initializer_list<const char*> windows = {"RewardPop", "SeniorReward"}) {
        for (const char* name : windows)
            if (BasePersenter* window = Find(name)) window->Close();
        game->Step(0.1s);
    }

    TempFolder device;
    std::optional<RoadDriver> game;
};

}   // namespace

TEST_F(Offers, ANewRankBringsAPackThatPopsUpOnceAndIsBoughtFromTheCity) {
    Player().MaxCupNum = Player().CupNum = 335;   // one win short of the fourth big rank
    CheckInStrip::Claim();                        // or its window joins the queue
    game->SailOut();
    game->Battle().Surrender(battle::ECamp::Opponent);
    game->ReadTheReport();
    game->Tap("X_SettlementWin/btn_exit");
    game->WaitUntil([] { return Find("GiftPackPush"); }, "the offer");
    Tap("GiftPackPushWin/btn_close");
    game->WaitUntil([] { return !FuncPushManager::Ins().IsRunning(); }, "the last pop-up");
    EXPECT_EQ(FuncPushManager::Ins().GetNeedPopViewCount(), 0);

    Start();
    game->WaitUntil([] { return Find("GiftPackPush"); }, "the offer after a restart");
    Tap("GiftPackPushWin/btn_close");
    game->WaitUntil([] { return !FuncPushManager::Ins().IsRunning(); }, "the last pop-up");
    game->Step(0.2s);
    EXPECT_NEAR(double(Packs().GetRemainSeconds(1011)), 12 * Hour, 60);
    EXPECT_TRUE(CityButton("1011")->Title().starts_with("1")) << "it shows the countdown";
    const int diamonds = Held(Diamond);
    TapInCity("1011");
    Tap("GiftPackPushWin/btn_buy");
    PayInStore();
    EXPECT_EQ(Held(Diamond), diamonds + 100);
    EXPECT_FALSE(Find("GiftPackPush") || CityButton("1011"));
    EXPECT_EQ(GetData<GiftPackPushData>().GiftLevel, 2);
}

TEST_F(Offers, EachEventPushesItsGroupOnlyWhenTheConditionHolds) {
    using namespace EventConfig;
    engine::IntBus& bus = ZaveDedi::EventMgr();
    const auto lose = [&](int times) {
        GetData<LevelData>().MainFailTimes = times;
        bus.Send(OnCombatFail);
    };
    const auto raiseTiger = [&](int level, int chips) {
        if (chips != Held(TigerChips)) Give(TigerChips, chips - Held(TigerChips));
        HeroData hero;
        hero.Cid = Tiger, hero.Lv = level;
        bus.Send(OnHeroLevelUp, {&hero});
    };
    const auto enterBeforeSeasonEnd = [](int seconds) {
        SetNow(engine::MomentOf({2026, 1, 10}));
        SeasonManager::Ins().RefreshSeasonCfg();
        ASSERT_TRUE(SeasonManager::Ins().CurrentSeasonCfg);
        SetNow(SeasonManager::Ins().CurrentEndTimestamp - seconds);
        Packs().EnterScene(nullptr);
    };
    struct Case {
        int Cups;
        engine::Callback<void()> Event;
        int Pack;
    };
    const Case cases[] = {
        {200, [&] { bus.Send(OnRankUp, {5}); }, 1021},
        {199, [&] { bus.Send(OnRankUp, {5}); }, 0},
        {200, [&] { bus.Send(OnRankUp, {4}); }, 0},
        {200, [&] { lose(3); }, 2011},
        {200, [&] { lose(2); }, 0},
        {200, [&] { bus.Send(OnResourceNotEnough, {Gold}); }, 3011},
        {200, [&] { bus.Send(OnResourceNotEnough, {TigerChips}); }, 3021},
        {200, [&] { bus.Send(OnResourceNotEnough, {Diamond}); }, 0},
        {200, [&] { bus.Send(OnHeroUnlock, {Tiger}); }, 4011},
        {200, [&] { bus.Send(OnHeroUnlock, {501001}); }, 0},
        {200, [&] { raiseTiger(4, 0); }, 5011},
        {200, [&] { raiseTiger(4, 500); }, 0},
        {200, [&] { raiseTiger(5, 0); }, 0},
        {200,
         [&] {
             bus.Send(OnLottery, {1, 9});
         },
         6011},
        {200,
         [&] {
             bus.Send(OnLottery, {1, 10});
         },
         0},
        {200, [&] { bus.Send(SystemUnlockFirst, {"ArenaSeasonPass"}); }, 7011},
        {200, [&] { bus.Send(SystemUnlockFirst, {"Bag"}); }, 0},
        {880, [&] { enterBeforeSeasonEnd(3 * Day + 1); }, 0},
        {880, [&] { enterBeforeSeasonEnd(3 * Day); }, 8011},
        {600, [&] { enterBeforeSeasonEnd(3 * Day + 1); }, 0},   // both kinds of season end together
        {600, [&] { enterBeforeSeasonEnd(3 * Day); }, 8021},
    };
    for (const Case& each : cases) {
        Player().CupNum = each.Cups;
        for (int attempt = 0; attempt < 60; ++attempt) each.Event();   // some groups fire by chance
        EXPECT_EQ(Packs().GetNeedPushPacks(), each.Pack ? std::vector{each.Pack} : std::vector<int>()) << &each - cases;
        GetData<GiftPackPushData>().PushPackDict.Edit().clear();
    }
}

TEST_F(Offers, PacksKeepTheirLimitExpireAndCoolDown) {
    GiftPackPushData& data = GetData<GiftPackPushData>();
    engine::IntBus& bus = ZaveDedi::EventMgr();
    Player().CupNum = 200;
    data.GiftLevel = 2;
    bus.Send(EventConfig::OnLottery, {1, 1});
    for (const int rank : {3, 5}) bus.Send(EventConfig::OnRankUp, {rank});
    for (const int hero : {+Tiger, 528001}) bus.Send(EventConfig::OnHeroUnlock, {hero});
    EXPECT_EQ(Packs().GetNeedPushPacks(), (std::vector{6012, 1012, 4012})) << "one of each kind, and three in all";

    const int64_t start = Now();
    TapInCity("6012");
    JumpTo(start + 2 * Hour - 3);
    EXPECT_TRUE(Find("GiftPackPush"));
    game->Step(3s);
    EXPECT_FALSE(Find("GiftPackPush") || CityButton("6012"));
    EXPECT_EQ(data.GiftLevel, 1);
    JumpTo(start + 12 * Hour);
    EXPECT_TRUE(Packs().GetNeedPushPacks().empty()) << "the city's countdown ends them";
    EXPECT_EQ(data.GiftLevel, 1);
    EXPECT_EQ(FuncPushManager::Ins().GetNeedPopViewCount(), 0) << "an offer that is over doesn't pop up";

    Packs().OnGiftPackInvalid(6012, GiftPackEnd::Bought);
    EXPECT_EQ(data.GiftLevel, 1) << "a late order changes nothing";
    data.GiftLevel = 2;
    const int64_t end = data.CDPackDict->Get(6012) + GetRow<TimeGiftPackGroupCfg>(601).CD * 60;
    for (const int late : {0, 1}) {
        SetNow(end + late);
        Packs().EnterScene(nullptr);
        bus.Send(EventConfig::OnLottery, {1, 1});
        EXPECT_EQ(Packs().GetPushPackOpenTime(6012), late ? Now() : 0);
    }
    Packs().OnGiftPackInvalid(6012, GiftPackEnd::Bought);
    EXPECT_EQ(data.GiftLevel, 2) << "the highest for a player who has never paid";

    GetData<BillData>().LevelId = 0;
    bus.Send(EventConfig::OnRankUp, {7});
    EXPECT_TRUE(Packs().GetNeedPushPacks().empty()) << "without a pay level";
}

TEST_F(Offers, ThePayLevelSetsTheGiftLevelAtTheNextStart) {
    GetData<BillData>().LevelId = 1;
    GetData<GiftPackPushData>().PushPackDict.Edit().Set(5, Now());   // a pack that has left the table
    Start();
    EXPECT_EQ(GetData<GiftPackPushData>().GiftLevel, 3);
    EXPECT_TRUE(Packs().GetNeedPushPacks().empty());
    GetData<GiftPackPushData>().GiftLevel = 2;
    Start();
    EXPECT_EQ(GetData<GiftPackPushData>().GiftLevel, 2);
}

TEST_F(Offers, EachGiftListTurnsOverOncePerPeriodAtMidnightInUtc8) {
    struct Case {
        DailyGiftPackType Type;
        int Gift;
        int64_t Start, End;
    };
    const Case cases[] = {
        {DailyGiftPack, 212, InUtc8(1, 1, 7), InUtc8(1, 2)},       // across midnight UTC
        {WeeklyGiftPack, 312, InUtc8(1, 4, 10), InUtc8(1, 11)},    // a Monday
        {WeeklyGiftPack, 312, InUtc8(1, 16, 23), InUtc8(1, 18)},   // a Saturday
        {WeeklyGiftPack, 312, InUtc8(1, 24, 10), InUtc8(2, 1)},    // a Sunday waits eight days
        {MonthlyGiftPack, 412, InUtc8(2, 2), InUtc8(3, 1)},
    };
    PlayerManager& player = PlayerManager::Ins();
    for (const Case& each : cases) {
        SCOPED_TRACE(&each - cases);
        GetData<DailyGiftPackData>().RefreshTimestampDict.Edit().clear();
        Player().GiftPackRefreshCountDict.Edit().clear();
        SetNow(each.Start);
        DailyGifts::UpdateRefreshTime();
        EXPECT_EQ(DailyGifts::GetPartRemainTime(each.Type), each.End - each.Start);
        for (const auto& [offset, left] : {std::pair(-5, 1), {1, 0}, {Hour, 1}}) {
            player.UpdateGiftTimes(each.Gift, 1);
            JumpTo(each.End + offset);
            DailyGifts::UpdateRefreshTime();
            EXPECT_EQ(player.GetGiftTimes(each.Gift), left) << offset;
        }
    }
    for (int day = 2; day <= 9; ++day) {
        SetNow(InUtc8(3, day, 12));
        DailyGifts::UpdateRefreshTime();
        EXPECT_EQ(DailyGifts::GetGifts(DailyGiftPack)[0].Id, Player().GetGiftPackRefreshCount(2) < 7 ? 211 : 221);
    }
    EXPECT_EQ(Player().GetGiftPackLoop(2), 2);
}

TEST_F(Offers, TheFirstDailyGiftIsFreeAndItsRedDotGoesOutAndComesBack) {
    EXPECT_FALSE(CityButton("DailyGiftPack"));
    Unlock();
    JumpTo(InUtc8(1, 5, 12));
    EXPECT_TRUE(HasRedDot("DailyGiftPack"));
    TapInCity("DailyGiftPack");
    const int gold = Held(Gold);
    Tap("DailyGiftPackWin/gift1/reward0");
    EXPECT_EQ(Held(Gold), gold) << "a tap on a reward only explains it";
    Close({"ResPop"});
    Tap("DailyGiftPackWin/gift1/btn_buy");
    EXPECT_EQ(Held(Gold), gold + 100);
    Close();

    Player().AdMonthCardDeadline = Now() + Hour;
    for (const char* tab : {"btn_gift1", "btn_gift2", "btn_gift3"}) {
        Click("DailyGiftPack", tab);
        for (int tap = 0; tap < 3; ++tap) {
            Click("DailyGiftPack", "list_gift/gift1");
            Close();
        }
    }
    EXPECT_EQ(Held(Gold), gold + 3 * 100 + 2 * 200);
    EXPECT_FALSE(RedDotManager::Ins().IsActive("211"));
    Tap("DailyGiftPackWin/button_return");
    EXPECT_FALSE(HasRedDot("DailyGiftPack"));
    JumpTo(InUtc8(1, 6, 9));
    EXPECT_TRUE(HasRedDot("DailyGiftPack"));
}

TEST_F(Offers, AnOpenWindowGetsItsNewGiftsAtMidnight) {
    Unlock();
    JumpTo(InUtc8(1, 5, 23));
    TapInCity("DailyGiftPack");
    const auto countdown = [] { return RoadDriver::TextOf("DailyGiftPack", "text_countdown_time"); };
    for (int day = 1; day <= 2; ++day) {
        const int gold = Held(Gold);
        Tap("DailyGiftPackWin/gift1/btn_buy");
        EXPECT_EQ(Held(Gold), gold + 100) << "the first gift of day " << day << " is free";
        Close();
        JumpTo(InUtc8(1, 6) + 1);
        EXPECT_TRUE(countdown().starts_with("23:59:")) << countdown();
    }
}

TEST_F(Offers, DaysWithAPurchaseFillTheMonthsStages) {
    const auto& data = GetData<DailyGiftPackData>();
    for (const int64_t moment :
         {InUtc8(1, 27, 1), InUtc8(1, 27, 23), InUtc8(1, 28, 1), InUtc8(1, 29, 1), InUtc8(1, 30, 1)}) {
        SetNow(moment);
        EXPECT_TRUE(DailyGifts::Delivery({54, "54;312"}));
    }
    EXPECT_EQ(data.RechargeDay, 4);
    Close();
    ShowWindow<DailyGiftPackPresenter>();
    const int diamonds = Held(Diamond);
    for (const auto& [stage, claimed] :
         {std::pair("stage1", 0), {"stage0", 1}, {"stage0", 1}, {"stage1", 2}, {"stage2", 2}}) {
        Tap(std::string("DailyGiftPackWin/") + stage);
        EXPECT_EQ(data.RewardCount, claimed) << stage;
        Close({"RewardPop", "ResPop"});
        for (int place = 0; place < 3; ++place) {
            const std::string reward = "progress_bar/stage" + std::to_string(place) + "/reward";
            auto& label = GetWindow<DailyGiftPackPresenter>()->View().Part<engine::UiComponent>(reward);
            EXPECT_EQ(label.GetController("mask").Index(), place < claimed) << stage << reward;
        }
    }
    EXPECT_EQ(Held(SilverKey), 3);
    EXPECT_EQ(Held(Diamond), diamonds + 200);
    Close({"DailyGiftPack"});

    SetNow(InUtc8(2, 1));
    DailyGifts::Delivery({54, "54;312"});
    DailyGifts::UpdateRewardProgress();
    EXPECT_EQ(data.RechargeDay, 1) << "a late order counts for the new month";
    EXPECT_EQ(data.RewardCount, 0);

    for (const auto& [days, progress] : {std::pair(0, 0.5f), {1, 1.f}, {5, 2.5f}, {7, 3.f}, {9, 3.f}})
        EXPECT_FLOAT_EQ(DailyGifts::GetProgress({1, 3, 7}, days), progress);
}

TEST_F(Offers, TheWelcomeOfferPopsUpDailyAndStaysUntilEveryBoughtDayIsTaken) {
    using enum FirstRechargeState;
    EXPECT_FALSE(FirstRechargePresenter::CheckPop() || CityButton("FirstRecharge"));
    Unlock();
    Start();
    Tap("FirstChargeWin/btn_buy");
    PayInStore();
    const int gold = Held(Gold);
    Tap("FirstChargeWin/page0/day1");
    Close({"ResPop"});   // a locked day only explains its rewards
    Tap("FirstChargeWin/page0/day0");
    EXPECT_EQ(Held(Gold), gold + 1000);
    EXPECT_EQ(FirstRechargePresenter::GetCurState(1, 0), Received);
    EXPECT_EQ(FirstRechargePresenter::GetCurState(1, 1), Lock);
    Close();
    Tap("FirstChargeWin/tab1");
    Tap("FirstChargeWin/btn_buy");
    PayInStore();
    Tap("FirstChargeWin/btn_close");
    for (const char* card : {"MonthCardWin", "AdMonthCardWin"}) {
        game->Step(0.6s);
        Tap(card + std::string("/btn_close"));
    }
    EXPECT_EQ(FuncPushManager::Ins().GetNeedPopViewCount(), 0);

    JumpTo(engine::NextMidnight(Now()) + Day);
    EXPECT_EQ(FuncPushManager::Ins().GetNeedPopViewCount(), 1);
    for (const char* pack : {"0", "1"}) {
        EXPECT_TRUE(FirstRechargePresenter::CheckPop() && HasRedDot("FirstRecharge")) << pack;
        TapInCity("FirstRecharge");
        Tap(std::string("FirstChargeWin/tab") + pack);
        for (const char* day : {"/list_day/day0", "/list_day/day1", "/list_day/day2"}) {
            Click("FirstRecharge", std::string("action/list_price/page") + pack + day);
            Close();
        }
        Tap("FirstChargeWin/btn_close");
        game->Step(1s);
    }
    EXPECT_EQ(Held(Gold), gold + 3000 + 10000);
    EXPECT_FALSE(FirstRechargePresenter::CheckPop() || CityButton("FirstRecharge"));
}

TEST_F(Offers, TheSpecialGiftRunsFromTheFirstLook) {
    EXPECT_FALSE(CityButton("PotatoGift"));
    Unlock();
    JumpTo(Now() + 5 * Day);
    EXPECT_EQ(CityButton("PotatoGift")->Title(), Text("SYSTEM_POTATOGIFT"));
    TapInCity("PotatoGift");
    EXPECT_NEAR(double(PotatoGiftPresenter::GetRemainTime()), 48 * Hour, 1);
    Tap("PotatoGiftWin/btn_close");
    JumpTo(Now() + 47 * Hour + 60);
    EXPECT_TRUE(CityButton("PotatoGift")->Title().starts_with("00:58"));

    TapInCity("PotatoGift");
    JumpTo(Now() + Hour);
    EXPECT_FALSE(CityButton("PotatoGift") || Find("PotatoGift")->View().Part("action/text_content2").IsVisible());
    Tap("PotatoGiftWin/btn_buy");
    PayInStore();
    EXPECT_EQ(Held(Diamond), 500) << "an open window still sells it";
    EXPECT_FALSE(Find("PotatoGift"));
}

TEST_F(Offers, AFundShowsTheWayToItsFirstMilestone) {
    for (const auto& [passedLevel, filled] : {std::pair{2, 0.f}, {4, 2 / 4.5f}, {7, 1.f}}) {
        GetData<LevelData>().CurrentLevel = passedLevel + 1;
        ZaveDedi::UIMgr().ShowWindowWithName("Fund");
        game->Step(0.1s);
        auto& first = static_cast<engine::UiComponent&>(*Find("Fund")->View().Part<engine::List>("list").ItemAt(0));
        EXPECT_FLOAT_EQ(first.Get("line_bar").ScaleY(), filled) << passedLevel;
        Close({"Fund"});
    }
}

TEST_F(Offers, APatrolWithoutTicketsLeadsToThreePurchasesAUtcDay) {
    Unlock();
    Player().MaxCupNum = Player().CupNum = 110;
    CityEntries::RefreshAll();
    Give(Diamond, 1000);
    ZaveDedi::UIMgr().ShowWindowWithName("MainLevelPatrol");
    Tap("MainLevelPatrol/act/btn_confirm");
    Tap("GetTicketWin/btn_buy");
    EXPECT_EQ(Held(Ticket), 15);
    EXPECT_FALSE(Find("GetTicket") || Find("MainLevelPatrol"));

    int calls = 0;
    const auto tryFourTimes = [&](const char* button) {
        const int before = Held(Ticket);
        for (int attempt = 0; attempt < 4; ++attempt) {
            ShowWindow<GetTicketPresenter>(false, [&] { ++calls; });
            Tap(std::string("GetTicketWin/") + button);
        }
        Close({"GetTicket"});
        return Held(Ticket) - before;
    };
    Player().AdMonthCardDeadline = Now() + 5 * Day;
    EXPECT_EQ(tryFourTimes("btn_buy"), 2 * 15);
    EXPECT_EQ(tryFourTimes("btn_ad"), 3 * 5);
    EXPECT_EQ(calls, 5);
    JumpTo(engine::NextMidnight(Now()) - 30);
    EXPECT_EQ(tryFourTimes("btn_buy"), 0);
    GetData<LevelData>().PatrolTimes = 3;
    ZaveDedi::UIMgr().ShowWindowWithName("MainLevelPatrol");
    ShowWindow<GetTicketPresenter>();
    game->Step(0.5s);
    for (const char* left : {"0", "3"}) {
        EXPECT_TRUE(RoadDriver::TextOf("GetTicket", "ActMain/diamond_text_tag").ends_with(left));
        EXPECT_TRUE(RoadDriver::TextOf("MainLevelPatrol", "act/text_times_count").starts_with(left));
        JumpTo(engine::NextMidnight(Now()));
    }
    Close({"GetTicket", "MainLevelPatrol"});
    EXPECT_EQ(tryFourTimes("btn_buy") + tryFourTimes("btn_ad"), 3 * 15 + 3 * 5);
}

TEST_F(Offers, EveryVideoPaysWhenWatchedOrWithTheAdFreeCardAndNotWhenSkipped) {
    struct Video {
        const char* Window;
        std::vector<std::string> Clicks;
        int Item, Count;
    };
    const Video videos[] = {
        {"Shop", {"com_shop/com_daily_goods/list/good0"}, Diamond, 30},
        {"Shop", {"com_shop/com_gold/list/good0"}, Gold, 200},
        {"Shop", {"com_shop/com_box/box_normal/btn_ad"}, Gold, 50},
        {"Shop", {"com_shop/com_box/box_superior/btn_ad"}, Gold, 150},
        {"DailyGiftPack", {"btn_gift1", "list_gift/gift1"}, Ticket, 2},
        {"DailyGiftPack", {"btn_gift2", "list_gift/gift1"}, BronzeKey, 1},
        {"DailyGiftPack", {"btn_gift3", "list_gift/gift1"}, SilverKey, 1},
        {"GetTicket", {"ActMain/btn_ad"}, Ticket, 5},
    };
    enum Way { Skips, Watches, HasCard };
    Unlock();
    game->Step(1s);
    Player().FreeDimondTimes = Player().FreeGoldTimes = 1;
    PlayerManager::Ins().UpdateGiftTimes(211, 1);
    const auto boxTimes = GetData<ShopData>().AdBoxTiming.Get();
    for (const Video& video : videos)
        for (const Way way : {Skips, Watches, HasCard}) {
            SCOPED_TRACE(video.Clicks[0] + " " + std::to_string(way));
            GetData<ShopData>().AdBoxTiming = boxTimes;
            Player().AdMonthCardDeadline = way == HasCard ? Now() + Hour : 0;
            ZaveDedi::UIMgr().ShowWindowWithName(video.Window);
            game->Step(0.4s);
            const int before = Held(video.Item);
            for (const std::string& part : video.Clicks) Click(video.Window, part);
            if (way != HasCard) Tap("ADWin/btn_submit");
            if (way == Skips) Tap("KitVideoWin/btn_skip");
            game->WaitUntil([] { return !Find("KitVideo"); }, "the end of the video");
            if (way != HasCard) game->Step(0.1s);
            EXPECT_EQ(Held(video.Item), before + (way == Skips ? 0 : video.Count));
            Close({"RewardPop", "SeniorReward", video.Window});
        }
}

TEST_F(Offers, APiggyBankRunsForItsHoursAndSellsOnlyWhenFull) {
    using enum PiggyBankState;
    PiggyBankManager& bank = PiggyBankManager::Ins();
    const auto& data = GetData<PiggyBankData>();
    const auto status = [&] {
        const PiggyBankManager::Status now = bank.CheckCurActivityState();
        return std::tuple(now.State, now.TodayExist, now.RemainSeconds);
    };
    SimTools::ShowStringTipHud("TIPS_PURCHASE_FAIL");
    EXPECT_FALSE(bank.CheckActivityCanStart()) << "the feature is locked";
    EXPECT_EQ(status(), std::tuple(Never, false, 0));
    ZaveDedi::UIMgr().ShowWindowWithName("PiggyBank");
    game->Step(0.2s);
    EXPECT_FALSE(Find("PiggyBank"));

    const int64_t start = engine::NextMidnight(Now()) + 10 * Hour;
    SetNow(start);
    bank.StartActivity();
    for (const auto& [hours, expected] :
         {std::pair(47, std::tuple(Ing, true, +Hour)), {48, {Expired, true, 0}}, {62, {Expired, false, 0}}}) {
        SetNow(start + hours * Hour);
        EXPECT_EQ(status(), expected) << hours;
    }
    for (const int stage : {2, 3, 1, 2}) {
        bank.StartActivity();
        EXPECT_EQ(data.CId, stage);
    }

    LocalGameServices::Behaviour().Pay = LocalGameServices::Mood::Succeed;
    for (const auto& [percent, shown, paid] : {std::tuple(33, "670", 0), {80, "1200", 1200}}) {
        bank.AddActivitySchedul(percent);
        Close({"PiggyBank"});
        ZaveDedi::UIMgr().ShowWindowWithName("PiggyBank");
        game->Step(0.1s);
        EXPECT_EQ(RoadDriver::TextOf("PiggyBank", "Action/PigView/lab_res"), shown);
        Tap("PiggyBankWin/btn_yellow");
        EXPECT_EQ(Held(Diamond), paid);
    }
    EXPECT_EQ(status(), std::tuple(Expired, true, 0));
    EXPECT_EQ(bank.CheckNextActivityCId(), 1);
}

TEST_F(Offers, AChapterGiftIsNotedAndFliesIntoTheShopTab) {
    ShowWindow<ChapterAchievementPresenter>(601);
    game->Step(0.05s);
    Click("ChapterAchievement", "btn_mask");
    game->Step(1.5s);
    ASSERT_TRUE(Find("ChapterAchievement")) << "too early to close it";
    EXPECT_EQ(RoadDriver::TextOf("ChapterAchievement", "com_act/btn_buy/title_old"), "$3");
    game->Tap("ChapterAchievementWin/btn_close");
    game->Step(0.6s);
    const engine::UiObject& panel = Find("ChapterAchievement")->View().Part("com_act");
    const engine::UiObject& tab = GetWindow<MainTagPresenter>()->View().Part("com_tag/btn1");
    EXPECT_NEAR(panel.ToRoot({panel.Width() / 2, panel.Height() / 2}).x, tab.ToRoot({tab.Width() / 2, 0}).x, 1);
    game->Step(0.3s);
    EXPECT_FALSE(Find("ChapterAchievement"));
    EXPECT_EQ(Player().ChapterAchievement.Get(), std::vector{601});

    EXPECT_FALSE(ChapterAchievementPresenter::Delivery({31, "31;5"}));
    EXPECT_TRUE(ChapterAchievementPresenter::Delivery({31, "31;601"}));
    EXPECT_EQ(Held(Diamond), 120);
    EXPECT_EQ(PlayerManager::Ins().GetGiftTimes(601), 1);
}

TEST_F(Offers, FundsStayLockedButPayPassedLevelsOfOpenColumns) {
    Unlock();
    EXPECT_FALSE(CityButton("Fund") || FundTools::CheckRedDot());
    GetData<LevelData>().CurrentLevel = 11;
    ZaveDedi::EventMgr().Send(EventConfig::EXPChange);
    EXPECT_TRUE(RedDotManager::Ins().IsActive("Fund"));
    EXPECT_EQ(FundTools::GetUnlockConfigType(), std::vector{1});

    ZaveDedi::UIMgr().ShowWindowWithName("Fund");
    const int gold = Held(Gold);
    const auto tapAll = [&] {
        for (const char* cell : {"level5/btn_0", "level5/btn_1", "level5/btn_2", "level10/btn_0", "level15/btn_0"})
            Tap(std::string("FundWin/") + cell);
    };
    tapAll();
    EXPECT_EQ(std::pair(Held(Gold), Held(Diamond)), std::pair(gold + 3500, 0));
    EXPECT_EQ(PassRows::GetFocusIndex(FundTools::GetMilestones(1), 10), 1);
    Tap("FundWin/btn_second");
    PayInStore();
    EXPECT_EQ(PassRows::GetFocusIndex(FundTools::GetMilestones(1), 10), 0);
    tapAll();
    EXPECT_EQ(std::pair(Held(Gold), Held(Diamond)), std::pair(gold + 3500, 80));

    EXPECT_TRUE(FundTools::Delivery({1002, "5"}));
    EXPECT_TRUE(PlayerManager::Ins().CheckFundBuy(1, int(FundLevel::FundPremium)));
    for (const char* ext : {"1000", "1003", "4001"}) EXPECT_FALSE(FundTools::Delivery({1001, ext})) << ext;
}
