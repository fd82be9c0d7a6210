#pragma once

#include "engine/math/Vector.h"

#include <vector>

namespace engine {

// Points of a Bézier curve from `from` to `to`, which bends towards the control points between them: none, one or two.
// The start is left out, the last point is the end.
std::vector<Vector3> BezierPoints(Vector3 from, std::vector<Vector3> controls, Vector3 to, int count);

// One point of such a curve. `points` holds its start, the control points and its end. A `t` outside 0 to 1 continues
// the curve.
Vector3 BezierPoint(float t, std::vector<Vector3> points);

}   // namespace engine
