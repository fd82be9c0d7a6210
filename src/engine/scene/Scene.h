#pragma once

#include "engine/scene/Node.h"
#include "engine/scene/Template.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The world of one run: creates, finds and destroys its objects. Where an object is passed as a pointer, null does
// nothing. Objects marked for destruction are never found.
class Scene {
public:
    // Empty, shown, at the origin.
    static Node& Create(std::string_view name, Node* parent = nullptr);

    // A deep copy of an object of the scene or of a template, with its own local placement. References inside point
    // into the copy; the name gets "(Clone)". The created hooks run when all its objects exist.
    static Node& Copy(const Node& original, Node* parent = nullptr);
    static Node& Copy(const Template& original, Node* parent = nullptr) { return Copy(original.Root(), parent); }

    // Shown objects only, the oldest root first, depth first.
    static Node* Find(std::string_view name);
    static Node* FindPath(std::string_view path);   // "A/B", from a root down
    static std::vector<Node*> FindTag(std::string_view tag);
    // The found object, or a new one. With a parent it is moved there, with its local transform reset.
    static Node& FindOrCreate(std::string_view name, Node* parent = nullptr);

    // Destroys it at the end of the frame, in the order of the calls. Until then it works as before, but is no longer
    // found.
    static void Destroy(Node* object);
    static void Destroy(Component* component);
    static void DestroyNow(Node* object);   // inside the call

    // Keeps a root object when the scene changes.
    static void Keep(Node* object);

    static int LayerIndex(std::string_view name);   // −1 when unknown

    // For the diagnostics.
    static int ObjectCount();
    static int ComponentCount();
};

}   // namespace engine
