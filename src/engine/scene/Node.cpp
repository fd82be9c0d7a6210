/*
 * Keeps the tree of objects: sibling lists, lookups by name or path, moves between parents, and
 * the chain of components on each object. Changes that affect visibility, enabling or hooks are
 * passed on to World after the local flag or link is set. Lookups walk the sibling lists in order,
 * so the first match wins.
 */
#include "engine/scene/Node.h"

#include "engine/scene/ComponentKinds.h"
#include "engine/scene/World.h"

namespace engine {

void NodeList::Add(Node& node) {
    node._previous = _last;
    node._next = nullptr;
    (_last ? _last->_next : _first) = &node;
    _last = &node;
    ++_count;
}

void NodeList::Remove(Node& node) {
    (node._previous ? node._previous->_next : _first) = node._next;
    (node._next ? node._next->_previous : _last) = node._previous;
    node._next = node._previous = nullptr;
    --_count;
}

Node::Node(std::string_view name) : _name(name), _number(++World::Get().LastNumber) {}

void Node::DeleteTree(Node& root) {
    // The iterator has already read the next sibling, so deleting the current child is fine.
    // Children go before their parent.
    for (Node& child : root._children) DeleteTree(child);
    while (Component* component = root._firstComponent) {
        root._firstComponent = component->_next;
        delete component;
    }
    delete &root;
}

void Node::SetShown(bool shown) {
    if (_isShown == shown || _isGone) return;
    _isShown = shown;
    World::Get().UpdateShown(*this);
}

// Relies on the parent's stored result instead of climbing the tree, so a parent has to be updated
// before its children.
bool Node::ShouldShowInTree() const { return _isShown && _isInScene && (!_parent || _parent->_isShownInTree); }

void Node::SetParent(Node* parent, bool keepWorld) {
    if (parent == _parent || _isGone) return;
    for (const Node* above = parent; above; above = above->_parent)
        if (above == this) return;   // a node can't be its own ancestor
    World& world = World::Get();
    // Read before the object is unlinked, because all three depend on the old parent.
    const Point position = WorldPlace().Origin;
    const Rotation rotation = WorldRotation();
    const Vector3 scale = WorldScale();
    (_parent ? _parent->_children : world.Roots).Remove(*this);
    world.Place(*this, parent);
    // The cached transforms below still refer to the old parent.
    Turned();
    if (keepWorld) {
        // Written straight to the field, since the cached placement has just been dropped.
        _position = parent ? parent->WorldPlace().MapBack(position) : position;
        SetWorldRotation(rotation);
        SetWorldScale(scale);
    }
    world.UpdateShown(*this);
}

Node* Node::ChildAt(int index) const {
    // Counts down to zero: index 2 passes two children and returns the third. A negative or too
    // large index gives null. Doomed children count too.
    for (Node& child : _children)
        if (index-- == 0) return &child;
    return nullptr;
}

Node* Node::Child(std::string_view path) const {
    const size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (Node& child : _children) {
        if (child._isDoomed || child._name != name) continue;
        if (slash == std::string_view::npos) return &child;
        // A failed branch doesn't end the search. For "A/B" with two children named "A", the
        // second is tried if the first has no "B".
        if (Node* found = child.Child(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Node* Node::FindBelow(std::string_view name) {
    // A hidden or doomed object ends the search for everything below it as well.
    if (!_isShown || _isDoomed) return nullptr;
    if (_name == name) return this;
    for (Node& child : _children)
        if (Node* found = child.FindBelow(name)) return found;
    return nullptr;
}

Component& Node::Add(const ComponentKind& kind) {
    Component& component = Attach(kind);
    World::Get().Start({&component});
    return component;
}

Component& Node::Attach(const ComponentKind& kind) {
    Component* component = kind.Make();
    component->_kind = &kind;
    component->_object = this;
    // Walks the links themselves rather than the components, so an empty chain needs no special
    // case and components stay in the order of adding.
    Component** last = &_firstComponent;
    while (*last) last = &(*last)->_next;
    *last = component;
    return *component;
}

void Node::Send(std::string_view operation, const Args& arguments) {
    for (Component* component = _firstComponent; component; component = component->_next)
        if (!component->_isDoomed) ComponentKinds::Call(*component, operation, arguments);
}

void Component::SetEnabled(bool enabled) {
    if (_isGone) return;
    _isEnabled = enabled;
    World::Get().UpdateActive(*this);
}

}   // namespace engine
