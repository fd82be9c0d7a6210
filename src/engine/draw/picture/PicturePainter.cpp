/*
 * Turns a list of layers into one trimmed image. PaintPicture chooses a margin, makes a target
 * that is larger by it on all sides, has a LayerPainter add each layer in order, and Trimmed cuts
 * away what stayed clear. Sizes arrive in units and are multiplied by the pixels per unit; a layer
 * then works in the coordinates of its window, the part of the target that it may touch. Overhang
 * sets the size of the windows and, for pictures that aren't clipped, that of the margin, so an
 * effect which reaches further than Overhang says is cut off.
 */
#include "engine/draw/picture/PicturePainter.h"

#include "engine/draw/Canvas.h"
#include "engine/draw/picture/Picture.h"
#include "engine/draw/picture/PictureLayer.h"
#include "engine/draw/pixel/Coverage.h"
#include "engine/draw/text/FontFace.h"
#include "engine/draw/text/TextPainter.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace engine {
namespace {

int NearestPixel(float value) { return static_cast<int>(std::lround(value)); }

// How far a layer may reach out of its own area, in units.
float Overhang(const PictureLayer& layer, float width, float height) {
    float reach = layer.Outline.Width;
    // Shadows start from the outlined shape, so the outline counts in. With an outline of 2, a
    // shadow at X 3, Y 4 and a blur of 5 the reach is 2 + 4 + 10 = 16. The widest shadow decides;
    // they don't add up.
    for (const SoftEdge& edge : layer.Shadows)
        reach = std::max(reach, layer.Outline.Width + std::max(std::abs(edge.X), std::abs(edge.Y)) + 2 * edge.Blur);
    if (layer.Other) reach += layer.Other->Overhang(width, height);
    // Enough for any angle: a turned area stays within the circle through its corners. For 30 by
    // 40 the diagonal is 50, so it can reach (50 - 30) / 2 = 10 beyond its longer sides.
    if (layer.Turn != 0) reach += (std::hypot(width, height) - std::min(width, height)) / 2;
    if (layer.Form == PictureLayer::Kind::Text)
        reach += layer.Style.OutlineWidth + layer.Style.Size * 0.3f + 2 * layer.Style.ShadowBlur;
    return reach;
}

// Returns a layer's rectangle in units.
Rect AreaOf(const PictureLayer& layer, float width, float height) {
    // The insets for right and bottom are measured from those edges. Negative insets let a layer
    // reach out of the picture, and insets that overlap give a size of 0, which Paint skips.
    const float left = layer.Inset[0].Of(width), top = layer.Inset[1].Of(height);
    return {left, top, std::max(width - layer.Inset[2].Of(width) - left, 0.f),
            std::max(height - layer.Inset[3].Of(height) - top, 0.f)};
}

bool IsOpaque(const Gradient& fill) {
    return !fill.Colors.empty() && std::ranges::all_of(fill.Colors, [](Color color) { return color.A == 255; });
}

// An outlined border around nothing gets its outline on both sides and stays hollow.
bool IsRing(const PictureLayer& layer) {
    // A layer without fill colours counts as well, since all_of holds for an empty list.
    return layer.Border.Width > 0 && layer.Outline.Width > 0 &&
           std::ranges::all_of(layer.Fill.Colors, [](Color color) { return color.A == 0; });
}

// Paints one layer into the target. It keeps references to both, so it must not outlive them;
// PaintPicture makes one for each layer and drops it at once.
class LayerPainter {
public:
    // The picture's own area lies `margin` pixels inside of the target.
    LayerPainter(Pixels& target, const PictureLayer& layer, const Rect& area, float scale, int margin)
        : _target(target), _layer(layer), _scale(scale) {
        const float left = area.X * scale + static_cast<float>(margin),
                    top = area.Y * scale + static_cast<float>(margin);
        // The 2 extra pixels leave room for soft edges and for positions that are rounded to whole
        // pixels.
        const float around = Overhang(layer, area.W, area.H) * scale + 2;
        const auto down = [](float value) { return static_cast<int>(std::floor(value)); };
        // Cut to the target, so coverages and sheets are no larger than what can be seen. Left and
        // top round down, and right and bottom get 1 more because they are exclusive.
        _window = Common({0, 0, target.Width(), target.Height()},
                         {down(left - around), down(top - around), down(left + area.W * scale + around) + 1,
                          down(top + area.H * scale + around) + 1});
        // Needs the finished window. With an area at X 10, a scale of 2, a margin of 5 and no
        // overhang, left is 25, the window starts at 23 and the area at 2 within it.
        _area = {left - static_cast<float>(_window.Left), top - static_cast<float>(_window.Top), area.W * scale,
                 area.H * scale};
    }

    void Paint() {
        if (_area.W < 0.5f || _area.H < 0.5f || _window.IsEmpty()) return;
        switch (_layer.Form) {
            case PictureLayer::Kind::Glyph:
                return PaintImage(Glyph());
            case PictureLayer::Kind::Text:
                return PaintImage(Letters());
            case PictureLayer::Kind::Picture:
                return PaintImage(OtherPicture());
            default:
                return PaintShape();
        }
    }

private:
    Matrix Place() const {   // turned and mirrored around the middle of the area
        const float x = _area.X + _area.W / 2, y = _area.Y + _area.H / 2;
        // The rightmost matrix acts first: the middle moves to the origin, is mirrored, then
        // turned, and moves back. Mirroring after the turn would reverse its direction.
        return Matrix::Move(x, y) * Matrix::Turn(_layer.Turn) * Matrix::Scale(_layer.Mirrored ? -1.f : 1.f, 1) *
               Matrix::Move(-x, -y);
    }

    ShapePath Path() const {
        const auto scaled = [&](float units) { return units * _scale; };
        // Maps parts of the area to pixels of the window: (0, 0) becomes its top left corner and
        // (1, 1) its bottom right one.
        const Matrix fill = Matrix::Move(_area.X, _area.Y) * Matrix::Scale(_area.W, _area.H);
        switch (_layer.Form) {
            case PictureLayer::Kind::Oval:
                return ShapePath::Oval(_area);
            case PictureLayer::Kind::Star:
                return ShapePath::Star(_area, _layer.Count, _layer.InnerReach, scaled(_layer.Radii[0]));
            case PictureLayer::Kind::Rays:
                return ShapePath::Rays(_area, _layer.Count);
            case PictureLayer::Kind::Path: {
                ShapePath path = _layer.Path;
                path.Apply(fill);
                return path;
            }
            case PictureLayer::Kind::Polygon: {
                // The corners are mapped before they are rounded, so the radius is in pixels and
                // isn't stretched along with an area that is wider than high.
                std::vector<ShapePath::Point> corners;
                for (const ShapePath::Point& p : _layer.Points)
                    corners.push_back({fill.MapX(p.X, p.Y), fill.MapY(p.X, p.Y)});
                return ShapePath::Polygon(corners, scaled(_layer.Radii[0]));
            }
            default: {
                std::array<float, 4> radii;
                std::transform(_layer.Radii.begin(), _layer.Radii.end(), radii.begin(), scaled);
                return ShapePath::Box(_area, radii);
            }
        }
    }

    // Paints from back to front: shadows, outline, border, filling, inner light and shade. The
    // outline is painted as the whole enlarged shape, and what follows covers its middle.
    void PaintShape() {
        ShapePath path = Path();
        path.Apply(Place());
        const int width = _window.Width(), height = _window.Height();
        const float stroke = _layer.StrokeWidth * _scale;
        Coverage shape = stroke > 0 ? path.Along(width, height, stroke, true) : path.Inside(width, height);

        Coverage whole = shape;
        // Half of a line along the edge lies on each side of it, hence the factor 2. At scale 1, a
        // border of 3 and an outline of 2 keep the 5 pixels inside of the edge, and the Join below
        // adds 2 outside. The border then covers the outer 3 of those 5, which leaves 2 pixels of
        // outline on either side of it.
        if (IsRing(_layer))
            whole.Keep(path.Along(width, height, (_layer.Border.Width + _layer.Outline.Width) * _scale * 2), 0, 0);
        // An open line is widened instead: a stroke of 4 with an outline of 2 becomes a line of 8,
        // which shows 2 on each side.
        if (_layer.Outline.Width > 0)
            whole.Join(path.Along(width, height, stroke + _layer.Outline.Width * _scale * 2, stroke > 0), 0, 0);
        PaintShadows(whole);
        if (_layer.Outline.Width > 0) PaintGradient(whole, _layer.Outline.Fill, {});
        if (_layer.Border.Width > 0) {
            const Coverage line = path.Along(width, height, _layer.Border.Width * _scale * 2);
            Coverage border = shape;   // below an opaque filling it is whole, which leaves no seam between them
            if (!IsOpaque(_layer.Fill)) border.Keep(line, 0, 0);
            PaintGradient(border, _layer.Border.Fill, {});
            // Takes the border out of the shape, so that the filling and the inner light and shade
            // begin where the border ends.
            shape.Keep(line, 0, 0, true);
        }
        PaintGradient(shape, _layer.Fill, _layer.Texture);
        PaintInner(shape);
    }

    // A coloured picture gets the same surroundings as a shape.
    void PaintImage(const Pixels& image) {
        // From here on the opacity of the image stands in for a path. The image has the size of
        // the window, so both share their coordinates.
        const Coverage shape = Coverage::OpacityOf(image);
        Coverage whole = shape;
        whole.Grow(_layer.Outline.Width * _scale);
        PaintShadows(whole);
        if (_layer.Outline.Width > 0) PaintGradient(whole, _layer.Outline.Fill, {});
        // The image gets the layer's alpha here, while shadows, outline and inner edges get it in
        // PaintPlain and PaintGradient. An alpha of 0.5 becomes 128 of 255.
        Put(_target, image, _window.Left, _window.Top, static_cast<uint8_t>(NearestPixel(_layer.Alpha * 255)));
        PaintInner(shape);
    }

    void PaintShadows(const Coverage& shape) {
        for (const SoftEdge& edge : _layer.Shadows) {
            // Each shadow blurs a copy of its own, so the shape stays sharp for the next one.
            // Later shadows lie over earlier ones.
            Coverage shadow = shape;
            shadow.Blur(edge.Blur * _scale);
            PaintPlain(shadow, NearestPixel(edge.X * _scale), NearestPixel(edge.Y * _scale), edge.Tone);
        }
    }

    void PaintInner(const Coverage& shape) {
        for (const SoftEdge& edge : _layer.Inner) {
            Coverage moved = shape;
            moved.Blur(edge.Blur * _scale);
            Coverage rest = shape;
            // Keeps the part of the shape that its moved and blurred copy doesn't cover. With Y 4
            // and no blur the copy sits 4 pixels lower, which leaves a strip of 4 pixels along the
            // upper edge.
            rest.Keep(moved, NearestPixel(edge.X * _scale), NearestPixel(edge.Y * _scale), true);
            PaintPlain(rest, 0, 0, edge.Tone);
        }
    }

    void PaintPlain(const Coverage& shape, int x, int y, Color color) {
        engine::Paint(_target, _window.Left + x, _window.Top + y, shape, Plain(color.Faded(_layer.Alpha)));
    }

    void PaintGradient(const Coverage& shape, const Gradient& gradient, const Grain& grain) {
        // A gradient without colours paints nothing, so a layer can have just a border or just
        // shadows.
        if (gradient.Colors.empty()) return;
        // The lengths of the grain grow with the scale, its strength doesn't. Fill, border and
        // outline all stretch over the same area, which is passed without the layer's turn.
        GradientFill fill(gradient, _layer.Alpha, {grain.Strength, grain.Length * _scale, grain.Height * _scale},
                          _area);
        engine::Paint(_target, _window.Left, _window.Top, shape,
                      [&](int x, int y, std::span<uint32_t> row) { fill.FillRow(x, y, row); });
    }

    // An image in the middle of the area, on a sheet as large as the window.
    Pixels Placed(const ImagePtr& image, float x, float y) const {
        Canvas sheet(_window.Width(), _window.Height());
        sheet.Begin(Transparent);
        // The transform must be set before drawing. X and Y are therefore the position that the
        // image would have without turn and mirroring.
        sheet.Apply(Place());
        sheet.Tint(_layer.Tint);
        if (_layer.Grey) sheet.Grey();
        sheet.Draw(image, x, y);
        sheet.Finish();
        return sheet.Result();
    }
    Pixels Centered(const Pixels& image) const {
        const float x = _area.X + (_area.W - static_cast<float>(image.Width())) / 2,
                    y = _area.Y + (_area.H - static_cast<float>(image.Height())) / 2;
        // Whole pixels keep an unturned image from being sampled between its own pixels, which
        // would soften it.
        return Placed(MakeImage(image), std::round(x), std::round(y));
    }

    Pixels Glyph() const {
        const TextLayout layout(_layer.Letters, _layer.Style);
        const auto glyphs = layout.Glyphs();
        // Without a glyph or a face the layer yields an empty sheet, still as large as the window
        // because PaintImage places it by the window's corner.
        if (glyphs.empty() || !glyphs[0].Face) return Pixels(_window.Width(), _window.Height());
        // A glyph without colours of its own is painted as text, in the layer's text style.
        if (!glyphs[0].Face->IsColored()) return Letters();
        // As large as the area allows.
        const auto original = glyphs[0].Face->OriginalOf(glyphs[0].Index);
        const auto width = static_cast<float>(original->Colors.Width()),
                   height = static_cast<float>(original->Colors.Height());
        // Must stay ahead of the division by width and height below.
        if (original->Colors.IsEmpty()) return Pixels(_window.Width(), _window.Height());
        // The smaller ratio keeps the proportions: an original of 100 by 200 in an area of 100 by
        // 50 gets min(1, 0.25) and becomes 25 by 50. At least 1 pixel remains in each direction,
        // even where rounding gives 0.
        const float scale = std::min(_area.W / width, _area.H / height);
        return Centered(original->Colors.Resized(std::max(NearestPixel(width * scale), 1),
                                                 std::max(NearestPixel(height * scale), 1)));
    }

    Pixels Letters() const {
        // The box is in units, because PaintLetters is given the scale separately. The offset it
        // returns with the letters is in pixels and is added after rounding.
        const TextBox box{_area.W / _scale, _area.H / _scale, false, true, false, Align::Middle, Align::Middle, 0};
        PaintedText text = PaintLetters(TextLayout(_layer.Letters, _layer.Style, box), _scale);
        return Placed(MakeImage(text.Letters), std::round(_area.X) + static_cast<float>(text.X),
                      std::round(_area.Y) + static_cast<float>(text.Y));
    }

    Pixels OtherPicture() const {
        // A layer of this kind must have its Other set.
        const Picture& other = *_layer.Other;
        float width = _area.W / _scale, height = _area.H / _scale;
        if (other.Form() == Picture::Kind::Plain) {   // as large as the area allows
            // A plain picture of 50 by 50 in an area of 200 by 100 gets a fit of min(4, 2) = 2, so
            // it becomes 100 by 100 with 50 units free on either side. A panel skips this and is
            // made for the whole area.
            const float fit = std::min(width / other.Width(), height / other.Height());
            width = other.Width() * fit, height = other.Height() * fit;
        }
        const float x = _area.X + (_area.W - width * _scale) / 2, y = _area.Y + (_area.H - height * _scale) / 2;
        Picture::Made made = other.Make(width, height, _scale);
        // The made image may start left of or above its area because of its shadows; its offset
        // puts the area itself in place.
        return Placed(made.Content, std::round(x) + static_cast<float>(made.X),
                      std::round(y) + static_cast<float>(made.Y));
    }

    Pixels& _target;
    const PictureLayer& _layer;
    float _scale;
    PixelRect _window;   // what the layer may touch of the target
    Rect _area;          // in pixels of the window
};

// Returns how far the area reaches out of the picture, in units.
float Outside(const Rect& area, float width, float height) {
    // Negative when the area lies inside on all sides: 3 units away from each edge gives -3, and
    // OverhangOf then lets effects of up to 3 units go without extra margin.
    return std::max({-area.X, -area.Y, area.Right() - width, area.Bottom() - height});
}

// Returns how much of what is cut off must be painted all the same, in units: otherwise the cut would look like the
// edge of a shape, with light and shade along it.
float HiddenMargin(std::span<const PictureLayer> layers, float width, float height) {
    float margin = 0;
    for (const PictureLayer& layer : layers)
        for (const SoftEdge& edge : layer.Inner)
            margin = std::max(margin, std::min(std::max(std::abs(edge.X), std::abs(edge.Y)) + 2 * edge.Blur,
                                               Outside(AreaOf(layer, width, height), width, height)));
    return margin;
}

// Without the clear rows and columns around it. A clipped picture also loses its margin.
PaintedPicture Trimmed(const Pixels& pixels, int margin, bool clipped) {
    const int cut = clipped ? margin : 0;
    // The bounds start inside out, so if no pixel is found left stays at or above right and the
    // result is an empty picture.
    int left = pixels.Width(), top = pixels.Height(), right = 0, bottom = 0;
    for (int y = cut; y < pixels.Height() - cut; ++y) {
        const uint32_t* row = pixels.Row(y);
        for (int x = cut; x < pixels.Width() - cut; ++x) {
            if (row[x] == 0) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            // Rows are visited from top to bottom, so the last one with a hit is the lowest.
            bottom = y + 1;
        }
    }
    if (left >= right) return {};
    // The offset is counted from the picture's area, not from the target. With a margin of 10 and
    // the first painted column at 7, X is -3.
    PaintedPicture result{Pixels(right - left, bottom - top), left - margin, top - margin};
    for (int y = top; y < bottom; ++y)
        std::copy(pixels.Row(y) + left, pixels.Row(y) + right, result.Content.Row(y - top));
    return result;
}

}   // namespace

float OverhangOf(std::span<const PictureLayer> layers, float width, float height) {
    float reach = 0;
    for (const PictureLayer& layer : layers) {
        const Rect area = AreaOf(layer, width, height);
        reach = std::max(reach, Outside(area, width, height) + Overhang(layer, area.W, area.H));
    }
    return reach;
}

double EstimatePaintingMs(std::span<const PictureLayer> layers, float width, float height, float pixelsPerUnit) {
    // Clearing, trimming and copying the image, often in memory that is fresh from the system.
    double ms = width * height * pixelsPerUnit * pixelsPerUnit * 1e-5;
    // A plain box of 100 by 100 units at 1 pixel per unit takes one pass and adds 0.02 + 10000 *
    // 2e-6 = 0.04 ms to the 0.1 ms of the image. Glyphs and text count 8 more passes, so the same
    // area adds 0.3 + 0.18 = 0.48 ms.
    for (const PictureLayer& layer : layers) {
        const Rect area = AreaOf(layer, width, height);
        const float around = 2 * Overhang(layer, area.W, area.H);
        const double pixels = (area.W + around) * (area.H + around) * pixelsPerUnit * pixelsPerUnit;
        const bool isGlyph = layer.Form == PictureLayer::Kind::Glyph || layer.Form == PictureLayer::Kind::Text;
        const size_t passes = 1 + layer.Shadows.size() + layer.Inner.size() + (layer.Outline.Width > 0) +
                              (layer.Border.Width > 0) + (layer.Texture.Strength != 0 ? 2 : 0) + (isGlyph ? 8 : 0);
        ms += (isGlyph ? 0.3 : 0.02) + pixels * static_cast<double>(passes) * 2e-6;
        if (layer.Other) ms += layer.Other->PaintingMs(area.W, area.H, pixelsPerUnit);
    }
    return ms;
}

PaintedPicture PaintPicture(std::span<const PictureLayer> layers, float width, float height, float pixelsPerUnit,
                            bool clipped) {
    // A clipped picture needs just the hidden strip for its inner edges, which Trimmed removes
    // again. Others get their full overhang and 1 unit to spare.
    const float reach = clipped ? HiddenMargin(layers, width, height) : OverhangOf(layers, width, height) + 1;
    // Rounded up to whole pixels, so the picture's corner lies on a pixel corner. 50 units at 2
    // pixels per unit with a reach of 3 give a margin of 6 and a target 112 pixels wide.
    const int margin = static_cast<int>(std::ceil(reach * pixelsPerUnit));
    Pixels target(NearestPixel(width * pixelsPerUnit) + 2 * margin, NearestPixel(height * pixelsPerUnit) + 2 * margin);
    for (const PictureLayer& layer : layers)
        LayerPainter(target, layer, AreaOf(layer, width, height), pixelsPerUnit, margin).Paint();
    return Trimmed(target, margin, clipped);
}

}   // namespace engine
