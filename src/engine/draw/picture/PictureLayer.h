#pragma once

#include "engine/draw/Color.h"
#include "engine/draw/picture/Gradient.h"
#include "engine/draw/picture/ShapePath.h"
#include "engine/draw/text/TextLayout.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class Picture;

// A length in units, or as part of the picture's width or height.
struct Measure {
    float Units = 0, Share = 0;

    float Of(float whole) const { return Units + Share * whole; }
};

struct SoftEdge {
    float X = 0, Y = 0, Blur = 0;
    Color Tone;
};

struct Line {
    float Width = 0;
    Gradient Fill;
};

struct PictureLayer {
    enum class Kind { Box, Oval, Polygon, Star, Rays, Path, Glyph, Text, Picture };
    Kind Form = Kind::Box;
    std::array<Measure, 4> Inset;   // from the picture's edges: left, top, right, bottom
    float Turn = 0;                 // degrees, clockwise around the middle
    bool Mirrored = false;
    float Alpha = 1;

    Gradient Fill;
    Line Border;    // inside of the edge
    Line Outline;   // around the edge
    std::vector<SoftEdge> Shadows;
    std::vector<SoftEdge> Inner;   // light or shade that falls in from an edge
    Grain Texture;

    std::array<float, 4> Radii{};           // box, polygon, star
    std::vector<ShapePath::Point> Points;   // polygon, in parts of its area
    int Count = 5;                          // star, rays
    float InnerReach = 0.5f;                // star
    ShapePath Path;                         // in parts of its area
    float StrokeWidth = 0;                  // path: above 0 it is drawn as an open line instead of being filled

    std::string Letters;   // glyph, text
    TextStyle Style;       // text
    Color Tint = White;    // glyph, picture
    bool Grey = false;
    std::shared_ptr<const engine::Picture> Other;   // picture
};

}   // namespace engine
