/*
 * Places, copies, clears and times scene objects. For the length of an effect, an animator on the
 * node decides alone. Otherwise particle systems are measured one by one, with curves reduced to
 * their highest or lowest key, and the longest result counts.
 */
#include "framework/extension/SceneObject_Extension.h"

#include "engine/anim/Animator.h"
#include "engine/core/Log.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"

#include <algorithm>
#include <limits>

namespace game {

using engine::Curve;
using engine::Node;
using engine::ParticleValue;

namespace {

// An empty curve gives the lowest float, so in GetMaxValue the other curve decides.
float Highest(const Curve& curve) {
    float highest = std::numeric_limits<float>::lowest();
    for (const engine::CurveKey& key : curve.Keys()) highest = std::max(highest, key.value);
    return highest;
}

float Lowest(const Curve& curve) {
    float lowest = std::numeric_limits<float>::max();
    for (const engine::CurveKey& key : curve.Keys()) lowest = std::min(lowest, key.value);
    return lowest;
}

float GetMaxValue(const ParticleValue& value) {
    const bool isCurve = value.Form() == ParticleValue::Kind::Curve || value.Form() == ParticleValue::Kind::Curves;
    return isCurve ? std::max(Highest(value.LowCurve()), Highest(value.HighCurve())) : value.High();
}

float GetMinValue(const ParticleValue& value) {
    const bool isCurve = value.Form() == ParticleValue::Kind::Curve || value.Form() == ParticleValue::Kind::Curves;
    return isCurve ? std::min(Lowest(value.LowCurve()), Lowest(value.HighCurve())) : value.Low();
}

float LengthOfClips(const engine::Animator& animator) {
    if (!animator.Animation) return 0;
    // Clips of 1.0 and 0.5 seconds give 1.4.
    float seconds = -0.1f;   // so that the next effect begins just before this one ends
    for (const auto& clip : animator.Animation->Clips) seconds += clip.Length;
    return seconds;
}

}   // namespace

void ResetParent(Node& child, Node* parent) {
    // The parent comes first, because the local values that are reset next are relative to it.
    child.SetParent(parent, false);
    child.ResetLocal();
}

Node* Instantiate(const engine::Template* asset, Node* parent) {
    if (!asset) {
        engine::Log(engine::LogLevel::Error, "Instantiate obj is nil");
        return nullptr;
    }
    Node& copy = engine::Scene::Copy(*asset, parent);
    copy.ResetLocal();
    return &copy;
}

float GetDuration(const Node& effect, const DurationOptions& options) {
    if (const auto* animator = effect.Get<engine::Animator>()) return LengthOfClips(*animator);
    if (!options.IncludeChildren) {
        const auto* particles = effect.Get<engine::Particles>();
        return particles ? GetDuration(*particles, options.AllowLoop) : -1;
    }
    // Loops also measure −1 unless they are allowed, so a loop beside a 2-second effect gives 2,
    // and loops alone give −1.
    float longest = -1;
    const auto measure = [&](const engine::Particles& particles) {
        longest = std::max(longest, GetDuration(particles, options.AllowLoop));
    };
    effect.ForEachBelow<engine::Particles>(measure, options.IncludeInactive);
    return longest;
}

float GetDuration(const engine::Particles& effect, bool allowLoop) {
    // Checked before the loop, so a looping system that doesn't emit counts as 0, not −1.
    if (!effect.Emits) return 0;
    if (effect.Loop && !allowLoop) return -1;
    const float delay = GetMaxValue(effect.StartDelay), lifetime = GetMaxValue(effect.StartLifetime);
    // With delay 0.5, duration 2 and lifetime 1, a steady rate gives 2.5 and a zero rate 1.5. A
    // rate curve with a key at zero counts as no steady rate.
    return GetMinValue(effect.Rate) > 0 ? delay + std::max(effect.Duration, lifetime) : delay + lifetime;
}

void ClearChildren(Node& node, bool saveInactiveChild) {
    for (Node& child : node.Children())
        if (child.Shown() || !saveInactiveChild) engine::Scene::Destroy(&child);
}

void ResetTransform(engine::Node& node, bool isWorld) {
    node.ResetLocal();
    if (!isWorld) return;
    // Under a parent that is only moved to x = 5, this leaves a local x of −5. The local scale
    // stays 1.
    node.SetPosition({});
    node.SetWorldRotation({});
}

}   // namespace game
