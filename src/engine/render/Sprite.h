#pragma once

#include "engine/draw/picture/Picture.h"
#include "engine/math/Vector.h"
#include "engine/scene/ContentReader.h"

#include <functional>
#include <memory>
#include <string_view>

namespace engine {

// An area around an object's origin, in its units; y goes up.
struct Bounds {
    Vector2 Min, Max;

    Vector2 Size() const { return Max - Min; }
    Vector2 Center() const { return (Min + Max) * 0.5f; }
};

// A picture with a size in the world. Its size is known without a display too, since the game's rules use it.
class Sprite {
public:
    static constexpr float UsualPixelsPerUnit = 100;

    // The pivot is the part of the size that comes to the object's origin, from the lower left corner.
    Sprite(PicturePtr picture, Vector2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = UsualPixelsPerUnit);
    Sprite(ImagePtr image, const Rect& part, Vector2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = UsualPixelsPerUnit);

    Vector2 Size() const { return _size; }   // in units
    float PixelsPerUnit() const { return _pixelsPerUnit; }
    engine::Bounds Around(Vector2 size) const;   // for a drawn size
    engine::Bounds Bounds() const { return Around(_size); }

    void Draw(Canvas& canvas, const Rect& area) const;
    // Repeats the sprite over the area in tiles of the given size, the first of them moved by `offset` tiles.
    void DrawTiled(Canvas& canvas, const Rect& area, Vector2 tile, Vector2 offset) const;
    // Limits what is drawn next to where the sprite is opaque, or to where it is not.
    void Mask(Canvas& canvas, const Rect& area, bool outside) const;

    // By its name among the pictures; null when unknown. Always the same one for a name. A pivot may follow
    // the name: "bar@left" (also right, top, bottom) or "arm@0.1,0.5".
    static std::shared_ptr<const Sprite> Find(std::string_view name);
    // Has the sprites that were found since the last call painted in the background, for a view of that scale.
    static void PaintAhead(DrawThreads& threads, float pixelsPerUnit);
    // Where the pictures come from. It logs what is missing; it is asked once for each name.
    using Source = std::function<PicturePtr(std::string_view name)>;
    static void SetSource(Source source);

private:
    PicturePtr _picture;
    ImagePtr _image;
    Rect _part;
    Vector2 _size, _pivot;
    float _pixelsPerUnit;
};
using SpritePtr = std::shared_ptr<const Sprite>;

void ReadContent(ContentReader& reader, const Json& json, SpritePtr& value);   // by name

}   // namespace engine
