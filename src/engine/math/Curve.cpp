#include "engine/math/Curve.h"

#include <algorithm>
#include <cmath>

namespace engine {

Curve::Curve(std::vector<CurveKey> keys) : _keys(std::move(keys)) {
    std::stable_sort(_keys.begin(), _keys.end(), [](const CurveKey& a, const CurveKey& b) { return a.time < b.time; });
}

float Curve::Evaluate(float time) const {
    if (_keys.size() < 2) return std::clamp(time, 0.f, 1.f);
    const auto next = std::upper_bound(_keys.begin(), _keys.end(), time,
                                       [](float wanted, const CurveKey& key) { return wanted < key.time; });
    if (next == _keys.begin()) return _keys.front().value;
    if (next == _keys.end()) return _keys.back().value;

    const CurveKey& a = *(next - 1);
    const CurveKey& b = *next;
    if (std::isinf(a.slopeOut) || std::isinf(b.slopeIn)) return a.value;
    // Cubic Hermite form.
    const float span = b.time - a.time;
    const float t = (time - a.time) / span;
    const float rest = 1 - t;
    return rest * rest * ((1 + 2 * t) * a.value + t * span * a.slopeOut) +
           t * t * ((3 - 2 * t) * b.value - rest * span * b.slopeIn);
}

}   // namespace engine
