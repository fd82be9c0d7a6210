#include "engine/draw/DrawCommand.h"

#include "engine/draw/PixelOps.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <utility>
#include <vector>

namespace engine {
namespace {

// Rows that need more than one step are worked on in pieces of this length, on the stack.
constexpr int kPiece = 512;
using Piece = std::array<uint32_t, kPiece>;

constexpr float kOne = 65536;   // one pixel in the coordinates of PixelOps::Sample

// A line of the canvas as it runs through an image.
struct Path {
    int64_t X = 0, Y = 0, StepX, StepY;

    // Counted from the canvas's left border, so that a row comes out the same in one piece and in several.
    Path(const Matrix& toImage, int x, int y)
        : StepX(std::llround(toImage.XX * kOne)), StepY(std::llround(toImage.YX * kOne)) {
        const float middle = static_cast<float>(y) + 0.5f;
        X = std::llround((toImage.MapX(0.5f, middle) - 0.5f) * kOne) + StepX * x;
        Y = std::llround((toImage.MapY(0.5f, middle) - 0.5f) * kOne) + StepY * x;
    }
    int64_t XAt(int i) const { return X + StepX * i; }
    int64_t YAt(int i) const { return Y + StepY * i; }
};

struct Range {
    int From, To;
};

// Narrows a range to the steps whose value lies within [low, high].
void Narrow(Range& range, int64_t start, int64_t step, int64_t low, int64_t high) {
    const auto inside = [&](int i) { return start + step * i >= low && start + step * i <= high; };
    if (step != 0) {
        const auto at = [&](int64_t value) {
            const double i = static_cast<double>(value - start) / static_cast<double>(step);
            return static_cast<int>(std::clamp(i, -1e6, 1e6));
        };
        const int a = at(low), b = at(high);
        range = {std::clamp(std::min(a, b) - 1, range.From, range.To),
                 std::clamp(std::max(a, b) + 2, range.From, range.To)};
    }
    while (range.From < range.To && !inside(range.From)) ++range.From;
    while (range.From < range.To && !inside(range.To - 1)) --range.To;
}

// One pixel near the edge of a part: neighbours outside are clear, or those of the edge go on.
uint32_t SampleAtEdge(const Pixels& pixels, const PixelRect& part, bool soft, int64_t x, int64_t y) {
    uint32_t corners[4];
    const int left = static_cast<int>(std::clamp<int64_t>(x >> 16, -2, 1 << 20)),
              top = static_cast<int>(std::clamp<int64_t>(y >> 16, -2, 1 << 20));
    for (int i = 0; i < 4; ++i) {
        const int column = left + i % 2, row = top + i / 2;
        const int nearX = std::clamp(column, part.Left, part.Right - 1),
                  nearY = std::clamp(row, part.Top, part.Bottom - 1);
        corners[i] = soft && (nearX != column || nearY != row) ? 0 : pixels.Row(nearY)[nearX];
    }
    uint32_t result;
    PlainPixelOps()->Sample(&result, 1, corners, 2, static_cast<int32_t>(x & 0xffff), static_cast<int32_t>(y & 0xffff),
                            0, 0);
    return result;
}

void SampleRow(uint32_t* to, int count, const Pixels& pixels, const PixelRect& part, bool soft, const Path& path) {
    const auto fixed = [](int value) { return int64_t{value} << 16; };
    Range inner{0, count};
    Narrow(inner, path.X, path.StepX, fixed(part.Left), fixed(part.Right - 1) - 1);
    Narrow(inner, path.Y, path.StepY, fixed(part.Top), fixed(part.Bottom - 1) - 1);
    Range seen{0, count};
    if (soft) {
        Narrow(seen, path.X, path.StepX, fixed(part.Left - 1), fixed(part.Right));
        Narrow(seen, path.Y, path.StepY, fixed(part.Top - 1), fixed(part.Bottom));
    }
    if (inner.From >= inner.To) inner = {seen.From, seen.From};

    std::fill(to, to + seen.From, 0);
    std::fill(to + std::max(seen.To, seen.From), to + count, 0);
    for (int i = seen.From; i < inner.From; ++i) to[i] = SampleAtEdge(pixels, part, soft, path.XAt(i), path.YAt(i));
    for (int i = inner.To; i < seen.To; ++i) to[i] = SampleAtEdge(pixels, part, soft, path.XAt(i), path.YAt(i));
    if (inner.From < inner.To)
        FastestPixelOps().Sample(to + inner.From, inner.To - inner.From, pixels.Row(0), pixels.Width(),
                                 static_cast<int32_t>(path.XAt(inner.From)), static_cast<int32_t>(path.YAt(inner.From)),
                                 static_cast<int32_t>(path.StepX), static_cast<int32_t>(path.StepY));
}

// How much of a pixel around `at` lies between 0 and `length`.
float Overlap(float at, float length) {
    return std::clamp(at + 0.5f, 0.f, 1.f) - std::clamp(at + 0.5f - length, 0.f, 1.f);
}

uint32_t Times(uint32_t value, uint32_t share) {   // share of 255
    const auto part = [&](int shift) { return ((value >> shift & 255) * share + 127) / 255 << shift; };
    return part(24) | part(16) | part(8) | part(0);
}

void PlainRow(uint32_t* to, int count, const DrawCommand& command, int x, int y) {
    for (int i = 0; i < count; ++i) {
        const float middleX = static_cast<float>(x + i) + 0.5f, middleY = static_cast<float>(y) + 0.5f;
        const float share = Overlap(command.ToImage.MapX(middleX, middleY), command.Width) *
                            Overlap(command.ToImage.MapY(middleX, middleY), command.Height);
        to[i] = Times(command.Tint, static_cast<uint32_t>(share * 255 + 0.5f));
    }
}

void SectorRow(uint32_t* to, int count, const DrawMask& mask, int x, int y) {
    const auto direction = [](float degrees) {
        const float angle = degrees * std::numbers::pi_v<float> / 180;
        return std::pair{std::sin(angle), -std::cos(angle)};
    };
    const auto [startX, startY] = direction(mask.FromDegrees);
    const auto [endX, endY] = direction(mask.FromDegrees + mask.Degrees);
    for (int i = 0; i < count; ++i) {
        const float dx = static_cast<float>(x + i) + 0.5f - mask.X, dy = static_cast<float>(y) + 0.5f - mask.Y;
        const float pastStart = std::clamp(startX * dy - startY * dx + 0.5f, 0.f, 1.f),
                    beforeEnd = std::clamp(dx * endY - dy * endX + 0.5f, 0.f, 1.f);
        const float share = mask.Degrees >= 360   ? 1
                            : mask.Degrees <= 0   ? 0
                            : mask.Degrees <= 180 ? std::min(pastStart, beforeEnd)
                                                  : std::max(pastStart, beforeEnd);
        to[i] = static_cast<uint32_t>(share * 255 + 0.5f) << 24;
    }
}

void ApplyMasks(uint32_t* row, int count, std::span<const DrawMask> masks, int index, int x, int y) {
    Piece shape;
    for (; index >= 0; index = masks[static_cast<size_t>(index)].Next) {
        const DrawMask& mask = masks[static_cast<size_t>(index)];
        if (mask.Shape) {
            const Pixels& pixels = mask.Shape->Content();
            SampleRow(shape.data(), count, pixels, {0, 0, pixels.Width(), pixels.Height()}, true,
                      Path(mask.ToImage, x, y));
        } else {
            SectorRow(shape.data(), count, mask, x, y);
        }
        FastestPixelOps().FadeBy(row, shape.data(), count, mask.Outside);
    }
}

void TurnGrey(uint32_t* row, int count) {
    for (int i = 0; i < count; ++i) {
        const uint32_t value = row[i];
        const uint32_t light = ((value >> 16 & 255) * 77 + (value >> 8 & 255) * 150 + (value & 255) * 29) >> 8;
        row[i] = (value & 0xff000000u) | light * 0x010101u;
    }
}

// A square of spots that fits to itself on all sides. Every value from 0 to 255 is equally frequent.
using Flakes = std::array<uint8_t, 64 * 64>;

const Flakes& TheFlakes() {
    static const Flakes flakes = [] {
        std::vector<std::pair<float, size_t>> heights;
        for (size_t i = 0; i < Flakes().size(); ++i) {
            const float x = static_cast<float>(i % 64) * std::numbers::pi_v<float> / 32,
                        y = static_cast<float>(i / 64) * std::numbers::pi_v<float> / 32;
            const float height = std::sin(4 * x + 3 * std::sin(2 * y)) + std::sin(5 * y + 2 * std::sin(3 * x)) +
                                 0.7f * std::sin(9 * x - 7 * y) + 0.7f * std::sin(8 * y + 6 * x);
            heights.emplace_back(height, i);
        }
        std::ranges::sort(heights);
        Flakes made;
        for (size_t rank = 0; rank < heights.size(); ++rank)
            made[heights[rank].second] = static_cast<uint8_t>(rank * 256 / heights.size());
        return made;
    }();
    return flakes;
}

void Dissolve(uint32_t* row, int count, int gone, int x, int y) {
    constexpr int kEdge = 24;   // values over which a flake fades out
    const Flakes& flakes = TheFlakes();
    const int limit = gone * (256 + kEdge) / 255 - kEdge;
    for (int i = 0; i < count; ++i) {
        const int flake = flakes[static_cast<size_t>((y & 63) * 64 + ((x + i) & 63))];
        const int share = std::clamp((flake - limit) * 255 / kEdge, 0, 255);
        if (share < 255) row[i] = Times(row[i], static_cast<uint32_t>(share));
    }
}

// The command's own pixels for a piece of a row, before they are put on the canvas.
void FetchRow(uint32_t* to, int count, const DrawCommand& command, int x, int y) {
    if (!command.Picture) {
        if (command.Way == DrawCommand::Kind::Placed)
            PlainRow(to, count, command, x, y);
        else
            std::fill(to, to + count, command.Tint);
        return;
    }
    const Pixels& pixels = command.Picture->Content();
    switch (command.Way) {
        case DrawCommand::Kind::Copy:
            std::copy_n(pixels.Row(y + command.ShiftY) + x + command.ShiftX, count, to);
            break;
        case DrawCommand::Kind::Mirrored: {
            const uint32_t* last = pixels.Row(y + command.ShiftY) + command.ShiftX - x;
            for (int i = 0; i < count; ++i) to[i] = last[-i];
            break;
        }
        case DrawCommand::Kind::Placed:
            SampleRow(to, count, pixels, command.Part, command.SoftEdges, Path(command.ToImage, x, y));
            break;
    }
    if (command.Grey) TurnGrey(to, count);
    if (command.Flash != 0) FastestPixelOps().MixIn(to, count, command.Flash);
}

void ExecuteInPieces(const DrawCommand& command, std::span<const DrawMask> masks, Pixels& target,
                     const PixelRect& area) {
    const PixelOps& ops = FastestPixelOps();
    const bool tinted = command.Picture && command.Tint != 0xffffffff;
    Piece piece;
    for (int y = area.Top; y < area.Bottom; ++y) {
        for (int x = area.Left; x < area.Right; x += kPiece) {
            const int count = std::min(kPiece, area.Right - x);
            FetchRow(piece.data(), count, command, x, y);
            if (command.Gone > 0)   // the flakes move with the picture
                Dissolve(piece.data(), count, command.Gone, x - command.Bounds.Left, y - command.Bounds.Top);
            if (command.Mask >= 0) ApplyMasks(piece.data(), count, masks, command.Mask, x, y);
            uint32_t* to = target.Row(y) + x;
            if (tinted)
                ops.CoverTinted(to, 0, piece.data(), 0, count, 1, command.Tint);
            else
                ops.Cover(to, 0, piece.data(), 0, count, 1);
        }
    }
}

}   // namespace

void Execute(const DrawCommand& command, std::span<const DrawMask> masks, Pixels& target, const PixelRect& within) {
    const PixelRect area = Common(command.Bounds, within);
    if (area.IsEmpty()) return;
    const bool direct = command.Way == DrawCommand::Kind::Copy && command.Mask < 0 && !command.Grey &&
                        command.Flash == 0 && command.Gone == 0;
    if (!direct) return ExecuteInPieces(command, masks, target, area);

    const PixelOps& ops = FastestPixelOps();
    uint32_t* to = target.Row(area.Top) + area.Left;
    if (!command.Picture) {
        if (command.Tint >= 0xff000000u) {
            for (int y = area.Top; y < area.Bottom; ++y)
                std::fill_n(target.Row(y) + area.Left, area.Width(), command.Tint);
        } else {
            ops.CoverPlain(to, target.Width(), area.Width(), area.Height(), command.Tint);
        }
        return;
    }
    const Pixels& pixels = command.Picture->Content();
    const uint32_t* from = pixels.Row(area.Top + command.ShiftY) + area.Left + command.ShiftX;
    if (command.Tint != 0xffffffff) {
        ops.CoverTinted(to, target.Width(), from, pixels.Width(), area.Width(), area.Height(), command.Tint);
    } else if (command.Picture->IsOpaque()) {
        for (int y = 0; y < area.Height(); ++y)
            std::copy_n(from + static_cast<ptrdiff_t>(y) * pixels.Width(), area.Width(),
                        to + static_cast<ptrdiff_t>(y) * target.Width());
    } else {
        ops.Cover(to, target.Width(), from, pixels.Width(), area.Width(), area.Height());
    }
}

}   // namespace engine
