// What players read, as it is authored.
#include "engine/core/task/Loop.h"
#include "engine/draw/text/FontFace.h"
#include "framework/language/Language.h"
#include "support/Sources.h"
#include "tools/Files.h"
#include "tools/tables/TableFile.h"

#include <gtest/gtest.h>
#include <unicode/utf8.h>

using namespace game;

namespace {

// The characters that no font of ours has.
std::string MissingLetters(std::string_view text, const engine::Font& font) {
    std::string missing;
    // The ICU macro moves "to" behind the character it reads, so from and to enclose the bytes of
    // one letter. Malformed bytes are read as U+FFFD and looked up as that character.
    for (int32_t from = 0, to = 0; to < int32_t(text.size()); from = to) {
        UChar32 character;
        U8_NEXT_OR_FFFD(text.data(), to, int32_t(text.size()), character);
        const std::string_view letter = text.substr(size_t(from), size_t(to - from));
        // Control characters such as line breaks are never drawn, so they need no glyph.
        if (character >= ' ' && !font.FaceFor(letter, true).Has(char32_t(character))) missing += letter;
    }
    return missing;
}

}   // namespace

TEST(Texts, AreThereInAllLanguagesAndCanBeWritten) {
    const engine::Loop loop(engine::Loop::Time::Virtual);
    for (const std::string name : {"Language", "TaskLanguage", "GuideLanguage", "StoryLanguage"}) {
        const std::string file = "content/tables/" + name + ".csv";
        std::vector<tools::Fault> faults;
        const tools::TableFile table(file, name, tools::ReadFile(file), faults);
        // Goes by the values of the enum, so a language added there fails here until each of the
        // four tables has a column for it.
        for (const LanguageEnum language : engine::ValuesOf<LanguageEnum>()) {
            const int column = table.FindColumn(engine::NameOf(language));
            // Must stop the test, since a column of -1 would be used as an index below.
            ASSERT_GE(column, 0) << file;
            for (const auto& row : table.Rows) {
                const tools::AuthoredCell& cell = row[size_t(column)];
                const std::string place = file + ":" + std::to_string(cell.Line) + ": " + std::string(row[0].Text);
                EXPECT_FALSE(cell.Text.empty()) << place << " has no text in " << engine::NameOf(language);
                EXPECT_EQ(MissingLetters(cell.Text, *GetFont(language)), "") << place;
            }
        }
    }
}

TEST(Texts, EveryKeyInTheCodeAndInTheWindowsExists) {
    const std::string file = "content/tables/Language.csv";
    std::vector<tools::Fault> faults;
    const tools::TableFile table(file, "Language", tools::ReadFile(file), faults);
    std::set<std::string> keys;
    for (const auto& row : table.Rows) keys.emplace(row[0].Text);

    for (const SourceFile& source : SourceFiles(
             {"src/framework", "src/net", "src/ui_common", "src/battle", "src/features", "src/app", "content/ui"},
             {".cpp", ".xml"})) {
        // The first four leads are calls in code that take a key as their first argument; the last
        // is an XML attribute whose value starts with @ and a key.
        for (const std::string_view lead : {"Text(\"", "GetString(\"", "ShowStringTipHud(\"", "ShowTip(\"", "=\"@"}) {
            for (size_t at = 0; (at = source.Text.find(lead, at)) != std::string::npos;) {
                // "Text(" is also the end of longer names, whose argument need not be a key. The
                // attribute lead starts with =, so the letter before it doesn't matter.
                const bool isLongerName =
                    std::isalpha(lead[0]) && std::isalnum(source.Text[at - 1]);   // such as SetText
                // Moves on before the skip below, or the search would find the same place forever.
                at += lead.size();
                const size_t end = source.Text.find('"', at);
                // A literal followed by + is just the beginning of a key put together at run time
                // and can't be looked up.
                if (isLongerName || source.Text.compare(end, 3, "\" +") == 0) continue;
                const std::string key = source.Text.substr(at, end - at);
                EXPECT_TRUE(keys.contains(key)) << source.PlaceOf(at) << ": no text " << key;
            }
        }
    }
}
