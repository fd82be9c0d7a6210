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
    static constexpr ComponentRole Role = ComponentRole::Renderer;

    SortingLayer Layer;
    int SortingOrder = 0;

    // Where it is drawn around its object's origin, with y up.
    virtual engine::Bounds Bounds() const = 0;
    // With the canvas at the object's origin, y down, one unit of the object being one unit.
    virtual void Draw(Canvas& canvas) const = 0;

    // A renderer may stand for the objects at and below another node. They are then drawn as one unit in its place in
    // the order, with the look that its Draw sets on the canvas, and not at all while it is disabled.
    virtual const Node* Parts() const { return nullptr; }

    // This renderer's own; created on first use. Only the first one changes the look.
    Material& MaterialAt(int index = 0);
    const std::vector<Material>& Materials() const { return _materials; }

private:
    std::vector<Material> _materials;
};

// What is drawn at bounds with y up, on a canvas with y down.
inline Rect ToCanvas(const Bounds& bounds) {
    return {bounds.Min.x, -bounds.Max.y, bounds.Max.x - bounds.Min.x, bounds.Max.y - bounds.Min.y};
}

// Draws everything below its object as one unit, with its own position in the drawing order.
class SortingGroup : public Component {
public:
    static constexpr ComponentRole Role = ComponentRole::SortingGroup;

    SortingLayer Layer;
    int SortingOrder = 0;
    bool SortsByY = false;   // among groups of equal order and depth, the lower one is drawn in front
    float Alpha = 1;
    Color Tint = White;
};
AUTHORED(SortingGroup, Layer, SortingOrder, SortsByY, Alpha, Tint)

}   // namespace engine
