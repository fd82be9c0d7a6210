#pragma once

#include "engine/core/event/Subscription.h"
#include "engine/scene/ComponentKind.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

// Calls the hooks of all components that override them, by the order number of their class, then by age. One that is
// added during a step is first called in the next.
class ComponentCalls {
public:
    ComponentCalls();

    void Add(Component& component);
    void SetActive(const Component& component, bool active) {
        _states[component._place] = !active ? State::Inactive : component._hadFirst ? State::Active : State::Fresh;
    }

    // Removes them from the lists. Don't call it during a step.
    void Forget(const std::vector<Component*>& gone);

private:
    enum class State : uint8_t { Inactive, Fresh, Active, Gone };   // fresh: its first hook is due
    struct Entry {
        Component* component;
        uint32_t place;
    };
    // The components with one hook and one order number.
    struct Group {
        ComponentHook hook;
        int order;
        std::vector<Entry> entries;
        Subscription calls;
    };

    Group& GroupOf(ComponentHook hook, int order);
    Subscription Subscribe(Group& group);
    void CallFirst(Component& component);
    template <auto Hook>
    void CallActive(const Group& group);
    template <class Call>
    void CallAll(ComponentHook hook, const char* place, Call call);

    // Stored apart from the components, so that a step skips thousands of hidden ones without touching their memory.
    std::vector<State> _states;
    std::vector<uint32_t> _freePlaces;

    std::vector<std::unique_ptr<Group>> _groups;
    Subscription _focus, _pause, _quit;
};

}   // namespace engine
