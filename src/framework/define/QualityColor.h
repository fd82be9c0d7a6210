#pragma once

#include <string_view>

// The colours of the qualities of items and heroes, as texts for the UI.
namespace game::QualityColor {

inline constexpr std::string_view White = "#FFFFFF", Green = "#67c267", Blue = "#15aaff", Purple = "#9228ff",
                                  Gold = "#ffab33", Red = "#ff0c0c", Green2 = "#00ff9e";

constexpr std::string_view GetColor(int quality) {
    constexpr std::string_view colors[] = {Blue, Purple, Gold, Red};
    return quality >= 2 && quality <= 5 ? colors[quality - 2] : White;
}

// Nothing in the game calls this yet. A battle has one more quality, below the others.
constexpr std::string_view GetColorInBattle(int quality) {
    return quality == 2 ? Green2 : quality > 2 ? GetColor(quality - 1) : White;
}

}   // namespace game::QualityColor
