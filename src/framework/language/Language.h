#pragma once

#include "engine/core/value/Enum.h"
#include "engine/draw/text/Font.h"

#include <string>
#include <string_view>

namespace game {

// The languages of the game; its texts have a column for each. Chinese is written in its simplified form.
ENUM(LanguageEnum, English, Chinese, Thai, Indonesian)

// The one that the device is set to; English when the game does not have it.
LanguageEnum GetSystemLanguage();

// Returns the SDK's code for it: "en", "zh-Hant" (its only one for Chinese), "th", "in".
std::string_view SdkCodeOf(LanguageEnum language);

// "Font_English" and so on.
std::string_view GetFontName(LanguageEnum language);
engine::FontPtr GetFont(LanguageEnum language);

// Makes it the default font.
void SetLanguageFont(LanguageEnum language);

}   // namespace game
