#pragma once

#include "battle/bullet/StraightShots.h"

// Shots with a special hit or end.
namespace game::battle {

// A straight shot that hits harder the longer it has flown.
class GradualBullet : public ShotLinearNonPhysics {
public:
    void InitialSet() override;
    void OnMoved() override;
    void OnHit(engine::Node& other, engine::Vector2 position, float dmgAddition) override;

    int DmgChangeSpeed = 0;   // 10000 adds 100% a second

private:
    float _timer = 0;
};
AUTHORED_SHAPE(GradualBullet, DmgChangeSpeed)

// A pirate's trap. It flies in an arc, and then waits for a monster to set off the skill SkillID.
class TrapBullet : public ShotCollFlux {
public:
    void InitialSet() override;
    void Move() override;
    void OnTriggerEnter(engine::Collider& other) override;

    int SkillID = 0;
    int TargetPosition = 0;   // a placement area of the map; without one it lands where the skill's target stood
    float ParabolicSpeed = 6;
    float ThrowTime = 0;   // if above 0, every throw takes this many seconds instead

private:
    void ChooseLandingPoint();
    void Land();

    engine::Vector3 _startPos, _targetPos;
    float _deltaTime = 0;
    float _lastDistance = 0, _halfDistance = 0;
    bool _isFlying = false, _isHurt = false;
};
AUTHORED_FLUX_SHOT(TrapBullet, SkillID, TargetPosition, ParabolicSpeed, ThrowTime)

// Flies straight through everybody, and casts the skill SkillID where it leaves the screen.
class ShootAesorb : public ShotCollFlux {
public:
    void Move() override;
    void OnTriggerEnter(engine::Collider& other) override;

    int SkillID = 0;
};
AUTHORED_FLUX_SHOT(ShootAesorb, SkillID)

}   // namespace game::battle
