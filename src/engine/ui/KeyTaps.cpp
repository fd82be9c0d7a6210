/*
 * Finds out whether an object can be reached by a tap and, if so, clicks it. The search by name
 * walks the tree of components and hands each match to the same check, so a covered match doesn't
 * stop it from going on.
 */
#include "engine/ui/KeyTaps.h"

#include "engine/ui/UiRoot.h"
#include "engine/ui/control/TextInput.h"

#include <algorithm>

namespace engine {
namespace {

bool TapBelow(UiComponent& from, std::span<const std::string_view> names) {
    // Later children lie on top, so it goes backwards. A hidden child is skipped with all below
    // it.
    for (int i = from.ChildCount(); i-- > 0;) {
        UiObject& child = *from.ChildAt(i);
        if (!child.IsShown()) continue;
        if (std::ranges::count(names, child.Name()) > 0 && TapByKey(child)) return true;
        auto* component = dynamic_cast<UiComponent*>(&child);
        if (component && TapBelow(*component, names)) return true;
    }
    return false;
}

}   // namespace

bool TapByKey(UiObject& object) {
    // The middle of a backdrop is usually covered, but not its ends.
    const auto isInReach = [&](float down) {
        // The hit may be a part of the object, such as its label, hence IsInside. At a height of
        // 200 the points tried are 100, 6 and 194 down the middle.
        const UiObject* hit = UiRoot::Get().HitTest(object.ToRoot({object.Width() / 2, object.Height() * down}));
        return hit && hit->IsInside(object);
    };
    if (!object.IsShownOnRoot() || (!isInReach(0.5f) && !isInReach(0.03f) && !isInReach(0.97f))) return false;
    UiRoot::Get().Click(object);
    return true;
}

bool TapByKey(std::span<const std::string_view> names) { return TapBelow(UiRoot::Get(), names); }

void TapOnEnter(TextInput& input, UiObject& button) {
    // The handler keeps a plain reference, so the button must live as long as Enter can be pressed
    // in the field.
    input.On(UiEvents::Submit, [&button] { TapByKey(button); });
}

}   // namespace engine
