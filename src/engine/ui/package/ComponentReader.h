#pragma once

#include "engine/ui/package/PackageText.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Reads what is written inside one component: controllers, parts and transitions.
class ComponentReader {
public:
    // `below`: what the component is made of already, when this only adds to it.
    ComponentReader(const PackageText& package, UiTemplate& made, UiTemplate::List below = {});

    void Read(pugi::xml_node inside);
    void CheckOwnPages(ElementText& element) const;   // that the component itself begins with

    // For transitions: a part by its path, the names that there are, and whether a name is taken.
    const UiTemplate::Part* FindPart(std::string_view path) const;
    bool HasTransition(std::string_view name) const;
    std::vector<std::string> PartNames() const;
    const UiTemplate& Made() const { return _made; }

private:
    void ReadController(pugi::xml_node node);
    void ReadParts(pugi::xml_node inside, int group);
    void ReadPart(pugi::xml_node node, int group);
    bool ReadKind(pugi::xml_node node, UiTemplate::Part& part) const;
    bool TakeName(ElementText& element, UiTemplate::Part& part);
    bool TakePlace(ElementText& element, UiTemplate::Part& part, int group) const;
    void ReadInside(pugi::xml_node node, UiTemplate::Part& part) const;
    void TakeListItem(ElementText& element, UiTemplate::Part& part) const;
    void ReadPages(const ElementText& usual, UiTemplate::Part& part) const;

    // Of the component itself, with what it adds to.
    std::vector<const UiTemplate*> Own() const;
    UiTemplate::Conditions ReadConditions(const ElementText& element, std::string_view attribute,
                                          std::string_view text) const;

    const PackageText& _package;
    UiTemplate& _made;
    UiTemplate::List _below;
    std::map<std::string, int, std::less<>> _names;
};

}   // namespace engine
