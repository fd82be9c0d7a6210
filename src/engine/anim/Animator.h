#pragma once

#include "engine/anim/AnimationData.h"
#include "engine/anim/Pose.h"
#include "engine/core/Callback.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

#include <optional>
#include <string_view>
#include <vector>

namespace engine {

// An animation state machine: moves its object and those below it, on game time. It starts again when it is shown, and
// its parameters return to their defaults when it is hidden. The events of a clip call the operations of that name on
// the components of the same object. Unknown names are ignored.
class Animator : public Component {
public:
    AnimationPtr Animation;   // may be null
    float Speed = 1;
    bool IsUnscaled = false;

    void SetBool(EventName parameter, bool value) { SetFloat(parameter, value); }
    bool GetBool(EventName parameter) const { return GetFloat(parameter) != 0; }
    void SetFloat(EventName parameter, float value);
    float GetFloat(EventName parameter) const;
    void SetTrigger(EventName parameter) { SetFloat(parameter, 1); }   // until a transition uses it
    void ResetTrigger(EventName parameter) { SetFloat(parameter, 0); }

    // In seconds; nullopt if there is no such clip.
    std::optional<float> ClipLength(std::string_view clip) const;

    // These start from the beginning, and return false for an unknown name. `onComplete` runs at the end of each pass,
    // until something else is played or the object is hidden.
    bool Play(std::string_view state, Callback<void()> onComplete = {});
    // Plays a clip outside the states, and again whenever the object is shown, until a state is entered.
    bool PlayClip(std::string_view clip, bool loop, Callback<void()> onComplete = {});

    std::string_view State() const;   // the clip's name during PlayClip; empty without an animation
    float StateLength() const;        // in seconds, at usual speed

    // Undoes the current pose, runs `change`, takes the result as the new rest pose and starts again.
    void ChangeRestPose(const Callback<void()>& change);

    void OnEnabled() override { Restart(); }
    void OnDisabled() override;
    void OnAnimate() override;

private:
    void Bind();
    void ResetParameters();
    void Restart();
    const AnimationData::Clip& CurrentClip() const;
    void Enter(size_t state, float blend);
    void StartClip(float blend);
    // These return false when a handler has started something else.
    bool PassEvents(float until);
    bool Complete();
    bool Take(const AnimationData::Transition& transition, bool fromAnywhere);
    bool Holds(const AnimationData::Condition& condition) const;

    struct FreeClip {
        size_t index;
        bool loops;
    };

    AnimationPtr _bound;
    Pose _pose;
    std::vector<float> _parameters;
    size_t _state = 0;
    std::optional<FreeClip> _freeClip;   // set by PlayClip
    Callback<void()> _onComplete;
    float _time = 0;
    float _passed = -1;   // events up to here have been called
    bool _hasEnded = false;
    int _starts = 0;
};

void ReadContent(ContentReader& reader, const Json& json, AnimationPtr& value);   // an address, or one in braces

AUTHORED(Animator, Animation, Speed, IsUnscaled)

}   // namespace engine
