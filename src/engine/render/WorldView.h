#pragma once

#include "engine/draw/Canvas.h"

namespace engine {

class Camera;
class Node;

// Draws the shown objects of the world as the shown cameras see them; nothing without one.
void DrawWorld(Canvas& canvas);
void DrawWorld(Canvas& canvas, const Camera& camera, float width, float height);

// Draws one object with all below it, for those who host it: the canvas stands at the origin of the object's parent,
// y down, one unit being one unit of the canvas. A hosted object is left out of the world.
void DrawHosted(Canvas& canvas, const Node& object);

}   // namespace engine
