/*
 * Loads, stores and resizes pictures, and wraps finished ones as numbered images. Files and bytes
 * in memory both end in FromSurface, which brings them to one layout and multiplies the colours by
 * the opacity; SavePng goes the other way through Pixels::At. Resized works in two passes over
 * floating-point sums, with weights from Blends, and returns to whole bytes only in Join. SDL
 * surfaces are held by SurfacePtr, so they are freed when an error is thrown as well.
 */
#include "engine/draw/Pixels.h"

#include <SDL_image.h>
#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <stdexcept>

namespace engine {
namespace {

using SurfacePtr = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// A pixel as four numbers, while many are added up.
struct Sum {
    // Lowest byte first: blue, green, red, opacity. Join relies on the opacity being at index 3.
    float Parts[4] = {};

    void Add(const Sum& other, float weight) {
        for (int i = 0; i < 4; ++i) Parts[i] += other.Parts[i] * weight;
    }
};

Sum Split(uint32_t value) {
    Sum sum;
    for (int i = 0; i < 4; ++i) sum.Parts[i] = static_cast<float>(value >> i * 8 & 255);
    return sum;
}

uint32_t Join(const Sum& sum) {
    const float alpha = std::clamp(sum.Parts[3], 0.f, 255.f);
    uint32_t value = 0;
    // No colour above the opacity: the filter overshoots beside hard edges.
    for (int i = 0; i < 4; ++i) value |= static_cast<uint32_t>(std::clamp(sum.Parts[i], 0.f, alpha) + 0.5f) << i * 8;
    return value;
}

// Which old pixels a new one is made of.
struct Blend {
    // Weights[k] belongs to the old pixel First + k.
    int First = 0;
    std::vector<float> Weights;
};

// Is 1 at distance 0 and 0 at 1 and from 2 on. In between it dips below zero, -0.0625 at 1.5,
// which keeps edges sharp and makes the overshoot that Join cuts off.
float CatmullRom(float distance) {
    const float x = std::abs(distance);
    if (x < 1) return 1 + x * x * (1.5f * x - 2.5f);
    if (x < 2) return 2 + x * (-4 + x * (2.5f - 0.5f * x));
    return 0;
}

// Works out one direction of a resize. Both sizes must be above zero, since they divide and bound
// the clamps.
std::vector<Blend> Blends(int from, int to) {
    const float step = static_cast<float>(from) / static_cast<float>(to);
    const float reach = std::max(step, 1.f);   // shrinking: each new pixel gathers more old ones
    std::vector<Blend> blends(static_cast<size_t>(to));
    for (int i = 0; i < to; ++i) {
        Blend& blend = blends[static_cast<size_t>(i)];
        // Pixel centres lie at halves. From 4 to 2 pixels, new pixel 0 has its middle at 0.5,
        // between old pixels 0 and 1.
        const float middle = (static_cast<float>(i) + 0.5f) * step - 0.5f;
        // The curve ends at distance 2, stretched by `reach`. In the same example that is -3 to 4.
        const int first = static_cast<int>(std::ceil(middle - 2 * reach)),
                  last = static_cast<int>(std::floor(middle + 2 * reach));
        blend.First = std::clamp(first, 0, from - 1);
        blend.Weights.resize(static_cast<size_t>(std::clamp(last, 0, from - 1) - blend.First + 1));
        float sum = 0;
        for (int k = first; k <= last; ++k) {
            const float weight = CatmullRom((static_cast<float>(k) - middle) / reach);
            // Places beyond the border count for the border pixel: here -3 to 0 all add to the
            // first weight. Hence the addition instead of an assignment.
            blend.Weights[static_cast<size_t>(std::clamp(k, 0, from - 1) - blend.First)] += weight;
            sum += weight;
        }
        // Makes the weights add up to 1, so that a plain area keeps its colour.
        for (float& weight : blend.Weights) weight /= sum;
    }
    return blends;
}

// Atomic, so images made on several threads still get different numbers. The first is 1, leaving 0
// unused.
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

// Takes over the surface and frees it, also when throwing. Null is allowed and means that loading
// failed.
Pixels FromSurface(SDL_Surface* loaded, const std::string& name) {
    const SurfacePtr raw(loaded, SDL_FreeSurface);
    if (!raw) throw std::runtime_error(fmt::format("{}: no picture that can be read: {}", name, IMG_GetError()));
    // One known layout, whatever the file held, so that the shifts below are right.
    const SurfacePtr surface(SDL_ConvertSurfaceFormat(raw.get(), SDL_PIXELFORMAT_ARGB8888, 0), SDL_FreeSurface);
    if (!surface) throw std::runtime_error(fmt::format("{}: {}", name, SDL_GetError()));
    Pixels pixels(surface->w, surface->h);
    for (int y = 0; y < surface->h; ++y) {
        // The pitch counts bytes and may include padding after the last pixel, so rows are found
        // through it and not through the width.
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

// Negative sizes count as zero. The value count uses the two clamped members, which are declared
// before `_values` and so are set first.
Pixels::Pixels(int width, int height, uint32_t value)
    : _width(std::max(width, 0)),
      _height(std::max(height, 0)),
      _values(static_cast<size_t>(_width) * static_cast<size_t>(_height), value) {}

// Divides the opacity out again, rounded: a stored 64 at opacity 128 gives (16320 + 64) / 128 =
// 128. The limit of 255 matters where a colour exceeds its opacity.
Color Pixels::At(int x, int y) const {
    if (x < 0 || y < 0 || x >= _width || y >= _height) return kClear;
    const uint32_t value = Row(y)[x], alpha = value >> 24;
    // Nothing can be recovered from a clear pixel, and the division below would be by zero.
    if (alpha == 0) return kClear;
    const auto part = [&](int shift) {
        return static_cast<uint8_t>(std::min(255u, ((value >> shift & 255) * 255 + alpha / 2) / alpha));
    };
    return {part(16), part(8), part(0), static_cast<uint8_t>(alpha)};
}

Pixels Pixels::Resized(int width, int height) const {
    Pixels result(width, height);
    // Blends must not see a size of zero. An empty source gives a clear picture of the size asked
    // for.
    if (IsEmpty() || result.IsEmpty()) return result;
    const std::vector<Blend> columns = Blends(_width, width), rows = Blends(_height, height);

    // First every row to the new width, then the columns.
    std::vector<Sum> narrow(static_cast<size_t>(width) * static_cast<size_t>(_height));
    std::vector<Sum> old(static_cast<size_t>(_width));
    for (int y = 0; y < _height; ++y) {
        // Each old row is split once, then used for all new columns.
        std::transform(Row(y), Row(y) + _width, old.begin(), Split);
        Sum* to = &narrow[static_cast<size_t>(y) * static_cast<size_t>(width)];
        for (const Blend& blend : columns) {
            for (size_t k = 0; k < blend.Weights.size(); ++k)
                to->Add(old[static_cast<size_t>(blend.First) + k], blend.Weights[k]);
            ++to;
        }
    }
    std::vector<Sum> line(static_cast<size_t>(width));
    // Adds whole rows by weight instead of walking down each column, so memory is read in order.
    // The sums from the first pass were neither rounded nor clamped.
    for (int y = 0; y < height; ++y) {
        std::fill(line.begin(), line.end(), Sum{});
        const Blend& blend = rows[static_cast<size_t>(y)];
        for (size_t k = 0; k < blend.Weights.size(); ++k) {
            const Sum* from = &narrow[(static_cast<size_t>(blend.First) + k) * static_cast<size_t>(width)];
            for (size_t x = 0; x < line.size(); ++x) line[x].Add(from[x], blend.Weights[k]);
        }
        std::transform(line.begin(), line.end(), result.Row(y), Join);
    }
    return result;
}

// `_isOpaque` is worked out from `_pixels`, not from the moved-from parameter, and so depends on
// `_pixels` being declared first.
Image::Image(Pixels pixels) : _pixels(std::move(pixels)), _isOpaque(AllOpaque(_pixels)), _number(NextNumber()) {}

ImagePtr MakeImage(Pixels pixels) { return std::make_shared<const Image>(std::move(pixels)); }

Pixels LoadPixels(const std::string& path) { return FromSurface(IMG_Load(path.c_str()), path); }

// The 1 has SDL close the stream, also on failure. The bytes are needed only during the call, and
// `name` serves the error messages.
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
            // PNG keeps colours not multiplied by the opacity, so At has to undo that first.
            const Color color = pixels.At(x, y);
            row[x] = uint32_t{color.A} << 24 | uint32_t{color.R} << 16 | uint32_t{color.G} << 8 | color.B;
        }
    }
    if (IMG_SavePNG(surface.get(), path.c_str()) != 0)
        throw std::runtime_error(fmt::format("{}: {}", path, IMG_GetError()));
}

}   // namespace engine
