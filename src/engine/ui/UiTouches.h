#pragma once

#include "engine/core/Ref.h"
#include "engine/math/Vector.h"
#include "engine/ui/UiEvent.h"
#include "engine/ui/UiObject.h"

#include <optional>
#include <vector>

namespace engine {

class ScrollPane;

// Turns pointer input into touch events, clicks, scrolling and dragging. Points are in units of the root.
class UiTouches {
public:
    explicit UiTouches(UiComponent& root) : _root(root) {}

    void Begin(int id, Vector2 at);
    void Move(int id, Vector2 at);   // once a frame while it is down, moved or not
    void End(int id, Vector2 at);

    // Scrolls what is under the mouse, as a drag would. Away from the player counts up.
    void TurnWheel(Vector2 at, float notches);

    // Whether a press now would be the second of a double click whose first has opened or uncovered the target. Such a
    // press makes no click.
    bool IsStray(const UiObject& target, Vector2 at) const;
    // A window that opens anew counts as another one, such as the next offer.
    void Reopened(const UiObject& window) {
        if (_lastPress.Window.Get() == &window) _lastPress.Window = nullptr;
    }

    std::optional<Vector2> PlaceOf(int id) const;   // nullopt unless the finger is down

    void StartDrag(UiObject& object, int touchId);
    void StopDrag(UiObject* object);
    UiObject* Dragged(int touchId) const;

    // A click, down from the root to capturing handlers, then up from the target.
    void Click(UiObject& target, int touchId = -1, Vector2 at = {});

    static constexpr float DragStartDistance = 10;

private:
    struct Touch {
        int Id = 0;
        Ref<UiObject> Target;
        std::vector<Ref<UiObject>> Captors;
        Ref<UiComponent> Pressed;   // the button that looks pressed
        Ref<UiComponent> Scrolling;
        Ref<UiObject> Dragged;
        Vector2 From, Last, Grip;   // the grip: where the dragged object is held
        bool MakesClick = true;
        bool HasDecided = false;   // what the movement means
    };
    struct Press {
        Ref<UiObject> Window;
        Vector2 At;
        double Time = -1;
    };

    using Way = std::vector<Ref<UiObject>>;
    static Way WayOf(UiObject& target);   // from the target up to the root
    void Send(EventName name, const Way& way, UiEvent& event);
    void Tell(EventName name, Touch& touch, Vector2 at);

    Touch* Find(int id);
    void Decide(Touch& touch, Vector2 at);
    void Follow(Touch& touch, Vector2 at);
    void GiveUpClick(Touch& touch);

    UiComponent& _root;
    std::vector<Touch> _touches;
    Press _lastPress;   // unless it was beside all windows
};

}   // namespace engine
