/*
 * The static entry points to the object tree, which keep no state themselves: roots and counters
 * live in World. Searches start at its roots and skip hidden or doomed branches. Destroy works in
 * two steps, marking the target at once and deferring the actual removal, whereas DestroyNow goes
 * straight to World.
 */
#include "engine/scene/Scene.h"

#include "engine/core/task/Loop.h"
#include "engine/scene/Copier.h"
#include "engine/scene/World.h"

#include <algorithm>
#include <array>

namespace engine {
namespace {

// The position is the layer's number: "Default" is 0, "HitBox" 13. Inserting a name in the middle
// renumbers those after it.
constexpr std::array<std::string_view, 14> layers{
    "Default",     "Player",         "Hero",      "Enemy",  "Pet",      "Summon", "PlayerBullet",
    "EnemyBullet", "SpeEnemyBullet", "EnvBullet", "Effect", "Obstacle", "Wall",   "HitBox"};

}   // namespace

Node& Scene::Create(std::string_view name, Node* parent) {
    Node& node = *new Node(name);
    World& world = World::Get();
    world.Place(node, parent);
    ++world.ObjectCount;
    // Must precede the next line, because ShouldShowInTree is false for anything outside the
    // scene.
    node._isInScene = true;
    node._isShownInTree = node.ShouldShowInTree();
    return node;
}

Node& Scene::Copy(const Node& original, Node* parent) {
    Copier copier;
    Node& copy = copier.Add(original, parent, original.Name() + "(Clone)");
    copier.Finish();
    return copy;
}

Node* Scene::Find(std::string_view name) {
    for (Node& root : World::Get().Roots)
        if (Node* found = root.FindBelow(name)) return found;
    return nullptr;
}

Node* Scene::FindPath(std::string_view path) {
    const size_t slash = path.find('/');
    for (Node& root : World::Get().Roots) {
        // For "A/B" this compares the root with "A" and passes "B" on; without a slash the whole
        // path is the root's name.
        if (!root._isShown || root._isDoomed || root._name != path.substr(0, slash)) continue;
        Node* found = slash == std::string_view::npos ? &root : root.Child(path.substr(slash + 1));
        // Child also returns hidden objects, so visibility is checked here. If the match is
        // hidden, the next root is tried.
        if (found && found->_isShownInTree) return found;
    }
    return nullptr;
}

std::vector<Node*> Scene::FindTag(std::string_view tag) {
    std::vector<Node*> found;
    // A lambda can't name itself, so it receives itself as the first argument to recurse.
    const auto collect = [&](const auto& self, const NodeList& nodes) -> void {
        for (Node& node : nodes) {
            if (!node._isShown || node._isDoomed) continue;
            if (node._tag == tag) found.push_back(&node);
            self(self, node._children);
        }
    };
    collect(collect, World::Get().Roots);
    return found;
}

Node& Scene::FindOrCreate(std::string_view name, Node* parent) {
    Node* found = Find(name);
    // Find sees shown objects only, so a hidden one of this name doesn't prevent a new one.
    if (!found) return Create(name, parent);
    if (parent) {
        // Keeping the world transform would be wasted work, as the local one is reset next.
        found->SetParent(parent, false);
        found->ResetLocal();
    }
    return *found;
}

void Scene::Destroy(Node* object) {
    // Repeated calls and objects of templates are ignored.
    if (!object || object->_isDoomed || !object->_isInScene) return;
    // Marked before the announcement, so a nested Destroy of the same object returns early.
    // Deferring first also puts this removal ahead of those requested during the announcement.
    object->_isDoomed = true;
    Defer([object] { World::Get().Destroy(*object); });
    World::Get().AnnounceDoom(*object);
}

void Scene::Destroy(Component* component) {
    if (!component || component->_isDoomed) return;
    component->_isDoomed = true;
    Defer([component] { World::Get().Destroy(*component); });
    component->OnDoomed();
}

void Scene::DestroyNow(Node* object) {
    if (object && object->_isInScene) World::Get().Destroy(*object);
}

void Scene::Keep(Node* object) {
    if (object) object->_isKept = true;
}

int Scene::LayerIndex(std::string_view name) {
    const auto found = std::ranges::find(layers, name);
    return found == layers.end() ? -1 : int(found - layers.begin());
}

int Scene::ObjectCount() { return World::Get().ObjectCount; }
int Scene::ComponentCount() { return World::Get().ComponentCount; }

}   // namespace engine
