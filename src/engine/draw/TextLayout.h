#pragma once

#include "engine/draw/Canvas.h"
#include "engine/draw/Font.h"

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct TextStyle {
    FontPtr Typeface;   // none: the default font
    float Size = 32;
    Color Top = kWhite, Bottom = kWhite;   // differ for a gradient over the line
    bool Bold = false;
    bool Underline = false;
    float LetterGap = 0;
    float OutlineWidth = 0;
    Color Outline = kBlack;
    float ShadowX = 0, ShadowY = 0;   // both 0: no shadow
    Color Shadow = {0, 0, 0, 128};

    void SetColor(Color color) { Top = Bottom = color; }
    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// Something drawn among the letters, such as a small picture.
struct InlineObject {
    float Width = 0, Height = 0;
    std::function<void(Canvas&, const Rect& area)> Draw;
};

// A stretch of text in one style, or an object in the place of a letter.
struct TextSpan {
    std::string Text;
    TextStyle Style;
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
    TextLayout();
    TextLayout(std::string_view text, const TextStyle& style, const TextBox& box = {});
    TextLayout(std::span<const TextSpan> spans, const TextBox& box);
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;

    // What the letters take, without outline and shadow.
    float Width() const { return _width; }
    float Height() const { return _height; }
    float Shrunk() const { return _shrunk; }   // 1 unless the box made the letters smaller

    struct Line {
        float X = 0, Top = 0, Baseline = 0, Width = 0, Height = 0;
        size_t From = 0, To = 0;   // bytes of the whole text
    };
    std::span<const Line> Lines() const { return _lines; }

    // For text input: the place before a byte of the text, and the byte nearest to a place.
    struct Caret {
        float X = 0, Top = 0, Height = 0;
    };
    Caret CaretAt(size_t byte) const;
    size_t ByteAt(float x, float y) const;

    // The box's upper left corner comes to x, y.
    void Draw(Canvas& canvas, float x, float y) const;

private:
    struct Glyph {
        FontFace* Face = nullptr;   // none: an inline object
        unsigned Index = 0;
        int Style = 0;
        float X = 0, Y = 0, Advance = 0;   // on the baseline
        size_t Byte = 0;
    };
    friend class TextShaper;
    friend class TextPainter;

    std::vector<TextStyle> _styles;
    std::vector<InlineObject> _objects;
    std::vector<Glyph> _glyphs;
    std::vector<Line> _lines;
    float _width = 0, _height = 0, _shrunk = 1;

    // The letters as a picture, made for one scale.
    struct Kept {
        ImagePtr Picture;
        float Scale = 0, X = 0, Y = 0;
    };
    mutable Kept _kept;
};

}   // namespace engine
