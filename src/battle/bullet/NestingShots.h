#pragma once

#include "battle/bullet/StraightShots.h"

// Straight shots that fire a pattern of their own. Its shots belong to no group, so they hurt nobody.
namespace game::battle {

// The pattern is on the first child of the shot's first child, and needs the command Automatic.
class NestingShot : public ShotNonPhysics {
protected:
    void SetPatternFiring(bool isFiring);
    void Burst();   // fires the pattern and hides the shot's own sprite
    void RePool() override;
};

// Slows down after ExplodeTimer × 5 ticks, bursts while its speed is between 5 and 2, and then ends.
class ShotExploding : public NestingShot {
public:
    void OnMoved() override;

    int ExplodeTimer = 1;
    int SlowdownRate = 1;
};
AUTHORED_SHAPE(ShotExploding, ExplodeTimer, SlowdownRate)

// Bursts where it collides, instead of hitting.
class ShotParticleExplodeOnHit : public NestingShot {
public:
    void InitialSet() override;
    void OnMoved() override;
    void OnCollisionEnter(const engine::Collision& collision) override;

    bool IgnoreCollisionFilter = false;
    int frameBuffer = 3;   // frames from the collision to its end

private:
    std::optional<int> _framesLeft;
};
AUTHORED_SHAPE(ShotParticleExplodeOnHit, IgnoreCollisionFilter, frameBuffer)

// Fires all the way, or only at its launch.
class ShotEmitPattern : public NestingShot {
public:
    void InitialSet() override;
    void OnPhysics() override;
    void OnMoved() override;

    bool shootOnce = false;

private:
    bool _hasStepped = false;
};
AUTHORED_SHAPE(ShotEmitPattern, shootOnce)

}   // namespace game::battle
