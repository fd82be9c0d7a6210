#include "engine/draw/pixel/PixelOps.h"

#ifdef __SSE2__

#include <emmintrin.h>

#include <cstring>

namespace engine {
namespace {

struct Lanes {
    static constexpr int Count = 4;
    __m128i Value;

    static Lanes Load(const uint32_t* from) { return {_mm_loadu_si128(reinterpret_cast<const __m128i*>(from))}; }
    static Lanes LoadSome(const uint32_t* from, int count) {
        uint32_t values[4] = {};
        std::memcpy(values, from, static_cast<size_t>(count) * 4);
        return Load(values);
    }
    static Lanes All(uint32_t value) { return {_mm_set1_epi32(static_cast<int>(value))}; }
};

void Store(uint32_t* to, Lanes a) { _mm_storeu_si128(reinterpret_cast<__m128i*>(to), a.Value); }
void StoreSome(uint32_t* to, Lanes a, int count) {
    uint32_t values[4];
    Store(values, a);
    std::memcpy(to, values, static_cast<size_t>(count) * 4);
}

Lanes Inverse(Lanes a) { return {_mm_xor_si128(a.Value, _mm_set1_epi32(-1))}; }
Lanes Add(Lanes a, Lanes b) { return {_mm_adds_epu8(a.Value, b.Value)}; }

Lanes Uncovered(Lanes a) {
    const __m128i alpha = _mm_srli_epi32(a.Value, 24);
    const __m128i two = _mm_or_si128(alpha, _mm_slli_epi32(alpha, 8));
    return Inverse({_mm_or_si128(two, _mm_slli_epi32(two, 16))});
}

__m128i Divided(__m128i product) {   // by 255, rounded
    return _mm_mulhi_epu16(_mm_add_epi16(product, _mm_set1_epi16(128)), _mm_set1_epi16(257));
}

Lanes Times(Lanes a, Lanes b) {
    const __m128i zero = _mm_setzero_si128();
    const auto half = [](__m128i x, __m128i y) { return Divided(_mm_mullo_epi16(x, y)); };
    return {_mm_packus_epi16(half(_mm_unpacklo_epi8(a.Value, zero), _mm_unpacklo_epi8(b.Value, zero)),
                             half(_mm_unpackhi_epi8(a.Value, zero), _mm_unpackhi_epi8(b.Value, zero)))};
}

__m128i Between(__m128i a, __m128i b, __m128i share) {   // share of 128
    const __m128i step = _mm_mullo_epi16(_mm_sub_epi16(b, a), share);
    return _mm_add_epi16(a, _mm_srai_epi16(_mm_add_epi16(step, _mm_set1_epi16(64)), 7));
}

class Sampler {
public:
    explicit Sampler(const SampleLine& line) : _cursor(line) {}

    Lanes Next() {
        const __m128i first = Two();
        return {_mm_packus_epi16(first, Two())};
    }

private:
    __m128i Two() {
        const __m128i first = One();
        return _mm_unpacklo_epi64(first, One());
    }
    __m128i One() {   // in the lower half, 16 bits for each channel
        const auto pair = [](const uint32_t* at) {
            return _mm_unpacklo_epi8(_mm_loadl_epi64(reinterpret_cast<const __m128i*>(at)), _mm_setzero_si128());
        };
        const SampleCursor::Point point = _cursor.Next();
        const __m128i column = Between(pair(point.Corner), pair(point.Corner + _cursor.Stride()),
                                       _mm_set1_epi16(static_cast<short>(point.Down)));
        return Between(column, _mm_srli_si128(column, 8), _mm_set1_epi16(static_cast<short>(point.Right)));
    }

    SampleCursor _cursor;
};

#include "engine/draw/pixel/PixelOps.inl"

constexpr PixelOps ops{"SSE2", Cover, CoverTinted, CoverPlain, FadeBy, Sample, CoverSampled};

}   // namespace

const PixelOps* Sse2PixelOps() { return &ops; }

}   // namespace engine

#else
const engine::PixelOps* engine::Sse2PixelOps() { return nullptr; }
#endif
