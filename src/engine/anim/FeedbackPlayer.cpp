/*
 * Runs a list of timed effects on scene objects. Play copies the active feedbacks into _playing
 * and restarts their common clock, _time; OnAnimate moves that clock on, and Advance shows the
 * feedbacks whose delay has passed, starts one-time effects through Begin and drops what has
 * ended. Show changes the target by the difference from its own last frame, remembered in the
 * Playing entry. Progress 1 takes that change back, which is how both Advance and Stop restore the
 * target.
 */
#include "engine/anim/FeedbackPlayer.h"

#include "engine/audio/Audio.h"
#include "engine/core/Clock.h"
#include "engine/render/Camera.h"
#include "engine/render/Particles.h"

#include <cmath>
#include <numbers>

namespace engine {
namespace {

// Two waves of unrelated lengths look random, and leave the game's random numbers alone.
Vector3 Tremble(float seconds) { return {std::sin(seconds * 71), std::cos(seconds * 89), 0}; }

}   // namespace

void FeedbackPlayer::Play() {
    Stop();
    _time = 0;
    for (const Feedback& feedback : Feedbacks)
        if (feedback.Active) _playing.push_back({feedback});
    // Runs at time 0, so a feedback without delay begins within this call, not a frame later.
    Advance();
}

void FeedbackPlayer::Stop() {
    for (Playing& playing : _playing)
        if (playing.hasBegun) Show(playing, 1);
    _playing.clear();
}

void FeedbackPlayer::OnEnabled() {
    if (PlaysWhenShown) Play();
}

void FeedbackPlayer::OnAnimate() {
    if (_playing.empty()) return;
    _time += Clock::AnimationDt(IsUnscaled);
    Advance();
}

void FeedbackPlayer::Advance() {
    const auto hasEnded = [this](const Playing& playing) {
        return _time >= playing.feedback.Delay + playing.feedback.Duration;
    };
    // By index: showing a target runs hooks, which may stop this player.
    for (size_t i = 0; i < _playing.size(); ++i) {
        Playing& playing = _playing[i];
        const Feedback& feedback = playing.feedback;
        if (_time < feedback.Delay) continue;
        const bool begins = !std::exchange(playing.hasBegun, true);
        if (begins && !feedback.Target) playing.feedback.Target = DefaultTarget(feedback.Kind);
        // Testing for the end first also keeps a Duration of 0 from dividing by zero. With Delay
        // 0.1 and Duration 0.4, a _time of 0.3 gives progress 0.5.
        Show(playing, hasEnded(playing) ? 1 : (_time - feedback.Delay) / feedback.Duration);
        if (begins) Begin(feedback);
    }
    std::erase_if(_playing, hasEnded);
}

Node* FeedbackPlayer::DefaultTarget(FeedbackKind kind) const {
    if (kind != FeedbackKind::Shake) return &Object();
    return Camera::Main() ? &Camera::Main()->Object() : nullptr;
}

void FeedbackPlayer::Begin(const Feedback& feedback) {
    if (feedback.Kind == FeedbackKind::Sound && !Audio::IsMuted(SoundLayer::Sound)) Audio::PlayEvent(feedback.Sound);
    Node* target = feedback.Target.Get();
    if (feedback.Kind != FeedbackKind::Particles || !target) return;
    target->SetShown(true);
    target->ForEachBelow<Particles>([](Particles& particles) { particles.Restart(); });
}

// Changes are relative to the last frame's, so that several players and other code can move the same object.
void FeedbackPlayer::Show(Playing& playing, float progress) {
    const Feedback& feedback = playing.feedback;
    Node* target = feedback.Target.Get();
    if (!target) return;
    const float strength = feedback.Strength * (1 - progress);
    if (feedback.Kind == FeedbackKind::Shake) {
        const Vector3 offset = Tremble(_time) * strength;
        // Takes away the last offset while adding the new one: going from 0.1 to 0.3 moves the
        // target by 0.2.
        target->SetLocalPosition(target->LocalPosition() - std::exchange(playing.offset, offset) + offset);
    } else if (feedback.Kind == FeedbackKind::Scale) {
        // Half a sine wave: 0 at the start, Strength at half time. The end is set to exactly 0,
        // since the sine of a rounded pi isn't.
        const float swell = progress < 1 ? feedback.Strength * std::sin(progress * std::numbers::pi_v<float>) : 0;
        // The floor keeps the scale from reaching 0, which the next frame's division by the old
        // factor couldn't undo.
        const float factor = std::max(1 + swell, 0.01f);
        target->SetLocalScale(target->LocalScale() * (factor / std::exchange(playing.factor, factor)));
    } else if (feedback.Kind == FeedbackKind::Flash) {
        for (Renderer* renderer : target->AllBelow<Renderer>(true))
            renderer->MaterialAt().SetOverlay(feedback.Tint.Faded(std::clamp(strength, 0.f, 1.f)));
    }
}

}   // namespace engine
