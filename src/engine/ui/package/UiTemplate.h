#pragma once

#include "engine/core/Callback.h"
#include "engine/math/Easing.h"
#include "engine/ui/UiObject.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct UiKind;

// A part's position in its parent: each given length counts from its own edge.
struct UiPlacement {
    struct Length {
        float Units = 0;
        float Share = 0;   // of the parent's size: "50%" is 0.5
        bool IsGiven = false;

        float In(float size) const { return Units + Share * size; }
    };
    struct Axis {
        Length From, To, Size, Offset;   // the offset moves what is centred
        bool IsCentered = false;

        bool IsSized() const { return Size.IsGiven || (From.IsGiven && To.IsGiven); }
    };
    Axis X, Y;

    void ApplySize(UiObject& part, Rect parent) const;
    void ApplyPlace(UiObject& part, Rect parent) const;
};

// One short animation of a component, as its package describes it.
struct TransitionPlan {
    struct Step {
        int Part = 0;   // in Parts
        float At = 0, Duration = 0;
        int Times = 1;   // within one pass
        bool GoesBack = false;
        EaseType Easing = EaseType::QuadOut;
        Callback<void(UiObject&, float share)> Show;   // a step without duration happens once, with a share of 1
    };
    std::string Name;
    std::vector<std::string> Parts;   // paths from the component; empty: the component itself
    std::vector<Step> Steps;
    float Duration = 0;
    bool PlaysAtOnce = false;   // each time the component joins the root
    int Times = 1;              // the same
};

// A component's description from a package, ready to be built any number of times.
class UiTemplate {
public:
    using Setter = Callback<void(UiObject&)>;

    // True on any of the pages named, of one controller.
    struct Condition {
        std::string Controller;
        std::vector<int> Pages;
        bool IsInverted = false;

        bool Holds(const UiComponent& owner) const;
    };
    using Conditions = std::vector<Condition>;   // all must hold

    // One property of a part that depends on pages: the first value whose conditions hold, else its usual one.
    struct PageRule {
        struct Value {
            Conditions When;
            Setter Set;
        };
        std::vector<Value> Values;
        Setter Usual;

        bool DependsOn(std::string_view controller) const;
    };

    struct Part {
        std::string Name;
        const UiKind* Kind = nullptr;
        std::vector<std::shared_ptr<const UiTemplate>> Inner;   // what it is made of, the later ones on top
        std::vector<Setter> Setters;
        UiPlacement Placement;
        Conditions Shown;
        std::vector<PageRule> Rules;
        int Group = -1;   // an earlier part
        bool IsPlacedByGroup = false;
    };

    using List = std::vector<std::shared_ptr<const UiTemplate>>;

    std::string Origin;   // "Package/Component", for messages
    const UiKind* Kind = nullptr;
    std::shared_ptr<const UiTemplate> Base;   // what it only adds to
    std::vector<Setter> Setters;              // for the component itself
    float Width = 0, Height = 0;
    bool FitsParts = false;   // it is as large as its parts
    std::vector<Part> Parts;
    struct ControllerPlan {
        std::string Name;
        std::vector<std::string> Pages;
        int Index = 0;
    };
    std::vector<ControllerPlan> Controllers;
    std::vector<std::shared_ptr<const TransitionPlan>> Transitions;

    // The template after all that it adds to.
    static List WithBases(std::shared_ptr<const UiTemplate> made);

    // Builds a component from one or more templates, which it keeps; later ones are on top.
    static UiPtr<UiComponent> Make(const List& templates);
    static UiPtr<UiComponent> Make(std::shared_ptr<const UiTemplate> made) { return Make(WithBases(std::move(made))); }
    static void Build(UiComponent& component, const List& templates);

    // A controller of the owner shows another page; the child is one that this template has made.
    void ShowPage(UiComponent& owner, UiObject& child, std::string_view controller) const;

private:
    void AddParts(UiComponent& component) const;
    void FitToParts(UiComponent& component) const;
};

}   // namespace engine
