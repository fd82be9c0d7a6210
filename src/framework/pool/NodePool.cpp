/*
 * Hands out scene objects and parks them for reuse. A ticket component on each object's root
 * records its pool, its kind, its state and the transform it was made with. Get takes the oldest
 * parked ticket of the kind or makes an object, and puts the ticket into _inUse; Release takes it
 * out, ends what the use started, and parks or destroys the object. The lists hold plain pointers,
 * so a ticket that is destroyed removes itself through Forget.
 */
#include "framework/pool/NodePool.h"

#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tweens.h"

#include <utility>

namespace game {

using engine::Component;
using engine::Node;
using engine::Scene;

class NodePool::Ticket : public Component {
public:
    // Parked tickets are on a shelf in _parked, InUse ones in _inUse, Loose ones in neither.
    enum class State { Parked, InUse, Loose };

    // Compares the kinds, because `Node::Get` would try a cast on every other component.
    static Ticket* Of(const Node& object) {
        Ticket* found = nullptr;
        object.ForEach<Component>([&](Component& component) {
            if (&component.Kind() == &engine::KindOf<Ticket>) found = static_cast<Ticket*>(&component);
        });
        return found;
    }

    void OnDestroyed() override {
        if (Pool) Pool->Forget(*this);
    }

    engine::Ref<NodePool> Pool;
    const void* Shelf = nullptr;
    State Now = State::Loose;
    // Its place in _inUse, valid only while InUse, so that Forget needs no search.
    size_t InUseIndex = 0;
    engine::Vector3 Position, Scale;
    engine::Rotation Rotation;
};

namespace {

// Stops at each pooled object in use, as its own Release goes on with what hangs below it.
void ReleaseAttached(Node& object) {
    for (Node& child : object.Children()) {
        if (NodePool::IsInUse(child))
            NodePool::Release(child);
        else
            ReleaseAttached(child);
    }
}

// Leaves out the object itself and its own components, because EndUse renews those instead.
void CollectLivesBelow(const Node& object, engine::RecycledVector<engine::Life*>& lives) {
    for (Node& child : object.Children()) {
        lives.push_back(&child);
        child.ForEach<Component>([&](Component& component) { lives.push_back(&component); });
        CollectLivesBelow(child, lives);
    }
}

void EndUse(Node& object) {
    engine::RecycledVector<engine::Life*> below;
    CollectLivesBelow(object, below);
    for (engine::Life* life : below) life->EndTasks();
    if (engine::Tweens* tweens = engine::Tweens::Existing()) tweens->KillAllOf(below);
    object.ForEach<Component>([](Component& component) { component.Renew(); });
    object.Renew();
}

}   // namespace

NodePool::NodePool(std::string name, Node* parent, int maxParked)
    : _name(std::move(name)), _parent(parent), _maxParked(maxParked) {}

NodePool::~NodePool() { Scene::Destroy(_parking.Get()); }

Node& NodePool::Get(const engine::Template& original, Node* parent) { return Get(original.Root(), parent); }

Node& NodePool::Get(const Node& original, Node* parent) {
    return Get(
        &original, [&](Node& parking) -> Node& { return Scene::Copy(original, &parking); }, parent);
}

Node& NodePool::Get(const void* kind, engine::FunctionRef<Node&(Node&)> create, Node* parent) {
    Ticket* ticket = TakeParked(kind);
    if (!ticket) {
        Node& made = create(Parking());
        made.SetShown(false);
        ticket = &made.GetOrAdd<Ticket>();
        ticket->Pool = this;
        ticket->Shelf = kind;
        ticket->Position = made.LocalPosition();
        ticket->Rotation = made.LocalRotation();
        ticket->Scale = made.LocalScale();
    }
    ticket->Now = Ticket::State::InUse;
    ticket->InUseIndex = _inUse.size();
    _inUse.push_back(ticket);

    Node& object = ticket->Object();
    // Hidden before it leaves the hidden parking node, so it can't show up with its last
    // transform.
    object.SetShown(false);
    object.SetParent(parent, false);
    object.SetLocalPosition(ticket->Position);
    object.SetLocalRotation(ticket->Rotation);
    object.SetLocalScale(ticket->Scale);
    return object;
}

bool NodePool::Release(Node& object) {
    Ticket* ticket = Ticket::Of(object);
    if (!ticket || ticket->Now != Ticket::State::InUse) {
        engine::Log(engine::LogLevel::Error, "error: dumplicate free object");
        return false;
    }
    // First of all, because the hooks that run while it is hidden may try to release it again.
    if (ticket->Pool) ticket->Pool->Forget(*ticket);
    // Needed when the pool is gone: Forget was not called then, and a second release must still be
    // refused.
    ticket->Now = Ticket::State::Loose;

    object.SetShown(false);
    // Attached pooled objects leave first, or they would be parked along with this one as its
    // children.
    ReleaseAttached(object);
    EndUse(object);
    NodePool* pool = ticket->Pool.Get();
    if (pool && pool->_parkedCount < pool->_maxParked && !object.IsDoomed())
        pool->Park(*ticket);
    else
        Scene::Destroy(&object);
    return true;
}

bool NodePool::IsInUse(const Node& object) {
    const Ticket* ticket = Ticket::Of(object);
    return ticket && ticket->Now == Ticket::State::InUse;
}

// Takes the last one anew each round, because releasing one can also release others attached to
// it.
void NodePool::ReleaseAll() {
    while (!_inUse.empty()) Release(_inUse.back()->Object());
}

void NodePool::DestroyParked() {
    // Marked first: when their objects are destroyed, Forget must find nothing to remove, or
    // _parkedCount would fall below 0.
    for (auto& [kind, shelf] : _parked)
        for (Ticket* ticket : shelf) ticket->Now = Ticket::State::Loose;
    _parked.clear();
    _parkedCount = 0;
    Scene::Destroy(std::exchange(_parking, nullptr).Get());
}

Node& NodePool::Parking() {
    if (!_parking) {
        _parking = Scene::Create(_name, _parent.Get());
        _parking->SetShown(false);
    }
    return *_parking;
}

NodePool::Ticket* NodePool::TakeParked(const void* kind) {
    engine::RecycledVector<Ticket*>& shelf = _parked[kind];
    if (shelf.empty()) return nullptr;
    Ticket* ticket = shelf.front();
    shelf.erase(shelf.begin());
    --_parkedCount;
    return ticket;
}

void NodePool::Park(Ticket& ticket) {
    ticket.Now = Ticket::State::Parked;
    ticket.Object().SetParent(&Parking(), false);
    _parked[ticket.Shelf].push_back(&ticket);
    ++_parkedCount;
}

void NodePool::Forget(Ticket& ticket) {
    if (ticket.Now == Ticket::State::InUse) {
        // The last ticket fills the gap: with three in use and index 0 leaving, the one at 2 moves
        // to 0 and learns its new index.
        _inUse[ticket.InUseIndex] = _inUse.back();
        _inUse[ticket.InUseIndex]->InUseIndex = ticket.InUseIndex;
        _inUse.pop_back();
    } else if (ticket.Now == Ticket::State::Parked) {
        std::erase(_parked[ticket.Shelf], &ticket);
        --_parkedCount;
    }
    ticket.Now = Ticket::State::Loose;
}

}   // namespace game
