#pragma once

#include "engine/draw/Canvas.h"
#include "engine/draw/StillScale.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

struct PictureLayer;

// A picture written as text: layers of shapes, colour glyphs and letters, put together once for every size that is
// shown and kept from then on.
class Picture {
public:
    // A plain picture grows as a whole. A panel keeps the size of its corners, borders and letters, and only its area
    // grows.
    enum class Kind { Plain, Panel };

    // `clipped`: no layer shows outside of the picture's area.
    Picture(std::string name, Kind kind, float width, float height, std::vector<PictureLayer> layers, bool clipped);
    ~Picture();
    Picture(const Picture&) = delete;
    Picture& operator=(const Picture&) = delete;

    const std::string& Name() const { return _name; }
    float Width() const { return _width; }   // its own size, in units
    float Height() const { return _height; }

    Kind Form() const { return _kind; }

    void Draw(Canvas& canvas, const Rect& area) const;

    // The image for an area. Shadows reach out of it: X and Y lead from its corner to that of the image, in pixels.
    struct Made {
        ImagePtr Content;
        int X = 0, Y = 0;
    };
    Made Make(float width, float height, float pixelsPerUnit) const;
    float Overhang(float width, float height) const;   // how far it may reach out of an area, in units

private:
    struct Kept {
        float Width = 0, Height = 0, Scale = 0;
        Made Image;
        uint64_t LastUse = 0;
    };

    std::string _name;
    Kind _kind;
    float _width, _height;
    bool _isClipped;
    std::vector<PictureLayer> _layers;
    mutable std::vector<Kept> _kept;
    mutable StillScale _scale;
};
using PicturePtr = std::shared_ptr<const Picture>;

}   // namespace engine
