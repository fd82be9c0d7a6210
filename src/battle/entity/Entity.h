#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/entity/BaseComponent.h"
#include "engine/core/Ref.h"
#include "engine/core/task/Life.h"

#include <memory>
#include <utility>
#include <vector>

namespace engine {
class Node;
}

namespace game::battle {

// Identity and components of something that takes part in a battle. Behaviour lives in the components, which are
// ticked in the order in which they were added. Tasks spawned on an entity end when it is released.
class Entity : public engine::Life {
public:
    explicit Entity(EntityType type);
    virtual ~Entity();

    // Creates, initialises and stores a component. If there is one of this class already, GetComponent keeps
    // returning that one, and the new one is never ticked.
    template <class T, class... Arguments>
    T& AddComponent(Arguments&&... arguments) {
        return static_cast<T&>(AddComponent(std::make_unique<T>(std::forward<Arguments>(arguments)...)));
    }
    BaseComponent& AddComponent(std::unique_ptr<BaseComponent> component);

    // Returns the first component that is a T, or null. It searches, so keep the result.
    template <class T>
    T* GetComponent() const {
        for (const auto& component : _components)
            if (T* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }

    // Called by MonoComponent. They do nothing while the entity is not active.
    void Tick();
    void FrameTick();
    void PhysicsTick();
    void LateTick();

    virtual void OnRelease();   // goes back to its pool, or is retired
    virtual void OnDispose();   // is being destroyed
    virtual void Clear();       // follows OnDispose

    void SetActive(bool active) { IsActive = active; }

    const int InsID;   // unique in the run, and the same through all lives
    int ID = 0;        // the row: HeroCfg for heroes and captains, XMonsterCfg for the others
    EntityType Type;
    int Quality = 0;
    ECamp Camp = ECamp::None;
    int CurrHP = 0;   // copy of the HP attribute as it was last written
    bool IsActive = false;
    bool IsTriggerDead = false;   // the skills' death conditions have fired for this life
    engine::Ref<engine::Node> EntityObj;

    // Nothing in the game calls this yet.

    // Not from inside a tick of this entity.
    template <class T>
    void RemoveComponent() {
        RemoveComponent(GetComponent<T>());
    }

private:
    void RemoveComponent(BaseComponent* component);
    void DisposeComponents();
    template <void (BaseComponent::*Hook)()>
    void TickComponents();

    std::vector<std::unique_ptr<BaseComponent>> _components;
    // Duplicates and disposed components. They stay in memory, so that a pointer to one never dangles.
    std::vector<std::unique_ptr<BaseComponent>> _retired;
};

}   // namespace game::battle
