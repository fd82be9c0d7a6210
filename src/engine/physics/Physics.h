#pragma once

#include "engine/physics/Collider.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace engine {

// One bit for each layer: 1u << Scene::LayerIndex("Enemy").
using LayerBits = uint32_t;
constexpr LayerBits AllLayers = ~0u;

struct CastHit {
    Ref<Collider> Other;   // handling one hit may destroy the collider of the next
    Vector2 Point, Normal;
    float Distance = 0;   // 0 when the cast starts inside
};

// Queries on the active colliders, triggers included, at their current positions.
class Physics {
public:
    static constexpr Vector2 Gravity{0, -9.81f};

    // The layers that this one meets, as content/scenes/Contacts.json lists them.
    static LayerBits LayerMask(int layer);
    // Name the more numerous layer first: its colliders are looked up among those of the second.
    static void SetLayersMeet(int a, int b, bool meet = true);

    // Oldest object first.
    static std::vector<Collider*> CollidersAt(Vector2 point, LayerBits layers = AllLayers);
    static std::vector<Collider*> CollidersIn(const Shape& area, LayerBits layers = AllLayers);

    // Nearest first. The direction need not have length 1, and a negative length counts as its absolute value.
    static std::vector<CastHit> RayCastAll(Vector2 from, Vector2 direction, float length, LayerBits layers = AllLayers);
    static std::vector<CastHit> BoxCastAll(Vector2 from, Vector2 size, float angle, Vector2 direction, float length,
                                           LayerBits layers = AllLayers);
    // For a cast in every frame: it replaces the contents of `hits` and reuses its storage.
    static void BoxCastAll(Vector2 from, Vector2 size, float angle, Vector2 direction, float length, LayerBits layers,
                           std::vector<CastHit>& hits);
    static std::optional<CastHit> BoxCast(Vector2 from, Vector2 size, float angle, Vector2 direction, float length,
                                          LayerBits layers = AllLayers);

    static int ColliderCount();   // active ones
};

}   // namespace engine
