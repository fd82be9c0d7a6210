#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/player/SettingManager.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/App.h"
#include "engine/ui/control/TextInput.h"
#include "features/progress/chest/BoxRewardWindow.h"
#include "features/progress/chest/TreasureChestManager.h"
#include "features/system/ChangeNameWindow.h"
#include "features/system/FuncUnlockWindow.h"
#include "features/system/mail/MailListWindow.h"
#include "features/system/mail/MailManager.h"
#include "features/system/mail/MailWindow.h"
#include "features/system/settings/AnnouncementWindow.h"
#include "features/system/settings/FacebookWindow.h"
#include "features/system/settings/FeedbackWindow.h"
#include "features/system/settings/GiftCodeWindow.h"
#include "features/system/settings/SetLanguageWindow.h"
#include "features/system/settings/SettingsWindow.h"
#include "framework/define/CommonConfig.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/settings/BuildSettings.h"
#include "framework/ui/WindowKit.h"
#include "framework/window/WaittingWindow.h"
#include "net/sdk/LocalGameServices.h"
#include "server/GiftCodes.h"
#include "server/StartConfig.h"
#include "support/ExpectLog.h"
#include "support/RoadDriver.h"
#include "support/TempFolder.h"
#include "support/daily/Screen.h"
#include "tables/ItemsCfg.h"
#include "ui_common/city/CityEntries.h"
#include "ui_common/city/CityWindow.h"
#include "ui_common/dialogs/ConfirmDialogWindow.h"
#include "ui_common/profile/PlayerInfoWindow.h"
#include "ui_common/rewards/RewardPopWindow.h"
#include "ui_common/rewards/RewardTools.h"
#include "ui_common/tools/CommonTools.h"

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <set>

using namespace game;
using namespace std::chrono_literals;
using GameConfig::ItemId::Diamond;
using server::Fault;

namespace {

int Diamonds() { return SimDataManager::Ins().GetResItemNum(Diamond); }

class SystemTest : public testing::Test {
protected:
    SystemTest() { Start(); }

    void Start() {
        game.reset();
        game.emplace(device.Path());
        game->EnterCity();
        game->Step(0.5s);
    }

    void Tap(const std::string& name) {
        game->Tap(name);
        game->Step(0.6s);
    }

    void Tap(const engine::UiObject& part) {
        const engine::Vector2 middle = part.ToRoot({part.Width() / 2, part.Height() / 2});
        game->Tap(middle.x, middle.y);
        game->Step(0.6s);
    }

    void Type(const std::string& input, const std::string& text) {
        game->Tap(input);
        game->Play("text " + text);
        game->Step(0.1s);
    }

    void TapInCity(std::string_view entry) { Tap(*GetWindow<CityPresenter>()->GetBtnByName(entry)); }

    void WaitForServer() {
        game->WaitUntil([] { return !GetWindow<WaittingPresenter>(); }, "the server");
        game->Step(0.6s);
    }

    void CloseRewards() {
        ASSERT_TRUE(game->WaitFor<RewardPopPresenter>());
        HideWindow<RewardPopPresenter>();
        game->Step(0.6s);
    }

    // Restarts the game with a mail on the server, by default one of 50 diamonds.
    void ReceiveMail(std::vector<server::Item> items = {{Diamond, 20}, {Diamond, 30}}) {
        server::Mail mail;
        mail.unique_id = "gift";
        mail.cap = "Ahoy";
        mail.items = std::move(items);
        mail.forever = true;
        const std::string player = ZaveDedi::UID();
        game->Server().Run([&](server::Store::Texts& texts) { PutIntoMailbox(texts, player, mail); });
        Start();
        AwaitMail();
    }

    void AwaitMail() {
        game->WaitUntil([] { return !MailManager::Ins().GetUnexpiredMails().empty(); }, "the mail");
    }

    void OpenFirstMail() {
        AwaitMail();
        TapInCity("Mail");
        Tap("MailListWin/list_mail/0");
    }

    void Redeem(const std::string& code) {
        Tap("SettingsWin/btn_code");
        Type("GiftCodeWin/text_input", code);
        game->Play("key Return");
        WaitForServer();
    }

    TempFolder device;
    std::optional<GameDriver> game;
};

}   // namespace

TEST_F(SystemTest, AMailPaysOnceWhenTheAnswerIsLostAndCanThenBeDeleted) {
    ReceiveMail();
    const int before = Diamonds();
    EXPECT_TRUE(MailManager::Ins().CheckRedDot());
    game->Server().Misbehave({.What = Fault::Kind::CutOff, .Path = "/api/mail/award", .Times = 1});
    OpenFirstMail();
    Tap("MailWin/btn_receive");
    CloseRewards();
    EXPECT_EQ(game->Server().Asked("/api/mail/award"), 2);
    EXPECT_EQ(Diamonds(), before + 50);
    EXPECT_FALSE(MailManager::Ins().CheckRedDot());

    Start();
    OpenFirstMail();
    EXPECT_FALSE(GetWindow<MailPresenter>()->View().Part("ActMain/btn_receive").IsShown());
    GetWindow<MailPresenter>()->ReceiveReward();
    WaitForServer();
    EXPECT_EQ(Diamonds(), before + 50);
    Tap("MailWin/btn_sure");
    Tap("MailListWin/btn_del");
    Tap("ConfirmDialogWin/btn_confirm");
    WaitForServer();
    EXPECT_TRUE(MailManager::Ins().GetUnexpiredMails().empty());
}

TEST_F(SystemTest, AMailWithoutItemsIsDoneWithOnceItIsOpened) {
    ReceiveMail({});
    EXPECT_EQ(CityEntries::StateOf("Mail"), BtnState::ShowRedPonit);
    OpenFirstMail();
    EXPECT_EQ(CityEntries::StateOf("Mail"), BtnState::HideRedPoint);
    Tap("MailWin/btn_sure");
    Tap("MailListWin/btn_del");
    EXPECT_TRUE(GetWindow<ConfirmDialogPresenter>());
}

TEST_F(SystemTest, AMailCanBeClaimedAgainWhenEveryAnswerWasLost) {
    ReceiveMail();
    const int before = Diamonds();
    game->Server().Misbehave({.What = Fault::Kind::CutOff, .Path = "/api/mail/award"});
    OpenFirstMail();
    ExpectLog("");
    Tap("MailWin/btn_receive");
    WaitForServer();
    EXPECT_EQ(Diamonds(), before);

    game->Server().Behave();
    Detach(MailManager::Ins().RefreshMailList());   // the server lists it as taken
    game->Step(1s);
    Tap("MailWin/btn_receive");
    CloseRewards();
    EXPECT_EQ(Diamonds(), before + 50);
}

TEST_F(SystemTest, AMailOrACodeWithAChestWaitsForAFreeSlot) {
    static constexpr int RankChest = 1001001;
    game->Server().Run([](server::Store::Texts& texts) { SetGiftCode(texts, "AHOY", {{RankChest, 1}}); });
    ReceiveMail({{RankChest, 1}});
    TreasureChestManager& chests = TreasureChestManager::Ins();
    RewardTools::ReceiveCommonItem(RankChest, {}, 4);
    const std::function<void()> claimMail = [this] {
        OpenFirstMail();
        Tap("MailWin/btn_receive");
        WaitForServer();
    };
    const std::function<void()> redeemCode = [this] {
        TapInCity("Setting");
        Redeem("AHOY");
    };
    const auto goHome = [this] { game->Play("key Escape\nwait 0.6\nkey Escape\nwait 0.6"); };
    for (const auto& claim : {claimMail, redeemCode}) {
        claim();
        EXPECT_EQ(RoadDriver::TextOf("TipHud", "btn_tip"), Text("R7RankBoxTip6"));
        goHome();

        chests.EditChest(2)->State = ETreasureChestState::Open;
        Tap("TreasureChestWin/list_chest/2");
        ASSERT_TRUE(game->WaitFor<BoxRewardPresenter>());
        HideWindow<BoxRewardPresenter>();
        claim();
        CloseRewards();
        ASSERT_EQ(chests.GetChests().size(), 4u);
        goHome();
    }
}

TEST_F(SystemTest, OverlappingRefreshesAndClaimsCountEachMailOnce) {
    ReceiveMail();
    const int before = Diamonds();
    MailManager& mails = MailManager::Ins();
    mails.CreateLocalMailFromID(10000, {{Diamond, 7}});
    Mail expired;
    expired.valid_ts = int(CommonTools::GetUtcTimeStamp()) - 1;
    mails.CreateLocalMail(expired);
    Detach(mails.RefreshMailList());
    Detach(mails.RefreshMailList());
    game->Step(1s);
    ASSERT_EQ(mails.GetUnexpiredMails().size(), 2u);
    EXPECT_EQ(GetData<MailData>().Mails->size(), 2u) << "the clock may be ahead only today";

    for (const Mail& mail : mails.GetUnexpiredMails()) {
        MailPresenter& window = ShowWindow<MailPresenter>(mail);
        game->Step(0.5s);
        window.ReceiveReward();
        window.ReceiveReward();
        CloseRewards();
    }
    EXPECT_EQ(Diamonds(), before + 57);
}

TEST_F(SystemTest, AMailFromAPlayerIsTranslatedOnArrival) {
    const std::pair<std::string, std::string> cases[] = {{"VersionUpdate_02|a|b", Text("VersionUpdate_02", "a")},
                                                         {"VersionUpdate_02|a", "VersionUpdate_02|a"},
                                                         {"|a|b", "|a|b"}};
    for (const auto& [sent, shown] : cases) {
        Mail mail;
        mail.mail_id = "676a81c3e1cd7e6a300ddf55";
        mail.cap = "Email_01";
        mail.txt = sent;
        MailManager::ProcessLocalMail(mail);
        EXPECT_EQ(mail.txt, shown);
        EXPECT_EQ(mail.cap, sent == shown ? "Email_01" : "Mail");
    }
}

TEST_F(SystemTest, AMailToAPlayerTravelsThroughTheServer) {
    Start();   // the server knows a player from his first upload on
    MailManager& mails = MailManager::Ins();
    Detach(mails.CreateOnlineMailFromID(ZaveDedi::UID(), 10000, {{Diamond, 5}}, {"a", "b"}));
    game->Step(1s);
    Detach(mails.RefreshMailList());
    ASSERT_TRUE(game->WaitUntil([&] { return !mails.GetUnexpiredMails().empty(); }, "the mail"));
    EXPECT_EQ(mails.GetUnexpiredMails()[0].txt, Text("EMAIL_OFFLINE_TEXT"));
}

TEST_F(SystemTest, AMailTextThatLacksAnArgumentStaysAsItIs) {
    Mail mail;
    mail.mail_id = "676a81c3e1cd7e6a300ddf55";
    mail.cap = "Email_01";
    mail.txt = "CAPTAIN_BEARD_DETAILS|a|b";
    ExpectLog("邮件文本格式化错误");
    MailManager::ProcessLocalMail(mail);
    EXPECT_EQ(mail.txt, Text("CAPTAIN_BEARD_DETAILS"));
}

TEST_F(SystemTest, AGiftCodePaysOnceAlthoughTheServerRepeatsItsAnswer) {
    const int before = Diamonds();
    game->Server().Run([](server::Store::Texts& texts) { SetGiftCode(texts, "AHOY", {{Diamond, 11}}); });
    TapInCity("Setting");
    Redeem("NOPE");
    EXPECT_EQ(Diamonds(), before);
    Tap("GiftCodeWin/btn_close");

    game->Server().Misbehave({.What = Fault::Kind::CutOff, .Path = "/api/giftCode", .Times = 1});
    Redeem("AHOY");
    EXPECT_TRUE(GetWindow<RewardPopPresenter>());
    EXPECT_FALSE(GetWindow<GiftCodePresenter>());
    EXPECT_EQ(Diamonds(), before + 11);

    Start();
    TapInCity("Setting");
    Redeem("AHOY");
    EXPECT_EQ(RoadDriver::TextOf("TipHud", "btn_tip"), Text("settingname_08_04"));
    EXPECT_TRUE(GetWindow<GiftCodePresenter>());
    EXPECT_EQ(Diamonds(), before + 11);
}

TEST_F(SystemTest, AGiftCodeSumsEqualItemsAndShowsTheRollThatItPays) {
    // The game's own random packs hold a chest, which has a reveal of its own.
    static constexpr int Pack = 100172, FiveChipsOfAnyHero[] = {31201};
    const_cast<ItemsCfg&>(GetRow<ItemsCfg>(Pack)).TypePar = std::span<const int>(FiveChipsOfAnyHero);
    game->Server().Run([](server::Store::Texts& texts) {
        // SetGiftCode refuses such a list.
        texts.Write("gift/AHOY", std::vector<server::Item>{{Diamond, 5}, {Pack, 6}, {Diamond, 6}});
    });
    std::map<int, int> gains;
    const auto listening = ZaveDedi::EventMgr().Add(EventConfig::OnTaskGetItem, [&](const OnTaskItemsChanged& gain) {
        for (const ItemsStruct& item : gain.resList) gains[item.Id] += item.Num;
    });
    TapInCity("Setting");
    Redeem("AHOY");
    EXPECT_EQ(gains[Diamond], 11);

    std::multiset<std::string> paid, shown;
    for (const auto& [id, count] : gains)
        paid.insert(RewardTools::GetRewardShowById(id, count).Icon + CommonTools::FormatNum(count));
    screen::FindBelow("RewardPop/list_reward1", [&](engine::UiObject& part) {
        if (part.Name() == "number") shown.insert(part.Parent()->Get("item_icon").Icon() + part.Title());
        return false;
    });
    EXPECT_GT(paid.size(), 2u);
    EXPECT_EQ(shown, paid);
}

TEST_F(SystemTest, LanguageAndSoundSwitchesApplyAndSurviveARestart) {
    const auto mailTitle = [] { return GetWindow<CityPresenter>()->GetBtnByName("Mail")->Title(); };
    EXPECT_EQ(mailTitle(), "Mail");
    TapInCity("Setting");
    Tap("SettingsWin/btn_music");
    Tap("SettingsWin/btn_lang");
    Tap("SelectLangWin/btn_submit");
    EXPECT_TRUE(GetWindow<SetLanguagePresenter>()) << "it is the current language";
    Tap("SelectLangWin/list/3/btn_choose");
    Tap("SelectLangWin/btn_submit");
    game->EnterCity();
    game->Step(1s);
    EXPECT_EQ(mailTitle(), "Surat");

    Start();
    EXPECT_EQ(mailTitle(), "Surat");
    EXPECT_FALSE(SettingManager::Ins().GetBgmActive());
    EXPECT_TRUE(SettingManager::Ins().GetEftActive());
}

TEST_F(SystemTest, SharingPaysOnceAfterTheVisit) {
    const int before = Diamonds();
    TapInCity("Setting");
    Tap("SettingsWin/btn_share");
    Tap("SettingsWin/facebook_btn");
    EXPECT_TRUE(engine::App::CopiedText().starts_with("http"));
    EXPECT_EQ(Diamonds(), before);
    Tap("SettingsWin/face_reward");
    CloseRewards();
    const int paid = Diamonds();
    EXPECT_GT(paid, before);
    Tap("SettingsWin/facebook_btn");
    Tap("SettingsWin/face_reward");
    EXPECT_EQ(Diamonds(), paid);
}

TEST_F(SystemTest, OnlyAChangeOfAccountEndsTheGame) {
    TapInCity("Setting");
    for (const std::string event : {"EVENT_LOGIN", "EVENT_SWITCH_EMAIL"}) {
        LocalGameServices::Behaviour().AccountEvents = {event};
        Tap("SettingsWin/btn_account");
        game->Step(2s);
        EXPECT_EQ(GetWindow<ConfirmDialogPresenter>() != nullptr, event == "EVENT_SWITCH_EMAIL");
    }
    Tap("ConfirmDialogWin/btn_confirm");
    EXPECT_TRUE(engine::App::IsQuitting());
}

TEST_F(SystemTest, TheServerCanHideCodesNewsAndFeedback) {
    game->Server().Run([](server::Store::Texts& texts) {
        server::StartConfig config;
        config.snrw = true;
        SetStartConfig(texts, config);
    });
    Start();
    TapInCity("Setting");
    auto& panel = GetWindow<SettingsPresenter>()->View().Part<engine::UiComponent>("ActMain/panel");
    for (const char* button : {"btn_code", "btn_announcement", "btn_envelope", "btn_version_preview"})
        EXPECT_FALSE(panel.Get(button).IsShown()) << button;
    EXPECT_TRUE(panel.Get("btn_share").IsShown());
}

TEST_F(SystemTest, TheFirstNameIsFreeAndIsKeptAsTyped) {
    const std::string name = "[b]น้ำ🦈<br>";
    ASSERT_TRUE(SimDataManager::Ins().TrySpend(Diamond, Diamonds(), ""));
    Tap("CityWin/com_avator");
    Tap("PlayerInfoWin/loader_edit");
    Type("ChangeNameWin/text_input", name + "too long");
    game->Play("key Return\nkey Return");
    game->Step(0.2s);
    EXPECT_EQ(GetWindow<PlayerInfoPresenter>()->View().Part("action/text_name").Title(), name);

    Start();
    EXPECT_EQ(GetWindow<CityPresenter>()->View().Part("text_nickname").Title(), name);
    SimDataManager::Ins().ChangeResItemNum(Diamond, 199, "");
    Tap("CityWin/com_avator");
    for (const char* next : {"Anne", "Mary"}) {
        Tap("PlayerInfoWin/loader_edit");
        Type("ChangeNameWin/text_input", next);
        Tap("ChangeNameWin/btn_change");
        EXPECT_EQ(GetData<PlayerDB>().NickName.Get(), "Anne");
        EXPECT_EQ(Diamonds(), 99);
    }
}

TEST_F(SystemTest, FeedbackNeedsStarsAndFifteenCharactersAndPaysOnce) {
    const int before = Diamonds();
    const auto submit = [&](const std::string& more) {
        Type("FeedbackWin/title_feedback", more);
        game->Play("key Return\nkey Return");   // the address lies between them
        WaitForServer();
        return game->Server().Asked("/api/Feedback/report");
    };
    TapInCity("Setting");
    Tap("SettingsWin/btn_envelope");
    EXPECT_EQ(submit("More parrots, please"), 0);
    GetWindow<FeedbackPresenter>()->View().ResetDesText();
    Tap("FeedbackWin/loader_star4");
    EXPECT_EQ(submit("12345678901234"), 0);
    EXPECT_EQ(submit("5"), 1);
    EXPECT_EQ(submit("Even more parrots"), 2);
    EXPECT_EQ(Diamonds(), before + 200);

    EXPECT_EQ(submit(std::string(BuildSettings::OfThisBuild().Get("R7_DEBUG_CODE"))), 2);
    EXPECT_TRUE(CommonConfig::Ins().IsDebug);
}

TEST_F(SystemTest, TheAnnouncementPaysAfterAnUpdateOnceItIsRead) {
    GetData<PlayerDB>().NewPlayerVersion = "0.0";
    const int before = Diamonds();
    TapInCity("Setting");
    Tap("SettingsWin/btn_announcement");
    const engine::UiObject& claim = GetWindow<AnnouncementPresenter>()->View().Part("ActMain/btn_receive");
    EXPECT_FALSE(claim.IsShown());
    game->Play("drag 540 1100 540 560 0.3");
    game->Step(1s);
    Tap("AnnouncementWin/btn_receive");
    EXPECT_EQ(Diamonds(), before + 50);
    EXPECT_FALSE(SettingManager::Ins().GetAnnouncmentBtnReddotState());
    Tap("RewardPopWin/btn_mask");   // it is in front
    Tap("SettingsWin/btn_announcement");
    EXPECT_FALSE(screen::Find("Announcement/btn_receive"));
}

TEST_F(SystemTest, TheVersionPreviewPaysOnceAlsoToANewPlayer) {
    const int before = Diamonds();
    for (const bool isFirst : {true, false}) {
        const auto& view = ShowWindow<VersionPreviewPresenter>().View();
        game->Step(1s);
        view.Part<engine::UiComponent>("ActMain/com_text").Scroll()->SetFractionY(1);
        EXPECT_EQ(view.Part("ActMain/btn_receive").IsShown(), isFirst);
        view.Part("ActMain/btn_receive").FireClick();
        EXPECT_EQ(Diamonds(), before + 50);
        game->Step(1s);
    }
}

TEST_F(SystemTest, TheCommunityWindowPaysForTheFirstVisit) {
    const int before = Diamonds();
    ShowWindow<FacebookPresenter>();
    for (int i = 0; i < 2; ++i) Tap("FacebookWin/btn_submit");
    EXPECT_EQ(Diamonds(), before + 300);
}

TEST_F(SystemTest, TheUnlockNoticeClosesWithOrWithoutAPlaceToFlyTo) {
    for (const char* feature : {"Mail", "Shop", "ArenaSeasonPass", "Power"}) {
        ShowWindow<FuncUnlockPresenter>(std::string(feature));
        game->Step(1s);
        Tap("FuncUnlockWin/mask");
        EXPECT_EQ(GetWindow<FuncUnlockPresenter>() != nullptr, feature != std::string("Power")) << "its icon flies";
        game->Step(0.6s);
        EXPECT_FALSE(GetWindow<FuncUnlockPresenter>());
    }
}

TEST_F(SystemTest, TheSeasonPassFliesToWhereItsBannerWillBe) {
    ShowWindow<FuncUnlockPresenter>(std::string("ArenaSeasonPass"));
    game->Step(1s);
    game->Tap("FuncUnlockWin/mask");
    engine::Vector2 end;
    while (const auto* notice = GetWindow<FuncUnlockPresenter>()) {
        end = notice->View().Part("icon_copy").ToRoot({});
        game->Frame();
    }
    EXPECT_FALSE(screen::Find("City/Btn_ArenaSeasonPass"));
    GetData<PlayerDB>().MaxCupNum = 1060;
    Start();
    const engine::UiObject* banner = screen::Find("City/Btn_ArenaSeasonPass");
    ASSERT_TRUE(banner);
    EXPECT_LT((end - banner->ToRoot({})).Length(), 60);
}
