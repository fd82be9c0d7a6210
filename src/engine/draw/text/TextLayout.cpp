/*
 * Lays out styled text in lines and draws it from a cached picture. A layout is computed once, in
 * its constructor: Shape() yields glyphs, and LineFiller breaks, shrinks, balances and shortens
 * them before it writes lines and glyphs into the layout. CaretAt() and ByteAt() read that result
 * to relate bytes to positions. Draw() asks ChooseScale() for a pixel scale, repaints the letters
 * when the kept picture has another one, and draws inline objects afresh over it. The picture and
 * the draw counters are mutable, so even a const draw changes the layout.
 */
#include "engine/draw/text/TextLayout.h"

#include "engine/draw/DrawThreads.h"
#include "engine/draw/text/FontFace.h"
#include "engine/draw/text/TextPainter.h"
#include "engine/draw/text/TextShaper.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {
namespace {

constexpr float smallest = 0.2f;        // letters never shrink below this part of their size
constexpr float tolerance = 0.01f;      // units by which a line may pass the border
constexpr int stillDraws = 4;           // at one scale, after which a live text is at rest
// HeightOf() reserves the room for an inline object with this value and TextLayout::Draw() places
// it by the same one, so both have to agree.
constexpr float letterMiddle = 0.35f;   // of the letters' size: height of their middle above the baseline
// Once a window's frame has painted for this many milliseconds, further texts wait for the next frame. Pictures stop
// earlier, which leaves the rest to texts.
constexpr double paintingMs = 7;

// Room is negative when the text is larger than its box. Middle then lets it stick out equally on
// both sides, so -10 gives -5.
float Begin(Align align, float room) {
    switch (align) {
        case Align::Start:
            return 0;
        case Align::Middle:
            return room / 2;
        case Align::End:
            return room;
    }
    return 0;
}

}   // namespace

// Breaks shaped text into lines that fit a box, and positions the glyphs.
class LineFiller {
public:
    LineFiller(TextLayout& layout, std::span<const TextSpan> spans, const TextBox& box)
        : _layout(layout), _spans(spans), _box(box), _text(Shape(spans)) {
        for (const TextSpan& span : spans) _heights.push_back(HeightOf(span));
        if (_heights.empty()) _heights.push_back({});
    }

    // The order matters. Balance() keeps the number of lines found at the scale that Shrink()
    // settles, and Shorten() follows the last Break(), which would bring dropped lines back.
    // Place() then copies the outcome to the layout.
    void Fill() {
        Break();
        if (_box.Shrink && !Fits()) Shrink();
        Balance();
        if (_box.Ellipsis) Shorten();
        Place();
    }

private:
    struct Height {
        float Above = 0, Below = 0;

        void Widen(const Height& other) {
            Above = std::max(Above, other.Above);
            Below = std::max(Below, other.Below);
        }
    };
    struct Line {
        size_t First = 0, End = 0;
        float Width = 0;   // without spaces at its end
        Height Tall;
        bool IsCut = false;
    };

    static Height HeightOf(const TextSpan& span) {
        const FontPtr& font = span.Style.Typeface ? span.Style.Typeface : FindFont();
        Height height{font->Ascent() * span.Style.Size, font->Descent() * span.Style.Size};
        if (span.Object.Width > 0) {
            // An object is centred on the middle of the letters. At size 32 that lies 11.2 above
            // the baseline, so an object 40 high needs 31.2 above and 8.8 below.
            const float middle = letterMiddle * span.Style.Size;
            height.Widen({span.Object.Height / 2 + middle, span.Object.Height / 2 - middle});
        }
        return height;
    }

    const ShapedGlyph& At(size_t i) const { return _text.Glyphs[i]; }
    size_t Count() const { return _text.Glyphs.size(); }
    float WidthLimit() const { return _box.Width + tolerance; }
    bool Wraps() const { return _box.Wrap && _box.Width > 0; }

    // Fills lines greedily at the current scale and wrap width, starting anew on each call so that
    // Shrink() and Balance() can try out values. With a limit of 100 and glyphs 30 wide, "aa bb"
    // overflows at the first b, with 120, and the line ends after the space.
    void Break() {
        _lines.clear();
        _brokeWord = false;
        size_t first = 0, lastChance = 0;
        float width = 0;
        for (size_t i = 0; i < Count(); ++i) {
            const ShapedGlyph& glyph = At(i);
            if (i > first && glyph.Before == ShapedGlyph::Break::Forced) {
                AddLine(first, i);
                first = lastChance = i;
                width = 0;
            } else if (i > first && glyph.Before == ShapedGlyph::Break::Allowed) {
                lastChance = i;
            }
            width += glyph.Advance * _scale;
            // Spaces may hang over the border, because a line's width leaves out those at its end.
            if (!Wraps() || glyph.IsSpace || width <= _wrapWidth) continue;

            size_t next = lastChance;
            if (next == first) {   // a single word wider than the box
                next = i;
                while (next > first && !At(next).StartsCharacter) --next;
                // A single character wider than the box stays whole and overflows, since an empty
                // line would never get past it.
                if (next == first) continue;
                _brokeWord = true;
            }
            AddLine(first, next);
            first = lastChance = next;
            width = 0;
            i = next - 1;
        }
        // A line break at the very end has no glyph after it to carry the forced break, so the
        // empty line it opens is added separately.
        const bool endsWithBreak = Count() > 0 && !At(Count() - 1).Face && At(Count() - 1).IsSpace;
        if (first < Count() || Count() == 0) AddLine(first, Count());
        if (endsWithBreak) AddLine(Count(), Count());
    }

    void AddLine(size_t first, size_t end) {
        Line line{first, end, 0, {}, false};
        float width = 0;
        for (size_t i = first; i < end; ++i) {
            width += At(i).Advance * _scale;
            if (!At(i).IsSpace) line.Width = width;
            line.Tall.Widen(_heights[static_cast<size_t>(At(i).Span)]);
        }
        if (first == end) line.Tall = Count() > 0 ? _heights[static_cast<size_t>(At(Count() - 1).Span)] : _heights[0];
        _lines.push_back(line);
    }

    float HeightOf(const Line& line) const { return (line.Tall.Above + line.Tall.Below) * _scale; }

    float TotalHeight() const {
        // The gap does not shrink with the letters. Break() leaves at least one line, so the
        // subtraction cannot wrap around.
        float height = _box.LineGap * static_cast<float>(_lines.size() - 1);
        for (const Line& line : _lines) height += HeightOf(line);
        return height;
    }

    float Widest() const {
        float widest = 0;
        for (const Line& line : _lines) widest = std::max(widest, line.Width);
        return widest;
    }

    // A broken word counts as not fitting, so Shrink() prefers smaller letters to a word split
    // over two lines.
    bool Fits() const {
        return !_brokeWord && (_box.Width <= 0 || Widest() <= WidthLimit()) &&
               (_box.Height <= 0 || TotalHeight() <= _box.Height + tolerance);
    }

    void Shrink() {
        // Halves the range of scales. The first try is 0.6, then 0.8 if that fits or 0.4 if not,
        // and eight steps narrow the range to about 0.003. If nothing fits, the smallest scale
        // stays.
        float fits = smallest, tooLarge = 1;
        for (int step = 0; step < 8; ++step) {
            _scale = (fits + tooLarge) / 2;
            Break();
            (Fits() ? fits : tooLarge) = _scale;
        }
        _scale = fits;
        Break();
    }

    // A short word alone on the last line looks lost, so the lines of a short text become about equally long.
    void Balance() {
        constexpr size_t mostLines = 4;
        const size_t count = _lines.size();
        if (!Wraps() || _brokeWord || count < 2 || count > mostLines) return;
        // Refers into _lines, so it must not be read once Break() has refilled them.
        const Line& last = _lines.back();
        const bool isParagraph = last.First >= Count() || At(last.First).Before == ShapedGlyph::Break::Forced;
        if (isParagraph || last.Width > Widest() / 2) return;
        // Searches for the narrowest wrap width that keeps the number of lines. With a limit near
        // 100 and a widest line of 90, the first try is about 72.5.
        float tooNarrow = Widest() / 2;
        for (int step = 0; step < 6; ++step) {
            const float fits = std::exchange(_wrapWidth, (tooNarrow + _wrapWidth) / 2);
            Break();
            if (_lines.size() == count && !_brokeWord) continue;
            tooNarrow = std::exchange(_wrapWidth, fits);
        }
        // The last try may have failed, so the lines are broken again at the width that worked.
        Break();
    }

    // Drops lines below the box, and letters beyond it, in favour of "…".
    void Shorten() {
        const size_t count = _lines.size();
        while (_box.Height > 0 && _lines.size() > 1 && TotalHeight() > _box.Height + tolerance) _lines.pop_back();
        for (Line& line : _lines) {
            const bool goesOn = &line == &_lines.back() && _lines.size() < count;
            if (goesOn || (_box.Width > 0 && line.Width > WidthLimit())) Cut(line);
        }
    }

    void Cut(Line& line) {
        if (_ellipsis.Glyphs.empty()) {
            TextSpan span = _spans[line.First < Count() ? static_cast<size_t>(At(line.First).Span) : 0];
            span.Text = "…";
            span.Object = {};
            _ellipsis = Shape({&span, 1});
            if (_ellipsis.Glyphs.empty()) return;
        }
        const float own = _ellipsis.Glyphs[0].Advance * _scale;
        float width = 0;
        for (size_t i = line.First; i < line.End; ++i) width += At(i).Advance * _scale;
        const auto tooWide = [&] { return _box.Width > 0 && width + own > WidthLimit(); };
        // Glyphs go from the end until the dots fit, no space precedes them and no character is
        // split. With glyphs 10 wide, dots of 12 and a box of 100, eight glyphs stay, since nine
        // would need 102.
        while (line.End > line.First && (tooWide() || At(line.End - 1).IsSpace || !StartsAfter(line.End)))
            width -= At(--line.End).Advance * _scale;
        line.Width = width + own;
        line.IsCut = true;
    }

    bool StartsAfter(size_t glyph) const { return glyph >= Count() || At(glyph).StartsCharacter; }

    void Place() {
        _layout._shrunk = _scale;
        _layout._width = Widest();
        _layout._height = TotalHeight();
        _layout._bytes = _text.Text.size();
        const float boxWidth = _box.Width > 0 ? _box.Width : _layout._width;
        const float boxHeight = _box.Height > 0 ? _box.Height : _layout._height;
        float top = Begin(_box.Vertical, boxHeight - _layout._height);
        for (const Line& line : _lines) {
            TextLayout::Line placed;
            placed.X = Begin(_box.Horizontal, boxWidth - line.Width);
            placed.Top = top;
            placed.Baseline = top + line.Tall.Above * _scale;
            placed.Width = line.Width;
            placed.Height = HeightOf(line);
            placed.From = line.First < Count() ? At(line.First).Byte : _text.Text.size();
            placed.To = line.End < Count() ? At(line.End).Byte : _text.Text.size();
            placed.FirstGlyph = _layout._glyphs.size();
            float pen = placed.X;
            for (size_t i = line.First; i < line.End; ++i) PlaceGlyph(At(i), placed, pen);
            if (line.IsCut) {
                ShapedGlyph dots = _ellipsis.Glyphs[0];
                // Shaped alone, the dots count their span as 0. Here they need the span of the
                // line's first glyph to get its style.
                dots.Span = line.First < Count() ? At(line.First).Span : 0;
                dots.Byte = placed.To;
                PlaceGlyph(dots, placed, pen);
            }
            placed.EndGlyph = _layout._glyphs.size();
            _layout._lines.push_back(placed);
            top += placed.Height + _box.LineGap;
        }
    }

    void PlaceGlyph(const ShapedGlyph& from, const TextLayout::Line& line, float& pen) {
        TextLayout::Glyph glyph;
        glyph.Face = from.Face;
        glyph.Index = from.Index;
        glyph.Span = from.Span;
        glyph.Byte = from.Byte;
        glyph.Pen = pen;
        glyph.Advance = from.Advance * _scale;
        glyph.X = pen + from.X * _scale;
        glyph.Y = line.Baseline + from.Y * _scale;
        pen += glyph.Advance;
        _layout._glyphs.push_back(glyph);
    }

    TextLayout& _layout;
    std::span<const TextSpan> _spans;
    const TextBox& _box;
    ShapedText _text, _ellipsis;
    std::vector<Height> _heights;   // of the spans
    std::vector<Line> _lines;
    float _scale = 1;
    // Reads _box, so it must stay declared after it.
    float _wrapWidth = WidthLimit();
    bool _brokeWord = false;
};

TextLayout::TextLayout(std::string_view text, const TextStyle& style, const TextBox& box)
    : TextLayout(std::vector<TextSpan>{{std::string(text), style}}, box) {}

TextLayout::TextLayout(std::span<const TextSpan> spans, const TextBox& box) {
    const auto lock = LockFonts();
    LineFiller(*this, spans, box).Fill();
    for (const TextSpan& span : spans) {
        _styles.push_back(span.Style);
        // Painting needs no knowledge of the shrinking, as the letter sizes already contain it.
        // Outline and shadow keep their measures.
        _styles.back().Size *= _shrunk;
    }
    const auto isObject = [](const TextSpan& span) { return span.Object.Draw != nullptr; };
    if (std::ranges::any_of(spans, isObject))
        std::ranges::transform(spans, std::back_inserter(_objects), &TextSpan::Object);
}

// Chooses the last line that starts at or before the byte. In "ab" followed by a line break, byte
// 2 is the end of the first line and byte 3 the start of the empty second one.
TextLayout::Caret TextLayout::CaretAt(size_t byte) const {
    if (_lines.empty()) return {};
    const auto after = std::find_if(_lines.begin() + 1, _lines.end(), [&](const Line& l) { return l.From > byte; });
    const Line& line = *std::prev(after);
    Caret caret{line.X, line.Top, line.Height};
    for (size_t i = line.FirstGlyph; i < line.EndGlyph && _glyphs[i].Byte < byte; ++i)
        caret.X = _glyphs[i].Pen + _glyphs[i].Advance;
    return caret;
}

// A position above or below the text counts for the first or last line. Within a line the nearer
// edge of a character wins: with characters from 0 to 10 and 10 to 20, x = 4 gives the first and x
// = 6 the second.
size_t TextLayout::ByteAt(float x, float y) const {
    if (_lines.empty()) return 0;
    const auto below = std::find_if(_lines.begin() + 1, _lines.end(), [&](const Line& l) { return l.Top > y; });
    const Line& line = *std::prev(below);
    for (size_t i = line.FirstGlyph; i < line.EndGlyph;) {
        // All glyphs of a character share its byte.
        size_t next = i;
        while (next < line.EndGlyph && _glyphs[next].Byte == _glyphs[i].Byte) ++next;
        const float end = _glyphs[next - 1].Pen + _glyphs[next - 1].Advance;
        if (x < (_glyphs[i].Pen + end) / 2) return _glyphs[i].Byte;
        // The line's end is the next line's first byte, where CaretAt() would show the caret one
        // line down, so the last character is returned instead.
        const bool endsLine = next == line.EndGlyph && &line != &_lines.back();
        if (endsLine) return _glyphs[i].Byte;
        i = next;
    }
    return line.To;
}

// Returns the exact scale once the text is at rest. While its scale is animated, the existing glyphs are reused if they
// are sharp enough, and a text that pops up from nothing starts with those of the usual scale.
float TextLayout::ChooseScale(const Canvas& canvas) const {
    const float exact = canvas.PixelsPerUnit();
    // Counted first: a layout that two texts share at different scales is never at rest, or they would repaint in turn.
    // Several texts of one frame count as one draw.
    const bool isNewFrame = std::exchange(_lastFrame, canvas.Frame()) != canvas.Frame();
    // With threads, the fifth frame in a row at one scale is at rest: the first sets the count to
    // 0 and the next four raise it to 4. Without threads each draw counts, and one repetition is
    // enough.
    if (!IsSameScale(std::exchange(_lastScale, exact), exact))
        _stillDraws = 0;
    else if (isNewFrame || !canvas.Threads())
        _stillDraws = std::min(_stillDraws + 1, stillDraws);
    if (_kept.Letters && IsSameScale(_kept.Scale, exact)) return _kept.Scale;
    if (canvas.LastFrame() == 0 || _stillDraws >= (canvas.Threads() ? stillDraws : 1)) return exact;
    const float moving = std::max(exact, canvas.UsualScale());
    if (_kept.Letters && (IsNearScale(_kept.Scale, exact) || IsNearScale(_kept.Scale, moving))) return _kept.Scale;
    return exact > 0 ? std::max(canvas.SteppedScale(), canvas.UsualScale()) : 0;
}

void TextLayout::Draw(Canvas& canvas, float x, float y) const {
    const float wanted = ChooseScale(canvas);
    if (!(wanted > 0)) return;
    // ChooseScale() returns the kept scale itself when the picture will do, so an exact comparison
    // is right.
    if (!_kept.Letters || _kept.Scale != wanted) {
        const auto paint = [&] {
            PaintedText painted = PaintLetters(*this, wanted);
            _kept = {MakeImage(std::move(painted.Letters)), wanted, painted.X, painted.Y};
        };
        if (DrawThreads* threads = canvas.Threads(); !threads)
            paint();
        else if (threads->PaintingMs < paintingMs)
            threads->PaintInFrame(paint);
        // Over the time limit an older picture is shown at its own resolution. Without one,
        // nothing is drawn this time, objects included.
        if (!_kept.Letters) return;
    }
    // The kept scale may differ from the wanted one, and the pixels were made for it: 200 of them
    // at scale 2 cover 100 units.
    const float scale = _kept.Scale;
    const Canvas::Scope scope(canvas);
    canvas.Move(x, y);
    if (_kept.Letters->Width() > 0)
        canvas.Draw(_kept.Letters, {static_cast<float>(_kept.X) / scale, static_cast<float>(_kept.Y) / scale,
                                    static_cast<float>(_kept.Letters->Width()) / scale,
                                    static_cast<float>(_kept.Letters->Height()) / scale});
    if (_objects.empty()) return;
    for (const Glyph& glyph : _glyphs) {
        const InlineObject& object = _objects[static_cast<size_t>(glyph.Span)];
        if (glyph.Face || !object.Draw) continue;
        const float height = object.Height * _shrunk;
        const float middle = glyph.Y - letterMiddle * StyleOf(glyph).Size;
        object.Draw(canvas, {glyph.Pen, middle - height / 2, glyph.Advance, height});
    }
}

}   // namespace engine
