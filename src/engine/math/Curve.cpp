#include "engine/math/Curve.h"

#include <algorithm>
#include <cmath>

namespace engine {

Curve::Curve(std::vector<CurveKey> keys) : _keys(std::move(keys)) {
    std::stable_sort(_keys.begin(), _keys.end(), [](const CurveKey& a, const CurveKey& b) { return a.time < b.time; });
}

Curve Curve::Smooth(std::vector<CurveKey> keys, bool wraps) {
    if (keys.size() == 1) keys.push_back({keys[0].time + 1, keys[0].value});
    const auto slopeAfter = [&](size_t i) {
        const float span = keys[i + 1].time - keys[i].time;
        return span > 0 ? (keys[i + 1].value - keys[i].value) / span : 0;
    };
    for (size_t i = 0; i < keys.size(); ++i) {
        const size_t last = keys.size() - 2;   // the last segment
        const float before = slopeAfter(i > 0 ? i - 1 : wraps ? last : 0);
        const float after = slopeAfter(i <= last ? i : wraps ? 0 : last);
        keys[i].slopeIn = keys[i].slopeOut = before * after > 0 ? 2 * before * after / (before + after) : 0;
    }
    return Curve(std::move(keys));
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
