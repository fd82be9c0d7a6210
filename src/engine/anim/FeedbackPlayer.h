#pragma once

#include "engine/draw/Color.h"
#include "engine/scene/Node.h"

#include <string>
#include <vector>

namespace engine {

ENUM(FeedbackKind, Shake, Particles, Sound, Flash, Scale)

// One step of a feedback sequence: {"Kind": "Shake", "Strength": 0.3, "Duration": 0.4}.
//   Shake      moves the target, or else the main camera, by up to Strength units
//   Particles  shows the target and restarts all particles below it
//   Sound      plays the sound event named by Sound
//   Flash      colours the renderers below the target with Tint, fading from Strength (0 to 1)
//   Scale      swells the target by the share Strength, and back
struct Feedback {
    FeedbackKind Kind = FeedbackKind::Shake;
    bool Active = true;
    float Delay = 0;   // seconds from Play
    float Duration = 0.3f;
    float Strength = 0.2f;
    Ref<Node> Target;   // null: the player's own object
    Color Tint = White;
    std::string Sound;
};
AUTHORED(Feedback, Kind, Active, Delay, Duration, Strength, Target, Tint, Sound)

// Plays a list of timed feedbacks. Their changes are undone when they end or when the player is hidden.
class FeedbackPlayer : public Component {
public:
    static constexpr int Order = 25;   // after the animations that move its targets

    std::vector<Feedback> Feedbacks;
    bool IsUnscaled = false;
    bool PlaysWhenShown = false;   // for the sound and the shake of an effect

    void Play();   // from the beginning, also when it is playing
    void Stop();
    bool IsPlaying() const { return !_playing.empty(); }

    void OnEnabled() override;
    void OnAnimate() override;
    void OnDisabled() override { Stop(); }

private:
    struct Playing {
        Feedback feedback;
        bool hasBegun = false;
        Vector3 offset = {};   // what a shake has added so far
        float factor = 1;      // what a swell has multiplied so far
    };

    void Advance();
    Node* DefaultTarget(FeedbackKind kind) const;
    static void Begin(const Feedback& feedback);
    void Show(Playing& playing, float progress);

    std::vector<Playing> _playing;
    float _time = 0;
};
AUTHORED(FeedbackPlayer, Feedbacks, IsUnscaled, PlaysWhenShown)

}   // namespace engine
