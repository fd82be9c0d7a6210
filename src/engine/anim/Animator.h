#pragma once

#include "engine/anim/AnimationData.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/tween/Property.h"

#include <string_view>
#include <vector>

namespace engine {

// Moves its object and what is below it through the states of an animation, on game time. Starts anew when it is shown.
// Events of a clip call the operations of that name on the components of the same object. Unknown names are ignored.
class Animator : public Component {
public:
    AnimationPtr Animation;   // may be none
    float Speed = 1;
    bool IsUnscaled = false;

    void SetBool(EventName parameter, bool value) { SetFloat(parameter, value); }
    bool GetBool(EventName parameter) const { return GetFloat(parameter) != 0; }
    void SetFloat(EventName parameter, float value);
    float GetFloat(EventName parameter) const;
    void SetTrigger(EventName parameter) { SetFloat(parameter, 1); }   // until a transition uses it
    void ResetTrigger(EventName parameter) { SetFloat(parameter, 0); }

    void Play(std::string_view state);   // from its beginning
    std::string_view State() const;      // empty without an animation
    float StateLength() const;           // in seconds, at usual speed
    float StateTime() const { return _time; }

    void OnEnabled() override;
    void OnAnimate() override;

private:
    // A number that some clip moves.
    struct Bound {
        Ref<Node> object;
        Ref<Component> component;
        float* field = nullptr;   // of the component
        const Property* property = nullptr;
        uint8_t chosen = 0;
        float start = 0;
    };

    void Bind();
    void RenewBindings();
    Bound Bind(const AnimationData::Target& target) const;
    static void BindField(Bound& bound, const Node& object, std::string_view kind, std::string_view field);
    static float Read(const Bound& bound);
    static void Write(const Bound& bound, float value);

    const AnimationData::Clip& CurrentClip() const;
    void Enter(size_t state);
    bool PassEvents(float until);   // false when a handler has led elsewhere
    void ShowClip();
    bool Take(const AnimationData::Transition& transition, bool fromAnywhere);
    bool Holds(const AnimationData::Condition& condition) const;

    const AnimationData* _bound = nullptr;
    std::vector<Bound> _targets;
    std::vector<float> _parameters;
    size_t _state = 0;
    float _time = 0;
    float _passed = -1;   // events up to here have been called
    int _entered = 0;     // counts the states
};

void ReadContent(ContentReader& reader, const Json& json, AnimationPtr& value);   // by location

AUTHORED(Animator, Animation, Speed, IsUnscaled)

}   // namespace engine
