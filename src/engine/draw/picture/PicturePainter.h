#pragma once

#include "engine/draw/pixel/Pixels.h"

#include <span>

namespace engine {

struct PictureLayer;

struct PaintedPicture {
    Pixels Content;
    int X = 0, Y = 0;   // the offset of its corner from the corner of the picture's area, in pixels
};

// How far layers reach out of the picture's area, in units.
float OverhangOf(std::span<const PictureLayer> layers, float width, float height);

// The layers over each other, from the first to the last, for an area of so many units. `clipped`: nothing of them
// shows outside of it.
PaintedPicture PaintPicture(std::span<const PictureLayer> layers, float width, float height, float pixelsPerUnit,
                            bool clipped);

// Roughly how long PaintPicture takes in a release build.
double EstimatePaintingMs(std::span<const PictureLayer> layers, float width, float height, float pixelsPerUnit);

}   // namespace engine
