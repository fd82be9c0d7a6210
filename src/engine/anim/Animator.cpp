/*
 * Moves the current clip on each frame, sends the events it passes, shows the pose and then takes
 * the first transition whose conditions hold. What plays is a state or a free clip, which hides
 * the state until one is entered or the animation is replaced. Bind fits parameters and indices to
 * the current animation and has to run before they are used. Handlers and callbacks may start
 * another clip, replace the animation or disable the animator, so _starts counts the starts and
 * lets the code after such a call notice and stop.
 */
#include "engine/anim/Animator.h"

#include "engine/assets/Assets.h"
#include "engine/core/Callback.h"
#include "engine/core/Clock.h"
#include "engine/json/Json.h"

#include <algorithm>

namespace engine {

void Animator::SetFloat(EventName parameter, float value) {
    // Binding later would reset the parameters to their start values and lose this one.
    Bind();
    for (size_t i = 0; i < _parameters.size(); ++i)
        if (_bound->Parameters[i].Name == parameter) {
            _parameters[i] = value;
            return;
        }
}

float Animator::GetFloat(EventName parameter) const {
    // This doesn't bind, so until the next bind it answers for the previous animation. With none
    // bound the list is empty and _bound isn't touched.
    for (size_t i = 0; i < _parameters.size(); ++i)
        if (_bound->Parameters[i].Name == parameter) return _parameters[i];
    return 0;
}

std::optional<float> Animator::ClipLength(std::string_view clip) const {
    const std::optional<size_t> index = Animation ? Animation->FindClip(clip) : std::nullopt;
    return index ? std::optional(Animation->Clips[*index].Length) : std::nullopt;
}

bool Animator::Play(std::string_view state, Callback<void()> onComplete) {
    Bind();
    const std::optional<size_t> index = _bound ? _bound->FindState(state) : std::nullopt;
    if (!index) return false;
    Enter(*index, 0);
    // This has to follow Enter, since starting a clip clears the callback.
    _onComplete = std::move(onComplete);
    return true;
}

bool Animator::PlayClip(std::string_view clip, bool loop, Callback<void()> onComplete) {
    Bind();
    const std::optional<size_t> index = _bound ? _bound->FindClip(clip) : std::nullopt;
    if (!index) return false;
    _freeClip = {*index, loop};
    StartClip(0);
    _onComplete = std::move(onComplete);
    return true;
}

std::string_view Animator::State() const {
    if (!_bound) return {};
    return _freeClip ? CurrentClip().Name : _bound->States[_state].Name;
}

float Animator::StateLength() const { return _bound ? CurrentClip().Length : 0; }

void Animator::ChangeRestPose(const Callback<void()>& change) {
    _pose.Release();
    change();
    if (IsActive()) Restart();
}

void Animator::OnDisabled() {
    // If only the animator is disabled and its object still shows, parameters and callback are
    // kept.
    if (Object().ShownInTree()) return;
    ResetParameters();
    _onComplete = nullptr;
}

void Animator::OnAnimate() {
    if (_bound != Animation) Restart();
    if (!_bound) return;
    const AnimationData::Clip& clip = CurrentClip();
    const bool loops = (_freeClip ? _freeClip->loops : clip.Loops) && clip.Length > 0;
    const float seconds = Clock::AnimationDt(IsUnscaled) * Speed;
    _time += _freeClip ? seconds : seconds * _bound->States[_state].Speed;
    constexpr float mostPasses = 100;   // of a loop in one frame, however short or fast it is
    // After 5 seconds in one frame, a loop of 0.01 seconds would make 500 passes. The limit cuts
    // the time to 1 second, or about 100 passes.
    if (loops) _time = std::min(_time, clip.Length * mostPasses);

    // Taken before the loop below winds _time back, so a looping clip counts as at its end in the
    // frame in which it wraps.
    const bool isAtEnd = _time >= clip.Length;
    while (loops && _time >= clip.Length) {
        if (!PassEvents(clip.Length) || !Complete()) return;
        _time -= clip.Length;
        // Below zero, so that an event at time 0 is sent again in the new pass.
        _passed = -1;
    }
    _time = std::min(_time, clip.Length);
    if (!PassEvents(_time)) return;
    _pose.Show(_time, seconds);
    // The time stays at the end in later frames, so _hasEnded makes sure that the end is reported
    // once.
    if (isAtEnd && !loops && !std::exchange(_hasEnded, true) && !Complete()) return;

    for (const AnimationData::Transition& transition : _bound->Anywhere)
        if (Take(transition, true)) return;
    // A free clip belongs to no state, so only transitions from anywhere can leave it.
    if (_freeClip) return;
    for (const AnimationData::Transition& transition : _bound->States[_state].Next)
        if ((isAtEnd || !transition.AtEnd) && Take(transition, false)) return;
}

// The animation may have been replaced since the last call.
void Animator::Bind() {
    if (_bound == Animation) return;
    _pose.Release();
    _bound = Animation;
    // The old indices mean nothing in the new animation, so it begins with its first state.
    _state = 0;
    _freeClip.reset();
    ResetParameters();
    if (_bound && IsActive()) StartClip(0);
}

void Animator::ResetParameters() {
    _parameters.resize(_bound ? _bound->Parameters.size() : 0);
    for (size_t i = 0; i < _parameters.size(); ++i) _parameters[i] = _bound->Parameters[i].Start;
}

void Animator::Restart() {
    if (_bound != Animation) return Bind();
    if (!_bound) return;
    // StartClip clears the callback. A free clip is played again from its beginning and gets it
    // back, while that of a state is dropped.
    Callback<void()> onComplete = std::move(_onComplete);
    _state = 0;
    StartClip(0);
    if (_freeClip) _onComplete = std::move(onComplete);
}

const AnimationData::Clip& Animator::CurrentClip() const {
    return _bound->Clips[_freeClip ? _freeClip->index : _bound->States[_state].Clip];
}

void Animator::Enter(size_t state, float blend) {
    _state = state;
    _freeClip.reset();
    StartClip(blend);
}

void Animator::StartClip(float blend) {
    ++_starts;
    _onComplete = nullptr;
    _time = 0;
    _passed = -1;
    _hasEnded = false;
    _pose.Start(Object(), *_bound, CurrentClip(), blend);
}

// Sends the events after the last time passed, up to and including `until`. With frames that end
// at 0.1 and 0.2, an event at 0.1 is sent in the first only. False means that a handler changed
// what plays, and the caller must stop at once.
bool Animator::PassEvents(float until) {
    const float from = std::exchange(_passed, until);
    // The reference stays valid while handlers run because the copy of the pointer below keeps the
    // animation alive.
    const std::vector<AnimationData::Event>& events = CurrentClip().Events;
    if (events.empty()) return true;
    const int starts = _starts;
    const AnimationPtr animation = _bound;   // a handler may replace it
    for (const AnimationData::Event& event : events) {
        if (event.Time <= from || event.Time > until) continue;
        Object().Send(event.Call, event.With);
        if (_starts != starts || Animation != animation || !IsActive()) return false;
    }
    return true;
}

// The callback stays set, so a looping clip calls it after each pass. The result is false if it
// changed what plays, as in PassEvents.
bool Animator::Complete() {
    if (!_onComplete) return true;
    const int starts = _starts;
    const Callback<void()> onComplete = _onComplete;   // it may replace itself
    onComplete();
    return _starts == starts && Animation == _bound && IsActive();
}

bool Animator::Take(const AnimationData::Transition& transition, bool fromAnywhere) {
    bool usesTrigger = false;
    for (const AnimationData::Condition& condition : transition.When) {
        if (!Holds(condition)) return false;
        usesTrigger |= _bound->Parameters[condition.Parameter].IsTrigger;
    }
    // A condition that stays true would otherwise restart the state in each frame. A trigger is
    // used up by the transition, so it may restart the state.
    if (fromAnywhere && transition.To == _state && !_freeClip && !usesTrigger) return false;   // it is there already
    // Triggers are reset only once all conditions hold, so one that still waits for another
    // condition isn't lost.
    for (const AnimationData::Condition& condition : transition.When)
        if (_bound->Parameters[condition.Parameter].IsTrigger) _parameters[condition.Parameter] = 0;
    Enter(transition.To, transition.Blend.value_or(_bound->Blend));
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

void ReadContent(ContentReader& reader, const Json& json, AnimationPtr& value) {
    // An object is an animation written in place, and anything else is read as an address.
    if (json.is_object()) {
        value = AnimationData::Read(reader, json);
        return;
    }
    std::string address;
    ReadContent(reader, json, address);
    value = Assets::Load<AnimationData>(address).Share();
    if (!value) reader.Expected("the address of an animation", json);
}

}   // namespace engine
