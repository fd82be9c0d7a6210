#include "engine/ui/package/UiTemplate.h"

#include "engine/ui/UiComponent.h"
#include "engine/ui/control/Group.h"
#include "engine/ui/package/UiKinds.h"

#include <algorithm>

namespace engine {
namespace {

// A part's extent along one axis: its position and size, and how both follow the parent's size.
struct Extent {
    float Place = 0, Follows = 0, GrowsFrom = 0;
};

float SizeIn(const UiPlacement::Axis& axis, float parent) {
    return axis.Size.IsGiven ? axis.Size.In(parent) : parent - axis.From.In(parent) - axis.To.In(parent);
}

float SizeFollows(const UiPlacement::Axis& axis) {
    if (axis.Size.IsGiven) return axis.Size.Share;
    return axis.From.IsGiven && axis.To.IsGiven ? 1 - axis.From.Share - axis.To.Share : 0;
}

Extent ExtentIn(const UiPlacement::Axis& axis, float parent, float size) {
    const float follows = SizeFollows(axis);
    if (axis.IsCentered)
        return {(parent - size) / 2 + axis.Offset.In(parent), (1 - follows) / 2 + axis.Offset.Share, 0.5f};
    if (axis.To.IsGiven && !axis.From.IsGiven)
        return {parent - size - axis.To.In(parent), 1 - follows - axis.To.Share, 1};
    return {axis.From.In(parent), axis.From.Share, 0};
}

}   // namespace

void UiPlacement::ApplySize(UiObject& part, Rect parent) const {
    const float width = X.IsSized() ? SizeIn(X, parent.W) : part.Width();
    const float height = Y.IsSized() ? SizeIn(Y, parent.H) : part.Height();
    part.SetSize(width, height);
}

void UiPlacement::ApplyPlace(UiObject& part, Rect parent) const {
    const Extent x = ExtentIn(X, parent.W, part.Width()), y = ExtentIn(Y, parent.H, part.Height());
    part.SetGrowth(x.GrowsFrom, y.GrowsFrom);
    part.SetPosition(parent.X + x.Place, parent.Y + y.Place);
    part.Follow({x.Follows, y.Follows, SizeFollows(X), SizeFollows(Y)});
    // A part that fits on the designed screen must fit on every other, with room for a ribbon or a button on its edge.
    constexpr float screen = 1440, ribbons = 120;
    const float spare = parent.H < screen ? 0 : std::min(ribbons, parent.H - part.Height());
    part.SetKeptInside((X.IsCentered || Y.IsCentered) && part.Width() <= parent.W && part.Height() <= parent.H &&
                           SizeFollows(X) == 0 && SizeFollows(Y) == 0,
                       spare);
}

bool UiTemplate::Condition::Holds(const UiComponent& owner) const {
    const engine::Controller* controller = owner.FindController(Controller);
    const int index = controller ? controller->Index() : -1;
    return (std::find(Pages.begin(), Pages.end(), index) != Pages.end()) != IsInverted;
}

namespace {

bool Hold(const UiTemplate::Conditions& conditions, const UiComponent& owner) {
    return std::all_of(conditions.begin(), conditions.end(),
                       [&](const auto& condition) { return condition.Holds(owner); });
}

bool Mentions(const UiTemplate::Conditions& conditions, std::string_view controller) {
    return std::any_of(conditions.begin(), conditions.end(),
                       [&](const UiTemplate::Condition& condition) { return condition.Controller == controller; });
}

void Apply(const UiTemplate::PageRule& rule, UiComponent& owner, UiObject& child) {
    for (const UiTemplate::PageRule::Value& value : rule.Values)
        if (Hold(value.When, owner)) return value.Set(child);
    rule.Usual(child);
}

}   // namespace

bool UiTemplate::PageRule::DependsOn(std::string_view controller) const {
    return std::any_of(Values.begin(), Values.end(),
                       [&](const Value& value) { return Mentions(value.When, controller); });
}

void UiTemplate::ShowPage(UiComponent& owner, UiObject& child, std::string_view controller) const {
    const Part& part = Parts[static_cast<size_t>(child._part)];
    for (const PageRule& rule : part.Rules)
        if (rule.DependsOn(controller)) Apply(rule, owner, child);
    if (!Mentions(part.Shown, controller)) return;
    const bool isOnPage = Hold(part.Shown, owner);
    if (isOnPage == child._isOnPage) return;
    child._isOnPage = isOnPage;
    child.OnShownChanged();
    if (child._group) child._group->MemberChanged();
    owner.OnChildChanged(child);
}

UiTemplate::List UiTemplate::WithBases(std::shared_ptr<const UiTemplate> made) {
    List all;
    for (; made; made = made->Base) all.insert(all.begin(), made);
    return all;
}

UiPtr<UiComponent> UiTemplate::Make(const List& templates) {
    UiPtr<UiComponent> component(static_cast<UiComponent*>(templates.front()->Kind->Make().release()));
    Build(*component, templates);
    return component;
}

void UiTemplate::Build(UiComponent& component, const List& templates) {
    for (const auto& made : templates) {
        // Existing children follow when the next template is larger.
        if (made->Width > 0 || made->Height > 0) component.SetSize(made->Width, made->Height);
        component._isBuilding = true;
        component._templates.push_back(made);
        for (const ControllerPlan& plan : made->Controllers)
            component.AddController(plan.Name, plan.Pages)._index = plan.Index;
        for (const auto& plan : made->Transitions)
            component._transitions.push_back(std::make_unique<Transition>(component, plan->Name, plan.get()));
        made->AddParts(component);
        for (const Setter& set : made->Setters) set(component);
        if (made->FitsParts) made->FitToParts(component);
        component._isBuilding = false;
    }
    if (component.Scroll()) component.Scroll()->FitContent();
    component.OnBuilt();
}

void UiTemplate::AddParts(UiComponent& component) const {
    const size_t first = component._children.size();
    component._children.reserve(first + Parts.size());
    const auto at = [&](int part) -> UiObject& { return *component._children[first + static_cast<size_t>(part)]; };
    const auto boxOf = [&](const Part& part) {
        const Rect whole{0, 0, component.Width(), component.Height()};
        if (part.Group < 0 || static_cast<Group&>(at(part.Group)).IsLoose()) return whole;
        const UiObject& group = at(part.Group);
        return Rect{group.X(), group.Y(), group.Width(), group.Height()};
    };

    for (size_t i = 0; i < Parts.size(); ++i) {
        const Part& part = Parts[i];
        UiPtr<> made = part.Kind->Make();
        UiObject& child = *made;
        if (!part.Inner.empty()) Build(static_cast<UiComponent&>(child), part.Inner);
        child._name = part.Name;
        child._template = this;
        child._part = static_cast<int>(i);
        component.Insert(std::move(made), component.ChildCount());
        child.BeginChanges();
        for (const Setter& set : part.Setters) set(child);
        for (const PageRule& rule : part.Rules) Apply(rule, component, child);
        if (!part.Shown.empty()) child._isOnPage = Hold(part.Shown, component);
        part.Placement.ApplySize(child, boxOf(part));
        child.EndChanges();
        if (!part.IsPlacedByGroup) part.Placement.ApplyPlace(child, boxOf(part));
        if (part.Group >= 0) static_cast<Group&>(at(part.Group)).Join(child);
    }
    // Groups know their size last, the inner ones first.
    for (size_t i = Parts.size(); i-- > 0;) {
        auto* group = dynamic_cast<Group*>(&at(static_cast<int>(i)));
        if (!group) continue;
        group->PlaceMembers();
        if (group->IsLoose())
            group->FitBounds();
        else if (!Parts[i].IsPlacedByGroup)
            Parts[i].Placement.ApplyPlace(*group, boxOf(Parts[i]));
    }
}

// Without a size of its own, a component ends where its parts do.
void UiTemplate::FitToParts(UiComponent& component) const {
    float width = 0, height = 0;
    for (const UiObject* child : component._children) {
        width = std::max(width, child->X() + child->Width());
        height = std::max(height, child->Y() + child->Height());
    }
    component.SetSize(width, height);
}

}   // namespace engine
