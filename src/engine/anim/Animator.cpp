#include "engine/anim/Animator.h"

#include "engine/assets/Assets.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/tween/NodeTweens.h"

#include <cmath>

namespace engine {
namespace {

const Property shown{"Shown", 1,
                     [](const void* node, float* values) { values[0] = static_cast<const Node*>(node)->Shown(); },
                     [](void* node, const float* values) { static_cast<Node*>(node)->SetShown(values[0] > 0); }};

const Property* FindProperty(std::string_view name) {
    for (const Property* property :
         {&NodeProperties::LocalPosition, &NodeProperties::Angles, &NodeProperties::Scale, &shown})
        if (property->Name == name) return property;
    return nullptr;
}

}   // namespace

void Animator::OnEnabled() {
    Bind();
    RenewBindings();
    if (Animation) Enter(0);
}

// A pool ends the references to its objects between two uses.
void Animator::RenewBindings() {
    for (size_t i = 0; i < _targets.size(); ++i) {
        Bound& bound = _targets[i];
        const bool isLost = (bound.property && !bound.object) || (bound.field && !bound.component);
        if (!isLost) continue;
        const float start = bound.start;
        bound = Bind(Animation->Targets[i]);
        bound.start = start;
    }
}

// The animation may have been replaced since.
void Animator::Bind() {
    if (_bound == Animation.get()) return;
    _bound = Animation.get();
    _targets.clear();
    _parameters.clear();
    if (!Animation) return;
    for (const AnimationData::Target& target : Animation->Targets) _targets.push_back(Bind(target));
    for (const AnimationData::Parameter& parameter : Animation->Parameters) _parameters.push_back(parameter.Start);
}

Animator::Bound Animator::Bind(const AnimationData::Target& target) const {
    Bound bound;
    Node* object = target.Object.empty() ? &Object() : Object().Child(target.Object);
    const size_t dot = target.Set.find('.');
    const std::string_view owner = std::string_view(target.Set).substr(0, dot);
    const std::string_view part = dot == std::string::npos ? "" : std::string_view(target.Set).substr(dot + 1);
    if (object) {
        bound.property = FindProperty(owner);
        if (bound.property) {
            bound.object = object;
            const size_t axis = part.size() == 1 ? std::string_view("xyz").find(part[0]) : std::string_view::npos;
            bound.chosen = axis == std::string_view::npos ? 7 : uint8_t(1 << axis);
        } else {
            BindField(bound, *object, owner, part);
        }
    }
    if (!bound.property && !bound.field)
        Log(LogLevel::Warning, Object().Name(), " has nothing to animate as ", target.Object, " ", target.Set);
    bound.start = Read(bound);
    return bound;
}

void Animator::BindField(Bound& bound, const Node& object, std::string_view kind, std::string_view field) {
    object.ForEach<Component>([&](Component& component) {
        const AuthoredFields* fields = component.Kind().Name == kind ? component.Kind().Fields() : nullptr;
        const AuthoredField* found = fields ? fields->Find(field) : nullptr;
        if (!found || *found->Type != typeid(float) || bound.field) return;
        bound.component = component;
        bound.field = static_cast<float*>(found->In(dynamic_cast<void*>(&component)));
    });
}

float Animator::Read(const Bound& bound) {
    if (bound.component) return *bound.field;
    if (!bound.object) return 0;
    float values[4];
    bound.property->Read(bound.object.Get(), values);
    return values[bound.chosen == 2 ? 1 : bound.chosen == 4 ? 2 : 0];
}

void Animator::Write(const Bound& bound, float value) {
    if (bound.component) {
        *bound.field = value;
    } else if (bound.object) {
        const float values[4] = {value, value, value, value};
        bound.property->WriteSome(bound.object.Get(), values, bound.chosen);
    }
}

void Animator::SetFloat(EventName parameter, float value) {
    Bind();
    for (size_t i = 0; i < _parameters.size(); ++i)
        if (Animation->Parameters[i].Name == parameter) _parameters[i] = value;
}

float Animator::GetFloat(EventName parameter) const {
    for (size_t i = 0; i < _parameters.size(); ++i)
        if (_bound->Parameters[i].Name == parameter) return _parameters[i];
    return 0;
}

const AnimationData::Clip& Animator::CurrentClip() const { return _bound->Clips[_bound->States[_state].Clip]; }

std::string_view Animator::State() const { return _bound ? std::string_view(_bound->States[_state].Name) : ""; }
float Animator::StateLength() const { return _bound ? CurrentClip().Length : 0; }

void Animator::Play(std::string_view state) {
    Bind();
    for (size_t i = 0; Animation && i < Animation->States.size(); ++i)
        if (Animation->States[i].Name == state) return Enter(i);
}

// What only the last clip has moved returns to where it was at first.
void Animator::Enter(size_t state) {
    ++_entered;
    _state = state;
    _time = 0;
    _passed = -1;
    for (const Bound& bound : _targets) Write(bound, bound.start);
    ShowClip();
}

void Animator::ShowClip() {
    for (const AnimationData::Track& track : CurrentClip().Tracks)
        Write(_targets[track.Target], track.Value.Evaluate(_time));
}

void Animator::OnAnimate() {
    Bind();
    if (!Animation) return;
    const AnimationData::Clip& clip = CurrentClip();
    _time += (IsUnscaled ? Clock::UnscaledDt() : Clock::Dt()) * Speed * Animation->States[_state].Speed;
    const bool isAtEnd = _time >= clip.Length;
    while (_time >= clip.Length) {
        if (!PassEvents(clip.Length)) return;
        if (!clip.Loops || clip.Length <= 0) {
            _time = clip.Length;
            break;
        }
        _time -= clip.Length;
        _passed = -1;
    }
    if (!PassEvents(_time)) return;
    ShowClip();
    for (const AnimationData::Transition& transition : Animation->Anywhere)
        if (Take(transition, true)) return;
    for (const AnimationData::Transition& transition : Animation->States[_state].Next)
        if ((isAtEnd || !transition.AtEnd) && Take(transition, false)) return;
}

bool Animator::Take(const AnimationData::Transition& transition, bool fromAnywhere) {
    bool usesTrigger = false;
    for (const AnimationData::Condition& condition : transition.When) {
        if (!Holds(condition)) return false;
        usesTrigger |= Animation->Parameters[condition.Parameter].IsTrigger;
    }
    if (fromAnywhere && transition.To == _state && !usesTrigger) return false;   // it is there already
    for (const AnimationData::Condition& condition : transition.When)
        if (Animation->Parameters[condition.Parameter].IsTrigger) _parameters[condition.Parameter] = 0;
    Enter(transition.To);
    return true;
}

bool Animator::Holds(const AnimationData::Condition& condition) const {
    const float value = _parameters[condition.Parameter];
    switch (condition.Kind) {
        case AnimationData::Test::IsSet:
            return value != 0;
        case AnimationData::Test::IsNotSet:
            return value == 0;
        case AnimationData::Test::Above:
            return value > condition.Limit;
        case AnimationData::Test::Below:
            return value < condition.Limit;
    }
    return false;
}

bool Animator::PassEvents(float until) {
    const int entered = _entered;
    const AnimationPtr animation = Animation;   // a handler may replace it
    for (const AnimationData::Event& event : CurrentClip().Events) {
        if (event.Time <= _passed || event.Time > until) continue;
        _passed = event.Time;
        Object().Send(event.Call, event.With);
        if (_entered != entered || Animation != animation || !IsActive()) return false;
    }
    _passed = std::max(_passed, until);
    return true;
}

void ReadContent(ContentReader& reader, const Json& json, AnimationPtr& value) {
    std::string location;
    ReadContent(reader, json, location);
    value = Assets::Load<AnimationData>(location).Share();
    if (!value) reader.Expected("the location of an animation", json);
}

}   // namespace engine
