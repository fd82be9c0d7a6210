#pragma once

#include "battle/bullet/ShotBase.h"

#include <string>
#include <vector>

// The classes between ShotBase and the shapes. Each adds one thing that a template can switch on.
namespace game::battle {

// With ColliderFlux, its collider is on only near the static collision object of GlobalShotManager.
class ShotCollFlux : public ShotBase {
public:
    void InitialSet() override;
    void UpdateLook() override;

    bool ColliderFlux = false;

protected:
    engine::Collider* coll = nullptr;   // of its own object; may be null
};

// Shows an explosion where it collides with a solid collider on one of the listed layers.
class ShotBullet : public ShotCollFlux {
public:
    void UpdateLook() override;
    void OnLate() override;
    void OnCollisionEnter(const engine::Collision& collision) override;

    std::vector<std::string> CollisionList;
    std::string Explosion;
    bool ParentExplosion = false, ExplosionRotation = false;

protected:
    engine::Vector2 lastPosition, newPosition;   // before and after this frame's move
    engine::Vector2 Direction;                   // the signs of that move
};

// Shows its frames in turn.
class ShotBaseAnimatable : public ShotBullet {
public:
    void InitialSet() override;
    void UpdateLook() override;

    std::vector<engine::SpritePtr> Frames;
    int FrameSkip = 0;
    bool RandomStartFrame = false;

private:
    BasicAnimation _anim;
};

// Pulses between two sizes, in steps of 0.1.
class ShotBaseScalable : public ShotBaseAnimatable {
public:
    void InitialSet() override;
    void UpdateLook() override;

    bool EnableScaling = false;
    int ScaleSpeed = 12;   // 1 to 15
    float XFrom = 0.9f, XTo = 1.1f, YFrom = 0.9f, YTo = 1.1f;

private:
    struct Pulse {
        float Step(float from, float to);

        int Tenths = 0;
        bool IsForward = false;   // toward `to`
    };

    Pulse _scaleX, _scaleY;
    int _counter = 0;
};

ENUM(RotationDir, counter, clockwise, random, directional)

// Spins.
class ShotBaseRotatable : public ShotBaseScalable {
public:
    void InitialSet() override;
    void UpdateLook() override;

    bool RandomStartRotation = false;
    float rotationSpeed = 0, rotationSpeedRange = 0;   // degrees a tick
    RotationDir RotationDirection = RotationDir::counter;

private:
    float _rotation = 0;
    Timer _rotationTimer;
};

// Runs through its colours and back, and fades. It ends when it has faded away.
class ShotBaseColorizable : public ShotBaseRotatable {
public:
    void InitialSet() override;
    void UpdateLook() override;

    std::vector<engine::Color> ColorShift;
    int colorShiftSpeed = 0;   // eighths of a colour a second
    bool steppedShift = false, randomStartColor = false;
    float Opacity = 1;
    int DissipateDelay = 0;   // ticks; 0 never fades
    int DissipateSpeed = 0;   // eighths a second

private:
    void ShiftColor();
    void Dissipate();

    int _shiftIndex = 0, _shiftDir = 1;
    float _shiftAccumulator = 0, _dissipateAccumulator = 0;
    Timer _dissipateTimer;
};

// AUTHORED for classes derived from ShotCollFlux, ShotBaseAnimatable and ShotBaseColorizable.
#define AUTHORED_FLUX_SHOT(T, ...) AUTHORED_SHOT(T, ColliderFlux __VA_OPT__(, ) __VA_ARGS__)
#define AUTHORED_ANIMATED_SHOT(T, ...)                                                                     \
    AUTHORED_FLUX_SHOT(T, CollisionList, Explosion, ParentExplosion, ExplosionRotation, Frames, FrameSkip, \
                       RandomStartFrame __VA_OPT__(, ) __VA_ARGS__)
#define AUTHORED_SHAPE(T, ...)                                                                                       \
    AUTHORED_ANIMATED_SHOT(T, EnableScaling, ScaleSpeed, XFrom, XTo, YFrom, YTo, RandomStartRotation, rotationSpeed, \
                           rotationSpeedRange, RotationDirection, ColorShift, colorShiftSpeed, steppedShift,         \
                           randomStartColor, Opacity, DissipateDelay, DissipateSpeed __VA_OPT__(, ) __VA_ARGS__)

}   // namespace game::battle
