/*
 * Runs the physics step: it moves the bodies, sorts the colliders into seekers and targets, finds
 * the overlapping pairs through the grid and compares them with the contacts remembered from
 * earlier steps. Contacts that go on are only marked with the step's number; those that begin or
 * end are queued, and their hooks are called once the passes over the step's arrays are done. A
 * contact is stored twice, once with each collider, and each half holds the index of its twin, so
 * both lists must change together. Activation numbers show whether a queued change still concerns
 * the same stay of its colliders in the world.
 */
#include "engine/physics/PhysicsWorld.h"

#include "engine/core/Errors.h"
#include "engine/core/PerRun.h"
#include "engine/core/task/Loop.h"
#include "engine/physics/Body.h"
#include "engine/scene/Node.h"

#include <bit>
#include <limits>
#include <utility>

namespace engine {
namespace {

PerRun<PhysicsWorld> world;

bool IsLayer(int layer) { return layer >= 0 && layer < PhysicsWorld::LayerCount; }
// The remainder keeps the layer usable as an index into _seeks and as a shift of a 32-bit mask.
uint32_t LayerOf(const Collider& collider) { return uint32_t(collider.Object().Layer()) % PhysicsWorld::LayerCount; }

// Whether a component is active is asked just before its own call, because the hook of an earlier
// one may have switched it off.
template <class Call>
void Tell(const Collider& side, Call call) {
    side.Object().ForEach<Component>([&](Component& component) {
        if (component.IsActive()) CallGuarded("a contact hook", [&] { call(component); });
    });
}

// Null means that the collider yields to nothing in Bounce. Requiring a positive mass also keeps
// the sum of two masses there above zero.
Body* MovableBodyOf(const Collider& collider) {
    Body* body = collider.Object().Get<Body>();
    return body && body->IsActive() && !body->IsKinematic && body->Mass > 0 ? body : nullptr;
}

void Shift(Node& object, Vector2 way) { object.SetPosition(object.Position() + way.WithZ()); }

}   // namespace

// Each Add gives out a new number and Remove sets it to 0, so a change queued before a removal
// stays void even if the collider has been added again since.
bool PhysicsWorld::Change::IsCurrent() const {
    return seeker->_activation == seekerActivation && sought->_activation == soughtActivation;
}

PhysicsWorld::PhysicsWorld()
    : _steps(Loop::At(engine::Step::Physics).Add(std::numeric_limits<int>::max(), [this] { Step(); })) {
    // A busy scene never grows them.
    const auto makeRoom = [](auto&... lists) { (lists.reserve(2048), ...); };
    makeRoom(_colliders, _bodies, _seekers, _targets, _seekerShapes, _shapes, _candidates, _pairs, _begins, _ends);
}

PhysicsWorld::~PhysicsWorld() {
    // Marks them as outside the world, as Remove does, but tells nobody of the contacts that end.
    for (Collider* collider : _colliders) collider->_activation = 0;
}

PhysicsWorld& PhysicsWorld::Get() { return *world; }
PhysicsWorld* PhysicsWorld::Existing() { return world.Existing(); }

void PhysicsWorld::Add(Collider& collider) {
    if (collider._activation != 0) return;
    // Counting starts at 1, because 0 stands for a collider that isn't in the world.
    collider._activation = ++_lastActivation;
    constexpr size_t usualContacts = 16;   // of a monster under fire
    collider._contacts.reserve(usualContacts);
    // Remove finds the slot by this index instead of searching, so it must follow every move
    // within the list.
    collider._index = uint32_t(_colliders.size());
    _colliders.push_back(&collider);
}

void PhysicsWorld::Remove(Collider& collider) {
    // The last collider fills the gap: with five of them, removing index 1 moves the one at 4 to
    // 1. If the removed one is itself the last, it is written onto itself and then dropped. The
    // collider must be in the list.
    _colliders[collider._index] = _colliders.back();
    _colliders[collider._index]->_index = collider._index;
    _colliders.pop_back();
    // This comes before the handlers run, so that queued changes with this collider are void by
    // then and TellEnd passes it over.
    collider._activation = 0;
    // One at a time, because a handler may remove the next one's collider.
    while (!collider._contacts.empty()) {
        const Collider::Contact contact = collider._contacts.back();
        // The other side may not have heard of the beginning yet, if a handler of the older side
        // removes this collider first. It then hears of no end either. The mark must be read
        // before Forget overwrites its slot.
        const bool otherKnows = contact.other->_contacts[contact.twin].isKnown;
        Forget(collider, contact);
        if (otherKnows) TellEnd(*contact.other, collider, contact.isTrigger);
    }
}

void PhysicsWorld::SetLayersMeet(int seeker, int sought, bool meet) {
    if (!IsLayer(seeker) || !IsLayer(sought)) return;
    // Clearing both directions first leaves at most one of them set, so a pair of different layers
    // isn't found twice. For 3 and 5, layer 3 gets bit 5 and layer 5 loses bit 3. A layer that
    // meets itself has its own bit.
    _seeks[size_t(sought)] &= ~(1u << seeker);
    _seeks[size_t(seeker)] &= ~(1u << sought);
    if (meet) _seeks[size_t(seeker)] |= 1u << sought;
}

LayerBits PhysicsWorld::LayerMask(int layer) const {
    if (!IsLayer(layer)) return 0;
    LayerBits mask = _seeks[size_t(layer)];
    // The layer's own mask has only those that it seeks; this adds those that seek it.
    for (size_t other = 0; other < LayerCount; ++other) mask |= (_seeks[other] >> layer & 1) << other;
    return mask;
}

void PhysicsWorld::Step() {
    ++_step;
    MoveBodies();
    Gather();
    // Gather keeps every collider that still has contacts to end as a seeker, so without seekers
    // there is nothing to end either.
    if (_seekers.empty()) return;
    FillGrid();
    FindOverlaps();
    for (const Pair& pair : _pairs) Touch(pair);
    CollectEnds();
    // Ends go first, because a contact that turns from trigger to solid ends and begins in the
    // same step. The other way round, the pair would have two entries at once, and FindContact
    // couldn't tell them apart.
    for (const Change& change : _ends) End(change);
    for (const Change& change : _begins) Begin(change);
    _ends.clear();
    _begins.clear();
}

void PhysicsWorld::MoveBodies() {
    for (Body* body : _bodies) {
        // The new velocity already counts for this step's movement. With a step of 0.1 and a
        // gravity of -10, a body at rest gets -1 and moves by -0.1 at once. Kinematic bodies move
        // by their velocity too, but gravity doesn't change it.
        if (!body->IsKinematic) body->Velocity += body->Gravity * (body->GravityScale * Clock::FixedDt);
        if (body->Velocity.x != 0 || body->Velocity.y != 0) Shift(body->Object(), body->Velocity * Clock::FixedDt);
    }
}

void PhysicsWorld::Gather() {
    LayerBits sought = 0;
    for (const LayerBits layers : _seeks) sought |= layers;
    _seekers.clear();
    _seekerShapes.clear();
    _targets.clear();
    _seekingLayers = 0;
    for (size_t i = 0, count = _colliders.size(); i < count; ++i) {
        // Thousands of scene objects don't stay in the processor's cache from one step to the next.
        __builtin_prefetch(_colliders[std::min(i + 16, count - 1)]);
        // Reading the object needs the collider itself, which was requested eight rounds earlier
        // by the line above.
        __builtin_prefetch(&_colliders[std::min(i + 8, count - 1)]->Object().Tag());
        Collider* collider = _colliders[i];
        const Entry entry{collider, LayerOf(*collider), collider->_foundCount};
        // Its shape isn't computed yet, because FillGrid may still drop it once the seekers'
        // layers are known.
        if (sought >> entry.layer & 1) _targets.push_back(entry);
        // One that has changed to another layer still has contacts to end.
        if (_seeks[entry.layer] == 0 && entry.missing == 0) continue;
        _seekers.push_back(entry);
        _seekerShapes.push_back(collider->WorldShape());
        _seekingLayers |= 1u << entry.layer;
    }
}

void PhysicsWorld::FillGrid() {
    LayerBits sought = 0;
    for (size_t layer = 0; layer < LayerCount; ++layer)
        if (_seekingLayers >> layer & 1) sought |= _seeks[layer];
    // Drops targets that only absent seekers look for. From here on, an index into _targets is
    // also one into _shapes and a bit position in the grid, so neither list may be reordered
    // before the pairs are handled.
    std::erase_if(_targets, [&](const Entry& target) { return !(sought >> target.layer & 1); });
    _shapes.clear();
    for (const Entry& target : _targets) _shapes.push_back(target.collider->WorldShape());
    _grid.Build(_shapes);
    _wanted.assign(LayerCount * _grid.Words(), 0);
    // Takes the lowest set bit and clears it: 10100 in binary gives layer 2, then layer 4. Each
    // layer has a row of Words() elements, in which target 70 is bit 6 of the second.
    for (LayerBits left = _seekingLayers; left != 0; left &= left - 1) {
        const auto layer = size_t(std::countr_zero(left));
        for (size_t i = 0; i < _targets.size(); ++i)
            _wanted[layer * _grid.Words() + i / 64] |= uint64_t{_seeks[layer] >> _targets[i].layer & 1} << i % 64;
    }
}

// In separate passes, because branches that can't be predicted cost more here than all the arithmetic.
void PhysicsWorld::FindOverlaps() {
    // Room for the worst case, in which every seeker has a candidate in every word, so the writes
    // below need no check.
    _candidates.resize(_seekers.size() * _grid.Words());
    size_t count = 0;
    for (size_t i = 0; i < _seekers.size(); ++i)
        _grid.ForCandidates(_seekerShapes[i], &_wanted[_seekers[i].layer * _grid.Words()],
                            [&](size_t first, uint64_t bits) {
                                // Written in any case, but counted only if a bit is set; otherwise
                                // the next write replaces it.
                                _candidates[count] = {{uint32_t(i), uint32_t(first)}, bits};
                                count += bits != 0;
                            });

    // Each round takes one candidate from each set, and keeps the sets that have more.
    _pairs.clear();
    while (count > 0) {
        size_t found = _pairs.size(), left = 0;
        _pairs.resize(found + count);
        for (size_t i = 0; i < count; ++i) {
            // For bits 1010 in binary and a first target of 64, this round tests target 65 and
            // keeps 1000; the next tests 67 and keeps nothing. The copy is needed because the set
            // is written back to the same array, at an index that never passes the one being read.
            const auto [first, bits] = _candidates[i];
            const Pair pair{first.seeker, first.target + uint32_t(std::countr_zero(bits))};
            _pairs[found] = pair;
            found += Overlap(_seekerShapes[pair.seeker], _shapes[pair.target]);
            _candidates[left] = {first, bits & (bits - 1)};
            left += (bits & (bits - 1)) != 0;
        }
        _pairs.resize(found);
        count = left;
    }
}

void PhysicsWorld::Touch(const Pair& pair) {
    // Of two colliders in one layer, only the one with the lower activation goes on as the seeker:
    // 4 finds 9, but 9 doesn't find 4. Equal numbers mean that a collider has found itself.
    Collider &seeker = *_seekers[pair.seeker].collider, &sought = *_targets[pair.target].collider;
    // Within one layer, each of the two finds the other.
    if (_seekers[pair.seeker].layer == _targets[pair.target].layer &&
        (seeker._activation >= sought._activation || &seeker.Object() == &sought.Object()))
        return;
    const bool isTrigger = seeker.IsTrigger || sought.IsTrigger;
    Collider::Contact* known = FindContact(seeker, sought);
    // If the roles or the trigger flag have changed, the old contact is left unmarked, so that
    // CollectEnds ends it while a new one begins.
    const bool goesOn = known && known->isSeeker && known->isTrigger == isTrigger;
    if (goesOn) {
        known->lastStep = _step;
        --_seekers[pair.seeker].missing;
    }
    // The penetration serves only a solid contact that begins or a bounce, so the remaining work
    // is skipped where neither applies.
    if (goesOn && (isTrigger || _bodies.empty())) return;

    // The shapes are those gathered at the start of the step; shifts from earlier bounces don't
    // show in them.
    const Penetration penetration =
        isTrigger ? Penetration{} : Penetrate(_seekerShapes[pair.seeker], _shapes[pair.target]);
    if (!goesOn) _begins.push_back({&seeker, &sought, seeker._activation, sought._activation, isTrigger, penetration});
    if (!isTrigger && !_bodies.empty()) Bounce(seeker, sought, penetration);
}

// Only the seeker's half of a contact is looked at, so each end is queued once. The count of
// missing ones spares the lists of seekers that have found all their contacts again.
void PhysicsWorld::CollectEnds() {
    for (const auto& [seeker, layer, missing] : _seekers) {
        if (missing == 0) continue;
        for (const Collider::Contact& contact : seeker->_contacts)
            if (contact.isSeeker && contact.lastStep != _step)
                _ends.push_back(
                    {seeker, contact.other, seeker->_activation, contact.other->_activation, contact.isTrigger});
    }
}

void PhysicsWorld::Bounce(Collider& seeker, Collider& sought, const Penetration& penetration) {
    Body *a = MovableBodyOf(seeker), *b = MovableBodyOf(sought);
    if (!a && !b) return;
    // Each takes the share of the other's mass: with masses 1 and 3, the lighter one takes 0.75 of
    // the push. One that meets something immovable takes all of it.
    const float shareA = !a ? 0 : !b ? 1 : b->Mass / (a->Mass + b->Mass), shareB = 1 - shareA;
    const Vector2 normal = penetration.Normal;
    // The normal points from the sought to the seeker, so this is positive while they approach.
    // Two that already part get 0 and aren't pulled back.
    const float closing = std::max(0.f, Dot((b ? b->Velocity : Vector2{}) - (a ? a->Velocity : Vector2{}), normal));
    // The 1 stops the approach and the bounciness throws back. A body falling at 4 onto fixed
    // ground with 0.5 changes by 6 and leaves at 2.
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
    auto &ofSeeker = change.seeker->_contacts, &ofSought = change.sought->_contacts;
    // The size before the push is the index that the twin is about to get.
    ofSeeker.push_back({change.sought, uint32_t(ofSought.size()), _step, change.isTrigger, true});
    ofSought.push_back({change.seeker, uint32_t(ofSeeker.size() - 1), _step, change.isTrigger, false});
    ++change.seeker->_foundCount;

    // The side is marked before its hooks run, so that it also hears of the end if one of them
    // removes the other collider.
    const auto tell = [&](Collider& side, Collider& other, Vector2 normal) {
        // It is the last one, unless a handler has ended another contact.
        (side._contacts.back().other == &other ? side._contacts.back() : *FindContact(side, other)).isKnown = true;
        const Collision collision{other, change.penetration.Point, normal};
        Tell(side, [&](Component& component) {
            if (change.isTrigger)
                component.OnTriggerEnter(other);
            else
                component.OnCollisionEnter(collision);
        });
    };
    // The smaller age is the older object. Two colliders of one object are equal here, and the
    // sought one then goes first.
    const bool isSeekerOlder = change.seeker->Object().Age() < change.sought->Object().Age();
    Collider &older = *(isSeekerOlder ? change.seeker : change.sought),
             &younger = *(isSeekerOlder ? change.sought : change.seeker);
    const Vector2 normal = isSeekerOlder ? change.penetration.Normal : -change.penetration.Normal;
    tell(older, younger, normal);
    // The older side's handlers may have removed either collider, and with it this contact.
    if (change.IsCurrent()) tell(younger, older, -normal);
}

void PhysicsWorld::End(const Change& change) {
    if (!change.IsCurrent()) return;
    const bool isSeekerOlder = change.seeker->Object().Age() < change.sought->Object().Age();
    Collider &older = *(isSeekerOlder ? change.seeker : change.sought),
             &younger = *(isSeekerOlder ? change.sought : change.seeker);
    const uint64_t activation = younger._activation;
    // Forgotten before anyone is told, so a handler that removes one of the colliders doesn't set
    // off a second end for the same contact.
    Forget(*change.seeker, *FindContact(*change.seeker, *change.sought));   // the seeker has the shorter list
    TellEnd(older, younger, change.isTrigger);
    // The number differs if the older side's handler removed the younger collider, even if it was
    // added again.
    if (younger._activation == activation) TellEnd(younger, older, change.isTrigger);
}

// The pointer holds only until the list changes.
Collider::Contact* PhysicsWorld::FindContact(Collider& of, const Collider& with) {
    for (Collider::Contact& contact : of._contacts)
        if (contact.other == &with) return &contact;
    return nullptr;
}

// The contact is passed by value, because a reference into either list would change its meaning
// during the moves.
void PhysicsWorld::Forget(Collider& side, Collider::Contact contact) {
    // On each side, the last contact is moved into its slot.
    auto &own = side._contacts, &others = contact.other->_contacts;
    const uint32_t index = others[contact.twin].twin;
    // The twins of the two last contacts are redirected while those still stand in their old
    // places. If slot 1 of four is freed, the twin of contact 3 now points to 1. For a contact
    // that is itself the last, this writes the index it already has.
    own.back().other->_contacts[own.back().twin].twin = index;
    others.back().other->_contacts[others.back().twin].twin = contact.twin;
    own[index] = own.back();
    others[contact.twin] = others.back();
    own.pop_back();
    others.pop_back();
    // The count covers only contacts that a collider found as the seeker, whichever side the call
    // came from.
    --(contact.isSeeker ? side : *contact.other)._foundCount;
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
