#pragma once

#include "engine/core/event/Subscription.h"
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

    // The data that a step needs of a collider, gathered once so that the later passes stay within a few arrays.
    struct Entry {
        Collider* collider;
        uint32_t layer;
        uint32_t missing;   // of the contacts it had found, those not yet found again
    };
    struct Pair {
        uint32_t seeker, target;   // indices into _seekers and _targets
    };
    struct Candidates {
        Pair first;
        uint64_t bits;   // for the 64 targets from the first on
    };

    void Step();
    void MoveBodies();
    void Gather();
    void FillGrid();
    void FindOverlaps();
    void Touch(const Pair& pair);
    void CollectEnds();
    static void Bounce(Collider& seeker, Collider& sought, const Penetration& penetration);
    void Begin(const Change& change);
    static void End(const Change& change);
    static Collider::Contact* FindContact(Collider& of, const Collider& with);
    static void Forget(Collider& side, Collider::Contact contact);   // on both sides
    static void TellEnd(Collider& side, Collider& other, bool isTrigger);

    std::vector<Collider*> _colliders;
    std::vector<Body*> _bodies;
    std::array<LayerBits, LayerCount> _seeks{};
    uint64_t _lastActivation = 0;
    uint32_t _step = 0;

    // Of the present step.
    std::vector<Entry> _seekers, _targets;
    std::vector<Shape> _seekerShapes, _shapes;
    std::vector<Candidates> _candidates;
    std::vector<Pair> _pairs;        // that overlap
    std::vector<uint64_t> _wanted;   // for each layer, a bit for each target that it seeks
    LayerBits _seekingLayers = 0;    // those of the seekers
    Grid _grid;
    std::vector<Change> _begins, _ends;

    Subscription _steps;
};

}   // namespace engine
