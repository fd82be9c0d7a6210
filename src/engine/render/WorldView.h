#pragma once

#include "engine/draw/Canvas.h"

namespace engine {

class Camera;
class Node;

// Draws the shown objects of the world as the shown cameras see them; nothing without one.
void DrawWorld(Canvas& canvas);
void DrawWorld(Canvas& canvas, const Camera& camera, float width, float height);

// Draws one object and its descendants for a host. The canvas's origin is that of the object's parent, y down, one unit
// being one unit of the canvas. A hosted object is not drawn in the world.
void DrawHosted(Canvas& canvas, const Node& object);

}   // namespace engine
