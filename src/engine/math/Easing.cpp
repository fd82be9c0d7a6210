#include "engine/math/Easing.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {
namespace {

// In the order of EaseType, which has each family In, Out and InOut.
enum class Family { Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Elastic, Back, Bounce };
enum Form { In, Out, InOut };

// x is the share of time that has passed.
struct Shape {
    Family family;
    float overshoot;
    float period;   // a share of the duration
};

float BounceOut(float x) {
    constexpr float steepness = 7.5625f;
    if (x < 1 / 2.75f) return steepness * x * x;
    const auto hop = [x](float middle, float height) {
        const float fromMiddle = x - middle / 2.75f;
        return steepness * fromMiddle * fromMiddle + height;
    };
    if (x < 2 / 2.75f) return hop(1.5f, 0.75f);
    if (x < 2.5f / 2.75f) return hop(2.25f, 0.9375f);
    return hop(2.625f, 0.984375f);
}

// The swing around the resting value that both elastic forms share. `x` counts from the end where it is widest; its
// width there is the amplitude and doubles with every tenth of `growth`.
float Swing(const Shape& shape, float x, float growth) {
    constexpr double fullCircle = 2 * std::numbers::pi;
    const double amplitude = std::max(shape.overshoot, 1.f);
    const double shift = shape.period / fullCircle * std::asin(1 / amplitude);
    return float(amplitude * std::exp2(10.0 * growth) * std::sin((x - shift) * fullCircle / shape.period));
}

float EaseIn(const Shape& shape, float x) {
    switch (shape.family) {
        case Family::Sine:
            return float(1 - std::cos(x * std::numbers::pi / 2));
        case Family::Quad:
            return x * x;
        case Family::Cubic:
            return x * x * x;
        case Family::Quart:
            return x * x * x * x;
        case Family::Quint:
            return x * x * x * x * x;
        case Family::Expo:
            return x == 0 ? 0 : float(std::exp2(10.0 * (x - 1)));
        case Family::Circ:
            return float(1 - std::sqrt(std::max(1.0 - double(x) * x, 0.0)));
        case Family::Elastic:
            return x == 0 || x == 1 ? x : -Swing(shape, x - 1, x - 1);
        case Family::Back:
            return x * x * ((shape.overshoot + 1) * x - shape.overshoot);
        case Family::Bounce:
            return 1 - BounceOut(1 - x);
    }
    return x;
}

float EaseOut(const Shape& shape, float x) {
    if (shape.family == Family::Elastic) return x == 0 || x == 1 ? x : 1 + Swing(shape, x, -x);
    return 1 - EaseIn(shape, 1 - x);
}

}   // namespace

float Ease(EaseType type, float time, float duration, float overshoot, float period) {
    if (duration <= 0) return 1;
    const float x = time / duration;
    if (type == EaseType::Linear || type == EaseType::Custom) return x;
    if (type < EaseType::Linear || type > EaseType::Custom) type = EaseType::QuadOut;

    const int index = int(type) - int(EaseType::SineIn);
    const auto form = Form(index % 3);
    Shape shape{Family(index / 3), overshoot, period / duration};
    if (period == 0) shape.period = form == InOut ? 0.45f : 0.3f;
    if (form == In) return EaseIn(shape, x);
    if (form == Out) return EaseOut(shape, x);

    if (shape.family == Family::Back) shape.overshoot *= 1.525f;
    return x < 0.5f ? EaseIn(shape, 2 * x) / 2 : (1 + EaseOut(shape, 2 * x - 1)) / 2;
}

}   // namespace engine
