#include "engine/draw/picture/Picture.h"

#include "engine/draw/DrawThreads.h"
#include "engine/draw/picture/PaintedSizes.h"
#include "engine/draw/picture/PictureLayer.h"
#include "engine/draw/picture/PicturePainter.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// The painting budget of a window's frame, in milliseconds, and the share that one picture may use. It is smaller when
// there is another image to show in the meantime, and its last part is kept for drafts. The whole frame has 16 ms.
struct Allowance {
    double frame, picture;
};
constexpr Allowance forNew{4, 2}, forBetter{2, 0.5}, forDraft{6, 2};

constexpr float restlessPixels = 64;

// A picture that is shown far larger than any screen is painted smaller and scaled up.
PaintSize Limited(PaintSize size) {
    constexpr float mostPixels = 4096 * 4096, longestSide = 4 * 4096;
    size.Scale = std::min({size.Scale, std::sqrt(mostPixels / (size.Width * size.Height)),
                           longestSide / std::max(size.Width, size.Height)});
    return size;
}

// Draws a panel that was painted for another area: its corners keep their size and its middle is stretched.
void DrawStretched(Canvas& canvas, const PaintedSize& painted, const Rect& area) {
    struct Cuts {
        float image[4], area[4];
    };
    const float scale = painted.Size.Scale;
    const auto cut = [&](float paintedLength, int offset, int pixels, float start, float length) {
        const float corner = std::floor(std::min(paintedLength * 0.45f, length * 0.5f) * scale);
        const float first = corner - static_cast<float>(offset), last = static_cast<float>(pixels);
        const float second = std::round(paintedLength * scale) - corner - static_cast<float>(offset);
        const float from = start + corner / scale, to = start + length - corner / scale;
        return Cuts{{0, first, second, last}, {from - first / scale, from, to, to + (last - second) / scale}};
    };
    const ImagePtr& image = painted.Image.Content;
    const Cuts x = cut(painted.Size.Width, painted.Image.X, image->Width(), area.X, area.W);
    Cuts y = cut(painted.Size.Height, painted.Image.Y, image->Height(), area.Y, area.H);
    if (painted.Size.Height == area.H) {   // a bar or a beam: one row is enough
        y.image[1] = y.image[2] = y.image[3];
        y.area[1] = y.area[2] = y.area[3];
    }
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            canvas.DrawTile(
                image,
                {x.area[column], y.area[row], x.area[column + 1] - x.area[column], y.area[row + 1] - y.area[row]},
                {x.image[column], y.image[row], x.image[column + 1] - x.image[column],
                 y.image[row + 1] - y.image[row]});
}

}   // namespace

Picture::Picture(std::string name, Kind kind, float width, float height, std::vector<PictureLayer> layers, bool clipped)
    : _name(std::move(name)),
      _kind(kind),
      _width(width),
      _height(height),
      _isClipped(clipped),
      _layers(std::move(layers)),
      _sizes(std::make_unique<PaintedSizes>()) {}

Picture::~Picture() = default;

void Picture::Draw(Canvas& canvas, const Rect& area) const {
    const std::optional<PaintedSize> painted = Choose(canvas, area);
    if (!painted || painted->Image.Content->Width() == 0) return;
    const auto& [size, made] = *painted;
    if (_kind == Kind::Panel && !size.HasAreaOf({area.W, area.H})) return DrawStretched(canvas, *painted, area);
    // Pixels per unit of the area, in each direction.
    const float x = size.Scale * (size.Width / area.W), y = size.Scale * (size.Height / area.H);
    canvas.Draw(made.Content,
                {area.X + static_cast<float>(made.X) / x, area.Y + static_cast<float>(made.Y) / y,
                 static_cast<float>(made.Content->Width()) / x, static_cast<float>(made.Content->Height()) / y});
}

Picture::Made Picture::Make(float width, float height, float pixelsPerUnit) const {
    return Paint(SizeFor(width, height, pixelsPerUnit)).Image;
}

Picture::Tile Picture::MakeTile(Canvas& canvas) const {
    const std::optional<PaintedSize> painted = Choose(canvas, {0, 0, _width, _height});
    if (!painted) return {};
    const auto& [size, made] = *painted;
    return {made.Content,
            {static_cast<float>(-made.X), static_cast<float>(-made.Y), std::floor(size.Width * size.Scale + 0.01f),
             std::floor(size.Height * size.Scale + 0.01f)},
            canvas.IsUpright() && size.Matches({_width, _height, canvas.PixelsPerUnit()})};
}

void Picture::PaintAhead(DrawThreads& threads, float pixelsPerUnit) const {
    const PaintSize size{_width, _height, pixelsPerUnit};
    threads.InBackground(
        [self = shared_from_this(), size] {
            if (!self->_sizes->Nearest(size)) self->Paint(size);
        },
        false);
}

float Picture::Overhang(float width, float height) const {
    if (_isClipped) return 0;
    if (_kind == Kind::Panel) return OverhangOf(_layers, width, height);
    return OverhangOf(_layers, _width, _height) * std::max(width / _width, height / _height);
}

double Picture::PaintingMs(float width, float height, float pixelsPerUnit) const {
    const PaintSize size = SizeFor(width, height, pixelsPerUnit);
    return EstimatePaintingMs(_layers, size.Width, size.Height, size.Scale);
}

// A plain picture is always painted in its own proportions, and stretched into others.
PaintSize Picture::SizeFor(float width, float height, float pixelsPerUnit) const {
    if (_kind == Kind::Panel) return {width, height, pixelsPerUnit};
    return {_width, _height, pixelsPerUnit * std::max(width / _width, height / _height)};
}

// A picture that stands still and upright gets an image of exactly its size, which is copied pixel by pixel. While it
// moves, any image that is near enough will do, and new ones come in large steps of scale.
std::optional<PaintedSize> Picture::Choose(Canvas& canvas, const Rect& area) const {
    const float scale = canvas.PixelsPerUnit();
    if (!(area.W > 0) || !(area.H > 0) || !(scale > 0)) return std::nullopt;
    const PaintSize exact = Limited(SizeFor(area.W, area.H, scale));
    std::optional<PaintedSize> nearest = _sizes->Nearest(exact, canvas.Frame());
    if (nearest && nearest->Size.Matches(exact)) return nearest;

    const bool isSingleFrame = canvas.LastFrame() == 0 && !canvas.Threads();
    const bool fits = nearest && nearest->Size.HasAreaOf(exact) && nearest->Size.IsSharpEnoughFor(exact);
    const bool isUpright = canvas.IsUpright();
    if (fits && !isUpright && !isSingleFrame) return nearest;
    const PaintSize stepped = Limited(SizeFor(area.W, area.H, canvas.SteppedScale()));
    const PaintSize& atRest = isUpright ? exact : stepped;
    if (isSingleFrame) return Paint(atRest);

    // A small picture that has used up its sizes is a particle or a bar. Each new size would only push out another.
    const bool isRestless = exact.Height * exact.Scale <= restlessPixels && _sizes->IsFull(0);
    const bool isStill = !isRestless && _sizes->CountWish(atRest, canvas) >= (canvas.Threads() ? 4 : 2);
    if (!isStill && fits) return nearest;
    const bool stretches = nearest && nearest->Size.Height == exact.Height && nearest->Size.IsSharpEnoughFor(exact);
    if (canvas.Threads() && stretches && (!isStill || _sizes->IsFull(canvas.LastFrame()))) return nearest;
    return Obtain(canvas, isStill ? atRest : stepped, nearest, isStill);
}

// Paints the wanted size if the frame has time for it. Otherwise it is painted in the background, and the substitute, a
// blurred draft or nothing is shown until then.
std::optional<PaintedSize> Picture::Obtain(Canvas& canvas, const PaintSize& wanted,
                                           const std::optional<PaintedSize>& substitute, bool isStill) const {
    DrawThreads* threads = canvas.Threads();
    if (!threads) return Paint(wanted);
    if (substitute && substitute->Size.Matches(wanted)) return substitute;

    const bool looksRight =
        substitute && substitute->Size.IsSharpEnoughFor(wanted) && substitute->Size.Height == wanted.Height;
    const auto paintIfAllowed = [&](const PaintSize& size, Allowance allowance) -> std::optional<PaintedSize> {
        const double ms = PaintingMs(size.Width, size.Height, size.Scale);
        if (ms > allowance.picture || threads->PaintingMs + ms > allowance.frame) return std::nullopt;
        std::optional<PaintedSize> painted;
        threads->PaintInFrame([&] { painted = Paint(size); });
        return painted;
    };
    if (std::optional<PaintedSize> painted = paintIfAllowed(wanted, looksRight ? forBetter : forNew)) return painted;

    // One at a time for what is moving, since its size may be out of date when the image is ready.
    if (_sizes->Order(wanted, isStill ? 8 : 1)) {
        const std::shared_ptr<const Picture> order(
            this, [self = shared_from_this(), wanted](const Picture*) { self->_sizes->EndOrder(wanted); });
        threads->InBackground([order, wanted] { order->Paint(wanted); }, true);
    }
    if (substitute) return substitute;
    for (const float share : {0.25f, 0.125f})
        if (auto draft = paintIfAllowed({wanted.Width, wanted.Height, wanted.Scale * share}, forDraft)) return draft;
    return std::nullopt;
}

PaintedSize Picture::Paint(const PaintSize& size) const {
    if (const auto kept = _sizes->Nearest(size); kept && kept->Size.Matches(size)) return *kept;
    const PaintedPicture picture = PaintPicture(_layers, size.Width, size.Height, size.Scale, _isClipped);
    const PaintedSize painted{size, {MakeImage(picture.Content), picture.X, picture.Y}};
    _sizes->Add(painted);
    return painted;
}

}   // namespace engine
