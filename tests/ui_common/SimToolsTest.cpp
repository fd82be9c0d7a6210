/*
 * Tests the arithmetic on rewards, costs, chapters and exchanges against five tiny tables. The
 * fixture supplies the rows, the tests give the player items or a level, and the results are
 * compared exactly, lists of rewards as text made by TextOf. The colours of qualities need no
 * player and are tested without the fixture.
 */
#include "ui_common/items/ResLack.h"
#include "ui_common/rewards/ShowReward.h"
#include "ui_common/tools/SimTools.h"

#include "data/blocks/LevelData.h"
#include "data/items/SimDataManager.h"
#include "data/player/PlayerManager.h"
#include "framework/define/QualityColor.h"
#include "framework/log/Debugger.h"
#include "support/ExpectLog.h"
#include "tests/data/PlayerFixture.h"
#include "ui_common/rewards/Exchanges.h"
#include "ui_common/tools/CommonTools.h"

#include <fmt/format.h>

using namespace game;

namespace {

// Chest has no row in the tables below, yet it must pass through a reward list unchanged.
enum { Gold = 100001, Diamond = 100002, Sword = 100007, Box = 100009, Parrot = 501001, Chest = 1001001 };

// The rows depend on one another: item 100009 names bag 7, whose three rows are its contents, and
// exchange 1 pays out bag 8. Each BagIndex of a bag has a single row, which leaves the random draw
// one outcome and allows exact expectations. Overlay is 1 for gold and diamonds, which stack, and
// 0 for the sword, which doesn't.
class SimToolsTest : public PlayerFixture {
protected:
    // The box holds a parrot, a sword and ten gold.
    SimToolsTest()
        : PlayerFixture{
              {"Items",
               "ID^NameKey^Type^TypePar^Overlay^Obtain\nint^string^int^int[]^int^int[]\n100001^^1^^1^2\n100002^^1^^1^\n"
               "100007^^2^^0^\n100009^^100^7^0^\n"},
              {"Hero", "ID^CampType^Quality\nint^int^int\n501001^1^3\n"},
              {"Drop",
               "ID^DropBagId^BagIndex^RandomType^ContentType^ContentId^ContentNum^ContentWeight^Rank\n"
               "int^int^int^int^int^int^int^int^int\n1^7^1^1^1^501001^1^10000^-1\n"
               "2^7^2^1^1^100007^1^10000^-1\n3^7^3^1^1^100001^10^10000^-1\n4^8^1^1^1^100007^2^10000^-1\n"},
              {"ActivityExchange",
               "Id^Activity^Reward^ExchangeItem^Type\nint^int^int^int[]^int\n1^5^8^100002;30^2\n2^6^7^100002;1^1\n"},
              {"MapTitle", "ID^leveltype\nint^int[]\n1^11;12\n2^21;22;23\n"}} {}
};

// Keeps the order and ends each entry with a space, so one comparison covers order, ids and
// numbers.
std::string TextOf(const std::vector<RewardShow>& shows) {
    std::string text;
    for (const RewardShow& show : shows) text += fmt::format("{}x{} ", show.Id, show.Number);
    return text;
}

}   // namespace

TEST_F(SimToolsTest, RewardListsOpenBoxesAndStackWhatStacks) {
    struct Case {
        RewardMap Rewards;
        bool IsMerge;
        std::string Shown;
    };
    // Two boxes yield single parrots and swords, but gold adds up to 2 * 10 = 20; merging joins
    // the others too. Gold given beside a box joins the box's gold, 5 + 10 = 15. Parrots listed
    // directly remain one entry of 2, and zero boxes yield nothing.
    const Case cases[] = {
        {{{Box, 2}}, false, "501001x1 501001x1 100007x1 100007x1 100001x20 "},
        {{{Box, 2}}, true, "501001x2 100007x2 100001x20 "},
        {{{Gold, 5}, {Box, 1}}, false, "100001x15 501001x1 100007x1 "},
        {{{Chest, 3}, {Parrot, 2}}, false, "1001001x3 501001x2 "},
        {{{Box, 0}}, false, ""},
    };
    for (const Case& each : cases)
        EXPECT_EQ(TextOf(SimTools::GetRandomizedReward(each.Rewards, each.IsMerge)), each.Shown);
}

TEST_F(SimToolsTest, CostsAreSplitIntoWhatThePlayerHasAndLacks) {
    SimDataManager::Ins().ChangeResItemNum(Gold, 150, "");
    SimDataManager::Ins().ChangeResItemNum(Diamond, 20, "");
    EXPECT_EQ(SimTools::SubResCheck({.Id = Gold, .Num = 100}), std::pair(100, 0));
    const auto [payable, lacking] = SimTools::SubResListCheck({{.Id = Gold, .Num = 100}, {.Id = Diamond, .Num = 50}});
    ASSERT_EQ(payable.size(), 2u);
    EXPECT_EQ(payable[0].Num, 100);
    // Of the 50 diamonds asked for, the 20 held are payable and the other 30 are lacking. Gold is
    // covered in full, so it has no entry among the lacking.
    EXPECT_EQ(payable[1].Num, 20);
    ASSERT_EQ(lacking.size(), 1u);
    EXPECT_EQ(lacking[0].Id, Diamond);
    EXPECT_EQ(lacking[0].Num, 30);
}

TEST_F(SimToolsTest, LevelsAreCountedWithinTheirChapter) {
    const auto placeOf = [](int level) {
        const auto place = SimTools::GetBoxChapterLevel(level);
        return std::pair(place.Chapter, place.Level);
    };
    // Level 23 is the third in the list of chapter 2. A level that no chapter lists gives the
    // first level of chapter 1.
    EXPECT_EQ(placeOf(23), std::pair(2, 3));
    EXPECT_EQ(placeOf(99), std::pair(1, 1));
    GetData<LevelData>().CurrentLevel = 12;
    // Without an argument the player's current level decides, here 12.
    EXPECT_EQ(CommonTools::GetCurChapter(), 1);
    EXPECT_EQ(CommonTools::GetCurChapter(22), 2);
    // For an unlisted level this one answers with the last chapter, unlike GetBoxChapterLevel
    // above, which answers with the first.
    EXPECT_EQ(CommonTools::GetCurChapter(99), 2);
}

TEST_F(SimToolsTest, NothingIsLackingWhenEnoughIsHeld) {
    SimDataManager::Ins().ChangeResItemNum(Gold, 30, "");
    // Asks for exactly what is held, the largest amount that is not lacking. It is read back
    // because the player may have had gold before.
    const int held = SimDataManager::Ins().GetResItemNum(Gold);
    EXPECT_FALSE(PopUpTools::CheckResLackPop(Gold, held));
    EXPECT_FALSE(PopUpTools::CheckResLackPop({{Gold, held}}));
}

TEST(QualityColors, ABattleHasOneMoreQuality) {
    // Quality 1 is at index 0, and the seventh shares its white with the first.
    const char* colours[] = {"#FFFFFF", "#00ff9e", "#15aaff", "#9228ff", "#ffab33", "#ff0c0c", "#FFFFFF"};
    for (int quality = 1; quality <= 7; ++quality)
        EXPECT_EQ(QualityColor::GetColorInBattle(quality), colours[quality - 1]) << quality;
}

TEST_F(SimToolsTest, AnExchangeNeedsItsPriceAndATurnLeft) {
    // Looks the exchange up again at each call, so it reflects the changes made in between.
    const auto state = [] { return CommonTools::GetExchangeCfg(5).at(0).State; };
    // Brings the diamonds to exactly 29 whatever was held before, one short of the price of 30.
    SimDataManager::Ins().ChangeResItemNum(Diamond, 29 - SimDataManager::Ins().GetResItemNum(Diamond), "");
    EXPECT_EQ(state(), EExchangeType::Disable);
    SimDataManager::Ins().ChangeResItemNum(Diamond, 1, "");
    EXPECT_TRUE(CommonTools::HasExchangebleByType(5));
    const ExchangeStruct exchange = CommonTools::GetExchangeCfg(5).at(0);
    EXPECT_EQ(TextOf({exchange.NeedShow, exchange.RwdShow}), "100002x30 100007x2 ");
    // From here the state is Empty although the 30 diamonds are still there: turns used up
    // outweigh a price that can be paid.
    PlayerManager::Ins().UpdateExchangeTimes(1, 2);
    EXPECT_EQ(state(), EExchangeType::Empty);

    Debugger::SetEnabledKey(LogKey::LE);
    ExpectLog("兑换2的");
    EXPECT_FALSE(CommonTools::HasExchangebleByType(6)) << "its bag holds three rewards";
}
