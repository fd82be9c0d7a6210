#pragma once

namespace game::battle {

class CombatEntity;

// One aspect of an entity: its attributes, its movement, its state machine. Made by Entity::AddComponent, and kept
// through all lives of a pooled entity.
class BaseComponent {
public:
    BaseComponent() = default;
    virtual ~BaseComponent() = default;
    BaseComponent(const BaseComponent&) = delete;
    BaseComponent& operator=(const BaseComponent&) = delete;

    // Binds the component to its owner, runs OnInit and enables it.
    void OnAddedEntity(CombatEntity* owner) {
        Entity = owner;
        OnInit();
        Enabled = true;
    }

    virtual void OnInit() {}   // can reach the components that were added before this one
    virtual void OnRelease() {}
    virtual void OnDispose() {}
    virtual void OnPause() { Enabled = false; }
    virtual void OnUnPause() { Enabled = true; }

    // These four are called only while the component is enabled and its entity is active and shown.
    virtual void OnUpdate() {}        // every 0.1 s of game time
    virtual void OnUpdate60FPS() {}   // every frame
    virtual void OnFixedUpdate() {}   // every physics step
    virtual void OnLateUpdate() {}    // every 0.1 s, after the frame's other calls

    bool Enabled = false;
    CombatEntity* Entity = nullptr;   // null for a set of attributes that belongs to no entity
};

}   // namespace game::battle
