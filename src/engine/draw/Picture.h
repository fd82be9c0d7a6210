#pragma once

#include "engine/draw/Canvas.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct PictureLayer;

// A picture written as text: layers of shapes, colour glyphs and letters. It has its own size in units, can be drawn at
// any other (corners and borders keep theirs, glyphs keep their shape), and is made once for each size that is shown.
class Picture {
public:
    Picture(std::string name, float width, float height, std::vector<PictureLayer> layers);
    ~Picture();

    const std::string& Name() const { return _name; }
    float Width() const { return _width; }
    float Height() const { return _height; }

    void Draw(Canvas& canvas, const Rect& area) const;

    // The pixels for a size. Shadows reach out of the area: `x` and `y` tell where the image begins, in its pixels.
    struct Made {
        ImagePtr Pixels;
        int X = 0, Y = 0;
    };
    Made Make(float width, float height, float pixelsPerUnit) const;

private:
    struct Kept;

    std::string _name;
    float _width, _height;
    std::vector<PictureLayer> _layers;
    mutable std::vector<Kept> _kept;
};
using PicturePtr = std::shared_ptr<const Picture>;

// All pictures by name. The text form is described in content/pictures/README.md.
class PictureBook {
public:
    // Adds the pictures of an XML text. Whatever is malformed is logged as "file:line: expected …" and left out.
    void Read(std::string_view xml, const std::string& file);
    void ReadFolder(const std::string& folder);   // every .xml below it, colours first, in the order of names

    PicturePtr Find(std::string_view name) const;   // none when unknown

private:
    struct Content;
    std::shared_ptr<Content> _content;
};

}   // namespace engine
