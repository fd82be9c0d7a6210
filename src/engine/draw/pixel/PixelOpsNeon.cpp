#include "engine/draw/pixel/PixelOps.h"

#ifdef __aarch64__

#include <arm_neon.h>

#include <cstring>

namespace engine {
namespace {

struct Lanes {
    static constexpr int Count = 4;
    uint32x4_t Value;

    static Lanes Load(const uint32_t* from) { return {vld1q_u32(from)}; }
    static Lanes LoadSome(const uint32_t* from, int count) {
        uint32_t values[4] = {};
        std::memcpy(values, from, static_cast<size_t>(count) * 4);
        return Load(values);
    }
    static Lanes All(uint32_t value) { return {vdupq_n_u32(value)}; }
    uint8x16_t Bytes() const { return vreinterpretq_u8_u32(Value); }
};

Lanes FromBytes(uint8x16_t bytes) { return {vreinterpretq_u32_u8(bytes)}; }

void Store(uint32_t* to, Lanes a) { vst1q_u32(to, a.Value); }
void StoreSome(uint32_t* to, Lanes a, int count) {
    uint32_t values[4];
    Store(values, a);
    std::memcpy(to, values, static_cast<size_t>(count) * 4);
}

Lanes Inverse(Lanes a) { return {vmvnq_u32(a.Value)}; }
Lanes Add(Lanes a, Lanes b) { return FromBytes(vqaddq_u8(a.Bytes(), b.Bytes())); }
Lanes Uncovered(Lanes a) { return Inverse({vmulq_n_u32(vshrq_n_u32(a.Value, 24), 0x01010101)}); }

uint8x8_t Divided(uint16x8_t product) { return vraddhn_u16(product, vrshrq_n_u16(product, 8)); }   // by 255, rounded

Lanes Times(Lanes a, Lanes b) {
    return FromBytes(vcombine_u8(Divided(vmull_u8(vget_low_u8(a.Bytes()), vget_low_u8(b.Bytes()))),
                                 Divided(vmull_high_u8(a.Bytes(), b.Bytes()))));
}

class Sampler {
public:
    explicit Sampler(const SampleLine& line) : _cursor(line) {}

    Lanes Next() {
        const uint8x8_t first = Two();
        return FromBytes(vcombine_u8(first, Two()));
    }

private:
    uint8x8_t Two() {
        const int16x4_t first = One();
        return vqmovun_s16(vcombine_s16(first, One()));
    }
    int16x4_t One() {   // 16 bits for each channel
        const auto pair = [](const uint32_t* at) {
            return vreinterpretq_s16_u16(vmovl_u8(vreinterpret_u8_u32(vld1_u32(at))));
        };
        const SampleCursor::Point point = _cursor.Next();
        const int16x8_t upper = pair(point.Corner), lower = pair(point.Corner + _cursor.Stride());
        const int16x8_t column =
            vrsraq_n_s16(upper, vmulq_n_s16(vsubq_s16(lower, upper), static_cast<int16_t>(point.Down)), 7);
        const int16x4_t left = vget_low_s16(column), right = vget_high_s16(column);
        return vrsra_n_s16(left, vmul_n_s16(vsub_s16(right, left), static_cast<int16_t>(point.Right)), 7);
    }

    SampleCursor _cursor;
};

#include "engine/draw/pixel/PixelOps.inl"

constexpr PixelOps ops{"NEON", Cover, CoverTinted, CoverPlain, FadeBy, Sample, CoverSampled};

}   // namespace

const PixelOps* NeonPixelOps() { return &ops; }

}   // namespace engine

#else
const engine::PixelOps* engine::NeonPixelOps() { return nullptr; }
#endif
