#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

namespace engine {

// Red, green, blue and opacity, 0 to 255 each; the colours are not multiplied by the opacity.
struct Color {
    uint8_t R = 255, G = 255, B = 255, A = 255;

    // "#rgb", "#rrggbb" or "#rrggbbaa".
    static std::optional<Color> Parse(std::string_view text);

    Color Faded(float alpha) const;   // the same with its opacity times `alpha` (0 to 1)

    friend bool operator==(const Color&, const Color&) = default;
};

constexpr Color White{255, 255, 255, 255};
constexpr Color Black{0, 0, 0, 255};
constexpr Color Transparent{0, 0, 0, 0};

Color Mix(Color a, Color b, float amount);   // returns a for 0 and b for 1
// At `index` along a list: 1.5 lies halfway between its second and third colour. White if the list is empty.
Color MixAlong(std::span<const Color> colors, float index);
Color Multiply(Color a, Color b);

// The form in which pixels are stored: 0xAARRGGBB with the colours multiplied by the opacity.
uint32_t Premultiplied(Color color);

}   // namespace engine
