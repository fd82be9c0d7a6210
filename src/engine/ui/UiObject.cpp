/*
 * Holds what all UI objects share: their end, place and size, handlers, and the mapping between
 * their own units and those of the root. Ending and freeing are separate steps: End runs once and
 * cuts the object's ties, while the memory goes at the end of the frame. A change of size is
 * stored first and then told to followers, group, parent and handlers in turn. Handlers, life and
 * relations are created on first use, so the other methods test for null. Place is the one matrix
 * behind both painting and mapping.
 */
#include "engine/ui/UiObject.h"

#include "engine/core/task/Loop.h"
#include "engine/ui/Relations.h"
#include "engine/ui/UiComponent.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/Group.h"

#include <algorithm>
#include <cmath>

namespace engine {

void UiDisposer::operator()(UiObject* object) const {
    // Dispose ends the object before it gives up the pointer, and this test keeps OnDispose from
    // running a second time.
    if (!object->_hasEnded) {
        object->OnDispose();
        object->End();
    }
    if (object->_parent) object->_parent->Release(*object);
    if (object->_group) object->_group->RemoveMember(*object);
    // Freed at the end of the frame, since one of its own functions may be running.
    Defer([kept = std::shared_ptr<UiObject>(object)] {});
}

UiObject::UiObject() = default;

UiObject::~UiObject() {
    if (_group) _group->RemoveMember(*this);
}

void UiObject::Dispose() {
    if (_hasEnded) return;
    if (!_parent || !_isOwnedByParent) {
        // Its owner still points to it, so it is only ended and not freed.
        OnDispose();
        End();
        if (_parent) _parent->Release(*this);
        return;
    }
    // OnDispose comes before End, so it still finds the children and handlers in working order.
    OnDispose();
    End();
    _parent->Release(*this);
    // Takes over the object that the parent has let go. At the end of the scope UiDisposer runs,
    // finds it ended and only has it freed.
    UiPtr<> gone(this);
}

void UiObject::End() {
    if (_hasEnded) return;
    // Set before anything else, so that code run by the steps below can call End or Dispose again
    // without effect and can't add handlers.
    _hasEnded = true;
    EndChildren();
    if (_handlers) _handlers->EndAll();
    if (_life) _life->Renew();
    ForgetRefs();
    OnGone();
}

bool UiObject::IsInside(const UiObject& ancestor) const {
    for (const UiObject* object = this; object; object = object->_parent)
        if (object == &ancestor) return true;
    return false;
}

bool UiObject::IsOnRoot() const {
    const UiObject* object = this;
    while (object->_parent) object = object->_parent;
    return object == UiRoot::Existing();
}

void UiObject::SetPosition(float x, float y) {
    const float dx = x - _x, dy = y - _y;
    // Setting the same place again tells nobody, which also ends a circle of followers once the
    // values agree.
    if (dx == 0 && dy == 0) return;
    _x = x, _y = y;
    OnMoved(dx, dy);
    if (_relations) _relations->TellFollowers(dx, dy, 0, 0);
}

void UiObject::SetSize(float width, float height) {
    const float dw = width - _width, dh = height - _height;
    if (dw == 0 && dh == 0) return;
    _width = width, _height = height;
    OnSizeChanged(dw, dh);
    if (_relations) _relations->TellFollowers(0, 0, dw, dh);
    if (_group) _group->MemberChanged();
    if (_parent) _parent->OnChildChanged(*this);
    // Comes last, so a handler finds relations, group and parent already told.
    if (_handlers) Dispatch(UiEvents::SizeChanged);
}

void UiObject::Resize(float width, float height) {
    const float dw = width - _width, dh = height - _height;
    if (dw == 0 && dh == 0) return;
    // Moves the object so that the point it grows from stays put: from width 100 to 140 with
    // _growsFromX at 0.5, x falls by 20 and the middle remains.
    SetPosition(_x - dw * _growsFromX, _y - dh * _growsFromY);
    SetSize(width, height);
}

void UiObject::SetPivot(float x, float y, bool isAnchor) {
    _pivotX = x, _pivotY = y;
    _isAnchor = isAnchor;
}

void UiObject::SetVisible(bool visible) {
    if (visible == _isVisible) return;
    _isVisible = visible;
    OnShownChanged();
    if (_group) _group->MemberChanged();
    if (_parent) _parent->OnChildChanged(*this);
}

// Looks at the object and its group but not at its parents; IsShownOnRoot asks each of those too.
bool UiObject::IsShown() const { return _isVisible && _isOnPage && (!_group || _group->IsShown()); }

bool UiObject::IsShownOnRoot() const {
    for (const UiObject* object = this; object; object = object->_parent)
        if (!object->IsShown()) return false;
    return IsOnRoot();
}

void UiObject::SetSortingOrder(int order) {
    _sortingOrder = order;
    // Order 0 leaves the mark alone, as a sibling may still have an order.
    if (_parent && order) _parent->_isSorted = true;
}

UiHandlers& UiObject::OwnHandlers() {
    if (!_handlers) _handlers = std::make_unique<UiHandlers>();
    return *_handlers;
}

// Replaces all handlers of the event, also those added by On and OnCapture, since Clear doesn't
// look at the phase.
void UiObject::Set(EventName event, UiHandler handler) {
    Clear(event);
    On(event, std::move(handler));
}

void UiObject::On(EventName event, UiHandler handler) {
    if (!_hasEnded) OwnHandlers().Add(event, std::move(handler));
}

void UiObject::On(EventName event, Life& life, UiHandler handler) {
    if (_hasEnded) return;
    const uint64_t id = OwnHandlers().Add(event, std::move(handler));
    // The subscription carries the id by which Forget finds the handler.
    life.Keep(Subscription(*_handlers, event.Hash(), id));
}

void UiObject::OnCapture(EventName event, UiHandler handler) {
    if (!_hasEnded) OwnHandlers().Add(event, std::move(handler), UiHandlers::Phase::Capturing);
}

void UiObject::Clear(EventName event) {
    if (_handlers) _handlers->Clear(event);
}

void UiObject::Dispatch(EventName event, Value data, UiObject* initiator) {
    if (!_handlers) return;
    UiEvent about;
    about.Data = std::move(data);
    about.Initiator = initiator ? initiator : this;
    Dispatch(event, about);
}

void UiObject::Dispatch(EventName event, UiEvent& about, UiHandlers::Phase phase) {
    if (!_handlers) return;
    // Set anew for each object, so one event can travel on while its initiator, data and flags
    // stay.
    about.Sender = this;
    _handlers->Call(event, about, phase);
}

void UiObject::FireClick(bool withLook, bool withAction) {
    if (withLook) {
        OnLook(true);
        // The object is a parameter and not a capture: the lambda is gone after this statement,
        // but the coroutine keeps its parameters. The Ref is tested after the wait because the
        // object may have ended meanwhile.
        Spawn(OwnLife(), [](Ref<UiObject> self) -> Task<> {
            co_await DelayReal(100);
            if (self) self->OnLook(false);
        }(this));
    }
    if (withAction) UiRoot::Get().Click(*this);
}

Life& UiObject::OwnLife() {
    if (!_life) _life = std::make_unique<Life>();
    return *_life;
}

Relations& UiObject::OwnRelations() {
    if (!_relations) _relations = std::make_unique<Relations>(*this);
    return *_relations;
}

// The factors are shares of the parent's growth: with X at 0.5, a parent 40 wider moves the object
// by 20.
void UiObject::FollowParent(float addedWidth, float addedHeight) {
    const Following& f = _following;
    if (f.X != 0 || f.Y != 0) SetPosition(_x + addedWidth * f.X, _y + addedHeight * f.Y);
    if (f.Width != 0 || f.Height != 0) SetSize(_width + addedWidth * f.Width, _height + addedHeight * f.Height);
    if (_isKeptInside) StayInside();
}

// Needs a parent. A width of 400 in a parent of 300 gives 0.75, and the smaller of both axes
// counts. The result stays between 0 and 1, so nothing is enlarged, and a spare height above the
// parent's can't turn it negative.
void UiObject::StayInside() {
    _fit = 1;
    if (_width > 0) _fit = std::min(_fit, _parent->Width() / _width);
    if (_height > 0) _fit = std::min(_fit, (_parent->Height() - _spare) / _height);
    _fit = std::max(_fit, 0.f);
}

// The matrix on the right acts first: the pivot goes to the origin, then come scale, turn and the
// move to its place. With x 10, width 100, pivot 0.5 and scale 2, the edges land at -40 and 160
// around the pivot at 60. For an anchor, x and y are the pivot's own place.
Matrix UiObject::Place() const {
    const float pivotX = _pivotX * _width, pivotY = _pivotY * _height;
    const float x = _x + _shiftX + (_isAnchor ? 0 : pivotX), y = _y + _shiftY + (_isAnchor ? 0 : pivotY);
    Matrix place = Matrix::Move(x, y);
    if (_rotation != 0) place = place * Matrix::Turn(_rotation);
    if (_scaleX != 1 || _scaleY != 1) place = place * Matrix::Scale(_scaleX, _scaleY);
    place = place * Matrix::Move(-pivotX, -pivotY);
    if (_fit == 1) return place;
    const float middleX = _width / 2, middleY = _height / 2;
    return place * Matrix::Move(middleX, middleY) * Matrix::Scale(_fit, _fit) * Matrix::Move(-middleX, -middleY);
}

namespace {

Matrix PlaceOnRoot(const UiObject& object) {
    Matrix place = object.Place();
    for (const UiComponent* parent = object.Parent(); parent; parent = parent->Parent()) {
        // Scrolling shifts the children within the parent, so it must act before the parent's own
        // place. The root's place is left out, which makes the result units of the root.
        if (const ScrollPane* scroll = parent->Scroll()) place = Matrix::Move(-scroll->X(), -scroll->Y()) * place;
        if (parent != UiRoot::Existing()) place = parent->Place() * place;
    }
    return place;
}

Vector2 Map(const Matrix& matrix, Vector2 point) {
    return {matrix.MapX(point.x, point.y), matrix.MapY(point.x, point.y)};
}

// Gives the upright rectangle around the mapped corners, since a turned one can't be a Rect: 100
// by 20 turned by 90 degrees becomes 20 by 100.
Rect MapArea(const Matrix& matrix, const Rect& area) {
    const Vector2 corners[] = {Map(matrix, {area.X, area.Y}), Map(matrix, {area.Right(), area.Y}),
                               Map(matrix, {area.X, area.Bottom()}), Map(matrix, {area.Right(), area.Bottom()})};
    Vector2 from = corners[0], to = corners[0];
    for (const Vector2 corner : corners) {
        from = {std::min(from.x, corner.x), std::min(from.y, corner.y)};
        to = {std::max(to.x, corner.x), std::max(to.y, corner.y)};
    }
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

}   // namespace

Vector2 UiObject::ToRoot(Vector2 point) const { return Map(PlaceOnRoot(*this), point); }
Vector2 UiObject::FromRoot(Vector2 point) const { return Map(PlaceOnRoot(*this).Inverse(), point); }
Rect UiObject::AreaToRoot(const Rect& area) const { return MapArea(PlaceOnRoot(*this), area); }
Rect UiObject::AreaFromRoot(const Rect& area) const { return MapArea(PlaceOnRoot(*this).Inverse(), area); }
Vector2 UiObject::ToGlobal(Vector2 point) const { return ToRoot(point) * UiRoot::Get().PixelsPerUnit(); }
Vector2 UiObject::FromGlobal(Vector2 point) const { return FromRoot(point / UiRoot::Get().PixelsPerUnit()); }

void UiObject::Paint(Canvas& canvas) {
    if (_alpha <= 0 || !IsShown()) return;
    const Canvas::Scope scope(canvas);
    canvas.Apply(Place());
    if (_alpha < 1) canvas.Fade(_alpha);
    if (_isGreyed) canvas.Grey();
    Draw(canvas);
}

// An object without listeners lets touches through, so pictures and texts may cover a button.
UiObject* UiObject::HitTest(Vector2 point) { return HearsTouches() && Contains(point) ? this : nullptr; }

}   // namespace engine
