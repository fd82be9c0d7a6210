#pragma once

#include "battle/bullet/ShotLayers.h"

// Lasers that stay where they were fired and hit through their own trigger collider.
namespace game::battle {

// Sweeps once from one angle to another. The opponent's angles are turned by 180 degrees.
class ShotHoldBigLaser : public ShotBase {
public:
    void InitialSet() override;
    void Move() override;

    float LaserStartAngle = 45, LaserEndAngle = 135;
    float DurationAnglePerFrame = 1;

private:
    float _angle = 0, _endAngle = 0;
};
AUTHORED_SHOT(ShotHoldBigLaser, LaserStartAngle, LaserEndAngle, DurationAnglePerFrame)

// Grows to its length, then turns for RotateTime. It has a box collider, and the children Laser_Front, Laser_Mid and
// Laser_Back with a centred sprite each.
class ShotRotateLaser : public ShotBaseColorizable {
public:
    static constexpr float OffsetX = 0.1f;

    void InitialSet() override;
    void Move() override;

    float IncreaseSpeed = 0.1f, TargetLength = 5;   // of the middle sprite
    float RotateSpeed = 30;                         // degrees a second
    float RotateTime = 4;

protected:
    void OnOutBounds() override;

private:
    bool FindParts();
    void SetLength(float length);

    engine::Ref<engine::SpriteRenderer> _midRenderer, _endRenderer;
    float _frontSizeX = 0, _fullLength = 0;
    float _lifeTime = 0;
};
AUTHORED_SHAPE(ShotRotateLaser, IncreaseSpeed, TargetLength, RotateSpeed, RotateTime)

// An area at the shooter that is invisible and harmless until DelayTime has passed.
class ShotLaserSelf : public ShotBaseColorizable {
public:
    void InitialSet() override;
    void Move() override;
    void SetVisible(bool isVisible);

    float DelayTime = 1;

private:
    float _timer = 0;
    bool _isShowed = false;
};
AUTHORED_SHAPE(ShotLaserSelf, DelayTime)

}   // namespace game::battle
