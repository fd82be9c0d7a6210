#include "engine/ui/UiTouches.h"

#include "engine/core/Clock.h"
#include "engine/ui/UiRoot.h"
#include "engine/ui/control/Button.h"
#include "engine/ui/control/TextInput.h"

#include <algorithm>
#include <cmath>

namespace engine {

UiTouches::Way UiTouches::WayOf(UiObject& target) {
    Way way;
    for (UiObject* object = &target; object; object = object->Parent()) way.push_back(object);
    return way;
}

void UiTouches::Send(EventName name, const Way& way, UiEvent& event) {
    for (auto object = way.rbegin(); object != way.rend() && !event.IsStopped; ++object)
        if (*object) (*object)->Dispatch(name, event, UiHandlers::Phase::Capturing);
    for (size_t i = 0; i < way.size() && !event.IsStopped; ++i)
        if (way[i]) way[i]->Dispatch(name, event);
}

UiTouches::Touch* UiTouches::Find(int id) {
    const auto found = std::find_if(_touches.begin(), _touches.end(), [&](const Touch& t) { return t.Id == id; });
    return found == _touches.end() ? nullptr : &*found;
}

std::optional<Vector2> UiTouches::PlaceOf(int id) const {
    for (const Touch& touch : _touches)
        if (touch.Id == id) return touch.Last;
    return {};
}

namespace {

template <class Test>
UiComponent* NearestComponent(UiObject* from, Test test) {
    for (UiObject* object = from; object; object = object->Parent())
        if (auto* component = dynamic_cast<UiComponent*>(object); component && test(*component)) return component;
    return nullptr;
}

}   // namespace

bool UiTouches::IsStray(const UiObject& target, Vector2 at) const {
    constexpr double seconds = 0.35;
    constexpr float distance = 70;
    return Clock::UnscaledTime() - _lastPress.Time < seconds && Distance(at, _lastPress.At) < distance &&
           !(_lastPress.Window && target.IsInside(*_lastPress.Window));
}

void UiTouches::Begin(int id, Vector2 at) {
    if (Find(id)) End(id, at);
    UiObject* target = _root.HitTest(at);
    Touch touch;
    touch.Id = id;
    touch.From = touch.Last = at;
    touch.Target = target;
    if (!target) target = &_root;
    touch.MakesClick = !IsStray(*target, at);
    if (const TextInput* input = UiRoot::Get().Focused(); input && !target->IsInside(*input))
        UiRoot::Get().Focus(nullptr);

    UiComponent* pressed =
        NearestComponent(target, [](UiComponent& c) { return dynamic_cast<Button*>(&c) != nullptr; });
    if (pressed && touch.MakesClick) {
        touch.Pressed = pressed;
        static_cast<UiObject*>(pressed)->OnLook(true);
    }
    _touches.push_back(std::move(touch));

    UiEvent event{.Initiator = target, .TouchId = id, .X = at.x, .Y = at.y};
    const Way way = WayOf(*target);
    // A press beside all windows, on the battle's board, opens the buttons of a cell. A quick player taps them at once.
    _lastPress = way.size() > 1 ? Press{way[way.size() - 2], at, Clock::UnscaledTime()} : Press{};
    const auto send = [&](UiObject& object, UiHandlers::Phase phase) {
        event.IsCaptured = false;
        object.Dispatch(UiEvents::TouchBegin, event, phase);
        Touch* present = Find(id);
        if (event.IsCaptured && present) present->Captors.push_back(object);
    };
    for (auto object = way.rbegin(); object != way.rend() && !event.IsStopped; ++object)
        if (*object) send(**object, UiHandlers::Phase::Capturing);
    for (size_t i = 0; i < way.size() && !event.IsStopped; ++i)
        if (way[i]) send(*way[i], UiHandlers::Phase::Usual);

    // A touch stops a moving list and makes no click. After the mouse wheel, the player can click at once.
    for (const Ref<UiObject>& object : way) {
        auto* component = dynamic_cast<UiComponent*>(object.Get());
        if (!component || !component->Scroll() || !component->Scroll()->IsMoving()) continue;
        const bool isTurned = component->Scroll()->_isTurned;
        component->Scroll()->Hold();
        component->Scroll()->Release();
        if (Touch* present = Find(id); present && !isTurned) GiveUpClick(*present);
    }
}

void UiTouches::TurnWheel(Vector2 at, float notches) {
    // A page that scrolls down comes before a horizontal list on it.
    for (const int axis : {1, 0}) {
        const auto scrolls = [&](UiComponent& component) {
            const ScrollPane* scroll = component.Scroll();
            return scroll && scroll->CanScroll() && scroll->Range(axis) > 0;
        };
        UiComponent* component = NearestComponent(_root.HitTest(at), scrolls);
        if (component) return component->Scroll()->Turn(axis, notches);
    }
}

void UiTouches::Tell(EventName name, Touch& touch, Vector2 at) {
    UiObject* target = touch.Target ? touch.Target.Get() : &_root;
    UiEvent event{.Initiator = target, .TouchId = touch.Id, .X = at.x, .Y = at.y};
    if (touch.Captors.empty()) return Send(name, WayOf(*target), event);
    for (const Ref<UiObject>& captor : std::vector<Ref<UiObject>>(touch.Captors))
        if (captor) captor->Dispatch(name, event);
}

void UiTouches::GiveUpClick(Touch& touch) {
    touch.MakesClick = false;
    if (UiObject* pressed = std::exchange(touch.Pressed, nullptr).Get()) pressed->OnLook(false);
}

void UiTouches::Move(int id, Vector2 at) {
    Touch* touch = Find(id);
    if (!touch) return;
    const Vector2 way{at.x - touch->Last.x, at.y - touch->Last.y};
    if (way.x != 0 || way.y != 0) {
        Tell(UiEvents::TouchMove, *touch, at);
        touch = Find(id);
        if (!touch) return;
        if (!touch->HasDecided) Decide(*touch, at);
        touch = Find(id);
        if (!touch) return;
    }
    if (touch->Dragged) {
        Follow(*touch, at);
    } else if (UiComponent* scrolling = touch->Scrolling.Get(); scrolling && scrolling->Scroll()) {
        const Vector2 before = scrolling->FromRoot(touch->Last), now = scrolling->FromRoot(at);
        touch->Last = at;
        scrolling->Scroll()->Drag(now.x - before.x, now.y - before.y);
        scrolling->Scroll()->TakeSpeed(Clock::UnscaledDt());
    }
    if (Touch* present = Find(id)) present->Last = at;
}

// The innermost object under the finger that can move in this direction takes the movement.
void UiTouches::Decide(Touch& touch, Vector2 at) {
    const float x = std::abs(at.x - touch.From.x), y = std::abs(at.y - touch.From.y);
    if (std::max(x, y) < DragStartDistance) return;
    touch.HasDecided = true;
    for (UiObject* object = touch.Target.Get(); object; object = object->Parent()) {
        if (object->IsDraggable()) {
            GiveUpClick(touch);
            return StartDrag(*object, touch.Id);
        }
        auto* component = dynamic_cast<UiComponent*>(object);
        ScrollPane* scroll = component ? component->Scroll() : nullptr;
        if (!scroll || !scroll->CanScroll() || scroll->Range(x > y ? 0 : 1) <= 0) continue;
        GiveUpClick(touch);
        touch.Scrolling = component;
        scroll->Hold();
        return;
    }
}

void UiTouches::StartDrag(UiObject& object, int touchId) {
    Touch* touch = Find(touchId);
    if (!touch) touch = _touches.empty() ? nullptr : &_touches.front();
    if (!touch) return;
    GiveUpClick(*touch);
    touch->HasDecided = true;
    touch->Dragged = object;
    const Vector2 place = object.Parent() ? object.Parent()->ToRoot(object.Position()) : object.Position();
    touch->Grip = {touch->Last.x - place.x, touch->Last.y - place.y};
    UiEvent event{
        .Initiator = &object, .TouchId = touch->Id, .X = touch->Last.x, .Y = touch->Last.y, .Data = touch->Id};
    object.Dispatch(UiEvents::DragStart, event);   // may stop the drag, or continue with another object
}

void UiTouches::Follow(Touch& touch, Vector2 at) {
    UiObject& object = *touch.Dragged;
    if (at.x == touch.Last.x && at.y == touch.Last.y) return;
    if (!object.Parent()) return;
    object.SetPosition(object.Parent()->FromRoot({at.x - touch.Grip.x, at.y - touch.Grip.y}));
    UiEvent event{.Initiator = &object, .TouchId = touch.Id, .X = at.x, .Y = at.y};
    object.Dispatch(UiEvents::DragMove, event);
}

void UiTouches::StopDrag(UiObject* object) {
    for (Touch& touch : _touches)
        if (!object || touch.Dragged.Get() == object) touch.Dragged = nullptr;
}

UiObject* UiTouches::Dragged(int touchId) const {
    for (const Touch& touch : _touches)
        if (touch.Id == touchId || touchId < 0) return touch.Dragged.Get();
    return nullptr;
}

void UiTouches::End(int id, Vector2 at) {
    if (const Touch* before = Find(id); before && !(before->Last == at)) Move(id, at);
    Touch* found = Find(id);
    if (!found) return;
    Touch touch = *found;
    _touches.erase(_touches.begin() + (found - _touches.data()));

    if (UiComponent* scrolling = touch.Scrolling.Get(); scrolling && scrolling->Scroll())
        scrolling->Scroll()->Release();
    if (UiObject* pressed = touch.Pressed.Get()) pressed->OnLook(false);
    Tell(UiEvents::TouchEnd, touch, at);
    if (UiObject* dragged = touch.Dragged.Get()) {
        UiEvent event{.Initiator = dragged, .TouchId = id, .X = at.x, .Y = at.y};
        dragged->Dispatch(UiEvents::DragEnd, event);
        return;
    }
    UiObject* target = touch.Target.Get();
    if (touch.MakesClick && target && target->IsShownOnRoot() && _root.HitTest(at) == target) Click(*target, id, at);
}

void UiTouches::Click(UiObject& target, int touchId, Vector2 at) {
    UiEvent event{.Initiator = &target, .TouchId = touchId, .X = at.x, .Y = at.y};
    const Way way = WayOf(target);
    for (auto object = way.rbegin(); object != way.rend() && !event.IsStopped; ++object)
        if (*object) (*object)->Dispatch(UiEvents::Click, event, UiHandlers::Phase::Capturing);
    // A card or a picture with a click handler sounds like a button, unless it is as wide as the screen: a background.
    const auto isButton = [](const Ref<UiObject>& object) { return dynamic_cast<Button*>(object.Get()) != nullptr; };
    const auto actsAsButton = [&](const Ref<UiObject>& object) {
        return object && object->HasHandler(UiEvents::Click) && object->Width() < _root.Width();
    };
    if (std::ranges::none_of(way, isButton) && std::ranges::any_of(way, actsAsButton)) UiRoot::Get().PlaySound("");
    bool isAnswered = false;
    for (size_t i = 0; i < way.size() && !event.IsStopped; ++i) {
        if (auto* button = dynamic_cast<Button*>(way[i].Get()); button && !isAnswered) {
            isAnswered = true;
            button->Answer();
        }
        if (way[i]) way[i]->OnTap(i ? way[i - 1].Get() : nullptr);
        if (way[i]) way[i]->Dispatch(UiEvents::Click, event);
    }
}

}   // namespace engine
