#pragma once

#include "engine/core/FunctionRef.h"
#include "engine/core/Recycling.h"
#include "engine/core/Ref.h"

#include <string>
#include <unordered_map>

namespace engine {
class Node;
class Template;
}   // namespace engine

namespace game {

// The pool for scene objects: shots, effects, labels. Whatever was started for one use of an object ends when it is
// released, so nothing late can act on its next use.
//
//     engine::Node& shot = _pool.Get(*asset, parent);
//     shot.SetPosition(start);
//     shot.SetShown(true);
//     ...
//     NodePool::Release(shot);
//
// Releasing ends the tasks, subscriptions and tweens of the whole object, and every `Ref` to its root or to a component
// of its root. References to its children stay valid, as they belong to its structure. Components therefore reach their
// own root by `Object()`, and start their work in `OnEnabled`, not in `OnCreated`.
class NodePool : public engine::Referable {
public:
    // Parked objects are kept in a hidden node of that name below `parent`. `maxParked` counts all kinds together.
    explicit NodePool(std::string name, engine::Node* parent = nullptr, int maxParked = 1000);
    // Destroys the parked objects. Those in use are destroyed when they are released.
    ~NodePool();
    NodePool(const NodePool&) = delete;
    NodePool& operator=(const NodePool&) = delete;

    // Returns a hidden copy with the local position, rotation and scale of the original, which must outlive the pool.
    // The object that was parked first is reused first.
    engine::Node& Get(const engine::Template& original, engine::Node* parent = nullptr);
    engine::Node& Get(const engine::Node& original, engine::Node* parent = nullptr);
    // The same for objects that code builds. `kind` is any address that tells one kind from the others, and `create`
    // makes an object below the node that it is given.
    engine::Node& Get(const void* kind, engine::FunctionRef<engine::Node&(engine::Node&)> create,
                      engine::Node* parent = nullptr);

    // Hides an object and returns it to its pool, together with any pooled objects attached to it. A full pool destroys
    // it. Logs an error and returns false if the object is not in use.
    static bool Release(engine::Node& object);
    static bool IsInUse(const engine::Node& object);
    void ReleaseAll();
    void DestroyParked();

    int ParkedCount() const { return _parkedCount; }
    int InUseCount() const { return int(_inUse.size()); }

private:
    class Ticket;   // the component that ties an object to its pool

    engine::Node& Parking();
    Ticket* TakeParked(const void* kind);
    void Park(Ticket& ticket);
    void Forget(Ticket& ticket);

    std::string _name;
    engine::Ref<engine::Node> _parent, _parking;
    int _maxParked;
    int _parkedCount = 0;
    std::unordered_map<const void*, engine::RecycledVector<Ticket*>> _parked;
    engine::RecycledVector<Ticket*> _inUse;
};

}   // namespace game
