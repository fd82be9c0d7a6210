#include "engine/render/LineRenderer.h"

#include "engine/core/Clock.h"
#include "engine/scene/Node.h"

#include <algorithm>

namespace engine {

void LineRenderer::SetPoint(int index, Vector3 point) {
    if (index >= 0 && index < PointCount()) Points[size_t(index)] = point;
}

Vector2 LineRenderer::Place(Vector3 point) const { return (IsInWorld ? Object().ToLocal(point) : point).Plane(); }

Bounds LineRenderer::Bounds() const {
    if (Points.empty()) return {};
    engine::Bounds bounds{Place(Points[0]), Place(Points[0])};
    for (const Vector3& point : Points) {
        const Vector2 place = Place(point);
        bounds.Min = {std::min(bounds.Min.x, place.x), std::min(bounds.Min.y, place.y)};
        bounds.Max = {std::max(bounds.Max.x, place.x), std::max(bounds.Max.y, place.y)};
    }
    return bounds;
}

void LineRenderer::Draw(Canvas& canvas) const {
    if (Glow > 0) canvas.Glow(Glow);
    const float last = float(PointCount() - 1);
    for (int i = 0; i + 1 < PointCount(); ++i) {
        const Vector2 from = Place(Points[size_t(i)]), to = Place(Points[size_t(i + 1)]);
        const float middle = (float(i) + 0.5f) / last;
        canvas.Line(from.x, -from.y, to.x, -to.y, EndWidth < 0 ? Width : Width + (EndWidth - Width) * middle,
                    Mix(StartColor, EndColor, middle));
    }
}

void LightningBolt::Strike(Vector3 start, Vector3 end, float seconds) {
    _start = start;
    _end = end;
    _left = Duration = seconds;
    Jump();
}

void LightningBolt::Jump() {
    constexpr float betweenJumps = 0.05f;
    _untilJump = betweenJumps;
    _offsets.resize(size_t(std::max(Parts - 1, 0)));
    for (float& offset : _offsets) offset = _random.Range(-1.f, 1.f);
}

void LightningBolt::OnAnimate() {
    Points.clear();
    _left -= Clock::Dt();
    _untilJump -= Clock::Dt();
    if (_left <= 0) return;
    if (_untilJump <= 0) Jump();
    const Vector3 way = _end - _start;
    const Vector3 sideways = way.Plane().Perpendicular().WithZ() * Spread;
    Points.push_back(_start);
    for (size_t i = 0; i < _offsets.size(); ++i)
        Points.push_back(_start + way * (float(i + 1) / float(_offsets.size() + 1)) + sideways * _offsets[i]);
    Points.push_back(_end);
    StartColor.A = EndColor.A = uint8_t(255 * std::min(1.f, 2 * _left / Duration));
}

}   // namespace engine
