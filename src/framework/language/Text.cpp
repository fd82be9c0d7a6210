#include "framework/language/Text.h"

#include "framework/language/LanguageManager.h"

namespace game {

std::string Text(std::string_view key) { return LanguageManager::Ins().GetString(key); }

}   // namespace game
