// The hero screen and its windows, played by taps and drags.
#include "battle/entity/HeroEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "data/hero/HeroSystemData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/app/Screen.h"
#include "engine/scene/Node.h"
#include "engine/text/Format.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/Graph.h"
#include "features/hero/HeroRoleManager.h"
#include "features/hero/HeroSystemManager.h"
#include "features/hero/compose/ComposeWindows.h"
#include "features/hero/detail/CaptainWindow.h"
#include "features/hero/detail/HeroInfoWindow.h"
#include "features/hero/detail/HeroSkillResetWindow.h"
#include "features/hero/detail/HeroUpgrade.h"
#include "features/hero/screen/HeroRacialBondWindow.h"
#include "features/hero/screen/HeroV2Window.h"
#include "features/progress/tech/TechLadder.h"
#include "framework/event/EventConfig.h"
#include "framework/event/EventPayloads.h"
#include "framework/ui/WindowKit.h"
#include "support/BattleDriver.h"
#include "support/TempFolder.h"
#include "tables/HeroCfg.h"
#include "tables/TechnologyCfg.h"
#include "ui_common/city/BackToMainView.h"
#include "ui_common/city/MainTagWindow.h"
#include "ui_common/rewards/PopUpTools.h"
#include "ui_common/rewards/SeniorRewardWindow.h"
#include "ui_common/tools/ClassFuncs.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <gtest/gtest.h>

#include <set>

using namespace game;
using namespace std::chrono_literals;
using engine::Format;
using engine::UiComponent;

namespace {

enum { Polly = 501001, Waddle = 502001, Truffles = 503001, Fang = 505001, Monkey = 506001, Stripes = 508001 };
enum { Puff = 521001, Redbeard = 601001, Gold = 100001, Diamond = 100002 };

const std::string screen = "HeroV2Win/";

HeroData& Owned(int cid) { return *HeroSystemManager::Ins().FindHeroDataByCid(cid); }
int ChipOf(int cid) { return GetRow<HeroCfg>(cid).ChipToHero[0]; }
int Held(int item) { return SimDataManager::Ins().GetResItemNum(item); }
void Hold(int item, int count) { SimDataManager::Ins().ChangeResItemNum(item, count - Held(item), ""); }

std::vector<int> Pirates() {
    std::vector<int> ids;
    for (int slot = 0; slot < 4; ++slot) {
        const auto hero = HeroRoleManager::Ins().GetAllHeroWithLocation().Get(slot);
        ids.push_back(hero ? hero->Cid : 0);
    }
    return ids;
}

template <class Presenter, class T = engine::UiObject>
T& PartOf(std::string_view path) {
    return GetWindow<Presenter>()->View().template Part<T>(path);
}

std::string OnDeck(std::string_view camp, int position) {
    return Format("HeroV2Win/com_ready/lab_{0}/list/{1}/hero", camp, position);
}
std::string InEditRow(int position) { return Format("HeroV2Win/lab_ready/list/{0}/hero", position); }

std::string InPool(int cid) {
    auto& list = PartOf<HeroV2Presenter, engine::List>("com_select/lab_pool/list");
    for (int index = 0; index < list.Count(); ++index)
        if (static_cast<UiComponent*>(list.ItemAt(index))->Get("label").Icon().ends_with(GetRow<HeroCfg>(cid).HeroIcon))
            return Format("HeroV2Win/lab_pool/list/{0}/label", index);
    return "not in the pool";
}

void OpenScreen(GameDriver& game) {
    game.Tap("MainTagWin/btn2");
    game.WaitFor<HeroV2Presenter>();
    game.Step(0.4s);
}

// From the deck.
void OpenDetails(GameDriver& game, std::string_view camp, int position) {
    game.Tap(OnDeck(camp, position));
    game.Tap(screen + "btn_detail");
    game.Step(0.4s);
}

engine::Vector2 PixelsOf(const std::string& name) {
    engine::UiRoot& root = engine::UiRoot::Get();
    return root.FindTapPlace(name).value() * root.PixelsPerUnit();
}

void Drag(GameDriver& game, const std::string& from, const std::string& to) {
    const engine::Vector2 start = PixelsOf(from), end = PixelsOf(to);
    game.Play(Format("drag {0} {1} {2} {3} 0.3", int(start.x), int(start.y), int(end.x), int(end.y)));
    game.Step(0.1s);
}

void TapTwice(GameDriver& game, const std::string& name) {
    game.Step(0.4s);
    const engine::Vector2 place = PixelsOf(name);
    game.Tap(place.x, place.y);
    game.Tap(place.x, place.y);
}

// Where the parts of a model are, and how they are turned.
std::vector<engine::Vector3> PoseOf(const engine::Node& model) {
    std::vector<engine::Vector3> pose{model.Position(), model.Right()};
    for (const engine::Node& part : model.Children()) std::ranges::copy(PoseOf(part), std::back_inserter(pose));
    return pose;
}

void DismissShowcase(GameDriver& game) {
    game.Step(0.2s);
    for (int taps = 0; taps < 10 && GetWindow<SeniorRewardPresenter>(); ++taps) {
        game.Tap(20, 20);
        game.Step(0.6s);
    }
}

}   // namespace

TEST(HeroScreen, APlayerSummonsDeploysSwapsAndRaisesAndKeepsItAll) {
    const TempFolder device;
    {
        GameDriver game(device.Path());
        game.EnterCity();
        Hold(ChipOf(Monkey), 10);
        Hold(Gold, 60);
        OpenScreen(game);

        game.Tap(OnDeck("pirate", 1));
        game.Step(0.1s);
        game.Tap(screen + "lab_pool/btn_order");   // beside the pop-up, which goes
        EXPECT_FALSE(PartOf<HeroV2Presenter>("pop_hero").IsVisible());
        EXPECT_FALSE(engine::UiRoot::Get().FindTapPlace("MainTagWin/btn3"));
        game.Tap(InPool(Monkey));
        TapTwice(game, screen + "btn_detail");
        DismissShowcase(game);
        EXPECT_EQ(HeroSystemManager::Ins().GetAllUnlockedHeros().size(), 10u);
        EXPECT_EQ(Held(ChipOf(Monkey)), 0);
        Hold(ChipOf(Monkey), 13);

        game.Tap(InPool(Monkey));
        game.Tap(screen + "btn_equip");
        game.Tap(InEditRow(1));
        EXPECT_EQ(Pirates(), (std::vector<int>{Polly, Monkey, Truffles, Fang}));
        EXPECT_NE(InPool(Waddle), "not in the pool");
        game.Tap(screen + "btn_done");

        Drag(game, OnDeck("pirate", 1), OnDeck("pirate", 3));
        EXPECT_EQ(Pirates(), (std::vector<int>{Polly, Fang, Truffles, Monkey}));
        Drag(game, OnDeck("pirate", 0), OnDeck("sea_monster", 1));
        EXPECT_EQ(Pirates(), (std::vector<int>{Polly, Fang, Truffles, Monkey}));

        const std::vector<ItemsStruct> cost = HeroTool::GetUpgradeCost(Owned(Monkey), 1);
        Hold(Gold, cost[0].Num + 1);
        OpenDetails(game, "pirate", 3);
        EXPECT_EQ(PartOf<HeroInfoPresenter>("act_main/buttons/btn_upgrade/num").Title(), std::to_string(cost[0].Num));
        TapTwice(game, "HeroInfoWin/btn_upgrade");   // the second level is too dear
        EXPECT_EQ(Owned(Monkey).Lv, 2);
        EXPECT_EQ(Held(Gold), 1);
        EXPECT_EQ(Held(ChipOf(Monkey)), 13 - cost[1].Num);
        game.Step(1.5s);
    }
    GameDriver game(device.Path());
    game.EnterCity();
    EXPECT_EQ(Pirates(), (std::vector<int>{Polly, Fang, Truffles, Monkey}));
    EXPECT_EQ(Owned(Monkey).Lv, 2);
    EXPECT_EQ(Held(Gold), 1);
}

TEST(HeroScreen, AFreePositionCanBeFilledAgain) {
    GameDriver game;
    game.EnterCity();
    OpenScreen(game);
    OpenDetails(game, "pirate", 1);
    game.Tap("HeroInfoWin/btn_equip_hero");
    game.Step(0.2s);
    EXPECT_EQ(Pirates(), (std::vector<int>{Polly, 0, Truffles, Fang}));

    Drag(game, InEditRow(3), InEditRow(1));
    EXPECT_EQ(Pirates(), (std::vector<int>{Polly, Fang, Truffles, 0}));
    game.Tap(InPool(Waddle));
    game.Tap(screen + "btn_detail");
    game.Tap("HeroInfoWin/btn_equip_hero");
    game.Tap(InEditRow(3));
    EXPECT_EQ(Pirates(), (std::vector<int>{Polly, Fang, Truffles, Waddle}));

    // The race chosen for the pirates must not hide the captains, whose pool has no race bar.
    game.Tap(screen + "list_race/1");
    game.Play("key Escape");   // leaves the page as "btn_done" does
    OpenDetails(game, "captain", 0);
    game.Tap("CaptainWin/btn_equip_hero");
    game.Step(0.2s);
    EXPECT_EQ(Owned(Redbeard).GetDressedIndex(), -1);
    game.Tap(InPool(Redbeard));
    game.Tap(screen + "btn_equip");
    game.Tap(InEditRow(0));
    EXPECT_EQ(Owned(Redbeard).GetDressedIndex(), HeroRoleManager::OcationCaptain);
    game.Tap(screen + "btn_done");

    // Nor the sea monsters, whose bar shows other races.
    OpenDetails(game, "sea_monster", 0);
    game.Tap("HeroInfoWin/btn_equip_hero");
    game.Step(0.2s);
    EXPECT_GT((PartOf<HeroV2Presenter, engine::List>("com_select/lab_pool/list").Count()), 0);

    game.Tap(screen + "btn_done");
    game.Tap("MainTagWin/btn3");
    game.Step(0.2s);
    EXPECT_FALSE(GetWindow<HeroV2Presenter>());
}

TEST(HeroScreen, ThePoolFitsIntoAResizedWindow) {
    GameDriver game;
    game.EnterCity();
    Hold(ChipOf(Monkey), 23);
    OpenScreen(game);
    game.Tap(OnDeck("pirate", 1));
    engine::Screen::SetResolution(1080, 1440);
    game.Tap(InPool(Monkey));
    EXPECT_TRUE(PartOf<HeroV2Presenter>("pop_hero").IsVisible());
}

TEST(HeroScreen, TheNextBattleUsesTheAttackThatTheWindowShowed) {
    BattleDriver game;
    game.LeaveBattle();
    Owned(Polly).Lv = 9;   // the next level unlocks a perk
    Hold(Gold, 5000);
    Hold(ChipOf(Polly), 100);
    const TechnologyCfg& moreAttack = GetRow<TechnologyCfg>(1001);
    Hold(moreAttack.Resource[0], moreAttack.Resource[1]);
    ASSERT_TRUE(TechLadder::Buy(moreAttack));
    OpenScreen(game);
    OpenDetails(game, "pirate", 0);
    const std::string before = PartOf<HeroInfoPresenter>("act_main/lab_attr1/value").Title();
    game.Tap("HeroInfoWin/btn_upgrade");
    const std::string shown = PartOf<HeroInfoPresenter>("act_main/lab_attr1/value").Title();
    EXPECT_GT(std::stoi(shown), std::stoi(before));

    game.StartBattle();
    const battle::HeroEntity& polly = game.Place(battle::ECamp::Player, 200, Polly);
    EXPECT_EQ(std::to_string(polly.AttrComponent->GetValue(battle::AttrType::BasicAtk)), shown);
}

TEST(HeroScreen, ABattleComesToAnEndWhoeverHasLeftTheCrew) {
    BattleDriver game;
    for (const std::vector<int>& crew : {std::vector<int>{Polly}, {Puff, Redbeard}, {}}) {
        game.LeaveBattle();
        game.StartBattle({.Crew = crew, .IsComputerOn = true});
        if (crew.size() == 1) game.Place(battle::ECamp::Player, 200, Polly);
        EXPECT_EQ(game.PlayToTheEnd(), battle::EBattleState::Lose) << crew.size();
    }
}

TEST(HeroScreen, ALegendaryHeroLeadsFromTheFirstPositionAndBondsAreShown) {
    GameDriver game;
    game.EnterCity();
    GetData<PlayerDB>().MaxCupNum = 400;
    SystemUnlockManager::Ins().RefreshUnPopFuncUnlockState();
    HeroRoleManager::Ins().EquipHero(HeroSystemManager::Ins().CreateHero(Stripes, true).Uid, 2);
    OpenScreen(game);
    auto& panel = PartOf<HeroV2Presenter, UiComponent>("com_ready/lab_pirate");
    const engine::Controller& light = panel.Get<UiComponent>("lab_leader_plot").GetController("light");
    EXPECT_EQ(light.Index(), 0);
    Drag(game, OnDeck("pirate", 2), OnDeck("pirate", 0));
    game.Step(1s);
    EXPECT_EQ(light.Index(), 1);
    EXPECT_TRUE(Owned(Stripes).LeaderSkillActive);

    EXPECT_TRUE(panel.Get("btn_bond/reddot").IsVisible());
    game.Tap(screen + "com_ready/lab_pirate/btn_bond");
    game.Step(0.2s);
    EXPECT_FALSE(panel.Get("btn_bond/reddot").IsVisible());
    EXPECT_EQ(GetData<HeroSystemData>().HeroBondRedShows.Get(), std::vector{1});
    auto& bonds = PartOf<HeroRacialBondPresenter, engine::List>("action/list");
    for (int line = 0; line < 3; ++line)
        EXPECT_EQ(static_cast<UiComponent*>(bonds.ItemAt(line))->GetController("select").Index(), line == 0);
}

TEST(HeroScreen, TheCollectionScrollsAndTheTutorialFindsItsWay) {
    GameDriver game;
    game.EnterCity();
    HeroSystemManager::Ins().CreateHero(Monkey, true);
    OpenScreen(game);
    const auto step = [&](const char* window, const char* find, const char* act) {
        EXPECT_TRUE(CommonTools::CallClassFunc(window, find).Get<engine::UiObject*>()->IsShownOnRoot()) << find;
        CommonTools::CallClassFunc(window, act);
        game.Step(0.3s);
    };
    step("HeroV2", "GetGuideTag2", "DoGuideTag2");
    game.Tap(screen + "com_nav/tag3");
    game.Tap(screen + "com_collection/lab_sea_monster/btn_sort");
    EXPECT_EQ((PartOf<HeroV2Presenter, UiComponent>("com_nav").GetController("idx").Index()), 2);
    step("HeroV2", "GetGuideHeroItem", "DoGuideHeroClick");
    step("HeroInfo", "GetGuideHeroBtn", "OnGuideHeroBtnClick");
    step("HeroV2", "GetWearHero", "OnWearHeroClick");
    step("HeroV2", "GetCompleteBtn", "OnCompleteBtnClick");
    EXPECT_EQ(Pirates(), (std::vector<int>{Polly, Waddle, Truffles, Monkey}));
    EXPECT_EQ(GetWindow<HeroV2Presenter>()->EditMode(), EEditMode::Disable);
}

TEST(HeroScreen, LeavingInTheMiddleOfEditingBringsTheTabBarBack) {
    GameDriver game;
    game.EnterCity();
    ShowWindow<HeroV2Presenter>();   // as a task or the defeat screen does
    game.Tap(OnDeck("pirate", 0));
    EXPECT_EQ(GetWindow<MainTagPresenter>()->View().Current(), EMainBtnTag::Hero);
    PopUpTools::BackToMainView();
    game.Step(0.4s);
    EXPECT_FALSE(GetWindow<HeroV2Presenter>());

    OpenScreen(game);
    game.Tap(InEditRow(0));
    game.Play("key Escape");
    EXPECT_FALSE(PartOf<HeroV2Presenter>("pop_hero").IsVisible());
    EXPECT_TRUE(engine::UiRoot::Get().FindTapPlace("MainTagWin/btn3"));
}

TEST(HeroScreen, OwnedHeroesComeFirstInEveryOrder) {
    const std::vector<HeroItemShow> cards = {{.Id = 1, .Quality = 5},
                                             {.Id = 2, .Uid = "b", .Level = 3, .Quality = 2},
                                             {.Id = 3, .Uid = "c", .Level = 1, .Quality = 4},
                                             {.Id = 4, .Quality = 3},
                                             {.Id = 5, .Uid = "e", .Level = 3, .Quality = 2}};
    const struct {
        ESortType Sort;
        EOrderType Order;
        std::string Ids;
    } cases[] = {{ESortType::Level, EOrderType::Ascending, "52314"},
                 {ESortType::Level, EOrderType::Descending, "32541"},
                 {ESortType::Quality, EOrderType::Ascending, "35214"}};
    for (const auto& each : cases) {
        std::vector<HeroItemShow> sorted = cards;
        HeroListPanel::ListSort(sorted, each.Sort, each.Order);
        std::string ids;
        for (const HeroItemShow& card : sorted) ids += std::to_string(card.Id);
        EXPECT_EQ(ids, each.Ids);
    }
}

TEST(HeroWindows, ACaptainSpendsHisPointsAndPaysForLaterResetsOnce) {
    const TempFolder device;
    const auto skill = [](int index) { return Format("CaptainWin/list_skill/{0}/btn_upgrade", index); };
    const auto spent = [] { return HeroUpgrade::GetSpentPoints(Owned(Redbeard)); };
    {
        GameDriver game(device.Path());
        game.EnterCity();
        Hold(Gold, 5000);
        Hold(ChipOf(Redbeard), 100);
        Hold(Diamond, 99);
        OpenScreen(game);
        OpenDetails(game, "captain", 0);
        game.Tap("CaptainWin/btn_upgrade");
        game.Tap("CaptainWin/btn_upgrade");
        const engine::UiObject& effect = PartOf<CaptainPresenter>("act_main/hero_card/upgradeEffect");
        EXPECT_TRUE(effect.IsShownOnRoot());
        game.Step(1.2s);
        EXPECT_FALSE(effect.IsVisible()) << "it would play again whenever the player returns to its page";
        game.Tap("CaptainWin/tab2");
        game.Tap("CaptainWin/btn_reset");
        EXPECT_FALSE(GetWindow<HeroSkillResetPresenter>());

        game.Tap(skill(1));   // locked until two points are spent
        EXPECT_EQ(spent(), 0);
        for (int taps = 0; taps < 3; ++taps) game.Tap(skill(0));   // the third costs two points
        EXPECT_EQ(spent(), 2);
        game.Tap(skill(1));
        EXPECT_EQ(PartOf<CaptainPresenter>("act_main/text_point").Title(), "0");
        game.Tap("CaptainWin/btn_max");
        EXPECT_EQ(spent(), 3);

        game.Tap("CaptainWin/btn_reset");
        game.Step(0.1s);
        EXPECT_EQ(PartOf<HeroSkillResetPresenter>("Action/text_skill_point").Title(), "x3");
        game.Tap("HeroSkillResetWin/btn_confirm");
        EXPECT_EQ(PartOf<CaptainPresenter>("act_main/text_point").Title(), "3");
        EXPECT_EQ(Held(Diamond), 99);

        game.Tap(skill(0));
        game.Tap("CaptainWin/btn_reset");
        game.Tap("HeroSkillResetWin/btn_confirm");
        EXPECT_EQ(spent(), 1);
        Hold(Diamond, 250);
        TapTwice(game, "HeroSkillResetWin/btn_confirm");
        EXPECT_EQ(Held(Diamond), 150);
        EXPECT_EQ(spent(), 0);

        game.Tap(skill(0));
        game.Tap("CaptainWin/btn_reset");
        game.Step(1.5s);
        EXPECT_EQ(PartOf<HeroSkillResetPresenter>("Action/text_free_times").Title(), Text("R7_Hero_Tip26", 0));
    }
    GameDriver game(device.Path());
    game.EnterCity();
    EXPECT_EQ(Owned(Redbeard).Lv, 3);
    EXPECT_EQ(Owned(Redbeard).SkillResetCount, 2);
    EXPECT_EQ(spent(), 1);
}

TEST(HeroWindows, AnUpgradeTestsItsPriceWhenItIsPaid) {
    GameDriver game;
    game.EnterCity();
    std::vector<int> lacking, levels;
    const auto hearLack =
        ZaveDedi::EventMgr().Add(EventConfig::OnResourceNotEnough,
                                 [&](const ResourceNotEnoughEventMessage& lack) { lacking.push_back(lack.ItemsId); });
    const auto hearLevel = ZaveDedi::EventMgr().Add(
        EventConfig::OnPartUpgrade, [&](const OnHeroUpgrade& upgrade) { levels.push_back(upgrade.Times); });
    Hold(Gold, 5000);
    Hold(ChipOf(Puff), 100);
    OpenScreen(game);
    OpenDetails(game, "sea_monster", 0);
    Hold(Gold, 3);   // after the window has shown the price as affordable
    game.Tap("HeroInfoWin/btn_upgrade");
    EXPECT_EQ(Owned(Puff).Lv, 1);
    EXPECT_EQ(Held(ChipOf(Puff)), 100);
    EXPECT_EQ(lacking, std::vector<int>{Gold});

    // Enough for two levels together, and for the third alone.
    const auto goldFor = [](int level) { return HeroTool::GetUpgradeCost(Owned(Puff), level)[0].Num; };
    Hold(Gold, goldFor(1) + goldFor(2) + goldFor(3) - 1);
    EXPECT_TRUE(HeroUpgrade::OneKeyTrain(Owned(Puff)));
    EXPECT_EQ(Owned(Puff).Lv, 3);
    EXPECT_EQ(Held(Gold), goldFor(3) - 1);
    EXPECT_EQ(levels, std::vector{2});

    Owned(Puff).Lv = Owned(Puff).Config()->HeroLv;
    Hold(Gold, 1'000'000);
    Hold(ChipOf(Puff), 5000);
    EXPECT_FALSE(HeroTool::HeroData2HeroItemShow(Owned(Puff)).GreenArrow);
    GetWindow<HeroInfoPresenter>()->Train();
    EXPECT_EQ(Held(Gold), 1'000'000);
    EXPECT_EQ(PartOf<HeroInfoPresenter>("act_main/hero_card/text_pb").Title(), "Max");
}

TEST(HeroWindows, EveryHeroAmongRewardsOpensAWindowThatExplainsHim) {
    GameDriver game;
    game.EnterCity();
    for (const HeroCfg& hero : AllRows<HeroCfg>()) {
        PopUpTools::ShowPopUp(hero.ID, false);
        game.Step(0.1s);
        const bool isCaptain = hero.CampType == int(EFilterType::Captain);
        BasePersenter* window = ZaveDedi::UIMgr().GetWindowWithName(isCaptain ? "Captain" : "HeroInfo");
        ASSERT_TRUE(window) << hero.ID;
        auto& board = window->View().Part<UiComponent>("act_main");
        EXPECT_EQ(board.Title(), Text(hero.HeroName));
        EXPECT_FALSE(board.Get("buttons/btn_upgrade").IsShown());
        std::vector<std::string> texts;
        if (isCaptain) texts.push_back(board.Get("lab_skill_text").Title());
        auto& skills = board.Get<engine::List>("list_skill");
        for (int index = 0; isCaptain && index < skills.Count(); ++index) {
            const std::string effect =
                static_cast<UiComponent*>(skills.ItemAt(index))->Get("title_skill_effect").Title();
            const std::string now = effect.substr(0, effect.find(" <img"));
            EXPECT_FALSE(effect.ends_with("]" + now + "[/color]")) << hero.ID << " would learn nothing: " << effect;
        }
        std::set<std::string> powers;
        for (int stage = 0; !isCaptain && stage < 5; ++stage) {
            auto& page = static_cast<UiComponent&>(*board.Get<engine::List>("list_main_skill").ItemAt(stage));
            texts.push_back(page.Get("text_desc").Title());
            powers.insert(page.Get("text_power").Title());
        }
        EXPECT_EQ(powers.size(), isCaptain ? 0u : 5u) << hero.ID << " grows with every star";
        for (const std::string& text : texts)
            EXPECT_TRUE(!text.empty() && text.find('{') == text.npos) << hero.ID << text;
        const engine::Node* model = board.Get<engine::Graph>("hero_card/figure/model").Hosted();
        ASSERT_TRUE(model) << hero.ID;
        game.WaitUntil([&] { return window->View().IsOpeningFinished(); }, "the window");
        const std::vector<engine::Vector3> pose = PoseOf(*model);
        game.Step(0.15s);
        EXPECT_TRUE(PoseOf(*model) != pose) << hero.ID << " stands still";
        window->Close();
        game.Step(0.1s);
    }
}

TEST(HeroWindows, TheComposeWindowsCloseWhenTheirShowIsOver) {
    GameDriver game;
    game.EnterCity();
    ShowWindow<HeroAutoComposeAnimPresenter>();
    game.Step(2.5s);
    EXPECT_TRUE(GetWindow<HeroAutoComposeAnimPresenter>());
    game.Step(0.5s);
    EXPECT_FALSE(GetWindow<HeroAutoComposeAnimPresenter>());

    ShowWindow<MixTipPresenter>(std::vector{Owned(Polly).Uid, Owned(Puff).Uid}, "Hero");
    game.Step(0.05s);
    game.Tap(10, 10);
    game.Step(0.4s);
    EXPECT_EQ((PartOf<MixTipPresenter, engine::List>("action/list").Count()), 2);
    game.Tap(10, 10);
    game.Step(0.1s);
    EXPECT_FALSE(GetWindow<MixTipPresenter>());
}
