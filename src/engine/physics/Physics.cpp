/*
 * Answers queries by going through the active colliders one by one, without the grid, and taking
 * each one's world shape at that moment. The point and area queries share one filter, which gets
 * its test as a callback. The casts all end in the overload that fills a caller's list, where a
 * ray is a box without size.
 */
#include "engine/physics/Physics.h"

#include "engine/core/PerRun.h"
#include "engine/core/collection/StableSort.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/scene/Node.h"

namespace engine {
namespace {

// The conversion to unsigned keeps the shift between 0 and 31 even for a negative layer: -1 counts
// as 31, and 33 as 1.
bool IsOn(const Collider& collider, LayerBits layers) {
    return layers >> (unsigned(collider.Object().Layer()) % PhysicsWorld::LayerCount) & 1;
}

template <class Test>
std::vector<Collider*> Select(LayerBits layers, Test test) {
    std::vector<Collider*> found;
    for (Collider* collider : PhysicsWorld::Get().Colliders())
        if (IsOn(*collider, layers) && test(collider->WorldShape())) found.push_back(collider);
    // The world's list doesn't keep its order, because a removal moves the last collider into the
    // gap.
    StableSortBy(found, [](const Collider* collider) { return collider->Object().Age(); });
    return found;
}

}   // namespace

LayerBits Physics::LayerMask(int layer) { return PhysicsWorld::Get().LayerMask(layer); }
void Physics::SetLayersMeet(int a, int b, bool meet) { PhysicsWorld::Get().SetLayersMeet(a, b, meet); }

std::vector<Collider*> Physics::CollidersAt(Vector2 point, LayerBits layers) {
    return Select(layers, [&](const Shape& shape) { return shape.Contains(point); });
}

std::vector<Collider*> Physics::CollidersIn(const Shape& area, LayerBits layers) {
    return Select(layers, [&](const Shape& shape) { return Overlap(area, shape); });
}

std::vector<CastHit> Physics::RayCastAll(Vector2 from, Vector2 direction, float length, LayerBits layers) {
    // Sweep accepts a box without size, since it rejects only empty targets.
    return BoxCastAll(from, {}, 0, direction, length, layers);
}

std::vector<CastHit> Physics::BoxCastAll(Vector2 from, Vector2 size, float angle, Vector2 direction, float length,
                                         LayerBits layers) {
    std::vector<CastHit> hits;
    BoxCastAll(from, size, angle, direction, length, layers, hits);
    return hits;
}

void Physics::BoxCastAll(Vector2 from, Vector2 size, float angle, Vector2 direction, float length, LayerBits layers,
                         std::vector<CastHit>& hits) {
    const auto order = [](const CastHit& hit) { return std::pair(hit.Distance, hit.Other->Object().Age()); };
    const Shape box = Shape::Box(from, size, angle);
    // Sweep measures in lengths of the direction: without this, (0, 2) with a length of 3 would
    // reach 6 units.
    direction = direction.Normalized();
    length = direction == Vector2{} ? 0 : std::abs(length);
    hits.clear();
    for (Collider* collider : PhysicsWorld::Get().Colliders()) {
        if (!IsOn(*collider, layers)) continue;
        const Shape target = collider->WorldShape();
        const std::optional<float> distance = Sweep(box, direction, length, target);
        if (!distance) continue;
        Shape moved = box;
        moved.Center += direction * *distance;
        const Penetration touch = Penetrate(moved, target);
        // At distance 0 the box may already be deep inside the target, where the way out can point
        // anywhere. The hit then faces back along the cast, at the target's point nearest to the
        // start.
        const CastHit hit = *distance > 0 ? CastHit{collider, touch.Point, touch.Normal, *distance}
                                          : CastHit{collider, target.ClosestPoint(from), -direction, 0};
        // The upper bound puts a hit behind those with the same distance and age, so colliders of
        // one object keep their order.
        hits.insert(std::ranges::upper_bound(hits, order(hit), {}, order), hit);   // a stable sort would allocate
    }
}

std::optional<CastHit> Physics::BoxCast(Vector2 from, Vector2 size, float angle, Vector2 direction, float length,
                                        LayerBits layers) {
    static PerRun<std::vector<CastHit>> hits;   // lasers cast in every frame
    BoxCastAll(from, size, angle, direction, length, layers, *hits);
    // The hit is copied out, because the next cast overwrites the shared list.
    return hits->empty() ? std::nullopt : std::optional(hits->front());
}

int Physics::ColliderCount() { return int(PhysicsWorld::Get().Colliders().size()); }

}   // namespace engine
