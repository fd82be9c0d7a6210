/*
 * Joins spans into one text and turns it into glyphs with advances, byte positions and marks for
 * line breaks. ShapingPass cuts the text into runs of one face and span, shapes them with
 * HarfBuzz, adds single glyphs for objects and line breaks, and then marks where ICU lets a line
 * end. Glyphs stay in the order of their bytes, which the marking relies on. The break iterators,
 * the HarfBuzz buffer and the word list are shared between calls, so calls must not overlap;
 * TextLayout shapes while it holds the font lock.
 */
#include "engine/draw/text/TextShaper.h"

#include "engine/draw/text/FontFace.h"

#include <hb.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utext.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <memory>

namespace engine {
namespace {

constexpr std::string_view objectPlace = "\uFFFC";   // the placeholder for an inline object

// Finds character boundaries and line-break opportunities, also in Thai and Chinese.
class Borders {
public:
    explicit Borders(UBreakIteratorType type) {
        UErrorCode error = U_ZERO_ERROR;
        _iterator = ubrk_open(type, "", nullptr, 0, &error);
    }
    ~Borders() {
        ubrk_close(_iterator);
        utext_close(_text);
    }
    Borders(const Borders&) = delete;
    Borders& operator=(const Borders&) = delete;

    // Calls function(byte) for every border after the start of the text, its end included.
    template <class Function>
    void Each(std::string_view text, Function function) {
        UErrorCode error = U_ZERO_ERROR;
        // ICU reads the text in place and reports borders as byte offsets into the UTF-8, so the
        // text must stay unchanged while the function runs.
        _text = utext_openUTF8(_text, text.data(), static_cast<int64_t>(text.size()), &error);
        ubrk_setUText(_iterator, _text, &error);
        // Without a working iterator the whole text counts as one piece.
        if (U_FAILURE(error)) return function(text.size());
        for (int32_t border = ubrk_next(_iterator); border != UBRK_DONE; border = ubrk_next(_iterator))
            function(static_cast<size_t>(border));
    }

private:
    UBreakIterator* _iterator = nullptr;
    UText* _text = nullptr;
};

std::span<const std::string_view> wholeWords;

// A line may break before and after an ideograph, but not before a mark. Both have three bytes, like a Thai letter.
void HideWholeWords(std::string& text) {
    constexpr std::string_view ideograph = "\u5B57", mark = "\u20DD";
    // Replacing three bytes by three keeps the byte positions valid for MarkBreaks(). A word of
    // four letters becomes an ideograph and three marks. Words must not be empty, and their length
    // must be a multiple of three.
    for (const std::string_view word : wholeWords)
        for (size_t at = 0; (at = text.find(word, at)) != std::string::npos; at += word.size())
            for (size_t i = 0; i < word.size(); i += mark.size()) text.replace(at + i, 3, i == 0 ? ideograph : mark);
}

// A stretch of text in one face and one style.
struct Run {
    // Bytes of the whole text. Face is null for an inline object or a line break.
    size_t From, To;
    FontFace* Face;
    int Span;
};

bool IsHan(char32_t character) {
    return u_hasBinaryProperty(static_cast<UChar32>(character), UCHAR_IDEOGRAPHIC) ||
           (character >= 0x3000 && character < 0x3100) || (character >= 0xff00 && character < 0xfff0);
}

// Empty text gives 0 and malformed bytes give U+FFFD, neither of which counts as Han.
char32_t FirstCharacter(std::string_view text) {
    int32_t i = 0;
    UChar32 character = 0;
    if (!text.empty()) U8_NEXT_OR_FFFD(text.data(), i, static_cast<int32_t>(text.size()), character);
    return static_cast<char32_t>(character);
}

// Quotes, dashes and dots that Western and Chinese texts share but draw differently.
bool IsSharedPunctuation(char32_t character) {
    return character == 0xb7 || (character >= 0x2014 && character <= 0x2026);
}

class ShapingPass {
public:
    explicit ShapingPass(std::span<const TextSpan> spans) : _spans(spans) {
        for (const TextSpan& span : spans) {
            const bool isObject = span.Object.Width > 0;
            _result.Text += isObject ? objectPlace : std::string_view(span.Text);
            _ends.push_back(_result.Text.size());
        }
    }

    ShapedText Finish() {
        FindRuns();
        for (const Run& run : _runs) {
            if (run.Face)
                ShapeRun(run);
            else
                AddWithoutFace(run);
        }
        MarkBreaks();
        return std::move(_result);
    }

private:
    void FindRuns() {
        static Borders characters(UBRK_CHARACTER);
        const std::string_view text = _result.Text;
        size_t from = 0;
        int span = 0;
        // Each character gets one face as a whole, so a letter and its marks are not split between
        // fonts. Empty spans are passed over: with ends at 2, 2 and 3, the character at byte 2
        // belongs to the third span.
        characters.Each(text, [&](size_t to) {
            // A character that crosses the end of a span belongs to the span where it begins.
            while (from >= _ends[static_cast<size_t>(span)]) ++span;
            AddToRuns({from, to, FaceFor(from, to, span), span});
            from = to;
        });
    }

    FontFace* FaceFor(size_t from, size_t to, int span) const {
        const TextSpan& source = _spans[static_cast<size_t>(span)];
        const std::string_view text = _result.Text, character = text.substr(from, to - from);
        if (source.Object.Width > 0 || character == "\n" || character == "\r\n" || character == "\r") return nullptr;
        const FontPtr& font = source.Style.Typeface ? source.Style.Typeface : FindFont();
        const bool isBold = source.Style.Bold;
        if (character.size() == 1) return &font->FirstFace(isBold);
        // Next to Chinese text these take the face of an ideograph, so that they match their
        // neighbours. Runs exist only after the first character, which ensures that there is one
        // to look back at.
        if (IsSharedPunctuation(FirstCharacter(character))) {
            const char32_t next = FirstCharacter(text.substr(to));
            const bool followsHan = !_runs.empty() && IsHan(LastCharacterBefore(from));
            if (followsHan || IsHan(next)) return &font->FaceFor("\u4e00", isBold);
        }
        return &font->FaceFor(character, isBold);
    }

    char32_t LastCharacterBefore(size_t byte) const {
        auto i = static_cast<int32_t>(byte);
        UChar32 character;
        U8_PREV_OR_FFFD(_result.Text.data(), 0, i, character);
        return static_cast<char32_t>(character);
    }

    void AddToRuns(const Run& run) {
        // Runs without a face are not merged, so each line break and object keeps a glyph of its
        // own.
        if (!_runs.empty() && run.Face && _runs.back().Face == run.Face && _runs.back().Span == run.Span)
            _runs.back().To = run.To;
        else
            _runs.push_back(run);
    }

    void AddWithoutFace(const Run& run) {
        ShapedGlyph glyph;
        glyph.Span = run.Span;
        glyph.Byte = run.From;
        glyph.Advance = _spans[static_cast<size_t>(run.Span)].Object.Width;
        // Only a line break ends up as a space without a face. MarkBreaks() and LineFiller
        // recognise it by that.
        glyph.IsSpace = !(glyph.Advance > 0);
        _result.Glyphs.push_back(glyph);
    }

    void ShapeRun(const Run& run) {
        const TextStyle& style = _spans[static_cast<size_t>(run.Span)].Style;
        if (!run.Face->Shaper()) return AddBoxes(run, style);
        static const std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer(hb_buffer_create(),
                                                                                       hb_buffer_destroy);
        hb_buffer_clear_contents(buffer.get());
        // The whole text is passed with the run as a part of it, so neighbouring letters serve as
        // context and clusters are bytes of the whole text.
        hb_buffer_add_utf8(buffer.get(), _result.Text.data(), static_cast<int>(_result.Text.size()),
                           static_cast<unsigned>(run.From), static_cast<int>(run.To - run.From));
        hb_buffer_guess_segment_properties(buffer.get());
        // Has to follow the guess, which may choose another direction. Left to right keeps the
        // clusters ascending.
        hb_buffer_set_direction(buffer.get(), HB_DIRECTION_LTR);
        hb_shape(run.Face->Shaper(), buffer.get(), nullptr, 0);

        unsigned count = 0;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer.get(), &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer.get(), &count);
        const float scale = style.Size / run.Face->UnitsPerSize();
        for (unsigned i = 0; i < count; ++i) {
            ShapedGlyph glyph;
            glyph.Face = run.Face;
            glyph.Index = infos[i].codepoint;
            glyph.Span = run.Span;
            glyph.Byte = infos[i].cluster;
            glyph.StartsCharacter = i == 0 || infos[i - 1].cluster != infos[i].cluster;
            const bool endsCharacter = i + 1 == count || infos[i + 1].cluster != infos[i].cluster;
            // The gap is added once per cluster, on its last glyph, so a letter with a separate
            // mark is not spaced twice.
            glyph.Advance = static_cast<float>(places[i].x_advance) * scale + (endsCharacter ? style.LetterGap : 0);
            glyph.X = static_cast<float>(places[i].x_offset) * scale;
            // HarfBuzz counts y upwards, the layout downwards.
            glyph.Y = -static_cast<float>(places[i].y_offset) * scale;
            glyph.IsSpace = u_isUWhiteSpace(
                static_cast<UChar32>(FirstCharacter(std::string_view(_result.Text).substr(glyph.Byte))));
            _result.Glyphs.push_back(glyph);
        }
    }

    // Without any font, boxes keep the text's space on the screen.
    void AddBoxes(const Run& run, const TextStyle& style) {
        for (size_t byte = run.From; byte < run.To; ++byte) {
            // Continuation bytes are skipped, so a character of three bytes gets one box.
            if (U8_IS_TRAIL(static_cast<uint8_t>(_result.Text[byte]))) continue;
            ShapedGlyph glyph;
            glyph.Face = run.Face;
            glyph.Span = run.Span;
            glyph.Byte = byte;
            glyph.Advance = style.Size * 0.6f + style.LetterGap;
            glyph.IsSpace = _result.Text[byte] == ' ';
            _result.Glyphs.push_back(glyph);
        }
    }

    void MarkBreaks() {
        static Borders lines(UBRK_LINE);
        std::string text = _result.Text;
        HideWholeWords(text);
        // Glyphs and borders both ascend, so one pass is enough. A border inside a cluster finds
        // no glyph with its byte and is dropped, and where several glyphs share a byte the first
        // gets the mark.
        auto glyph = _result.Glyphs.begin();
        lines.Each(text, [&](size_t byte) {
            while (glyph != _result.Glyphs.end() && glyph->Byte < byte) ++glyph;
            if (glyph != _result.Glyphs.end() && glyph->Byte == byte) glyph->Before = ShapedGlyph::Break::Allowed;
        });
        // Comes second to override an allowed break. A line break that ends the text has no glyph
        // after it, and LineFiller adds that empty line itself.
        for (size_t i = 1; i < _result.Glyphs.size(); ++i) {
            const ShapedGlyph& last = _result.Glyphs[i - 1];
            if (!last.Face && last.IsSpace) _result.Glyphs[i].Before = ShapedGlyph::Break::Forced;
        }
    }

    std::span<const TextSpan> _spans;
    std::vector<size_t> _ends;   // of the spans, in the whole text
    std::vector<Run> _runs;
    ShapedText _result;
};

}   // namespace

ShapedText Shape(std::span<const TextSpan> spans) { return ShapingPass(spans).Finish(); }

// Keeps only a view: the array and its strings must live as long as texts are shaped.
void KeepWordsWhole(std::span<const std::string_view> thaiWords) { wholeWords = thaiWords; }

}   // namespace engine
