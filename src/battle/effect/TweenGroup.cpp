/*
 * Computes the value of a keyframed channel at a progress from 0 to 1. The setters turn numbers,
 * vectors and colours into keys of four floats, so that Evaluate can interpolate them all in one
 * way, and the getters turn its result back. Evaluate needs at least one key, which the getters
 * check first.
 */
#include "battle/effect/TweenGroup.h"

#include <algorithm>
#include <cmath>

namespace game::battle {

using engine::Color;
using engine::Vector3;

namespace {

std::array<float, 4> KeyOf(Color color) { return {float(color.R), float(color.G), float(color.B), float(color.A)}; }

}   // namespace

TweenGroup::TweenGroup(std::vector<float> times) : _times(std::move(times)) {}

void TweenGroup::SetValues(const std::vector<float>& values, EaseTypes easeTypes) {
    _keys.clear();
    for (float value : values) _keys.push_back({value});
    _easeTypes = std::move(easeTypes);
    _rank = RankAll;
}

void TweenGroup::SetVectors(const std::vector<Vector3>& vectors, EaseTypes easeTypes, int rank) {
    _keys.clear();
    for (Vector3 vector : vectors) _keys.push_back({vector.x, vector.y, vector.z});
    _easeTypes = std::move(easeTypes);
    _rank = rank;
}

void TweenGroup::SetColors(const std::vector<Color>& colors, EaseTypes easeTypes, int rank) {
    _keys.clear();
    for (Color color : colors) _keys.push_back(KeyOf(color));
    _easeTypes = std::move(easeTypes);
    _rank = rank;
}

float TweenGroup::GetValueAtPrecent(float p, float overshootOrAmplitude) const {
    return _keys.empty() ? 0 : Evaluate(p, {}, overshootOrAmplitude)[0];
}

Vector3 TweenGroup::GetVectorAtPrecent(float p, Vector3 defaultValue) const {
    if (_keys.empty()) return {};
    const Key value = Evaluate(p, {defaultValue.x, defaultValue.y, defaultValue.z}, engine::DefaultOvershoot);
    return {value[0], value[1], value[2]};
}

Color TweenGroup::GetColorAtPrecent(float p, Color defaultValue) const {
    if (_keys.empty()) return engine::White;
    const Key value = Evaluate(p, KeyOf(defaultValue), engine::DefaultOvershoot);
    // An easing that overshoots can leave the range, and a bare cast would wrap: 260 would become
    // 4.
    const auto byte = [&](size_t i) { return uint8_t(std::lround(std::clamp(value[i], 0.f, 255.f))); };
    return {byte(0), byte(1), byte(2), byte(3)};
}

// With a last time of 1 and a time scale of 2, time 1 gives 0.5. A duration of 0 counts as
// finished.
float TweenGroup::GetPrecent(float time) const { return Duration() > 0 ? std::clamp(time / Duration(), 0.f, 1.f) : 1; }

TweenGroup::Key TweenGroup::Evaluate(float p, Key defaultValue, float overshoot) const {
    size_t start = 0;
    float eased = 0;
    if (_times.size() >= 2) {
        // With times 0, 0.5, 2 and p = 0.5, the time is 1, start becomes 1, and a third of that
        // segment has passed.
        const float time = p * _times.back();
        while (start + 2 < _times.size() && _times[start + 1] < time) ++start;
        const float length = _times[start + 1] - _times[start];
        const engine::EaseType ease = start < _easeTypes.size() ? _easeTypes[start] : engine::EaseType::Linear;
        // Two keyframes at the same time would divide by zero, so the value jumps to the later
        // one.
        eased = engine::Ease(ease, length > 0 ? (time - _times[start]) / length : 1, 1, overshoot);
    }
    const Key& from = _keys[std::min(start, _keys.size() - 1)];
    const Key& to = _keys[std::min(start + 1, _keys.size() - 1)];
    // The flags skip the bit with value 2, so shifting 1 by the index wouldn't give them.
    constexpr int flags[] = {RankV0, RankV1, RankV2, RankV3};
    Key value = defaultValue;
    for (size_t i = 0; i < value.size(); ++i)
        if (_rank & flags[i]) value[i] = from[i] + (to[i] - from[i]) * eased;
    return value;
}

}   // namespace game::battle
