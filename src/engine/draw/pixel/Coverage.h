#pragma once

#include "engine/core/Callback.h"
#include "engine/draw/pixel/Pixels.h"

#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// How much of each pixel a shape covers, 0 to 255: letters, shapes and their shadows before they get a colour.
class Coverage {
public:
    Coverage() = default;
    Coverage(int width, int height);
    static Coverage OpacityOf(const Pixels& pixels);

    int Width() const { return _width; }
    int Height() const { return _height; }
    bool IsEmpty() const { return _values.empty(); }
    uint8_t* Row(int y) { return _values.data() + static_cast<size_t>(y) * static_cast<size_t>(_width); }
    const uint8_t* Row(int y) const { return _values.data() + static_cast<size_t>(y) * static_cast<size_t>(_width); }

    void Join(const Coverage& other, int x, int y);                         // covers what either covers
    void Keep(const Coverage& other, int x, int y, bool outside = false);   // only what the other covers, or leaves
    void Blur(float radius);
    void Grow(float radius);

private:
    int _width = 0, _height = 0;
    std::vector<uint8_t> _values;
};

// Draws a picture on another one, at x, y.
void Put(Pixels& to, const Pixels& from, int x, int y, uint8_t opacity = 255);

// Draws a shape on a picture. The function supplies the premultiplied colours of a row, starting at column `x` of the
// shape.
using FillColors = Callback<void(int x, int y, std::span<uint32_t> row)>;
void Paint(Pixels& to, int x, int y, const Coverage& shape, const FillColors& fill);
FillColors Plain(Color color);

}   // namespace engine
