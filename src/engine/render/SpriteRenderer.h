#pragma once

#include "engine/render/Renderer.h"

#include <optional>

namespace engine {

ENUM(MaskUse, None, Inside, Outside)

// Shows a sprite at its object.
class SpriteRenderer : public Renderer {
public:
    SpriteRenderer();
    ~SpriteRenderer() override;

    SpritePtr Sprite;   // may be null
    Color Tint = White;
    float Alpha = 1;
    bool FlipX = false, FlipY = false;
    float Glow = 0;                   // 1 adds light where 0 covers
    MaskUse Masked = MaskUse::None;   // by the SpriteMasks of its layer

    // The drawn size; that of the sprite unless set. A panel keeps its corners, so the width serves as the fill of a
    // bar.
    Vector2 Size() const;
    void SetSize(Vector2 size) { DrawnSize = size; }
    std::optional<Vector2> DrawnSize;
    bool IsTiled = false;   // repeats the sprite over the drawn size instead of stretching it
    Vector2 Scroll;         // the picture moves by this many sprite sizes a second, and wraps around

    engine::Bounds Bounds() const override;
    void Draw(Canvas& canvas) const override;
};
AUTHORED(SpriteRenderer, Sprite, Layer, SortingOrder, Tint, Alpha, FlipX, FlipY, Glow, Masked, DrawnSize, IsTiled,
         Scroll)

// Shows sprites of its sorting layer only inside its shape, or only outside. It affects those whose order number is in
// the range and that opt in.
class SpriteMask : public Component {
public:
    SpritePtr Shape;
    SortingLayer Layer;
    int FirstOrder = -32768, LastOrder = 32767;

    void OnEnabled() override;
    void OnDisabled() override;

    static const std::vector<SpriteMask*>& Active();
};
AUTHORED(SpriteMask, Shape, Layer, FirstOrder, LastOrder)

}   // namespace engine
