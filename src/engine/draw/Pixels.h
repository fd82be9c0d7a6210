#pragma once

#include "engine/draw/Color.h"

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
    bool IsEmpty() const { return _values.empty(); }

    uint32_t* Row(int y) { return _values.data() + static_cast<size_t>(y) * static_cast<size_t>(_width); }
    const uint32_t* Row(int y) const { return _values.data() + static_cast<size_t>(y) * static_cast<size_t>(_width); }
    Color At(int x, int y) const;   // clear outside

    // Smooth at every size: shrinking averages, growing keeps edges sharp.
    Pixels Resized(int width, int height) const;

private:
    int _width = 0, _height = 0;
    std::vector<uint32_t> _values;
};

// What a canvas draws: pixels that no longer change, shared by all who show them. Every image has its own number, by
// which a canvas notices that something else is shown.
class Image {
public:
    explicit Image(Pixels pixels);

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

ImagePtr MakeImage(Pixels pixels);

// PNG, JPEG or WebP, as a file or its bytes. Raises std::runtime_error that names the file.
Pixels LoadPixels(const std::string& path);
Pixels DecodePixels(const void* bytes, size_t count, const std::string& name);
void SavePng(const Pixels& pixels, const std::string& path);

}   // namespace engine
