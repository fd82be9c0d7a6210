/*
 * Does the arithmetic on colours with 8 bits a channel: what comes from floats is clamped and
 * rounded through Part, while products of two channels stay in whole numbers through
 * ChannelProduct.
 */
#include "engine/draw/Color.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {
namespace {

// Clamps before the cast, as a value past 255 would wrap around in it.
uint8_t Part(float value) { return static_cast<uint8_t>(std::lround(std::clamp(value, 0.f, 255.f))); }

// 255 stands for one. Adding 127 rounds to the nearest, so 255 times 255 stays 255 and 128 times
// 128 gives 64.
uint32_t ChannelProduct(uint32_t a, uint32_t b) { return (a * b + 127) / 255; }

}   // namespace

std::optional<Color> Color::Parse(std::string_view text) {
    if (text.empty() || text[0] != '#') return {};
    text.remove_prefix(1);
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    // The digits must reach to the end, so "#12g" fails although it starts with a number.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    const auto part = [&](int shift, uint32_t mask = 255) { return static_cast<uint8_t>(value >> shift & mask); };
    switch (text.size()) {
        case 3: {
            // Repeats the digit: 0xa times 17 is 0xaa.
            const auto twice = [&](int shift) { return static_cast<uint8_t>(part(shift, 15) * 17); };
            return Color{twice(8), twice(4), twice(0)};
        }
        case 6:
            return Color{part(16), part(8), part(0)};
        case 8:
            return Color{part(24), part(16), part(8), part(0)};
        default:
            return {};
    }
}

Color Color::Faded(float alpha) const { return {R, G, B, Part(static_cast<float>(A) * alpha)}; }

Color Mix(Color a, Color b, float amount) {
    const auto mix = [&](uint8_t from, uint8_t to) {
        return Part(static_cast<float>(from) + (static_cast<float>(to) - static_cast<float>(from)) * amount);
    };
    return {mix(a.R, b.R), mix(a.G, b.G), mix(a.B, b.B), mix(a.A, b.A)};
}

Color MixAlong(std::span<const Color> colors, float index) {
    if (colors.empty()) return White;
    const size_t before = size_t(std::max(index, 0.f));
    // Index 1.5 mixes colours 1 and 2 by half. From the last index on the last colour is returned,
    // so nothing is read past the end.
    return before + 1 < colors.size() ? Mix(colors[before], colors[before + 1], index - float(before)) : colors.back();
}

Color Multiply(Color a, Color b) {
    const auto times = [](uint8_t x, uint8_t y) { return static_cast<uint8_t>(ChannelProduct(x, y)); };
    return {times(a.R, b.R), times(a.G, b.G), times(a.B, b.B), times(a.A, b.A)};
}

uint32_t Premultiplied(Color c) {
    return uint32_t{c.A} << 24 | ChannelProduct(c.R, c.A) << 16 | ChannelProduct(c.G, c.A) << 8 |
           ChannelProduct(c.B, c.A);
}

}   // namespace engine
