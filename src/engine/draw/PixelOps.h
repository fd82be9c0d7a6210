#pragma once

#include <cstdint>

namespace engine {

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

    // Mixes a premultiplied colour into a row, as much of it as its opacity says. The row keeps its own opacity.
    void (*MixIn)(uint32_t* row, int width, uint32_t color);

    // Reads along a line through an image, smoothly. Coordinates and steps are in 1/65536 pixel; every point and its
    // right and lower neighbours must lie inside.
    void (*Sample)(uint32_t* to, int count, const uint32_t* from, int stride, int32_t x, int32_t y, int32_t stepX,
                   int32_t stepY);
};

// The fastest form that this processor runs. All give the same pixels.
const PixelOps& FastestPixelOps();

// Each form, or none where the processor lacks it.
const PixelOps* PlainPixelOps();
const PixelOps* Sse2PixelOps();
const PixelOps* Avx2PixelOps();
const PixelOps* Avx512PixelOps();

}   // namespace engine
