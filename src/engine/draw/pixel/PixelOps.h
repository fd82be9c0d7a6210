#pragma once

#include <cstdint>
#include <cstdlib>

namespace engine {

// A line through an image, in 1/65536 pixel. Points beyond the limits count as lying on them; a point on the limits and
// its right and lower neighbours must be readable.
struct SampleLine {
    const uint32_t* From;
    int32_t Stride;
    int32_t X, Y, StepX, StepY;
    int32_t MinX, MaxX, MinY, MaxY;
};

// Parallel lines, one for each row of the canvas.
struct SampleBand {
    static constexpr int MostRows = 4;

    SampleLine First;
    int32_t DownX, DownY;   // from one line to the next

    // Whether 4 x 4 pixels of the canvas always lie within 8 x 8 readable pixels of the image, as CoverBand needs.
    bool IsCompact() const {
        const auto fits = [](int64_t across, int64_t down, int64_t low, int64_t high) {
            return std::abs(across) + std::abs(down) <= 2 << 16 && high - low >= 6 << 16;
        };
        return fits(First.StepX, DownX, First.MinX, First.MaxX) && fits(First.StepY, DownY, First.MinY, First.MaxY);
    }
};

// Walks a SampleLine one pixel at a time.
class SampleCursor {
public:
    explicit SampleCursor(const SampleLine& line) : _line(line), _x(line.X), _y(line.Y) {}

    struct Point {
        const uint32_t* Corner;   // the upper left of the four pixels around it
        int Right, Down;          // how near it is to the others, of 128
    };
    Point Next() {
        const int64_t x = _x < _line.MinX ? _line.MinX : _x > _line.MaxX ? _line.MaxX : _x;
        const int64_t y = _y < _line.MinY ? _line.MinY : _y > _line.MaxY ? _line.MaxY : _y;
        _x += _line.StepX;
        _y += _line.StepY;
        return {_line.From + (y >> 16) * _line.Stride + (x >> 16), static_cast<int>(x >> 9 & 127),
                static_cast<int>(y >> 9 & 127)};
    }
    int Stride() const { return _line.Stride; }

private:
    SampleLine _line;
    int64_t _x, _y;
};

// The innermost loops of drawing, on premultiplied pixels. Strides count pixels.
struct PixelOps {
    const char* Name;

    // Puts an area over another one; `tint` multiplies each channel, the opacity included.
    void (*Cover)(uint32_t* to, int toStride, const uint32_t* from, int fromStride, int width, int height);
    void (*CoverTinted)(uint32_t* to, int toStride, const uint32_t* from, int fromStride, int width, int height,
                        uint32_t tint);
    void (*CoverPlain)(uint32_t* to, int toStride, int width, int height, uint32_t color);

    // A row times the opacity of another row, or times what that leaves.
    void (*FadeBy)(uint32_t* row, const uint32_t* mask, int width, bool inverted);

    // Reads along a line with bilinear filtering; the second form puts the tinted result over what is there.
    void (*Sample)(uint32_t* to, int count, const SampleLine& line);
    void (*CoverSampled)(uint32_t* to, int count, const SampleLine& line, uint32_t tint);

    // CoverSampled for up to four rows at once. Null where that would be no quicker.
    void (*CoverBand)(uint32_t* to, int toStride, int width, int height, const SampleBand& band,
                      uint32_t tint) = nullptr;
};

// Returns the fastest implementation that this processor supports. All produce the same pixels.
const PixelOps& FastestPixelOps();

// Each form, or null where the processor lacks it.
const PixelOps* PlainPixelOps();
const PixelOps* Sse2PixelOps();
const PixelOps* Avx2PixelOps();
const PixelOps* Avx512PixelOps();
const PixelOps* NeonPixelOps();

}   // namespace engine
