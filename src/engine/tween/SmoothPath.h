#pragma once

#include "engine/math/Vector.h"

#include <span>
#include <vector>

namespace engine {

// A Catmull-Rom line through points, made of short straight parts and measured along its length.
class SmoothPath {
public:
    // `resolution`: parts between two points.
    SmoothPath(std::span<const Vector3> points, int resolution);

    Vector3 At(float part) const;   // 0: the first point, 1: the last; held outside
    float Length() const { return _lengths.empty() ? 0 : _lengths.back(); }

private:
    std::vector<Vector3> _points;
    std::vector<float> _lengths;   // from the start to each point
};

}   // namespace engine
