#pragma once

#include "engine/core/Callback.h"
#include "engine/math/Vector.h"
#include "engine/scene/Component.h"

#include <vector>

namespace engine {

struct FoundPath {
    std::vector<Vector3> Points;
    bool HasError = false;
};

// Finds paths. They are straight lines, since nothing on a board blocks the way.
class PathFinder : public Component {
public:
    // Nothing in the game asks for a path yet. Calls back in the next frame. A new request replaces one that is still
    // open.
    void Path(Vector3 from, Vector3 to, Callback<void(const FoundPath&)> done);

private:
    Life _request;
};

// Marks an object that gives way to others. It has no effect and only exists to be disabled.
class PathAvoidance : public Component {};

}   // namespace engine
