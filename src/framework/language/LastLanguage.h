#pragma once

#include "framework/language/Language.h"

namespace game {

// The player's language is part of his saved game. The device keeps a copy for everything that is shown before the
// saved game is open, or when it can't be opened. A new player gets the language of his device.
void SetLastLanguage(LanguageEnum language);
LanguageEnum LastLanguage();

}   // namespace game
