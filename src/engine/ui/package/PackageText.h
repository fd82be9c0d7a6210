#pragma once

#include "engine/core/Log.h"
#include "engine/text/Parse.h"
#include "engine/ui/package/PackageReader.h"
#include "engine/ui/package/UiKinds.h"
#include "engine/ui/package/UiPackage.h"

#include <pugixml.hpp>

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The text of a package while it is read. It looks up names and reports errors with their line.
class PackageText {
public:
    PackageText(PackageContent& content, std::string_view text, const std::string& file)
        : _content(content), _text(text), _file(file) {}

    template <class... Values>
    void Report(pugi::xml_node at, const Values&... values) const {
        ReportLine(LineOf(at, {}), values...);
    }
    template <class... Values>
    void ReportAttribute(pugi::xml_node at, std::string_view attribute, const Values&... values) const {
        ReportLine(LineOf(at, attribute), values...);
    }
    template <class... Values>
    void ReportLine(size_t line, const Values&... values) const {
        Log(LogLevel::Error, _file, ":", line, ": ", values...);
    }
    size_t LineAt(size_t offset) const;

    // By its plain name, of this package or of Common, or with the package before it; null when unknown.
    std::shared_ptr<const UiTemplate> FindComponent(std::string_view name) const;
    const PackageContent::Style* FindStyle(std::string_view name) const;
    std::optional<Color> FindColor(std::string_view text) const;
    std::string AddressOf(std::string_view name) const;   // of a picture or component; empty when unknown

    // Another package, loaded if it has to be; null when there is no such package.
    const PackageContent* Use(std::string_view package) const;
    const PackageContent* Common() const { return Use(UiPackage::Common); }

    std::vector<std::string> ItemNames() const;
    std::vector<std::string> StyleNames() const;

private:
    size_t LineOf(pugi::xml_node node, std::string_view attribute) const;

    PackageContent& _content;
    std::string_view _text;
    const std::string& _file;
};

// The attributes of one element, falling back to those of its style. Any that were never taken are reported as typos.
class ElementText {
public:
    ElementText(const PackageText& package, pugi::xml_node node);

    pugi::xml_node Node() const { return _node; }
    bool Has(std::string_view name) const { return Look(name) != nullptr; }
    const std::string* Look(std::string_view name) const;   // null when it isn't written
    const std::string* Take(std::string_view name);
    void Drop(std::string_view name);   // ignores an attribute that was reported as wrong
    float Number(std::string_view name, float usual);
    bool YesNo(std::string_view name, bool usual);

    // Returns the setter for an attribute of the kind. If `text` is given, it replaces the written value.
    UiTemplate::Setter Read(const UiAttribute& attribute, std::string_view text) const;
    // All that the kind knows, its base first.
    std::vector<UiTemplate::Setter> TakeSetters(const UiKind& kind);

    // The same element with other attributes where `over` has some.
    ElementText Overlaid(const ElementText& over) const;

    template <class... Values>
    void Report(std::string_view attribute, const Values&... values) const {
        _package.ReportAttribute(_node, attribute, values...);
    }
    void ReportRest(const UiKind* kind, std::vector<std::string> others) const;

    // Returns the names that were not taken yet.
    std::vector<std::string> Rest() const;

private:
    struct Written {
        std::string Name, Text;
        bool IsTaken = false;
    };

    const PackageText& _package;
    pugi::xml_node _node;
    std::vector<Written> _attributes;
};

// For a message about an unknown word: what may have been meant, or all there is if that isn't much.
std::string Hint(std::string_view word, const std::vector<std::string>& known);

// Reads the placement attributes that every part may have.
UiPlacement TakePlacement(ElementText& element);
const std::vector<std::string>& PlacementNames();

}   // namespace engine
