#pragma once

#include "engine/core/task/Task.h"
#include "engine/core/value/Value.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/scene/Affine.h"
#include "engine/scene/Component.h"
#include "engine/scene/ComponentKind.h"

#include <concepts>
#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Sibling objects, in the order in which they were added. A loop may remove the current one, but no other.
class NodeList {
public:
    class Iterator {
    public:
        explicit Iterator(Node* node);
        Node& operator*() const { return *_node; }
        Iterator& operator++() { return *this = Iterator(_next); }
        bool operator==(const Iterator& other) const { return _node == other._node; }

    private:
        Node* _node;
        Node* _next;
    };

    Iterator begin() const { return Iterator(_first); }
    Iterator end() const { return Iterator(nullptr); }
    int Count() const { return _count; }

    void Add(Node& node);
    void Remove(Node& node);

private:
    Node* _first = nullptr;
    Node* _last = nullptr;
    int _count = 0;
};

// An object of the scene: a name, a transform, components and children. `Scene` creates, finds and destroys them.
// Hold on to one with a Ref<Node>.
class Node final : public Life {
public:
    const std::string& Name() const { return _name; }
    void SetName(std::string_view name) { _name = name; }
    const std::string& Tag() const { return _tag; }
    void SetTag(std::string_view tag) { _tag = tag; }
    int Layer() const { return _layer; }
    void SetLayer(int layer) { _layer = layer; }

    // Its own flag, and whether all its parents are shown too. The enabled and disabled hooks run inside the call.
    bool Shown() const { return _isShown; }
    void SetShown(bool shown);
    bool ShownInTree() const { return _isShownInTree; }

    // The position in the world, and relative to the parent. Angles are in degrees about the x, y and z axis.
    Vector3 Position() const { return Vector3(WorldPlace().Origin); }
    void SetPosition(Vector3 position);
    Vector3 LocalPosition() const { return Vector3(_position); }
    void SetLocalPosition(Vector3 position);

    Vector3 Angles() const { return WorldRotation().Angles(); }
    void SetAngles(Vector3 angles) { SetWorldRotation(Rotation::FromAngles(angles)); }
    Vector3 LocalAngles() const { return _rotation.Angles(); }
    void SetLocalAngles(Vector3 angles) { SetLocalRotation(Rotation::FromAngles(angles)); }
    Rotation WorldRotation() const;
    void SetWorldRotation(const Rotation& rotation);
    const Rotation& LocalRotation() const { return _rotation; }
    void SetLocalRotation(const Rotation& rotation);

    Vector3 WorldScale() const;   // the product of all scales: a negative one mirrors
    Vector3 LocalScale() const { return _scale; }
    void SetLocalScale(Vector3 scale);
    void SetLocalScale(float scale) { SetLocalScale({scale, scale, scale}); }

    void ResetLocal();   // position 0, scale 1, no rotation

    // The axes in the world, of length 1. Setting the forward one turns the object.
    Vector3 Right() const { return WorldRotation().Turn({1, 0, 0}); }
    Vector3 Up() const { return WorldRotation().Turn({0, 1, 0}); }
    Vector3 Forward() const { return WorldRotation().Turn({0, 0, 1}); }
    void SetForward(Vector3 direction);
    void LookAt(Vector3 point) { SetForward(point - Position()); }

    Vector3 ToWorld(Vector3 point) const { return Vector3(WorldPlace().Map(point)); }
    Vector3 ToLocal(Vector3 point) const { return Vector3(WorldPlace().MapBack(point)); }
    const Affine& WorldPlace() const { return _isPlaceKnown ? _worldPlace : FindWorldPlace(); }

    // A null parent makes it a root. Keeps either its world transform or its local one.
    void SetParent(Node* parent, bool keepWorld = true);
    Node* Parent() const { return _parent; }

    const NodeList& Children() const { return _children; }
    int ChildCount() const { return _children.Count(); }
    Node* ChildAt(int index) const;

    // By direct path, "A" or "A/B", hidden ones too.
    Node* Child(std::string_view path) const;
    // The object itself first, then depth first. Shown ones only.
    Node* FindBelow(std::string_view name);

    // Always adds one; its created hook has run when the call returns.
    template <std::derived_from<Component> T>
    T& Add() {
        return static_cast<T&>(Add(KindOf<T>));
    }
    Component& Add(const ComponentKind& kind);

    // The first component that is a T: of this class, or of one derived from it.
    template <class T>
    T* Get() const;
    template <std::derived_from<Component> T>
    T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    template <class T, class Visit>
    void ForEach(Visit visit) const;   // every component that is a T

    // The object's own first, then depth first. Hidden children are skipped unless requested.
    template <class T>
    std::vector<T*> AllBelow(bool withHidden = false) const;
    // The same without the list. The visitor must not add or move objects.
    template <class T, class Visit>
    void ForEachBelow(const Visit& visit, bool withHidden = false) const;
    // On the object, else on the nearest parent that has one.
    template <class T>
    T* Above() const;

    // Calls the operation of that name on every component that has one. See ComponentKinds.
    void Send(std::string_view operation, const Args& arguments = {});

    // A hosted object is drawn by its host, such as a window, and not with the world.
    bool IsHosted() const { return _isHosted; }
    void SetHosted(bool hosted) { _isHosted = hosted; }

    bool IsDoomed() const { return _isDoomed; }   // is destroyed at the end of the frame
    uint64_t Age() const { return _number; }      // smaller is older

private:
    friend class World;
    friend class Scene;
    friend class SceneSwitcher;
    friend class Component;
    friend class Copier;
    friend class NodeList;
    friend class TemplateReader;
    friend class Template;
    friend Node* TwinOf(const Node& original);

    explicit Node(std::string_view name);
    ~Node() = default;
    static void DeleteTree(Node& root);   // of a template: no hooks

    template <class T>
    static T* As(Component& component);

    Component& Attach(const ComponentKind& kind);   // without its hooks
    void SetWorldScale(Vector3 scale);
    const Affine& FindWorldPlace() const;
    void Moved() const;
    void Turned() const;   // or scaled
    bool ShouldShowInTree() const;

    std::string _name, _tag;
    int _layer = 0;
    bool _isShown = true;
    bool _isShownInTree = false;
    bool _isInScene = false;   // not a template
    bool _isKept = false;      // survives the next scene
    bool _isHosted = false;
    bool _isDoomed = false;
    bool _isGone = false;
    mutable bool _isPlaceKnown = false;
    mutable bool _areAxesKnown = false;   // still valid after a move

    Point _position;
    Rotation _rotation;
    Vector3 _scale{1, 1, 1};
    mutable Affine _worldPlace;

    Node* _parent = nullptr;
    Node* _next = nullptr;
    Node* _previous = nullptr;
    NodeList _children;
    Component* _firstComponent = nullptr;
    mutable Node* _twin = nullptr;   // while a copy is made
    uint64_t _number;
};

inline NodeList::Iterator::Iterator(Node* node) : _node(node), _next(node ? node->_next : nullptr) {}

template <class T>
T* Node::As(Component& component) {
    if (component._isDoomed) return nullptr;
    if constexpr (std::same_as<T, Component>) return &component;
    if constexpr (std::derived_from<T, Component>) {
        if (&typeid(component) == &typeid(T)) return static_cast<T*>(&component);
    }
    return dynamic_cast<T*>(&component);
}

template <class T, class Visit>
void Node::ForEach(Visit visit) const {
    for (Component* component = _firstComponent; component; component = component->_next)
        if (T* found = As<T>(*component)) visit(*found);
}

template <class T>
T* Node::Get() const {
    for (Component* component = _firstComponent; component; component = component->_next)
        if (T* found = As<T>(*component)) return found;
    return nullptr;
}

template <class T, class Visit>
void Node::ForEachBelow(const Visit& visit, bool withHidden) const {
    ForEach<T>(visit);
    for (const Node& child : Children())
        if (!child._isDoomed && (withHidden || child._isShown)) child.ForEachBelow<T>(visit, withHidden);
}

template <class T>
std::vector<T*> Node::AllBelow(bool withHidden) const {
    std::vector<T*> found;
    ForEachBelow<T>([&](T& component) { found.push_back(&component); }, withHidden);
    return found;
}

template <class T>
T* Node::Above() const {
    for (const Node* node = this; node; node = node->_parent)
        if (T* found = node->Get<T>()) return found;
    return nullptr;
}

}   // namespace engine
