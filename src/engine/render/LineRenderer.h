#pragma once

#include "engine/math/Random.h"
#include "engine/render/Renderer.h"

#include <vector>

namespace engine {

// A line through points, below its object or in the world.
class LineRenderer : public Renderer {
public:
    std::vector<Vector3> Points;
    float Width = 0.1f, EndWidth = -1;   // less than 0: the same to the end
    Color StartColor = White, EndColor = White;
    float Glow = 0;
    bool IsInWorld = true;

    int PointCount() const { return int(Points.size()); }
    void SetPointCount(int count) { Points.resize(size_t(std::max(count, 0))); }
    void SetPoint(int index, Vector3 point);   // an index that doesn't exist is ignored

    engine::Bounds Bounds() const override;
    void Draw(Canvas& canvas) const override;

private:
    Vector2 Place(Vector3 point) const;
};
AUTHORED(LineRenderer, Layer, SortingOrder, Points, Width, EndWidth, StartColor, EndColor, Glow, IsInWorld)

// A flash of lightning that jumps about between two points and fades within its duration.
class LightningBolt : public LineRenderer {
public:
    static constexpr int Order = 20;

    float Duration = 0.3f;
    float Spread = 0.15f;   // sideways, as a part of the length
    int Parts = 12;

    void Strike(Vector3 start, Vector3 end, float seconds);

    void OnAnimate() override;

private:
    void Jump();

    Vector3 _start, _end;
    float _left = 0, _untilJump = 0;
    std::vector<float> _offsets;
    Rng _random = Rng::ForEffects();
};
AUTHORED(LightningBolt, Layer, SortingOrder, Width, EndWidth, StartColor, EndColor, Glow, Duration, Spread, Parts)

}   // namespace engine
