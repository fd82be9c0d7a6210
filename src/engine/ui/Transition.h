#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Ref.h"
#include "engine/core/collection/LinkedList.h"
#include "engine/core/task/Completion.h"

#include <optional>
#include <string>
#include <vector>

namespace engine {

class UiComponent;
class UiObject;
struct TransitionPlan;

// A short animation of a component's parts, written in its package. It runs on unscaled time unless switched.
//
// Playing it again begins again, and the earlier completion is dropped. When its component is removed or disposed of,
// it stops without completion. A task that waits for a completion that never comes is cancelled.
class Transition : public Referable, private Link {
public:
    Transition(UiComponent& owner, std::string name, const TransitionPlan* plan);
    ~Transition();

    const std::string& Name() const { return _name; }
    float Duration() const;   // seconds of one pass; 0 when the package has no such transition

    // Awaitable: `co_await transition.Play();`. −1 times: until it is stopped. Without a duration it is over in the
    // next frame.
    Completion<> Play(int times = 1, float delay = 0, Callback<void()> onComplete = {}, float from = 0);
    Completion<> Play(Callback<void()> onComplete) { return Play(1, 0, std::move(onComplete)); }

    // Leaves everything at the end state or where it is.
    void Stop(bool atEnd = true, bool complete = false);
    void Pause() { _isPaused = true; }
    void Resume() { _isPaused = false; }
    bool IsPlaying() const { return _isPlaying; }

    void UseGameTime(bool use) { _usesGameTime = use; }

private:
    friend class UiRoot;
    template <class T>
    friend class LinkedList;

    void Advance();   // once a frame
    void Begin();
    void Show(float from, float to);
    void Complete();
    UiObject* Part(int index);

    UiComponent& _owner;
    std::string _name;
    const TransitionPlan* _plan;
    std::vector<Ref<UiObject>> _parts;   // found at the first play
    Callback<void()> _onComplete;
    std::optional<Completion<>> _completion;
    float _time = 0, _delay = 0;
    int _timesLeft = 0;
    bool _isPlaying = false, _isPaused = false, _usesGameTime = false;
    bool _startedNow = false;
};

}   // namespace engine
