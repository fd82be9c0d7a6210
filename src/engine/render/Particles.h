#pragma once

#include "engine/math/Random.h"
#include "engine/render/ParticleValue.h"
#include "engine/render/Renderer.h"

#include <optional>
#include <vector>

namespace engine {

class Collider;

// Many small sprites that fly out of their object: sparks, splashes, coins, smoke. Plays when its object is shown.
// Lengths are in units, times in seconds, angles in degrees counter-clockwise from the object's x axis.
class Particles : public Renderer {
public:
    Particles();
    ~Particles() override;

    static constexpr int Order = 20;   // after the animations that move its object

    SpritePtr Sprite;
    float Duration = 1;   // of one pass
    bool Loop = false;
    float Speed = 1;   // of the whole effect
    bool IsUnscaled = false;
    bool Emits = true;
    bool IsInWorld = false;   // particles don't follow the object once they are emitted

    ParticleValue StartDelay;
    ParticleValue Rate = 10;   // particles a second
    int Burst = 0;             // at once, at the start of each pass
    int MostAtOnce = 200;
    ParticleValue StartLifetime = 1;
    ParticleValue StartSpeed = 1;
    ParticleValue StartSize = 0.3f;
    ParticleValue StartRotation;
    ParticleValue Spin;   // degrees a second
    Vector2 Area;         // the area around the object in which they start
    float Radius = 0;     // they start this far from the object, in the direction in which they fly
    float Direction = 90, Spread = 360;
    float Gravity = 0;                     // downwards
    float Drag = 0;                        // part of the speed lost in a second
    std::vector<Color> Colors = {White};   // each particle takes one of them
    Curve SizeOverLifetime = Curve({{0, 1, 0, 0}, {1, 1, 0, 0}});
    Curve AlphaOverLifetime = Curve({{0, 1, 0, 0}, {0.6f, 1, 0, -2.5f}, {1, 0, -2.5f, 0}});
    std::vector<Color> ColorOverLifetime;   // evenly spaced; multiplies a particle's colour
    float Glow = 0;
    float Stretch = 0;   // above 0: a particle points where it flies, and is this many times as long

    void Play();      // continues where it stopped
    void Stop();      // no new ones; the existing ones live to their end
    void Restart();   // without any particle, from the beginning
    bool IsPlaying() const { return _isPlaying || !_particles.empty(); }
    float Time() const { return _time; }   // of the current pass, without the delay
    int Count() const { return int(_particles.size()); }

    // The trigger colliders that a particle touches now, oldest first.
    std::vector<Collider*> Touched() const;

    void OnEnabled() override { Restart(); }
    void OnAnimate() override;

    engine::Bounds Bounds() const override;
    void Draw(Canvas& canvas) const override;

private:
    struct Particle {
        Vector2 place, speed;
        float angle, spin, size;
        float age, lifetime;
        Color tint;
        Vector2 heading;   // the last direction in which it moved
    };

    void Emit(float seconds);
    void EmitOne(Vector2 worldOffset);   // the offset only counts for particles in the world
    Vector2 LocalPlace(const Particle& particle) const;
    float HeadingOf(const Particle& particle) const;
    float Pick(const ParticleValue& value) { return value.At(Duration > 0 ? _time / Duration : 0, _random.Unit()); }

    std::vector<Particle> _particles;
    bool _isPlaying = false;
    bool _hasBurst = false;   // in this pass
    float _time = 0, _delay = 0, _due = 0;
    std::optional<Vector2> _lastOrigin;   // where the object was in the last frame
    Rng _random = Rng::ForEffects();
};
AUTHORED(Particles, Sprite, Layer, SortingOrder, Duration, Loop, Speed, IsUnscaled, Emits, IsInWorld, StartDelay, Rate,
         Burst, MostAtOnce, StartLifetime, StartSpeed, StartSize, StartRotation, Spin, Area, Radius, Direction, Spread,
         Gravity, Drag, Colors, ColorOverLifetime, SizeOverLifetime, AlphaOverLifetime, Glow, Stretch)

}   // namespace engine
