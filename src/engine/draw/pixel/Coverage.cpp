#include "engine/draw/pixel/Coverage.h"

#include "engine/draw/Rect.h"
#include "engine/draw/pixel/PixelOps.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine {
namespace {

// a * b / 255, rounded. Within 16 bits, so that the compiler can work on many at once.
uint8_t Times(uint8_t a, uint8_t b) {
    const auto product = static_cast<uint16_t>(a * b + 128);
    return static_cast<uint8_t>(static_cast<uint16_t>(product + (product >> 8)) >> 8);
}

// Calls function(own value, other value) wherever a shape placed at x, y overlaps this one.
template <class Function>
void Overlay(Coverage& own, const Coverage& other, int x, int y, Function function) {
    const PixelRect area = Common({0, 0, own.Width(), own.Height()}, {x, y, x + other.Width(), y + other.Height()});
    if (area.IsEmpty()) return;
    const int width = area.Width();
    for (int row = area.Top; row < area.Bottom; ++row) {
        uint8_t* to = own.Row(row) + area.Left;
        const uint8_t* from = other.Row(row - y) + (area.Left - x);
        for (int column = 0; column < width; ++column) function(to[column], from[column]);
    }
}

// Columns side by side that are worked on at once, in a form that the compiler turns into wide instructions.
using Strip = std::array<uint8_t, 16>;

// Each value becomes the average of a window that slides down the strip.
void Average(const std::vector<Strip>& from, std::vector<Strip>& to, int radius) {
    const int height = static_cast<int>(from.size());
    const auto factor = static_cast<uint32_t>(65536 / (2 * radius + 1) + 1);
    std::array<uint16_t, 16> sums{};
    static constexpr Strip emptyStrip{};
    const auto at = [&](int y) -> const Strip& {
        return y < 0 || y >= height ? emptyStrip : from[static_cast<size_t>(y)];
    };
    for (int y = -radius; y < height; ++y) {
        const Strip &next = at(y + radius), &last = at(y - radius - 1);
        for (size_t i = 0; i < 16; ++i) sums[i] = static_cast<uint16_t>(sums[i] + next[i] - last[i]);
        if (y < 0) continue;
        Strip& result = to[static_cast<size_t>(y)];
        for (size_t i = 0; i < 16; ++i) result[i] = static_cast<uint8_t>(sums[i] * factor >> 16);
    }
}

void BlurDown(Coverage& shape, int radius) {
    std::vector<Strip> strip(static_cast<size_t>(shape.Height())), other(strip.size());
    for (int x = 0; x < shape.Width(); x += 16) {
        const int count = std::min(16, shape.Width() - x);
        for (size_t y = 0; y < strip.size(); ++y)
            std::copy_n(shape.Row(static_cast<int>(y)) + x, count, strip[y].begin());
        // Three averages in a row come close to a bell curve.
        Average(strip, other, radius);
        Average(other, strip, radius);
        Average(strip, other, radius);
        for (size_t y = 0; y < strip.size(); ++y)
            std::copy_n(other[y].begin(), count, shape.Row(static_cast<int>(y)) + x);
    }
}

Coverage Turned(const Coverage& shape) {   // columns become rows
    Coverage turned(shape.Height(), shape.Width());
    constexpr int block = 32;
    for (int top = 0; top < shape.Height(); top += block)
        for (int x = 0; x < shape.Width(); ++x) {
            uint8_t* to = turned.Row(x);
            for (int y = top; y < std::min(top + block, shape.Height()); ++y) to[y] = shape.Row(y)[x];
        }
    return turned;
}

}   // namespace

Coverage::Coverage(int width, int height)
    : _width(std::max(width, 0)),
      _height(std::max(height, 0)),
      _values(static_cast<size_t>(_width) * static_cast<size_t>(_height)) {}

Coverage Coverage::OpacityOf(const Pixels& pixels) {
    Coverage result(pixels.Width(), pixels.Height());
    for (int y = 0; y < pixels.Height(); ++y)
        std::transform(pixels.Row(y), pixels.Row(y) + pixels.Width(), result.Row(y),
                       [](uint32_t value) { return static_cast<uint8_t>(value >> 24); });
    return result;
}

void Coverage::Join(const Coverage& other, int x, int y) {
    Overlay(*this, other, x, y, [](uint8_t& own, uint8_t value) { own = std::max(own, value); });
}

void Coverage::Keep(const Coverage& other, int x, int y, bool outside) {
    if (!outside) {   // nothing is left beyond the other's border
        const PixelRect area = Common({0, 0, _width, _height}, {x, y, x + other.Width(), y + other.Height()});
        for (int row = 0; row < _height; ++row) {
            const bool crossed = row >= area.Top && row < area.Bottom && !area.IsEmpty();
            std::fill(Row(row), Row(row) + (crossed ? area.Left : _width), uint8_t{0});
            if (crossed) std::fill(Row(row) + area.Right, Row(row) + _width, uint8_t{0});
        }
    }
    const uint8_t flip = outside ? 255 : 0;
    Overlay(*this, other, x, y, [flip](uint8_t& own, uint8_t value) { own = Times(own, value ^ flip); });
}

void Coverage::Blur(float radius) {
    const int reach = std::min(static_cast<int>(std::lround(radius / 2)), 120);
    if (reach < 1) return;
    BlurDown(*this, reach);
    Coverage turned = Turned(*this);
    BlurDown(turned, reach);
    *this = Turned(turned);
}

void Coverage::Grow(float radius) {
    if (!(radius > 0) || IsEmpty()) return;
    // The shape joined with itself, moved around by each point of a round brush. The brush's solid rows are joined
    // whole, from a copy that is widened step by step; only its soft rim goes point by point.
    const auto shareAt = [radius](int dx, int dy) {
        const float distance = std::hypot(static_cast<float>(dx), static_cast<float>(dy));
        return static_cast<uint8_t>(std::clamp(radius + 0.5f - distance, 0.f, 1.f) * 255);
    };
    const Coverage before = *this;
    Coverage widened = before;
    const int reach = static_cast<int>(std::ceil(radius));
    for (int dx = 0; dx <= reach; ++dx) {
        for (const int side : {-dx, dx}) widened.Join(before, side, 0);
        for (int dy = -reach; dy <= reach; ++dy) {
            const uint8_t share = shareAt(dx, dy);
            if (share == 255 && shareAt(dx + 1, dy) < 255) Join(widened, 0, dy);
            if (share == 0 || share == 255) continue;
            for (const int side : {-dx, dx})
                Overlay(*this, before, side, dy,
                        [share](uint8_t& own, uint8_t value) { own = std::max(own, Times(value, share)); });
        }
    }
}

void Put(Pixels& to, const Pixels& from, int x, int y, uint8_t opacity) {
    const PixelRect area = Common({0, 0, to.Width(), to.Height()}, {x, y, x + from.Width(), y + from.Height()});
    if (area.IsEmpty()) return;
    FastestPixelOps().CoverTinted(to.Row(area.Top) + area.Left, to.Stride(), from.Row(area.Top - y) + area.Left - x,
                                  from.Stride(), area.Width(), area.Height(), opacity * 0x01010101u);
}

void Paint(Pixels& to, int x, int y, const Coverage& shape, const FillColors& fill) {
    const PixelRect area = Common({0, 0, to.Width(), to.Height()}, {x, y, x + shape.Width(), y + shape.Height()});
    if (area.IsEmpty()) return;
    std::vector<uint32_t> row(static_cast<size_t>(area.Width())), cover(row.size());
    for (int line = area.Top; line < area.Bottom; ++line) {
        fill(area.Left - x, line - y, row);
        std::transform(shape.Row(line - y) + area.Left - x, shape.Row(line - y) + area.Right - x, cover.begin(),
                       [](uint8_t value) { return uint32_t{value} << 24; });
        FastestPixelOps().FadeBy(row.data(), cover.data(), area.Width(), false);
        FastestPixelOps().Cover(to.Row(line) + area.Left, 0, row.data(), 0, area.Width(), 1);
    }
}

FillColors Plain(Color color) {
    return [value = Premultiplied(color)](int, int, std::span<uint32_t> row) { std::ranges::fill(row, value); };
}

}   // namespace engine
