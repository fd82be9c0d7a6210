/*
 * Turns a path into a part of an open window, and a part into a place where a tap reaches it. A
 * lookup goes from the UI manager to the window, its content and the named part, and gives null
 * where a link is missing. PlaceOf gives nothing while a list around the part still moves, so
 * callers scroll first and ask again after a step.
 */
#include "support/daily/Screen.h"

#include "engine/ui/ScrollPane.h"
#include "engine/ui/UiPath.h"
#include "engine/ui/UiRoot.h"
#include "framework/ui/BaseView.h"
#include "framework/ui/UIManager.h"

using engine::UiComponent;
using engine::UiObject;
using engine::Vector2;

namespace screen {

namespace {

game::BasePersenter* FindWindow(std::string_view name) {
    const auto* windows = engine::Host::Ins().Get<game::UIManager>();
    return windows ? windows->GetWindowWithName(name) : nullptr;
}

// Goes depth first and tests a part before its children, but not `from` itself. A hidden part is
// skipped with all that is below it. A part that isn't a component has no children, so the loop
// doesn't start.
UiObject* Search(UiObject& from, const PartTest& test) {
    const auto* component = dynamic_cast<UiComponent*>(&from);
    for (int index = 0; component && index < component->ChildCount(); ++index) {
        UiObject& child = *component->ChildAt(index);
        if (!child.IsShown()) continue;
        if (test(child)) return &child;
        if (UiObject* found = Search(child, test)) return found;
    }
    return nullptr;
}

const engine::Controller* FindController(const UiObject& part, std::string_view name) {
    const auto* component = dynamic_cast<const UiComponent*>(&part);
    return component ? component->FindController(name) : nullptr;
}

}   // namespace

bool IsOpen(std::string_view window) { return FindWindow(window) != nullptr; }

std::string OpenWindows() {
    std::string names;
    for (const std::string& name : game::UIManager::WindowNames())
        if (IsOpen(name)) names += (names.empty() ? "" : ", ") + name;
    return names;
}

UiObject* Find(std::string_view path) {
    const size_t slash = path.find('/');
    const game::BasePersenter* window = FindWindow(path.substr(0, slash));
    UiObject* content = window ? window->View().Content() : nullptr;
    // "Shop/com_gold/good0" looks for "com_gold/good0" in the content of Shop. A path without a
    // slash, such as "Shop", gives the content itself.
    return content && slash != std::string_view::npos ? engine::FindPart(*content, path.substr(slash + 1)) : content;
}

UiObject* FindBelow(std::string_view path, const PartTest& test) {
    UiObject* from = Find(path);
    return from ? Search(*from, test) : nullptr;
}

UiObject* FindTaskButton(std::string_view window, int taskId) {
    return FindBelow(window, [taskId](UiObject& part) {
        // The task's id is kept on the row around the button, not on the button.
        return part.Name() == "btn_task" && part.Parent()->Data.Get<int>() == taskId;
    });
}

bool IsOnPage(const UiObject& part, std::string_view controller, int page) {
    const engine::Controller* found = FindController(part, controller);
    return found && found->Index() == page;
}

bool IsOnPage(const UiObject& part, std::string_view controller, std::string_view page) {
    const engine::Controller* found = FindController(part, controller);
    return found && found->Page() == page;
}

void ScrollTo(const UiObject& part) {
    const engine::Ref<const UiObject> alive(&part);   // a list may drop the rows that leave its view
    for (UiComponent* parent = part.Parent(); alive && parent; parent = parent->Parent()) {
        engine::ScrollPane* pane = parent->Scroll();
        if (!pane) continue;
        // Worked out anew for each pane from the inside out, since scrolling an inner one has
        // moved the part.
        const Vector2 middle = parent->FromRoot(part.ToRoot({part.Width() / 2, part.Height() / 2}));
        // Brings the middle of the part to the middle of the view: at X 100 with a view of 400 and
        // the part at 500, the pane goes to 100 + 500 - 200 = 400. A pane whose content fits is
        // left alone.
        if (pane->ContentWidth() > pane->ViewWidth()) pane->SetX(pane->X() + middle.x - pane->ViewWidth() / 2);
        if (pane->ContentHeight() > pane->ViewHeight()) pane->SetY(pane->Y() + middle.y - pane->ViewHeight() / 2);
    }
}

std::optional<Vector2> PlaceOf(const UiObject& part) {
    if (!part.IsShownOnRoot()) return std::nullopt;
    // While a list moves, the place would be out of date by the time of the tap.
    for (const UiComponent* parent = part.Parent(); parent; parent = parent->Parent())
        if (parent->Scroll() && parent->Scroll()->IsMoving()) return std::nullopt;
    engine::UiRoot& root = engine::UiRoot::Get();
    for (const Vector2 share : {Vector2{0.5f, 0.5f}, {0.1f, 0.1f}, {0.9f, 0.9f}}) {
        const Vector2 place = part.ToRoot({part.Width() * share.x, part.Height() * share.y});
        const bool isOnScreen = place.x >= 0 && place.y >= 0 && place.x < root.Width() && place.y < root.Height();
        const UiObject* hit = isOnScreen ? root.HitTest(place) : nullptr;
        // The hit may be a child of the part, which serves as well. Something else on top fails
        // the test, and the next of the three places is tried.
        if (hit && hit->IsInside(part)) return place * root.PixelsPerUnit();
    }
    return std::nullopt;
}

}   // namespace screen
