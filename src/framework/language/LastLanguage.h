#pragma once

#include "framework/language/Language.h"

#include <optional>

namespace game {

// The player's language is part of his saved game. The device keeps a copy, for messages that are shown when the saved
// game can't be opened.
void SetLastLanguage(LanguageEnum language);
std::optional<LanguageEnum> LastLanguage();

}   // namespace game
