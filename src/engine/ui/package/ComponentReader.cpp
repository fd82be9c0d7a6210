#include "engine/ui/package/ComponentReader.h"

#include "engine/ui/control/Group.h"
#include "engine/ui/control/List.h"
#include "engine/ui/control/Loader.h"
#include "engine/ui/control/TextField.h"
#include "engine/ui/package/TransitionReader.h"

#include <algorithm>
#include <cctype>
#include <set>

namespace engine {
namespace {

bool IsPlaced(const UiPlacement::Axis& axis) { return axis.From.IsGiven || axis.To.IsGiven || axis.IsCentered; }

// Returns the size of an axis on the screen for which it is designed, if that is known.
float DesignedSize(const UiPlacement::Axis& axis, float parent) {
    if (axis.Size.IsGiven) return axis.Size.In(parent);
    return axis.IsSized() ? parent - axis.From.In(parent) - axis.To.In(parent) : 0;
}

// Rows, columns and grids place their members.
bool IsArranged(const UiKind& kind) { return kind.IsA("group") && kind.Element != "group"; }

bool IsPart(pugi::xml_node node) {
    const std::string_view element = node.name();
    return node.type() == pugi::node_element && element != "controller" && element != "transition" && element != "when";
}

const UiTemplate::ControllerPlan* FindController(const std::vector<const UiTemplate*>& templates, std::string_view name,
                                                 std::vector<std::string>& known) {
    for (const UiTemplate* made : templates)
        for (const UiTemplate::ControllerPlan& plan : made->Controllers) {
            if (plan.Name == name) return &plan;
            known.push_back(plan.Name);
        }
    return nullptr;
}

std::vector<const UiTemplate*> Plain(const UiTemplate::List& templates) {
    std::vector<const UiTemplate*> plain;
    for (const auto& made : templates) plain.push_back(made.get());
    return plain;
}

int FindPage(const UiTemplate::ControllerPlan& controller, std::string_view page) {
    const auto found = std::find(controller.Pages.begin(), controller.Pages.end(), page);
    if (found != controller.Pages.end()) return static_cast<int>(found - controller.Pages.begin());
    const int number = ParseInt(page).value_or(-1);
    return number >= 0 && number < static_cast<int>(controller.Pages.size()) ? number : -1;
}

// "status=red,lock tab!=0": of controllers that the templates have.
UiTemplate::Conditions ReadPageNames(const std::vector<const UiTemplate*>& templates, const ElementText& element,
                                     std::string_view attribute, std::string_view text) {
    UiTemplate::Conditions conditions;
    for (const std::string_view word : SplitWords(text)) {
        const size_t equals = word.find('=');
        if (equals == std::string::npos || equals == 0) {
            element.Report(attribute, "expected controller=page in \"", attribute, "\", not \"", word, "\"");
            continue;
        }
        UiTemplate::Condition condition;
        condition.IsInverted = word[equals - 1] == '!';
        condition.Controller = word.substr(0, condition.IsInverted ? equals - 1 : equals);
        std::vector<std::string> known;
        const UiTemplate::ControllerPlan* controller = FindController(templates, condition.Controller, known);
        if (!controller) {
            element.Report(attribute, "there is no controller \"", condition.Controller, "\" in this component",
                           Hint(condition.Controller, known));
            continue;
        }
        for (const std::string_view page : SplitWords(word.substr(equals + 1), ",")) {
            condition.Pages.push_back(FindPage(*controller, page));
            if (condition.Pages.back() < 0)
                element.Report(attribute, "the controller \"", condition.Controller, "\" has no page \"", page, "\"",
                               Hint(page, controller->Pages));
        }
        conditions.push_back(std::move(condition));
    }
    return conditions;
}

// For pages that only the finished object can show.
void CheckPages(const std::vector<const UiTemplate*>& templates, ElementText& element, std::string_view attribute) {
    const std::string* text = element.Look(attribute);
    if (!text) return;
    const UiTemplate::Conditions read = ReadPageNames(templates, element, attribute, *text);
    const auto isWhole = [](const UiTemplate::Condition& condition) {
        return std::find(condition.Pages.begin(), condition.Pages.end(), -1) == condition.Pages.end();
    };
    if (read.size() < SplitWords(*text).size() || !std::all_of(read.begin(), read.end(), isWhole))
        element.Drop(attribute);
}

// A title or icon that no part would show.
void CheckPart(const std::vector<const UiTemplate*>& templates, ElementText& element, std::string_view name) {
    const auto hasPart = [&](const UiTemplate* made) {
        return std::ranges::any_of(made->Parts, [&](const UiTemplate::Part& part) { return part.Name == name; });
    };
    if (!element.Has(name) || std::ranges::any_of(templates, hasPart)) return;
    element.Report(name, "<", element.Node().name(), "> has no part \"", name, "\" to show this");
    element.Drop(name);
}

std::vector<std::string> ElementNames() {
    std::vector<std::string> names;
    for (const UiKind* kind : UiKind::All())
        if (kind->Make && kind->Element != "window") names.emplace_back(kind->Element);
    return names;
}

}   // namespace

ComponentReader::ComponentReader(const PackageText& package, UiTemplate& made, UiTemplate::List below)
    : _package(package), _made(made), _below(std::move(below)) {
    for (const auto& part : _below)
        for (const UiTemplate::Part& known : part->Parts)
            if (!known.Name.empty()) _names.emplace(known.Name, 0);
}

void ComponentReader::Read(pugi::xml_node inside) {
    for (const pugi::xml_node node : inside.children("controller")) ReadController(node);
    ReadParts(inside, -1);
    for (const pugi::xml_node node : inside.children("transition")) ReadTransition(_package, node, *this, _made);
}

void ComponentReader::CheckOwnPages(ElementText& element) const { CheckPages(Own(), element, "page"); }

void ComponentReader::ReadController(pugi::xml_node node) {
    ElementText element(_package, node);
    const std::string *name = element.Take("name"), *pages = element.Take("pages"), *page = element.Take("page");
    element.ReportRest(nullptr, {"name", "pages", "page"});
    if (!name || !pages) return _package.Report(node, "expected <controller name=\"…\" pages=\"first second …\"/>");
    std::vector<std::string> known;
    if (FindController(Own(), *name, known)) return _package.Report(node, "there are two controllers \"", *name, "\"");

    const std::vector<std::string_view> words = SplitWords(*pages);
    UiTemplate::ControllerPlan plan{*name, {words.begin(), words.end()}, 0};
    if (std::set<std::string>(plan.Pages.begin(), plan.Pages.end()).size() != plan.Pages.size())
        element.Report("pages", "expected each page once in \"", *pages, "\"");
    if (page) {
        const auto found = std::find(plan.Pages.begin(), plan.Pages.end(), *page);
        if (found == plan.Pages.end())
            element.Report("page", "there is no page \"", *page, "\"", Hint(*page, plan.Pages));
        else
            plan.Index = static_cast<int>(found - plan.Pages.begin());
    }
    _made.Controllers.push_back(std::move(plan));
}

std::vector<const UiTemplate*> ComponentReader::Own() const {
    std::vector<const UiTemplate*> all = Plain(_below);
    all.insert(all.begin(), &_made);
    return all;
}

UiTemplate::Conditions ComponentReader::ReadConditions(const ElementText& element, std::string_view attribute,
                                                       std::string_view text) const {
    return ReadPageNames(Own(), element, attribute, text);
}

void ComponentReader::ReadParts(pugi::xml_node inside, int group) {
    for (const pugi::xml_node node : inside.children())
        if (IsPart(node)) ReadPart(node, group);
}

void ComponentReader::ReadPart(pugi::xml_node node, int group) {
    UiTemplate::Part part;
    if (!ReadKind(node, part)) return;
    const UiKind& kind = *part.Kind;
    ElementText element(_package, node);
    const ElementText usual = element;
    if (!TakeName(element, part) || !TakePlace(element, part, group)) return;
    if (const std::string* show = element.Take("show")) part.Shown = ReadConditions(element, "show", *show);

    if (kind.IsA("list"))
        TakeListItem(element, part);
    else if (kind.IsComponent())
        ReadInside(node, part);
    if (kind.IsComponent()) CheckPages(Plain(part.Inner), element, "page");
    if (kind.IsComponent() && !kind.IsA("list"))
        for (const std::string_view name : {"title", "icon"}) CheckPart(Plain(part.Inner), element, name);
    if (kind.IsA("button")) CheckPages(Own(), element, "tab");
    for (UiTemplate::Setter& set : element.TakeSetters(kind)) part.Setters.push_back(std::move(set));
    std::vector<std::string> others = PlacementNames();
    others.insert(others.end(), {"name", "show", "style"});
    if (kind.IsA("list")) others.emplace_back("item");
    element.ReportRest(&kind, std::move(others));
    ReadPages(usual, part);

    _made.Parts.push_back(std::move(part));
    if (kind.IsA("group")) return ReadParts(node, static_cast<int>(_made.Parts.size()) - 1);
    if (kind.IsComponent()) return;
    for (const pugi::xml_node child : node.children())
        if (IsPart(child))
            _package.Report(child, "expected only <when> in <", node.name(), ">, not <", child.name(), ">");
}

bool ComponentReader::ReadKind(pugi::xml_node node, UiTemplate::Part& part) const {
    const std::string_view element = node.name();
    if (std::isupper(static_cast<unsigned char>(element[0]))) {
        const auto made = _package.FindComponent(element);
        if (made) {
            part.Inner = UiTemplate::WithBases(made);
            part.Kind = made->Kind;
        } else {
            _package.Report(node, "there is no component \"", element, "\"", Hint(element, _package.ItemNames()));
        }
    } else {
        part.Kind = element == "window" ? nullptr : UiKind::Get(element);
        if (!part.Kind) _package.Report(node, "there is no element <", element, ">", Hint(element, ElementNames()));
    }
    return part.Kind != nullptr;
}

bool ComponentReader::TakeName(ElementText& element, UiTemplate::Part& part) {
    const std::string* name = element.Take("name");
    if (!name) return true;
    part.Name = *name;
    if (name->empty() || name->find('/') != std::string::npos) {
        element.Report("name", "expected a name without \"/\", not \"", *name, "\"");
        return false;
    }
    if (_names.emplace(*name, 0).second) return true;
    element.Report("name", "there are two parts \"", *name, "\" in this component");
    return false;
}

bool ComponentReader::TakePlace(ElementText& element, UiTemplate::Part& part, int group) const {
    part.Group = group;
    part.IsPlacedByGroup = group >= 0 && IsArranged(*_made.Parts[static_cast<size_t>(group)].Kind);
    part.Placement = TakePlacement(element);
    const UiPlacement::Axis &x = part.Placement.X, &y = part.Placement.Y;
    if (part.IsPlacedByGroup && (IsPlaced(x) || IsPlaced(y))) {
        element.Report({}, "expected only a size here: the <", element.Node().parent().name(), "> places its members");
        return false;
    }
    // A part without a size takes that of its content.
    const UiKind& kind = *part.Kind;
    const bool hasWidth = x.IsSized(), hasHeight = y.IsSized();
    if (kind.IsA("text") && !kind.IsA("input"))
        part.Setters.push_back(
            [=](UiObject& object) { static_cast<TextField&>(object).SetAutoSize(!hasWidth, !hasHeight); });
    if (kind.IsA("loader") && !hasWidth && !hasHeight)
        part.Setters.push_back([](UiObject& object) { static_cast<Loader&>(object).SetAutoSize(true); });
    if (kind.Element == "group" && !hasWidth && !hasHeight)
        part.Setters.push_back([](UiObject& object) { static_cast<Group&>(object).SetLoose(true); });
    return true;
}

// Reads an inline component, or the additions to a named one.
void ComponentReader::ReadInside(pugi::xml_node node, UiTemplate::Part& part) const {
    if (!part.Inner.empty() && node.first_child().empty()) return;
    auto inside = std::make_shared<UiTemplate>();
    inside->Origin = _made.Origin + "/" + (part.Name.empty() ? node.name() : part.Name);
    inside->Kind = part.Kind;
    if (part.Inner.empty()) {
        inside->Width = DesignedSize(part.Placement.X, _made.Width);
        inside->Height = DesignedSize(part.Placement.Y, _made.Height);
        inside->FitsParts = !part.Placement.X.IsSized() && !part.Placement.Y.IsSized();
    } else {
        inside->Width = part.Inner.back()->Width;
        inside->Height = part.Inner.back()->Height;
    }
    ComponentReader(_package, *inside, part.Inner).Read(node);
    part.Inner.push_back(std::move(inside));
}

// A list's item is a component by name, or written inside.
void ComponentReader::TakeListItem(ElementText& element, UiTemplate::Part& part) const {
    std::shared_ptr<const UiTemplate> named;
    if (const std::string* name = element.Take("item")) {
        named = _package.FindComponent(*name);
        if (!named) element.Report("item", "there is no component \"", *name, "\"", Hint(*name, _package.ItemNames()));
    }
    pugi::xml_node written;
    for (const pugi::xml_node child : element.Node().children()) {
        if (!IsPart(child)) continue;
        if (written || named) {
            _package.Report(child,
                            "expected one item for all rows of the list: code fills each of them, and things "
                            "that differ from the start stand in a <row> or <column>");
            break;
        }
        written = child;
    }
    if (named)
        part.Setters.push_back([named](UiObject& object) {
            static_cast<List&>(object).SetItemMaker([named]() -> UiPtr<> { return UiTemplate::Make(named); });
        });
    if (!written) return;

    // Read as the only part of a component that is never made.
    auto holder = std::make_shared<UiTemplate>();
    holder->Origin = _made.Origin + "/" + part.Name;
    holder->Width = DesignedSize(part.Placement.X, _made.Width);
    holder->Height = DesignedSize(part.Placement.Y, _made.Height);
    ComponentReader(_package, *holder).ReadPart(written, -1);
    if (holder->Parts.empty()) return;
    if (holder->Parts.front().Inner.empty())   // also of a list
        return _package.Report(written, "expected a component, button or label as the list's item");
    part.Setters.push_back([holder](UiObject& object) {
        auto& list = static_cast<List&>(object);
        list.SetItemMaker([holder, &list]() -> UiPtr<> {
            const UiTemplate::Part& item = holder->Parts.front();
            const Rect box{0, 0, list.Width(), list.Height()};
            UiPtr<UiComponent> made = UiTemplate::Make(item.Inner);
            item.Placement.ApplySize(*made, box);
            item.Placement.ApplyPlace(*made, box);
            made->SetKeptInside(false);   // the list places it
            for (const UiTemplate::Setter& set : item.Setters) set(*made);
            return made;
        });
    });
}

namespace {

UiTemplate::Setter PlaceSetter(const UiPlacement& placement) {
    return [placement](UiObject& object) {
        const Rect parent{0, 0, object.Parent()->Width(), object.Parent()->Height()};
        placement.ApplySize(object, parent);
        placement.ApplyPlace(object, parent);
    };
}

}   // namespace

// <when page="status=lock" color="#888888"/>: each attribute named there depends on the pages from now on.
void ComponentReader::ReadPages(const ElementText& usual, UiTemplate::Part& part) const {
    OrderedMap<std::string, UiTemplate::PageRule> rules;
    for (const pugi::xml_node node : usual.Node().children("when")) {
        ElementText element(_package, node);
        const std::string* page = element.Take("page");
        if (!page) {
            _package.Report(node, "expected <when page=\"controller=page\" …/>");
            continue;
        }
        const UiTemplate::Conditions conditions = ReadConditions(element, "page", *page);

        const auto& placementNames = PlacementNames();
        if (std::any_of(placementNames.begin(), placementNames.end(),
                        [&](const auto& name) { return element.Has(name); })) {
            ElementText both = usual.Overlaid(element);   // the default placement, with this element's overrides
            UiTemplate::PageRule& rule = rules["its place"];
            rule.Values.push_back({conditions, PlaceSetter(TakePlacement(both))});
            rule.Usual = PlaceSetter(part.Placement);
            for (const std::string& name : placementNames) element.Take(name);
        }
        for (const std::string& name : element.Rest()) {
            const UiAttribute* attribute = part.Kind->Find(name);
            if (!attribute) continue;
            UiTemplate::PageRule& rule = rules[name];
            rule.Values.push_back({conditions, element.Read(*attribute, *element.Take(name))});
            const std::string* own = usual.Look(name);
            if (!rule.Usual) rule.Usual = usual.Read(*attribute, own ? std::string_view(*own) : attribute->Usual);
        }
        element.ReportRest(part.Kind, placementNames);
    }
    for (const auto& entry : rules) part.Rules.push_back(entry.Value);
}

const UiTemplate::Part* ComponentReader::FindPart(std::string_view path) const {
    std::vector<const UiTemplate*> where = Own();
    const UiTemplate::Part* found = nullptr;
    for (const std::string_view name : SplitWords(path, "/")) {
        found = nullptr;
        for (const UiTemplate* made : where)
            for (const UiTemplate::Part& part : made->Parts)
                if (part.Name == name) found = &part;
        if (!found) return nullptr;
        where.clear();
        for (const auto& inner : found->Inner) where.push_back(inner.get());
    }
    return found;
}

bool ComponentReader::HasTransition(std::string_view name) const {
    return std::ranges::any_of(Own(), [&](const UiTemplate* made) {
        return std::ranges::any_of(made->Transitions, [&](const auto& plan) { return plan->Name == name; });
    });
}

std::vector<std::string> ComponentReader::PartNames() const {
    std::vector<std::string> names;
    for (const auto& [name, unused] : _names) names.push_back(name);
    return names;
}

}   // namespace engine
