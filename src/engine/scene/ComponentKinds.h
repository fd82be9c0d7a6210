#pragma once

#include "engine/core/value/Registry.h"
#include "engine/scene/ComponentKind.h"

#include <string_view>
#include <utility>

namespace engine {

// The component classes that scene data can name, and the operations that `Node::Send`, animations and saved texts call
// by name. Each part of the game registers its own at the start of a run.
//     ComponentKinds::Add<Cannon>();
//     ComponentKinds::AddOperation("Fire", &Cannon::Fire);
class ComponentKinds {
public:
    template <std::derived_from<Component> T>
    static void Add() {
        Add(KindOf<T>);
    }
    static const ComponentKind* Find(std::string_view name);

    template <class Operation>
    static void AddOperation(std::string_view name, Operation operation) {
        Operations().AddOperation(name, operation);
    }
    // Nothing happens when the component has no such operation.
    static void Call(Component& component, std::string_view operation, const Args& arguments);

private:
    static void Add(const ComponentKind& kind);
    static Registry& Operations();
};

}   // namespace engine
