#include "tools/windows/WindowCheck.h"

#include "engine/ui/UiRoot.h"
#include "engine/ui/control/Button.h"
#include "engine/ui/control/List.h"
#include "engine/ui/control/TextField.h"
#include "engine/ui/control/TextInput.h"
#include "engine/ui/control/UiImage.h"

#include <fmt/format.h>

#include <algorithm>

namespace tools {

using namespace engine;

namespace {

constexpr float smallestShare = 0.6f;     // of the letters' designed size
constexpr float smallestLetters = 16;     // units; the screen is 1080 wide
constexpr float allowedOverlap = 0.2f;    // of the smaller of two buttons: round corners may touch
constexpr float allowedOverhang = 0.2f;   // of a button, over the edge of its panel

Rect Common(const Rect& a, const Rect& b) {
    const float left = std::max(a.X, b.X), top = std::max(a.Y, b.Y);
    return {left, top, std::max(std::min(a.Right(), b.Right()) - left, 0.f),
            std::max(std::min(a.Bottom(), b.Bottom()) - top, 0.f)};
}

class Check {
public:
    explicit Check(const UiComponent& window) : _window(window) {
        const UiRoot& root = UiRoot::Get();
        _screen = {0, 0, root.Width(), root.Height()};
        Visit(window, _screen, false, _screen);
        ComparePlaces();
    }

    std::vector<std::string> Faults;
    std::map<std::string, std::string> Texts;

private:
    struct Place {
        const UiObject* Object;
        Rect Area;   // on the screen, without what is clipped
    };

    std::string PathOf(const UiObject& object) const {
        if (&object == &_window) return "the window";
        std::string path;
        for (const UiObject* o = &object; o && o != &_window; o = o->Parent()) {
            if (const auto* list = dynamic_cast<const List*>(o->Parent()); list && o->Name().empty())
                path = fmt::format("{}/{}", list->IndexOf(*o), path);
            else if (!o->Name().empty())
                path = o->Name() + "/" + path;
        }
        if (!path.empty()) path.pop_back();
        return path.empty() ? "a part without a name" : path;
    }

    // A close button is meant to stand on the corner of its panel.
    static bool HangsOut(const UiObject& button, const Rect& whole, const Rect& panel) {
        const Rect inside = Common(whole, panel);
        return inside.W * inside.H < whole.W * whole.H * (1 - allowedOverhang) &&
               button.Name().find("close") == std::string::npos;
    }

    // `panel` is the area of the innermost picture that fills its component.
    void Visit(const UiComponent& component, const Rect& clip, bool scrolls, Rect panel) {
        for (int i = 0; i < component.ChildCount(); ++i) {
            const UiObject& child = *component.ChildAt(i);
            if (!child.IsShown() || child.Alpha() == 0 || child.ScaleX() == 0) continue;
            const Rect whole = child.AreaToRoot({0, 0, child.Width(), child.Height()});
            const Rect seen = Common(whole, clip);
            const bool isFilling = child.Width() >= component.Width() && child.Height() >= component.Height();
            if (isFilling && dynamic_cast<const UiImage*>(&child)) panel = whole;
            if (const auto* text = dynamic_cast<const TextField*>(&child)) CheckText(*text, whole, clip, scrolls);
            const bool isButton = dynamic_cast<const Button*>(&child) || dynamic_cast<const TextInput*>(&child);
            if (isButton && child.IsTouchable() && seen.W > 0 && seen.H > 0) _places.push_back({&child, seen});
            if (isButton && !scrolls && seen.W * seen.H < whole.W * whole.H / 2)
                Faults.push_back(PathOf(child) + ": lies outside of the screen");
            else if (isButton && !scrolls && HangsOut(child, whole, panel))
                Faults.push_back(PathOf(child) + ": hangs out of its panel");
            const auto* inner = dynamic_cast<const UiComponent*>(&child);
            if (!inner) continue;
            const bool isClipped = inner->IsClipped() || inner->Scroll();
            Visit(*inner, isClipped ? seen : clip, scrolls || inner->Scroll(), panel);
        }
    }

    void CheckText(const TextField& text, const Rect& area, const Rect& clip, bool scrolls) {
        if (text.Text().empty()) return;
        const std::string path = PathOf(text);
        if (path.find("name") == std::string::npos) Texts[path] = text.Text();
        const auto report = [&](const std::string& what) {
            std::string shown = text.Text().substr(0, 60);
            Faults.push_back(fmt::format("{}: {}: \"{}\"", PathOf(text), what, shown));
        };
        const float shrunk = text.Shrunk(), size = text.Style().Size * shrunk;
        if (shrunk < smallestShare || (shrunk < 1 && size < smallestLetters))
            return report(fmt::format("the text only fits at {:.0f} % of its size", shrunk * 100));
        if (text.TextWidth() > text.Width() + 1 || text.TextHeight() > text.Height() + text.Style().Size * 0.4f)
            return report("the text is larger than its place");
        if (!scrolls && (area.X < clip.X - 1 || area.Right() > clip.Right() + 1 || area.Y < clip.Y - 1 ||
                         area.Bottom() > clip.Bottom() + 1))
            report("the text is cut off");
    }

    // A button on another one is fine as long as it belongs to it.
    void ComparePlaces() {
        for (size_t i = 0; i < _places.size(); ++i)
            for (size_t j = i + 1; j < _places.size(); ++j) {
                const Place &below = _places[i], &above = _places[j];
                if (above.Object->IsInside(*below.Object) || below.Object->IsInside(*above.Object)) continue;
                if (IsBackground(below) || IsCoveredByDesign(*below.Object, *above.Object)) continue;
                const Rect shared = Common(below.Area, above.Area);
                const float smaller = std::min(below.Area.W * below.Area.H, above.Area.W * above.Area.H);
                if (shared.W * shared.H > smaller * allowedOverlap)
                    Faults.push_back(PathOf(*above.Object) + ": lies on " + PathOf(*below.Object));
            }
    }

    // Catches the taps beside a pop-up.
    bool IsBackground(const Place& place) const { return place.Area.W * place.Area.H > _screen.W * _screen.H * 0.7f; }

    // A pop-up within the window is meant to cover other parts.
    static bool IsCoveredByDesign(const UiObject& below, const UiObject& above) {
        for (const UiObject* o = above.Parent(); o && !below.IsInside(*o); o = o->Parent()) {
            const auto* component = dynamic_cast<const UiComponent*>(o);
            if (component && component->IsOpaque()) return true;
        }
        return false;
    }

    const UiComponent& _window;
    Rect _screen;
    std::vector<Place> _places;   // of what can be tapped, the lowest first
};

}   // namespace

std::vector<std::string> FindFaults(const UiComponent& window) { return Check(window).Faults; }
std::map<std::string, std::string> ShownTexts(const UiComponent& window) { return Check(window).Texts; }

}   // namespace tools
