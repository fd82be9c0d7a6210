/*
 * Duplicates a tree of objects in two passes. Fill first builds the bare structure and points each
 * original at its copy through `_twin`; CopyFields then copies the field values and relinks them,
 * which can only work once every twin exists. The lists filled in the first pass drive the second,
 * so Add must come before Finish.
 */
#include "engine/scene/Copier.h"

#include "engine/scene/World.h"

namespace engine {

Node* TwinOf(const Node& original) { return original._twin; }
Component* TwinOf(const Component& original) { return original._twin; }

Node& Copier::Add(const Node& original, Node* parent, std::string_view name) {
    Node& copy = *new Node(name);
    copy._isInScene = true;
    copy._parent = parent;
    Fill(original, copy);
    World::Get().Place(copy, parent);   // last, because the parent may be the original or one of its descendants
    return copy;
}

void Copier::Finish() {
    CopyFields();
    World& world = World::Get();
    // Fill has recorded one entry per copied object, the root included. CopyTemplate skips this
    // step, so template objects are not counted.
    world.ObjectCount += int(_originalNodes.size());
    world.Start(_copies);
}

void Copier::CopyTemplate(const Node& original, Node& copy) {
    Copier copier;
    copier.Fill(original, copy);
    copier.CopyFields();
}

void Copier::Fill(const Node& original, Node& copy) {
    copy._tag = original._tag;
    copy._layer = original._layer;
    copy._isShown = original._isShown;
    // Reads the copy's parent and `_isInScene`, so callers set both before Fill, and parents are
    // filled before their children.
    copy._isShownInTree = copy.ShouldShowInTree();
    copy._position = original._position;
    copy._rotation = original._rotation;
    copy._scale = original._scale;
    original._twin = &copy;
    _originalNodes.push_back(&original);

    for (const Component* component = original._firstComponent; component; component = component->_next) {
        if (component->_isDoomed) continue;
        Component& added = copy.Attach(*component->_kind);
        added._isEnabled = component->_isEnabled;
        component->_twin = &added;
        _originals.push_back(component);
        _copies.push_back(&added);
    }
    for (const Node& child : original._children) {
        if (child._isDoomed) continue;
        Node& added = *new Node(child._name);
        added._isInScene = copy._isInScene;
        added._parent = &copy;
        copy._children.Add(added);
        Fill(child, added);
    }
}

void Copier::CopyFields() {
    for (size_t i = 0; i < _copies.size(); ++i) {
        const AuthoredFields* fields = _copies[i]->_kind->Fields();
        if (!fields) continue;
        // Casting to void pointer yields the start of the complete object, wherever its Component
        // part lies within it.
        void* to = dynamic_cast<void*>(_copies[i]);
        fields->Copy(to, dynamic_cast<const void*>(_originals[i]));
        fields->Relink(to);
    }
    // Cleared so that a later copy can't relink to objects of this one.
    for (const Node* node : _originalNodes) node->_twin = nullptr;
    for (const Component* component : _originals) component->_twin = nullptr;
}

}   // namespace engine
