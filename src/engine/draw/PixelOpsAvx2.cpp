#include "engine/draw/PixelOps.h"

#ifdef __x86_64__

#include <immintrin.h>

// For the functions below alone: the rest of the program must run without these instructions.
#pragma GCC push_options
#pragma GCC target("avx2")

namespace engine {
namespace {

struct Lanes {
    static constexpr int Count = 8;
    __m256i Value;

    static Lanes Load(const uint32_t* from) { return {_mm256_loadu_si256(reinterpret_cast<const __m256i*>(from))}; }
    // Lanes past `count` become zero and their memory is not touched, so a row may end right at
    // the edge of its buffer.
    static Lanes LoadSome(const uint32_t* from, int count) {
        return {_mm256_maskload_epi32(reinterpret_cast<const int*>(from), First(count))};
    }
    static Lanes All(uint32_t value) { return {_mm256_set1_epi32(static_cast<int>(value))}; }

    // A count of 3 sets lanes 0, 1 and 2 to all ones, because only those numbers are below 3.
    static __m256i First(int count) {
        return _mm256_cmpgt_epi32(_mm256_set1_epi32(count), _mm256_setr_epi32(0, 1, 2, 3, 4, 5, 6, 7));
    }
};

void Store(uint32_t* to, Lanes a) { _mm256_storeu_si256(reinterpret_cast<__m256i*>(to), a.Value); }
void StoreSome(uint32_t* to, Lanes a, int count) {
    _mm256_maskstore_epi32(reinterpret_cast<int*>(to), Lanes::First(count), a.Value);
}

Lanes Inverse(Lanes a) { return {_mm256_xor_si256(a.Value, _mm256_set1_epi32(-1))}; }
Lanes Add(Lanes a, Lanes b) { return {_mm256_adds_epu8(a.Value, b.Value)}; }

Lanes Uncovered(Lanes a) {
    // The shuffle works within each 128-bit half, hence the same pattern twice. An opacity of 0x40
    // ends as 0xbf in all four bytes.
    const __m256i alphas = _mm256_set_epi32(0x0f0f0f0f, 0x0b0b0b0b, 0x07070707, 0x03030303, 0x0f0f0f0f, 0x0b0b0b0b,
                                            0x07070707, 0x03030303);
    return Inverse({_mm256_shuffle_epi8(a.Value, alphas)});
}

// The largest sum, 255 * 255 + 128 = 65153, still fits 16 unsigned bits.
__m256i Product(__m256i a, __m256i b) {   // divided by 255, rounded
    return _mm256_mulhi_epu16(_mm256_add_epi16(_mm256_mullo_epi16(a, b), _mm256_set1_epi16(128)),
                              _mm256_set1_epi16(257));
}

// Unpacking and packing both keep to their 128-bit halves, so the pixels come back in their old
// order.
Lanes Times(Lanes a, Lanes b) {
    const __m256i zero = _mm256_setzero_si256();
    return {_mm256_packus_epi16(Product(_mm256_unpacklo_epi8(a.Value, zero), _mm256_unpacklo_epi8(b.Value, zero)),
                                Product(_mm256_unpackhi_epi8(a.Value, zero), _mm256_unpackhi_epi8(b.Value, zero)))};
}

#include "engine/draw/PixelOps.inl"

// Differences are signed. With shares up to 127 a step stays within 32385, so 16 bits suffice.
__m256i Between(__m256i a, __m256i b, __m256i share) {   // share of 128
    const __m256i step = _mm256_mullo_epi16(_mm256_sub_epi16(b, a), share);
    return _mm256_add_epi16(a, _mm256_srai_epi16(_mm256_add_epi16(step, _mm256_set1_epi16(64)), 7));
}

__m256i Pairs(const uint32_t* first, const uint32_t* second) {   // each with its right neighbour
    const __m128i one = _mm_loadl_epi64(reinterpret_cast<const __m128i*>(first)),
                  other = _mm_loadl_epi64(reinterpret_cast<const __m128i*>(second));
    return _mm256_cvtepu8_epi16(_mm_unpacklo_epi64(one, other));
}

// The top seven bits of the fraction: 0x8000, half a pixel, gives 64. The upper half comes first
// in the call.
__m256i Shares(int32_t first, int32_t second) {
    return _mm256_set_m128i(_mm_set1_epi16(static_cast<short>(second >> 9 & 127)),
                            _mm_set1_epi16(static_cast<short>(first >> 9 & 127)));
}

// Two pixels at a time.
void Sample(uint32_t* to, int count, const uint32_t* from, int stride, int32_t x, int32_t y, int32_t stepX,
            int32_t stepY) {
    for (; count >= 2; count -= 2, to += 2) {
        const int32_t nextX = x + stepX, nextY = y + stepY;
        const uint32_t* const corner = from + static_cast<int64_t>(y >> 16) * stride + (x >> 16);
        const uint32_t* const next = from + static_cast<int64_t>(nextY >> 16) * stride + (nextX >> 16);
        const __m256i column = Between(Pairs(corner, next), Pairs(corner + stride, next + stride), Shares(y, nextY));
        // Shifting each half by 8 bytes lays the right neighbour over the left one; only the lower
        // four words of each half count afterwards.
        const __m256i result = Between(column, _mm256_srli_si256(column, 8), Shares(x, nextX));
        const __m256i bytes = _mm256_packus_epi16(result, result);
        to[0] = static_cast<uint32_t>(_mm256_extract_epi32(bytes, 0));
        to[1] = static_cast<uint32_t>(_mm256_extract_epi32(bytes, 4));
        x = nextX + stepX;
        y = nextY + stepY;
    }
    // One pixel at most is left, and x and y already point at it.
    if (count > 0) Sse2PixelOps()->Sample(to, count, from, stride, x, y, stepX, stepY);
}

}   // namespace
}   // namespace engine
#pragma GCC pop_options

const engine::PixelOps* engine::Avx2PixelOps() {
    static const PixelOps ops{"AVX2", Cover, CoverTinted, CoverPlain, FadeBy, MixIn, Sample};
    return __builtin_cpu_supports("avx2") ? &ops : nullptr;
}

#else
const engine::PixelOps* engine::Avx2PixelOps() { return nullptr; }
#endif
