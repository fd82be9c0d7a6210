/*
 * Turns a queue of events into the input of one frame. Feed only appends to the queue; BeginFrame
 * clears what belonged to the last frame, offers the waiting events to Take in their order, and
 * then rebuilds the list of touches. Events that Take refuses stay queued for the next frame. All
 * functions share one state, and apart from the text place, what the getters return changes only
 * in BeginFrame.
 */
#include "engine/input/Input.h"

#include "engine/core/PerRun.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <optional>

namespace engine {
namespace {

using KeySet = std::bitset<size_t(Key::Count)>;

struct State {
    std::vector<InputEvent> waiting;

    // Pointers includes the mouse while its button is down; touches is a copy without it, rebuilt
    // in each BeginFrame.
    std::vector<Touch> pointers, touches;
    std::optional<int> primary;   // its id while it is down
    Vector2 primaryPosition;
    bool primaryWentDown = false, primaryWentUp = false;

    float wheel = 0;
    KeySet held, wentDown;
    // Never reset between frames, unlike wentDown, so code that runs now and then can compare two
    // counts.
    std::array<int, size_t(Key::Count)> presses{};
    std::vector<Key> typedKeys;
    std::string typedText;
    std::optional<Rect> textPlace;

    // Pointers that went down or up in this frame. Their further events wait for the next one.
    std::vector<int> settled;
};
PerRun<State> state;

void EndLastFrame(State& s) {
    // Pointers that ended stay listed for one frame so that readers see the Ended phase. They must
    // go before the loop below, which would turn them into Still ones.
    std::erase_if(s.pointers, [](const Touch& touch) { return touch.Phase == TouchPhase::Ended; });
    for (Touch& touch : s.pointers) touch.Phase = TouchPhase::Still;
    s.primaryWentDown = s.primaryWentUp = false;
    s.wheel = 0;
    s.wentDown.reset();
    s.typedKeys.clear();
    s.typedText.clear();
    s.textPlace.reset();
    s.settled.clear();
}

Touch* FindPointer(State& s, int id) {
    const auto found = std::find_if(s.pointers.begin(), s.pointers.end(), [&](const Touch& t) { return t.Id == id; });
    return found == s.pointers.end() ? nullptr : &*found;
}

void GoDown(State& s, const InputEvent& event) {
    // A second Down for an id that is already listed changes nothing.
    if (FindPointer(s, event.Pointer)) return;
    s.pointers.push_back({event.Pointer, event.Position, TouchPhase::Began});
    // While a primary pointer is down, further ones are listed but don't replace it. When it goes
    // up, a finger that is still down isn't promoted either: only a new Down sets the next
    // primary.
    if (s.primary) return;
    s.primary = event.Pointer;
    s.primaryPosition = event.Position;
    s.primaryWentDown = true;
}

void Move(State& s, const InputEvent& event) {
    // The mouse also moves the position while no primary is down, so hovering works. It has no
    // entry in the list then, hence the return below.
    if (s.primary == event.Pointer || (!s.primary && event.Pointer == Input::MouseId))
        s.primaryPosition = event.Position;
    Touch* pointer = FindPointer(s, event.Pointer);
    if (!pointer) return;
    pointer->Position = event.Position;
    pointer->Phase = TouchPhase::Moved;
}

void GoUp(State& s, const InputEvent& event) {
    Touch* pointer = FindPointer(s, event.Pointer);
    if (!pointer) return;
    pointer->Position = event.Position;
    pointer->Phase = TouchPhase::Ended;
    if (s.primary != event.Pointer) return;
    s.primary.reset();
    s.primaryPosition = event.Position;
    s.primaryWentUp = true;
}

void PressKey(State& s, Key key) {
    const size_t index = size_t(key);
    if (index >= s.held.size()) return;
    // A held key repeats its KeyDown. Only the first one counts as a press, but each one is added
    // to typedKeys.
    if (!s.held[index]) {
        s.wentDown.set(index);
        ++s.presses[index];
    }
    s.held.set(index);
    s.typedKeys.push_back(key);
}

void ReleaseKey(State& s, Key key) {
    const size_t index = size_t(key);
    // Leaves wentDown alone: a key pressed and released within one frame is no longer held, yet
    // its press still shows.
    if (index < s.held.size()) s.held.reset(index);
}

bool IsSettled(const State& s, int pointer) {
    return std::find(s.settled.begin(), s.settled.end(), pointer) != s.settled.end();
}

// Returns false if the event has to wait for the next frame.
bool Take(State& s, const InputEvent& event) {
    using Kind = InputEvent::Kind;
    switch (event.What) {
        case Kind::Down:
        case Kind::Up:
            if (IsSettled(s, event.Pointer)) return false;
            event.What == Kind::Down ? GoDown(s, event) : GoUp(s, event);
            // From here on this pointer's events wait, Moves too, so a Move can't overwrite the
            // phase Began. Down and Up fed together thus take two frames: Began in the first,
            // Ended in the second.
            s.settled.push_back(event.Pointer);
            return true;
        case Kind::Move:
            if (IsSettled(s, event.Pointer)) return false;
            Move(s, event);
            return true;
        case Kind::Wheel:
            s.wheel += event.Notches;
            return true;
        case Kind::KeyDown:
            PressKey(s, event.Button);
            return true;
        case Kind::KeyUp:
            ReleaseKey(s, event.Button);
            return true;
        case Kind::Text:
            s.typedText += event.Letters;
            return true;
    }
    return true;
}

}   // namespace

void Input::Feed(InputEvent event) { state->waiting.push_back(std::move(event)); }

void Input::BeginFrame() {
    State& s = *state;
    EndLastFrame(s);
    // Take is called for its effect here: what it accepts leaves the queue, and the rest keeps its
    // order. A refused event doesn't hold up keys, the wheel or other pointers behind it.
    std::erase_if(s.waiting, [&](const InputEvent& event) { return Take(s, event); });
    s.touches.clear();
    for (const Touch& pointer : s.pointers)
        if (pointer.Id != MouseId) s.touches.push_back(pointer);
}

Vector2 Input::PointerPosition() { return state->primaryPosition; }
bool Input::PointerWentDown() { return state->primaryWentDown; }
bool Input::PointerWentUp() { return state->primaryWentUp; }
bool Input::IsPointerHeld() { return state->primary.has_value(); }

std::span<const Touch> Input::Touches() { return state->touches; }
std::span<const Touch> Input::Pointers() { return state->pointers; }

float Input::Wheel() { return state->wheel; }

bool Input::WentDown(Key key) { return state->wentDown[size_t(key)]; }
bool Input::IsHeld(Key key) { return state->held[size_t(key)]; }
int Input::CountPresses(Key key) { return state->presses[size_t(key)]; }
std::span<const Key> Input::TypedKeys() { return state->typedKeys; }
std::string_view Input::TypedText() { return state->typedText; }

void Input::SetTextPlace(const Rect& field) { state->textPlace = field; }
const std::optional<Rect>& Input::TextPlace() { return state->textPlace; }

}   // namespace engine
