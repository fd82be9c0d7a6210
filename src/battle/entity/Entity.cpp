/*
 * Keeps an entity's components through adding, ticking, release and disposal. The four ticks share
 * one loop over the active list, while duplicates, removed and disposed components move to a
 * retired list that lives as long as the entity.
 */
#include "battle/entity/Entity.h"

#include "battle/entity/CombatEntity.h"
#include "engine/math/Random.h"

#include <algorithm>
#include <typeinfo>

namespace game::battle {

Entity::Entity(EntityType type) : InsID(engine::NewId()), Type(type) {}

Entity::~Entity() {
    // Later components refer to earlier ones.
    while (!_components.empty()) _components.pop_back();
}

BaseComponent& Entity::AddComponent(std::unique_ptr<BaseComponent> component) {
    BaseComponent& added = *component;
    // Runs before the component is stored, so a GetComponent call in here can't find the new one.
    // The argument is null for an entity that is no CombatEntity.
    added.OnAddedEntity(dynamic_cast<CombatEntity*>(this));
    const bool isDuplicate =
        std::ranges::any_of(_components, [&](const auto& other) { return typeid(*other) == typeid(added); });
    (isDuplicate ? _retired : _components).push_back(std::move(component));
    return added;
}

void Entity::RemoveComponent(BaseComponent* component) {
    // A null pointer, as from RemoveComponent for a class that is not there, matches nothing.
    const auto found = std::ranges::find(_components, component, &std::unique_ptr<BaseComponent>::get);
    if (found == _components.end()) return;
    _retired.push_back(std::move(*found));
    _components.erase(found);
    component->OnDispose();
}

template <void (BaseComponent::*Hook)()>
void Entity::TickComponents() {
    // A hook may release or dispose of the entity, so both conditions are read again each time.
    for (size_t i = 0; IsActive && i < _components.size(); ++i)
        if (BaseComponent& component = *_components[i]; component.Enabled) (component.*Hook)();
}

void Entity::Tick() { TickComponents<&BaseComponent::OnUpdate>(); }
void Entity::FrameTick() { TickComponents<&BaseComponent::OnUpdate60FPS>(); }
void Entity::PhysicsTick() { TickComponents<&BaseComponent::OnFixedUpdate>(); }
void Entity::LateTick() { TickComponents<&BaseComponent::OnLateUpdate>(); }

void Entity::OnRelease() {
    for (size_t i = 0; i < _components.size(); ++i) _components[i]->OnRelease();
}

void Entity::OnDispose() {
    DisposeComponents();
    Renew();
    Camp = ECamp::None;
}

void Entity::Clear() { DisposeComponents(); }

void Entity::DisposeComponents() {
    // The list is emptied first, so OnDispose hooks find no components, and Clear after OnDispose
    // has nothing left to dispose of twice.
    for (auto& component : std::exchange(_components, {})) {
        component->OnDispose();
        _retired.push_back(std::move(component));
    }
}

}   // namespace game::battle
