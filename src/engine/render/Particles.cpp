#include "engine/render/Particles.h"

#include "engine/core/Clock.h"
#include "engine/math/Rotation.h"
#include "engine/scene/Node.h"

#include <algorithm>
#include <cmath>

namespace engine {

void Particles::Play() { _isPlaying = true; }
void Particles::Stop() { _isPlaying = false; }

void Particles::Restart() {
    _particles.clear();
    _time = _due = 0;
    _delay = StartDelay.At(0, _random.Unit());
    _isPlaying = true;
    if (_delay <= 0) Emit(0);
}

void Particles::OnAnimate() {
    float seconds = (IsUnscaled ? Clock::UnscaledDt() : Clock::Dt()) * Speed;
    for (Particle& particle : _particles) {
        particle.age += seconds;
        particle.speed += Gravity * seconds;
        particle.speed *= std::max(0.f, 1 - Drag * seconds);
        particle.place += particle.speed * seconds;
        particle.angle += particle.spin * seconds;
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    if (!_isPlaying) return;
    if (_delay > 0) {
        _delay -= seconds;
        if (_delay > 0) return;
        seconds = -_delay;
    }
    Emit(seconds);
}

void Particles::Emit(float seconds) {
    if (_time == 0 && Emits)
        for (int i = 0; i < Burst; ++i) EmitOne();
    _time += seconds;
    if (Emits) _due += Pick(Rate) * seconds;
    for (; _due >= 1; --_due) EmitOne();
    if (_time < Duration) return;
    _time = 0;
    _isPlaying = Loop;
}

void Particles::EmitOne() {
    if (int(_particles.size()) >= MostAtOnce) return;
    const float direction = Direction + _random.Range(-Spread / 2, Spread / 2);
    Particle particle{{_random.Range(-Area.x / 2, Area.x / 2), _random.Range(-Area.y / 2, Area.y / 2)},
                      DirectionOf(direction) * Pick(StartSpeed),
                      Pick(StartRotation),
                      Pick(Spin),
                      Pick(StartSize),
                      0,
                      Pick(StartLifetime),
                      Colors.empty() ? kWhite : Colors[size_t(_random.Range(0, int(Colors.size())))],
                      DirectionOf(direction)};
    particle.place += particle.heading * Radius;
    if (IsInWorld) particle.place = Object().ToWorld(particle.place.WithZ()).Plane();
    _particles.push_back(particle);
}

Bounds Particles::Bounds() const {
    engine::Bounds bounds;
    for (const Particle& particle : _particles) {
        const Vector2 place = IsInWorld ? Object().ToLocal(particle.place.WithZ()).Plane() : particle.place;
        bounds.Min = {std::min(bounds.Min.x, place.x - particle.size), std::min(bounds.Min.y, place.y - particle.size)};
        bounds.Max = {std::max(bounds.Max.x, place.x + particle.size), std::max(bounds.Max.y, place.y + particle.size)};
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
        const Vector2 place = IsInWorld ? Object().ToLocal(particle.place.WithZ()).Plane() : particle.place;
        const Canvas::Scope scope(canvas);
        canvas.Move(place.x, -place.y);
        canvas.Turn(-particle.angle);
        canvas.Scale(size, size);
        canvas.Fade(alpha);
        if (particle.tint != kWhite) canvas.Tint(particle.tint);
        Sprite->Draw(canvas, ToCanvas(Sprite->Bounds()));
    }
}

}   // namespace engine
