/*
 * Plays battles through their windows and compares what the player sees with the state behind it.
 * HudDriver taps buttons by path, lets simulated time pass and reads titles, visibility and lists
 * back from the open windows. Nothing moves on screen until time is stepped, so the length and
 * place of each step are part of what a test checks. Some tests call the display or a window
 * directly to hit a moment that a tap cannot, and some replace the ShowAd hook to hold back a
 * video's reward and deliver it late or twice.
 */
#include "battle/board/SkillSelectionManager.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/ConditionType.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/buff/BuffComponent.h"
#include "battle/view/BattleReportWindow.h"
#include "battle/view/SkillSelectionWindow.h"
#include "battle/view/StatisticsWindow.h"
#include "battle/view/XBannerWindow.h"
#include "battle/view/XBossInfoWindow.h"
#include "battle/view/XCaptainSkillWindow.h"
#include "battle/view/XDetailWindow.h"
#include "battle/view/XEmojiWindow.h"
#include "battle/view/XMainWindow.h"
#include "battle/view/XPauseWindow.h"
#include "battle/view/XReliveWindow.h"
#include "battle/view/XRoleDetailWindow.h"
#include "battle/view/XSurrenderWindow.h"
#include "data/DataManager.h"
#include "data/analytics/TAEvents.h"
#include "data/blocks/FuncPushData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/App.h"
#include "engine/audio/Audio.h"
#include "engine/core/Callback.h"
#include "engine/scene/Node.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/List.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/table/Rows.h"
#include "support/BattleDriver.h"
#include "support/ExpectLog.h"
#include "tables/AttributeCfg.h"
#include "tables/HeroCfg.h"
#include "tables/SkillCfg.h"
#include "tables/SkillConditionCfg.h"
#include "tables/SkillListCfg.h"
#include "tables/XMonsterCfg.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;
using namespace game;
using namespace game::battle;

namespace {

// Two heroes that the tests place by hand, and the card that lets one offer grant two choices.
constexpr int Polly = 501001, Waddle = 502001, DoubleDeal = 27;

class HudDriver : public BattleDriver {
public:
    using BattleDriver::BattleDriver;

    // Reaches a control inside an open window. The reference belongs to that window, so it must
    // not be used after the window is gone.
    template <class Presenter, class T = engine::UiObject>
    static T& Part(std::string_view path) {
        // A closed window ends the test with its name in the message instead of a null
        // dereference.
        if (!Find<Presenter>()) throw std::runtime_error(std::string(engine::NameOf<Presenter>()) + " is not open");
        return Find<Presenter>()->View().template Part<T>(path);
    }
    static std::string Hud(std::string_view path) { return Part<XMainPresenter>(path).Title(); }

    PlayerEntity& Player() const { return Side(ECamp::Player); }
    // Gives null for an empty cell, which the tests use to see that a summon was refused or that a
    // merged hero has left.
    HeroEntity* HeroOn(int cell) const { return Cell(ECamp::Player, cell).HeroEntity; }

    // The step gives the window time to react to the tap. Tests that need the instant between a
    // tap and its effect call Tap instead.
    void Press(const std::string& button) {
        Tap(button);
        Step(100ms);
    }
    void PickCard(int index) { Press("X_SkillSelectionWin/card" + std::to_string(index)); }

    // Battles offer videos once the shop is open.
    void AllowVideos() {
        GetData<PlayerDB>().MaxCupNum = 50;
        GetData<PlayerDB>().CupNum = 50;
        GetData<FuncPushData>().PushFlag.Edit().Set(fmt::format("SystemUnlock_{}", PlayerSystemUnlock::Shop), true);
    }
    // The reward comes some time after the button is tapped, so the caller names the condition
    // that proves it has arrived.
    void WatchVideo(const std::function<bool()>& isPaid) {
        Tap("ADWin/btn_submit");
        WaitUntil(isPaid, "the video's reward");
    }
    // Lists the ids in the order of the cards on the table. The selection window must be open,
    // since the presenter is used without a check.
    std::vector<int> Offer() const {
        std::vector<int> ids;
        for (const SelectableSkill& card : Find<SkillSelectionPresenter>()->Offer()) ids.push_back(card.Id);
        return ids;
    }

    // Counts a card as often as it was taken, so the same card chosen twice adds two. Cards that a
    // test hands out itself are included.
    int CardCount() const {
        int count = 0;
        for (const auto& [id, times] : Battle().Cards().GetSelectSkillList(LocalPlayerInsID)) count += times;
        return count;
    }
    // Adds up the page numbers of the hearts' state controllers: a full heart is on page 1 and a
    // lost one on page 0, so the sum is the number of lives left.
    int Hearts(std::string_view list) const {
        auto& hearts = Part<XMainPresenter, engine::UiComponent>(list);
        int full = 0;
        for (int i = 0; i < hearts.ChildCount(); ++i)
            full += static_cast<engine::UiComponent*>(hearts.ChildAt(i))->GetController("state").Index();
        return full;
    }
};

}   // namespace

TEST(CellWindow, SummonsReplacesAndMergesByTaps) {
    HudDriver game;
    game.TapCell(0);
    game.Press("X_RoleDetail/btn_summon");
    ASSERT_TRUE(game.HeroOn(0));
    // A battle begins with 80 coins and the first summon costs 20.
    EXPECT_EQ(game.Hud("lab_coin1"), "60");
    EXPECT_FALSE(game.Find<XRoleDetailPresenter>());   // although the button lay over another cell

    const int summoned = game.HeroOn(0)->Config->ID;
    game.TapCell(0);
    game.Press("X_RoleDetail/btn_merge");
    EXPECT_TRUE(game.Find<XRoleDetailPresenter>());   // he has no partner
    game.Press("X_RoleDetail/btn_sell");
    // With a hero on the cell this button swaps him for another one, here for 10 coins, and does
    // not empty the cell.
    EXPECT_NE(game.HeroOn(0)->Config->ID, summoned);
    EXPECT_EQ(game.Hud("lab_coin1"), "50");

    game.Place(ECamp::Player, 1, game.HeroOn(0)->Config->ID);
    game.TapCell(0);
    game.Press("X_RoleDetail/btn_merge");
    // A merge takes longer than the step inside Press, so the stars and the emptied cell are read
    // only after a further wait.
    game.Step(300ms);
    EXPECT_EQ(game.HeroOn(0)->CurStar, 2);
    EXPECT_FALSE(game.HeroOn(1));

    // Leaves 10 coins, too few for the summon and the swap that follow. Both must be refused
    // without taking anything, so the 10 are still there at the end.
    game.Player().AddSilverCoin(-40);
    game.TapCell(1);
    game.Press("X_RoleDetail/btn_summon");
    game.TapCell(0);
    game.Press("X_RoleDetail/btn_sell");
    EXPECT_FALSE(game.HeroOn(1));
    EXPECT_EQ(game.Player().SilverCoin, 10);
    // A tap beside the cells and the buttons closes the window.
    game.Tap(5, 600);
    game.Step(100ms);
    EXPECT_FALSE(game.Find<XRoleDetailPresenter>());
}

TEST(CellWindow, DoesNotOverwriteAHeroWhoHasArrivedMeanwhile) {
    HudDriver game;
    game.TapCell(0);
    const HeroEntity& newcomer = game.Place(ECamp::Player, 0, Polly, 4);
    // The click is fired straight at the button that the window offered for the empty cell, as if
    // the player's tap had crossed with Polly's arrival. She must stay, and the 80 coins must not
    // be touched.
    game.Part<XRoleDetailPresenter>("HandleSummon/btn_summon").FireClick(false);
    EXPECT_EQ(game.HeroOn(0), &newcomer);
    EXPECT_EQ(game.Player().SilverCoin, 80);
}

TEST(CellWindow, ACrewWithoutPiratesPaysNothing) {
    // Neither of these two can be summoned, so the draw has no candidates. The price may be taken
    // only once a hero has been found.
    HudDriver game({.Crew = {{521001, 601001}}});
    game.TapCell(0);
    game.Press("X_RoleDetail/btn_summon");
    EXPECT_FALSE(game.HeroOn(0));
    EXPECT_EQ(game.Player().SilverCoin, 80);
}

TEST(CellWindow, TheFifthStarIsAnnouncedEvenIfAnotherCellIsOpenByThen) {
    HudDriver game;
    for (int cell : {0, 1}) game.Place(ECamp::Player, cell, Waddle, 4);
    game.TapCell(0);
    // Tap leaves no time for the merge to finish before the next line opens another cell. The
    // banner must then depend on the merge itself and not on the window still showing cell 0, and
    // the window must stay open for the new cell.
    game.Tap("X_RoleDetail/btn_merge");
    game.TapCell(-199);
    EXPECT_EQ(game.HeroOn(0)->CurStar, 5);
    EXPECT_TRUE(game.Part<XBannerPresenter>("wake").IsShown());
    EXPECT_TRUE(game.Find<XRoleDetailPresenter>());
}

TEST(CellWindow, ABannerDoesNotHideItsButtons) {
    HudDriver game;
    game.TapCell(200);   // its button lies where the banner appears
    XBannerTool::ShowRoundBannerStart();
    game.Step(500ms);
    const engine::UiRoot& root = engine::UiRoot::Get();
    // A higher index on the root lies further in front, so the window has to come after the banner
    // to receive the taps.
    EXPECT_GT(root.IndexOf(game.Find<XRoleDetailPresenter>()->View()),
              root.IndexOf(game.Find<XBannerPresenter>()->View()));
}

TEST(CellWindow, AMergeWakesThePassiveSkillsOfTheNewPirate) {
    constexpr int stripes[] = {508001}, passive = 50821, effect = 50801;
    HudDriver game({.Crew = {{stripes[0], 521001, 601001}}});
    // Rewrites the table row so that the passive skill waits for a merge of this very hero. The
    // row has to be changed before the heroes are placed and merged.
    auto& event = const_cast<SkillConditionCfg&>(GetRow<SkillConditionCfg>(GetRow<SkillCfg>(passive).Condition[0]));
    event.Condition = int(ConditionType::HeroCombine);
    event.Params = CfgArray<int>(stripes, 1);
    for (int cell : {0, 1}) game.Place(ECamp::Player, cell, stripes[0], 4);
    game.TapCell(0);
    game.Press("X_RoleDetail/btn_merge");
    game.Step(300ms);
    ASSERT_EQ(game.HeroOn(0)->CurStar, 5);
    // Exactly one buff: the new hero must already be listening when the merge is announced, and
    // must not hear of it twice.
    EXPECT_EQ(game.HeroOn(0)->BuffComponent->CountBuffs(effect), 1);
}

TEST(Hud, FollowsATurnThatThePlayerLoses) {
    HudDriver game;
    // Only the opponent gets defenders. The player's side stays empty, so his wave gets through
    // and costs him a heart while the opponent keeps all four.
    for (int cell : {200, 0, 1}) game.Place(ECamp::Opponent, cell, Polly, 3);
    EXPECT_EQ(game.Hearts("list_hp_player"), 4);
    EXPECT_TRUE(game.Part<XMainPresenter>("summon_hint").IsShown());

    game.StartTurn();
    game.Step(1500ms);
    EXPECT_EQ(game.Part<XBannerPresenter>("wave/wave_title").Title(), "Turn 1");
    EXPECT_NE(game.Hud("com_monsters/text_opponent"), "0");
    const auto& slots = game.Part<XMainPresenter, engine::List>("com_monsters/list_opponent");
    EXPECT_FALSE(slots.ChildAt(0)->IsVisible());
    // Slots stand for qualities, counted from 1. Three heroes of 3 stars bring three monsters of
    // quality 3, so the third slot shows 3 and the first one, having none, is hidden.
    EXPECT_EQ(slots.ChildAt(2)->Title(), "3");

    game.FinishTurn();
    game.Step(100ms);
    EXPECT_TRUE(game.Part<XMainPresenter>("com_monsters/text_player").IsShown()) << "the panel sinks before it goes";
    game.Step(200ms);
    EXPECT_FALSE(game.Part<XMainPresenter>("com_monsters/text_player").IsShown());
    EXPECT_EQ(game.Hearts("list_hp_player"), 3);
    EXPECT_EQ(game.Hearts("list_hp_oppnent"), 4);
    EXPECT_EQ(game.Hud("lab_coin1"), std::to_string(game.Player().SilverCoin));

    // The banner names exactly the two sums that were paid.
    const std::string outcome = game.Part<XBannerPresenter>("round/round_sub_title").Title();
    // Reads the sums after the first and the last plus sign. The conversion accepts the sign and
    // stops at the first character that is not a digit; a text without a plus sign makes substr
    // throw, which fails the test.
    const int paid = std::stoi(outcome.substr(outcome.find('+'))) + std::stoi(outcome.substr(outcome.rfind('+')));
    EXPECT_EQ(paid, game.Player().SilverCoin - 80);
}

TEST(Hud, AnnouncesTheBossOfTheTurn) {
    HudDriver game;
    // The boss has to be entered before the turn starts, because the banner of that turn is what
    // names him.
    game.Battle().Context.BossID = {{1, 4010030, 10000}};
    game.StartTurn();
    game.Step(500ms);
    EXPECT_EQ(game.Part<XBannerPresenter>("wave/wave_sub_title").Title(), "Boss: Fog Witch!");
}

TEST(Hud, CountsTheMonstersThatSkillsBringIntoAWave) {
    HudDriver game;
    game.StartTurn();
    game.Step(1500ms);
    // The slot is kept by reference, so the later checks read the same control and show that it is
    // updated in place. With no heroes on the board the wave is the minimum of three monsters of
    // quality 1.
    const engine::UiObject& counter = *game.Part<XMainPresenter, engine::List>("com_monsters/list_opponent").ChildAt(0);
    ASSERT_EQ(counter.Title(), "3");
    MonsterEntity& helper = game.Send(ECamp::Opponent, 5210011);
    // One frame must be enough for the counter to follow, both when a monster joins and when it
    // dies.
    game.Frame();
    EXPECT_EQ(counter.Title(), "4");
    helper.SetDead();
    game.Frame();
    EXPECT_EQ(counter.Title(), "3");
}

TEST(Hud, ShowsAllBannersOfOneFrameInTurn) {
    HudDriver game;
    XBannerTool::ShowRoundBannerReward(ERoundDefensive::AllSuccess, true, 60);
    XBannerTool::ShowWakeBannerReward(Waddle);
    XBannerTool::ShowRoundBannerStart();
    // The banners queue in the order of the calls. The round banner has 4 seconds, the wake banner
    // 3 and the wave banner 4, so the checks fall 1, 5 and 8 seconds after the start, and the
    // window is gone soon after the eleventh.
    for (const char* banner : {"round", "wake", "wave"}) {
        game.Step(1s);
        EXPECT_TRUE(game.Part<XBannerPresenter>(banner).IsShown()) << banner;
        game.Step(std::string_view(banner) == "wake" ? 2s : 3s);
    }
    game.Step(200ms);
    EXPECT_FALSE(game.Find<XBannerPresenter>());
}

TEST(Hud, ShowsNothingOnceItsWindowIsDestroyed) {
    HudDriver game;
    ZaveDedi::UIMgr().CleanAll();
    // The battle outlives its window here, and its display goes on receiving calls. They must do
    // nothing, as must leaving the battle afterwards; the test passes by getting to its end.
    BattleDisplay& hud = game.Battle().Display();
    hud.SetPlayerHp(1, 4);
    hud.CoinIncreaseAnim(ECamp::Player, 5);
    hud.SetCaptainLevel(2, ECamp::Player, true);
    game.LeaveBattle();
}

TEST(Hud, CanShowExperienceAndThatTimeIsUp) {
    HudDriver game;
    XMainPresenter& hud = *game.Find<XMainPresenter>();
    hud.View().SetTimeOverShow();
    EXPECT_EQ(game.Hud("channel/TimeText"), "Time's up");
    EXPECT_FALSE(ZaveDedi::UIMgr().IsOnlyXMainView()) << "the emoji are a window of their own";
    HideWindow<XEmojiPresenter>();
    game.Step(100ms);
    EXPECT_TRUE(ZaveDedi::UIMgr().IsOnlyXMainView());

    // The floating text has no fixed path, so the search goes through the direct children of the
    // view. Hidden ones are skipped, because a finished text may stay there unseen.
    const auto isGainShown = [&] {
        const engine::UiComponent& content = *hud.View().Content();
        for (int i = 0; i < content.ChildCount(); ++i)
            if (content.ChildAt(i)->IsVisible() && content.ChildAt(i)->Title() == "+77") return true;
        return false;
    };
    hud.ExpIncreaseAnim(ECamp::Player, 77);
    EXPECT_TRUE(isGainShown());
    game.Step(600ms);
    EXPECT_FALSE(isGainShown());
}

TEST(Hud, ClosingTheProgramsWindowAsksForTheWhiteFlagOnce) {
    HudDriver game;
    // The first request to close opens the question instead of quitting. Once it is cancelled, the
    // next request asks again; while it stands unanswered, a further request does quit.
    for (const bool isAnswered : {true, false}) {
        engine::App::Close();
        game.Step(0.3s);
        ASSERT_TRUE(game.Find<XSurrenderPresenter>());
        EXPECT_FALSE(engine::App::IsQuitting());
        if (isAnswered) game.Press("X_SurrenderWin/btn_cancel");
    }
    engine::App::Close();
    EXPECT_TRUE(engine::App::IsQuitting());
}

TEST(Hud, ASurrenderCountsOnceAndLeadsToTheReport) {
    HudDriver game;
    game.Press("X_MainView/btn_surrender");
    game.Press("X_SurrenderWin/btn_cancel");
    EXPECT_TRUE(game.Battle().InBattle());

    game.StartTurn();   // its banner is showing
    game.Press("X_MainView/btn_surrender");
    game.Press("X_SurrenderWin/btn_surrender");
    // The battle is already decided, so the button must not open the question a second time.
    game.Press("X_MainView/btn_surrender");
    EXPECT_FALSE(game.Find<XSurrenderPresenter>());
    // The report waits until the end of the battle has been shown. Checking that it is still
    // missing after 3 seconds catches one that appears at once, on top of the turn's banner.
    game.Step(3s);
    EXPECT_FALSE(game.Find<BattleReportPresenter>());
    game.WaitFor<BattleReportPresenter>();
    game.Step(1s);
    EXPECT_FALSE(game.Find<XBannerPresenter>());
    EXPECT_EQ(game.Part<BattleReportPresenter>("sheet/title_over_fail").Title(), "Defeat");
    EXPECT_EQ((game.Part<BattleReportPresenter, engine::List>("sheet/opponent/list_ready_opp/list").Count()), 8);
}

TEST(Hud, TheCaptainIsCastByATapOnceHeIsReady) {
    HudDriver game;
    const CaptainEntity& captain = *game.Battle().GetCaptainEntity(ECamp::Player);
    game.Press("X_MainView/captain_self");
    EXPECT_FALSE(game.Find<XCaptainSkillPresenter>());
    // The number on the captain is the turns he still has to wait. The loop ends only because each
    // turn played brings it down.
    while (captain.SkillRemainCd > 0) {
        EXPECT_EQ(game.Hud("captain_self"), std::to_string(captain.SkillRemainCd));
        game.PlayTurn();
    }
    game.StartTurn();
    game.Step(2s);
    EXPECT_TRUE(game.Part<XMainPresenter>("captain_self/effect_skill").IsVisible());
    game.Press("X_MainView/captain_self");
    EXPECT_TRUE(game.Part<XCaptainSkillPresenter>("my").IsVisible());
    game.Step(2s);
    // Casting starts the wait anew, and with it the sign that he is ready has to go out.
    EXPECT_GT(captain.SkillRemainCd, 0);
    EXPECT_FALSE(game.Part<XMainPresenter>("captain_self/effect_skill").IsVisible());
}

TEST(Hud, ALevelUpEffectIsNotPlayedAgainForTheNextOpponent) {
    HudDriver game;
    XMainPresenter& hud = *game.Find<XMainPresenter>();
    const engine::UiObject& effect = game.Part<XMainPresenter>("enemyUpLvInfo/upLevelEffect");
    hud.SetCaptainLevel(3, ECamp::Opponent, true);
    EXPECT_TRUE(effect.IsShownOnRoot());
    // Hiding the panel hides the effect inside it too. The check therefore comes after the panel
    // is shown again, when an effect left switched on would be seen once more.
    hud.SetEnemyUpLvInfoShow(false);
    hud.SetCaptainLevel(2, ECamp::Opponent, false);
    hud.SetEnemyUpLvInfoShow(true);
    EXPECT_FALSE(effect.IsShownOnRoot());
}

TEST(Hud, PopUpsOpenByATapAndCloseAtTheNextPress) {
    HudDriver game;
    game.Place(ECamp::Player, 0, Polly, 3);
    game.Press("X_MainView/avatar_player/frame");
    // One hero of 3 stars is on the board, so the count for three stars is 1.
    EXPECT_EQ(game.Hud("com_array_player/text_num_3"), "1");
    game.Press("X_MainView/mybg");
    EXPECT_FALSE(game.Part<XMainPresenter>("com_array_player").IsVisible());
    auto& odds = game.Part<XMainPresenter, engine::List>("myUpLvInfo/RateList");
    EXPECT_EQ(static_cast<engine::UiComponent*>(odds.ChildAt(0))->Get("prop").Title(), "100%");

    game.Press("X_MainView/btn_emoji");
    // Opening the emoji is also the press that puts the odds away.
    EXPECT_FALSE(odds.IsShown());
    game.Press("X_EmotionWin/list/3");
    EXPECT_FALSE(game.Find<XEmojiPresenter>()->View().IsListOpen());

    HeroStatisticsManager::Ins()->UpdateDamage(Polly, 12345, ECamp::Player);
    // Gives the player one card, so that the list has an entry to tap; the opponent gets none and
    // must show the empty notice instead.
    game.Battle().Cards().SelectSkillList(1, LocalPlayerInsID);
    game.Press("X_MainView/btn_data");
    game.Press("X_StatisticsWin/list_cards/0");
    EXPECT_NE(game.Part<StatisticsPresenter>("skill_pop/title_desc").Title().find("10%"), std::string::npos);
    auto& rows = game.Part<StatisticsPresenter, engine::List>("action/list_defencedata");
    // From a thousand upwards the figure is shortened to one decimal: 12345 becomes 12.3K.
    EXPECT_EQ(static_cast<engine::UiComponent*>(rows.ChildAt(0))->Get("com_statistics/text_statistic").Title(),
              "12.3K");
    game.Press("X_StatisticsWin/button_enemydata");
    EXPECT_TRUE(game.Part<StatisticsPresenter>("action/text_no_cards").IsVisible());
}

TEST(Hud, EachSidesStatisticsBeginAtTheTop) {
    HudDriver game;
    for (ECamp camp : {ECamp::Player, ECamp::Opponent})
        for (int hero : {501001, 502001, 503001, 504001, 505001, 506001, 507001, 508001})
            HeroStatisticsManager::Ins()->UpdateDamage(hero, 100, camp);
    game.Press("X_MainView/btn_data");
    auto& rows = game.Part<StatisticsPresenter, engine::List>("action/list_defencedata");
    rows.ScrollTo(7);
    // Proves that the list really moved; otherwise the last check would hold without any reset.
    ASSERT_GT(rows.FirstInView(), 0);
    game.Press("X_StatisticsWin/button_enemydata");
    EXPECT_EQ(rows.FirstInView(), 0);
}

TEST(Hud, TheLobbyListWaitsUntilItIsAllowed) {
    HudDriver game;
    XMainPresenter& hud = *game.Find<XMainPresenter>();
    // The last argument withholds permission: the list is filled but stays hidden until
    // SetChessView allows it.
    hud.RefreshChessView({{0, &game.Battle().Context.PlayerData}}, 0, LocalPlayerInsID, false);
    game.Step(100ms);
    EXPECT_FALSE(hud.View().Part("list_chess_avatar").IsVisible());
    hud.View().SetChessView();
    EXPECT_TRUE(hud.View().Part("list_chess_avatar").IsVisible());
    EXPECT_EQ(game.Hud("list_chess_avatar/n0/text_level"), "1");
}

TEST(Hud, ANewSpeechBubbleHidesTheOnesThatItWouldCover) {
    HudDriver game;
    BattleDisplay& hud = game.Battle().Display();
    // Joins the visible bubbles in the order in which they lie on the view. Parts without a
    // title_desc child are passed over, since other controls share the same parent.
    const auto said = [&game] {
        std::string texts;
        const auto& content = *game.Find<XMainPresenter>()->View().Content();
        for (int i = 0; i < content.ChildCount(); ++i) {
            const auto* part = dynamic_cast<engine::UiComponent*>(content.ChildAt(i));
            const auto* text = part && part->IsVisible() ? part->Child("title_desc") : nullptr;
            if (text) texts += text->Title() + " ";
        }
        return texts;
    };
    hud.ShowHeroTextBubble("Ahoy!", {0, 0, 0});
    hud.ShowHeroTextBubble("Avast!", {1.4f, 0, 0});
    hud.ShowHeroTextBubble("Arr!", {0, -4, 0});
    // The second bubble is only 1.4 units beside the first and would cover it, so the first is
    // hidden. The third is 4 units lower and leaves the second alone.
    EXPECT_EQ(said(), "Avast! Arr! ");
    game.Step(3s);
    EXPECT_EQ(said(), "");
    // A new bubble after the others have run out must show by itself, without bringing an older
    // text back.
    hud.ShowHeroTextBubble("Again!", {0, 0, 0});
    EXPECT_EQ(said(), "Again! ");
}

TEST(Hud, WhatIsStillMovingEndsWithTheBattle) {
    HudDriver game;
    game.Player().AddSilverCoin(100);
    BattleDisplay& hud = game.Battle().Display();
    const LineUp& crew = *game.Battle().GetHeros(ECamp::Player);
    // From here on, effects of many kinds are started without any time passing, so that all of
    // them are still running when the battle is left.
    game.Find<XMainPresenter>()->DOUpLv();
    hud.ShowCaptainReleaseEffect(ECamp::Player);
    hud.ShowCaptainSkillBanner(ECamp::Opponent, "captain_anne");
    hud.ShowBossNotice(GetRow<XMonsterCfg>(4010010), 5);
    hud.ShowHeroTextBubble("Ahoy!", {});
    hud.ShowExchangeHero(*crew[0], *crew[1]);
    hud.CoinIncreaseAnim(ECamp::Player, 5);
    hud.ShowRoundBannerStart();
    game.TapCell(0);
    game.LeaveBattle();
    game.Step(10s);   // the sanitizer and the log report whatever goes on
    EXPECT_FALSE(game.Find<XBannerPresenter>());
}

TEST(Hud, TheOpponentsCardShowsTheCrewThatHeFields) {
    HudDriver game({.OpponentLevel = 7, .ChallengeTimes = 1});   // a newcomer meets beginners
    game.Press("X_MainView/avatar_opponent/frame");
    const auto& pirates = game.Part<XMainPresenter, engine::List>("com_array_player/list_pirate");
    ASSERT_EQ(pirates.ChildCount(), 4);
    // The crew on the field is at level 1 although the opponent was set up with level 7. The card
    // must follow the heroes who really fight, not the number in his record.
    EXPECT_EQ(static_cast<engine::UiComponent*>(pirates.ChildAt(0))->Get("card/level").Title(), "Lv.1");
    EXPECT_FALSE(game.Part<XMainPresenter>("boss_icon_loader").IsShown()) << "there is no boss yet";
}

TEST(BossWindow, RollsIntoTheHudAndComesBackAtATap) {
    HudDriver game;
    game.Battle().Display().ShowBossNotice(GetRow<XMonsterCfg>(4010030), 5);
    // Long enough for the wheel to roll, the boss to be shown and the window to shrink into the
    // icon on the HUD.
    game.Step(9s);
    EXPECT_TRUE(game.Part<XMainPresenter>("boss_icon_loader").Icon().ends_with("BossHead_4010030"));
    EXPECT_EQ(std::ranges::count(engine::Audio::Played(), "Sound/TurnAnim"), 30) << "each peg of the wheel clicks";
    EXPECT_FALSE(game.Part<XBossInfoPresenter>("stage").IsVisible());
    game.Press("X_MainView/boss_icon_loader");
    EXPECT_TRUE(game.Part<XBossInfoPresenter>("stage").IsVisible());

    // He comes back without a roll, and is gone for good after the last boss turn.
    game.Battle().Display().ShowBossNotice(GetRow<XMonsterCfg>(4010030), 10);
    // Two seconds would be far too short for another roll, so the finished text and full opacity
    // show that it was skipped.
    game.Step(2s);
    EXPECT_EQ(game.Part<XBossInfoPresenter>("stage/info_Com/title_text").Title(), "Arrives in turn 10");
    EXPECT_EQ(game.Part<XBossInfoPresenter>("stage/info_Com").Alpha(), 1);
    game.Battle().Display().HideBossNotice();
    EXPECT_FALSE(game.Part<XMainPresenter>("boss_icon_loader").IsShown());
}

TEST(CardWindow, EveryLevelBringsOneChoice) {
    HudDriver game;
    game.Player().AddSilverCoin(1000);
    game.Press("X_MainView/upBtn");
    // This level must wait its turn: the offer already on the table stays, and the next one is
    // dealt after the pick.
    game.Battle().Cards().Upgrade(1);   // while it is open
    game.PickCard(0);
    game.WaitUntil([&] { return game.Part<SkillSelectionPresenter>("sheet/list_skill/card1").IsVisible(); }, "cards");
    // Fired directly so that no time passes: the window is no longer found but is still closing
    // when the next upgrade arrives.
    game.Part<SkillSelectionPresenter>("sheet/list_skill/card1").FireClick(false);
    ASSERT_FALSE(game.Find<SkillSelectionPresenter>());
    game.Battle().Cards().Upgrade(1);   // while it is closing
    game.Battle().Cards().Upgrade(1);   // while it is opening
    for (int choice = 0; choice < 2; ++choice) game.PickCard(2);
    EXPECT_FALSE(game.Find<SkillSelectionPresenter>());
    // One card for the button and one for each of the three upgrades; none may be lost or doubled
    // by the moment at which it came.
    EXPECT_EQ(game.CardCount(), 4);
}

TEST(CardWindow, TheCountdownCompletesOneOfferAndTheNextStartsAfresh) {
    HudDriver game;
    game.Battle().Cards().SelectSkillList(DoubleDeal, LocalPlayerInsID);
    game.Battle().Cards().Upgrade(2);
    game.PickCard(0);
    // Two choices are allowed here, so a card that was picked stays open to change until the offer
    // is complete. A second pick of the same card cancels the first.
    game.PickCard(0);   // takes it back
    game.PickCard(1);
    // The one card counted is DoubleDeal itself; the pending pick is not yet booked.
    EXPECT_EQ(game.CardCount(), 1);
    game.WaitUntil([&] { return game.CardCount() > 1; }, "the automatic choice");
    game.Step(500ms);
    // The countdown fills the missing choice and books both: 1 + 2 = 3. A larger number would mean
    // that it had run on into the second offer, whose own countdown stands at its full 15.
    EXPECT_EQ(game.CardCount(), 3);
    EXPECT_EQ(game.Part<SkillSelectionPresenter>("sheet/countdown_text").Title(), "15");
}

TEST(CardWindow, RedrawAndTakeAllEachWorkOnceABattle) {
    HudDriver game;
    game.Battle().Cards().Upgrade(3);
    // Clicks are ignored while cards are being dealt, so the window gets time to finish before it
    // is used.
    game.Step(600ms);
    SkillSelectionPresenter& window = *game.Find<SkillSelectionPresenter>();
    const std::vector<int> first = game.Offer();
    window.ClickRefresh();
    const std::vector<int> second = game.Offer();
    EXPECT_NE(second, first);
    window.ClickRefresh();
    EXPECT_EQ(game.Offer(), second);
    EXPECT_EQ(game.CardCount(), 0);

    window.ClickSelectAll(true);
    // The redrawn cards are the ones that must arrive, in whatever order they are stored.
    EXPECT_TRUE(
        std::ranges::is_permutation(SkillSelectionManager::Current()->GetSelectedSkillList(LocalPlayerInsID), second));
    // Passing false takes the whole offer without using the allowance. Here it still does nothing,
    // because the deal has not finished; after the wait below, the same call brings the cards to
    // 6.
    window.ClickSelectAll(false);
    EXPECT_EQ(game.CardCount(), 3) << "the next offer has only just been dealt";
    game.Step(600ms);
    window.ClickSelectAll(true);
    EXPECT_EQ(game.CardCount(), 3) << "the allowance is spent";
    window.ClickSelectAll(false);
    EXPECT_EQ(game.CardCount(), 6);
    game.PickCard(0);
    EXPECT_FALSE(game.Find<SkillSelectionPresenter>());
}

TEST(CardWindow, AVideoPaysOnlyForTheOfferThatItWasAskedFor) {
    HudDriver game;
    game.AllowVideos();
    const SkillSelectionManager& cards = *SkillSelectionManager::Current();
    game.Battle().Cards().Upgrade(2);
    game.Step(600ms);
    SkillSelectionPresenter& window = *game.Find<SkillSelectionPresenter>();
    const std::vector<int> first = game.Offer();
    window.ClickRefresh();
    // Once videos are on offer, the redraw happens only when the reward arrives, not at the click.
    EXPECT_EQ(game.Offer(), first);
    game.WatchVideo([&] { return cards.ResidueRefreshTimes == 0; });
    EXPECT_NE(game.Offer(), first);
    EXPECT_EQ(game.CardCount(), 0);

    std::vector<engine::Callback<void()>> rewards;
    // Collects the rewards instead of showing a video, so that the test decides when each is paid.
    // A request that never came makes at() throw.
    BattleHooks::Ins().ShowAd = [&](std::string, engine::Callback<void()> reward) { rewards.push_back(reward); };
    window.ClickSelectAll(true);
    game.PickCard(0);
    // The offer for which this video was started has been settled by a pick. Its reward must not
    // take the cards of the next one.
    rewards.at(0)();
    EXPECT_EQ(game.CardCount(), 1);
    game.Step(600ms);
    for (int times = 0; times < 2; ++times) window.ClickSelectAll(true);
    // Both videos were asked for the same offer. The first reward takes its three cards, 1 + 3 =
    // 4, and the second finds nothing left to pay for.
    for (size_t index : {1, 2}) rewards.at(index)();
    EXPECT_EQ(game.CardCount(), 4);
    EXPECT_EQ(cards.ResidueGetAllTimes, 0);
}

TEST(CardWindow, APlayerWhoHasWalkedAwayGetsHisCardsAndLoses) {
    HudDriver game({.IsComputerOn = true});
    game.Battle().Cards().Upgrade(2);
    EXPECT_EQ(game.PlayToTheEnd(), EBattleState::Lose);
    // Nobody picks a card during the battle, so the two that were due can only have come from the
    // countdown.
    EXPECT_GE(game.CardCount(), 2);
    EXPECT_TRUE(game.WaitFor<BattleReportPresenter>());
}

TEST(CardWindow, AnEmptyDeckClosesIt) {
    HudDriver game;
    SkillSelectionManager& cards = *SkillSelectionManager::Current();
    // Takes every card of the kind that offers are drawn from until no copy is left, and gives
    // them to the opponent.
    for (const SkillListCfg& card : AllRows<SkillListCfg>())
        while (card.SkillType == 3 && cards.GetLeftTargetSkill(card) > 0)
            cards.SelectSkillList(card.ID, game.Battle().TopPlayerDataInsID);
    // Both messages have to be announced before the upgrade that causes them: fewer than three
    // skills to choose from, and then none at all.
    ExpectLog("可选技能不足3个");
    ExpectLog("技能数量为0");
    cards.Upgrade(1);
    game.Step(200ms);
    EXPECT_FALSE(game.Find<SkillSelectionPresenter>());
}

TEST(ReviveWindow, IsFreeOnceAndClosingItLoses) {
    HudDriver game;
    game.Battle().OnHeroDeath();
    // Videos are not on offer in this battle, so the button revives at once and uses up the only
    // chance.
    game.Press("X_ReliveWin/btn_ad");
    EXPECT_TRUE(game.Battle().InBattle());
    EXPECT_FALSE(game.Battle().IsCanRelive());

    // Grants one more chance, since without it the next death could not open the window again.
    game.Battle().IncReliveCount(1);
    game.Battle().OnHeroDeath();
    game.Press("X_ReliveWin/btn_close");
    EXPECT_EQ(game.Battle().GetBattleState(), EBattleState::Lose);
    EXPECT_TRUE(game.WaitFor<BattleReportPresenter>());
}

TEST(ReviveWindow, OnlyTheFirstOutcomeCountsWhileAVideoRuns) {
    HudDriver game;
    game.AllowVideos();
    SimDataManager::Ins().ChangeResItemNum(GameConfig::ItemId::Diamond, 500, TAEvents::NewResChangeReason::FightRevive);
    const auto diamonds = SimDataManager::Ins().GetResItemNum(GameConfig::ItemId::Diamond);
    engine::Callback<void()> reward;
    // Keeps the reward so that it can be paid after the player has already chosen something else,
    // or paid more than once.
    BattleHooks::Ins().ShowAd = [&](std::string, engine::Callback<void()> onRewarded) { reward = onRewarded; };
    const auto startVideo = [&] {
        game.Battle().IncReliveCount(1);
        game.Battle().OnHeroDeath();
        game.Press("X_ReliveWin/btn_ad");
    };
    const int silver = game.Player().SilverCoin, gift = DataManager::GlobalInt("ResurrectSilverCoin");

    startVideo();
    game.Press("X_ReliveWin/btn_diamond");
    // The diamonds have already revived him. The late reward must add no second gift, and the
    // diamonds are taken only once.
    reward();
    EXPECT_EQ(game.Player().SilverCoin, silver + gift);
    EXPECT_EQ(SimDataManager::Ins().GetResItemNum(GameConfig::ItemId::Diamond),
              diamonds - DataManager::GlobalInt("ReliveDimond"));

    startVideo();
    reward();
    // The same video reports twice; only the first report brings the gift.
    reward();
    EXPECT_EQ(game.Player().SilverCoin, silver + 2 * gift);

    game.Step(1s);
    startVideo();
    game.Press("X_ReliveWin/btn_close");
    // Closing the window has already decided the battle, so the reward can neither undo the defeat
    // nor pay out.
    reward();
    EXPECT_EQ(game.Battle().GetBattleState(), EBattleState::Lose);
    EXPECT_EQ(game.Player().SilverCoin, silver + 2 * gift);
}

TEST(PauseWindow, ListsTheOpponentsWhileTheBattleGoesOnAndCanLeaveIt) {
    HudDriver game;
    for (int times = 0; times < 2; ++times) game.Battle().Cards().SelectSkillList(1, game.Battle().TopPlayerDataInsID);
    ZaveDedi::UIMgr().ShowWindow<XPausePresenter>();
    game.Press("X_PauseWin/button_enemydata");
    // Opening this window must not stop the clock of the battle.
    EXPECT_EQ(engine::Clock::TimeScale(), 1);
    auto& opponents = game.Part<XPausePresenter, engine::List>("sheet/com_act/enemy_list");
    ASSERT_EQ(opponents.ChildCount(), 1);
    auto& cards = static_cast<engine::UiComponent*>(opponents.ChildAt(0))->Get<engine::List>("selection_list");
    ASSERT_EQ(cards.ChildCount(), 1);
    // Two copies of one card share a single entry that carries their number.
    EXPECT_EQ(cards.ChildAt(0)->Title(), "x2");

    game.Find<XPausePresenter>()->OnClickExitBtn();
    // Leaving takes a while, so both ends are awaited: the battle is gone and the city is there.
    game.WaitUntil([&] { return !CurrentBattle() && game.IsInCity(); }, "the city");
}

TEST(AttributeWindow, WritesEachValueInItsOwnUnit) {
    // Speeds are stored in ten-thousandths: 1250 is 12.5% for attacks and 35000 is 3.5 for
    // movement. Attack is shown as it is, and 12500 health is shortened to 12.5K. Colour 0 means
    // unchanged, 1 above the base value and 2 below it.
    const struct {
        AttrType Type;
        float Base, Now;
        const char* Shown;
        int Colour;
    } cases[] = {{AttrType::AtkSpeed, 0, 1250, "12.5%", 1},
                 {AttrType::BasicAtk, 1250, 1250, "1250", 0},
                 {AttrType::MaxHP, 100, 12500, "12.5K", 1},
                 {AttrType::Speed, 40000, 35000, "3.5", 2}};
    HudDriver game;
    std::vector<AttrStruct> attributes;
    for (const auto& each : cases) {
        const auto& row = GetRow<AttributeCfg>(int(each.Type));
        const std::string key(row.Text);
        attributes.push_back({each.Type, &row, "icon_atk", key, key, each.Base, each.Now});
    }
    ZaveDedi::UIMgr().ShowWindow<XDetailPresenter>(attributes);
    game.Press("X_DetailWin/list/1");
    auto& list = game.Part<XDetailPresenter, engine::List>("action/list");
    // The list must keep the order in which the attributes were passed, because each case is
    // matched to its row by position.
    for (int index = 0; const auto& each : cases) {
        auto& item = static_cast<engine::UiComponent&>(*list.ChildAt(index++));
        EXPECT_EQ(item.Get("des").Title(), each.Shown);
        EXPECT_EQ(item.GetController("text_color").Index(), each.Colour) << each.Shown;
    }
    // Row 1 was pressed above, so the detail box has to carry the name of that row.
    EXPECT_EQ(game.Part<XDetailPresenter>("action/text_name").Title(), list.ChildAt(1)->Title());
    EXPECT_FALSE(game.Part<XDetailPresenter>("action/text_tag").IsVisible());
}
