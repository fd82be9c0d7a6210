#include "framework/language/LastLanguage.h"

#include "engine/app/Device.h"

namespace game {
namespace {

constexpr std::string_view preference = "LastLanguage";

}   // namespace

void SetLastLanguage(LanguageEnum language) { engine::DevicePreferences().Set(preference, int(language)); }

LanguageEnum LastLanguage() {
    const auto language = LanguageEnum(engine::DevicePreferences().GetInt(preference, -1));
    return engine::NameOf(language).empty() ? GetSystemLanguage() : language;
}

}   // namespace game
