/*
 * Turns layers into images on demand and keeps them by exact width, height and scale. Draw picks a
 * scale, has Make find or paint the image, and converts its size and offset from pixels back into
 * units. A plain picture is painted in its own proportions and stretched by Draw, whereas a panel
 * is painted anew for another width or height.
 */
#include "engine/draw/Picture.h"

#include "engine/draw/PictureLayer.h"
#include "engine/draw/PicturePainter.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// Images of a size that was not asked for during so many calls are dropped when another one is made.
constexpr uint64_t kForgottenAfter = 5000;

// Shared by all pictures, so an image also ages while others are asked for.
uint64_t calls = 0;

}   // namespace

Picture::Picture(std::string name, Kind kind, float width, float height, std::vector<PictureLayer> layers, bool clipped)
    : _name(std::move(name)),
      _kind(kind),
      _width(width),
      _height(height),
      _isClipped(clipped),
      _layers(std::move(layers)) {}

// Stands here because the header merely declares PictureLayer, and destroying the vector needs the
// whole type.
Picture::~Picture() = default;

Picture::Made Picture::Make(float width, float height, float pixelsPerUnit) const {
    if (_kind == Kind::Plain) {
        // Always in its own proportions; who draws it into others stretches the image.
        pixelsPerUnit *= std::max(width / _width, height / _height);
        width = _width;
        height = _height;
    }
    ++calls;
    const auto found = std::find_if(_kept.begin(), _kept.end(), [&](const Kept& kept) {
        return kept.Width == width && kept.Height == height && kept.Scale == pixelsPerUnit;
    });
    if (found != _kept.end()) {
        found->LastUse = calls;
        return found->Image;
    }
    std::erase_if(_kept, [](const Kept& kept) { return calls - kept.LastUse > kForgottenAfter; });
    PaintedPicture painted = PaintPicture(_layers, width, height, pixelsPerUnit, _isClipped);
    const Made made{MakeImage(std::move(painted.Content)), painted.X, painted.Y};
    _kept.push_back({width, height, pixelsPerUnit, made, calls});
    return made;
}

float Picture::Overhang(float width, float height) const {
    if (_isClipped) return 0;
    if (_kind == Kind::Panel) return OverhangOf(_layers, width, height);
    return OverhangOf(_layers, _width, _height) * std::max(width / _width, height / _height);
}

void Picture::Draw(Canvas& canvas, const Rect& area) const {
    const float scale = _scale.Choose(canvas);
    if (!(area.W > 0) || !(area.H > 0) || !(scale > 0)) return;
    const Made made = Make(area.W, area.H, scale);
    if (made.Content->Width() == 0) return;
    // Pixels per unit of the area, in each direction.
    float x = scale, y = scale;
    // An own size of 100 x 100 in an area of 200 x 50 at scale 1 is painted at scale 2; x then
    // becomes 1 and y 4 pixels per unit, which squeezes the image into the area.
    if (_kind == Kind::Plain) {
        const float own = scale * std::max(area.W / _width, area.H / _height);
        x = own * _width / area.W;
        y = own * _height / area.H;
    }
    canvas.Draw(made.Content,
                {area.X + static_cast<float>(made.X) / x, area.Y + static_cast<float>(made.Y) / y,
                 static_cast<float>(made.Content->Width()) / x, static_cast<float>(made.Content->Height()) / y});
}

}   // namespace engine
