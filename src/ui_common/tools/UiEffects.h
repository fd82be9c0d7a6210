#pragma once

#include "engine/math/Vector.h"

#include <string_view>

namespace engine {
class Graph;
class Node;
}   // namespace engine

namespace game::CommonTools {

// Shows an effect, such as "Main/Effects/City/Trail", in a `<graph>` of a window, replacing the previous one unless it
// is the same. One world unit is one UI unit, so effects made for the world need a scale of about 100; a scale of 0
// keeps theirs. Logs and returns null if there is no such asset.
engine::Node* CreatEffect(engine::Graph& holder, std::string_view path, engine::Vector3 scale,
                          bool isIgnoreTimescale = false);

// Lets the shown particles below the children of `root` run while the game is paused. Its own are left alone.
void IgnoreTimeScale(engine::Node& root);

}   // namespace game::CommonTools
