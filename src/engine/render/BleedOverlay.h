#pragma once

#include "engine/render/SpriteRenderer.h"

namespace engine {

// Covers the view with blood when the player is hurt. All overlays share the amount, which fades by itself, and the
// minimum strength, which returns to 0 once the amount has faded.
class BleedOverlay : public SpriteRenderer {
public:
    static float Amount();   // 0 and up
    static void SetAmount(float amount);
    static float Minimum();
    static void SetMinimum(float minimum);
    static float Strength();

    float LeastAlpha = 0, MostAlpha = 1;   // at strength 0 and 1
    float UpdateSpeed = 8;                 // how fast the look follows
    float FadePerSecond = 0.2f;            // lost by the amount
    float FadePartPerSecond = 0.8f;        // the same, as a part of what is left

    void OnEnabled() override { Alpha = LeastAlpha; }
    void OnAnimate() override;
};
AUTHORED(BleedOverlay, Layer, SortingOrder, Sprite, Tint, LeastAlpha, MostAlpha, UpdateSpeed, FadePerSecond,
         FadePartPerSecond)

}   // namespace engine
