#include "engine/ui/package/TransitionReader.h"

#include "engine/math/Numbers.h"
#include "engine/ui/control/Loader.h"
#include "engine/ui/control/ProgressBar.h"

#include <algorithm>

namespace engine {
namespace {

// A property that a tween can animate, and the kind that has it.
struct Tweened {
    std::string_view Name, Kind;
    void (*Set)(UiObject&, float);
};
constexpr Tweened tweenedValues[] = {
    {"alpha", "object", [](UiObject& o, float v) { o.SetAlpha(v); }},
    {"scale", "object", [](UiObject& o, float v) { o.SetScale(v); }},
    {"scalex", "object", [](UiObject& o, float v) { o.SetScale(v, o.ScaleY()); }},
    {"scaley", "object", [](UiObject& o, float v) { o.SetScale(o.ScaleX(), v); }},
    {"rotation", "object", [](UiObject& o, float v) { o.SetRotation(v); }},
    {"dx", "object", [](UiObject& o, float v) { o.SetShift(v, o.Shift().y); }},
    {"dy", "object", [](UiObject& o, float v) { o.SetShift(o.Shift().x, v); }},
    {"amount", "loader", [](UiObject& o, float v) { static_cast<Loader&>(o).SetAmount(v); }},
    {"value", "progress", [](UiObject& o, float v) { static_cast<ProgressBar&>(o).SetValue(double(v)); }}};

// As EaseType numbers them.
const std::vector<std::string> easeNames{
    "Linear",       "SineIn",     "SineOut",   "SineInOut", "QuadIn",     "QuadOut",   "QuadInOut",  "CubicIn",
    "CubicOut",     "CubicInOut", "QuartIn",   "QuartOut",  "QuartInOut", "QuintIn",   "QuintOut",   "QuintInOut",
    "ExpoIn",       "ExpoOut",    "ExpoInOut", "CircIn",    "CircOut",    "CircInOut", "ElasticIn",  "ElasticOut",
    "ElasticInOut", "BackIn",     "BackOut",   "BackInOut", "BounceIn",   "BounceOut", "BounceInOut"};

class TransitionReader {
public:
    TransitionReader(const PackageText& package, const ComponentReader& component, TransitionPlan& plan)
        : _package(package), _component(component), _plan(plan) {}

    void ReadTween(pugi::xml_node node);
    void ReadSet(pugi::xml_node node);

private:
    const UiKind* TakePart(ElementText& element,
                           TransitionPlan::Step& step);   // returns its kind, or null if it is unknown

    const PackageText& _package;
    const ComponentReader& _component;
    TransitionPlan& _plan;
};

const UiKind* TransitionReader::TakePart(ElementText& element, TransitionPlan::Step& step) {
    const std::string* of = element.Take("of");
    const std::string path = of ? *of : std::string();
    const UiTemplate::Part* part = path.empty() ? nullptr : _component.FindPart(path);
    if (!path.empty() && !part) {
        element.Report("of", "there is no part \"", path, "\"", Hint(path, _component.PartNames()));
        return nullptr;
    }
    const auto known = std::find(_plan.Parts.begin(), _plan.Parts.end(), path);
    step.Part = static_cast<int>(known - _plan.Parts.begin());
    if (known == _plan.Parts.end()) _plan.Parts.push_back(path);
    return part ? part->Kind : _component.Made().Kind;
}

// <tween of="panel" at="0.1" for="0.3" alpha="0 to 1" scale="0.8 to 1" ease="BackOut"/>
void TransitionReader::ReadTween(pugi::xml_node node) {
    ElementText element(_package, node);
    TransitionPlan::Step step;
    const UiKind* kind = TakePart(element, step);
    if (!kind) return;
    step.At = element.Number("at", 0);
    step.Duration = element.Number("for", 0.3f);
    step.Times = ToInt(element.Number("times", 1));
    step.GoesBack = element.YesNo("back", false);
    if (const std::string* ease = element.Take("ease")) {
        const auto found = std::find(easeNames.begin(), easeNames.end(), *ease);
        if (found == easeNames.end())
            element.Report("ease", "there is no ease \"", *ease, "\"", Hint(*ease, easeNames));
        else
            step.Easing = static_cast<EaseType>(found - easeNames.begin());
    }
    std::vector<std::string> known{"of", "at", "for", "times", "back", "ease"};
    for (const Tweened& value : tweenedValues) {
        if (!kind->IsA(value.Kind)) continue;
        known.emplace_back(value.Name);
        const std::string* text = element.Take(value.Name);
        if (!text) continue;
        const size_t to = text->find(" to ");
        const auto from = ParseFloat(std::string_view(*text).substr(0, to));
        const auto end = to == std::string::npos ? std::nullopt : ParseFloat(std::string_view(*text).substr(to + 4));
        if (!from || !end) {
            element.Report(value.Name, "expected \"number to number\" for \"", value.Name, "\", not \"", *text, "\"");
            continue;
        }
        step.Show = [set = value.Set, from = *from, way = *end - *from](UiObject& object, float share) {
            set(object, from + way * share);
        };
        _plan.Steps.push_back(step);
    }
    element.ReportRest(nullptr, std::move(known));
}

// <set of="dot" at="0.5" visible="yes"/>
void TransitionReader::ReadSet(pugi::xml_node node) {
    ElementText element(_package, node);
    TransitionPlan::Step step;
    const UiKind* kind = TakePart(element, step);
    if (!kind) return;
    step.At = element.Number("at", 0);
    for (const UiTemplate::Setter& set : element.TakeSetters(*kind)) {
        step.Show = [set](UiObject& object, float) { set(object); };
        _plan.Steps.push_back(step);
    }
    element.ReportRest(kind, {"of", "at"});
}

}   // namespace

void ReadTransition(const PackageText& package, pugi::xml_node node, const ComponentReader& component,
                    UiTemplate& made) {
    ElementText element(package, node);
    auto plan = std::make_shared<TransitionPlan>();
    const std::string* name = element.Take("name");
    plan->PlaysAtOnce = element.YesNo("auto", false);
    if (const std::string* times = element.Take("times"); times && *times == "forever")
        plan->Times = -1;
    else
        plan->Times = ToInt(element.Number("times", 1));
    element.ReportRest(nullptr, {"name", "auto", "times"});
    if (!name) return package.Report(node, "expected name=\"…\" in <transition>");
    plan->Name = *name;
    if (component.HasTransition(*name)) return package.Report(node, "there are two transitions \"", *name, "\"");

    TransitionReader reader(package, component, *plan);
    for (const pugi::xml_node child : node.children()) {
        if (child.type() != pugi::node_element) continue;
        const std::string_view kind = child.name();
        if (kind == "tween")
            reader.ReadTween(child);
        else if (kind == "set")
            reader.ReadSet(child);
        else
            package.Report(child, "expected <tween> or <set> in <transition>, not <", kind, ">");
    }
    for (const TransitionPlan::Step& step : plan->Steps)
        plan->Duration =
            std::max(plan->Duration, step.At + step.Duration * static_cast<float>(std::max(step.Times, 1)));
    made.Transitions.push_back(std::move(plan));
}

}   // namespace engine
