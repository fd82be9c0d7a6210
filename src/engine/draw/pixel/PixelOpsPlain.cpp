#include "engine/draw/pixel/PixelOps.h"

#include <initializer_list>

namespace engine {
namespace {

struct Lanes {
    static constexpr int Count = 1;
    uint32_t Value;

    static Lanes Load(const uint32_t* from) { return {*from}; }
    static Lanes LoadSome(const uint32_t* from, int) { return {*from}; }
    static Lanes All(uint32_t value) { return {value}; }
};

void Store(uint32_t* to, Lanes a) { *to = a.Value; }
void StoreSome(uint32_t* to, Lanes a, int) { *to = a.Value; }
Lanes Inverse(Lanes a) { return {~a.Value}; }
Lanes Uncovered(Lanes a) { return {(255 - (a.Value >> 24)) * 0x01010101u}; }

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
Lanes Times(Lanes a, Lanes b) {
    return EachByte(a, b, [](uint32_t x, uint32_t y) { return (x * y + 128) * 257 >> 16; });
}

class Sampler {
public:
    explicit Sampler(const SampleLine& line) : _cursor(line) {}

    Lanes Next() {
        const SampleCursor::Point point = _cursor.Next();
        const int stride = _cursor.Stride();
        uint32_t result = 0;
        for (int shift = 0; shift < 32; shift += 8) {
            const auto part = [&](int index) { return static_cast<int>(point.Corner[index] >> shift & 255); };
            const auto mix = [](int a, int b, int share) { return a + (((b - a) * share + 64) >> 7); };
            const int left = mix(part(0), part(stride), point.Down), right = mix(part(1), part(stride + 1), point.Down);
            result |= static_cast<uint32_t>(mix(left, right, point.Right)) << shift;
        }
        return {result};
    }

private:
    SampleCursor _cursor;
};

#include "engine/draw/pixel/PixelOps.inl"

constexpr PixelOps plainOps{"plain", Cover, CoverTinted, CoverPlain, FadeBy, Sample, CoverSampled};

}   // namespace

const PixelOps* PlainPixelOps() { return &plainOps; }

const PixelOps& FastestPixelOps() {
    static const PixelOps& fastest = []() -> const PixelOps& {
        for (const PixelOps* ops : {Avx512PixelOps(), Avx2PixelOps(), Sse2PixelOps(), NeonPixelOps()})
            if (ops) return *ops;
        return plainOps;
    }();
    return fastest;
}

}   // namespace engine
