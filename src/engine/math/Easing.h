#pragma once

namespace engine {

// How a change spreads over its time. The numbers are stored in content.
// clang-format off
enum class EaseType {
    Linear,
    SineIn, SineOut, SineInOut,
    QuadIn, QuadOut, QuadInOut,
    CubicIn, CubicOut, CubicInOut,
    QuartIn, QuartOut, QuartInOut,
    QuintIn, QuintOut, QuintInOut,
    ExpoIn, ExpoOut, ExpoInOut,
    CircIn, CircOut, CircInOut,
    ElasticIn, ElasticOut, ElasticInOut,
    BackIn, BackOut, BackInOut,
    BounceIn, BounceOut, BounceInOut,
    Custom   // a curve of the caller's own; linear here
};
// clang-format on

constexpr float DefaultOvershoot = 1.70158f;

// Returns the eased progress after `time` of `duration`; 1 if the duration is 0. Unknown types count as QuadOut. Only
// Back and Elastic use the overshoot (Elastic: the amplitude, at least 1), and only Elastic uses the period (0: the
// default).
float Ease(EaseType type, float time, float duration = 1, float overshoot = DefaultOvershoot, float period = 0);

}   // namespace engine
