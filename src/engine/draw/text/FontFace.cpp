#include "engine/draw/text/FontFace.h"

#include "engine/core/Log.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include <hb-ot.h>
#include <hb.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <span>

namespace engine {
namespace {

constexpr size_t keptBytes = 8 << 20;   // of drawn glyphs, per face
constexpr size_t keptOriginals = 128;

struct Library {
    FT_Library Handle = nullptr;
    std::map<std::string, std::unique_ptr<FontFace>> Faces;

    Library() { FT_Init_FreeType(&Handle); }
    ~Library() {
        Faces.clear();
        FT_Done_FreeType(Handle);
    }
};

Library& TheLibrary() {
    static Library library;
    return library;
}

FT_Fixed Fixed(float value) { return static_cast<FT_Fixed>(std::lround(value * 64)); }

// Keeps the dot of a small letter a whole pixel above its stem.
void LiftDot(FT_Outline& letter) {
    if (letter.n_contours != 2) return;
    const std::span points(letter.points, static_cast<size_t>(letter.n_points));
    const size_t second = static_cast<size_t>(letter.contours[0]) + 1;
    std::span lower = points.first(second), upper = points.subspan(second);
    if (lower[0].y > upper[0].y) std::swap(lower, upper);
    const FT_Pos pixel = 64,
                 gap = std::ranges::min(upper, {}, &FT_Vector::y).y - std::ranges::max(lower, {}, &FT_Vector::y).y;
    if (gap >= 0 && gap < pixel)
        for (FT_Vector& point : upper) point.y += pixel - gap;
}

}   // namespace

std::unique_lock<std::recursive_mutex> LockFonts() {
    static std::recursive_mutex mutex;
    return std::unique_lock(mutex);
}

FontFace* FontFace::Open(const std::string& path) {
    const auto lock = LockFonts();
    Library& library = TheLibrary();
    const auto [entry, isNew] = library.Faces.try_emplace(path);
    if (!isNew) return entry->second.get();
    std::unique_ptr<FontFace> face(new FontFace);
    if (!path.empty()) {
        const size_t mark = path.rfind('#');
        const std::string file = path.substr(0, mark);
        int index = 0;
        if (mark != std::string::npos) std::from_chars(path.data() + mark + 1, path.data() + path.size(), index);
        if (FT_New_Face(library.Handle, file.c_str(), index, &face->_face) != 0) {
            Log(LogLevel::Warning, "font missing or unreadable: ", file);
            return nullptr;
        }
        hb_blob_t* const blob = hb_blob_create_from_file(file.c_str());
        hb_face_t* const shapes = hb_face_create(blob, static_cast<unsigned>(index));
        face->_shaper = hb_font_create(shapes);
        face->_unitsPerSize = static_cast<float>(hb_face_get_upem(shapes));
        hb_face_destroy(shapes);
        hb_blob_destroy(blob);
        face->_isColored = FT_HAS_COLOR(face->_face) && face->_face->num_fixed_sizes > 0;
        if (!face->_isColored) {
            face->_ascent = static_cast<float>(face->_face->ascender) / face->_unitsPerSize;
            face->_descent = -static_cast<float>(face->_face->descender) / face->_unitsPerSize;
        }
    }
    entry->second = std::move(face);
    return entry->second.get();
}

FontFace::~FontFace() {
    if (_shaper) hb_font_destroy(_shaper);
    if (_face) FT_Done_Face(_face);
}

bool FontFace::Has(char32_t character) const { return _face && FT_Get_Char_Index(_face, character) != 0; }

const FontFace::Drawn& FontFace::Draw(unsigned glyph, float pixelSize, int quarter, float outline) {
    const auto part = [](float value, int bits) {
        return static_cast<uint64_t>(std::clamp<long>(std::lround(value * 16), 0, (1 << bits) - 1));
    };
    const uint64_t key =
        uint64_t{glyph} << 40 | part(pixelSize, 20) << 20 | part(outline, 14) << 6 | static_cast<uint64_t>(quarter);
    if (const auto found = _drawn.find(key); found != _drawn.end()) return found->second;
    if (_drawnBytes > keptBytes) {
        _drawn.clear();
        _drawnBytes = 0;
    }
    Drawn drawn;
    if (_face) drawn = _isColored ? DrawColored(glyph, pixelSize) : DrawLetter(glyph, pixelSize, quarter, outline);
    _drawnBytes += static_cast<size_t>(drawn.Shape.Width() * drawn.Shape.Height() +
                                       drawn.Colored.Width() * drawn.Colored.Height() * 4) +
                   sizeof(Drawn);
    return _drawn[key] = std::move(drawn);
}

FontFace::Drawn FontFace::DrawLetter(unsigned index, float pixelSize, int quarter, float outline) const {
    Drawn drawn;
    // Small letters get their heights fitted to whole pixels, which keeps them crisp.
    const FT_Int32 fitting = pixelSize < 30 && outline == 0 ? FT_LOAD_TARGET_LIGHT : FT_LOAD_NO_HINTING;
    if (FT_Set_Char_Size(_face, 0, Fixed(pixelSize), 72, 72) != 0 ||
        FT_Load_Glyph(_face, index, FT_LOAD_NO_BITMAP | fitting) != 0)
        return drawn;
    for (const char dotted : {'i', 'j'})
        if (index == FT_Get_Char_Index(_face, static_cast<FT_ULong>(dotted))) LiftDot(_face->glyph->outline);
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(_face->glyph, &glyph) != 0) return drawn;
    if (outline > 0) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(TheLibrary().Handle, &stroker);
        FT_Stroker_Set(stroker, Fixed(outline), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_Stroke(&glyph, stroker, true);
        FT_Stroker_Done(stroker);
    }
    FT_Vector shift{quarter * 16, 0};
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &shift, true) == 0) {
        const auto* const picture = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const FT_Bitmap& bitmap = picture->bitmap;
        drawn.Left = picture->left;
        drawn.Top = -picture->top;
        drawn.Shape = Coverage(static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows));
        for (int y = 0; y < drawn.Shape.Height(); ++y)
            std::copy_n(bitmap.buffer + ptrdiff_t{y} * bitmap.pitch, bitmap.width, drawn.Shape.Row(y));
    }
    FT_Done_Glyph(glyph);
    return drawn;
}

std::shared_ptr<const FontFace::Original> FontFace::OriginalOf(unsigned index) {
    const auto lock = LockFonts();
    if (const auto found = _originals.find(index); found != _originals.end()) return found->second;
    if (!_isColored || FT_Select_Size(_face, 0) != 0 || FT_Load_Glyph(_face, index, FT_LOAD_COLOR) != 0 ||
        _face->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA)
        return std::make_shared<Original>();
    const FT_Bitmap& bitmap = _face->glyph->bitmap;
    Pixels whole(static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows));
    for (int y = 0; y < whole.Height(); ++y) {
        const unsigned char* from = bitmap.buffer + ptrdiff_t{y} * bitmap.pitch;
        for (int x = 0; x < whole.Width(); ++x, from += 4)
            whole.Row(y)[x] = uint32_t{from[3]} << 24 | uint32_t{from[2]} << 16 | uint32_t{from[1]} << 8 | from[0];
    }
    if (_originals.size() >= keptOriginals) _originals.clear();
    return _originals[index] = std::make_shared<Original>(Original{std::move(whole), _face->glyph->bitmap_left,
                                                                   -_face->glyph->bitmap_top,
                                                                   static_cast<float>(_face->size->metrics.y_ppem)});
}

FontFace::Drawn FontFace::DrawColored(unsigned index, float pixelSize) {
    const auto original = OriginalOf(index);
    const Pixels& whole = original->Colors;
    if (whole.IsEmpty()) return {};
    const float scale = pixelSize / original->Size;
    const auto scaled = [&](int value) { return static_cast<int>(std::lround(static_cast<float>(value) * scale)); };
    return {{},
            whole.Resized(std::max(scaled(whole.Width()), 1), std::max(scaled(whole.Height()), 1)),
            scaled(original->Left),
            scaled(original->Top)};
}

}   // namespace engine
