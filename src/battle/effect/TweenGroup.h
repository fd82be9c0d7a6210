#pragma once

#include "engine/draw/Color.h"
#include "engine/math/Easing.h"
#include "engine/math/Vector.h"

#include <array>
#include <vector>

namespace game::battle {

// Flags for the components of a vector or colour that are animated.
enum EVectorRank { RankNone = 0, RankV0 = 1, RankV1 = 4, RankV2 = 8, RankV3 = 16, RankAll = 29 };

// One animated channel: keyframes of a number, a vector or a colour at ascending times. The segment after a keyframe
// uses that keyframe's easing. Missing keyframes hold the last one, and a missing easing is linear.
class TweenGroup {
public:
    using EaseTypes = std::vector<engine::EaseType>;

    explicit TweenGroup(std::vector<float> times);

    void SetValues(const std::vector<float>& values, EaseTypes easeTypes);
    void SetVectors(const std::vector<engine::Vector3>& vectors, EaseTypes easeTypes, int rank = RankAll);
    void SetColors(const std::vector<engine::Color>& colors, EaseTypes easeTypes, int rank = RankAll);

    // The default value supplies the components that the rank leaves out.
    float GetValueAtPrecent(float p, float overshootOrAmplitude = engine::DefaultOvershoot) const;
    engine::Vector3 GetVectorAtPrecent(float p, engine::Vector3 defaultValue) const;
    engine::Color GetColorAtPrecent(float p, engine::Color defaultValue) const;

    // Nothing in the game calls these yet.
    void SetTimeScale(float scale) { _timeScale = scale; }
    float Duration() const { return _times.empty() ? 0 : _times.back() * _timeScale; }
    float GetPrecent(float time) const;   // the progress at a time, from 0 to 1
    float GetValueAtTime(float time, float overshootOrAmplitude = engine::DefaultOvershoot) const {
        return GetValueAtPrecent(GetPrecent(time), overshootOrAmplitude);
    }
    engine::Vector3 GetVectorAtTime(float time, engine::Vector3 defaultValue) const {
        return GetVectorAtPrecent(GetPrecent(time), defaultValue);
    }
    engine::Color GetColorAtTime(float time, engine::Color defaultValue) const {
        return GetColorAtPrecent(GetPrecent(time), defaultValue);
    }

private:
    using Key = std::array<float, 4>;

    Key Evaluate(float p, Key defaultValue, float overshoot) const;

    std::vector<float> _times;
    float _timeScale = 1;
    std::vector<Key> _keys;
    EaseTypes _easeTypes;
    int _rank = RankAll;
};

}   // namespace game::battle
