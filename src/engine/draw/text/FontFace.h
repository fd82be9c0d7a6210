#pragma once

#include "engine/draw/pixel/Coverage.h"
#include "engine/draw/pixel/Pixels.h"

#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

// Pictures are painted on several threads, and the fonts, their caches and the shaper are shared. TextLayout,
// PaintLetters and the font look-ups take this lock themselves.
[[nodiscard]] std::unique_lock<std::recursive_mutex> LockFonts();

// One typeface in one file. Measures are for size 1 and don't depend on pixels.
class FontFace {
public:
    // "path" or "path#3" for the fourth face of a collection. Returns null when it can't be opened; that is logged
    // once. Without a path: a face that shows every character as an empty box.
    static FontFace* Open(const std::string& path);
    ~FontFace();

    bool Has(char32_t character) const;
    bool IsColored() const { return _isColored; }
    float Ascent() const { return _ascent; }
    float Descent() const { return _descent; }
    hb_font_t* Shaper() const { return _shaper; }   // null for the face of empty boxes
    float UnitsPerSize() const { return _unitsPerSize; }

    // A colour glyph in the one size in which the font has it; empty for other glyphs. Any thread may call it.
    struct Original {
        Pixels Colors;
        int Left = 0, Top = 0;
        float Size = 1;   // in pixels
    };
    std::shared_ptr<const Original> OriginalOf(unsigned glyph);

    // A glyph in pixels; Left and Top are the offset from its position on the baseline to the picture's corner.
    struct Drawn {
        Coverage Shape;   // of letters, or
        Pixels Colored;   // of colour glyphs
        int Left = 0, Top = 0;
    };
    // `quarter`: how many quarters of a pixel the glyph is moved to the right. `outline`: only the line around it, that
    // wide. The result is valid until the next call.
    const Drawn& Draw(unsigned glyph, float pixelSize, int quarter = 0, float outline = 0);

private:
    FontFace() = default;
    Drawn DrawLetter(unsigned glyph, float pixelSize, int quarter, float outline) const;
    Drawn DrawColored(unsigned glyph, float pixelSize);

    FT_FaceRec_* _face = nullptr;
    hb_font_t* _shaper = nullptr;
    bool _isColored = false;
    float _ascent = 1.07f, _descent = 0.29f, _unitsPerSize = 1;

    std::unordered_map<uint64_t, Drawn> _drawn;
    size_t _drawnBytes = 0;
    std::unordered_map<unsigned, std::shared_ptr<const Original>> _originals;
};

}   // namespace engine
