#pragma once

#include "engine/core/task/Task.h"

#include <cstdint>

namespace engine {

class Collider;
class Node;
struct Collision;
struct ComponentKind;

// Lets the drawing code pick out its components without a dynamic_cast.
enum class ComponentRole : uint8_t { Other, Renderer, SortingGroup };

// A part of a scene object that makes it act or be seen. It is created by `object.Add<T>()` or from scene data, never
// directly; constructors take no arguments and must not use the object yet.
//
// The hooks are listed in the order of their calls. Override them publicly, and only those you need: the others cost
// nothing. The steps of a frame reach a component only while it is switched on and its object is shown.
// Tasks and subscriptions started with `Spawn(*this, …)` and `Keep(…)` end with the component.
class Component : public Life {
public:
    // Classes with a smaller number are called earlier; within one number, the older component.
    static constexpr int Order = 0;
    static constexpr ComponentRole Role = ComponentRole::Other;

    virtual ~Component() = default;

    Node& Object() const { return *_object; }
    const ComponentKind& Kind() const { return *_kind; }

    bool Enabled() const { return _isEnabled; }
    void SetEnabled(bool enabled);
    bool IsActive() const { return _isActive; }   // enabled, and its object is shown

    virtual void OnCreated() {}   // once, when all fields are set, whether hidden or not
    virtual void OnEnabled() {}   // each time it becomes active
    virtual void OnFirst() {}     // once, right before the first of the next five
    virtual void OnPhysics() {}
    virtual void OnFrame() {}
    virtual void OnAnimate() {}   // after tweens and tasks
    virtual void OnLate() {}
    virtual void OnGui() {}      // for developers' controls
    virtual void OnDoomed() {}   // inside Scene::Destroy; the next two follow at the end of the frame
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}

    // Contacts of the colliders on the same object; see Collider.
    virtual void OnTriggerEnter(Collider& /*other*/) {}
    virtual void OnTriggerExit(Collider& /*other*/) {}
    virtual void OnCollisionEnter(const Collision& /*collision*/) {}
    virtual void OnCollisionExit(Collider& /*other*/) {}

    // These reach hidden components as well.
    virtual void OnFocus(bool /*hasFocus*/) {}
    virtual void OnPause() {}
    virtual void OnResume() {}
    virtual void OnQuit() {}

protected:
    Component() = default;

private:
    friend class Node;
    friend class World;
    friend class Scene;
    friend class ComponentCalls;
    friend class Copier;
    friend class TemplateReader;
    friend Component* TwinOf(const Component& original);

    Node* _object = nullptr;
    Component* _next = nullptr;   // on the same object
    const ComponentKind* _kind = nullptr;
    mutable Component* _twin = nullptr;   // while a copy is made
    uint32_t _place = 0;                  // its index in the list of active components
    bool _isEnabled = true;
    bool _isActive = false;
    bool _isCreated = false;
    bool _hadFirst = false;
    bool _isDoomed = false;   // to be destroyed at the end of the frame
    bool _isGone = false;     // destroyed; its memory stays until the end of the frame
};

}   // namespace engine
