#include "engine/scene/Copier.h"

#include "engine/scene/World.h"

namespace engine {

Node* TwinOf(const Node& original) { return original._twin; }
Component* TwinOf(const Component& original) { return original._twin; }

Node& Copier::Add(const Node& original, Node* parent, std::string_view name) {
    int childrenLeft = original.ChildCount();   // the copy may become another one
    Node& copy = *new Node(name);
    World& world = World::Get();
    world.Place(copy, parent);
    ++world.ObjectCount;
    copy._tag = original._tag;
    copy._layer = original._layer;
    copy._isShown = original._isShown;
    copy._isInScene = true;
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
        if (childrenLeft-- == 0) break;
        if (!child._isDoomed) Add(child, &copy, child._name);
    }
    return copy;
}

void Copier::Finish() {
    for (size_t i = 0; i < _copies.size(); ++i) {
        const AuthoredFields* fields = _copies[i]->_kind->Fields();
        if (!fields) continue;
        void* to = dynamic_cast<void*>(_copies[i]);
        const void* from = dynamic_cast<const void*>(_originals[i]);
        for (const AuthoredField& field : fields->List()) {
            field.Copy(field.In(to), field.In(from));
            if (field.Relink) field.Relink(field.In(to));
        }
    }
    for (const Node* node : _originalNodes) node->_twin = nullptr;
    for (const Component* component : _originals) component->_twin = nullptr;
    World::Get().Start(_copies);
}

}   // namespace engine
