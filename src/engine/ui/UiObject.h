#pragma once

#include "engine/core/Ref.h"
#include "engine/core/task/Task.h"
#include "engine/core/value/Value.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Matrix.h"
#include "engine/draw/Rect.h"
#include "engine/math/Vector.h"
#include "engine/ui/UiEvent.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>

namespace engine {

class Group;
class Relations;
class UiComponent;
class UiTemplate;

// A UiPtr owns a UI object, and disposes of it when it is reset or destroyed.
struct UiDisposer {
    void operator()(UiObject* object) const;
};
template <class T = UiObject>
using UiPtr = std::unique_ptr<T, UiDisposer>;

// A bare object, made in code: `auto icon = MakeUi<Loader>();`
template <class T, class... Arguments>
UiPtr<T> MakeUi(Arguments&&... arguments) {
    return UiPtr<T>(new T(std::forward<Arguments>(arguments)...));
}

// The base of every part of a window. Lengths are units of the parent, y goes down.
//
// Hold on to one with a Ref<UiObject>. Disposing of it immediately ends what it owns (its children, handlers,
// transitions and tasks, without completing them) and makes all references to it null; it may happen anywhere,
// also in the object's own handlers.
class UiObject : public Referable {
public:
    UiObject();
    virtual ~UiObject();

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }

    UiComponent* Parent() const { return _parent; }
    bool IsInside(const UiObject& ancestor) const;   // or the ancestor itself
    bool IsOnRoot() const;
    void Dispose();

    float X() const { return _x; }
    float Y() const { return _y; }
    Vector2 Position() const { return {_x, _y}; }
    void SetX(float x) { SetPosition(x, _y); }
    void SetY(float y) { SetPosition(_x, y); }
    void SetPosition(float x, float y);
    void SetPosition(Vector2 place) { SetPosition(place.x, place.y); }

    float Width() const { return _width; }
    float Height() const { return _height; }
    void SetWidth(float width) { SetSize(width, _height); }
    void SetHeight(float height) { SetSize(_width, height); }
    void SetSize(float width, float height);

    float ScaleX() const { return _scaleX; }
    float ScaleY() const { return _scaleY; }
    void SetScale(float both) { SetScale(both, both); }
    void SetScale(float x, float y) { _scaleX = x, _scaleY = y; }
    float Rotation() const { return _rotation; }   // degrees, clockwise
    void SetRotation(float degrees) { _rotation = degrees; }
    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha) { _alpha = alpha; }

    // The point, as a fraction of the size, around which it scales and rotates; as an anchor it is also the point that
    // x and y refer to.
    float PivotX() const { return _pivotX; }
    float PivotY() const { return _pivotY; }
    void SetPivot(float x, float y, bool isAnchor = false);

    // Its own flag. `IsShown` also knows its group and the page of a controller, not its parents.
    bool IsVisible() const { return _isVisible; }
    void SetVisible(bool visible);
    bool IsShown() const;
    bool IsShownOnRoot() const;   // with all parents

    bool IsTouchable() const { return _isTouchable; }
    void SetTouchable(bool touchable) { _isTouchable = touchable; }
    bool IsGreyed() const { return _isGreyed; }   // only changes its look: clicks still arrive
    void SetGreyed(bool greyed) { _isGreyed = greyed; }
    bool IsEnabled() const { return _isTouchable && !_isGreyed; }
    void SetEnabled(bool enabled) { _isTouchable = enabled, _isGreyed = !enabled; }

    // Above 0: drawn over all siblings without a sorting order.
    int SortingOrder() const { return _sortingOrder; }
    void SetSortingOrder(int order);

    Value Data;   // free for use by the game

    // The title and icon of a button, a label or a loader; other objects ignore them and return an empty string.
    virtual std::string Title() const { return {}; }
    virtual void SetTitle(std::string_view) {}
    virtual std::string Icon() const { return {}; }
    virtual void SetIcon(std::string_view) {}

    // Handlers live as long as the object; with a `life` given, as long as both.
    void SetClick(UiHandler handler) { Set(UiEvents::Click, std::move(handler)); }   // replaces all
    void AddClick(UiHandler handler) { On(UiEvents::Click, std::move(handler)); }
    void ClearClick() { Clear(UiEvents::Click); }
    void Set(EventName event, UiHandler handler);
    void On(EventName event, UiHandler handler);
    void On(EventName event, Life& life, UiHandler handler);
    void OnCapture(EventName event, UiHandler handler);   // called on the way down to the target
    void Clear(EventName event);
    bool HasHandler(EventName event) const { return _handlers && _handlers->Has(event); }

    // Reaches the handlers of this object only.
    void Dispatch(EventName event, Value data = {}, UiObject* initiator = nullptr);
    void Dispatch(EventName event, UiEvent& about, UiHandlers::Phase phase = UiHandlers::Phase::Usual);

    // The same path as a tap.
    void FireClick(bool withLook = true, bool withAction = true);

    // Follows a finger that moves; the bounds, in units of the root, hold it back.
    bool IsDraggable() const { return _isDraggable; }
    void SetDraggable(bool draggable) { _isDraggable = draggable; }

    // Tasks and subscriptions that end with the object: `Spawn(button.OwnLife(), …)`.
    Life& OwnLife();

    // Converts a point of this object to the root (1080 units wide) or to the screen in pixels, y down, and back. Valid
    // for hidden objects too.
    Vector2 ToRoot(Vector2 point = {}) const;
    Vector2 FromRoot(Vector2 point) const;
    Rect AreaToRoot(const Rect& area) const;
    Rect AreaFromRoot(const Rect& area) const;
    Vector2 ToGlobal(Vector2 point = {}) const;
    Vector2 FromGlobal(Vector2 point) const;

    // Keeps the distance to something that moves or changes its size; see Relations.h.
    Relations& OwnRelations();

    // The complete transform from this object to the parent's units.
    Matrix Place() const;

    void Paint(Canvas& canvas);

    // The topmost object under a point of this one that can be touched, or null.
    virtual UiObject* HitTest(Vector2 point);

    // How it follows its parent's size, as shares of the growth. Packages set it from `left`, `right`, `center` ….
    struct Following {
        float X = 0, Y = 0, Width = 0, Height = 0;
    };
    void Follow(const Following& following) { _following = following; }

    // Where it stays when it changes its own size: 0 its left or upper edge, 0.5 the middle, 1 the other edge.
    void SetGrowth(float fromX, float fromY) { _growsFromX = fromX, _growsFromY = fromY; }

    // Made smaller to stay within its parent, besides its own scale.
    // `spare`: how much of the parent's height stays free, for what reaches out of the object.
    void SetKeptInside(bool kept, float spare = 0) { _isKeptInside = kept, _spare = spare; }

    // The offset that a transition adds to its position while it plays.
    Vector2 Shift() const { return {_shiftX, _shiftY}; }
    void SetShift(float x, float y) { _shiftX = x, _shiftY = y; }

protected:
    virtual void Draw(Canvas&) {}
    virtual void OnSizeChanged(float /*addedWidth*/, float /*addedHeight*/) {}
    virtual void OnMoved(float /*x*/, float /*y*/) {}
    virtual void OnShownChanged() {}   // its own flag, its group or a page
    virtual void OnLook(bool /*isPressed*/) {}
    virtual void OnTap(UiObject* /*through*/) {}   // a click, through that child; before the click handlers
    virtual void OnDispose() {}                    // still whole, with all children
    virtual void OnGone() {}                       // disposed of: tasks and handlers have ended
    virtual void EndChildren() {}

    // Around several changes at once, so that the object works out its size only at the end.
    virtual void BeginChanges() {}
    virtual void EndChanges() {}

    // Its own content wants another size: grows from where it is held.
    void Resize(float width, float height);

    bool Contains(Vector2 point) const { return point.x >= 0 && point.y >= 0 && point.x < _width && point.y < _height; }
    bool HearsTouches() const { return _isDraggable || (_handlers && _handlers->HearsTouches()); }

private:
    friend class Controller;
    friend class Group;
    friend class List;
    friend class Relations;
    friend class ScrollPane;
    friend class UiComponent;
    friend class UiRoot;
    friend class UiTemplate;
    friend class UiTouches;
    friend struct UiDisposer;

    void End();   // of everything that runs; the memory is freed later
    void FollowParent(float addedWidth, float addedHeight);
    void StayInside();
    UiHandlers& OwnHandlers();

    std::string _name;
    UiComponent* _parent = nullptr;
    Group* _group = nullptr;
    float _x = 0, _y = 0, _width = 0, _height = 0;
    float _scaleX = 1, _scaleY = 1, _rotation = 0, _alpha = 1;
    float _pivotX = 0.5f, _pivotY = 0.5f;
    float _shiftX = 0, _shiftY = 0, _fit = 1, _spare = 0;
    float _growsFromX = 0, _growsFromY = 0;
    Following _following;
    int _sortingOrder = 0;
    bool _isAnchor = false;
    bool _isVisible = true;
    bool _isOnPage = true;   // of the controllers that show and hide it
    bool _isTouchable = true;
    bool _isGreyed = false;
    bool _isDraggable = false;
    bool _isKeptInside = false;
    bool _isOwnedByParent = false;
    bool _hasEnded = false;

    const UiTemplate* _template = nullptr;   // what the package says about it, for the pages of controllers
    int _part = -1;

    std::unique_ptr<UiHandlers> _handlers;
    std::unique_ptr<Relations> _relations;
    std::unique_ptr<Life> _life;
};

}   // namespace engine
