#pragma once

#include "engine/draw/Canvas.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

class PaintedSizes;
struct PaintSize;
struct PaintedSize;
struct PictureLayer;

// A picture written as text: layers of shapes, colour glyphs and letters. It is painted once for each size in which it
// is shown, and those images are cached. On a canvas with threads, what would stall the frame is painted in the
// background while the nearest cached image is stretched. It must be owned by a shared_ptr.
class Picture : public std::enable_shared_from_this<Picture> {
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
    // An image to repeat at the picture's own size under the canvas's transform; null until one is painted.
    struct Tile {
        ImagePtr Content;
        Rect Part;              // without the shadows that reach out of it
        bool IsExact = false;   // one of its pixels is one of the canvas
    };
    Tile MakeTile(Canvas& canvas) const;
    // Has it painted in its own size before it is first drawn.
    void PaintAhead(DrawThreads& threads, float pixelsPerUnit) const;

    float Overhang(float width, float height) const;   // how far it may reach out of an area, in units
    double PaintingMs(float width, float height, float pixelsPerUnit) const;   // a rough estimate

private:
    PaintSize SizeFor(float width, float height, float pixelsPerUnit) const;
    std::optional<PaintedSize> Choose(Canvas& canvas, const Rect& area) const;
    std::optional<PaintedSize> Obtain(Canvas& canvas, const PaintSize& wanted,
                                      const std::optional<PaintedSize>& substitute, bool isStill) const;
    PaintedSize Paint(const PaintSize& size) const;

    std::string _name;
    Kind _kind;
    float _width, _height;
    bool _isClipped;
    std::vector<PictureLayer> _layers;
    std::unique_ptr<PaintedSizes> _sizes;
};
using PicturePtr = std::shared_ptr<const Picture>;

}   // namespace engine
