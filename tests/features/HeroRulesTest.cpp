#include "data/hero/HeroTool.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerDB.h"
#include "data/save/LocalDataManager.h"
#include "engine/scene/Node.h"
#include "engine/ui/package/UiPackage.h"
#include "features/hero/HeroRoleManager.h"
#include "features/hero/HeroSystemManager.h"
#include "framework/ZaveDedi.h"
#include "framework/define/GameConfig.h"
#include "framework/event/EventConfig.h"
#include "framework/table/Rows.h"
#include "net/MatchDataManager.h"
#include "support/ExpectLog.h"
#include "support/GameDriver.h"
#include "support/TempFolder.h"
#include "tables/HeroCfg.h"
#include "tables/HeroRacialBondCfg.h"
#include "tables/ItemsCfg.h"
#include "tables/SkillCfg.h"
#include "ui_common/hero/HeroLabel.h"

#include <gtest/gtest.h>

#include <climits>

using namespace game;

namespace {

enum { Polly = 501001, Waddle = 502001, Truffles = 503001, Hoot = 504001, Fang = 505001, Brass = 507001 };
enum { Stripes = 508001, Puff = 521001, Redbeard = 601001, PollyChip = 100310, HootChip = 100313, HootCard = 100413 };

HeroSystemManager& Roster() { return HeroSystemManager::Ins(); }
HeroRoleManager& LineUp() { return HeroRoleManager::Ins(); }
HeroData& Owned(int cid) { return *Roster().FindHeroDataByCid(cid); }
void Give(int item, int count) { SimDataManager::Ins().ChangeResItemNum(item, count, ""); }

int CidIn(int slot) {
    const auto hero = LineUp().GetAllHeroWithLocation().Get(slot);
    return hero ? hero->Cid : 0;
}

HeroList Crew(std::initializer_list<int> cids) {
    HeroList crew;
    for (const int cid : cids) crew.push_back(std::make_shared<HeroData>(cid, 1));
    return crew;
}

}   // namespace

TEST(LineUp, ANewPlayerGetsAWholeCrewOnceAndKeepsHisChanges) {
    const TempFolder device;
    {
        GameDriver game(device.Path());
        game.EnterCity();
        ASSERT_EQ(LineUp().GetLineUp().size(), 9u);
        for (const auto& [slot, hero] : LineUp().GetAllHeroWithLocation())
            EXPECT_EQ(hero->CampType(), slot == HeroRoleManager::OcationCaptain ? 3 : slot / 4 + 1) << slot;
        LineUp().ExchangeHeroIndex(Owned(Polly).Uid, Owned(Fang).Uid);
        LineUp().UnloadHero(Owned(Redbeard).Uid);
        EXPECT_EQ(MatchDataManager::Ins().GetSelfData().Data->DressHeros.size(), 8u);
    }
    GameDriver game(device.Path());
    game.EnterCity();
    EXPECT_EQ(Roster().GetAllUnlockedHeros().size(), 9u);
    EXPECT_EQ(CidIn(0), Fang);
    EXPECT_EQ(CidIn(3), Polly);
    EXPECT_EQ(CidIn(HeroRoleManager::OcationCaptain), 0);
    EXPECT_EQ(LineUp().GetAllHeroUidWithLocation().Get(HeroRoleManager::OcationCaptain), "");
    EXPECT_EQ(LineUp().GetAllHeroUidWithLocation().Get(3), Owned(Polly).Uid);
}

TEST(LineUp, SlotsAreTakenOverAndOnlyALegendLeads) {
    GameDriver game;
    game.EnterCity();
    HeroData& stripes = Roster().CreateHero(Stripes, false);
    for (const int slot : {-1, 8, 99}) {
        ExpectLog("穿戴角色位置错误");
        EXPECT_FALSE(LineUp().EquipHero(stripes.Uid, slot));
    }
    LineUp().ExchangeHeroIndex(Owned(Polly).Uid, stripes.Uid);
    EXPECT_EQ(CidIn(0), Stripes);
    EXPECT_EQ(Owned(Polly).GetDressedIndex(), -1);
    EXPECT_EQ(Roster().GetAllUnlockedHeros(EFilterType::Pirate, true).size(), 1u);
    EXPECT_FALSE(stripes.LeaderSkillActive) << "leaders are still locked";

    ZaveDedi::EventMgr().Send(EventConfig::SystemUnlockFirst, {.Name = "Leader"});
    EXPECT_TRUE(stripes.LeaderSkillActive);
    EXPECT_FALSE(Owned(Puff).LeaderSkillActive);
    LineUp().EquipHero(Owned(Polly).Uid, 0);
    EXPECT_FALSE(stripes.LeaderSkillActive);

    Roster().RemoveHero(Roster().GetHero(Owned(Polly).Uid));
    EXPECT_EQ(CidIn(0), 0);
    EXPECT_EQ(LineUp().GetHeroCidAndLvList().size(), 16u);
}

TEST(HeroRules, ChipsSummonAndRaiseAHero) {
    GameDriver game;
    game.EnterCity();
    Give(HootChip, 9);
    EXPECT_EQ(HeroTool::GetHeroChipProgress(Hoot).Type, EHeroChipType::Lock);
    Give(HootChip, 1);
    EXPECT_EQ(HeroTool::GetHeroChipProgress(Hoot).Type, EHeroChipType::Exchange);
    EXPECT_TRUE(HeroTool::CheckIsNewCard(HootCard));
    Give(HootCard, 3);
    EXPECT_FALSE(HeroTool::CheckIsNewCard(HootCard));
    EXPECT_EQ(HeroTool::GetHeroChipProgress(Hoot).Owned, 30) << "one card is the hero, two are chips";
    Give(HootCard, 2'000'000'000);
    EXPECT_EQ(HeroTool::GetHeroChipProgress(Hoot).Owned, INT_MAX);

    HeroData& polly = Owned(Polly);
    Give(100001, -SimDataManager::Ins().GetResItemNum(100001));
    Give(PollyChip, HeroTool::GetHeroChipProgress(Polly).Needed - 1);
    EXPECT_FALSE(HeroTool::CheckHeroCanUpgrade(polly));
    Give(PollyChip, 1);
    EXPECT_TRUE(HeroTool::CheckHeroCanUpgrade(polly)) << "gold is not part of the test";
    Give(PollyChip, 100'000);
    polly.Lv = polly.Config()->HeroLv;
    EXPECT_FALSE(HeroTool::CheckHeroCanUpgrade(polly));

    polly.Lv = 3;
    const auto costs = HeroTool::GetHeroCost(*polly.Config());
    const auto spent = HeroTool::GetHeroUpgradeResource(polly.Uid);
    ASSERT_EQ(spent.size(), 2u);
    EXPECT_EQ(spent[1].Num, costs.Get(1)[1][1] + costs.Get(2)[1][1]);
    EXPECT_EQ(HeroTool::GetCumulativeHeroLevel(3), 5);
}

TEST(HeroRules, LookUpsThatNoWindowUsesYet) {
    GameDriver game;
    game.EnterCity();
    EXPECT_FALSE(HeroTool::CheckHeroBtnState());
    Give(PollyChip, 100);
    Give(GameConfig::ItemId::Gold, 10000);
    EXPECT_TRUE(HeroTool::CheckHeroBtnState());

    EXPECT_EQ(HeroTool::GetMonsterIDsByHeroID(Puff).at(2), 5210013);
    EXPECT_TRUE(HeroTool::GetMonsterIDsByHeroID(7).empty() && HeroTool::GetHeroSkillCfg(-7).empty());
    EXPECT_EQ(HeroTool::GetHeroSkillCfg(501011).at(0)->ID, 50101);
    EXPECT_FLOAT_EQ(HeroTool::CreatHeroObj("Parrot", 2)->LocalScale().x,
                    2 * HeroTool::CreatHeroObj("Parrot", 1)->LocalScale().x);

    const int ids[] = {HootChip, PollyChip};
    Give(HootChip, 1);
    const_cast<ItemsCfg&>(GetRow<ItemsCfg>(PollyChip)).Type = int(GameConfig::ResourceType::HeroCompose);
    const std::vector<ItemsStruct> materials = Roster().GetMixMaterItems(ids);
    ASSERT_EQ(materials.size(), 1u);
    EXPECT_EQ(materials[0].Id, PollyChip);
}

TEST(HeroRules, OnlyTheLargestRaceMakesABond) {
    GameDriver game;
    game.EnterCity();
    const struct {
        HeroList Heros;
        int SameRace;
    } cases[] = {{Crew({Polly, Truffles, Fang}), 0},
                 {Crew({Polly, Waddle, Truffles, Brass}), 2},
                 {Crew({Polly, Waddle, Hoot, Fang}), 3},
                 {Crew({Puff, Puff}), 0}};
    for (const auto& test : cases) {
        const HeroRacialBondCfg* bond = HeroTool::GetBondsCfg(test.Heros, 1);
        EXPECT_EQ(bond ? bond->SameRaceNum : 0, test.SameRace);
    }
}

TEST(HeroRules, EveryHeroCanBeObtainedAndRaisedToTheTop) {
    GameDriver game;
    game.EnterCity();
    EXPECT_FALSE(HeroTool::GetAvailableHeroIds().HeroIds.Has(Stripes));
    GetData<PlayerDB>().CupNum = 100'000;
    const HeroTool::AvailableHeros available = HeroTool::GetAvailableHeroIds();
    for (const HeroCfg& hero : AllRows<HeroCfg>()) {
        EXPECT_TRUE(available.HeroIds.Has(hero.ID)) << "no rank unlocks hero " << hero.ID;
        EXPECT_EQ(hero.ChipToHero, hero.HeroToChip) << hero.ID;
        const auto costs = HeroTool::GetHeroCost(hero);
        for (int level = 1; level <= hero.HeroLv; ++level) {
            ASSERT_TRUE(costs.Has(level)) << "EquipLv.csv lacks the price of hero " << hero.ID << " at level " << level;
            EXPECT_EQ(costs.Get(level)[1][0], hero.ChipToHero[0]) << hero.ID;
        }
    }
}

TEST(HeroLabel, ShowsLevelAndChipsAndKeepsOnlyTheLastClick) {
    GameDriver game;
    game.EnterCity();
    const auto card = engine::UiPackage::Make("Common/HeroCard");
    int clicked = 0;
    Give(HootChip, 4);
    HeroTool::SetHeroLabelV2(*card, HeroTool::HeroConfig2HeroItemShow(GetRow<HeroCfg>(Hoot)), [&] { clicked += 1; });
    EXPECT_EQ(card->Get("text_pb").Title(), "4/10");
    EXPECT_FALSE(card->Get("level").IsVisible());

    Give(PollyChip, 50);
    HeroTool::SetHeroLabelV2(*card, HeroTool::HeroData2HeroItemShow(Owned(Polly)), [&] { clicked += 10; });
    EXPECT_TRUE(card->Get("level").IsVisible());
    EXPECT_EQ(card->GetController("green_arrow").Index(), 1);
    card->FireClick();
    EXPECT_EQ(clicked, 10);
}
