#include "engine/render/Particles.h"

#include "engine/core/Clock.h"
#include "engine/core/collection/StableSort.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Node.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

Particles::Particles() = default;
Particles::~Particles() = default;

void Particles::Play() { _isPlaying = true; }
void Particles::Stop() { _isPlaying = false; }

void Particles::Restart() {
    _particles.clear();
    // Room for all at once, rather than growing frame after frame.
    const float most = float(Burst) + Rate.At(0, 1) * StartLifetime.At(0, 1) + 2;
    _particles.reserve(size_t(std::min(std::max(most, 0.f), float(MostAtOnce))));
    _time = _due = 0;
    _hasBurst = false;
    _delay = StartDelay.At(0, _random.Unit());
    _isPlaying = true;
    if (_delay <= 0) Emit(0);
    _lastOrigin.reset();   // the object may still be moved to where it starts
}

void Particles::OnAnimate() {
    float seconds = Clock::AnimationDt(IsUnscaled) * Speed;
    for (Particle& particle : _particles) {
        particle.age += seconds;
        particle.speed.y -= Gravity * seconds;
        particle.speed *= std::max(0.f, 1 - Drag * seconds);
        particle.place += particle.speed * seconds;
        if (particle.speed.x != 0 || particle.speed.y != 0) particle.heading = particle.speed;
        particle.angle += particle.spin * seconds;
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    if (!_isPlaying) return _lastOrigin.reset();
    if (_delay > 0) {
        _delay -= seconds;
        if (_delay > 0) return;
        seconds = -_delay;
    }
    Emit(seconds);
}

void Particles::Emit(float seconds) {
    if (!std::exchange(_hasBurst, true) && Emits)
        for (int i = 0; i < std::min(Burst, MostAtOnce); ++i) EmitOne({});
    _time += seconds;
    if (Emits) _due += Pick(Rate) * seconds;

    // Those of one frame are spread along the way of the object, or a slow frame would tear a trail into dots.
    Vector2 way;
    if (IsInWorld) {
        const Vector2 origin = Object().Position().Plane();
        way = origin - std::exchange(_lastOrigin, origin).value_or(origin);
    }
    const int count = std::min(ToInt(_due), MostAtOnce);
    for (int i = 1; i <= count; ++i) EmitOne(way * (float(i) / float(count) - 1));
    _due -= std::trunc(_due);

    if (_time < Duration) return;
    _time = 0;
    _hasBurst = false;
    _isPlaying = Loop;
}

void Particles::EmitOne(Vector2 worldOffset) {
    if (int(_particles.size()) >= MostAtOnce) return;
    const float direction = Direction + _random.Range(-Spread / 2, Spread / 2);
    Particle particle{{_random.Range(-Area.x / 2, Area.x / 2), _random.Range(-Area.y / 2, Area.y / 2)},
                      DirectionOf(direction) * Pick(StartSpeed),
                      Pick(StartRotation),
                      Pick(Spin),
                      Pick(StartSize),
                      0,
                      Pick(StartLifetime),
                      Colors.empty() ? White : Colors[size_t(_random.Range(0, int(Colors.size())))],
                      DirectionOf(direction)};
    particle.place += particle.heading * Radius;
    if (IsInWorld) particle.place = Object().ToWorld(particle.place.WithZ()).Plane() + worldOffset;
    _particles.push_back(particle);
}

Vector2 Particles::LocalPlace(const Particle& particle) const {
    return IsInWorld ? Object().ToLocal(particle.place.WithZ()).Plane() : particle.place;
}

float Particles::HeadingOf(const Particle& particle) const {
    if (!IsInWorld) return AngleOf(particle.heading);
    return AngleTo(LocalPlace(particle), Object().ToLocal((particle.place + particle.heading).WithZ()).Plane());
}

std::vector<Collider*> Particles::Touched() const {
    std::vector<Collider*> touched;
    const float scale = std::abs(Object().WorldScale().x);
    for (const Particle& particle : _particles) {
        const Vector2 place = IsInWorld ? particle.place : Object().ToWorld(particle.place.WithZ()).Plane();
        const float size = particle.size * SizeOverLifetime.Evaluate(particle.age / particle.lifetime) * scale;
        for (Collider* collider : Physics::CollidersIn(Shape::Circle(place, size / 2)))
            if (collider->IsTrigger && std::ranges::find(touched, collider) == touched.end())
                touched.push_back(collider);
    }
    StableSortBy(touched, [](const Collider* collider) { return collider->Object().Age(); });
    return touched;
}

Bounds Particles::Bounds() const {
    engine::Bounds bounds;
    for (const Particle& particle : _particles) {
        const Vector2 place = LocalPlace(particle);
        const float reach = particle.size * std::max(Stretch, 1.f);
        bounds.Min = {std::min(bounds.Min.x, place.x - reach), std::min(bounds.Min.y, place.y - reach)};
        bounds.Max = {std::max(bounds.Max.x, place.x + reach), std::max(bounds.Max.y, place.y + reach)};
    }
    return bounds;
}

void Particles::Draw(Canvas& canvas) const {
    if (!Sprite) return;
    if (Glow > 0) canvas.Glow(Glow);
    const Vector2 usual = Sprite->Size();
    const float longest = std::max(usual.x, usual.y);
    for (const Particle& particle : _particles) {
        const float life = particle.age / particle.lifetime;
        const float size = particle.size * SizeOverLifetime.Evaluate(life) / longest;
        const float alpha = AlphaOverLifetime.Evaluate(life);
        if (size <= 0 || alpha <= 0) continue;
        const Vector2 place = LocalPlace(particle);
        const Canvas::Scope scope(canvas);
        canvas.Move(place.x, -place.y);
        canvas.Turn(-particle.angle - (Stretch > 0 ? HeadingOf(particle) : 0));
        canvas.Scale(Stretch > 0 ? size * Stretch : size, size);
        canvas.Fade(alpha);
        if (particle.tint != White) canvas.Tint(particle.tint);
        if (!ColorOverLifetime.empty())
            canvas.Tint(MixAlong(ColorOverLifetime, life * float(ColorOverLifetime.size() - 1)));
        Sprite->Draw(canvas, ToCanvas(Sprite->Bounds()));
    }
}

}   // namespace engine
