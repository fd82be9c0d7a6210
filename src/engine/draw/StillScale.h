#pragma once

#include "engine/draw/Canvas.h"

#include <array>
#include <cstdint>

namespace engine {

// The scale in which something that is kept should be made: exactly that of its place once it stands still there, and
// one of a few steps while the scale is animated, so that not every frame makes a new picture.
class StillScale {
public:
    float Choose(const Canvas& canvas);

private:
    struct Seen {
        float Scale = 0;
        uint64_t First = 0, Last = 0;   // frames
    };
    std::array<Seen, 4> _seen;   // one picture may stand in several places
};

}   // namespace engine
