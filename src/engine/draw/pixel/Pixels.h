#pragma once

#include "engine/draw/Color.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// A picture in memory: rows from top to bottom, 0xAARRGGBB, colours multiplied by the opacity.
class Pixels {
public:
    Pixels() = default;
    Pixels(int width, int height, uint32_t value = 0);

    int Width() const { return _width; }
    int Height() const { return _height; }
    bool IsEmpty() const { return _width == 0 || _height == 0; }

    uint32_t* Row(int y) { return _values.data() + static_cast<ptrdiff_t>(y + _border) * Stride() + _border; }
    const uint32_t* Row(int y) const {
        return _values.data() + static_cast<ptrdiff_t>(y + _border) * Stride() + _border;
    }
    int Stride() const { return _width + 2 * _border; }   // from one row to the next, in pixels
    Color At(int x, int y) const;                         // clear outside

    // Smooth at every size: shrinking averages, growing keeps edges sharp.
    Pixels Resized(int width, int height) const;
    // A copy with that many clear pixels on each side, which may be read but don't count as part of it.
    Pixels WithBorder(int border) const;

private:
    int _width = 0, _height = 0, _border = 0;
    std::vector<uint32_t> _values;
};

// Immutable pixels that a canvas draws, shared by all their users. Every image has a unique number, by which a canvas
// notices a change.
class Image {
public:
    // Clear pixels around the content, so that a turned image is sampled without tests for its edges.
    static constexpr int Border = 2;

    explicit Image(const Pixels& pixels);

    const Pixels& Content() const { return _pixels; }
    int Width() const { return _pixels.Width(); }
    int Height() const { return _pixels.Height(); }
    bool IsOpaque() const { return _isOpaque; }
    uint64_t Number() const { return _number; }

private:
    Pixels _pixels;
    bool _isOpaque;
    uint64_t _number;
};
using ImagePtr = std::shared_ptr<const Image>;

ImagePtr MakeImage(const Pixels& pixels);

// PNG, JPEG or WebP. Throws std::runtime_error that contains the name.
Pixels DecodePixels(const void* bytes, size_t count, const std::string& name);
void SavePng(const Pixels& pixels, const std::string& path);

}   // namespace engine
