#pragma once

#include "engine/scene/Node.h"
#include "engine/scene/Template.h"

namespace engine {
class Particles;
}

// Common operations on scene objects. UI objects have UiTweens.h and UiRoot::ToWorld.
namespace game {

// Moves the node to the parent's position, with its scale and rotation. A null parent makes it a root.
void ResetParent(engine::Node& child, engine::Node* parent);

// Returns a copy of the asset, placed in the same way. Logs and returns null if the asset is null.
engine::Node* Instantiate(const engine::Template* asset, engine::Node* parent = nullptr);

// Seconds that an effect plays: the clips of its animator, or else the longest of its particles. −1 when there is
// nothing that ends.
struct DurationOptions {
    bool IncludeChildren = true;
    bool IncludeInactive = false;
    bool AllowLoop = false;   // count one pass of what repeats
};
float GetDuration(const engine::Node& effect, const DurationOptions& options = {});
float GetDuration(const engine::Particles& effect, bool allowLoop);

// Nothing in the game calls these yet.

// With `saveInactiveChild`, children that are hidden themselves are kept.
void ClearChildren(engine::Node& node, bool saveInactiveChild = false);

// Sets position and rotation to zero, in the world or relative to the parent, and the local scale to 1.
void ResetTransform(engine::Node& node, bool isWorld);

}   // namespace game
