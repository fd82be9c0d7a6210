/*
 * Checks the text helpers: lengths and characters of UTF-8, reading and writing of numbers,
 * filling of placeholders, and splitting of tables into cells. Most tests walk a table of inputs
 * and expected results, so a new case is one more row. The common rule is strictness without loss:
 * numbers that do not fit give no value, malformed formats come back unchanged, and broken bytes
 * are counted one by one.
 */
#include "engine/text/Csv.h"
#include "engine/text/Format.h"
#include "engine/text/Parse.h"
#include "engine/text/Utf8.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

#include <limits>

using namespace engine;

TEST(Text, LengthsCountSixteenBitUnits) {
    const std::string name = "Ké触🐙!";
    // The octopus lies beyond 16 bits and counts as two units; the other four characters count as
    // one each.
    EXPECT_EQ(Utf16Length(name), 6);
    EXPECT_EQ(Utf16First(name, 3), "Ké触");
    // A fourth unit would be half of the octopus, so the cut falls before it and the result is
    // shorter than asked.
    EXPECT_EQ(Utf16First(name, 4), "Ké触");
    EXPECT_EQ(Utf16First(name, 9), name);
    EXPECT_EQ(Utf16Last(name, 3), "🐙!");
    EXPECT_EQ(Utf16Last(name, 2), "!");
    EXPECT_EQ(Utf16Last(name, 0), "");
    EXPECT_EQ(Utf16Last("a1b2c3", 4), "b2c3");
}

TEST(Text, BrokenBytesCountAsOneCharacterEach) {
    // Cut off, overlong, half a pair, beyond the last character, stray.
    for (std::string_view broken : {"\xe8\xa7", "\xc0\xaf", "\xed\xa0\x80", "\xf4\x90\x80\x80", "\xff\x80"}) {
        EXPECT_EQ(Utf16Length(broken), int(broken.size()));
        std::string_view rest = broken;
        EXPECT_EQ(TakeCharacter(rest), BrokenCharacter);
    }
    // Includes the last character there is and 0x800, the first that needs three bytes.
    for (char32_t character : {U'a', U'é', U'触', U'🐙', char32_t(0x10ffff), char32_t(0x800)}) {
        std::string text;
        AppendCharacter(text, character);
        std::string_view rest = text;
        EXPECT_EQ(TakeCharacter(rest), character);
        EXPECT_TRUE(rest.empty());
    }
}

TEST(Text, NumbersReadStrictly) {
    // Blanks around a number are skipped, but anything else left over refuses the whole text.
    // 2147483647 is the largest int, and one more gives no value instead of wrapping round.
    const std::pair<std::string_view, std::optional<int>> ints[] = {
        {"12", 12},         {" \t-7\r", -7}, {"+5", 5},   {"007", 7}, {"", {}},
        {" ", {}},          {"+-5", {}},     {"1 2", {}}, {"3x", {}}, {"2147483647", 2147483647},
        {"2147483648", {}}, {"0x10", {}},    {"1.0", {}}, {"-", {}}};
    for (const auto& [text, value] : ints) EXPECT_EQ(ParseInt(text), value) << text;
    EXPECT_EQ(ParseInt64("-9000000000"), -9'000'000'000);

    // Too large a number is refused and not turned into infinity. The comma is no decimal sign.
    const std::pair<std::string_view, std::optional<float>> floats[] = {
        {"4.99", 4.99f}, {" -.5 ", -0.5f}, {"+3", 3.f}, {"1e3", 1000.f}, {"5.", 5.f},
        {"1,5", {}},     {"nan", {}},      {"inf", {}}, {"1e99", {}},    {"", {}},
    };
    for (const auto& [text, value] : floats) EXPECT_EQ(ParseFloat(text), value) << text;
}

TEST(Text, NumbersWriteShortestAndReadBack) {
    EXPECT_EQ(ToText(4.99f), "4.99");
    EXPECT_EQ(ToText(5.f), "5");
    EXPECT_EQ(ToText(0.8), "0.8");
    EXPECT_EQ(ToText(100000.f), "100000");
    EXPECT_EQ(ToText(-12), "-12");
    // Hard cases: 16777217 has no float of its own and becomes 16777216, 1e-40 is below the normal
    // range, and 3.4e38 is close to the largest float.
    for (float value : {0.1f, 16777217.f, 1e-7f, 1e-40f, 3.4e38f, -1.f / 3})
        EXPECT_EQ(ParseFloat(ToText(value)), value);
}

TEST(Format, FillsTextsOfTheLanguageTables) {
    struct Case {
        std::string_view text;
        std::vector<FormatArg> arguments;
        std::string_view result;
    };
    // Padding counts digits without the sign, and longer numbers are not cut. Halves round away
    // from zero, judged by the decimal digits as written: 2.675 gives 2.68 although its binary
    // value lies slightly below. A result that rounds to zero loses its minus. A placeholder
    // without an argument becomes empty, and a text argument ignores the number format. The
    // smallest 64-bit number is there because its positive counterpart does not fit into the same
    // type.
    const Case cases[] = {
        {"{0:D2}:{1:D2}:{2:D2}", {7, 3, 109}, "07:03:109"},
        {"{1:00}{0:00}", {5, 123}, "12305"},
        {"{0:D6} {0:D2}", {-42}, "-000042 -42"},
        {"[color=#FF0000]{0}[/color]/{1}{2}", {11, 12, "字"}, "[color=#FF0000]11[/color]/12字"},
        {"${0}, ${1}", {4.99f, 5.0f}, "$4.99, $5"},
        {"{0:0.##}|{1:0.##}|{2:0.##}|{3:0.##}", {2.5, 3.0, 0.125, 0.001}, "2.5|3|0.13|0"},
        {"{0:0.##}|{1:0.##}", {12345678, 1e21}, "12345678|1000000000000000000000"},
        {"{0:F1}|{1:F2}|{2:F3}|{3:F1}", {3, 2.675, 0.1f, 99.95}, "3.0|2.68|0.100|100.0"},
        {"{0:F1}|{1:F1}|{2:F1}", {-0.04, -0.05, 0.0}, "0.0|-0.1|0.0"},
        {"{0:P0}|{1:P1}|{2:P1}|{3:P0}", {0.25, 0.05, 1.145f, 3}, "25%|5.0%|114.5%|300%"},
        {"{0:P0}|{1:P0}", {0.005, 0.0049}, "1%|0%"},
        {"{0:D2}{5}{5:D2}!", {"text"}, "text!"},
        {"{{0}} {0}", {1}, "{0} 1"},
        {"{0:D2}", {std::numeric_limits<int64_t>::min()}, "-9223372036854775808"},
        {"", {}, ""},
    };
    for (const Case& each : cases) EXPECT_EQ(Format(each.text, each.arguments), each.result);
    EXPECT_EQ(Format("{0} {1} {2}", std::string("Kraken"), 7u, 1.5), "Kraken 7 1.5");
    EXPECT_EQ(Format("no arguments"), "no arguments");
}

TEST(Format, GivesMalformedTextsBack) {
    for (std::string_view text :
         {"HP {0", "0}", "{}", "{x}", "{-1}", "{0:}", "{0:D2x}", "{0:Q}", "{0:0.#0}", "{0:D999}"}) {
        ExpectLog("malformed text: " + std::string(text));
        // One argument is given, so these fail by their form and not for want of a value.
        EXPECT_EQ(Format(text, 5), text);
    }
}

TEST(Csv, ReadsQuotedAndPlainCells) {
    using Row = std::vector<std::string>;
    // A quote opens a cell at its start or after one blank; elsewhere it is an ordinary character,
    // as in the cell 5\". Text after the closing quote joins the cell. An empty line is a row with
    // one empty cell, while the line end at the very end adds no row.
    const std::pair<std::string_view, std::vector<Row>> cases[] = {
        {"a^b\n1^2\n", {{"a", "b"}, {"1", "2"}}},
        {"a^^\n\n^b", {{"a", "", ""}, {""}, {"", "b"}}},
        {"\"x^\ny\"^z", {{"x^\ny", "z"}}},
        {"\"say \"\"ahoy\"\"\"^\"\"^\"\"\"\"", {{"say \"ahoy\"", "", "\""}}},
        {"a^ \"b^c\"^ d^  \"e\"", {{"a", "b^c", " d", "  \"e\""}}},
        {"5\"^a\"b\"", {{"5\"", "a\"b\""}}},
        {"\"a\"b^c", {{"ab", "c"}}},
        {"\"open^a\n", {{"open^a\n"}}},
        {"a^b\r\n", {{"a", "b\r"}}},
        {"", {}},
    };
    for (const auto& [text, rows] : cases) {
        std::vector<Row> read;
        for (Csv csv(text, '^', '\n'); csv.NextRow();) read.emplace_back(csv.Cells().begin(), csv.Cells().end());
        EXPECT_EQ(read, rows) << text;
    }
}

TEST(Csv, KnowsTheLineOfEachRow) {
    Csv csv("a\n\"b\n\nc\"\nd\n", '^', '\n');
    std::vector<int> lines;
    while (csv.NextRow()) lines.push_back(csv.Line());
    EXPECT_EQ(lines, (std::vector{1, 2, 5}));
}

TEST(Csv, ReadsCellsOfEveryLength) {
    std::vector<std::string> cells;
    std::string text;
    for (size_t i = 0; i < 200; ++i) {
        // Every seventh cell holds a separator and a line end, which only its quotes keep from
        // splitting the row.
        const bool isQuoted = i % 7 == 0;
        cells.push_back(std::string(i, 'a') + (isQuoted ? "^\n" : ""));
        text += (isQuoted ? '"' + cells[i] + '"' : cells[i]) + '^';
    }
    // Each cell is followed by a separator, so an empty one comes after the last.
    cells.push_back("");
    Csv csv(text, '^', '\n');
    ASSERT_TRUE(csv.NextRow());
    EXPECT_TRUE(std::ranges::equal(csv.Cells(), cells));
}

TEST(Csv, NoticesAQuoteThatStaysOpen) {
    const auto hasOpenQuote = [](std::string_view text) {
        Csv csv(text, '^', '\n');
        while (csv.NextRow()) continue;
        return csv.HasOpenQuote();
    };
    EXPECT_TRUE(hasOpenQuote("a^\"b\nc^d\n"));
    // The doubled quote stands for a quote character and does not close the cell.
    EXPECT_TRUE(hasOpenQuote("a^\"b\"\""));
    EXPECT_FALSE(hasOpenQuote("a^\"b\"\nc\"^d\n"));
}
