#pragma once

#include "engine/core/collection/LinkedList.h"
#include "engine/draw/Rect.h"
#include "engine/ui/UiEvent.h"

#include <cstdint>

namespace engine {

class UiComponent;
class UiObject;

// Scrolls the contents of a component that are larger than it. They follow a finger, glide on and come to rest; a touch
// that has scrolled makes no click. Events of the component: Scroll on every change, ScrollEnd once it rests.
class ScrollPane : private Link {
public:
    enum class Direction : uint8_t { Vertical, Horizontal, Both };

    ScrollPane(UiComponent& owner, Direction direction);
    ~ScrollPane();

    // How far the content has moved, in units, 0 to content size − view size; or as a fraction of it.
    float X() const { return _position[0]; }
    float Y() const { return _position[1]; }
    void SetX(float x, bool animated = false) { Set(0, x, animated); }
    void SetY(float y, bool animated = false) { Set(1, y, animated); }
    void SetFractionY(float share, bool animated = false) { Set(1, share * Range(1), animated); }

    float ContentWidth() const { return _content[0]; }
    float ContentHeight() const { return _content[1]; }
    float ViewWidth() const;
    float ViewHeight() const;
    bool IsAtBottom() const { return _position[1] >= Range(1) - 1; }
    bool IsMoving() const { return _isHeld || IsLinked(); }

    // Moves no further than needed to see the object whole, or so that it is the first thing in view.
    void Show(const UiObject& object, bool animated = false, bool asFirst = false);
    void Show(const Rect& area, bool animated = false, bool asFirst = false);

    // Comes to rest at multiples of the view's size.
    void SetPaged(bool paged) { _isPaged = paged; }
    int Page() const;
    void SetPage(int page, bool animated = false);

    // Whether the player can scroll. Code always can.
    void SetTouchable(bool touchable) { _isTouchable = touchable; }

    // Called by the owner when its content has changed.
    void SetContentSize(float width, float height);
    void FitContent();   // to the children

private:
    friend class List;
    friend class UiComponent;
    friend class UiRoot;
    friend class UiTouches;
    template <class T>
    friend class LinkedList;

    int Axis() const { return _direction == Direction::Horizontal ? 0 : 1; }
    bool Has(int axis) const { return _direction == Direction::Both || axis == Axis(); }
    float View(int axis) const { return axis == 0 ? ViewWidth() : ViewHeight(); }
    float Range(int axis) const;
    void Set(int axis, float position, bool animated);
    void Place(int axis, float position);
    bool CanScroll() const { return _isTouchable && (Range(0) > 0 || Range(1) > 0); }

    // The phases of a drag, in units of the component.
    void Hold();
    void Drag(float dx, float dy);
    void TakeSpeed(float dt);   // once a frame while it is held
    void Release();
    void Turn(int axis, float notches);   // of a mouse wheel

    void Advance(float dt);   // while it moves by itself
    void Start();
    void Rest();

    UiComponent& _owner;
    Direction _direction;
    float _position[2] = {0, 0};
    float _content[2] = {0, 0};
    float _target[2] = {0, 0};
    float _speed[2] = {0, 0};     // units a second, of the finger
    float _dragged[2] = {0, 0};   // in this frame
    bool _isHeld = false;
    bool _isTurned = false;   // moves because of the wheel
    bool _isPaged = false;
    bool _isTouchable = true;
};

}   // namespace engine
