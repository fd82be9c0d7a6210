#include "engine/math/Bezier.h"

namespace engine {

std::vector<Vector3> BezierPoints(Vector3 from, std::vector<Vector3> controls, Vector3 to, int count) {
    controls.insert(controls.begin(), from);
    controls.push_back(to);
    std::vector<Vector3> points;
    for (int i = 1; i <= count; ++i) points.push_back(BezierPoint(float(i) / float(count), controls));
    return points;
}

// Interpolates between neighbours, then between those points, until one is left.
Vector3 BezierPoint(float t, std::vector<Vector3> points) {
    for (size_t left = points.size() - 1; left > 0; --left)
        for (size_t i = 0; i < left; ++i) points[i] += (points[i + 1] - points[i]) * t;
    return points[0];
}

}   // namespace engine
