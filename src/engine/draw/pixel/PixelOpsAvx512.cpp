#include "engine/draw/pixel/PixelOps.h"

#ifdef __x86_64__

#include <immintrin.h>

#include <algorithm>
#include <cstddef>

// For the functions below alone: the rest of the program must run without these instructions.
#pragma GCC push_options
#pragma GCC target("avx512f,avx512bw,avx512vl")

namespace engine {
namespace {

struct Lanes {
    static constexpr int Count = 16;
    __m512i Value;

    static Lanes Load(const uint32_t* from) { return {_mm512_loadu_si512(from)}; }
    static Lanes LoadSome(const uint32_t* from, int count) { return {_mm512_maskz_loadu_epi32(First(count), from)}; }
    static Lanes All(uint32_t value) { return {_mm512_set1_epi32(static_cast<int>(value))}; }

    static __mmask16 First(int count) { return static_cast<__mmask16>((1u << count) - 1); }
};

void Store(uint32_t* to, Lanes a) { _mm512_storeu_si512(to, a.Value); }
void StoreSome(uint32_t* to, Lanes a, int count) { _mm512_mask_storeu_epi32(to, Lanes::First(count), a.Value); }

Lanes Inverse(Lanes a) { return {_mm512_xor_si512(a.Value, _mm512_set1_epi32(-1))}; }
Lanes Add(Lanes a, Lanes b) { return {_mm512_adds_epu8(a.Value, b.Value)}; }

Lanes Uncovered(Lanes a) {
    const __m512i alphas = _mm512_set4_epi32(0x0f0f0f0f, 0x0b0b0b0b, 0x07070707, 0x03030303);
    return Inverse({_mm512_shuffle_epi8(a.Value, alphas)});
}

__m512i Product(__m512i a, __m512i b) {   // divided by 255, rounded
    return _mm512_mulhi_epu16(_mm512_add_epi16(_mm512_mullo_epi16(a, b), _mm512_set1_epi16(128)),
                              _mm512_set1_epi16(257));
}

Lanes Times(Lanes a, Lanes b) {
    const __m512i zero = _mm512_setzero_si512();
    return {_mm512_packus_epi16(Product(_mm512_unpacklo_epi8(a.Value, zero), _mm512_unpacklo_epi8(b.Value, zero)),
                                Product(_mm512_unpackhi_epi8(a.Value, zero), _mm512_unpackhi_epi8(b.Value, zero)))};
}

using Ints = int32_t __attribute__((vector_size(64)));
using Words = uint32_t __attribute__((vector_size(64)));

Words Ramp() { return Words{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15}; }

struct Pairs {
    Words Left, Right;
};
[[gnu::always_inline]] inline Pairs GatherPairs(const uint32_t* from, Ints index) {
    const __m512i zero = _mm512_setzero_si512();
    const auto first = __m256i(__builtin_shufflevector(index, index, 0, 1, 2, 3, 4, 5, 6, 7));
    const auto second = __m256i(__builtin_shufflevector(index, index, 8, 9, 10, 11, 12, 13, 14, 15));
    const __m512i a = _mm512_mask_i32gather_epi64(zero, 0xff, first, from, 4);
    const __m512i b = _mm512_mask_i32gather_epi64(zero, 0xff, second, from, 4);
    return {Words(_mm512_permutex2var_epi32(a, __m512i(Ramp() * 2), b)),
            Words(_mm512_permutex2var_epi32(a, __m512i(Ramp() * 2 + 1), b))};
}

Words Between(Words a, Words b, Words share) {   // in 16-bit halves; share of 32768
    const __m512i way = _mm512_sub_epi16(__m512i(b), __m512i(a));
    return Words(_mm512_add_epi16(__m512i(a), _mm512_mulhrs_epi16(way, __m512i(share))));
}

#include "engine/draw/pixel/PixelOpsWide.inl"

#include "engine/draw/pixel/PixelOps.inl"

// 8 x 8 pixels of an image, held in four registers. Picking from them is far quicker than gathering from memory.
class Patch {
public:
    [[gnu::always_inline]] Patch(const uint32_t* corner, ptrdiff_t stride) {
#pragma GCC unroll 4
        for (int i = 0; i < 4; ++i, corner += 2 * stride) {
            const auto *even = reinterpret_cast<const __m256i*>(corner),
                       *odd = reinterpret_cast<const __m256i*>(corner + stride);
            _rows[i] = __m512i(
                __builtin_shufflevector(_mm256_loadu_si256(even), _mm256_loadu_si256(odd), 0, 1, 2, 3, 4, 5, 6, 7));
        }
    }

    [[gnu::always_inline]] Words At(Ints index) const {
        const auto at = __m512i(index);
        return Words(_mm512_mask_blend_epi32(_mm512_test_epi32_mask(at, _mm512_set1_epi32(32)),
                                             _mm512_permutex2var_epi32(_rows[0], at, _rows[1]),
                                             _mm512_permutex2var_epi32(_rows[2], at, _rows[3])));
    }

private:
    __m512i _rows[4];
};

// One coordinate of the image, as it changes over a block of 4 x 4 pixels and from block to block.
struct BlockAxis {
    [[gnu::always_inline]] BlockAxis(int32_t start, int32_t across, int32_t down, int32_t low, int32_t high)
        : Points(Ints(Ramp() & 3) * across + Ints(Ramp() >> 2) * down + start),
          Least(start + 3 * (std::min(across, 0) + std::min(down, 0))),
          Step(4 * across),
          Low(low),
          High(high) {}

    [[gnu::always_inline]] Ints Inside() const { return Clamped(Points, Ints{} + Low, Ints{} + High); }
    int32_t PatchStart() const { return std::clamp(Least >> 16, Low >> 16, (High >> 16) - 6); }
    [[gnu::always_inline]] void Advance() {
        Points += Step;
        Least += Step;
    }

    Ints Points;
    int32_t Least, Step, Low, High;
};

void CoverBand(uint32_t* to, int toStride, int width, int height, const SampleBand& band, uint32_t tint) {
    const SampleLine line = band.First;
    BlockAxis across(line.X, line.StepX, band.DownX, line.MinX, line.MaxX);
    BlockAxis down(line.Y, line.StepY, band.DownY, line.MinY, line.MaxY);
    const Lanes tints = Lanes::All(tint);
    for (; width > 0; width -= 4, to += 4, across.Advance(), down.Advance()) {
        const int32_t left = across.PatchStart(), top = down.PatchStart();
        const Patch patch(line.From + ptrdiff_t{top} * line.Stride + left, line.Stride);
        const Ints x = across.Inside(), y = down.Inside();
        const Ints index = (y >> 16) * 8 + (x >> 16) - (top * 8 + left);
        Lanes over = Filtered({patch.At(index), patch.At(index + 1)}, {patch.At(index + 8), patch.At(index + 9)}, x, y);
        if (tint != 0xffffffff) over = Times(over, tints);

        const auto columns = __mmask8(width >= 4 ? 15 : (1 << width) - 1);
        __m128i rows[4] = {};
#pragma GCC unroll 4
        for (int i = 0; i < 4; ++i)
            if (i < height) rows[i] = _mm_maskz_loadu_epi32(columns, to + ptrdiff_t{i} * toStride);
        const Lanes under{__m512i(__builtin_shufflevector(__builtin_shufflevector(rows[0], rows[1], 0, 1, 2, 3),
                                                          __builtin_shufflevector(rows[2], rows[3], 0, 1, 2, 3), 0, 1,
                                                          2, 3, 4, 5, 6, 7))};
        const __m512i sum = Add(over, Times(under, Uncovered(over))).Value;
        rows[0] = __builtin_shufflevector(sum, sum, 0, 1);
        rows[1] = __builtin_shufflevector(sum, sum, 2, 3);
        rows[2] = __builtin_shufflevector(sum, sum, 4, 5);
        rows[3] = __builtin_shufflevector(sum, sum, 6, 7);
#pragma GCC unroll 4
        for (int i = 0; i < 4; ++i)
            if (i < height) _mm_mask_storeu_epi32(to + ptrdiff_t{i} * toStride, columns, rows[i]);
    }
}

}   // namespace
}   // namespace engine
#pragma GCC pop_options

const engine::PixelOps* engine::Avx512PixelOps() {
    static const PixelOps ops{"AVX-512", Cover, CoverTinted, CoverPlain, FadeBy, Sample, CoverSampled, CoverBand};
    return __builtin_cpu_supports("avx512bw") && __builtin_cpu_supports("avx512vl") ? &ops : nullptr;
}

#else
const engine::PixelOps* engine::Avx512PixelOps() { return nullptr; }
#endif
