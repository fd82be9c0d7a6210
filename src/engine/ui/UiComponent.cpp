#include "engine/ui/UiComponent.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Recycling.h"
#include "engine/core/collection/StableSort.h"
#include "engine/core/value/TypeName.h"
#include "engine/ui/Relations.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/Group.h"
#include "engine/ui/control/Loader.h"
#include "engine/ui/package/UiTemplate.h"

#include <algorithm>

namespace engine {

UiComponent::UiComponent() = default;

UiComponent::~UiComponent() {
    // Guests are only let go. The parent link is cut before the delete, so that a child cannot go
    // back through it to a component that is half destroyed.
    for (UiObject* child : _children) {
        child->_parent = nullptr;
        if (child->_isOwnedByParent) delete child;
    }
}

UiObject* UiComponent::FindChild(std::string_view name) const {
    const size_t slash = name.find('/');
    const std::string_view first = name.substr(0, slash);
    for (UiObject* child : _children) {
        // The first child with the name decides: if the rest of the path fails inside it, later
        // siblings of the same name are not tried.
        if (child->_name != first) continue;
        if (slash == std::string_view::npos) return child;
        const auto* inner = dynamic_cast<const UiComponent*>(child);
        return inner ? inner->FindChild(name.substr(slash + 1)) : nullptr;
    }
    return nullptr;
}

UiObject& UiComponent::AddStandIn(std::string_view name, UiPtr<> standIn) {
    const UiObject& missing = *standIn;
    for (const UiPtr<>& known : _standIns)
        if (const UiObject& earlier = *known; earlier._name == name && typeid(earlier) == typeid(missing))
            return *known;
    const UiObject* other = FindChild(name);
    Log(LogLevel::Error, Origin(), " has no ", NameOf(typeid(missing)), " \"", name, "\"",
        other ? fmt::format(": it is a {}", NameOf(typeid(*other))) : "");
    standIn->SetName(std::string(name));
    return *_standIns.emplace_back(std::move(standIn));
}

std::string UiComponent::Origin() const {
    if (!_templates.empty()) return _templates.back()->Origin;
    return _name.empty() ? "a component made in code" : _name;
}

UiObject* UiComponent::ChildAt(int index) const {
    return index >= 0 && index < ChildCount() ? _children[static_cast<size_t>(index)] : nullptr;
}

int UiComponent::IndexOf(const UiObject& child) const {
    const auto found = std::find(_children.begin(), _children.end(), &child);
    return found == _children.end() ? -1 : static_cast<int>(found - _children.begin());
}

void UiComponent::Insert(UiPtr<> child, int index) {
    child->_isOwnedByParent = true;
    Take(*child.release(), index);
}

void UiComponent::AddGuest(UiObject& guest, int index) {
    // A guest that already has a parent stays there and only changes its place; the index then
    // counts among that parent's children.
    if (guest._parent) return guest._parent->SetIndex(guest, index);
    guest._isOwnedByParent = false;
    Take(guest, index);
}

void UiComponent::Take(UiObject& child, int index) {
    const auto place = index < 0 || index > ChildCount() ? _children.end() : _children.begin() + index;
    _children.insert(place, &child);
    child._parent = this;
    if (child._sortingOrder) _isSorted = true;
    // While the component is being built, a child is only listed: the root is not told and nothing
    // is measured.
    if (_isBuilding) return;
    UiRoot::Joined(child);
    OnChildChanged(child);
}

void UiComponent::SetIndex(UiObject& child, int index) {
    const int before = IndexOf(child);
    if (before < 0) return;
    // Taken out first, so the index counts among the others: moving A to 2 in A B C D gives B C A
    // D.
    _children.erase(_children.begin() + before);
    _children.insert(index < 0 || index > ChildCount() ? _children.end() : _children.begin() + index, &child);
    OnChildChanged(child);
}

UiPtr<> UiComponent::Remove(UiObject& child) {
    // Null for a guest or for another component's child; such an object stays where it is.
    if (child._parent != this || !child._isOwnedByParent) return nullptr;
    if (auto* component = dynamic_cast<UiComponent*>(&child)) component->StopTransitions();
    Release(child);
    return UiPtr<>(&child);
}

void UiComponent::RemoveGuest(UiObject& guest) {
    if (guest._parent != this || guest._isOwnedByParent) return;
    if (auto* component = dynamic_cast<UiComponent*>(&guest)) component->StopTransitions();
    Release(guest);
}

void UiComponent::Release(UiObject& child) {
    std::erase(_children, &child);
    child._parent = nullptr;
    child._isOwnedByParent = false;
    // Called once the child is off the list, so that the content is measured without it.
    if (!_hasEnded) OnChildChanged(child);
}

void UiComponent::DisposeChildren() {
    if (_hasEnded) return;   // they have ended too, and are freed with it
    // The list is read anew on each pass, since disposing may change it. The loop relies on
    // Dispose taking the child off the list; otherwise it would not end.
    while (!_children.empty()) {
        UiObject& child = *_children.back();
        if (child._isOwnedByParent)
            child.Dispose();
        else
            RemoveGuest(child);
    }
}

void UiComponent::StopTransitions() {
    for (const auto& transition : _transitions) transition->Stop(false, false);
    for (UiObject* child : _children)
        if (UiComponent* component = Inside(*child)) component->StopTransitions();
}

UiComponent* UiComponent::Inside(UiObject& child) {
    // Asked first, so that a loader leads to its content, which may be null, and not to itself.
    if (auto* loader = dynamic_cast<Loader*>(&child)) return loader->Content();
    return dynamic_cast<UiComponent*>(&child);
}

void UiComponent::PlayAtOnce() {
    for (const auto& made : _templates)
        for (const auto& plan : made->Transitions)
            if (plan->PlaysAtOnce) GetTransition(plan->Name).Play(plan->Times);
    for (size_t i = 0; i < _children.size(); ++i)
        if (UiComponent* component = Inside(*_children[i])) component->PlayAtOnce();
}

void UiComponent::EndChildren() {
    StopTransitions();
    // A copy, since OnDispose may add or remove children during the loop. Guests are passed over,
    // as their life is not tied to this component.
    const std::vector<UiObject*> children = _children;
    for (UiObject* child : children) {
        if (!child->_isOwnedByParent || child->_hasEnded) continue;
        child->OnDispose();
        child->End();
    }
    if (_scroll) _scroll->Unlink();   // kept, since one of its own operations may be running
}

Controller* UiComponent::FindController(std::string_view name) const {
    for (const auto& controller : _controllers)
        if (controller->Name() == name) return controller.get();
    return nullptr;
}

Controller& UiComponent::GetController(std::string_view name) {
    if (Controller* controller = FindController(name)) return *controller;
    Log(LogLevel::Error, Origin(), " has no controller \"", name, "\"");
    // Added without pages, so the caller gets a valid reference, and the next call finds it and
    // logs nothing.
    return AddController(std::string(name), {});
}

Controller& UiComponent::AddController(std::string name, std::vector<std::string> pages) {
    return *_controllers.emplace_back(std::make_unique<Controller>(*this, std::move(name), std::move(pages)));
}

Transition* UiComponent::FindTransition(std::string_view name) const {
    for (const auto& transition : _transitions)
        if (transition->Name() == name) return transition.get();
    return nullptr;
}

Transition& UiComponent::GetTransition(std::string_view name) {
    if (Transition* transition = FindTransition(name)) return *transition;
    Log(LogLevel::Warning, Origin(), " has no transition \"", name, "\"");
    // Without a plan its duration is 0: Play changes nothing on screen but still completes, so
    // code that awaits it goes on.
    return *_transitions.emplace_back(std::make_unique<Transition>(*this, std::string(name), nullptr));
}

ScrollPane& UiComponent::SetScrolling(ScrollPane::Direction direction) {
    if (_scroll) {
        _scroll->_direction = direction;
    } else {
        _scroll = std::make_unique<ScrollPane>(*this, direction);
        _scroll->FitContent();   // a package may have filled it already
        // Opaque so that a drag can also begin in the gaps between children, where HitTest would
        // otherwise find nothing.
        _isClipped = _isOpaque = true;
    }
    return *_scroll;
}

void UiComponent::WantUpdates() {
    if (_wantsUpdates) return;
    _wantsUpdates = true;
    UiRoot::AddUpdated(*this);
}

void UiComponent::OnSizeChanged(float addedWidth, float addedHeight) {
    if (_isBuilding) return;
    // By index, since a notified child may add others.
    for (size_t i = 0; i < _children.size(); ++i) {
        UiObject& child = *_children[i];
        // Members of a group that is not loose are left out here. Loose groups fit their bounds in
        // a second loop, once the children have followed, and the scroll pane comes last because
        // it measures them all.
        if (!child._group || child._group->IsLoose()) child.FollowParent(addedWidth, addedHeight);
    }
    for (UiObject* child : _children)
        if (auto* group = dynamic_cast<Group*>(child); group && group->IsLoose()) group->FitBounds();
    if (_scroll) _scroll->FitContent();
}

void UiComponent::OnChildChanged(UiObject&) {
    if (_scroll && !_isBuilding) _scroll->FitContent();
}

RecycledVector<UiObject*> UiComponent::InDrawingOrder() const {
    RecycledVector<UiObject*> children(_children.begin(), _children.end());
    // The sort must be stable: children with equal sorting orders keep their order in the list, so
    // later ones still lie on top.
    StableSortBy(children, &UiObject::SortingOrder);
    return children;
}

void UiComponent::Draw(Canvas& canvas) {
    if (!_isClipped && !_scroll) return DrawChildren(canvas);
    const Canvas::Scope scope(canvas);
    // Clipped before the move, so that the visible area stays fixed on the component while the
    // contents shift beneath it.
    canvas.Clip({0, 0, Width(), Height()});
    if (_scroll) canvas.Move(-_scroll->X(), -_scroll->Y());
    DrawChildren(canvas);
}

void UiComponent::DrawChildren(Canvas& canvas) {
    if (!_isSorted) {
        for (UiObject* child : _children) child->Paint(canvas);
        return;
    }
    for (UiObject* child : InDrawingOrder()) child->Paint(canvas);
}

UiObject* UiComponent::HitChild(UiObject& child, Vector2 point) const {
    if (!child._isTouchable || !child.IsShown()) return nullptr;
    // The common case of a child that is only shifted needs a subtraction instead of an inverse
    // matrix.
    if (child._rotation == 0 && child._scaleX == 1 && child._scaleY == 1 && child._fit == 1 && !child._isAnchor)
        return child.HitTest({point.x - child._x - child._shiftX, point.y - child._y - child._shiftY});
    // A scale of 0 leaves no area to hit, and its matrix has no inverse.
    if (child._scaleX == 0 || child._scaleY == 0) return nullptr;
    const Matrix inside = child.Place().Inverse();
    return child.HitTest({inside.MapX(point.x, point.y), inside.MapY(point.x, point.y)});
}

UiObject* UiComponent::HitTest(Vector2 point) {
    const bool isInside = Contains(point);
    // Without clipping the search goes on, since children may stick out of the area; the component
    // itself can be hit only inside it.
    if (!isInside && (_isClipped || _scroll)) return nullptr;
    Vector2 inner = point;
    // Undoes the move made in Draw: with the contents scrolled by 200, a touch at 50 meets what
    // lies at 250.
    if (_scroll) inner += {_scroll->X(), _scroll->Y()};
    if (_isSorted) {
        const RecycledVector<UiObject*> ordered = InDrawingOrder();
        for (auto child = ordered.rbegin(); child != ordered.rend(); ++child)
            if (UiObject* hit = HitChild(**child, inner)) return hit;
    } else {
        for (auto child = _children.rbegin(); child != _children.rend(); ++child)
            if (UiObject* hit = HitChild(**child, inner)) return hit;
    }
    return isInside && (_isOpaque || HearsTouches()) ? this : nullptr;
}

std::string UiComponent::Title() const {
    // Only a direct child counts. If it is a component that keeps this behaviour, it asks its own
    // title child in turn.
    const UiObject* title = FindChild("title");
    return title ? title->Title() : std::string();
}

void UiComponent::SetTitle(std::string_view title) {
    if (UiObject* child = FindChild("title")) child->SetTitle(title);
}

std::string UiComponent::Icon() const {
    const UiObject* icon = FindChild("icon");
    return icon ? icon->Icon() : std::string();
}

void UiComponent::SetIcon(std::string_view address) {
    // Without such a child the call has no effect, and Icon goes on returning an empty string.
    if (UiObject* child = FindChild("icon")) child->SetIcon(address);
}

}   // namespace engine
