/*
 * Works on shapes kept as one byte of coverage per pixel: takes them from an image's opacity,
 * joins, cuts, blurs and grows them, and paints them onto pixels with a fill. Two shapes meet in
 * Overlay, which visits just the pixels they share. Blur and Grow keep the size of the shape, so
 * what would spread past its border is cut off, and a shape needs a margin beforehand.
 */
#include "engine/draw/Coverage.h"

#include "engine/draw/PixelOps.h"
#include "engine/draw/Rect.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

uint8_t Times(int a, int b) { return static_cast<uint8_t>((a * b + 127) / 255); }

// Calls function(own value, other value) wherever a shape put at x, y lies on this one.
template <class Function>
void Overlay(Coverage& own, const Coverage& other, int x, int y, Function function) {
    const PixelRect area = Common({0, 0, own.Width(), own.Height()}, {x, y, x + other.Width(), y + other.Height()});
    for (int row = area.Top; row < area.Bottom; ++row) {
        uint8_t* to = own.Row(row);
        const uint8_t* from = other.Row(row - y);
        for (int column = area.Left; column < area.Right; ++column) function(to[column], from[column - x]);
    }
}

// The average over a window that slides down all columns at once.
void BlurDown(Coverage& shape, int radius) {
    // Rows that leave the window must still have their old values, so the sums are read from a
    // copy while the shape is overwritten.
    const Coverage before = shape;
    const int height = shape.Height();
    const auto width = static_cast<size_t>(shape.Width());
    // Dividing by the window becomes a multiplication and a shift. The added 1 makes up for the
    // truncated quotient: for radius 1 the factor is 21846, and three full rows, 765, give 255
    // again and not 254.
    const uint32_t window = static_cast<uint32_t>(2 * radius + 1), factor = 65536 / window + 1;
    std::vector<uint32_t> sums(width);
    const auto add = [&](int y) {
        // Rows beyond the border count as empty while the divisor stays the full window, so a
        // shape that touches the border fades there.
        if (y < 0 || y >= height) return;
        const uint8_t* row = before.Row(y);
        for (size_t x = 0; x < width; ++x) sums[x] += row[x];
    };
    const auto take = [&](int y) {
        if (y < 0 || y >= height) return;
        const uint8_t* row = before.Row(y);
        for (size_t x = 0; x < width; ++x) sums[x] -= row[x];
    };
    // Sums just the rows before row `radius`, since the loop below adds row y + radius itself
    // before it averages.
    for (int y = 0; y < radius; ++y) add(y);
    for (int y = 0; y < height; ++y) {
        add(y + radius);
        take(y - radius - 1);
        uint8_t* row = shape.Row(y);
        for (size_t x = 0; x < width; ++x) row[x] = static_cast<uint8_t>(std::min(sums[x] * factor >> 16, 255u));
    }
}

Coverage Turned(const Coverage& shape) {   // columns become rows
    Coverage turned(shape.Height(), shape.Width());
    constexpr int kBlock = 32;
    // Goes in strips of 32 rows, so that the source rows being read stay in the cache while x runs
    // across them.
    for (int top = 0; top < shape.Height(); top += kBlock)
        for (int x = 0; x < shape.Width(); ++x) {
            uint8_t* to = turned.Row(x);
            for (int y = top; y < std::min(top + kBlock, shape.Height()); ++y) to[y] = shape.Row(y)[x];
        }
    return turned;
}

}   // namespace

// Negative sizes become zero first; cast to size_t they would ask for a huge buffer.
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

void Coverage::Clear() { std::fill(_values.begin(), _values.end(), uint8_t{0}); }

void Coverage::Join(const Coverage& other, int x, int y) {
    // The larger value wins, so soft edges that overlap do not add up.
    Overlay(*this, other, x, y, [](uint8_t& own, uint8_t value) { own = std::max(own, value); });
}

void Coverage::Keep(const Coverage& other, int x, int y, bool outside) {
    if (!outside) {   // nothing is left beyond the other's border
        const PixelRect area = Common({0, 0, _width, _height}, {x, y, x + other.Width(), y + other.Height()});
        for (int row = 0; row < _height; ++row) {
            // A row that the other shape misses is cleared as a whole, a crossed one just left and
            // right of the common area.
            const bool crossed = row >= area.Top && row < area.Bottom && !area.IsEmpty();
            std::fill(Row(row), Row(row) + (crossed ? area.Left : _width), uint8_t{0});
            if (crossed) std::fill(Row(row) + area.Right, Row(row) + _width, uint8_t{0});
        }
    }
    Overlay(*this, other, x, y, [&](uint8_t& own, uint8_t value) { own = Times(own, outside ? 255 - value : value); });
}

void Coverage::Blur(float radius) {
    // Three averages in a row come close to a bell curve.
    const int reach = static_cast<int>(std::lround(radius / 2));
    // A radius below 1 rounds to no reach and changes nothing. Radius 10 gives a reach of 5, which
    // three passes spread to 15 pixels.
    if (reach < 1) return;
    for (int pass = 0; pass < 3; ++pass) BlurDown(*this, reach);
    // BlurDown works along columns, so the shape is turned for the other direction and turned back
    // at the end.
    Coverage turned = Turned(*this);
    for (int pass = 0; pass < 3; ++pass) BlurDown(turned, reach);
    *this = Turned(turned);
}

void Coverage::Grow(float radius) {
    if (!(radius > 0) || IsEmpty()) return;
    // The shape joined with itself, moved around by each step of a round brush.
    const Coverage before = *this;
    const int reach = static_cast<int>(std::ceil(radius));
    for (int dy = -reach; dy <= reach; ++dy)
        for (int dx = -reach; dx <= reach; ++dx) {
            // The brush has a soft rim: for radius 2 an offset of (1, 1) counts fully, (2, 0) by
            // half and (2, 2) not at all.
            const float share =
                std::clamp(radius + 0.5f - std::hypot(static_cast<float>(dx), static_cast<float>(dy)), 0.f, 1.f);
            if (share == 0 || (dx == 0 && dy == 0)) continue;
            const int part = static_cast<int>(share * 255);
            // Reads from the copy, because pixels that have grown already would grow again with
            // the next offset.
            Overlay(*this, before, dx, dy, [&](uint8_t& own, uint8_t value) {
                own = std::max(own, part == 255 ? value : Times(value, part));
            });
        }
}

void Put(Pixels& to, const Pixels& from, int x, int y, uint8_t opacity) {
    const PixelRect area = Common({0, 0, to.Width(), to.Height()}, {x, y, x + from.Width(), y + from.Height()});
    if (area.IsEmpty()) return;
    // The opacity is repeated in all four bytes, 128 becoming 0x80808080, as premultiplied colours
    // have to fade along with it.
    FastestPixelOps().CoverTinted(to.Row(area.Top) + area.Left, to.Width(), from.Row(area.Top - y) + area.Left - x,
                                  from.Width(), area.Width(), area.Height(), opacity * 0x01010101u);
}

void Paint(Pixels& to, int x, int y, const Coverage& shape, const FillColors& fill) {
    const PixelRect area = Common({0, 0, to.Width(), to.Height()}, {x, y, x + shape.Width(), y + shape.Height()});
    if (area.IsEmpty()) return;
    std::vector<uint32_t> row(static_cast<size_t>(area.Width())), cover(row.size());
    for (int line = area.Top; line < area.Bottom; ++line) {
        // The fill is asked in coordinates of the shape, so its pattern stays in place when the
        // target's border cuts the shape off.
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
