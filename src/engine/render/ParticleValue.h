#pragma once

#include "engine/math/Curve.h"
#include "engine/scene/Authored.h"

namespace engine {

// A setting of an effect: a constant, any number of a range, a curve over the effect's duration, or anything between
// two curves. Written as 3, [1, 5], {"Curve": [[0, 1], [1, 0]]} or {"Low": […], "High": […]}.
class ParticleValue {
public:
    enum class Kind { Constant, Range, Curve, Curves };

    ParticleValue(float constant = 0) : _low(constant), _high(constant) {}
    ParticleValue(float low, float high) : _kind(Kind::Range), _low(low), _high(high) {}
    explicit ParticleValue(engine::Curve curve) : ParticleValue(curve, curve) { _kind = Kind::Curve; }
    ParticleValue(engine::Curve low, engine::Curve high)
        : _kind(Kind::Curves), _lowCurve(std::move(low)), _highCurve(std::move(high)) {}

    Kind Form() const { return _kind; }
    float Low() const { return _low; }   // the constant, or the ends of the range
    float High() const { return _high; }
    const engine::Curve& LowCurve() const { return _lowCurve; }
    const engine::Curve& HighCurve() const { return _highCurve; }

    // `time`: 0 to 1 of the duration; `chance`: 0 to 1.
    float At(float time, float chance) const;

private:
    Kind _kind = Kind::Constant;
    float _low = 0, _high = 0;
    engine::Curve _lowCurve, _highCurve;
};

void ReadContent(ContentReader& reader, const Json& json, ParticleValue& value);

}   // namespace engine
