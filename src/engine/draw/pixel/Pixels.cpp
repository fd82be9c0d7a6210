#include "engine/draw/pixel/Pixels.h"

#include <SDL_image.h>
#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <stdexcept>

namespace engine {
namespace {

using SurfacePtr = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

uint64_t NextNumber() {
    static std::atomic<uint64_t> last{0};
    return ++last;
}

bool AllOpaque(const Pixels& pixels) {
    for (int y = 0; y < pixels.Height(); ++y)
        for (int x = 0; x < pixels.Width(); ++x)
            if (pixels.Row(y)[x] < 0xff000000u) return false;
    return true;
}

Pixels FromSurface(SDL_Surface* loaded, const std::string& name) {
    const SurfacePtr raw(loaded, SDL_FreeSurface);
    if (!raw) throw std::runtime_error(fmt::format("{}: no picture that can be read: {}", name, IMG_GetError()));
    const SurfacePtr surface(SDL_ConvertSurfaceFormat(raw.get(), SDL_PIXELFORMAT_ARGB8888, 0), SDL_FreeSurface);
    if (!surface) throw std::runtime_error(fmt::format("{}: {}", name, SDL_GetError()));
    Pixels pixels(surface->w, surface->h);
    for (int y = 0; y < surface->h; ++y) {
        const auto* row = reinterpret_cast<const uint32_t*>(static_cast<const char*>(surface->pixels) +
                                                            static_cast<ptrdiff_t>(y) * surface->pitch);
        for (int x = 0; x < surface->w; ++x) {
            const auto part = [&](int shift) { return static_cast<uint8_t>(row[x] >> shift); };
            pixels.Row(y)[x] = Premultiplied({part(16), part(8), part(0), part(24)});
        }
    }
    return pixels;
}

}   // namespace

Pixels::Pixels(int width, int height, uint32_t value)
    : _width(std::max(width, 0)),
      _height(std::max(height, 0)),
      _values(static_cast<size_t>(_width) * static_cast<size_t>(_height), value) {}

Color Pixels::At(int x, int y) const {
    if (x < 0 || y < 0 || x >= _width || y >= _height) return Transparent;
    const uint32_t value = Row(y)[x], alpha = value >> 24;
    if (alpha == 0) return Transparent;
    const auto part = [&](int shift) {
        return static_cast<uint8_t>(std::min(255u, ((value >> shift & 255) * 255 + alpha / 2) / alpha));
    };
    return {part(16), part(8), part(0), static_cast<uint8_t>(alpha)};
}

Pixels Pixels::WithBorder(int border) const {
    Pixels result(_width + 2 * border, _height + 2 * border);
    result._width = _width;
    result._height = _height;
    result._border = border;
    for (int y = 0; y < _height; ++y) std::copy_n(Row(y), _width, result.Row(y));
    return result;
}

Image::Image(const Pixels& pixels)
    : _pixels(pixels.WithBorder(Border)), _isOpaque(AllOpaque(_pixels)), _number(NextNumber()) {}

ImagePtr MakeImage(const Pixels& pixels) { return std::make_shared<const Image>(pixels); }

Pixels DecodePixels(const void* bytes, size_t count, const std::string& name) {
    return FromSurface(IMG_Load_RW(SDL_RWFromConstMem(bytes, static_cast<int>(count)), 1), name);
}

void SavePng(const Pixels& pixels, const std::string& path) {
    const SurfacePtr surface(
        SDL_CreateRGBSurfaceWithFormat(0, pixels.Width(), pixels.Height(), 32, SDL_PIXELFORMAT_ARGB8888),
        SDL_FreeSurface);
    if (!surface) throw std::runtime_error(fmt::format("{}: {}", path, SDL_GetError()));
    for (int y = 0; y < pixels.Height(); ++y) {
        auto* row = reinterpret_cast<uint32_t*>(static_cast<char*>(surface->pixels) +
                                                static_cast<ptrdiff_t>(y) * surface->pitch);
        for (int x = 0; x < pixels.Width(); ++x) {
            const Color color = pixels.At(x, y);
            row[x] = uint32_t{color.A} << 24 | uint32_t{color.R} << 16 | uint32_t{color.G} << 8 | color.B;
        }
    }
    if (IMG_SavePNG(surface.get(), path.c_str()) != 0)
        throw std::runtime_error(fmt::format("{}: {}", path, IMG_GetError()));
}

}   // namespace engine
