#pragma once

#include "engine/ui/package/AttributeText.h"
#include "engine/ui/package/UiTemplate.h"

#include <string_view>
#include <vector>

namespace engine {

// One attribute of the package format.
struct UiAttribute {
    std::string_view Name;
    std::string_view Usual;   // as if this was written; for the pages on which it isn't
    std::string_view Meaning;
    UiTemplate::Setter (*Read)(AttributeText& text);
};

// One element of the package format, and what can be said about it besides what its base allows.
struct UiKind {
    std::string_view Element;
    const UiKind* Base;
    UiPtr<> (*Make)();   // null: can't be written
    std::vector<UiAttribute> Attributes;

    const UiAttribute* Find(std::string_view attribute) const;
    bool IsA(std::string_view element) const;
    bool IsComponent() const { return IsA("component"); }

    static const UiKind* Get(std::string_view element);
    static const std::vector<const UiKind*>& All();
};

}   // namespace engine
