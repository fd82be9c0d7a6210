/*
 * Runs the drawing loops on four pixels at a time in 128-bit registers. Lanes and its functions
 * carry the loops of PixelOps.inl, and Sample, which works pixel by pixel, also finishes odd
 * counts for the AVX2 form. Whether this form exists is settled when compiling, so Sse2PixelOps
 * asks nothing at run time.
 */
#include "engine/draw/PixelOps.h"

#ifdef __SSE2__

#include <emmintrin.h>

#include <cstring>

namespace engine {
namespace {

struct Lanes {
    static constexpr int Count = 4;
    __m128i Value;

    static Lanes Load(const uint32_t* from) { return {_mm_loadu_si128(reinterpret_cast<const __m128i*>(from))}; }
    // SSE2 has no masked load for this, so the pixels pass through a zeroed buffer. That keeps
    // reads inside the row and leaves unused lanes zero; `count` must not exceed 4.
    static Lanes LoadSome(const uint32_t* from, int count) {
        uint32_t values[4] = {};
        std::memcpy(values, from, static_cast<size_t>(count) * 4);
        return Load(values);
    }
    static Lanes All(uint32_t value) { return {_mm_set1_epi32(static_cast<int>(value))}; }
};

void Store(uint32_t* to, Lanes a) { _mm_storeu_si128(reinterpret_cast<__m128i*>(to), a.Value); }
// Only `count` pixels of the target are written; what follows them stays as it was.
void StoreSome(uint32_t* to, Lanes a, int count) {
    uint32_t values[4];
    Store(values, a);
    std::memcpy(to, values, static_cast<size_t>(count) * 4);
}

Lanes Inverse(Lanes a) { return {_mm_xor_si128(a.Value, _mm_set1_epi32(-1))}; }
Lanes Add(Lanes a, Lanes b) { return {_mm_adds_epu8(a.Value, b.Value)}; }

// Without a byte shuffle in SSE2, the opacity is doubled up twice: 0x40, 0x4040, 0x40404040, and
// inverted 0xbfbfbfbf.
Lanes Uncovered(Lanes a) {
    const __m128i alpha = _mm_srli_epi32(a.Value, 24);
    const __m128i two = _mm_or_si128(alpha, _mm_slli_epi32(alpha, 8));
    return Inverse({_mm_or_si128(two, _mm_slli_epi32(two, 16))});
}

// Takes products of two bytes, up to 65025; adding 128 still fits 16 unsigned bits.
__m128i Divided(__m128i product) {   // by 255, rounded
    return _mm_mulhi_epu16(_mm_add_epi16(product, _mm_set1_epi16(128)), _mm_set1_epi16(257));
}

// Bytes are widened to 16 bits for the product, in two halves, and packed again in the same order.
Lanes Times(Lanes a, Lanes b) {
    const __m128i zero = _mm_setzero_si128();
    const auto half = [](__m128i x, __m128i y) { return Divided(_mm_mullo_epi16(x, y)); };
    return {_mm_packus_epi16(half(_mm_unpacklo_epi8(a.Value, zero), _mm_unpacklo_epi8(b.Value, zero)),
                             half(_mm_unpackhi_epi8(a.Value, zero), _mm_unpackhi_epi8(b.Value, zero)))};
}

#include "engine/draw/PixelOps.inl"

// From 10 to 20 with a share of 64: (640 + 64) >> 7 = 5, so 15.
__m128i Between(__m128i a, __m128i b, __m128i share) {   // share of 128
    const __m128i step = _mm_mullo_epi16(_mm_sub_epi16(b, a), share);
    return _mm_add_epi16(a, _mm_srai_epi16(_mm_add_epi16(step, _mm_set1_epi16(64)), 7));
}

void Sample(uint32_t* to, int count, const uint32_t* from, int stride, int32_t x, int32_t y, int32_t stepX,
            int32_t stepY) {
    const __m128i zero = _mm_setzero_si128();
    // Loads a pixel and its right neighbour, eight bytes, as eight 16-bit channels.
    const auto pair = [&](const uint32_t* at) {
        return _mm_unpacklo_epi8(_mm_loadl_epi64(reinterpret_cast<const __m128i*>(at)), zero);
    };
    for (; count > 0; --count, ++to, x += stepX, y += stepY) {
        // Widened to 64 bits before multiplying, so that large images do not overflow the offset.
        const uint32_t* corner = from + static_cast<int64_t>(y >> 16) * stride + (x >> 16);
        const __m128i column = Between(pair(corner), pair(corner + stride), _mm_set1_epi16(y >> 9 & 127));
        // The right neighbour, already mixed downwards, is shifted onto the left one; the lowest
        // four channels are the result.
        const __m128i result = Between(column, _mm_srli_si128(column, 8), _mm_set1_epi16(x >> 9 & 127));
        *to = static_cast<uint32_t>(_mm_cvtsi128_si32(_mm_packus_epi16(result, zero)));
    }
}

constexpr PixelOps kOps{"SSE2", Cover, CoverTinted, CoverPlain, FadeBy, MixIn, Sample};

}   // namespace

const PixelOps* Sse2PixelOps() { return &kOps; }

}   // namespace engine

#else
const engine::PixelOps* engine::Sse2PixelOps() { return nullptr; }
#endif
