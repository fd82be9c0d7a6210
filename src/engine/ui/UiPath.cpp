#include "engine/ui/UiPath.h"

#include "engine/ui/control/List.h"

#include <algorithm>

namespace engine {

namespace {

bool IsNumber(std::string_view text) {
    return !text.empty() && std::all_of(text.begin(), text.end(), [](char c) { return c >= '0' && c <= '9'; });
}

// Shown ones only, the topmost first.
UiObject* FindBelow(UiComponent& from, std::string_view name) {
    for (int i = from.ChildCount(); i-- > 0;) {
        UiObject& child = *from.ChildAt(i);
        if (!child.IsShown()) continue;
        if (child.Name() == name) return &child;
        auto* component = dynamic_cast<UiComponent*>(&child);
        if (UiObject* found = component ? FindBelow(*component, name) : nullptr) return found;
    }
    return nullptr;
}

UiObject* FindInside(UiObject* from, std::string_view name) {
    auto* component = dynamic_cast<UiComponent*>(from);
    if (!component) return nullptr;
    if (!IsNumber(name)) return FindBelow(*component, name);
    const int index = std::atoi(std::string(name).c_str());
    const auto* list = dynamic_cast<const List*>(component);
    return list ? list->ItemAt(index) : component->ChildAt(index);
}

}   // namespace

UiObject* FindPart(UiObject& from, std::string_view path) {
    const size_t slash = path.find('/');
    UiObject* found = FindInside(&from, path.substr(0, slash));
    return found && slash != std::string_view::npos ? FindPart(*found, path.substr(slash + 1)) : found;
}

}   // namespace engine
