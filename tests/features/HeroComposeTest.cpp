#include "features/hero/compose/HeroCompose.h"

#include "data/PlayerFixture.h"
#include "data/items/ItemsData.h"
#include "data/items/SimDataManager.h"
#include "features/hero/HeroSystemManager.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"

using namespace game;
using namespace game::HeroCompose;

namespace {

enum { Sailor = 1, Mate = 2, Bosun = 3, Veteran = 4, Cook = 5, Token = 71, GoldToken = 72 };

// A sailor becomes a mate with a cook and two pirates of quality 2; a mate becomes a bosun with one more of those.
class HeroComposeTest : public PlayerFixture {
protected:
    HeroComposeTest()
        : PlayerFixture({{"Hero",
                          "ID^CampType^Quality^QualityLv^IsShow^UpID\nint^int^int^int^int^int\n"
                          "1^1^2^0^1^1\n2^1^3^0^1^1\n3^1^3^1^1^1\n4^1^2^1^1^1\n5^2^2^0^1^1\n"},
                         {"EquipLv", "ID^UpID^Level^UpUse\nint^int^int^int[][]\n1^1^1^100001;50\n2^1^2^100001;70\n"},
                         {"Items",
                          "ID^Type^TypePar^Quality^Overlay\nint^int^int[]^int^int\n"
                          "71^7^1^2^0\n72^7^1^4^0\n100001^1^^2^1\n"},
                         {"EquipSynthesis",
                          "ID^Type^TargetID^MainCostID^CostID\nint^string^int^int^int[][]\n"
                          "1^Pet^5^1^1;1;9\n2^Hero^2^1^1;5;1|2;1;2;0;2\n3^Hero^3^2^2;1;2;0;1\n"
                          "4^Hero^9^4^1;3;1\n5^Hero^9^5^1;3;1\n"}}) {}

    static HeroData& Add(int cid, int level = 1) {
        const auto hero = std::make_shared<HeroData>(cid, level);
        HeroSystemManager::Ins().AddHero(hero);
        return *hero;
    }

    static void Give(int item) { GetData<ItemsData>().AddItem(item, 1, ""); }

    // Hero ids and item ids.
    static std::vector<int> IdsOf(const Candidates& candidates) {
        std::vector<int> ids;
        for (const auto& each : candidates) ids.push_back(each.HeroData ? each.HeroData->Cid : each.ItemsStruct.Id);
        return ids;
    }
};

}   // namespace

TEST_F(HeroComposeTest, MaterialsAreFoundFromTheLastTagToTheFirst) {
    HeroData& main = Add(Sailor);
    Add(Veteran, 9);   // of the right quality, but composed before
    HeroData& cook = Add(Cook);
    Give(Token);
    Give(GoldToken);
    EXPECT_FALSE(HasAutoComposeableHero());

    Add(Sailor);
    EXPECT_TRUE(HasAutoComposeableHero());
    const Candidates candidates = CalComposeableList(ESortType::Level);
    EXPECT_EQ(IdsOf(candidates), (std::vector<int>{Sailor, Sailor, Veteran, Cook, GoldToken, Token}));
    EXPECT_EQ(IdsOf(GetMaterials(candidates, main, false)), (std::vector<int>{Sailor, Token, Cook}));
    cook.SetDressedIndex(4);
    EXPECT_EQ(IdsOf(GetMaterials(candidates, main, true)), (std::vector<int>{Sailor, Token}));

    HeroSystemManager::Ins().RemoveHero(std::string(cook.Uid));
    EXPECT_EQ(ClearAllData(candidates).size(), candidates.size() - 1);
}

TEST_F(HeroComposeTest, ASelectionClosesOneTagAtATime) {
    for (const int cid : {Sailor, Sailor, Cook, Veteran}) Add(cid);
    const Tags tags = GetHeroComposeTags(Sailor).Tags;
    Candidates candidates = UpdateDatasComposeTag(CalComposeableList(ESortType::Quality), tags);
    const auto selectable = [&](std::vector<int> selected) {
        std::vector<int> ids = GetSelectableIdxs(candidates, selected, tags);
        std::ranges::sort(ids);
        return ids;
    };
    EXPECT_EQ(selectable({0}), (std::vector{0, 1, 2}));
    EXPECT_EQ(selectable({0, 1}), std::vector{2});
    EXPECT_EQ(selectable({2}), (std::vector{0, 1}));
}

TEST_F(HeroComposeTest, ComposingReturnsWhatLevelsCostAndMakesNoHero) {
    HeroData& main = Add(Sailor);
    Add(Cook, 3);
    Give(Token);
    EXPECT_TRUE(Compose(main, GetMaterials(CalComposeableList(ESortType::Level), main, false)).GiveBack.empty());

    Add(Sailor);
    const Result result = Compose(main, GetMaterials(CalComposeableList(ESortType::Level), main, false));
    EXPECT_FALSE(result.Hero);
    ASSERT_EQ(result.GiveBack.size(), 1u);
    EXPECT_EQ(result.GiveBack[0].Num, 120);
    EXPECT_EQ(HeroSystemManager::Ins().GetAllUnlockedHeros().size(), 3u);
    EXPECT_EQ(SimDataManager::Ins().GetResItemNum(Token), 1);
}

TEST_F(HeroComposeTest, ARefundGoesBackToTheFirstHeroOfTheSameQuality) {
    const Refund bosun = GetHeroReturnResource(Add(Bosun).Uid);
    EXPECT_EQ(bosun.Base->ID, Mate);
    ASSERT_EQ(bosun.Props.size(), 1u);
    EXPECT_EQ(bosun.Props[0].Items->ID, Token);
    EXPECT_EQ(bosun.Props[0].Num, 1);

    const Refund sailor = GetHeroReturnResource(Add(Sailor).Uid);
    EXPECT_EQ(sailor.Base->ID, Sailor);
    EXPECT_TRUE(sailor.Props.empty());
}
