/*
 * Moves a component's contents along one or two axes, by finger, by mouse wheel or by code. A
 * finger passes through Hold, then Drag and TakeSpeed, then Release, which turns its speed into a
 * target; the wheel and animated calls set the target directly. Start hands the pane to UiRoot,
 * and Advance carries the position to the target until Rest. Being linked there marks a glide,
 * which is why Hold and Rest unlink.
 */
#include "engine/ui/ScrollPane.h"

#include "engine/ui/UiComponent.h"
#include "engine/ui/UiRoot.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float approach = 6;         // how fast the list approaches its target, per second
constexpr float slowestGlide = 160;   // units per second; a list that still moves would swallow the next tap
constexpr float resistance = 0.4f;    // the share of a drag that still counts beyond the end
constexpr float notchLength = 160;    // units that a notch of the mouse wheel scrolls

}   // namespace

ScrollPane::ScrollPane(UiComponent& owner, Direction direction) : _owner(owner), _direction(direction) {}
ScrollPane::~ScrollPane() = default;

float ScrollPane::ViewWidth() const { return _owner.Width(); }
float ScrollPane::ViewHeight() const { return _owner.Height(); }

float ScrollPane::Range(int axis) const { return Has(axis) ? std::max(0.f, _content[axis] - View(axis)) : 0; }

// Does not clamp, since a drag may pass the end. An unchanged position raises no event.
void ScrollPane::Place(int axis, float position) {
    if (position == _position[axis] || _owner._hasEnded) return;
    _position[axis] = position;
    _owner.OnScrolled();
    _owner.Dispatch(UiEvents::Scroll);
}

void ScrollPane::Set(int axis, float position, bool animated) {
    if (!Has(axis)) return;
    _target[axis] = std::clamp(position, 0.f, Range(axis));
    if (animated) return Start();
    Place(axis, _target[axis]);
    // A jump during a glide ends it only if the other axis has arrived too; otherwise Advance goes
    // on for that one.
    const int other = 1 - axis;
    if (IsLinked() && _position[other] == _target[other]) Rest();
}

int ScrollPane::Page() const {
    const float view = View(Axis());
    // Taken from the target, so a glide already reports the page it heads for: target 590 in a
    // view of 300 gives 1.97, hence page 2.
    return view > 0 ? static_cast<int>(std::lround(_target[Axis()] / view)) : 0;
}

void ScrollPane::SetPage(int page, bool animated) { Set(Axis(), static_cast<float>(page) * View(Axis()), animated); }

void ScrollPane::SetContentSize(float width, float height) {
    _content[0] = width, _content[1] = height;
    const bool isMoving = IsMoving();
    for (const int axis : {0, 1}) {
        _target[axis] = std::clamp(isMoving ? _target[axis] : _position[axis], 0.f, Range(axis));
        if (!isMoving) Place(axis, _target[axis]);   // otherwise it finds its way back by itself
    }
}

void ScrollPane::FitContent() {
    float width = 0, height = 0;
    for (const UiObject* child : _owner._children) {
        if (!child->IsShown()) continue;
        width = std::max(width, child->X() + child->Width());
        height = std::max(height, child->Y() + child->Height());
    }
    SetContentSize(width, height);
}

void ScrollPane::Show(const UiObject& object, bool animated, bool asFirst) {
    Show({object.X(), object.Y(), object.Width(), object.Height()}, animated, asFirst);
}

void ScrollPane::Show(const Rect& area, bool animated, bool asFirst) {
    const float from[] = {area.X, area.Y}, size[] = {area.W, area.H};
    for (const int axis : {0, 1}) {
        // During a glide the target counts, so calls in a row build on where the view will end.
        // From 0 in a view of 100, an area from 130 to 170 needs 170 − 100 = 70.
        const float present = _isHeld || IsLinked() ? _target[axis] : _position[axis];
        if (asFirst || from[axis] < present)
            Set(axis, from[axis], animated);
        else if (from[axis] + size[axis] > present + View(axis))
            Set(axis, from[axis] + size[axis] - View(axis), animated);
    }
}

void ScrollPane::Hold() {
    _isHeld = true;
    _isTurned = false;
    Unlink();
    for (const int axis : {0, 1}) _speed[axis] = _dragged[axis] = 0;
}

void ScrollPane::Drag(float dx, float dy) {
    const float way[] = {-dx, -dy};
    for (const int axis : {0, 1}) {
        if (!Has(axis) || Range(axis) <= 0) continue;
        // Judged before the step, so the step that crosses the end counts in full: from 0, two
        // drags of 10 give −10, then −14.
        const bool isBeyond = _position[axis] < 0 || _position[axis] > Range(axis);
        _dragged[axis] += way[axis];
        Place(axis, _position[axis] + way[axis] * (isBeyond ? resistance : 1));
    }
}

void ScrollPane::Release() {
    _isHeld = false;
    for (const int axis : {0, 1}) {
        // A glide that starts at this speed and slows at the rate of approach covers speed /
        // approach: 600 units per second carry it 100 units.
        float target = _position[axis] + _speed[axis] / approach;
        if (_isPaged && axis == Axis() && View(axis) > 0) {
            // One page further at most, however hard the push.
            const float page = _position[axis] / View(axis), pushed = _speed[axis] / View(axis);
            target = (pushed > 0.5f    ? std::ceil(page)
                      : pushed < -0.5f ? std::floor(page)
                                       : std::round(page)) *
                     View(axis);
        }
        _target[axis] = std::clamp(target, 0.f, Range(axis));
    }
    Start();
}

void ScrollPane::Turn(int axis, float notches) {
    const bool isPaged = _isPaged && axis == Axis();
    if (_isHeld || (isPaged && IsLinked())) return;   // one page at a time
    const float from = IsLinked() ? _target[axis] : _position[axis];
    const float way = isPaged ? std::copysign(View(axis), notches) : notches * notchLength;
    const float to = std::clamp(from - way, 0.f, Range(axis));
    if (to == from) return;
    Set(axis, to, true);
    _isTurned = true;
}

void ScrollPane::Start() {
    if (!_isHeld && !_owner._hasEnded) UiRoot::Get().AddMoving(*this);
}

void ScrollPane::Advance(float dt) {
    bool isThere = true;
    for (const int axis : {0, 1}) {
        const float left = _target[axis] - _position[axis];
        const float least = std::min(slowestGlide * dt, std::abs(left));
        // The exponential keeps the pace independent of the frame rate; the least step speeds up
        // the end without passing the target. At dt 0.1, 100 units left give a step of 45, 20 give
        // 16 and 10 give 10.
        const float step = std::copysign(std::max(std::abs(left) * (1 - std::exp(-approach * dt)), least), left);
        if (std::abs(left) < 0.5f || dt <= 0) {
            if (dt > 0) Place(axis, _target[axis]);
            isThere = isThere && dt > 0;
            continue;
        }
        isThere = false;
        Place(axis, _position[axis] + step);
    }
    if (isThere) Rest();
}

void ScrollPane::TakeSpeed(float dt) {
    for (const int axis : {0, 1}) {
        // A finger that stops before it lifts loses its speed within a few frames: 1000, 400, 160.
        if (dt > 0) _speed[axis] = _speed[axis] * 0.4f + _dragged[axis] / dt * 0.6f;
        _dragged[axis] = 0;
    }
}

void ScrollPane::Rest() {
    // Unlinked before the events, so that handlers find the pane at rest and can start a new
    // glide.
    Unlink();
    _isTurned = false;
    if (_isPaged) _owner.Dispatch(UiEvents::PageEnd, Page());
    _owner.Dispatch(UiEvents::ScrollEnd);
}

}   // namespace engine
