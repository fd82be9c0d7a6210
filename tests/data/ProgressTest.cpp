#include "data/blocks/DivineTreeSystemData.h"
#include "data/blocks/TalentSystemData.h"
#include "data/blocks/TechnologyData.h"
#include "data/blocks/TreasureChestData.h"
#include "data/hero/HeroSystemData.h"
#include "data/items/ItemsData.h"
#include "data/player/PlayerDB.h"
#include "framework/event/EventConfig.h"
#include "tables/SkillLevelCfg.h"
#include "tables/TalentCfg.h"
#include "tests/data/PlayerFixture.h"

using engine::OrderedMap;
using game::DivineTree;
using game::Fruit;
using game::GetData;
using game::HeroData;
using game::ItemsData;

namespace {

class Progress : public PlayerFixture {
protected:
    Progress()
        : PlayerFixture{
              {"Global", "ID^Key^Num\nint^string^string[][]\n2^R7DefaultDifficultyPoint^2\n"},
              {"Items", "ID\nint\n7\n8\n"},
              {"Hero", "ID^CampType^SkilledText\nint^int^int[][]\n501001^1^0;21\n507001^3^0;11|1;12|0;13\n"},
              {"SkillLevel",
               "ID^Group^Level^SkillPoint\nint^int^int^int\n1^11^0^1\n2^11^1^2\n3^11^2^3\n4^11^3^4\n5^12^0^1\n6^13^0^"
               "1\n"},
              {"Technology",
               "ID^Sequence^Type^ValueType^ValueParam^Resource^UnlockLevel\nint^int^int^int^int[][]^int[]^int\n"
               "101^1^1^1^2;5;100|3;5;50^7;10^1\n107^3^1^1^2;6;1^7;10^3\n102^2^1^2^3;20^7;10^2\n201^1^2^100^9001^8;1^"
               "1\n"},
              {"Talent",
               "ID^Talentid^Level^Consume^SortValue\nint^int^int^int[]^int\n"
               "1^5^1^7;10^2\n2^5^2^7;20^2\n3^6^1^8;1^1\n"},
              {"TalentRamdonConsume", "ID^FirstCost^RandomCost\nint^int[]^int[]\n1^7;5^7;50\n2^7;6^7;60\n"},
              {"DivineTree", "ID^SkillUnlock\nint^int[][]\n1^3;2|4;1\n"},
              {"DivineTreeFruit",
               "ID^Quality^TreeID^SkillType\nint^int^int^int\n31^3^1^1\n41^4^1^1\n51^5^1^1\n32^3^1^2\n33^3^1^3\n34^3^1^"
               "4\n"
               "35^3^1^5\n36^3^1^6\n"},
              {"RankBox", "ID^UnlockTime\nint^int\n1001001^3600\n"}} {}

    static void Give(int item, int count) { GetData<ItemsData>().ResetItemNum(item, count); }
    static int Count(int item) { return GetData<ItemsData>().GetNumById(item); }
};

}   // namespace

TEST_F(Progress, TechsFollowEachOther) {
    auto& technology = GetData<game::TechnologyData>();
    EXPECT_EQ(technology.GetNormalReddotId(), 101);
    EXPECT_EQ(technology.GetSpecialReddotId(), 201);
    technology.UnlockTech(101, 1);
    technology.UnlockTech(102, 1);
    technology.UnlockTech(201, 2);
    technology.UpdateAttr();
    technology.UpdateAttr();
    EXPECT_EQ(technology.HeroSizeValues->Find(2)->AttrValues, (std::vector<std::vector<int>>{{5, 100}}));
    EXPECT_EQ(technology.HeroSizeValues->Find(3)->AttrValues, (std::vector<std::vector<int>>{{5, 50}}));
    EXPECT_EQ(technology.WallAttr.Get(), (std::vector<std::vector<int>>{{3, 20}}));
    EXPECT_EQ(technology.SkillListIds.Get(), std::vector<int>{9001});

    EXPECT_EQ(technology.GetNormalReddotId(), 107);
    GetData<game::PlayerDB>().Lv = 3;
    Give(7, 9);
    EXPECT_FALSE(technology.HasCanUnLockNormalTech());
    Give(7, 10);
    EXPECT_TRUE(technology.HasCanUnLockNormalTech());
    GetData<game::PlayerDB>().Lv = 2;
    EXPECT_FALSE(technology.HasCanUnLockNormalTech());
    technology.UnlockTech(107, 1);
    EXPECT_EQ(technology.GetNormalReddotId(), -1);
    EXPECT_FALSE(technology.HasCanUnLockNormalTech());
}

TEST_F(Progress, TalentsAreBoughtAndPlaced) {
    auto& system = GetData<game::TalentSystemData>();
    Give(7, 35);
    const auto talents = system.GetAllTelents();   // buys the one that can be paid
    ASSERT_EQ(talents.size(), 2u);
    EXPECT_EQ(talents[0]->Id, 6) << "in the order of the table";
    EXPECT_FALSE(talents[0]->IsUnlock);
    EXPECT_EQ(Count(7), 25);
    game::TalentData& talent = *talents[1];
    EXPECT_TRUE(system.IsHasFieldRedPoint(0));
    EXPECT_TRUE(system.TelentsUpgrade(talent));
    EXPECT_FALSE(system.TelentsUpgrade(talent)) << "there is no third level";
    EXPECT_EQ(talent.NextLvConfig()->Level, 2);
    EXPECT_EQ(Count(7), 5);
    EXPECT_EQ(system.GetTotalLevel(), 2);
    EXPECT_EQ(system.GetTelentByDebrisId(8), talents[0]);

    talent.EquipOnbody(2);
    EXPECT_EQ(system.GetTalentList(), std::vector<int>{502});
    EXPECT_EQ(system.GetTelentGroup(1).Keys(), std::vector<int>{2});
    EXPECT_FALSE(system.IsHasFieldRedPoint(0)) << "none is left to place";
    system.SetCurrGroup(3);
    EXPECT_EQ(system.CurrentGroup, 0);
    EXPECT_FALSE(talent.IsEquip());
    EXPECT_TRUE(system.IsHasSystemRedPoint());

    EXPECT_TRUE(system.IsHasRandomRedPoint());
    system.RandomOnce();
    system.RandomOnce();
    EXPECT_EQ(system.FirstRandomCost(), (std::vector<int>{7, 6}));
    EXPECT_FALSE(system.IsHasRandomRedPoint());
    system.SetRandomCount(0);
    EXPECT_EQ(system.CommonRandomCost(), (std::vector<int>{7, 50}));

    system.SetCurrGroup(1);
    EXPECT_EQ(system.GetTalentOnBody().size(), 1u);
    system.GetTelent(5)->UnEquip();
    EXPECT_TRUE(system.GetTalentOnBody().empty());
}

TEST_F(Progress, FruitsUnlockTheSkillsOfTheirTree) {
    auto& system = GetData<game::DivineTreeSystemData>();
    for (const int fruit : {31, 41, 51, 32, 33, 34, 35, 36}) system.Fruits.Edit().Set(fruit, Fruit(fruit));
    const auto fruit = [&](int cid) -> const Fruit& { return *system.Fruits->Find(cid); };
    EXPECT_FALSE(fruit(31).CanAttach()) << "there is no tree yet";
    DivineTree& tree = system.Trees.Edit().Set(1, DivineTree(1));
    EXPECT_EQ(tree.GetEmptyPos(), 0);

    const auto heard = Hear({game::EventConfig::OnFruitChange});
    tree.AttachFruit(fruit(32), 0);
    EXPECT_EQ(tree.UnLockSkillIdxs, std::vector<int>{});
    tree.AttachFruit(fruit(41), 3);
    EXPECT_EQ(tree.UnLockSkillIdxs, (std::vector<int>{0, 1}));
    tree.DetachFruit(3);
    EXPECT_EQ(tree.UnLockSkillIdxs, (std::vector<int>{0, 1})) << "what was reached stays";
    EXPECT_EQ(heard->Events.size(), 3u);
    EXPECT_EQ(tree.TryGetFruitPosition(32), 0);
    EXPECT_EQ(tree.TryGetFruitPosition(41), std::nullopt);
    EXPECT_TRUE(fruit(32).IsAttach());
    EXPECT_FALSE(fruit(32).CanAttach());

    int place = 1;
    for (const int cid : {33, 34, 35, 41}) tree.AttachFruit(fruit(cid), place++);
    EXPECT_EQ(tree.GetEmptyPos(), -1);
    EXPECT_FALSE(fruit(36).CanAttach()) << "no room";
    EXPECT_FALSE(fruit(31).CanAttach()) << "a better one of its skill is there";
    EXPECT_TRUE(fruit(51).CanAttach()) << "takes the place of a weaker one";
}

TEST_F(Progress, CaptainsLearnSkills) {
    HeroData captain(507001, 1), pirate(501001, 1);
    const auto rows = [](const auto& skills) {
        std::vector<int> ids;
        for (const game::SkillLevelCfg* skill : skills) ids.push_back(skill->ID);
        return ids;
    };
    EXPECT_EQ(rows(captain.GetCaptainSkillLevelCfgList(false)), (std::vector<int>{1, 6}));
    EXPECT_EQ(rows(captain.GetCaptainSkillLevelCfgList(true)), (std::vector<int>{1, 5, 6}));
    captain.SetCaptainSkill(std::vector<int>{2});
    captain.CaptainSkillUpgrade(11);
    EXPECT_EQ(captain.GetCostPoints(), (OrderedMap<int, int>{{11, 6}, {12, 0}, {13, 0}}));
    EXPECT_TRUE(pirate.GetCaptainSkillLevelCfgList(true).empty());
    EXPECT_TRUE(pirate.GetCostPoints().empty());

    captain.SetDressedIndex(100);
    const auto copy = captain.DeepCopy();
    copy->SetDressedIndex(-1);
    EXPECT_EQ(captain.GetDressedIndex(), 100);
    EXPECT_EQ(copy->Uid, captain.Uid);
    GetData<game::HeroSystemData>().CardGroupId = 1;
    EXPECT_EQ(captain.GetDressedIndex(), -1);
}

TEST_F(Progress, ChestsOfOneKindDiffer) {
    const game::TreasureChest chest(1001001), other(1001001);
    EXPECT_EQ(chest.TotalTime, 3600);
    EXPECT_EQ(chest.Uid.size(), 36u);
    EXPECT_NE(chest, other);
    GetData<game::TreasureChestData>().Chests.Edit().Set(2, chest);
    game->Play(2);
    Restart();
    EXPECT_EQ(*GetData<game::TreasureChestData>().Chests->Find(2), chest);
}

TEST_F(Progress, TalentRowsAreFoundByLevel) {
    using game::TalentSystemData;
    EXPECT_EQ(TalentSystemData::GetTalentCfg(5, 0)->ID, 1);
    EXPECT_EQ(TalentSystemData::GetTalentCfg(5, 2)->ID, 2);
    EXPECT_FALSE(TalentSystemData::IsHaveLv(5, 0));
    EXPECT_FALSE(TalentSystemData::IsHaveLv(6, 2));
    GetData<TalentSystemData>().GetRandomLib().push_back(5);
    EXPECT_EQ(GetData<TalentSystemData>().GetRandomLib().size(), 1u);
}
