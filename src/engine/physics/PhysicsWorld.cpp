#include "engine/physics/PhysicsWorld.h"

#include "engine/core/Errors.h"
#include "engine/core/Loop.h"
#include "engine/core/PerRun.h"
#include "engine/physics/Body.h"
#include "engine/scene/Node.h"

#include <limits>

namespace engine {
namespace {

PerRun<PhysicsWorld> world;

bool IsLayer(int layer) { return layer >= 0 && layer < PhysicsWorld::LayerCount; }
size_t LayerOf(const Collider& collider) { return size_t(collider.Object().Layer()) % PhysicsWorld::LayerCount; }

template <class Call>
void Tell(const Collider& side, Call call) {
    side.Object().ForEach<Component>([&](Component& component) {
        if (!component.IsActive()) return;
        try {
            call(component);
        } catch (...) {
            LogCurrentError("a contact hook");
        }
    });
}

Body* MovableBodyOf(const Collider& collider) {
    Body* body = collider.Object().Get<Body>();
    return body && body->IsActive() && !body->IsKinematic && body->Mass > 0 ? body : nullptr;
}

void Shift(Node& object, Vector2 way) { object.SetPosition(object.Position() + way.WithZ()); }

}   // namespace

bool PhysicsWorld::Change::IsCurrent() const {
    return seeker->_activation == seekerActivation && sought->_activation == soughtActivation;
}

PhysicsWorld::PhysicsWorld()
    : _steps(Loop::At(engine::Step::Physics).Add(std::numeric_limits<int>::max(), [this] { Step(); })) {}

PhysicsWorld::~PhysicsWorld() {
    for (Collider* collider : _colliders) collider->_activation = 0;
}

PhysicsWorld& PhysicsWorld::Get() { return *world; }
PhysicsWorld* PhysicsWorld::Existing() { return world.Existing(); }

void PhysicsWorld::Add(Collider& collider) {
    if (collider._activation != 0) return;
    collider._activation = ++_lastActivation;
    collider._index = uint32_t(_colliders.size());
    _colliders.push_back(&collider);
}

void PhysicsWorld::Remove(Collider& collider) {
    _colliders[collider._index] = _colliders.back();
    _colliders[collider._index]->_index = collider._index;
    _colliders.pop_back();
    collider._activation = 0;
    // One at a time, because a handler may remove the next one's collider.
    while (!collider._contacts.empty()) {
        const Collider::Contact contact = collider._contacts.front();
        Forget(collider, *contact.other);
        if (Forget(*contact.other, collider)) TellEnd(*contact.other, collider, contact.isTrigger);
    }
}

void PhysicsWorld::SetLayersMeet(int seeker, int sought, bool meet) {
    if (!IsLayer(seeker) || !IsLayer(sought)) return;
    _seeks[size_t(sought)] &= ~(1u << seeker);
    _seeks[size_t(seeker)] &= ~(1u << sought);
    if (meet) _seeks[size_t(seeker)] |= 1u << sought;
}

LayerBits PhysicsWorld::LayerMask(int layer) const {
    if (!IsLayer(layer)) return 0;
    LayerBits mask = _seeks[size_t(layer)];
    for (size_t other = 0; other < LayerCount; ++other) mask |= (_seeks[other] >> layer & 1) << other;
    return mask;
}

void PhysicsWorld::Step() {
    ++_step;
    MoveBodies();
    const bool hasGrid = FillGrid();
    for (Collider* collider : _colliders) {
        if (hasGrid && (_seekingLayers >> LayerOf(*collider) & 1)) Seek(*collider);
        if (collider->_foundCount > 0) CollectEnds(*collider);
    }
    for (const Change& change : _ends) End(change);
    for (const Change& change : _begins) Begin(change);
    _ends.clear();
    _begins.clear();
}

void PhysicsWorld::MoveBodies() {
    for (Body* body : _bodies) {
        if (!body->IsKinematic) body->Velocity += body->Gravity * (body->GravityScale * Clock::FixedDt);
        if (body->Velocity.x != 0 || body->Velocity.y != 0) Shift(body->Object(), body->Velocity * Clock::FixedDt);
    }
}

bool PhysicsWorld::FillGrid() {
    LayerBits everSought = 0, present = 0, sought = 0;
    for (const LayerBits layers : _seeks) everSought |= layers;
    _targets.clear();
    for (Collider* collider : _colliders) {
        const LayerBits layer = 1u << LayerOf(*collider);
        present |= layer;
        if (everSought & layer) _targets.push_back(collider);
    }
    _seekingLayers = 0;
    for (size_t layer = 0; layer < LayerCount; ++layer) {
        if (!(present >> layer & 1) || !(_seeks[layer] & present)) continue;
        _seekingLayers |= 1u << layer;
        sought |= _seeks[layer];
    }
    if (_seekingLayers == 0) return false;

    std::erase_if(_targets, [&](const Collider* collider) { return !(sought >> LayerOf(*collider) & 1); });
    _shapes.clear();
    for (const Collider* collider : _targets) _shapes.push_back(collider->WorldShape());
    _grid.Build(_shapes);
    _wanted.assign(LayerCount * _grid.Words(), 0);
    for (LayerBits left = _seekingLayers; left != 0; left &= left - 1) {
        const auto layer = size_t(std::countr_zero(left));
        for (size_t i = 0; i < _targets.size(); ++i)
            _wanted[layer * _grid.Words() + i / 64] |= uint64_t{_seeks[layer] >> LayerOf(*_targets[i]) & 1} << i % 64;
    }
    return true;
}

void PhysicsWorld::Seek(Collider& seeker) {
    const Shape shape = seeker.WorldShape();
    _grid.ForCandidates(shape, &_wanted[LayerOf(seeker) * _grid.Words()], [&](size_t target) {
        if (Overlap(shape, _shapes[target])) Touch(seeker, shape, target);
    });
}

void PhysicsWorld::Touch(Collider& seeker, const Shape& shape, size_t target) {
    Collider& sought = *_targets[target];
    // Within one layer, each of the two finds the other.
    if (LayerOf(seeker) == LayerOf(sought) &&
        (seeker._activation >= sought._activation || &seeker.Object() == &sought.Object()))
        return;
    const bool isTrigger = seeker.IsTrigger || sought.IsTrigger;
    Collider::Contact* known = FindContact(seeker, sought);
    const bool goesOn = known && known->isSeeker && known->isTrigger == isTrigger;
    if (goesOn) known->lastStep = _step;
    if (goesOn && (isTrigger || _bodies.empty())) return;

    const Penetration penetration = isTrigger ? Penetration{} : Penetrate(shape, _shapes[target]);
    if (!goesOn) _begins.push_back({&seeker, &sought, seeker._activation, sought._activation, isTrigger, penetration});
    if (!isTrigger && !_bodies.empty()) Bounce(seeker, sought, penetration);
}

void PhysicsWorld::CollectEnds(Collider& seeker) {
    for (const Collider::Contact& contact : seeker._contacts)
        if (contact.isSeeker && contact.lastStep != _step)
            _ends.push_back(
                {&seeker, contact.other, seeker._activation, contact.other->_activation, contact.isTrigger});
}

void PhysicsWorld::Bounce(Collider& seeker, Collider& sought, const Penetration& penetration) {
    Body *a = MovableBodyOf(seeker), *b = MovableBodyOf(sought);
    if (!a && !b) return;
    const float shareA = !a ? 0 : !b ? 1 : b->Mass / (a->Mass + b->Mass), shareB = 1 - shareA;
    const Vector2 normal = penetration.Normal;
    const float closing = std::max(0.f, Dot((b ? b->Velocity : Vector2{}) - (a ? a->Velocity : Vector2{}), normal));
    const float change = closing * (1 + std::max(seeker.Bounciness, sought.Bounciness));
    if (a) {
        Shift(a->Object(), normal * (penetration.Depth * shareA));
        a->Velocity += normal * (change * shareA);
    }
    if (b) {
        Shift(b->Object(), normal * (-penetration.Depth * shareB));
        b->Velocity -= normal * (change * shareB);
    }
}

void PhysicsWorld::Begin(const Change& change) {
    if (!change.IsCurrent()) return;
    change.seeker->_contacts.push_back({change.sought, _step, change.isTrigger, true});
    change.sought->_contacts.push_back({change.seeker, _step, change.isTrigger, false});
    ++change.seeker->_foundCount;

    const auto tell = [&](Collider& side, Collider& other, Vector2 normal) {
        FindContact(side, other)->isKnown = true;
        const Collision collision{other, change.penetration.Point, normal};
        Tell(side, [&](Component& component) {
            if (change.isTrigger)
                component.OnTriggerEnter(other);
            else
                component.OnCollisionEnter(collision);
        });
    };
    const bool isSeekerOlder = change.seeker->Object().Age() < change.sought->Object().Age();
    Collider &older = *(isSeekerOlder ? change.seeker : change.sought),
             &younger = *(isSeekerOlder ? change.sought : change.seeker);
    const Vector2 normal = isSeekerOlder ? change.penetration.Normal : -change.penetration.Normal;
    tell(older, younger, normal);
    if (change.IsCurrent()) tell(younger, older, -normal);
}

void PhysicsWorld::End(const Change& change) {
    if (!change.IsCurrent()) return;
    const bool isSeekerOlder = change.seeker->Object().Age() < change.sought->Object().Age();
    Collider &older = *(isSeekerOlder ? change.seeker : change.sought),
             &younger = *(isSeekerOlder ? change.sought : change.seeker);
    const uint64_t activation = younger._activation;
    Forget(older, younger);
    Forget(younger, older);
    TellEnd(older, younger, change.isTrigger);
    if (younger._activation == activation) TellEnd(younger, older, change.isTrigger);
}

Collider::Contact* PhysicsWorld::FindContact(Collider& of, const Collider& with) {
    for (Collider::Contact& contact : of._contacts)
        if (contact.other == &with) return &contact;
    return nullptr;
}

// Returns whether that side had been told of the contact's beginning.
bool PhysicsWorld::Forget(Collider& of, const Collider& with) {
    Collider::Contact* contact = FindContact(of, with);
    if (!contact) return false;
    const bool wasKnown = contact->isKnown;
    of._foundCount -= contact->isSeeker;
    *contact = of._contacts.back();
    of._contacts.pop_back();
    return wasKnown;
}

void PhysicsWorld::TellEnd(Collider& side, Collider& other, bool isTrigger) {
    if (side._activation == 0 || !side.Object().ShownInTree()) return;
    Tell(side, [&](Component& component) {
        if (isTrigger)
            component.OnTriggerExit(other);
        else
            component.OnCollisionExit(other);
    });
}

}   // namespace engine
