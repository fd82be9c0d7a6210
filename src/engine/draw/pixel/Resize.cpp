#include "engine/draw/pixel/Pixels.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace engine {
namespace {

constexpr float growing = 0.8f;   // old pixels per new one: from here on a picture would look blurred

// A pixel as four numbers, while many are added up.
struct Sum {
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
    int First = 0;
    std::vector<float> Weights;
};

// Keeps fine lines when a picture shrinks.
float CatmullRom(float distance) {
    const float x = std::abs(distance);
    if (x < 1) return 1 + x * x * (1.5f * x - 2.5f);
    if (x < 2) return 2 + x * (-4 + x * (2.5f - 0.5f * x));
    return 0;
}

// Smooths the steps of slanted edges when it grows.
float Spline(float distance) {
    const float x = std::abs(distance);
    if (x < 1) return 2 / 3.f + x * x * (x / 2 - 1);
    if (x < 2) return (2 - x) * (2 - x) * (2 - x) / 6;
    return 0;
}

std::vector<Blend> Blends(int from, int to) {
    const float step = static_cast<float>(from) / static_cast<float>(to);
    const float reach = std::max(step, 1.f);   // shrinking: each new pixel gathers more old ones
    std::vector<Blend> blends(static_cast<size_t>(to));
    for (int i = 0; i < to; ++i) {
        Blend& blend = blends[static_cast<size_t>(i)];
        const float middle = (static_cast<float>(i) + 0.5f) * step - 0.5f;
        const int first = static_cast<int>(std::ceil(middle - 2 * reach)),
                  last = static_cast<int>(std::floor(middle + 2 * reach));
        blend.First = std::clamp(first, 0, from - 1);
        blend.Weights.resize(static_cast<size_t>(std::clamp(last, 0, from - 1) - blend.First + 1));
        float sum = 0;
        for (int k = first; k <= last; ++k) {
            const float distance = (static_cast<float>(k) - middle) / reach;
            const float weight = step < growing ? Spline(distance) : CatmullRom(distance);
            blend.Weights[static_cast<size_t>(std::clamp(k, 0, from - 1) - blend.First)] += weight;
            sum += weight;
        }
        for (float& weight : blend.Weights) weight /= sum;
    }
    return blends;
}

// The least and the greatest value around each one, along rows or columns.
void Spread(std::vector<Sum>& values, size_t width, size_t step, int reach, bool greatest) {
    const std::vector<Sum> before = values;
    const size_t height = values.size() / width;
    const auto length = static_cast<int>(step == 1 ? width : height);
    for (size_t i = 0; i < values.size(); ++i) {
        const int at = static_cast<int>(step == 1 ? i % width : i / width);
        for (int k = std::max(-reach, -at); k <= std::min(reach, length - 1 - at); ++k) {
            const Sum& other = before[i + static_cast<size_t>(k) * step];
            for (int part = 0; part < 4; ++part)
                values[i].Parts[part] = greatest ? std::max(values[i].Parts[part], other.Parts[part])
                                                 : std::min(values[i].Parts[part], other.Parts[part]);
        }
    }
}

// A picture grown `times` has edges that many pixels wide. This makes them one pixel wide again and leaves soft
// gradients alone: values near one side of an edge move to that side.
void Sharpen(std::vector<Sum>& values, size_t width, float times) {
    const int reach = static_cast<int>(std::ceil(times));
    std::vector<Sum> low = values, high = values;
    for (const size_t step : {size_t{1}, width}) {
        Spread(low, width, step, reach, false);
        Spread(high, width, step, reach, true);
    }
    for (size_t i = 0; i < values.size(); ++i)
        for (int part = 0; part < 4; ++part) {
            const float from = low[i].Parts[part], range = high[i].Parts[part] - from;
            if (range < 1) continue;
            const float share = (values[i].Parts[part] - from) / range;
            values[i].Parts[part] = from + range * std::clamp(0.5f + (share - 0.5f) * times, 0.f, 1.f);
        }
}

}   // namespace

Pixels Pixels::Resized(int width, int height) const {
    Pixels result(width, height);
    if (IsEmpty() || result.IsEmpty()) return result;
    const std::vector<Blend> columns = Blends(_width, width), rows = Blends(_height, height);

    // First every row to the new width, then the columns.
    std::vector<Sum> narrow(static_cast<size_t>(width) * static_cast<size_t>(_height));
    std::vector<Sum> old(static_cast<size_t>(_width));
    for (int y = 0; y < _height; ++y) {
        std::transform(Row(y), Row(y) + _width, old.begin(), Split);
        Sum* to = &narrow[static_cast<size_t>(y) * static_cast<size_t>(width)];
        for (const Blend& blend : columns) {
            for (size_t k = 0; k < blend.Weights.size(); ++k)
                to->Add(old[static_cast<size_t>(blend.First) + k], blend.Weights[k]);
            ++to;
        }
    }
    std::vector<Sum> all(static_cast<size_t>(width) * static_cast<size_t>(height));
    for (int y = 0; y < height; ++y) {
        Sum* line = &all[static_cast<size_t>(y) * static_cast<size_t>(width)];
        const Blend& blend = rows[static_cast<size_t>(y)];
        for (size_t k = 0; k < blend.Weights.size(); ++k) {
            const Sum* from = &narrow[(static_cast<size_t>(blend.First) + k) * static_cast<size_t>(width)];
            for (int x = 0; x < width; ++x) line[x].Add(from[x], blend.Weights[k]);
        }
    }
    const float times = static_cast<float>(width) / static_cast<float>(_width);
    if (times * growing > 1) Sharpen(all, static_cast<size_t>(width), times);
    std::transform(all.begin(), all.end(), result.Row(0), Join);
    return result;
}

}   // namespace engine
