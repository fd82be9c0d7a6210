/*
 * Does the drawing work one pixel at a time in ordinary integer arithmetic, and picks the form
 * that the program uses. Lanes holds a single pixel here, so the loops of PixelOps.inl run
 * unchanged on it. The table kOps needs no special instructions and is therefore the last resort
 * of FastestPixelOps.
 */
#include "engine/draw/PixelOps.h"

#include <initializer_list>

namespace engine {
namespace {

struct Lanes {
    static constexpr int Count = 1;
    uint32_t Value;

    static Lanes Load(const uint32_t* from) { return {*from}; }
    // The count is ignored: one pixel is read even for zero, so callers must have at least one
    // left.
    static Lanes LoadSome(const uint32_t* from, int) { return {*from}; }
    static Lanes All(uint32_t value) { return {value}; }
};

void Store(uint32_t* to, Lanes a) { *to = a.Value; }
void StoreSome(uint32_t* to, Lanes a, int) { *to = a.Value; }
Lanes Inverse(Lanes a) { return {~a.Value}; }
Lanes Uncovered(Lanes a) { return {(255 - (a.Value >> 24)) * 0x01010101u}; }

// The function must return at most 255, or its result would spill into the next channel.
template <class Function>
Lanes EachByte(Lanes a, Lanes b, Function function) {
    uint32_t result = 0;
    for (int shift = 0; shift < 32; shift += 8)
        result |= function(a.Value >> shift & 255, b.Value >> shift & 255) << shift;
    return {result};
}
Lanes Add(Lanes a, Lanes b) {
    return EachByte(a, b, [](uint32_t x, uint32_t y) { return x + y > 255 ? 255 : x + y; });
}
// Same rounding as the vector forms: 100 * 100 gives 10128 * 257 >> 16 = 39.
Lanes Times(Lanes a, Lanes b) {
    return EachByte(a, b, [](uint32_t x, uint32_t y) { return (x * y + 128) * 257 >> 16; });
}

#include "engine/draw/PixelOps.inl"

void Sample(uint32_t* to, int count, const uint32_t* from, int stride, int32_t x, int32_t y, int32_t stepX,
            int32_t stepY) {
    for (; count > 0; --count, ++to, x += stepX, y += stepY) {
        const uint32_t* corner = from + static_cast<int64_t>(y >> 16) * stride + (x >> 16);
        const int right = x >> 9 & 127, down = y >> 9 & 127;
        uint32_t result = 0;
        for (int shift = 0; shift < 32; shift += 8) {
            const auto part = [&](int64_t place) { return static_cast<int>(corner[place] >> shift & 255); };
            // The shift rounds downwards for negative steps too: from 20 to 10 with a share of 64,
            // -576 >> 7 is -5, giving 15.
            const auto mix = [](int a, int b, int share) { return a + (((b - a) * share + 64) >> 7); };
            // Down first, then across. Each mix rounds, so another order could change the pixels.
            const int value = mix(mix(part(0), part(stride), down), mix(part(1), part(stride + 1), down), right);
            result |= static_cast<uint32_t>(value) << shift;
        }
        *to = result;
    }
}

constexpr PixelOps kOps{"plain", Cover, CoverTinted, CoverPlain, FadeBy, MixIn, Sample};

}   // namespace

const PixelOps* PlainPixelOps() { return &kOps; }

const PixelOps& FastestPixelOps() {
    // Chosen once, at the first call. The widest form is asked first, and null means to go on to
    // the next.
    static const PixelOps& fastest = []() -> const PixelOps& {
        for (const PixelOps* ops : {Avx512PixelOps(), Avx2PixelOps(), Sse2PixelOps()})
            if (ops) return *ops;
        return kOps;
    }();
    return fastest;
}

}   // namespace engine
