#include "engine/scene/ComponentCalls.h"

#include "engine/core/Errors.h"
#include "engine/core/Loop.h"

#include <string>

namespace engine {
namespace {

template <class Call>
void Guarded(Component& component, std::string_view kind, const char* hook, Call call) {
    try {
        call(component);
    } catch (...) {
        LogCurrentError((std::string(kind) + ", " + hook + " hook").c_str());
    }
}

}   // namespace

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
    for (const ComponentHook hook : {ComponentHook::Physics, ComponentHook::Late, ComponentHook::Focus,
                                     ComponentHook::Pause, ComponentHook::Resume, ComponentHook::Quit})
        if (kind.Has(hook)) add(hook);
    // A class that only has a first hook gets it before its first frame.
    const bool hasStep = kind.Has(ComponentHook::Physics) || kind.Has(ComponentHook::Late);
    if (kind.Has(ComponentHook::Frame) || (kind.Has(ComponentHook::First) && !hasStep)) add(ComponentHook::Frame);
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
    switch (group.hook) {
        case ComponentHook::Physics:
            return Loop::At(Step::Physics).Add(group.order, [this, &group] {
                CallActive<&Component::OnPhysics>(group);
            });
        case ComponentHook::Frame:
            return Loop::At(Step::Frame).Add(group.order, [this, &group] { CallActive<&Component::OnFrame>(group); });
        case ComponentHook::Late:
            return Loop::At(Step::Late).Add(group.order, [this, &group] { CallActive<&Component::OnLate>(group); });
        default:
            return {};
    }
}

template <auto Hook>
void ComponentCalls::CallActive(const Group& group) {
    const size_t count = group.entries.size();   // who comes meanwhile waits for the next step
    for (size_t i = 0; i < count; ++i) {
        const Entry entry = group.entries[i];
        if (_states[entry.place] != State::Active) continue;
        Component& component = *entry.component;
        if (!component._hadFirst) {
            component._hadFirst = true;
            Guarded(component, component._kind->Name, "first", [](Component& called) { called.OnFirst(); });
            if (_states[entry.place] != State::Active) continue;
        }
        Guarded(component, component._kind->Name, "step", [](Component& called) { (called.*Hook)(); });
    }
}

}   // namespace engine
