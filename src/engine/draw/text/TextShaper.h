#pragma once

#include "engine/draw/text/TextLayout.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A glyph before it has a line; measures for the style's size.
struct ShapedGlyph {
    FontFace* Face = nullptr;   // null: an inline object, or nothing to draw
    unsigned Index = 0;
    int Span = 0;
    size_t Byte = 0;                   // where its character begins in the whole text
    float Advance = 0, X = 0, Y = 0;   // X, Y: the offset from its position on the baseline, Y downwards
    bool IsSpace = false;
    enum class Break { None, Allowed, Forced } Before = Break::None;   // whether a line may begin here
    bool StartsCharacter = true;
};

struct ShapedText {
    std::string Text;
    std::vector<ShapedGlyph> Glyphs;
};

// Turns letters into glyphs: picks the faces, joins and places marks, and finds where lines may break in every
// language.
ShapedText Shape(std::span<const TextSpan> spans);

// Names and loanwords that the Thai dictionary lacks: lines won't break inside them. The words aren't copied.
void KeepWordsWhole(std::span<const std::string_view> thaiWords);

}   // namespace engine
