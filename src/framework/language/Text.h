#pragma once

#include "engine/text/Format.h"

#include <string>
#include <string_view>

namespace game {

// Returns the text with this key in the player's language.
std::string Text(std::string_view key);

// The same with values filled in, see engine::Format: `Text("CITYWIN_LEVEL", level)`.
template <class First, class... Others>
std::string Text(std::string_view key, const First& first, const Others&... others) {
    return engine::Format(Text(key), first, others...);
}

}   // namespace game
