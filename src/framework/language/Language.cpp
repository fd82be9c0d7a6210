#include "framework/language/Language.h"

#include "engine/app/Device.h"
#include "engine/draw/text/TextShaper.h"
#include "framework/settings/BuildSettings.h"

namespace game {
namespace {

struct Facts {
    std::string_view SdkCode, FontName;
};

const Facts& FactsOf(LanguageEnum language) {
    static constexpr Facts facts[] = {
        {"en", "Font_English"}, {"zh-Hant", "Font_Chinese"}, {"th", "Font_Thai"}, {"in", "Font_Indonesian"}};
    return facts[engine::NameOf(language).empty() ? 0 : int(language)];
}

// Names and loanwords in our Thai texts that lines would break inside.
constexpr std::string_view thaiWords[] = {
    "คริติคอล",   "ดาเมจ",    "ซีซัน",     "แรงก์",  "เทิร์น",     "เลเวล",   "อัปเกรด",     "คอลเลกชัน", "ออฟไลน์", "ออโต้เชส",
    "คูลดาวน์",   "เช็กอิน",    "มหากาพย์", "แอนน์",  "กัปตัน",     "สคริปต์",   "สตรอว์เบอร์รี", "เชอร์รี",    "เรือกลับ", "บัคคาเนียร์",
    "อะโวคาโด", "ประภาคาร", "วูลลี่",     "ไอเทม", "การันตี",    "สกิล",     "ดาร์ต",       "บาร์นาบี",   "พัฟฟ์",    "พอลลี่",
    "มอสส์",     "เดรก",     "แม็กพาย",  "มาดาม", "บูมเมอแรง", "อิงกี้",     "คราเคน",     "เรเซอร์",   "แฟนเพจ", "โพลิป",
    "พาดกลอน",  "โจมตี",     "พรุ่งนี้",    "เมลอน", "บันทึก",     "น็อกเอาต์", "โจรสลัด",
};

// Our own files: round letters for texts, heavy ones for titles, and drawn emoji.
std::vector<engine::Font::File> GameFontFiles() {
    const std::string folder = BuildSettings::OfThisBuild().ContentFolder() / "Fonts/";
    return {{folder + "Fredoka-Medium.ttf", folder + "LilitaOne-Regular.ttf"},
            {folder + "Mitr-Regular.ttf", folder + "Mitr-SemiBold.ttf"},
            {folder + "Emoji.ttf", {}}};
}

}   // namespace

LanguageEnum GetSystemLanguage() {
    const std::string language = engine::Device::Language(), country = engine::Device::Country();
    const bool isTraditional = country == "TW" || country == "HK" || country == "MO";
    if (language == "zh" && !isTraditional) return LanguageEnum::Chinese;
    if (language == "th") return LanguageEnum::Thai;
    if (language == "id") return LanguageEnum::Indonesian;
    return LanguageEnum::English;
}

std::string_view SdkCodeOf(LanguageEnum language) { return FactsOf(language).SdkCode; }
std::string_view GetFontName(LanguageEnum language) { return FactsOf(language).FontName; }

engine::FontPtr GetFont(LanguageEnum language) {
    const std::string name(GetFontName(language));
    engine::FontPtr font = engine::FindFont(name);
    if (font->Name() == name) return font;
    font = engine::MakeNotoFont(name, GameFontFiles());
    engine::AddFont(font);
    return font;
}

void SetLanguageFont(LanguageEnum language) {
    engine::SetDefaultFont(GetFont(language)->Name());
    engine::KeepWordsWhole(thaiWords);
}

}   // namespace game
