#include "engine/draw/picture/Gradient.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr int steps = 1024;

// A colour between two that the screen can show becomes a pattern of both: no bands appear in wide areas.
constexpr int spreadPattern[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};

// Light counts 256 as usual.
uint32_t Joined(const std::array<int, 4>& parts, int light, int spread) {
    const int alpha = (parts[3] + 128) >> 8;
    const auto tone = [&](size_t part) {
        return static_cast<uint32_t>(std::min((parts[part] * light + spread * 4096 + 2048) >> 16, alpha)) << part * 8;
    };
    return static_cast<uint32_t>(alpha) << 24 | tone(2) | tone(1) | tone(0);
}

float Random(int x, int y, int seed) {   // -1 to 1, always the same for the same position
    uint32_t value = static_cast<uint32_t>(x) * 0x8da6b343u ^ static_cast<uint32_t>(y) * 0xd8163841u ^
                     static_cast<uint32_t>(seed) * 0xcb1ab31fu;
    value = (value ^ value >> 15) * 0x2c1b3c6du;
    value = (value ^ value >> 12) * 0x297a2d39u;
    return static_cast<float>(value >> 8) / 8388608.f - 1;
}

float Eased(float share) { return share * share * (3 - 2 * share); }

}   // namespace

GradientFill::GradientFill(const Gradient& gradient, float alpha, const Grain& grain, const Rect& area)
    : _course(gradient.Course), _area(area), _steps(steps) {
    const auto split = [&](Color c) {
        const float opacity = static_cast<float>(c.A) / 255 * alpha * 256;
        return std::array<float, 4>{static_cast<float>(c.B) * opacity, static_cast<float>(c.G) * opacity,
                                    static_cast<float>(c.R) * opacity, 255 * opacity};
    };
    const size_t last = gradient.Colors.size() - 1;
    for (size_t i = 0; i < _steps.size(); ++i) {
        const float at = static_cast<float>(i) / (steps - 1) * static_cast<float>(last);
        const size_t left = std::min(static_cast<size_t>(at), last);
        const auto a = split(gradient.Colors[left]), b = split(gradient.Colors[std::min(left + 1, last)]);
        for (size_t part = 0; part < 4; ++part)
            _steps[i][part] = static_cast<int>(a[part] + (b[part] - a[part]) * (at - static_cast<float>(left)));
    }
    if (grain.Strength == 0) return;
    // Large spots with smaller ones in them.
    _spots.push_back(MakeSpots(grain, area, 1, 0.6f, 0));
    _spots.push_back(MakeSpots(grain, area, 0.43f, 0.4f, 1));
}

GradientFill::Spots GradientFill::MakeSpots(const Grain& grain, const Rect& area, float size, float strength,
                                            int seed) {
    Spots spots{grain.Height * size, grain.Strength * strength, seed, {}, {}};
    for (int x = 0; x < static_cast<int>(area.W) + 2; ++x) {
        const float at = static_cast<float>(x) / (grain.Length * size), left = std::floor(at);
        spots.Left.push_back(static_cast<int>(left));
        spots.Share.push_back(Eased(at - left));
    }
    return spots;
}

void GradientFill::FindLight(int x, int y, size_t count) {
    _light.assign(count, 256);
    const int begin = x - static_cast<int>(_area.X);
    for (const Spots& spots : _spots) {
        const float down = (static_cast<float>(y) - _area.Y) / spots.Height, top = std::floor(down);
        const float share = Eased(down - top);
        const auto spot = [&](int column) {
            const int row = static_cast<int>(top);
            const float above = Random(column, row, spots.Seed), below = Random(column, row + 1, spots.Seed);
            return (above + (below - above) * share) * spots.Strength * 256;
        };
        int column = -1;
        float left = 0, right = 0;
        for (size_t i = 0; i < count; ++i) {
            const auto at = static_cast<size_t>(
                std::clamp(begin + static_cast<int>(i), 0, static_cast<int>(spots.Left.size()) - 1));
            if (spots.Left[at] != column) {
                column = spots.Left[at];
                left = spot(column);
                right = spot(column + 1);
            }
            _light[i] += left + (right - left) * spots.Share[at];
        }
    }
}

const GradientFill::Parts& GradientFill::At(float place) const {
    return _steps[static_cast<size_t>(std::clamp(place, 0.f, 1.f) * (steps - 1) + 0.5f)];
}

void GradientFill::FillRow(int x, int y, std::span<uint32_t> row) {
    if (_course == Gradient::Way::Down && _spots.empty()) return FillPlainRow(x, y, row);
    FindLight(x, y, row.size());
    const float down = (static_cast<float>(y) + 0.5f - _area.Y) / _area.H;
    for (size_t i = 0; i < row.size(); ++i) {
        const int column = x + static_cast<int>(i);
        const float across = (static_cast<float>(column) + 0.5f - _area.X) / _area.W;
        const float place = _course == Gradient::Way::Down     ? down
                            : _course == Gradient::Way::Across ? across
                            : _course == Gradient::Way::Diagonal
                                ? (across + down) / 2
                                : std::sqrt((2 * across - 1) * (2 * across - 1) + (2 * down - 1) * (2 * down - 1));
        row[i] = Joined(At(place), static_cast<int>(_light[i]), spreadPattern[y & 3][column & 3]);
    }
}

void GradientFill::FillPlainRow(int x, int y, std::span<uint32_t> row) const {
    const Parts& parts = At((static_cast<float>(y) + 0.5f - _area.Y) / _area.H);
    std::array<uint32_t, 4> pattern;
    for (size_t i = 0; i < 4; ++i)
        pattern[i] = Joined(parts, 256, spreadPattern[y & 3][(static_cast<size_t>(x) + i) & 3]);
    for (size_t i = 0; i < row.size(); ++i) row[i] = pattern[i & 3];
}

}   // namespace engine
