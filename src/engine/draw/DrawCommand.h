#pragma once

#include "engine/draw/Matrix.h"
#include "engine/draw/Rect.h"
#include "engine/draw/pixel/Pixels.h"

#include <cstdint>
#include <span>

namespace engine {

// One thing that a canvas draws: an image, or a plain colour.
struct DrawCommand {
    ImagePtr Picture;   // null: a plain colour
    PixelRect Bounds;   // on the canvas, clipped

    // How the image is mapped onto the canvas.
    enum class Kind {
        Copy,       // pixel by pixel: the canvas's x, y is the image's x + ShiftX, y + ShiftY
        Mirrored,   // the same with x running backwards: ShiftX - x
        Placed      // anyhow: ToImage leads from the canvas to the image, or to the rectangle of plain colour
    };
    Kind Way = Kind::Copy;
    int ShiftX = 0, ShiftY = 0;
    Matrix ToImage;
    PixelRect Part;                // of the image; nothing outside of it is read
    float Width = 0, Height = 0;   // of a placed plain colour
    bool SoftEdges = false;        // fade out at the part's edges instead of ending

    uint32_t Tint = 0xffffffff;   // multiplies; for a plain colour, the colour
    uint32_t Flash = 0;           // a colour mixed in, as much as its opacity says
    bool Grey = false;
    uint8_t Gone = 0;   // how much has dissolved
    int Mask = -1;

    uint64_t Signature = 0;   // equal when the same comes out
};

// Limits drawing to an area. Nested masks form a chain.
struct DrawMask {
    ImagePtr Shape;   // null: a sector
    Matrix ToImage;
    bool Outside = false;
    float X = 0, Y = 0, FromDegrees = 0, Degrees = 0;   // the sector, on the canvas
    int Next = -1;
    uint64_t Signature = 0;
};

// Draws the part of the command that lies in the area.
void Execute(const DrawCommand& command, std::span<const DrawMask> masks, Pixels& target, const PixelRect& area);

}   // namespace engine
