#pragma once

#include "engine/scene/Node.h"

namespace engine {

// Visits what `Node::AllBelow` would return, without building the list. The visitor must not add or move objects.
template <class T, class Visit>
void ForEachBelow(const Node& node, const Visit& visit, bool withHidden = false) {
    node.ForEach<T>(visit);
    for (const Node& child : node.Children())
        if (!child.IsDoomed() && (withHidden || child.Shown())) ForEachBelow<T>(child, visit, withHidden);
}

}   // namespace engine
