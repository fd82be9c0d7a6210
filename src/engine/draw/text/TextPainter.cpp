/*
 * Paints the letters of a layout into a picture at a given scale. Pieces() splits each line into
 * stretches of one span, and each TextPiece measures the pixels it needs when it is built.
 * PaintLetters() joins these areas into the picture's size, then lets all pieces paint shadows and
 * outlines before the first one paints its letters. The pieces refer into the layout, which has to
 * stay alive and unchanged meanwhile.
 */
#include "engine/draw/text/TextPainter.h"

#include "engine/draw/Rect.h"
#include "engine/draw/pixel/Coverage.h"
#include "engine/draw/text/FontFace.h"
#include "engine/draw/text/TextLayout.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <vector>

namespace engine {
namespace {

int RoundToPixel(float value) { return static_cast<int>(std::lround(value)); }

// An empty area must not pull the result towards its own corner, so it is ignored.
PixelRect Joined(const PixelRect& a, const PixelRect& b) {
    if (a.IsEmpty()) return b;
    if (b.IsEmpty()) return a;
    return {std::min(a.Left, b.Left), std::min(a.Top, b.Top), std::max(a.Right, b.Right), std::max(a.Bottom, b.Bottom)};
}

// The letters of one line that share a style. Places are in pixels from the corner of the layout.
class TextPiece {
public:
    // Needs at least one glyph, because the style is taken from the first.
    TextPiece(const TextLayout& layout, const TextLayout::Line& line, std::span<const TextLayout::Glyph> glyphs,
              float scale)
        : _style(layout.StyleOf(glyphs[0])), _line(line), _glyphs(glyphs), _scale(scale) {
        EachGlyph(0, [&](const FontFace::Drawn& drawn, int x, int y) { _area = Joined(_area, Place(drawn, x, y)); });
        if (_style.Underline) _area = Joined(_area, UnderlineArea());
        // Spaces alone need no pixels and get no margin either.
        if (_area.IsEmpty()) return;
        // Room for what surrounds the letters.
        const int around = static_cast<int>(std::ceil((_style.OutlineWidth + 2 * _style.ShadowBlur) * scale)) + 2;
        // Only the sides towards which the shadow falls grow by its offset: 5 to the right gives
        // left 0 and right 5.
        const int left = std::min(ShadowX(), 0), right = std::max(ShadowX(), 0), up = std::min(ShadowY(), 0),
                  down = std::max(ShadowY(), 0);
        _area = {_area.Left - around + left, _area.Top - around + up, _area.Right + around + right,
                 _area.Bottom + around + down};
    }

    const PixelRect& Area() const { return _area; }

    void PaintBelow(Pixels& to, int left, int top) const {
        const float outline = _style.OutlineWidth * _scale;
        const bool hasShadow = _style.ShadowX != 0 || _style.ShadowY != 0 || _style.ShadowBlur != 0;
        if (!(outline > 0) && !hasShadow) return;
        Coverage shape(_area.Width(), _area.Height());
        Letters(shape, 0);
        if (outline > 0) Letters(shape, outline);
        const int x = _area.Left - left, y = _area.Top - top;
        if (hasShadow) {
            // A copy, since the outline below still needs the shape unblurred and without coloured
            // glyphs.
            Coverage shadow = shape;
            Letters(shadow, 0, true);
            shadow.Blur(_style.ShadowBlur * _scale);
            Paint(to, x + ShadowX(), y + ShadowY(), shadow, Plain(_style.Shadow));
        }
        if (outline > 0) Paint(to, x, y, shape, Plain(_style.Outline));
    }

    void PaintLetters(Pixels& to, int left, int top) const {
        Coverage shape(_area.Width(), _area.Height());
        Letters(shape, 0);
        if (_style.Underline) {
            const PixelRect line = UnderlineArea();
            Coverage bar(line.Width(), line.Height());
            for (int row = 0; row < bar.Height(); ++row) std::fill_n(bar.Row(row), bar.Width(), uint8_t{255});
            shape.Join(bar, line.Left - _area.Left, line.Top - _area.Top);
        }
        // From the height of capitals down to the baseline.
        const float end = _line.Baseline * _scale - static_cast<float>(_area.Top),
                    begin = end - _style.Size * 0.75f * _scale;
        // Each row gets one colour, taken at its middle. At size 32 and scale 1 the blend spans 24
        // rows: with whole-pixel borders the first has a share of 0.5 / 24 and the last 23.5 / 24.
        // Rows outside are clamped to the plain colours.
        Paint(to, _area.Left - left, _area.Top - top, shape, [&](int, int y, std::span<uint32_t> row) {
            const float share = (static_cast<float>(y) + 0.5f - begin) / (end - begin);
            std::ranges::fill(row, Premultiplied(Mix(_style.Top, _style.Bottom, std::clamp(share, 0.f, 1.f))));
        });
        // Coloured glyphs keep their own colours and take only the opacity of Top.
        EachGlyph(0, [&](const FontFace::Drawn& drawn, int x, int y) {
            Put(to, drawn.Colored, x + drawn.Left - left, y + drawn.Top - top, _style.Top.A);
        });
    }

private:
    template <class Function>
    void EachGlyph(float outline, Function function) const {
        for (const TextLayout::Glyph& glyph : _glyphs) {
            if (!glyph.Face) continue;
            // x = 10.6 gives pixel 10 and quarter 2. Rounding down turns -0.3 into pixel -1 and
            // quarter 2, so the quarter stays between 0 and 3.
            const float x = glyph.X * _scale, whole = std::floor(x);
            const int quarter = static_cast<int>((x - whole) * 4);
            const auto lock = LockFonts();   // the drawn glyph is in the face's cache
            function(glyph.Face->Draw(glyph.Index, _style.Size * _scale, quarter, outline), static_cast<int>(whole),
                     RoundToPixel(glyph.Y * _scale));
        }
    }

    void Letters(Coverage& to, float outline, bool colored = false) const {
        EachGlyph(outline, [&](const FontFace::Drawn& drawn, int x, int y) {
            to.Join(colored ? Coverage::OpacityOf(drawn.Colored) : drawn.Shape, x + drawn.Left - _area.Left,
                    y + drawn.Top - _area.Top);
        });
    }

    static PixelRect Place(const FontFace::Drawn& drawn, int x, int y) {
        // Takes the larger of both pictures, so the area has room whether the glyph is plain or
        // coloured.
        const int width = std::max(drawn.Shape.Width(), drawn.Colored.Width()),
                  height = std::max(drawn.Shape.Height(), drawn.Colored.Height());
        return {x + drawn.Left, y + drawn.Top, x + drawn.Left + width, y + drawn.Top + height};
    }

    PixelRect UnderlineArea() const {
        // Runs from the first glyph's pen to the end of the last advance, so spaces are underlined
        // too.
        const float top = _line.Baseline + _style.Size * 0.12f, end = _glyphs.back().Pen + _glyphs.back().Advance;
        // Small letters still get a line of one pixel. Size 32 at scale 1 gives 1.92, rounded to
        // 2.
        const int thick = std::max(1, RoundToPixel(_style.Size * 0.06f * _scale));
        return {RoundToPixel(_glyphs.front().Pen * _scale), RoundToPixel(top * _scale), RoundToPixel(end * _scale),
                RoundToPixel(top * _scale) + thick};
    }

    int ShadowX() const { return RoundToPixel(_style.ShadowX * _scale); }
    int ShadowY() const { return RoundToPixel(_style.ShadowY * _scale); }

    const TextStyle& _style;
    const TextLayout::Line& _line;
    std::span<const TextLayout::Glyph> _glyphs;
    float _scale;
    PixelRect _area;
};

std::vector<TextPiece> Pieces(const TextLayout& layout, float scale) {
    std::vector<TextPiece> pieces;
    for (const TextLayout::Line& line : layout.Lines()) {
        const auto glyphs = layout.Glyphs().subspan(line.FirstGlyph, line.EndGlyph - line.FirstGlyph);
        // Neighbouring glyphs of one span form a piece, which is never empty, and a span that
        // wraps gets a piece on each line.
        for (size_t i = 0; i < glyphs.size();) {
            size_t end = i;
            while (end < glyphs.size() && glyphs[end].Span == glyphs[i].Span) ++end;
            pieces.emplace_back(layout, line, glyphs.subspan(i, end - i), scale);
            i = end;
        }
    }
    return pieces;
}

}   // namespace

PaintedText PaintLetters(const TextLayout& layout, float pixelsPerUnit) {
    const std::vector<TextPiece> pieces = Pieces(layout, pixelsPerUnit);
    PixelRect area;
    for (const TextPiece& piece : pieces) area = Joined(area, piece.Area());
    // The corner is passed on because margins may reach left of the layout or above it, where it
    // is negative.
    PaintedText result{Pixels(area.Width(), area.Height()), area.Left, area.Top};
    // Every outline lies below every letter.
    for (const TextPiece& piece : pieces) piece.PaintBelow(result.Letters, area.Left, area.Top);
    for (const TextPiece& piece : pieces) piece.PaintLetters(result.Letters, area.Left, area.Top);
    return result;
}

}   // namespace engine
