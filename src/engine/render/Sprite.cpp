/*
 * Finds sprites by name and draws them whole, in tiles or as a mask. A sprite holds either a
 * picture, which paints itself at a given size, or a part of a ready image, and the drawing
 * methods branch on which one is set. Find splits the pivot off the name, asks the source for the
 * picture and remembers the answer. Newly found pictures also wait in a list until PaintAhead
 * passes them to the drawing threads.
 */
#include "engine/render/Sprite.h"

#include "engine/core/PerRun.h"
#include "engine/text/Parse.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <utility>

namespace engine {
namespace {

struct Known {
    Sprite::Source source;
    std::map<std::string, SpritePtr, std::less<>> sprites;   // none for an unknown name
    std::vector<PicturePtr> unpainted;
};
PerRun<Known> known;

// Counts y from the bottom, so "top" has y 1. Other text needs a comma with a number on both
// sides: "0.1,0.5" gives x 0.1 and y 0.5.
std::optional<Vector2> ParsePivot(std::string_view text) {
    if (text == "left") return Vector2{0, 0.5f};
    if (text == "right") return Vector2{1, 0.5f};
    if (text == "top") return Vector2{0.5f, 1};
    if (text == "bottom") return Vector2{0.5f, 0};
    const size_t comma = text.find(',');
    if (comma == std::string_view::npos) return std::nullopt;
    const std::optional<float> x = ParseFloat(text.substr(0, comma)), y = ParseFloat(text.substr(comma + 1));
    return x && y ? std::optional(Vector2{*x, *y}) : std::nullopt;
}

}   // namespace

// The size is read through the member because the parameter has been moved from by then. This
// relies on _picture being declared before _size, and on a picture that is not null.
Sprite::Sprite(PicturePtr picture, Vector2 pivot, float pixelsPerUnit)
    : _picture(std::move(picture)),
      _size(Vector2{_picture->Width(), _picture->Height()} / pixelsPerUnit),
      _pivot(pivot),
      _pixelsPerUnit(pixelsPerUnit) {}

Sprite::Sprite(ImagePtr image, const Rect& part, Vector2 pivot, float pixelsPerUnit)
    : _image(std::move(image)),
      _part(part),
      _size(Vector2{part.W, part.H} / pixelsPerUnit),
      _pivot(pivot),
      _pixelsPerUnit(pixelsPerUnit) {}

// A size of 2 by 1 with the pivot "left" reaches from (0, -0.5) to (2, 0.5).
Bounds Sprite::Around(Vector2 size) const {
    const Vector2 min{-size.x * _pivot.x, -size.y * _pivot.y};
    return {min, min + size};
}

// A picture is drawn at its own size and scaled by the canvas: borders and corners then look the same in every world.
void Sprite::Draw(Canvas& canvas, const Rect& area) const {
    if (!_picture) return canvas.Draw(_image, area, _part);
    const Canvas::Scope scope(canvas);
    canvas.Move(area.X, area.Y);
    canvas.Scale(1 / _pixelsPerUnit, 1 / _pixelsPerUnit);
    _picture->Draw(canvas, {0, 0, area.W * _pixelsPerUnit, area.H * _pixelsPerUnit});
}

void Sprite::DrawTiled(Canvas& canvas, const Rect& area, Vector2 tile, Vector2 offset) const {
    constexpr float mostTiles = 4096;
    // Written as a negated test so that a NaN tile size ends here too. The limit bounds the work:
    // 10 by 10 units in tiles of 0.1 would be 10000 tiles, so nothing is drawn.
    if (!(tile.x > 0 && tile.y > 0) || area.W / tile.x * area.H / tile.y > mostTiles) return;
    Picture::Tile made{_image, _part};
    if (_picture) {
        const Canvas::Scope scope(canvas);
        // Fits the picture's own size to one tile while MakeTile looks at the canvas. The scope
        // ends before the tiles are placed, since those are measured in the caller's units.
        canvas.Scale(tile.x / _picture->Width(), tile.y / _picture->Height());
        made = _picture->MakeTile(canvas);
    }
    const auto& [image, whole, isExact] = made;
    // An exact tile without a size would also make the steps below zero, and the loops would not
    // end.
    if (!(whole.W > 0 && whole.H > 0)) return;
    // Exact tiles lie on whole pixels, so that they are copied and meet without a seam.
    const Matrix& place = canvas.Place();
    if (isExact) tile = Vector2{whole.W, whole.H} / canvas.PixelsPerUnit();
    // Only the fraction of the offset counts, so the first tile starts at the area's edge or less
    // than one tile before it. An offset of -0.25 acts like 0.75.
    float left = area.X - (offset.x - std::floor(offset.x)) * tile.x;
    float top = area.Y - (offset.y - std::floor(offset.y)) * tile.y;
    if (isExact) {
        // Goes to canvas pixels, rounds there and comes back to units.
        left = (std::round(place.MapX(left, 0)) - place.X) / place.XX;
        top = (std::round(place.MapY(0, top)) - place.Y) / place.YY;
    }
    const float across = whole.W / tile.x, down = whole.H / tile.y;
    // Positions come from multiplying the counters rather than from adding up tiles, so rounding
    // errors do not pile up along a row.
    for (float row = 0; top + row * tile.y < area.Bottom(); ++row)
        for (float column = 0; left + column * tile.x < area.Right(); ++column) {
            const float x = left + column * tile.x, y = top + row * tile.y;
            // Tiles at the rim are cut to the area, and their source by the same share. With a
            // tile 2 units wide from a source of 200, starting 0.5 before the area, the source is
            // read from 50 on.
            const float fromX = std::max(x, area.X), fromY = std::max(y, area.Y);
            const float width = std::min(x + tile.x, area.Right()) - fromX;
            const float height = std::min(y + tile.y, area.Bottom()) - fromY;
            canvas.DrawTile(
                image, {fromX, fromY, width, height},
                {whole.X + (fromX - x) * across, whole.Y + (fromY - y) * down, width * across, height * down});
        }
}

void Sprite::Mask(Canvas& canvas, const Rect& area, bool outside) const {
    if (_image) return canvas.Mask(_image, area, outside);
    // What is made may start beside the picture's own rectangle, hence the shift by X and Y. For a
    // picture 100 wide on an area 2 wide, content from -5 with width 110 covers -0.1 to 2.1 units.
    const Picture::Made made = _picture->Make(_picture->Width(), _picture->Height(), 1);
    const float across = area.W / _picture->Width(), down = area.H / _picture->Height();
    canvas.Mask(made.Content,
                {area.X + float(made.X) * across, area.Y + float(made.Y) * down, float(made.Content->Width()) * across,
                 float(made.Content->Height()) * down},
                outside);
}

SpritePtr Sprite::Find(std::string_view name) {
    const auto found = known->sprites.find(name);
    if (found != known->sprites.end()) return found->second;
    const size_t at = name.find('@');
    const std::optional<Vector2> pivot =
        at == std::string_view::npos ? Vector2{0.5f, 0.5f} : ParsePivot(name.substr(at + 1));
    // Without an '@' the position is npos, and substr then takes the whole name. A malformed pivot
    // counts as an unknown name.
    const PicturePtr picture = known->source && pivot ? known->source(name.substr(0, at)) : nullptr;
    SpritePtr sprite = picture ? std::make_shared<const Sprite>(picture, *pivot) : nullptr;
    if (sprite) known->unpainted.push_back(picture);
    // Failures are stored as null too, so a missing picture is not asked for again until SetSource
    // empties the map.
    known->sprites.emplace(name, sprite);
    return sprite;
}

void Sprite::PaintAhead(DrawThreads& threads, float pixelsPerUnit) {
    // The list is emptied by the exchange, so each entry is handed over once. A view of 50 pixels
    // per unit asks for scale 0.5.
    for (const PicturePtr& picture : std::exchange(known->unpainted, {}))
        picture->PaintAhead(threads, pixelsPerUnit / UsualPixelsPerUnit);
}

void Sprite::SetSource(Source source) {
    known->source = std::move(source);
    known->sprites.clear();
}

void ReadContent(ContentReader& reader, const Json& json, SpritePtr& value) {
    std::string name;
    ReadContent(reader, json, name);
    // An empty name is a valid way to say "no sprite" and raises no complaint.
    value = name.empty() ? nullptr : Sprite::Find(name);
    if (!value && !name.empty()) reader.Expected("the name of a picture", json);
}

}   // namespace engine
