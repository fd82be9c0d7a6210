#pragma once

#include "engine/draw/pixel/Pixels.h"

namespace engine {

class TextLayout;

struct PaintedText {
    Pixels Letters;
    int X = 0, Y = 0;   // the offset of the picture's corner from the corner of the layout, in pixels
};

// The letters of a layout with their outlines and shadows; inline objects are left out.
PaintedText PaintLetters(const TextLayout& layout, float pixelsPerUnit);

}   // namespace engine
