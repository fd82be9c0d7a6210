#include "engine/scene/World.h"

#include "engine/core/Errors.h"
#include "engine/core/task/Loop.h"

namespace engine {
namespace {

PerRun<World> world;

void CallHook(Component& component, void (Component::*hook)(), const char* place) {
    CallGuarded(place, [&] { (component.*hook)(); });
}

}   // namespace

World::World() : _sweep(Loop::At(Step::End).Add([this] { Sweep(); })) {}

World::~World() {
    DestroyRoots(true);
    for (Node& root : Roots) Remove(root);   // left behind by the last hooks
    Sweep();
}

World& World::Get() { return *world; }

// A hook may destroy, move or add other roots, so each pass goes over a copy, and the second one over those added.
void World::DestroyRoots(bool andKept) {
    for (int pass = 0; pass < 2; ++pass) {
        std::vector<Node*> roots;
        for (Node& root : Roots)
            if (andKept || !root._isKept) roots.push_back(&root);
        for (Node* root : roots)
            if (!root->_parent) Destroy(*root);
    }
}

void World::Place(Node& node, Node* parent) {
    node._parent = parent;
    (parent ? parent->_children : Roots).Add(node);
}

void World::Start(const std::vector<Component*>& components) {
    for (Component* component : components) _calls.Add(*component);
    ComponentCount += int(components.size());
    for (Component* component : components) {
        if (component->_isGone) continue;
        CallHook(*component, &Component::OnCreated, "a created hook");
        component->_isCreated = true;
    }
    for (Component* component : components) UpdateActive(*component);
}

void World::UpdateActive(Component& component) {
    const bool active =
        component._isCreated && !component._isGone && component._isEnabled && component._object->_isShownInTree;
    if (active == component._isActive) return;
    component._isActive = active;
    _calls.SetActive(component, active);
    if (active && component._kind->Has(ComponentHook::Enabled))
        CallHook(component, &Component::OnEnabled, "an enabled hook");
    else if (!active && component._kind->Has(ComponentHook::Disabled))
        CallHook(component, &Component::OnDisabled, "a disabled hook");
}

void World::UpdateShown(Node& node) {
    const bool shown = node.ShouldShowInTree();
    if (shown == node._isShownInTree) return;
    const size_t first = _visits.size();
    SpreadShown(node, shown);
    const size_t end = _visits.size();
    for (size_t i = first; i < end; ++i) UpdateActive(*_visits[i]);
    _visits.resize(first);
}

void World::SpreadShown(Node& node, bool shown) {
    node._isShownInTree = shown;
    for (Component* component = node._firstComponent; component; component = component->_next) {
        const ComponentKind& kind = *component->_kind;
        if (kind.Has(ComponentHook::Enabled) || kind.Has(ComponentHook::Disabled))
            _visits.push_back(component);   // its hook may change the tree that is just walked
        else
            UpdateActive(*component);
    }
    for (Node& child : node._children)
        if (child._isShown) SpreadShown(child, shown);
}

void World::CollectBelow(const Node& node) {
    for (Component* component = node._firstComponent; component; component = component->_next)
        _visits.push_back(component);
    for (const Node& child : node._children) CollectBelow(child);
}

void World::AnnounceDoom(const Node& node) {
    const size_t first = _visits.size();
    CollectBelow(node);
    const size_t end = _visits.size();
    for (size_t i = first; i < end; ++i)
        if (!_visits[i]->_isDoomed) CallHook(*_visits[i], &Component::OnDoomed, "a doomed hook");
    _visits.resize(first);
}

void World::Destroy(Node& node) {
    if (node._isGone) return;
    node._isDoomed = true;
    if (node._isShownInTree) {
        node._isShown = false;
        UpdateShown(node);
    }
    const size_t first = _visits.size();
    CollectBelow(node);
    const size_t end = _visits.size();
    for (size_t i = first; i < end; ++i)
        if (!_visits[i]->_isGone) CallHook(*_visits[i], &Component::OnDestroyed, "a destroyed hook");
    _visits.resize(first);
    if (node._isGone) return;   // by one of the hooks
    (node._parent ? node._parent->_children : Roots).Remove(node);
    Remove(node);
}

void World::Destroy(Component& component) {
    if (component._isGone) return;
    component._isDoomed = true;
    component._isEnabled = false;
    UpdateActive(component);
    CallHook(component, &Component::OnDestroyed, "a destroyed hook");
    if (component._isGone) return;
    Component** link = &component._object->_firstComponent;
    while (*link != &component) link = &(*link)->_next;
    *link = component._next;
    Remove(component);
}

void World::Remove(Node& node) {
    node._isGone = node._isDoomed = true;
    --ObjectCount;
    for (Component* component = node._firstComponent; component; component = component->_next) Remove(*component);
    for (Node& child : node._children) Remove(child);
    _goneNodes.push_back(&node);
    node.Renew();
}

void World::Remove(Component& component) {
    component._isGone = component._isDoomed = true;
    --ComponentCount;
    _goneComponents.push_back(&component);
    component.Renew();
}

void World::Sweep() {
    if (_goneNodes.empty() && _goneComponents.empty()) return;
    _calls.Forget(_goneComponents);
    for (Component* component : _goneComponents) delete component;
    for (Node* node : _goneNodes) delete node;
    _goneComponents.clear();
    _goneNodes.clear();
}

}   // namespace engine
