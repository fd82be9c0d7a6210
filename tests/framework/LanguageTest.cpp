/*
 * Checks how texts are looked up by key and language, and how the letters of those languages are
 * drawn and broken into lines. The fixture runs a loop in virtual time over a few handwritten
 * rows, so a lookup through LanguageManager::Ins() has a known answer. A language chosen while
 * running waits for EnterScene, whereas the device's locale or InitLanguage decides the one at the
 * start. One test leaves the fixture aside and goes through the rows of four language tables.
 */
#include "engine/core/task/Loop.h"
#include "engine/draw/text/TextLayout.h"
#include "engine/draw/text/TextPainter.h"
#include "engine/draw/text/TextShaper.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/TextField.h"
#include "framework/define/CommonConfig.h"
#include "framework/language/LanguageManager.h"
#include "support/ExpectLog.h"
#include "support/TestTables.h"
#include "tables/GuideLanguageCfg.h"
#include "tables/LanguageCfg.h"
#include "tables/StoryLanguageCfg.h"
#include "tables/TaskLanguageCfg.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <set>

using namespace game;

namespace {

class LanguageTest : public testing::Test {
protected:
    // LC_ALL belongs to the whole process, so a locale set by one test would reach the next. C
    // stands for English here, which tests that begin with English texts count on.
    ~LanguageTest() override { setenv("LC_ALL", "C", true); }

    static LanguageManager& Texts() { return LanguageManager::Ins(); }

    engine::Loop loop{engine::Loop::Time::Virtual};
    // The first row has its name in the ID column and an empty Key, the second is numbered 7 and
    // has its name in Key; the tests find both by name. TaskLanguage has no Thai column, so a Thai
    // lookup finds the row but no text.
    TestTables tables{{"Language",
                       "ID^Key^Chinese^English^Thai^Indonesian\n\n"
                       "CITY_MAIL^^信件^Mail^จดหมาย^Surat\n"
                       "7^CITY_SHOP^商店^Shop^ร้านค้า^Toko\n"},
                      {"TaskLanguage", "ID^Key^English\n\n1^Task_1^Sink a ship\n"}};
};

}   // namespace

TEST_F(LanguageTest, ANewLanguageComesWithTheNextScene) {
    EXPECT_EQ(Texts().GetString("CITY_MAIL"), "Mail");
    Texts().SetLanguageType(LanguageEnum::Thai);
    // Still English: the new language is stored but not used until EnterScene, which takes a null
    // scene here.
    EXPECT_EQ(Texts().GetString("CITY_SHOP"), "Shop");
    Texts().EnterScene(nullptr);
    EXPECT_EQ(Texts().GetString("CITY_SHOP"), "ร้านค้า");
    // A language given with the call goes before the current one, which is Thai by now.
    EXPECT_EQ(Texts().GetString("CITY_SHOP", LanguageEnum::Indonesian), "Toko");
    // The row exists and merely lacks Thai, so the answer is empty and not the key with the error
    // mark.
    EXPECT_EQ(Texts().GetTaskString("Task_1"), "");
    EXPECT_EQ(engine::UiRoot::Get().TextOf("CITY_MAIL"), "จดหมาย");   // text="@CITY_MAIL" of a package
}

TEST_F(LanguageTest, AMissingTextShowsItsKey) {
    // The answer is the key followed by the mark, so an empty key leaves the mark alone.
    EXPECT_EQ(Texts().GetString(""), "多语言Error");
    EXPECT_EQ(Texts().GetString("CITY_PIER"), "CITY_PIER多语言Error");
    // Announced just before the lookup that names its language; the one above, in the current
    // language, has no such announcement.
    ExpectLog("Key = CITY_PIER 的多语言表中未找到对应配置。");
    EXPECT_EQ(Texts().GetString("CITY_PIER", LanguageEnum::English), "CITY_PIER多语言Error");
    ExpectLog("Key = CITY_MAIL 的多语言表中未找到对应配置。");
    // CITY_MAIL is a key of Language, but GetTaskString looks in TaskLanguage and does not fall
    // back to the other table.
    EXPECT_EQ(Texts().GetTaskString("CITY_MAIL"), "CITY_MAIL多语言Error");
}

TEST_F(LanguageTest, StartsInTheLanguageOfTheDeviceUnlessOneIsForced) {
    // The country matters for Chinese: zh_CN gives Chinese, zh_TW English. A bare "th" is enough
    // for Thai, and a language the game lacks, such as fr_FR, ends in English.
    const std::pair<const char*, LanguageEnum> devices[] = {
        {"zh_CN.UTF-8", LanguageEnum::Chinese}, {"zh_TW.UTF-8", LanguageEnum::English}, {"th", LanguageEnum::Thai},
        {"id_ID", LanguageEnum::Indonesian},    {"fr_FR", LanguageEnum::English},       {"C", LanguageEnum::English}};
    for (const auto& [locale, language] : devices) {
        setenv("LC_ALL", locale, true);
        EXPECT_EQ(GetSystemLanguage(), language) << locale;
    }
    // Set before this test's first lookup. The last locale tried was C, which alone would give
    // "Mail", so the Thai text can come from nothing but this setting.
    CommonConfig::Ins().InitLanguage = int(LanguageEnum::Thai);
    EXPECT_EQ(Texts().GetString("CITY_MAIL"), "จดหมาย");
}

TEST_F(LanguageTest, EachLanguageHasItsFont) {
    for (const LanguageEnum language : engine::ValuesOf<LanguageEnum>()) {
        SetLanguageFont(language);
        EXPECT_EQ(engine::FindFont()->Name(), "Font_" + std::string(engine::NameOf(language)));
    }
    engine::SetDefaultFont("Default");
}

// "Daily" would read "Dally".
TEST_F(LanguageTest, TheDotOfASmallLetterStandsApart) {
    SetLanguageFont(LanguageEnum::English);
    // Half steps are exact in a float, so the sizes are 9, 9.5 and so on up to 39.5, without
    // drift.
    for (float size = 9; size < 40; size += 0.5f) {
        const engine::Pixels letter =
            engine::PaintLetters(engine::TextLayout("i", {.Size = size, .Bold = true}), 1).Letters;
        std::string rows;   // each one dark or bright
        for (int y = 0; y < letter.Height(); ++y) {
            int brightest = 0;
            for (int x = 0; x < letter.Width(); ++x) brightest = std::max<int>(brightest, letter.At(x, y).A);
            // A row counts as dark while its strongest alpha is below 100, so a faint blur between
            // dot and stem is still a gap.
            const char look = brightest < 100 ? '.' : '#';
            // Equal neighbours are joined, which makes the result independent of the size: margin,
            // dot, gap, stem, margin give ".#.#.", while a dot grown into its stem would give
            // ".#.".
            if (!rows.ends_with(look)) rows += look;
        }
        EXPECT_EQ(rows, ".#.#.") << size;
    }
}

// The places where code fills something in: "{0} of {1:D2}" has 0 and 1.
std::set<std::string> PlacesOf(std::string_view text) {
    std::set<std::string> places;
    // The name runs from behind the brace to the next colon or closing brace. In "{0} of {1:D2}"
    // the second brace is at 7 and the colon at 9, so 9 - 7 - 1 = 1 character is taken: "1".
    // Without an end the count becomes huge and substr stops at the end of the text.
    for (size_t i = text.find('{'); i != std::string_view::npos; i = text.find('{', i + 1))
        places.emplace(text.substr(i + 1, text.find_first_of(":}", i) - i - 1));
    return places;
}

TEST(Texts, SayTheSameInAllLanguages) {
    const engine::Loop loop(engine::Loop::Time::Virtual);
    TestTables tables;
    const auto check = [&]<class Row>() {
        for (const Row& row : tables.GetTable<Row>()) {
            EXPECT_FALSE(row.English.empty()) << row.ID;
            // Characters of traditional script, which the Chinese column must not contain.
            // Searching for bytes is enough, as one UTF-8 character cannot begin inside another.
            for (const char* traditional : {"們", "這", "個", "會", "獲", "級", "戰", "開"})
                EXPECT_EQ(row.Chinese.find(traditional), row.Chinese.npos) << row.ID << " has " << traditional;
            for (const std::string_view text : {row.Chinese, row.Thai, row.Indonesian}) {
                EXPECT_EQ(text.empty(), row.English.empty()) << row.ID;
                // Compared as sets, so a translation may change the order: "{1} {0}" passes for
                // "{0} {1}".
                for (const std::string& place : PlacesOf(row.English))
                    EXPECT_TRUE(PlacesOf(text).contains(place)) << row.ID << " lacks {" << place << "}: " << text;
            }
        }
    };
    // The row type appears in no argument and cannot be deduced, hence the call by operator().
    check.operator()<LanguageCfg>();
    check.operator()<GuideLanguageCfg>();
    check.operator()<TaskLanguageCfg>();
    check.operator()<StoryLanguageCfg>();
}

// The dictionary would break them as "ออฟ|ไลน์" and "ดา|เม|จล|ดลง".
TEST_F(LanguageTest, ThaiLinesDoNotBreakInsideOurOwnWords) {
    SetLanguageFont(LanguageEnum::Thai);
    // The bar marks where a break is expected; it is taken out before shaping and put back from
    // what the glyphs say.
    for (const std::string words : {"เฉพาะ|ออฟไลน์", "ดาเมจ|ลดลง"}) {
        std::string text = words, found;
        std::erase(text, '|');
        size_t from = 0;
        for (const engine::ShapedGlyph& glyph : engine::Shape(std::vector{engine::TextSpan{text}}).Glyphs) {
            if (glyph.Before == engine::ShapedGlyph::Break::None) continue;
            // Byte is an offset into the text. Thai letters take three bytes, so the break after
            // the five letters of "ดาเมจ" is at 15, and the rest is added after the loop.
            found += text.substr(from, glyph.Byte - from) + "|";
            from = glyph.Byte;
        }
        EXPECT_EQ(found + text.substr(from), words);
    }
}
