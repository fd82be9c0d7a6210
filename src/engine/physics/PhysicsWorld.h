#pragma once

#include "engine/core/Subscription.h"
#include "engine/physics/Grid.h"
#include "engine/physics/Physics.h"

#include <array>
#include <vector>

namespace engine {

class Body;

// The active colliders and bodies of a run. After the physics hooks of each step it moves the bodies, finds the
// contacts and delivers them. Game code uses Collider, Body and Physics instead.
//
// Of two layers that meet, one seeks the other: only the colliders of sought layers go into the grid, so a thousand
// bullets are never compared with each other.
class PhysicsWorld {
public:
    static constexpr int LayerCount = 32;

    PhysicsWorld();
    ~PhysicsWorld();

    static PhysicsWorld& Get();
    static PhysicsWorld* Existing();

    void Add(Collider& collider);
    void Remove(Collider& collider);   // ends its contacts
    void Add(Body& body) { _bodies.push_back(&body); }
    void Remove(Body& body) { std::erase(_bodies, &body); }

    const std::vector<Collider*>& Colliders() const { return _colliders; }

    void SetLayersMeet(int seeker, int sought, bool meet);
    LayerBits LayerMask(int layer) const;

private:
    // The beginning or end of a contact, waiting for its delivery.
    struct Change {
        Collider *seeker, *sought;
        uint64_t seekerActivation, soughtActivation;
        bool isTrigger;
        Penetration penetration = {};   // of the seeker, for a solid contact that begins

        bool IsCurrent() const;
    };

    void Step();
    void MoveBodies();
    bool FillGrid();   // returns false if no collider has anything to seek
    void Seek(Collider& seeker);
    void Touch(Collider& seeker, const Shape& shape, size_t target);
    void CollectEnds(Collider& seeker);
    static void Bounce(Collider& seeker, Collider& sought, const Penetration& penetration);
    void Begin(const Change& change);
    static void End(const Change& change);
    static Collider::Contact* FindContact(Collider& of, const Collider& with);
    static bool Forget(Collider& of, const Collider& with);
    static void TellEnd(Collider& side, Collider& other, bool isTrigger);

    std::vector<Collider*> _colliders;
    std::vector<Body*> _bodies;
    std::array<LayerBits, LayerCount> _seeks{};
    uint64_t _lastActivation = 0;
    uint32_t _step = 0;

    // Of the present step.
    std::vector<Collider*> _targets;
    std::vector<Shape> _shapes;      // of the targets
    std::vector<uint64_t> _wanted;   // for each layer, a bit for each target that it seeks
    LayerBits _seekingLayers = 0;
    Grid _grid;
    std::vector<Change> _begins, _ends;

    Subscription _steps;
};

}   // namespace engine
