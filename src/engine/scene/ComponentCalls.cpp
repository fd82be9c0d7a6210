#include "engine/scene/ComponentCalls.h"

#include "engine/app/App.h"
#include "engine/core/Errors.h"
#include "engine/core/task/Loop.h"
#include "engine/diagnostics/Gui.h"

#include <string>

namespace engine {
namespace {

template <class Call>
void Guarded(Component& component, std::string_view kind, const char* hook, Call call) {
    CallGuarded([=] { return std::string(kind) + ", " + hook + " hook"; }, [&] { call(component); });
}

template <auto Hook>
using Constant = std::integral_constant<decltype(Hook), Hook>;

}   // namespace

ComponentCalls::ComponentCalls() {
    _focus = App::FocusHooks().Add([this] {
        const bool hasFocus = App::HasFocus();
        CallAll(ComponentHook::Focus, "focus", [=](Component& component) { component.OnFocus(hasFocus); });
    });
    _pause = App::PauseHooks().Add([this] {
        if (App::IsPaused())
            CallAll(ComponentHook::Pause, "pause", [](Component& component) { component.OnPause(); });
        else
            CallAll(ComponentHook::Resume, "resume", [](Component& component) { component.OnResume(); });
    });
    _quit = App::QuitHooks().Add(
        [this] { CallAll(ComponentHook::Quit, "quit", [](Component& component) { component.OnQuit(); }); });
}

void ComponentCalls::Add(Component& component) {
    if (_freePlaces.empty()) {
        component._place = uint32_t(_states.size());
        _states.push_back(State::Inactive);
    } else {
        component._place = _freePlaces.back();
        _freePlaces.pop_back();
        _states[component._place] = State::Inactive;
    }
    const ComponentKind& kind = *component._kind;
    const auto add = [&](ComponentHook hook) {
        GroupOf(hook, kind.Order).entries.push_back({&component, component._place});
    };
    bool hasStep = false;
    for (const ComponentHook hook :
         {ComponentHook::Physics, ComponentHook::Frame, ComponentHook::Animate, ComponentHook::Late, ComponentHook::Gui,
          ComponentHook::Focus, ComponentHook::Pause, ComponentHook::Resume, ComponentHook::Quit}) {
        if (!kind.Has(hook)) continue;
        add(hook);
        hasStep |= hook <= ComponentHook::Late;
    }
    // A class that only has a first hook gets it before its first frame.
    if (!hasStep && kind.Has(ComponentHook::First)) add(ComponentHook::Frame);
}

void ComponentCalls::Forget(const std::vector<Component*>& gone) {
    for (const Component* component : gone) {
        _states[component->_place] = State::Gone;
        _freePlaces.push_back(component->_place);
    }
    for (const auto& group : _groups)
        std::erase_if(group->entries, [&](const Entry& entry) { return _states[entry.place] == State::Gone; });
}

ComponentCalls::Group& ComponentCalls::GroupOf(ComponentHook hook, int order) {
    for (const auto& group : _groups)
        if (group->hook == hook && group->order == order) return *group;
    _groups.push_back(std::make_unique<Group>(Group{hook, order, {}, {}}));
    Group& group = *_groups.back();
    group.calls = Subscribe(group);
    return group;
}

Subscription ComponentCalls::Subscribe(Group& group) {
    const auto at = [&]<auto Hook>(Step step, std::integral_constant<decltype(Hook), Hook>) {
        return Loop::At(step).Add(group.order, [this, &group] { CallActive<Hook>(group); });
    };
    switch (group.hook) {
        case ComponentHook::Physics:
            return at(Step::Physics, Constant<&Component::OnPhysics>());
        case ComponentHook::Frame:
            return at(Step::Frame, Constant<&Component::OnFrame>());
        case ComponentHook::Animate:
            return at(Step::Animation, Constant<&Component::OnAnimate>());
        case ComponentHook::Late:
            return at(Step::Late, Constant<&Component::OnLate>());
        case ComponentHook::Gui:
            return Gui::Hooks().Add(group.order, [this, &group] { CallActive<&Component::OnGui>(group); });
        default:
            return {};   // called by CallAll
    }
}

void ComponentCalls::CallFirst(Component& component) {
    component._hadFirst = true;
    _states[component._place] = State::Active;
    Guarded(component, component._kind->Name, "first", [](Component& called) { called.OnFirst(); });
}

template <auto Hook>
void ComponentCalls::CallActive(const Group& group) {
    const size_t count = group.entries.size();   // components added meanwhile wait for the next step
    for (size_t i = 0; i < count; ++i) {
        const Entry entry = group.entries[i];
        if (const State state = _states[entry.place]; state != State::Active) [[unlikely]] {
            if (state != State::Fresh) continue;
            CallFirst(*entry.component);
            if (_states[entry.place] != State::Active) continue;
        }
        Component& component = *entry.component;
        Guarded(component, component._kind->Name, "step", [](Component& called) { (called.*Hook)(); });
    }
}

template <class Call>
void ComponentCalls::CallAll(ComponentHook hook, const char* place, Call call) {
    for (size_t g = 0; g < _groups.size(); ++g) {
        const Group& group = *_groups[g];
        if (group.hook != hook) continue;
        const size_t count = group.entries.size();
        for (size_t i = 0; i < count; ++i) {
            Component& component = *group.entries[i].component;
            if (!component._isGone) Guarded(component, component._kind->Name, place, call);
        }
    }
}

}   // namespace engine
