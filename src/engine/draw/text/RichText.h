#pragma once

#include "engine/draw/text/TextLayout.h"

#include <functional>
#include <string_view>
#include <vector>

namespace engine {

// Returns the object that an <img> shows. Width and height are passed as written, or 0 if missing; the function fills
// them in.
using FindInlineObject = std::function<InlineObject(std::string_view source, float width, float height)>;

// Text with mark-up as spans for a TextLayout:
//   [color=#rrggbb]…[/color]   [color=#top,#bottom]…[/color]   [size=n]…[/size]   [b]…[/b]   [u]…[/u]
//   <br>   <img src='…' width='n' height='n'>
// Sizes of pictures may be in % of the letter size. A tag left open ends with the text. What is no tag stays as
// written. [[] and [<] stand for [ and <. Letters are at most 300 units high, and pictures 1080 wide and high.
std::vector<TextSpan> ParseRichText(std::string_view text, const TextStyle& style, const FindInlineObject& find = {});

// Returns mark-up that shows the string as it is. Use it for names and anything else that a player typed, before it
// goes into a rich text or a toast.
std::string EscapeMarkup(std::string_view text);

// The letters alone.
std::string PlainText(std::string_view richText);

}   // namespace engine
