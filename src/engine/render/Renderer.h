#pragma once

#include "engine/render/Material.h"
#include "engine/render/SortingLayer.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Node.h"

#include <vector>

namespace engine {

// Base of everything that draws a scene object: by sorting layer, then order number, then distance to the camera, then
// age. Switched off like any component.
class Renderer : public Component {
public:
    SortingLayer Layer;
    int SortingOrder = 0;

    // Where it is drawn around its object's origin, with y up.
    virtual engine::Bounds Bounds() const = 0;
    // With the canvas at the object's origin, y down, one unit of the object being one unit.
    virtual void Draw(Canvas& canvas) const = 0;

    // This renderer's own.
    Material& MaterialAt(int index = 0);
    const std::vector<Material>& Materials() const { return _materials; }

private:
    std::vector<Material> _materials;
};

// What is drawn at bounds with y up, on a canvas with y down.
inline Rect ToCanvas(const Bounds& bounds) {
    return {bounds.Min.x, -bounds.Max.y, bounds.Max.x - bounds.Min.x, bounds.Max.y - bounds.Min.y};
}

// Draws everything below its object as one unit, which has a place of its own in the order.
class SortingGroup : public Component {
public:
    SortingLayer Layer;
    int SortingOrder = 0;
};
AUTHORED(SortingGroup, Layer, SortingOrder)

}   // namespace engine
