#include "framework/table/Table.h"

#include "engine/core/Log.h"
#include "tables/ArenaSeasonPassCfg.h"
#include "tables/GlobalCfg.h"
#include "tables/HeroCfg.h"
#include "tables/ItemsCfg.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

template <class Row>
struct Loaded {
    explicit Loaded(std::string text) : Rows(Row::Layout(), std::move(text), "Test.bytes"), Table(Rows) {}

    TableRows Rows;
    game::Table<Row> Table;
};

std::string ErrorOf(std::string text) {
    try {
        Loaded<HeroCfg> table(std::move(text));
    } catch (const TableError& error) {
        return error.what();
    }
    return "none";
}

}   // namespace

TEST(Table, ConvertsCellsByTheTypeOfTheirField) {
    const Loaded<HeroCfg> heroes(
        "ID^HeroName^Quality^AttributeShow^SkillID^Attribute^HeroTips\n"
        "anything\n"
        "7^ 章鱼 ^ -12 ^2.5^3^1;2|3;4^a;;b\n"
        "+8^^x^y^^5;-6^\n"
        "123456789^long^2147483647^1e2^1;2;3;4;5;6^1^;\n");
    const HeroCfg& full = *heroes.Table.Find(7);
    EXPECT_EQ(full.HeroName, " 章鱼 ");
    EXPECT_EQ(full.Quality, -12);
    EXPECT_EQ(full.AttributeShow, 2.5f);
    ASSERT_EQ(full.SkillID.size(), 1u);
    EXPECT_EQ(full.SkillID[0], 3);
    ASSERT_EQ(full.Attribute.size(), 2u);
    EXPECT_EQ(full.Attribute[1][0], 3);
    ASSERT_EQ(full.HeroTips.size(), 3u);
    EXPECT_EQ(full.HeroTips[1], "");
    EXPECT_EQ(full.HeroTips[2], "b");

    const HeroCfg& sparse = *heroes.Table.Find(8);
    EXPECT_EQ(sparse.Quality, 0);
    EXPECT_EQ(sparse.AttributeShow, 0);
    EXPECT_TRUE(sparse.SkillID.empty());
    EXPECT_TRUE(sparse.HeroTips.empty());
    ASSERT_EQ(sparse.Attribute.size(), 1u);
    EXPECT_EQ(sparse.Attribute[0][1], -6);
    EXPECT_THROW(sparse.Attribute[0][2], std::out_of_range);
    EXPECT_THROW(heroes.Table[3], std::out_of_range);

    const HeroCfg& large = *heroes.Table.Find(123456789);
    EXPECT_EQ(large.Quality, 2147483647);
    EXPECT_EQ(large.AttributeShow, 100);
    EXPECT_EQ(large.SkillID.back(), 6);
    EXPECT_EQ(large.HeroTips.size(), 2u);
}

TEST(Table, ReadsNumbersOfEveryLengthExactly) {
    const struct {
        const char* Text;
        int Whole;
        float Decimal;
    } cases[] = {{"0", 0, 0},
                 {"00012", 12, 12},
                 {"99999999", 99999999, 99999999.f},
                 {"-2147483648", -2147483647 - 1, -2147483648.f},
                 {"2147483648", 0, 2147483648.f},
                 {"0.1", 0, 0.1f},
                 {"16777217", 16777217, 16777216},
                 {".5", 0, 0.5f},
                 {"7.", 0, 7},
                 {"123456.789", 0, 123456.789f},
                 {"1.2.3", 0, 0},
                 {".", 0, 0},
                 {"-0.00001", 0, -0.00001f},
                 {"12345678901234567890", 0, 12345678901234567890.f},
                 {"1:", 0, 0},
                 {"1/", 0, 0},
                 {"nan", 0, 0},
                 {"--1", 0, 0},
                 {"+-1", 0, 0}};
    for (const auto& each : cases) {
        const std::string text = each.Text;
        const Loaded<HeroCfg> heroes("ID^Quality^AttributeShow\n\n1^" + text + "^" + text + "\n");
        EXPECT_EQ(heroes.Table[0].Quality, each.Whole) << text;
        EXPECT_EQ(heroes.Table[0].AttributeShow, each.Decimal) << text;
    }
}

TEST(Table, MatchesHeadersWithoutLetterCaseAndSkipsUnknownOnes) {
    const Loaded<HeroCfg> heroes("id^Unknown^HERONAME^quality\n\n1^x^name^5\n");
    EXPECT_EQ(heroes.Table.Find(1)->HeroName, "name");
    EXPECT_EQ(heroes.Table.Find(1)->Quality, 5);
}

TEST(Table, QuotedCellsHoldSeparatorsAndQuotes) {
    const Loaded<HeroCfg> heroes(
        "ID^HeroName^HeroDes^Quality\n\n"
        "1^\"a^b\nc\"^ \"say \"\"hi\"\"\"^3\n"
        "2^5\" long^ plain^4\n"
        "3^\"\"^\"last\"");
    EXPECT_EQ(heroes.Table.Find(1)->HeroName, "a^b\nc");
    EXPECT_EQ(heroes.Table.Find(1)->HeroDes, "say \"hi\"");
    EXPECT_EQ(heroes.Table.Find(1)->Quality, 3);
    EXPECT_EQ(heroes.Table.Find(2)->HeroName, "5\" long");
    EXPECT_EQ(heroes.Table.Find(2)->HeroDes, " plain");
    EXPECT_EQ(heroes.Table.Find(3)->HeroName, "");
    EXPECT_EQ(heroes.Table.Find(3)->HeroDes, "last");
}

TEST(Table, RowsMayBeShorterOrLongerThanTheHeader) {
    const Loaded<HeroCfg> heroes("ID^HeroName^Quality\n\n1\n2^b^3^4^5\n");
    EXPECT_EQ(heroes.Table.Find(1)->HeroName, "");
    EXPECT_EQ(heroes.Table.Find(1)->Quality, 0);
    EXPECT_EQ(heroes.Table.Find(2)->Quality, 3);
}

TEST(Table, ACarriageReturnBelongsToTheLastCell) {
    const Loaded<HeroCfg> heroes("ID^HeroName^Quality\r\nint\r\n1^a^5\r\n2^b\r\n");
    EXPECT_EQ(heroes.Table.Find(1)->Quality, 0);   // no column is called "Quality\r"
    EXPECT_EQ(heroes.Table.Find(2)->HeroName, "b\r");
}

TEST(Table, ALaterRowReplacesAnEarlierOneInItsPlace) {
    const Loaded<HeroCfg> heroes("ID^HeroName^HeroDes\n\n7^old^old\n5^five\n7^new\n9^nine\n");
    std::string order;
    for (const HeroCfg& hero : heroes.Table) order += fmt::format("{}={}{} ", hero.ID, hero.HeroName, hero.HeroDes);
    EXPECT_EQ(order, "7=new 5=five 9=nine ");
    EXPECT_EQ(heroes.Table.Find(6), nullptr);
}

TEST(Table, SkipsRowsWithoutAKey) {
    std::string warnings;
    const engine::LogListener listener([&](engine::LogLevel, std::string_view line) { warnings.append(line) += '\n'; });
    const Loaded<HeroCfg> heroes("ID^HeroName\n\n1^a\n\n^b\nx^c\n2^\n");
    EXPECT_EQ(heroes.Table.size(), 2u);
    EXPECT_EQ(heroes.Table.Find(2)->HeroName, "");
    EXPECT_EQ(warnings,
              "Deserialize error:HeroCfg ID:\nDeserialize error:HeroCfg ID:\nDeserialize error:HeroCfg ID:\n");

    const Loaded<ArenaSeasonPassCfg> passes("ID^Level\n\n1_1^1\n\n");   // an empty text is a key
    EXPECT_EQ(passes.Table.Find("1_1")->Level, 1);
    EXPECT_NE(passes.Table.Find(""), nullptr);
}

TEST(Table, WithoutRowsIsEmpty) {
    for (const char* text : {"", "ID", "ID^HeroName\n", "ID^HeroName\nint^string", "ID^HeroName\nint^string\n"}) {
        const Loaded<HeroCfg> heroes(text);
        EXPECT_TRUE(heroes.Table.empty()) << text;
        EXPECT_EQ(heroes.Table.Find(0), nullptr) << text;
    }
}

TEST(Table, BrokenTextNamesPlaceAndExpectation) {
    EXPECT_EQ(ErrorOf("ID^SkillID\n\n1^12;;3\n"), "Test.bytes:3: SkillID: expected a whole number, found \"\"");
    EXPECT_EQ(ErrorOf("ID^Attribute\n\n1^1;2\n2^1;2|3;x\n"),
              "Test.bytes:4: Attribute: expected a whole number, found \"x\"");
    EXPECT_EQ(ErrorOf("ID^HeroName^SkillID\n\n1^\"a\nb\"^1\n2^\"open^1\n3^c^1\n"),
              "Test.bytes:5: expected a closing double quote");
    EXPECT_EQ(ErrorOf("HeroName^ID\n\n1^1\n"), "Test.bytes:1: expected the key ID in the first column");
}

TEST(Table, FindsEveryOfManyKeys) {
    std::string text = "ID^Sort\n\n";
    for (int i = 0; i < 5000; ++i) text += fmt::format("{}^{}\n", i * 100000 - 7, i);
    const Loaded<ItemsCfg> items(text);
    for (int i = 0; i < 5000; ++i) ASSERT_EQ(items.Table.Find(i * 100000 - 7)->Sort, i);
    EXPECT_EQ(items.Table.Find(1), nullptr);
}

TEST(Table, FieldsAreReadByName) {
    const Loaded<GlobalCfg> globals("ID^Key^Num\n\n1^HeroMaxStar^3;5|8\n");
    EXPECT_EQ(std::get<std::string_view>(*ReadField(globals.Table[0], "Key")), "HeroMaxStar");
    const auto groups = std::get<CfgArray<CfgArray<std::string_view>>>(*ReadField(globals.Table[0], "Num"));
    EXPECT_EQ(groups[0][1], "5");
    EXPECT_EQ(ReadField(globals.Table[0], "num"), std::nullopt);
}
