/*
 * Paints a picture's layers into one image with room around it for shadows and outlines, then cuts
 * off the clear rim. PaintPicture estimates that room, and one LayerPainter per layer paints onto
 * the same target, so later layers cover earlier ones. Shapes become paths and then coverage that
 * is filled with gradients; glyphs, letters and other pictures are first drawn on a sheet of the
 * target's size and take their outline and shadows from its opacity. Sizes come in units and are
 * multiplied by the scale, while a layer's area is already in pixels.
 */
#include "engine/draw/PicturePainter.h"

#include "engine/draw/Canvas.h"
#include "engine/draw/Coverage.h"
#include "engine/draw/FontFace.h"
#include "engine/draw/Picture.h"
#include "engine/draw/PictureLayer.h"
#include "engine/draw/TextPainter.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace engine {
namespace {

int Whole(float value) { return static_cast<int>(std::lround(value)); }

// Colours along a gradient, finer than a screen shows them: the rest is spread over neighbouring pixels, so that no
// bands appear.
class ColorRamp {
public:
    // Needs at least one colour, as size() - 1 would wrap around; PaintGradient returns before
    // that. With three colours, step 0 is the first, step 1023 the last, and those around 511 are
    // close to the middle one.
    explicit ColorRamp(const Gradient& gradient) {
        for (int i = 0; i < kSteps; ++i) {
            const float at = static_cast<float>(i) / (kSteps - 1) * static_cast<float>(gradient.Colors.size() - 1);
            const size_t left = std::min(static_cast<size_t>(at), gradient.Colors.size() - 1),
                         right = std::min(left + 1, gradient.Colors.size() - 1);
            const float share = at - static_cast<float>(left);
            const Parts a = Split(gradient.Colors[left]), b = Split(gradient.Colors[right]);
            for (size_t part = 0; part < 4; ++part)
                _steps[static_cast<size_t>(i)][part] = a[part] + (b[part] - a[part]) * share;
        }
    }

    uint32_t At(float place, float light, int x, int y) const {
        static constexpr float kSpread[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
        // From 1/32 to 31/32, so cutting off the fraction rounds up in proportion: a tone of
        // 100.25 becomes 101 at 4 of 16 neighbouring pixels and 100 at the rest.
        const float spread = (kSpread[y & 3][x & 3] + 0.5f) / 16;
        const Parts& parts = _steps[static_cast<size_t>(std::clamp(place, 0.f, 1.f) * (kSteps - 1) + 0.5f)];
        const auto alpha = static_cast<uint32_t>(parts[3] + 0.5f);
        uint32_t value = alpha << 24;
        for (size_t part = 0; part < 3; ++part) {
            const auto tone = static_cast<uint32_t>(parts[part] * light + spread);
            // Light above 1 could lift a premultiplied tone over its opacity, which isn't a valid
            // colour, so it is capped.
            value |= std::min(tone, alpha) << part * 8;
        }
        return value;
    }

private:
    using Parts = std::array<float, 4>;   // blue, green, red, opacity; premultiplied
    static constexpr int kSteps = 1024;

    // Colours are mixed premultiplied, so a clear neighbour adds no tint of its own: 200 at
    // opacity 128 counts as about 100.
    static Parts Split(Color c) {
        const float alpha = static_cast<float>(c.A) / 255;
        return {static_cast<float>(c.B) * alpha, static_cast<float>(c.G) * alpha, static_cast<float>(c.R) * alpha,
                static_cast<float>(c.A)};
    }

    std::array<Parts, kSteps> _steps;
};

float Random(int x, int y) {   // -1 to 1, always the same for the same place
    uint32_t value = static_cast<uint32_t>(x) * 0x8da6b343u ^ static_cast<uint32_t>(y) * 0xd8163841u;
    value = (value ^ value >> 15) * 0x2c1b3c6du;
    value = (value ^ value >> 12) * 0x297a2d39u;
    return static_cast<float>(value >> 8) / 8388608.f - 1;
}

// Blends the random values at the four whole places around the point. The easing flattens out at
// both ends (0.25 becomes about 0.16), so no creases show where cells meet.
float SmoothNoise(float x, float y) {
    const float left = std::floor(x), top = std::floor(y);
    const auto eased = [](float t) { return t * t * (3 - 2 * t); };
    const float right = eased(x - left), down = eased(y - top);
    const int column = static_cast<int>(left), row = static_cast<int>(top);
    const auto mix = [](float a, float b, float share) { return a + (b - a) * share; };
    return mix(mix(Random(column, row), Random(column + 1, row), right),
               mix(Random(column, row + 1), Random(column + 1, row + 1), right), down);
}

// Lighter and darker places: large spots with smaller ones in them.
float LightAt(const Grain& grain, float x, float y) {
    if (grain.Strength == 0) return 1;
    const float u = x / grain.Length, v = y / grain.Height;
    // The weights add up to 1, so a strength of 0.2 keeps the light between 0.8 and 1.2. The
    // shifts by 17 and 5 stop both patterns from sharing their value at the corner.
    return 1 + grain.Strength * (0.6f * SmoothNoise(u, v) + 0.4f * SmoothNoise(u * 2.3f + 17, v * 2.3f + 5));
}

class LayerPainter {
public:
    // The area lies `margin` pixels inside of the target.
    LayerPainter(Pixels& target, const PictureLayer& layer, float width, float height, float scale, int margin)
        : _target(target), _layer(layer), _scale(scale) {
        // With scale 2, margin 5 and insets of 10, a width of 100 gives X = 25 and W = 160. Insets
        // that cross leave a size of 0, not a negative one.
        const float left = layer.Inset[0].Of(width), top = layer.Inset[1].Of(height);
        const float right = width - layer.Inset[2].Of(width), bottom = height - layer.Inset[3].Of(height);
        const float around = static_cast<float>(margin);
        _area = {around + left * scale, around + top * scale, std::max(right - left, 0.f) * scale,
                 std::max(bottom - top, 0.f) * scale};
    }

    void Paint() {
        // PaintGradient divides by the area's size, so a layer thinner than half a pixel is left
        // out altogether, shadows included.
        if (_area.W < 0.5f || _area.H < 0.5f) return;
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
        // Read from right to left: the middle goes to the origin, the layer is mirrored, turned
        // and brought back. Mirroring comes first, so a mirrored layer still turns clockwise.
        return Matrix::Move(x, y) * Matrix::Turn(_layer.Turn) * Matrix::Scale(_layer.Mirrored ? -1.f : 1.f, 1) *
               Matrix::Move(-x, -y);
    }

    ShapePath Path() const {
        const auto scaled = [&](float units) { return units * _scale; };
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
                std::vector<ShapePath::Point> corners;
                // Corners are placed before they are rounded, so the rounding isn't stretched in
                // an area that isn't square.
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

    void PaintShape() {
        ShapePath path = Path();
        // The turn applies to the path but not to _area, by which PaintGradient measures, so
        // gradients keep their direction on a turned shape.
        path.Apply(Place());
        const int width = _target.Width(), height = _target.Height();
        Coverage shape = path.Inside(width, height);

        Coverage whole = shape;
        // A line along the edge lies half inside and half outside, hence the doubled width: 3
        // units at scale 2 need a line of 12 pixels to reach 6 outwards.
        if (_layer.Outline.Width > 0) whole.Join(path.Along(width, height, _layer.Outline.Width * _scale * 2), 0, 0);
        PaintShadows(whole);
        if (_layer.Outline.Width > 0) PaintGradient(whole, _layer.Outline.Fill, {});
        if (_layer.Border.Width > 0) {
            // The border's colour fills the whole shape, then the line's inner half is taken out,
            // so the fill and the inner shade below cover what lies within the border.
            PaintGradient(shape, _layer.Border.Fill, {});
            shape.Keep(path.Along(width, height, _layer.Border.Width * _scale * 2), 0, 0, true);
        }
        PaintGradient(shape, _layer.Fill, _layer.Texture);
        PaintInner(shape);
    }

    // A coloured picture gets the same surroundings as a shape.
    void PaintImage(const Pixels& image) {
        const Coverage shape = Coverage::OpacityOf(image);
        Coverage whole = shape;
        whole.Grow(_layer.Outline.Width * _scale);
        PaintShadows(whole);
        if (_layer.Outline.Width > 0) PaintGradient(whole, _layer.Outline.Fill, {});
        Put(_target, image, 0, 0, static_cast<uint8_t>(Whole(_layer.Alpha * 255)));
        PaintInner(shape);
    }

    void PaintShadows(const Coverage& shape) {
        for (const SoftEdge& edge : _layer.Shadows) {
            Coverage shadow = shape;
            shadow.Blur(edge.Blur * _scale);
            PaintPlain(shadow, Whole(edge.X * _scale), Whole(edge.Y * _scale), edge.Tone);
        }
    }

    void PaintInner(const Coverage& shape) {
        for (const SoftEdge& edge : _layer.Inner) {
            Coverage moved = shape;
            moved.Blur(edge.Blur * _scale);
            Coverage rest = shape;
            // What the shifted, blurred copy doesn't cover is left: an offset of 4 at scale 2
            // leaves a strip of about 8 pixels along the edge it moved away from.
            rest.Keep(moved, Whole(edge.X * _scale), Whole(edge.Y * _scale), true);
            PaintPlain(rest, 0, 0, edge.Tone);
        }
    }

    void PaintPlain(const Coverage& shape, int x, int y, Color color) {
        engine::Paint(_target, x, y, shape, Plain(color.Faded(_layer.Alpha)));
    }

    void PaintGradient(const Coverage& shape, const Gradient& gradient, const Grain& grain) {
        if (gradient.Colors.empty()) return;
        Gradient faded = gradient;
        for (Color& color : faded.Colors) color = color.Faded(_layer.Alpha);
        const ColorRamp ramp(faded);
        engine::Paint(_target, 0, 0, shape, [&](int left, int y, std::span<uint32_t> row) {
            // Pixels are measured at their centres. An outline reaches beyond the area, giving
            // values below 0 or above 1, which the ramp clamps to its end colours.
            const float down = (static_cast<float>(y) + 0.5f - _area.Y) / _area.H;
            for (size_t i = 0; i < row.size(); ++i) {
                const int x = left + static_cast<int>(i);
                const float across = (static_cast<float>(x) + 0.5f - _area.X) / _area.W;
                // In units from the area's corner, so the grain grows with the scale and doesn't
                // depend on the margin.
                const float light = LightAt(grain, (static_cast<float>(x) - _area.X) / _scale,
                                            (static_cast<float>(y) - _area.Y) / _scale);
                row[i] = ramp.At(PlaceIn(gradient.Course, across, down), light, x, y);
            }
        });
    }

    static float PlaceIn(Gradient::Way way, float across, float down) {
        switch (way) {
            case Gradient::Way::Down:
                return down;
            case Gradient::Way::Across:
                return across;
            case Gradient::Way::Diagonal:
                return (across + down) / 2;
            case Gradient::Way::Round:
                // 0 in the middle, 1 at the middle of each edge and about 1.41 in the corners,
                // which therefore get the last colour.
                return std::hypot(2 * across - 1, 2 * down - 1);
        }
        return 0;
    }

    // An image in the middle of the area, on a sheet as large as the target.
    Pixels Placed(Pixels image, float x, float y) const {
        Canvas sheet(_target.Width(), _target.Height());
        sheet.Begin(kClear);
        sheet.Apply(Place());
        sheet.Tint(_layer.Tint);
        if (_layer.Grey) sheet.Grey();
        sheet.Draw(MakeImage(std::move(image)), x, y);
        sheet.Finish();
        return sheet.Result();
    }
    Pixels Centered(Pixels image) const {
        const float x = _area.X + (_area.W - static_cast<float>(image.Width())) / 2,
                    y = _area.Y + (_area.H - static_cast<float>(image.Height())) / 2;
        return Placed(std::move(image), std::round(x), std::round(y));
    }

    Pixels Glyph() const {
        const TextLayout layout(_layer.Letters, _layer.Style);
        const auto glyphs = layout.Glyphs();
        if (glyphs.empty() || !glyphs[0].Face) return Pixels(_target.Width(), _target.Height());
        // As large as the area allows.
        const FontFace::Drawn& probe = glyphs[0].Face->Draw(glyphs[0].Index, 100);
        const Pixels& colored = probe.Colored;
        if (colored.IsEmpty()) return Letters();
        // The probe at size 100 shows the glyph's proportions: if it is 120 x 100 and the area 60
        // x 80, the smaller ratio 0.5 gives size 50.
        const float size = 100 * std::min(_area.W / static_cast<float>(colored.Width()),
                                          _area.H / static_cast<float>(colored.Height()));
        return Centered(glyphs[0].Face->Draw(glyphs[0].Index, size).Colored);
    }

    Pixels Letters() const {
        const TextBox box{_area.W / _scale, _area.H / _scale, false, true, false, Align::Middle, Align::Middle, 0};
        PaintedText text = PaintLetters(TextLayout(_layer.Letters, _layer.Style, box), _scale);
        return Placed(std::move(text.Letters), std::round(_area.X) + static_cast<float>(text.X),
                      std::round(_area.Y) + static_cast<float>(text.Y));
    }

    Pixels OtherPicture() const {
        const Picture& other = *_layer.Other;
        // Goes through the other picture's kept images. X and Y are negative where its shadow
        // reaches out to the left or the top.
        Picture::Made made = other.Make(_area.W / _scale, _area.H / _scale, _scale);
        return Placed(made.Content->Content(), std::round(_area.X) + static_cast<float>(made.X),
                      std::round(_area.Y) + static_cast<float>(made.Y));
    }

    Pixels& _target;
    const PictureLayer& _layer;
    float _scale;
    Rect _area;   // in pixels of the target
};

// How far a layer may reach out of the picture's area.
float Overhang(const PictureLayer& layer, float width, float height) {
    float reach = layer.Outline.Width;
    // An outline of 2 with a shadow of offset 0, 6 and blur 8 reaches 2 + 6 + 16 = 24.
    for (const SoftEdge& edge : layer.Shadows)
        reach = std::max(reach, layer.Outline.Width + std::max(std::abs(edge.X), std::abs(edge.Y)) + 2 * edge.Blur);
    // A turned area reaches at most half its diagonal from the middle: 100 x 100 gives about 20.7
    // more.
    if (layer.Turn != 0) reach += (std::hypot(width, height) - std::min(width, height)) / 2;
    for (size_t side = 0; side < 4; ++side) {
        const float inset = layer.Inset[side].Of(side % 2 == 0 ? width : height);
        // Negative insets push the layer outwards. Several of them add up, which overestimates,
        // but Trimmed cuts off the surplus.
        reach = std::max(reach, reach - inset);
    }
    if (layer.Form == PictureLayer::Kind::Text)
        reach += layer.Style.OutlineWidth + layer.Style.Size * 0.3f + 2 * layer.Style.ShadowBlur;
    return reach;
}

// Without the clear rows and columns around it.
PaintedPicture Trimmed(const Pixels& pixels, int margin) {
    // Starts inside out, so an image without a painted pixel ends with left >= right.
    int left = pixels.Width(), top = pixels.Height(), right = 0, bottom = 0;
    for (int y = 0; y < pixels.Height(); ++y) {
        const uint32_t* row = pixels.Row(y);
        for (int x = 0; x < pixels.Width(); ++x) {
            if (row[x] == 0) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = y + 1;
        }
    }
    if (left >= right) return {};
    // The offset leads from the picture's corner: with a margin of 25, a first painted column of 3
    // gives X = -22.
    PaintedPicture result{Pixels(right - left, bottom - top), left - margin, top - margin};
    for (int y = top; y < bottom; ++y)
        std::copy(pixels.Row(y) + left, pixels.Row(y) + right, result.Content.Row(y - top));
    return result;
}

}   // namespace

PaintedPicture PaintPicture(std::span<const PictureLayer> layers, float width, float height, float pixelsPerUnit) {
    float overhang = 0;
    for (const PictureLayer& layer : layers) overhang = std::max(overhang, Overhang(layer, width, height));
    // An overhang of 24 units at 1.5 pixels per unit gives a margin of 36 + 1, and a width of 100
    // a target of 150 + 74 pixels.
    const int margin = static_cast<int>(std::ceil(overhang * pixelsPerUnit)) + 1;
    Pixels target(Whole(width * pixelsPerUnit) + 2 * margin, Whole(height * pixelsPerUnit) + 2 * margin);
    for (const PictureLayer& layer : layers) LayerPainter(target, layer, width, height, pixelsPerUnit, margin).Paint();
    return Trimmed(target, margin);
}

}   // namespace engine
