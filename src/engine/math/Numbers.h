#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

namespace engine {

// Truncates toward zero. Returns the largest int for values that are too large, and the smallest for those too small,
// infinite or NaN.
constexpr int ToInt(double value) {
    constexpr int highest = std::numeric_limits<int>::max();
    constexpr int lowest = std::numeric_limits<int>::min();
    if (value > -2147483649.0 && value < 2147483648.0) return int(value);
    return value > 0 && value <= std::numeric_limits<double>::max() ? highest : lowest;
}

// Rounds to the nearest integer, halves to even: 2.5 becomes 2, 3.5 becomes 4.
inline int RoundEven(double value) { return ToInt(std::nearbyint(value)); }

// Returns the nearest value that an int can hold.
constexpr int ClampToInt(int64_t value) {
    return int(std::clamp<int64_t>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

// Arithmetic that stops at the highest or lowest value instead of overflowing.
constexpr int64_t AddSaturated(int64_t a, int64_t b) {
    int64_t sum = 0;
    if (!__builtin_add_overflow(a, b, &sum)) return sum;
    return b > 0 ? std::numeric_limits<int64_t>::max() : std::numeric_limits<int64_t>::min();
}

// Arithmetic that wraps around within 32 bits, for rules and stored data that rely on it.
constexpr int WrapAdd(int a, int b) { return int(uint32_t(a) + uint32_t(b)); }
constexpr int WrapMultiply(int a, int b) { return int(uint32_t(a) * uint32_t(b)); }
constexpr int WrapShiftLeft(int value, int bits) { return int(uint32_t(value) << (bits & 31)); }

// From a at 0 to b at 1, held outside.
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * std::clamp(t, 0.f, 1.f); }

// As Lerp, with a soft start and end.
constexpr float SmoothStep(float a, float b, float t) {
    t = std::clamp(t, 0.f, 1.f);
    return Lerp(a, b, t * t * (3 - 2 * t));
}

// One step of at most maxStep toward the target, never past it.
constexpr float MoveToward(float current, float target, float maxStep) {
    if (std::abs(target - current) <= maxStep) return target;
    return target > current ? current + maxStep : current - maxStep;
}

}   // namespace engine
