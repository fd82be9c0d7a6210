#pragma once

#include "engine/math/Vector.h"

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <utility>

namespace engine {

// All randomness of a run comes from one seed: the same seed and the same draws produce the same numbers on every
// machine. Until SeedRun is called, the seed comes from the clock. SeedRun also restarts the ids below.
void SeedRun(uint64_t seed);

// A source of random numbers (xoshiro256**).
class Rng {
public:
    Rng();   // independent of all others, seeded by the run
    explicit Rng(uint64_t seed);
    // For what is only seen or heard. Its seed comes from a series of its own, so a new effect changes no other draw.
    static Rng ForEffects();

    uint64_t Bits();   // 64 of them

    int Range(int from, int end);        // from to end - 1; returns `from` if end <= from
    float Range(float from, float to);   // both ends are inclusive, and may be in either order
    float Unit();                        // 0 to 1, both included

    Vector2 InDisc();      // anywhere in the disc of radius 1 around zero, evenly
    Vector2 Direction();   // of length 1 or, very rarely, zero

    // Returns a random index by weight. Negative weights count as 0; if none is positive, returns the last index.
    int Weighted(std::span<const int> weights);

    template <class List>
    void Shuffle(List& list) {
        for (uint64_t count = std::size(list); count > 1; --count) std::swap(list[Below(count)], list[count - 1]);
    }

private:
    uint64_t Below(uint64_t end);

    std::array<uint64_t, 4> _state;
};

// The shared generator.
Rng& SharedRandom();

// 1,000,000, 1,000,001 and so on: no two alike within a run.
int NewId();

// 36 characters such as "1b9d6bcd-bbfd-4b2d-9b5d-ab8dfbbd4bed". Not secret: they follow from the seed.
std::string NewGuid();

}   // namespace engine
