/*
 * Turns a few points into a smooth line of many short straight pieces and finds places on it by
 * distance. The constructor fills _points and, in step with it, _lengths, the distance from the
 * start to each point; At searches the latter.
 */
#include "engine/tween/SmoothPath.h"

#include <algorithm>

namespace engine {
namespace {

// A Catmull-Rom curve: t = 0 gives `from`, t = 1 gives `to`.
Vector3 Between(Vector3 before, Vector3 from, Vector3 to, Vector3 after, float t) {
    return 0.5f * (2 * from + (to - before) * t + (2 * before - 5 * from + 4 * to - after) * (t * t) +
                   (3 * from - 3 * to + after - before) * (t * t * t));
}

}   // namespace

SmoothPath::SmoothPath(std::span<const Vector3> points, int resolution) {
    const int last = int(points.size()) - 1, parts = std::max(resolution, 1);
    // The ends stand in for the neighbours they lack.
    const auto point = [&](int i) { return points[size_t(std::clamp(i, 0, last))]; };
    for (int i = 0; i < last; ++i)
        for (int part = 0; part < parts; ++part)
            _points.push_back(Between(point(i - 1), point(i), point(i + 1), point(i + 2), float(part) / float(parts)));
    // Sections leave out their end, so the last point is added here: 3 points with resolution 10
    // make 21.
    if (last >= 0) _points.push_back(points.back());
    for (size_t i = 0; i < _points.size(); ++i)
        _lengths.push_back(i ? _lengths[i - 1] + Distance(_points[i - 1], _points[i]) : 0);
}

Vector3 SmoothPath::At(float part) const {
    if (_points.empty()) return {};
    const float length = std::clamp(part, 0.f, 1.f) * Length();
    const size_t next = size_t(std::ranges::lower_bound(_lengths, length) - _lengths.begin());
    if (next == 0) return _points.front();
    if (next >= _points.size()) return _points.back();
    // The search ensures that the length before is smaller than the one sought, so the divisor is
    // not zero even if points coincide.
    return Lerp(_points[next - 1], _points[next],
                (length - _lengths[next - 1]) / (_lengths[next] - _lengths[next - 1]));
}

}   // namespace engine
