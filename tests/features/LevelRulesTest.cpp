/*
 * Checks level rows, season pass experience, random attribute bonuses and drop sorting by calling
 * the rules directly, without windows. The first three run on a fixture with small replacement
 * tables, so the expected values follow from the rows given there; the sorting test builds its own
 * items and needs no tables.
 */
#include "battle/core/Reward.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/attribute/RandomAttr.h"
#include "data/PlayerFixture.h"
#include "data/blocks/ArenaSeasonPassData.h"
#include "data/blocks/LevelData.h"
#include "features/ladder/LadderHooks.h"
#include "features/level/MainLevelRules.h"
#include "features/level/SettlementRules.h"
#include "framework/table/Rows.h"
#include "tables/ItemsCfg.h"
#include "tables/MapTitleCfg.h"
#include "ui_common/tools/EquipTool.h"

using namespace game;
using battle::EBattleState;

namespace {

class LevelRules : public PlayerFixture {
protected:
    LevelRules()
        : PlayerFixture({{"MapTitle", "ID^leveltype\nint^int[]\n1^1;2\n2^3;4;5;6;7;8;9\n3^10;11\n"},
                         {"ArenaSeason", "ID^ExpLimit\nint^int\n4^100\n"},
                         {"Attribute", "ID^Flag^IfShow\nint^int^int\n3^1^0\n17^1^1\n32^0^1\n"}}) {}

    // Each level as its id and P for passed, B for boss.
    static std::string RowOf(int chapter) {
        std::string text;
        // The state picks a character from a three-letter text: 0 gives a space, 1 gives P and 2
        // gives B, so an unpassed level 6 reads as "6 ".
        for (const MainLevelNode& level : MainLevelRules::GetLevelRow(GetRow<MapTitleCfg>(chapter)))
            text += std::to_string(level.Id) + " PB"[int(level.State)];
        return text;
    }
};

}   // namespace

TEST_F(LevelRules, TheRowSurroundsThePlayersLevel) {
    GetData<LevelData>().CurrentLevel = 6;
    // A passed chapter is listed backwards, and its last level then shows P rather than B.
    EXPECT_EQ(RowOf(1), "2P1P");
    // Five of the chapter's seven levels are shown, with the current one in the middle. At level 9
    // below, the row cannot go past the end, so it shifts to 5 through 9.
    EXPECT_EQ(RowOf(2), "4P5P6 7 8 ");
    EXPECT_EQ(RowOf(3), "10 11B");
    GetData<LevelData>().CurrentLevel = 9;
    EXPECT_EQ(RowOf(2), "5P6P7P8P9B");
}

TEST_F(LevelRules, PassExperienceStopsAtTheDaysLimit) {
    constexpr int passExp = 104010;
    const auto earned = [] {
        RewardMap rewards;
        SettlementRules::AddArenaSeasonPass(EBattleState::Win, rewards);
        return rewards.Get(passExp);
    };
    ArenaSeasonPassData& pass = GetData<ArenaSeasonPassData>();
    LadderHooks::Ins().CheckSeasonOpen = [] { return true; };
    EXPECT_EQ(earned(), 0) << "the pass names no season yet";
    pass.ActiveCenterId = 4;
    // Leaves room for 5 under the limit of 100 in season row 4, so the first win is cut to 5 and
    // the next earns nothing.
    pass.TodayExpNum = 95;
    EXPECT_EQ(earned(), 5);
    EXPECT_EQ(earned(), 0);
    EXPECT_EQ(pass.TodayExpNum, 100);
}

TEST_F(LevelRules, ARandomBonusIsAShareOfAShownAttribute) {
    battle::AttributeComponent attributes;
    const std::vector<int> row = {999, 0, 2000};
    // With no attributes to choose from, the row comes back unchanged.
    EXPECT_EQ(battle::OnRandomAttr(&attributes, row), row);
    // Only 17 has both Flag and IfShow set in the table, which makes the random choice
    // predictable. Its bonus is 2000 ten-thousandths of 2500, which is 500.
    for (const int id : {3, 17, 32}) attributes.Add(battle::AttrType(id), 2500);
    EXPECT_EQ(battle::OnRandomAttr(&attributes, row), (std::vector{17, 1, 500}));
    EXPECT_EQ(EquipTool::GetAddAttrValue(1, 1, 500, false), "+500");
    // A first argument of 0 formats the value as hundredths of a percent, so -1250 becomes -12.5%.
    EXPECT_EQ(EquipTool::GetAddAttrValue(0, 1, -1250, false), "-12.5%");
}

TEST(SettlementRules, DropsAreSortedByTheirItemsPlaceAndThenById) {
    ItemsCfg early{}, late{};
    early.Sort = 1;
    late.Sort = 2;
    std::vector<battle::Reward> drops;
    // The first element spells out the pair type so that the brace-only ones can convert to it.
    for (const auto& [id, item] : {std::pair<int, const ItemsCfg*>(5, &late), {7, &early}, {9, nullptr}, {6, &early}}) {
        battle::Reward& drop = drops.emplace_back();
        drop.Id = id;
        drop.Type = item ? battle::LevelDropType::Items : battle::LevelDropType::Battle;
        drop.ItemsCfg = item;
    }
    SettlementRules::RankRewards(drops);
    std::string order;
    for (const battle::Reward& drop : drops) order += std::to_string(drop.Id);
    // The drop without an item comes first, then 6 and 7, which share a Sort of 1 and fall back to
    // their ids, then 5 with a Sort of 2.
    EXPECT_EQ(order, "9675");
}
