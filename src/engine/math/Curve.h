#pragma once

#include <vector>

namespace engine {

// A point of a curve and its slopes on either side. An infinite slope makes a step: the earlier value holds up to the
// later key.
struct CurveKey {
    float time = 0;
    float value = 0;
    float slopeIn = 0;
    float slopeOut = 0;
};

// A smooth line through its keys, held at its end values outside. With fewer than two keys it is the straight ramp
// from 0 to 1.
class Curve {
public:
    Curve() = default;
    explicit Curve(std::vector<CurveKey> keys);

    // Computes the keys' slopes so that the curve never overshoots them. A single key makes a constant. `wraps` joins
    // the end smoothly to the start.
    static Curve Smooth(std::vector<CurveKey> keys, bool wraps = false);

    float Evaluate(float time) const;
    const std::vector<CurveKey>& Keys() const { return _keys; }

private:
    std::vector<CurveKey> _keys;   // by time
};

}   // namespace engine
