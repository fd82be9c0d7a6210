/*
 * Puts one recorded command onto a target, within a given area. Execute sorts commands by cost:
 * unturned plain rectangles and unscaled pictures go straight to the pixel operations, turned or
 * scaled pictures through CoverWith, and whatever is masked, grey, flashing, dissolving, mirrored
 * or in need of faded edges through ExecuteInPieces. There each piece of a row is fetched into a
 * buffer, changed step by step and then blended. Positions in an image are counted from the
 * canvas's corner and not from the area, so no seams show where neighbouring areas are drawn
 * separately.
 */
#include "engine/draw/DrawCommand.h"

#include "engine/draw/pixel/PixelOps.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <utility>
#include <vector>

namespace engine {
namespace {

// Rows that need more than one step are worked on in pieces of this length, on the stack.
constexpr int pieceLength = 512;
using Piece = std::array<uint32_t, pieceLength>;

constexpr double onePixel = 65536;   // one pixel in the coordinates of a SampleLine

// Scales all four channels alike, which keeps a premultiplied pixel valid: 0x80808080 with a share
// of 128 becomes 0x40404040.
uint32_t Times(uint32_t value, uint32_t share) {   // share of 255
    const auto part = [&](int shift) { return ((value >> shift & 255) * share + 127) / 255 << shift; };
    return part(24) | part(16) | part(8) | part(0);
}

// Columns of the canvas, without To itself. The range is empty when To is not above From.
struct Range {
    int From, To;
};

// One coordinate of an image or rectangle, as it changes over the canvas. It is counted from the canvas's corner in
// whole numbers, so that a pixel comes out the same however the canvas is cut into areas.
class Coordinate {
public:
    // Nothing shows where it is below `low` or above `high`.
    Coordinate(float perX, float perY, float atOrigin, double low, double high)
        : _perX(Fixed(perX)),
          _perY(Fixed(perY)),
          _start(Fixed(double{atOrigin} + (double{perX} + perY) / 2 - 0.5)),
          _low(Fixed(low)),
          _high(Fixed(high)),
          _xPerUnit(_perX == 0 ? 0 : 1 / static_cast<double>(_perX)) {}

    // The start is taken at the middle of canvas pixel (0, 0), less half an image pixel, so a
    // whole number means the centre of an image pixel. At scale 1 without a shift, column 0 gives
    // 0; for an image shown at half size it gives 0.5, midway between its pixels 0 and 1.
    int64_t At(int x, int y) const { return _start + _perX * x + _perY * y; }
    int64_t Step() const { return _perX; }
    int64_t StepDown() const { return _perY; }

    // Narrows a row to the pixels that may show.
    void Narrow(Range& range, int y) const {
        const int64_t first = At(0, y);
        // The coordinate is the same along the whole row, so the row shows entirely or not at all.
        // There is no step to divide by either.
        if (_perX == 0) {
            if (first < _low || first > _high) range.To = range.From;
            return;
        }
        const double a = static_cast<double>(_low - first) * _xPerUnit,
                     b = static_cast<double>(_high - first) * _xPerUnit;
        // A mirrored image has a negative step, which swaps the two crossings, hence min and max.
        // Clamping comes before the cast, so far-off crossings still fit an int.
        range.From = static_cast<int>(std::clamp<double>(std::min(a, b), range.From, range.To));
        // To is exclusive, hence the 1. Ten pixels shown at half size have limits -1 and 10, a
        // start of 0.5 and a step of 2: the crossings are -0.75 and 4.75, and columns 0 to 4
        // remain.
        range.To = static_cast<int>(std::clamp<double>(std::max(a, b) + 1, range.From, range.To));
    }

private:
    static int64_t Fixed(double value) {
        // The cast cuts towards zero, so half a unit is added away from zero to round. The limit
        // leaves room in 64 bits for the products in At, and as the first argument of std::max it
        // also replaces a NaN.
        return static_cast<int64_t>(std::min(1e14, std::max(-1e14, value * onePixel)) + std::copysign(0.5, value));
    }

    int64_t _perX, _perY, _start, _low, _high;
    double _xPerUnit;
};

// Maps the rows of the canvas onto a part of an image. With soft edges the part fades out over one pixel; otherwise its
// edge pixels are repeated.
class ImageRows {
public:
    // Centres of a part from 0 to 10 lie at 0 to 9, so a soft edge is gone at -1 and 10, the
    // limits given to the coordinates. The pixels are held by reference, so the image has to
    // outlive this object.
    ImageRows(const Image& image, const PixelRect& part, bool isSoft, const Matrix& toImage)
        : _pixels(image.Content()),
          _part(part),
          _isSoft(isSoft),
          _isWhole(part == PixelRect{0, 0, image.Width(), image.Height()}),
          _x(toImage.XX, toImage.XY, toImage.X, part.Left - 1, part.Right),
          _y(toImage.YX, toImage.YY, toImage.Y, part.Top - 1, part.Bottom) {}

    Range Shown(Range range, int y) const {
        // Hard edges repeat without end, so the range is left as it is and the command's bounds
        // alone decide where the part stops.
        if (!_isSoft) return range;
        _x.Narrow(range, y);
        _y.Narrow(range, y);
        return range;
    }

    // Whether Line is all there is to it. A soft part within an image has other pixels around it, not clear ones.
    bool NeedsNoFading() const { return !_isSoft || _isWhole; }

    SampleLine Line(int x, int y) const {
        const int out = _isSoft && _isWhole;   // into the image's clear border
        // The last four values limit where samples are taken. A soft image 64 pixels wide allows
        // -1 to 64, so its edge blends with the clear border; otherwise it is 0 to 63, which
        // repeats the edge pixels.
        return {_pixels.Row(0),
                _pixels.Stride(),
                Narrowed(_x.At(x, y)),
                Narrowed(_y.At(x, y)),
                Narrowed(_x.Step()),
                Narrowed(_y.Step()),
                (_part.Left - out) * 65536,
                (_part.Right - 1 + out) * 65536,
                (_part.Top - out) * 65536,
                (_part.Bottom - 1 + out) * 65536};
    }

    SampleBand Band(int x, int y) const { return {Line(x, y), Narrowed(_x.StepDown()), Narrowed(_y.StepDown())}; }

    void Read(uint32_t* to, int count, int x, int y) const {
        // What lies outside the shown range is cleared and not skipped, because the caller uses
        // the whole buffer, for instance as a mask.
        const Range shown = Shown({x, x + count}, y);
        std::fill(to, to + (shown.From - x), 0);
        std::fill(to + (shown.To - x), to + count, 0);
        FastestPixelOps().Sample(to + (shown.From - x), shown.To - shown.From, Line(shown.From, y));
        if (NeedsNoFading()) return;
        for (int i = shown.From; i < shown.To; ++i) {
            // Each side gives a share of 255, so the product is full at 255 * 255 and is divided
            // once by 255 for Times. In a corner both sides fade together.
            const int64_t share =
                Inside(_x.At(i, y), _part.Left, _part.Right) * Inside(_y.At(i, y), _part.Top, _part.Bottom);
            if (share < 255 * 255) to[i - x] = Times(to[i - x], static_cast<uint32_t>(share / 255));
        }
    }

private:
    // 16384 pixels in either direction, which keeps positions and steps within the 32 bits of a
    // SampleLine.
    static constexpr int64_t far = 1 << 30;

    static int32_t Narrowed(int64_t value) { return static_cast<int32_t>(std::clamp<int64_t>(value, -far, far)); }
    static int64_t Inside(int64_t at, int64_t first, int64_t end) {   // of 255
        // Measures from the points where the part has faded out, one pixel before its first centre
        // and at `end`. Half a pixel before the first centre 32768 >> 8 gives 128, about half;
        // from the first centre on it is full.
        return std::clamp<int64_t>(std::min(at - (first - 1) * 65536, end * 65536 - at) >> 8, 0, 255);
    }

    const Pixels& _pixels;
    PixelRect _part;
    bool _isSoft, _isWhole;
    Coordinate _x, _y;
};

// How much of a pixel around `at` lies between 0 and `length`.
float Overlap(float at, float length) {
    // Taking the difference of both ends also handles lengths below one pixel: at 0.2 with length
    // 0.5 it is 0.7 - 0.2, so a hairline gets fainter but does not vanish.
    return std::clamp(at + 0.5f, 0.f, 1.f) - std::clamp(at + 0.5f - length, 0.f, 1.f);
}

void PlainRow(uint32_t* to, int count, const DrawCommand& command, int x, int y) {
    for (int i = 0; i < count; ++i) {
        const float middleX = static_cast<float>(x + i) + 0.5f, middleY = static_cast<float>(y) + 0.5f;
        // Maps the middle of the canvas pixel back into the rectangle, where the sides are
        // upright, and multiplies the overlaps of both directions. This is what smooths the edges
        // of a turned rectangle.
        const float share = Overlap(command.ToImage.MapX(middleX, middleY), command.Width) *
                            Overlap(command.ToImage.MapY(middleX, middleY), command.Height);
        to[i] = Times(command.Tint, static_cast<uint32_t>(share * 255 + 0.5f));
    }
}

void SectorRow(uint32_t* to, int count, const DrawMask& mask, int x, int y) {
    const auto direction = [](float degrees) {
        const float angle = degrees * std::numbers::pi_v<float> / 180;
        // 0 degrees gives (0, -1), which is up as y goes down, and growing angles turn clockwise.
        return std::pair{std::sin(angle), -std::cos(angle)};
    };
    const auto [startX, startY] = direction(mask.FromDegrees);
    const auto [endX, endY] = direction(mask.FromDegrees + mask.Degrees);
    for (int i = 0; i < count; ++i) {
        const float dx = static_cast<float>(x + i) + 0.5f - mask.X, dy = static_cast<float>(y) + 0.5f - mask.Y;
        // As the directions have length 1, these cross products are distances in pixels from the
        // two edges. The added 0.5 centres a soft rim, one pixel wide, on each edge.
        const float pastStart = std::clamp(startX * dy - startY * dx + 0.5f, 0.f, 1.f),
                    beforeEnd = std::clamp(dx * endY - dy * endX + 0.5f, 0.f, 1.f);
        // Up to 180 degrees a pixel has to be on the right side of both edges, beyond that one is
        // enough. A full circle and an empty sector are set apart, because their edges coincide
        // and would leave a half-covered line.
        const float share = mask.Degrees >= 360   ? 1
                            : mask.Degrees <= 0   ? 0
                            : mask.Degrees <= 180 ? std::min(pastStart, beforeEnd)
                                                  : std::max(pastStart, beforeEnd);
        // The share goes into the opacity byte, as in the pixels read from a mask's image.
        to[i] = static_cast<uint32_t>(share * 255 + 0.5f) << 24;
    }
}

// Follows the chain from the innermost mask by its Next indices until one is negative, fading the
// row by each in turn. `count` must not exceed pieceLength, the size of the buffer.
void ApplyMasks(uint32_t* row, int count, std::span<const DrawMask> masks, int index, int x, int y) {
    Piece shape;
    for (; index >= 0; index = masks[static_cast<size_t>(index)].Next) {
        const DrawMask& mask = masks[static_cast<size_t>(index)];
        if (mask.Shape) {
            const PixelRect whole{0, 0, mask.Shape->Width(), mask.Shape->Height()};
            ImageRows(*mask.Shape, whole, true, mask.ToImage).Read(shape.data(), count, x, y);
        } else {
            SectorRow(shape.data(), count, mask, x, y);
        }
        FastestPixelOps().FadeBy(row, shape.data(), count, mask.Outside);
    }
}

void TurnGrey(uint32_t* row, int count) {
    for (int i = 0; i < count; ++i) {
        const uint32_t value = row[i];
        // The weights add up to 256, so white stays 255. An average is never above the brightest
        // channel, so the grey of a premultiplied pixel does not exceed its opacity.
        const uint32_t light = ((value >> 16 & 255) * 77 + (value >> 8 & 255) * 150 + (value & 255) * 29) >> 8;
        row[i] = (value & 0xff000000u) | light * 0x010101u;
    }
}

// Mixes a premultiplied colour into everything but dark lines, so that a figure keeps its shape.
void LightUp(uint32_t* row, int count, uint32_t flash) {
    constexpr uint32_t darkest = 64;
    // Divides by 255 with rounding but without a division: 255 times 255 gives 255.
    const auto times = [](uint32_t a, uint32_t b) { return (a * b + 128) * 257 >> 16; };
    for (int i = 0; i < count; ++i) {
        const uint32_t own = row[i], opacity = own >> 24;
        const uint32_t brightest = std::max({own >> 16 & 255, own >> 8 & 255, own & 255});
        // Rises from nothing at brightness 64 to the full flash at 128; 96 gives a share of 128.
        // The brightness is the premultiplied one, so faint pixels count as dark.
        const uint32_t share = std::min((std::max(brightest, darkest) - darkest) * 4, 255u);
        // The flash is scaled by the pixel's own opacity, which itself is kept, so clear pixels
        // stay clear and the outline does not change.
        const uint32_t rest = 255 - times(flash >> 24, share), light = times(opacity, share);
        const auto mixed = [&](int shift) {
            return (times(own >> shift & 255, rest) + times(flash >> shift & 255, light)) << shift;
        };
        row[i] = opacity << 24 | mixed(16) | mixed(8) | mixed(0);
    }
}

// A square of spots that fits to itself on all sides. Every value from 0 to 255 is equally frequent.
using Flakes = std::array<uint8_t, 64 * 64>;

const Flakes& TheFlakes() {
    // Built on first use. The language lets one thread build a local static while others wait, so
    // drawing on several threads needs no lock here.
    static const Flakes flakes = [] {
        std::vector<std::pair<float, size_t>> heights;
        for (size_t i = 0; i < Flakes().size(); ++i) {
            // 64 steps make a full turn, and the waves below use whole multiples of x and y, so
            // the right side continues on the left and the bottom at the top.
            const float x = static_cast<float>(i % 64) * std::numbers::pi_v<float> / 32,
                        y = static_cast<float>(i / 64) * std::numbers::pi_v<float> / 32;
            const float height = std::sin(4 * x + 3 * std::sin(2 * y)) + std::sin(5 * y + 2 * std::sin(3 * x)) +
                                 0.7f * std::sin(9 * x - 7 * y) + 0.7f * std::sin(8 * y + 6 * x);
            heights.emplace_back(height, i);
        }
        // Ranks replace the heights to make the values equally frequent: 4096 ranks give each of
        // the 256 values 16 times. The index in the pair settles ties, so the order is definite.
        std::ranges::sort(heights);
        Flakes made;
        for (size_t rank = 0; rank < heights.size(); ++rank)
            made[heights[rank].second] = static_cast<uint8_t>(rank * 256 / heights.size());
        return made;
    }();
    return flakes;
}

void Dissolve(uint32_t* row, int count, int gone, int x, int y) {
    constexpr int fadingValues = 24;   // values over which a flake fades out
    const Flakes& flakes = TheFlakes();
    // The limit runs from -24 to 256, so that both ends are exact: with `gone` at 0 even flake 0
    // is whole, with 255 even flake 255 is gone. At 128 the limit is 116: flakes up to 116 are
    // gone and those from 140 on are whole.
    const int limit = gone * (256 + fadingValues) / 255 - fadingValues;
    for (int i = 0; i < count; ++i) {
        // The masks repeat the pattern every 64 pixels in both directions.
        const int flake = flakes[static_cast<size_t>((y & 63) * 64 + ((x + i) & 63))];
        const int share = std::clamp((flake - limit) * 255 / fadingValues, 0, 255);
        if (share < 255) row[i] = Times(row[i], static_cast<uint32_t>(share));
    }
}

// The command's own pixels for a piece of a row, before they are put on the canvas.
void FetchRow(uint32_t* to, int count, const DrawCommand& command, const ImageRows* placed, int x, int y) {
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
            // The shifts lead from canvas to image positions. Nothing is checked here, so the
            // command's bounds must lie within the picture once shifted.
            std::copy_n(pixels.Row(y + command.ShiftY) + x + command.ShiftX, count, to);
            break;
        case DrawCommand::Kind::Mirrored: {
            // ShiftX is the image column that belongs to canvas column 0, and columns fall as x
            // rises. With a shift of 163, canvas column 100 reads column 63 and the next one 62.
            const uint32_t* last = pixels.Row(y + command.ShiftY) + command.ShiftX - x;
            for (int i = 0; i < count; ++i) to[i] = last[-i];
            break;
        }
        case DrawCommand::Kind::Placed:
            placed->Read(to, count, x, y);
            break;
    }
    // Grey comes before the flash, so the flash keeps its colour on a grey picture.
    if (command.Grey) TurnGrey(to, count);
    if (command.Flash != 0) LightUp(to, count, command.Flash);
}

// The part of a row that a turned rectangle of plain colour may touch.
Range PlainRange(const DrawCommand& command, Range range, int y) {
    const Matrix& to = command.ToImage;
    // Counted from pixel centres, the rectangle can touch pixels from -1 to Width. The extra tenth
    // covers rounding differences to PlainRow, which works in floats; a range too wide merely adds
    // clear pixels.
    Coordinate(to.XX, to.XY, to.X, -1.1, command.Width + 0.1).Narrow(range, y);
    Coordinate(to.YX, to.YY, to.Y, -1.1, command.Height + 0.1).Narrow(range, y);
    return range;
}

// Puts a turned or scaled image that needs no fading over the area.
void CoverWith(const ImageRows& rows, uint32_t tint, Pixels& target, const PixelRect& area) {
    const PixelOps& ops = FastestPixelOps();
    // Several rows are done at once where the pixel operations offer it and the band is compact,
    // otherwise one at a time.
    const int rowsAtOnce = ops.CoverBand && rows.Band(area.Left, area.Top).IsCompact() ? SampleBand::MostRows : 1;
    for (int y = area.Top; y < area.Bottom; y += rowsAtOnce) {
        const int height = std::min(rowsAtOnce, area.Bottom - y);
        // Starts inside out, so the first row that shows anything sets both ends. If none does,
        // From stays above To and the band is skipped.
        Range any{area.Right, area.Left};   // a row that is longer than its own range only adds clear pixels
        for (int row = y; row < y + height; ++row) {
            const Range shown = rows.Shown({area.Left, area.Right}, row);
            if (shown.From < shown.To) any = {std::min(any.From, shown.From), std::max(any.To, shown.To)};
        }
        if (any.From >= any.To) continue;
        uint32_t* to = target.Row(y) + any.From;
        if (rowsAtOnce == 1)
            ops.CoverSampled(to, any.To - any.From, rows.Line(any.From, y), tint);
        else
            ops.CoverBand(to, target.Width(), any.To - any.From, height, rows.Band(any.From, y), tint);
    }
}

// `placed` is null unless the command is a turned or scaled image.
void ExecuteInPieces(const DrawCommand& command, const ImageRows* placed, std::span<const DrawMask> masks,
                     Pixels& target, const PixelRect& area) {
    const PixelOps& ops = FastestPixelOps();
    // A plain colour already has the tint in its fetched pixels and would get it twice.
    const bool tinted = command.Picture && command.Tint != 0xffffffff;
    Piece piece;
    for (int y = area.Top; y < area.Bottom; ++y) {
        Range range{area.Left, area.Right};
        if (command.Way == DrawCommand::Kind::Placed)
            range = placed ? placed->Shown(range, y) : PlainRange(command, range, y);
        // The pieces follow the shown range, but each is fetched by its canvas position, so where
        // they are cut does not matter to the result.
        for (int x = range.From; x < range.To; x += pieceLength) {
            const int count = std::min(pieceLength, range.To - x);
            FetchRow(piece.data(), count, command, placed, x, y);
            if (command.Gone > 0)   // the flakes move with the picture
                Dissolve(piece.data(), count, command.Gone, x - command.Bounds.Left, y - command.Bounds.Top);
            // Masks are placed on the canvas and take canvas positions, unlike the flakes, which
            // count from the command's bounds.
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
    // The direct copies below do no further checks and rely on this area lying within both the
    // command and the part to redraw.
    const PixelRect area = Common(command.Bounds, within);
    if (area.IsEmpty()) return;
    const PixelOps& ops = FastestPixelOps();
    // The tint is left out, since the direct ways below can apply it themselves.
    const bool isPlainLook = command.Mask < 0 && !command.Grey && command.Flash == 0 && command.Gone == 0;
    if (command.Picture && command.Way == DrawCommand::Kind::Placed) {
        const ImageRows rows(*command.Picture, command.Part, command.SoftEdges, command.ToImage);
        // `rows` lives on this stack frame, which is enough as both calls finish their drawing
        // before they return.
        if (!isPlainLook || !rows.NeedsNoFading()) return ExecuteInPieces(command, &rows, masks, target, area);
        return CoverWith(rows, command.Tint, target, area);
    }
    if (command.Way != DrawCommand::Kind::Copy || !isPlainLook)
        return ExecuteInPieces(command, nullptr, masks, target, area);

    uint32_t* to = target.Row(area.Top) + area.Left;
    if (!command.Picture) {
        // An opacity of 255 hides what is below, so the pixels are overwritten without blending.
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
        // The tint is looked at before the picture's opacity, because a tint can make an opaque
        // picture translucent and then a bare copy would be wrong.
        ops.CoverTinted(to, target.Width(), from, pixels.Stride(), area.Width(), area.Height(), command.Tint);
    } else if (command.Picture->IsOpaque()) {
        for (int y = 0; y < area.Height(); ++y)
            std::copy_n(from + static_cast<ptrdiff_t>(y) * pixels.Stride(), area.Width(),
                        to + static_cast<ptrdiff_t>(y) * target.Width());
    } else {
        ops.Cover(to, target.Width(), from, pixels.Stride(), area.Width(), area.Height());
    }
}

}   // namespace engine
