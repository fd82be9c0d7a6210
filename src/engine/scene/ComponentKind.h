#pragma once

#include "engine/core/value/TypeName.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <cstdint>
#include <string_view>
#include <type_traits>

namespace engine {

enum class ComponentHook : uint8_t {
    Enabled,
    First,
    Physics,
    Frame,
    Animate,
    Late,
    Gui,
    Disabled,
    Focus,
    Pause,
    Resume,
    Quit
};

// Static information about a component class: one constant for each class.
struct ComponentKind {
    std::string_view Name;
    int Order;
    ComponentRole Role;
    uint32_t Hooks;   // a bit for each hook that the class overrides
    Component* (*Make)();
    const AuthoredFields* (*Fields)();   // returns null for a class that lists no fields

    constexpr bool Has(ComponentHook hook) const { return Hooks >> int(hook) & 1; }
};

namespace detail {

template <class T>
constexpr uint32_t HooksOf() {
    uint32_t hooks = 0;
    const auto add = [&]<class Own, class Base>(ComponentHook hook, Own, Base) {
        if (!std::is_same_v<Own, Base>) hooks |= 1u << int(hook);
    };
    add(ComponentHook::Enabled, &T::OnEnabled, &Component::OnEnabled);
    add(ComponentHook::First, &T::OnFirst, &Component::OnFirst);
    add(ComponentHook::Physics, &T::OnPhysics, &Component::OnPhysics);
    add(ComponentHook::Frame, &T::OnFrame, &Component::OnFrame);
    add(ComponentHook::Animate, &T::OnAnimate, &Component::OnAnimate);
    add(ComponentHook::Late, &T::OnLate, &Component::OnLate);
    add(ComponentHook::Gui, &T::OnGui, &Component::OnGui);
    add(ComponentHook::Disabled, &T::OnDisabled, &Component::OnDisabled);
    add(ComponentHook::Focus, &T::OnFocus, &Component::OnFocus);
    add(ComponentHook::Pause, &T::OnPause, &Component::OnPause);
    add(ComponentHook::Resume, &T::OnResume, &Component::OnResume);
    add(ComponentHook::Quit, &T::OnQuit, &Component::OnQuit);
    return hooks;
}

}   // namespace detail

template <class T>
inline constexpr ComponentKind KindOf{NameOf<T>(),
                                      T::Order,
                                      T::Role,
                                      detail::HooksOf<T>(),
                                      []() -> Component* { return new T(); },
                                      []() -> const AuthoredFields* {
                                          if constexpr (Authored<T>)
                                              return &AuthoredFieldsOf(static_cast<const T*>(nullptr));
                                          else
                                              return nullptr;
                                      }};

}   // namespace engine
