#pragma once

#include "engine/draw/text/RichText.h"
#include "engine/draw/text/TextLayout.h"

#include <memory>
#include <string_view>

// Layouts are shared by all texts with the same string and style, and cached with their painted letters while there is
// room: a window that opens again, a row that comes back or a number that pops up again needs no new one.
namespace engine::LayoutShelf {

// The text is read as markup if there is a way to find its inline pictures.
std::shared_ptr<const TextLayout> Get(std::string_view text, const TextStyle& style, const TextBox& box = {},
                                      const FindInlineObject& findPicture = {});

}   // namespace engine::LayoutShelf
