#pragma once

#include "engine/draw/Color.h"
#include "engine/draw/Rect.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// A shape's fill: a gradient of evenly spaced colours.
struct Gradient {
    enum class Way { Down, Across, Diagonal, Round };   // Round: from the middle to the edge
    Way Course = Way::Down;
    std::vector<Color> Colors;
};

// Uneven light, as on wood, sand or water.
struct Grain {
    float Strength = 0;                // 0 to 1
    float Length = 100, Height = 10;   // of the spots
};

// Computes the colours of an area, row by row.
class GradientFill {
public:
    GradientFill(const Gradient& gradient, float alpha, const Grain& grain, const Rect& area);

    void FillRow(int x, int y, std::span<uint32_t> row);

private:
    using Parts = std::array<int, 4>;   // blue, green, red, opacity in 1/256; premultiplied

    const Parts& At(float place) const;
    void FillPlainRow(int x, int y, std::span<uint32_t> row) const;
    void FindLight(int x, int y, size_t count);

    // Spots of one size: for every column the spot on its left and how near the next one is.
    struct Spots {
        float Height = 1, Strength = 0;
        int Seed = 0;
        std::vector<int> Left;
        std::vector<float> Share;
    };
    static Spots MakeSpots(const Grain& grain, const Rect& area, float size, float strength, int seed);

    Gradient::Way _course;
    Rect _area;
    std::vector<Parts> _steps;
    std::vector<Spots> _spots;
    std::vector<float> _light;   // of the present row
};

}   // namespace engine
