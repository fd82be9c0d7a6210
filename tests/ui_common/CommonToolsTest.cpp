#include "ui_common/tools/CommonTools.h"

#include "framework/time/TimeManager.h"
#include "support/ExpectLog.h"
#include "support/GameDriver.h"
#include "ui_common/tools/RandomChoice.h"
#include "ui_common/tools/TextTools.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

using namespace game::CommonTools;

TEST(CommonTools, NumbersAreCutNeverRounded) {
    const std::pair<int64_t, const char*> cases[] = {{0, "0"},
                                                     {9'999, "9999"},
                                                     {10'000, "10K"},
                                                     {10'050, "10K"},
                                                     {12'345, "12.3K"},
                                                     {999'999, "999.9K"},
                                                     {1'000'000, "1M"},
                                                     {1'250'000, "1.2M"},
                                                     {2'500'000'000, "2.5B"},
                                                     {1'000'000'000'000, "1T"},
                                                     {5'000'000'000'000'000, "5000T"},
                                                     {-50'000, "-50000"}};
    for (const auto& [number, text] : cases) EXPECT_EQ(FormatNum(number), text);
}

TEST(CommonTools, Times) {
    EXPECT_EQ(GetRemainFormatTime(0), "00:00:00");
    EXPECT_EQ(GetRemainFormatTime(-1), "00:00:00");
    EXPECT_EQ(GetRemainFormatTime(86'399), "23:59:59");
    EXPECT_EQ(GetFormatTime(599), "09:59");
    EXPECT_EQ(GetFormatTime(7'530), "125:30");
    EXPECT_EQ(Time2String(3'725, 3), "01:02:05");
    EXPECT_EQ(Time2String(3'725, 2), "02:05");
    EXPECT_EQ(Time2String(5, 1), "05");
    EXPECT_EQ(Time2String(360'000, 3), "100:00:00");
    EXPECT_EQ(FormatUtc8Time("202401011200"), 1'704'081'600);
}

// Neither ever draws for ever.
TEST(RandomChoice, NothingIsDrawnTwice) {
    for (int round = 0; round < 50; ++round) {
        std::vector<int> ids = SelectByWeight({{1, 5}, {2, 0}, {3, 1}, {1, 5}, {4, -3}}, 4);
        std::ranges::sort(ids);
        EXPECT_EQ(ids, (std::vector<int>{1, 3}));
        const std::vector<int> numbers = GenerateRandomNumbers(3, 7, 9);
        EXPECT_EQ(std::set<int>(numbers.begin(), numbers.end()), (std::set<int>{3, 4, 5, 6}));
        EXPECT_EQ(numbers.size(), 4u);
    }
    EXPECT_TRUE(GenerateRandomNumbers(4, 4, 2).empty());
}

TEST(RandomChoice, IndicesAreDrawnByWeight) {
    const std::vector<int> many = GenerateWeightedRandom({1, 0, 9}, 1000, true);
    EXPECT_EQ(std::ranges::count(many, 1), 0);
    EXPECT_NEAR(double(std::ranges::count(many, 2)), 900, 60);
    const std::vector<int> both = GenerateWeightedRandom({1, 0, 9}, 2, false);
    EXPECT_EQ(std::set<int>(both.begin(), both.end()), (std::set{0, 2}));

    ExpectLog("检查随机次数");
    EXPECT_TRUE(GenerateWeightedRandom({1, 0, 9}, 3, false).empty());
    ExpectLog("检查权重列表");
    EXPECT_TRUE(GenerateWeightedRandom({0}, 1, true).empty());
}

TEST(TextTools, DatesAndDurations) {
    GameDriver driver;
    driver.EnterCity();
    game::TimeManager::SetSeconds(1'704'124'800);   // 16:00 UTC on New Year's Day
    EXPECT_EQ(GetTodayDateStr(), "2024-01-02");
    EXPECT_EQ(GetUtcMilliTimeStamp(), 1'704'124'800'000);
    EXPECT_EQ(GetRemainFormatTimeWithTag(59), "59s");
    EXPECT_EQ(GetRemainFormatTimeWithTag(60), "01m 00s");
    EXPECT_EQ(GetRemainFormatTimeWithTag(360'125), "100h 02m");
}

TEST(TextTools, Numbers) {
    EXPECT_EQ(GetThreeFormat("1234567", 3, ","), "1,234,567");
    EXPECT_EQ(GetThreeFormat("123456", 3, ", "), "123, 456");
    EXPECT_EQ(GetThreeFormat("123456", 0, ","), "123456");
    EXPECT_EQ(String2Int({{"1", "-2"}, {}, {"3"}}), (std::vector<std::vector<int>>{{1, -2}, {}, {3}}));
    EXPECT_THROW(String2Int({{"7up"}}), std::invalid_argument);
}
