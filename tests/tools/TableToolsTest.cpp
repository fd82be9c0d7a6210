/*
 * Feeds small tables, reference rules and calendars to the table tools and compares the exact
 * fault messages, places included. Tables are parsed first, and references are then checked across
 * them, with both steps adding to one list of faults. Calendars work earlier: they append
 * generated rows to a table's text before it is parsed, and faults in those rows are moved back to
 * the calendar line they came from.
 */
#include "tools/tables/Calendar.h"
#include "tools/tables/References.h"

#include <gtest/gtest.h>

using namespace tools;

namespace {

// The faults of some tables as the build shows them, one a line.
std::string FaultsOf(const std::vector<std::pair<std::string, std::string>>& texts, std::string_view references = "") {
    // The one list collects faults from parsing and from the reference check, so the text returned
    // shows them in the order they were found.
    std::vector<Fault> faults;
    TableFiles tables;
    for (const auto& [name, text] : texts)
        tables.push_back(std::make_unique<TableFile>(name + ".csv", name, text, faults));
    CheckReferences("references.txt", references, tables, faults);
    std::string messages;
    for (const Fault& fault : faults) messages += fault.Message() + '\n';
    return messages;
}

std::string FaultsOf(const std::string& text) { return FaultsOf({{"Hero", text}}); }

}   // namespace

TEST(TableTools, FaultsInTheFirstTwoLines) {
    // Places are line and column, both counted from 1: "text" follows the four characters "int^",
    // hence 2:5. Column names that differ only in case count as the same.
    EXPECT_EQ(FaultsOf("ID^Name^name\nint^text^int\n"),
              "Hero.csv:2:5: error: unknown type \"text\"; there are int, float, string and arrays of them: int[], "
              "int[][] ...\n"
              "Hero.csv:1:9: error: there is a second column \"name\"\n");
    EXPECT_EQ(FaultsOf("ID^Two words\nint^string\n"), "Hero.csv:1:4: error: \"Two words\" can't name a column\n");
    EXPECT_EQ(FaultsOf("ID^Name\nint\n"), "Hero.csv:2:1: error: 2 columns are named, but 1 have a type\n");
    EXPECT_EQ(FaultsOf("ID^Name\nint[]^string\n"),
              "Hero.csv:2:1: error: the first column is the key: an int or a string\n");
    // The carriage return is the eighth character of the first line. It is reported once, although
    // the second line has one too.
    EXPECT_EQ(FaultsOf("ID^Name\r\nint^string\r\n"),
              "Hero.csv:1:8: error: lines must end with a bare line feed (LF, not CRLF)\n");
}

TEST(TableTools, FaultsInRowsNameTheirCell) {
    const std::string header = "ID^Name^Price^Skills\nint^string^float^int[][]\n";
    // Cells other than the key may be empty, whatever their type.
    EXPECT_EQ(FaultsOf(header + "1^a^1.5^1;2|3\n2^^^\n"), "");
    // Columns count characters, not bytes: the two Chinese letters take six bytes in UTF-8 but
    // move the x only to column 6.
    EXPECT_EQ(FaultsOf(header + "1^章鱼^x^1\n"), "Hero.csv:3:6: error: Price: expected a number, found \"x\"\n");
    EXPECT_EQ(FaultsOf(header + "1^\"a\nb\"^1^1;;2\n"),
              "Hero.csv:4:6: error: Skills: expected a whole number, found \"\"\n");
    EXPECT_EQ(FaultsOf(header + "1^a^1\n"), "Hero.csv:3:1: error: the row has 3 cells, but there are 4 columns\n");
    EXPECT_EQ(FaultsOf(header + "1.5^a^1^1\n"), "Hero.csv:3:1: error: ID: expected a whole number, found \"1.5\"\n");
    EXPECT_EQ(FaultsOf(header + "^a^1^1\n"), "Hero.csv:3:1: error: the row has no key\n");
    EXPECT_EQ(FaultsOf(header + "7^a^1^1\n8^b^1^1\n7^c^1^1\n"),
              "Hero.csv:5:1: error: the key 7 was already given in line 3\n");
    EXPECT_EQ(FaultsOf(header + "7^\"a^1^1\n"), "Hero.csv:3:1: error: a double quote of this row is never closed\n");
}

TEST(TableTools, ReferencesAreChecked) {
    const std::vector<std::pair<std::string, std::string>> tables{
        {"Items", "ID^Key\nint^string\n100^gold\n200^gem\n"},
        {"Hero",
         "ID^Item^Pair^Groups^Text^Kind\nint^int^int[]^int[][]^string^int\n"
         "1^100^200;5^100;7|200;8^gem^1\n"
         "2^0^^^^2\n"
         "3^300^6;5^200;1|9;1^pearl^2\n"}};
    // An index picks elements: Pair[0] checks the 6 of "6;5" and ignores the 5, and Groups[][0]
    // checks the first number of each group, 200 and 9. The place is the start of the cell, even
    // if a later element is at fault. A condition such as Kind=1 limits the rows, which is why the
    // 300 of the third row passes there. Targets joined by | need just one match.
    const std::pair<std::string, std::string> cases[] = {
        {"# a comment\n\nHero.ID -> Hero\n", ""},
        {"Hero.Item -> Items", "Hero.csv:5:3: error: Item: there is no \"300\" in Items\n"},
        {"Hero.Item -> Items | Hero", "Hero.csv:5:3: error: Item: there is no \"300\" in Items | Hero\n"},
        {"Hero.Pair[0] -> Items", "Hero.csv:5:7: error: Pair: there is no \"6\" in Items\n"},
        {"Hero.Groups[][0] -> Items", "Hero.csv:5:11: error: Groups: there is no \"9\" in Items\n"},
        {"Hero.Text -> Items.Key", "Hero.csv:5:21: error: Text: there is no \"pearl\" in Items.Key\n"},
        {"Hero(Kind=1).Text -> Items.Key(g)", "Hero.csv:3:25: error: Text: there is no \"gem\" in Items.Key(g)\n"},
        {"Hero(Kind=1).Text -> Items.Key(g) | Items.Key()", ""},
        {"Hero(Kind=1).Item -> Items", ""},
        {"Hero(Kind!=2).Text -> Items.Key(g)", "Hero.csv:3:25: error: Text: there is no \"gem\" in Items.Key(g)\n"},
        {"Hero.Nothing -> Items", "references.txt:1:1: error: Hero has no column Nothing\n"},
        {"\nHero.Item -> Stones", "references.txt:2:1: error: there is no table Stones\n"},
        {"Hero.Item Items", "references.txt:1:1: error: expected \"->\" before \"Items\"\n"}};
    for (const auto& [line, expected] : cases) EXPECT_EQ(FaultsOf(tables, line), expected) << line;
}

TEST(TableTools, RowsThatLeadBackToThemselves) {
    const std::vector<std::pair<std::string, std::string>> tables{
        {"Drop",
         "ID^Bag^Type^Content\nint^int^int^int\n1^10^2^20\n2^20^2^30\n3^30^1^7\n4^30^2^10\n5^40^2^10\n6^50^1^50\n"}};
    EXPECT_EQ(FaultsOf(tables, "Drop(Type=2).Content -> Drop.Bag without loops"),
              "Drop.csv:6:8: error: Content: \"10\" leads back to itself\n");
    EXPECT_EQ(FaultsOf(tables, "Drop(Type=2).Content -> Drop.Bag"), "");
}

TEST(TableTools, ACellCanContinueTheOneAbove) {
    std::vector<Fault> faults;
    const std::string header = "ID^Heroes^Name\nint^int[][]^string\n";
    // A leading + takes over the groups of the cell above. In row 2, 7;2 is added and 9;3 replaces
    // 9;1, because both begin with 9. A bare + repeats the cell above as it is, already extended,
    // so row 3 equals row 2. The + under Name in the first row stays as written.
    const TableFile table("Rank.csv", "Rank", header + "1^3;1|9;1^+\n2^+7;2|9;3^\n3^+^c\n4^5;1^d\n5^+x^e\n", faults);
    EXPECT_EQ(table.Packed(), header + "1^3;1|9;1^+\n2^3;1|7;2|9;3^\n3^3;1|7;2|9;3^c\n4^5;1^d\n5^x|5;1^e\n");
    EXPECT_EQ(table.Rows[2][1].Text, "3;1|7;2|9;3");
    ASSERT_EQ(faults.size(), 1u);
    // The message shows the x as it was typed, without the + and without what came from the row
    // above.
    EXPECT_EQ(faults[0].Message(), "Rank.csv:7:3: error: Heroes: expected a whole number, found \"x\"");
}

TEST(TableTools, CalendarsGenerateTheRowsOfEachPeriod) {
    Calendars calendars;
    // From February 2, 28 days lead to March 1, as 2028 is a leap year, and then to March 29. That
    // is the "until" time, which is excluded, so the 900 days start there as period 3. A list in
    // braces is used in turn: red, blue, red. The second schedule counts n from 1 again, and its
    // period at midnight of January 1 still begins one minute before the end.
    calendars.Add("Season", "Season.calendar",
                  "# seasons\nevery 28 days from 202802020830 until 202803290830 then 900 days\n"
                  "{n}^{start}^{days}^{red,blue}\n\nevery 1 days from 203112310000 until 203201010001\n"
                  "{n+10}^{start}^{days}^{,x}");
    // Borrows the five periods of both Season schedules, but numbers them 1 to 5 throughout. Each
    // period yields both lines before the next one begins.
    calendars.Add("Reward", "Reward.calendar", "like Season\n{n}01\n# between\n{n}02\n");
    std::vector<Fault> faults;
    EXPECT_EQ(calendars.Extend("Season", "Season.csv", "head\n", faults),
              "head\n1^202802020830^28^red\n2^202803010830^28^blue\n3^202803290830^900^red\n"
              "11^203112310000^1^\n12^203201010000^1^x\n");
    // The head has no line feed at its end here, and one is added before the first generated row.
    EXPECT_EQ(calendars.Extend("Reward", "Reward.csv", "head", faults),
              "head\n101\n102\n201\n202\n301\n302\n401\n402\n501\n502\n");
    // A table without a calendar comes back unchanged.
    EXPECT_EQ(calendars.Extend("Hero", "Hero.csv", "head\n", faults), "head\n");
    EXPECT_TRUE(faults.empty());
}

TEST(TableTools, FaultsOfACalendarNameItsLineOnce) {
    // January 1 to March 1 is 59 days, which makes nine periods. A bad template line thus gives
    // several bad rows, yet must be reported once.
    const std::string weekly = "every 7 days from 202601010000 until 202603010000\n";
    const std::pair<std::string, std::string> cases[] = {
        {"1^1", "1:1: error: expected a schedule: \"every ...\" or \"like ...\""},
        {"every 0 days from 202601010000 until 202603010000", "1:1: error: a period lasts 1 to 24855 days"},
        {"every 7 days from 202602300000 until 202603010000",
         "1:1: error: expected a time as yyyyMMddHHmm, found \"202602300000\""},
        {"like Nothing", "1:1: error: Nothing has no schedule of its own"},
        {weekly + "{n}^{m}", "2:1: error: unknown field {m}"},
        {weekly + "{n}^{1", "2:1: error: a { is never closed"},
        {weekly + "\n{n}^x", "3:1: error: Next: expected a whole number, found \"x\""},
        {weekly + "{n}^{1,77}", "2:1: error: Next: there is no \"77\" in Season"},
    };
    for (const auto& [text, expected] : cases) {
        Calendars calendars;
        calendars.Add("Season", "Season.calendar", text);
        std::vector<Fault> faults;
        // The row with key 500 was there before, so generated rows don't start in the first line
        // behind the header. Its empty Next is no fault.
        const std::string rows = calendars.Extend("Season", "Season.csv", "ID^Next\nint^int\n500^\n", faults);
        TableFiles tables;
        tables.push_back(std::make_unique<TableFile>("Season.csv", "Season", rows, faults));
        // References are checked only if the rows were read without faults, so that a case can't
        // add a second kind of fault to the one it is about.
        if (faults.empty()) CheckReferences("references.txt", "Season.Next -> Season", tables, faults);
        // Replaces places in the generated Season.csv by places in the calendar and merges
        // repeats. For {1,77} the even periods each refer to the missing 77, and one fault
        // remains.
        calendars.PlaceFaults(faults);
        ASSERT_EQ(faults.size(), 1u) << text;
        EXPECT_EQ(faults[0].Message(), "Season.calendar:" + expected);
    }
}
