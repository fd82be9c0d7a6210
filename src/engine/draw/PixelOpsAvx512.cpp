/*
 * Runs the drawing loops on sixteen pixels at a time in 512-bit registers, with mask registers for
 * the ends of rows. Lanes and its functions serve the shared loops, while Pairs, GatherPairs and
 * Between handle reading and mixing neighbouring pixels at scattered places. The included .inl
 * files build on these names, so they have to follow them. The instructions are enabled only up to
 * pop_options; Avx512PixelOps comes after that and asks the processor first.
 */
#include "engine/draw/PixelOps.h"

#ifdef __x86_64__

#include <immintrin.h>

// For the functions below alone: the rest of the program must run without these instructions.
#pragma GCC push_options
#pragma GCC target("avx512f,avx512bw")

namespace engine {
namespace {

struct Lanes {
    static constexpr int Count = 16;
    __m512i Value;

    static Lanes Load(const uint32_t* from) { return {_mm512_loadu_si512(from)}; }
    // Masked-out lanes are zero and are not read, so nothing past the end of a row is touched.
    static Lanes LoadSome(const uint32_t* from, int count) { return {_mm512_maskz_loadu_epi32(First(count), from)}; }
    static Lanes All(uint32_t value) { return {_mm512_set1_epi32(static_cast<int>(value))}; }

    // A count of 3 gives the bits 111; 16 gives 0xffff, since the shift is done in 32 bits.
    static __mmask16 First(int count) { return static_cast<__mmask16>((1u << count) - 1); }
};

void Store(uint32_t* to, Lanes a) { _mm512_storeu_si512(to, a.Value); }
void StoreSome(uint32_t* to, Lanes a, int count) { _mm512_mask_storeu_epi32(to, Lanes::First(count), a.Value); }

Lanes Inverse(Lanes a) { return {_mm512_xor_si512(a.Value, _mm512_set1_epi32(-1))}; }
Lanes Add(Lanes a, Lanes b) { return {_mm512_adds_epu8(a.Value, b.Value)}; }

Lanes Uncovered(Lanes a) {
    // Four numbers repeated in every 128-bit part, because the byte shuffle cannot cross from one
    // part to another.
    const __m512i alphas = _mm512_set4_epi32(0x0f0f0f0f, 0x0b0b0b0b, 0x07070707, 0x03030303);
    return Inverse({_mm512_shuffle_epi8(a.Value, alphas)});
}

// For 255 and 128: 32640 + 128 = 32768, and the upper 16 bits of 32768 * 257 are 128.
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
// Each 64-bit read fetches a pixel and its right neighbour together, so index + 1 must be readable
// too. One gather yields eight such pairs, hence two for the sixteen indices.
[[gnu::always_inline]] inline Pairs GatherPairs(const uint32_t* from, Ints index) {
    const __m512i zero = _mm512_setzero_si512();
    const auto first = __m256i(__builtin_shufflevector(index, index, 0, 1, 2, 3, 4, 5, 6, 7));
    const auto second = __m256i(__builtin_shufflevector(index, index, 8, 9, 10, 11, 12, 13, 14, 15));
    const __m512i a = _mm512_mask_i32gather_epi64(zero, 0xff, first, from, 4);
    const __m512i b = _mm512_mask_i32gather_epi64(zero, 0xff, second, from, 4);
    // Even positions hold the pixels themselves, odd ones their neighbours; selectors from 16 on
    // pick out of `b`.
    return {Words(_mm512_permutex2var_epi32(a, __m512i(Ramp() * 2), b)),
            Words(_mm512_permutex2var_epi32(a, __m512i(Ramp() * 2 + 1), b))};
}

// The multiplication rounds as (way * share + 16384) >> 15. From 10 to 20 with a share of 16384
// this gives 15. Shares are signed 16-bit numbers, so 32767 is the largest.
Words Between(Words a, Words b, Words share) {   // in 16-bit halves; share of 32768
    const __m512i way = _mm512_sub_epi16(__m512i(b), __m512i(a));
    return Words(_mm512_add_epi16(__m512i(a), _mm512_mulhrs_epi16(way, __m512i(share))));
}

#include "engine/draw/PixelOpsWide.inl"

#include "engine/draw/PixelOps.inl"

}   // namespace
}   // namespace engine
#pragma GCC pop_options

const engine::PixelOps* engine::Avx512PixelOps() {
    static const PixelOps ops{"AVX-512", Cover, CoverTinted, CoverPlain, FadeBy, MixIn, Sample, CoverSampled};
    // Asking for avx512bw covers avx512f as well, as the former builds on the latter.
    return __builtin_cpu_supports("avx512bw") ? &ops : nullptr;
}

#else
const engine::PixelOps* engine::Avx512PixelOps() { return nullptr; }
#endif
