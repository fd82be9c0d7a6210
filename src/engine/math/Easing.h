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

// The part of the change that is done after `time` of `duration`; 1 when there is no duration. Unknown types count as
// QuadOut. Only Back and Elastic kinds look at the overshoot (Elastic: the amplitude, at least 1), only Elastic ones at
// the period (0: the usual one).
float Ease(EaseType type, float time, float duration = 1, float overshoot = DefaultOvershoot, float period = 0);

}   // namespace engine
