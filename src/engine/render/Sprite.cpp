#include "engine/render/Sprite.h"

#include "engine/core/PerRun.h"

#include <map>
#include <string>

namespace engine {
namespace {

struct Known {
    Sprite::Source source;
    std::map<std::string, SpritePtr, std::less<>> sprites;   // none for an unknown name
};
PerRun<Known> known;

}   // namespace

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

void Sprite::Mask(Canvas& canvas, const Rect& area, bool outside) const {
    if (_image) return canvas.Mask(_image, area, outside);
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
    const PicturePtr picture = known->source ? known->source(name) : nullptr;
    SpritePtr sprite = picture ? std::make_shared<const Sprite>(picture) : nullptr;
    known->sprites.emplace(name, sprite);
    return sprite;
}

void Sprite::SetSource(Source source) {
    known->source = std::move(source);
    known->sprites.clear();
}

void ReadContent(ContentReader& reader, const Json& json, SpritePtr& value) {
    std::string name;
    ReadContent(reader, json, name);
    value = name.empty() ? nullptr : Sprite::Find(name);
    if (!value && !name.empty()) reader.Expected("the name of a picture", json);
}

}   // namespace engine
