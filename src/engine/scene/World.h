#pragma once

#include "engine/core/PerRun.h"
#include "engine/scene/ComponentCalls.h"
#include "engine/scene/Node.h"

#include <string>
#include <vector>

namespace engine {

// The shared state of the scene within a run: its root objects, its active components and its destroyed objects. Scene,
// Node and Component are its public interface.
class World {
public:
    World();
    ~World();   // all objects go, with their hooks

    static World& Get();

    // Destroys all root objects now; those that are kept survive unless `andKept` is set.
    void DestroyRoots(bool andKept);

    NodeList Roots;
    uint64_t LastNumber = 0;
    int ObjectCount = 0;
    int ComponentCount = 0;

    // Makes an object a child, or a root.
    void Place(Node& node, Node* parent);

    // Runs the created hook, then the enabled one where due. All fields are set.
    void Start(const std::vector<Component*>& components);

    // The shown flag of the object or of a parent has changed: notifies all descendants.
    void UpdateShown(Node& node);
    void UpdateActive(Component& component);

    void AnnounceDoom(const Node& node);   // runs the doomed hooks at and below it
    void Destroy(Node& node);
    void Destroy(Component& component);

private:
    void SpreadShown(Node& node, bool shown);
    void CollectBelow(const Node& node);
    void Remove(Node& node);
    void Remove(Component& component);
    void Sweep();

    ComponentCalls _calls;

    // A stack of the components that the running calls still have to visit.
    std::vector<Component*> _visits;

    // Their memory is kept until the end of the frame, since their code may still be running, or their destruction may
    // have been deferred as well.
    std::vector<Node*> _goneNodes;
    std::vector<Component*> _goneComponents;
    Subscription _sweep;
};

}   // namespace engine
