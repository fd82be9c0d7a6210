#include "engine/draw/pixel/PixelOps.h"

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
    static Lanes LoadSome(const uint32_t* from, int count) {
        return {_mm256_maskload_epi32(reinterpret_cast<const int*>(from), First(count))};
    }
    static Lanes All(uint32_t value) { return {_mm256_set1_epi32(static_cast<int>(value))}; }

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
    const __m256i alphas = _mm256_set_epi32(0x0f0f0f0f, 0x0b0b0b0b, 0x07070707, 0x03030303, 0x0f0f0f0f, 0x0b0b0b0b,
                                            0x07070707, 0x03030303);
    return Inverse({_mm256_shuffle_epi8(a.Value, alphas)});
}

__m256i Product(__m256i a, __m256i b) {   // divided by 255, rounded
    return _mm256_mulhi_epu16(_mm256_add_epi16(_mm256_mullo_epi16(a, b), _mm256_set1_epi16(128)),
                              _mm256_set1_epi16(257));
}

Lanes Times(Lanes a, Lanes b) {
    const __m256i zero = _mm256_setzero_si256();
    return {_mm256_packus_epi16(Product(_mm256_unpacklo_epi8(a.Value, zero), _mm256_unpacklo_epi8(b.Value, zero)),
                                Product(_mm256_unpackhi_epi8(a.Value, zero), _mm256_unpackhi_epi8(b.Value, zero)))};
}

using Ints = int32_t __attribute__((vector_size(32)));
using Words = uint32_t __attribute__((vector_size(32)));

Words Ramp() { return Words{0, 1, 2, 3, 4, 5, 6, 7}; }

struct Pairs {
    Words Left, Right;
};
[[gnu::always_inline]] inline Pairs GatherPairs(const uint32_t* from, Ints index) {
    const auto two = [](const uint32_t* first, const uint32_t* second) {
        return _mm_castsi128_ps(_mm_unpacklo_epi64(_mm_loadl_epi64(reinterpret_cast<const __m128i*>(first)),
                                                   _mm_loadl_epi64(reinterpret_cast<const __m128i*>(second))));
    };
    const __m256 a = _mm256_set_m128(two(from + index[4], from + index[5]), two(from + index[0], from + index[1]));
    const __m256 b = _mm256_set_m128(two(from + index[6], from + index[7]), two(from + index[2], from + index[3]));
    return {Words(_mm256_shuffle_ps(a, b, 0x88)), Words(_mm256_shuffle_ps(a, b, 0xdd))};
}

Words Between(Words a, Words b, Words share) {   // in 16-bit halves; share of 32768
    const __m256i way = _mm256_sub_epi16(__m256i(b), __m256i(a));
    return Words(_mm256_add_epi16(__m256i(a), _mm256_mulhrs_epi16(way, __m256i(share))));
}

#include "engine/draw/pixel/PixelOpsWide.inl"

#include "engine/draw/pixel/PixelOps.inl"

}   // namespace
}   // namespace engine
#pragma GCC pop_options

const engine::PixelOps* engine::Avx2PixelOps() {
    static const PixelOps ops{"AVX2", Cover, CoverTinted, CoverPlain, FadeBy, Sample, CoverSampled};
    return __builtin_cpu_supports("avx2") ? &ops : nullptr;
}

#else
const engine::PixelOps* engine::Avx2PixelOps() { return nullptr; }
#endif
