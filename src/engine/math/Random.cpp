#include "engine/math/Random.h"

#include <fmt/format.h>

#include <algorithm>
#include <bit>
#include <chrono>
#include <cmath>

namespace engine {
namespace {

// SplitMix64: makes unrelated seeds from neighbouring ones.
uint64_t Mix(uint64_t& state) {
    uint64_t value = state += 0x9e3779b97f4a7c15;
    value = (value ^ (value >> 30)) * 0xbf58476d1ce4e5b9;
    value = (value ^ (value >> 27)) * 0x94d049bb133111eb;
    return value ^ (value >> 31);
}

struct Run {
    explicit Run(uint64_t runSeed)
        : nextSeed(runSeed), nextEffectSeed(~runSeed), shared(Mix(nextSeed)), guids(Mix(nextSeed)) {}

    uint64_t nextSeed;
    uint64_t nextEffectSeed;
    Rng shared;
    Rng guids;
    int nextId = 1'000'000;
};

Run& CurrentRun() {
    static Run run(uint64_t(std::chrono::system_clock::now().time_since_epoch().count()));
    return run;
}

}   // namespace

void SeedRun(uint64_t seed) { CurrentRun() = Run(seed); }
Rng& SharedRandom() { return CurrentRun().shared; }
int NewId() { return CurrentRun().nextId++; }

std::string NewGuid() {
    const uint64_t first = CurrentRun().guids.Bits();
    const uint64_t second = CurrentRun().guids.Bits();
    // Version 4, the random kind, in its usual variant.
    return fmt::format("{:08x}-{:04x}-4{:03x}-{:04x}-{:012x}", first >> 32, (first >> 16) & 0xffff, first & 0xfff,
                       ((second >> 48) & 0x3fff) | 0x8000, second & 0xffff'ffff'ffff);
}

Rng::Rng() : Rng(Mix(CurrentRun().nextSeed)) {}

Rng::Rng(uint64_t seed) {
    for (uint64_t& word : _state) word = Mix(seed);
}

Rng Rng::ForEffects() { return Rng(Mix(CurrentRun().nextEffectSeed)); }

uint64_t Rng::Bits() {
    const uint64_t result = std::rotl(_state[1] * 5, 7) * 9;
    const uint64_t shifted = _state[1] << 17;
    _state[2] ^= _state[0];
    _state[3] ^= _state[1];
    _state[1] ^= _state[2];
    _state[0] ^= _state[3];
    _state[2] ^= shifted;
    _state[3] = std::rotl(_state[3], 45);
    return result;
}

// The high half of a product, drawn again in the few cases that would favour some numbers (Lemire's method).
uint64_t Rng::Below(uint64_t end) {
    using Wide = unsigned __int128;
    Wide product = Wide(Bits()) * end;
    if (uint64_t(product) < end)
        for (const uint64_t surplus = -end % end; uint64_t(product) < surplus;) product = Wide(Bits()) * end;
    return uint64_t(product >> 64);
}

int Rng::Range(int from, int end) {
    if (end <= from) return from;
    return int(from + int64_t(Below(uint64_t(int64_t(end) - from))));
}

float Rng::Range(float from, float to) {
    const float value = float(from + (double(to) - from) * Unit());
    return std::clamp(value, std::min(from, to), std::max(from, to));
}

float Rng::Unit() {
    constexpr uint64_t steps = (1 << 24) - 1;   // as fine as a float near 1
    return float(Bits() >> 40) / float(steps);
}

Vector2 Rng::InDisc() {
    for (;;) {
        const Vector2 point{Range(-1.f, 1.f), Range(-1.f, 1.f)};
        if (point.LengthSquared() <= 1) return point;
    }
}

Vector2 Rng::Direction() { return InDisc().Normalized(); }

int Rng::Weighted(std::span<const int> weights) {
    int64_t total = 0;
    for (int weight : weights) total += std::max(weight, 0);
    int64_t drawn = total > 0 ? int64_t(Below(uint64_t(total))) : 0;
    for (size_t i = 0; i < weights.size(); ++i) {
        drawn -= std::max(weights[i], 0);
        if (drawn < 0) return int(i);
    }
    return std::max(int(weights.size()) - 1, 0);
}

}   // namespace engine
