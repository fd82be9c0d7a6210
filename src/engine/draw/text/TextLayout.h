#pragma once

#include "engine/core/Callback.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/text/Font.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct TextStyle {
    FontPtr Typeface = {};   // null: the default font
    float Size = 32;
    Color Top = White, Bottom = White;   // differ for a gradient over the line
    bool Bold = false;
    bool Underline = false;
    float LetterGap = 0;
    float OutlineWidth = 0;
    Color Outline = Black;
    float ShadowX = 0, ShadowY = 0, ShadowBlur = 0;   // all 0: no shadow
    Color Shadow = {0, 0, 0, 128};

    void SetColor(Color color) { Top = Bottom = color; }
    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// Something drawn among the letters, such as a small picture.
struct InlineObject {
    float Width = 0, Height = 0;
    Callback<void(Canvas&, const Rect& area)> Draw = {};
};

// A run of text in one style, or an inline object.
struct TextSpan {
    std::string Text = {};
    TextStyle Style = {};
    InlineObject Object = {};   // counts when it has a width
};

enum class Align { Start, Middle, End };

struct TextBox {
    float Width = 0, Height = 0;   // 0: as much as the text needs
    bool Wrap = true;              // at the width
    bool Shrink = false;           // smaller letters rather than overflow
    bool Ellipsis = false;         // "…" rather than overflow
    Align Horizontal = Align::Start, Vertical = Align::Start;
    float LineGap = 0;

    friend bool operator==(const TextBox&, const TextBox&) = default;
};

// A text laid out in lines. Its measures are the same with and without a display and at every scale. It is drawn into a
// picture of its own once, which is shown from then on.
class TextLayout {
public:
    TextLayout() = default;
    TextLayout(std::string_view text, const TextStyle& style, const TextBox& box = {});
    TextLayout(std::span<const TextSpan> spans, const TextBox& box);

    // The size of the letters, without outline and shadow.
    float Width() const { return _width; }
    float Height() const { return _height; }
    float Shrunk() const { return _shrunk; }   // 1 unless the box made the letters smaller

    struct Line {
        float X = 0, Top = 0, Baseline = 0, Width = 0, Height = 0;
        size_t From = 0, To = 0;               // bytes of the whole text
        size_t FirstGlyph = 0, EndGlyph = 0;   // among Glyphs()
    };
    std::span<const Line> Lines() const { return _lines; }

    // For text input: the position before a byte of the string, and the byte nearest to a position.
    struct Caret {
        float X = 0, Top = 0, Height = 0;
    };
    Caret CaretAt(size_t byte) const;
    size_t ByteAt(float x, float y) const;

    // The box's upper left corner comes to x, y.
    void Draw(Canvas& canvas, float x, float y) const;

    struct Glyph {
        FontFace* Face = nullptr;   // null: an inline object, or nothing to draw
        unsigned Index = 0;
        int Span = 0;
        size_t Byte = 0;
        float Pen = 0, Advance = 0;   // its start in the line, and its width
        float X = 0, Y = 0;           // where it is drawn
    };
    std::span<const Glyph> Glyphs() const { return _glyphs; }
    const TextStyle& StyleOf(const Glyph& glyph) const { return _styles[static_cast<size_t>(glyph.Span)]; }

private:
    friend class LineFiller;

    std::vector<TextStyle> _styles;       // of the spans
    std::vector<InlineObject> _objects;   // of the spans; empty without any
    std::vector<Glyph> _glyphs;
    std::vector<Line> _lines;
    float _width = 0, _height = 0, _shrunk = 1;
    size_t _bytes = 0;

    // The letters as a picture, made for one scale.
    float ChooseScale(const Canvas& canvas) const;

    struct Kept {
        ImagePtr Letters;
        float Scale = 0;
        int X = 0, Y = 0;   // its corner, in its pixels
    };
    mutable Kept _kept;
    mutable uint64_t _lastFrame = 0;
    mutable float _lastScale = 0;   // of the canvas, and for how many draws in a row
    mutable int _stillDraws = 0;
};

}   // namespace engine
