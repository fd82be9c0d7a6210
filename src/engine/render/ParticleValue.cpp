#include "engine/render/ParticleValue.h"

#include "engine/json/Json.h"

namespace engine {

float ParticleValue::At(float time, float chance) const {
    const bool isCurved = _kind == Kind::Curve || _kind == Kind::Curves;
    const float low = isCurved ? _lowCurve.Evaluate(time) : _low;
    const float high = isCurved ? _highCurve.Evaluate(time) : _high;
    return low + (high - low) * chance;
}

void ReadContent(ContentReader& reader, const Json& json, ParticleValue& value) {
    const auto readCurve = [&](std::string_view key) {
        Curve curve;
        ReadContent(reader, Child(json, key), curve);
        return curve;
    };
    if (json.is_number()) {
        float single = 0;
        ReadContent(reader, json, single);
        value = ParticleValue(single);
    } else if (json.is_array()) {
        Vector2 range;
        ReadContent(reader, json, range);
        value = ParticleValue(range.x, range.y);
    } else if (json.contains("Curve")) {
        value = ParticleValue(readCurve("Curve"));
    } else if (json.contains("Low") && json.contains("High")) {
        value = ParticleValue(readCurve("Low"), readCurve("High"));
    } else {
        reader.Expected("a number, [low, high], {\"Curve\": …} or {\"Low\": …, \"High\": …}", json);
    }
}

}   // namespace engine
