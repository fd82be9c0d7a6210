#pragma once

#include "battle/bullet/ShotBase.h"
#include "battle/bullet/laser/Beam.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"

// Lasers that hold a beam on their skill's first target and hurt it in ticks.
namespace game::battle {

class ShotHoldLaser;
class ShotHoldLaserEffect;

// One beam of a held laser, from a source to a target.
class HeldBeam : public engine::Component {
public:
    void SetData(CombatEntity* target, engine::Node* source);

    engine::Vector3 tipOffset;

protected:
    void Restart();
    bool HasBothEnds() const;
    // Moves the beam to its source and lets it grow. Returns its length.
    float Grow(float speed);

    EntityRef _target;
    engine::Vector2 _trajectory;
    HurtClock _hurtClock;

private:
    engine::Ref<engine::Node> _source;
    // Starts at the world's origin, not at the source, so only a very fast beam looks as if it grew evenly.
    engine::Vector2 _nextMovePoint;
};

// A beam of three sprites. It hurts whatever its Main sprite, whose pivot is at the left, lies across.
class ShotHoldLaserData : public HeldBeam {
public:
    void InitialSet(int index);
    void Animate(const ShotHoldLaser& laser);
    void Movement(ShotHoldLaser& laser);

    engine::Ref<engine::SpriteRenderer> Origin, Main, Tip;

private:
    void Hurt(ShotHoldLaser& laser, const std::vector<engine::CastHit>& hits);

    std::vector<engine::CastHit> _hits;   // of this frame; kept for its storage

    int _index = 0;
    size_t _frame = 0;
    bool _collidered = false;
};
AUTHORED(ShotHoldLaserData, Origin, Main, Tip, tipOffset)

// While its beam touches the first target, OtherAtkCount more beams run from there to the skill's next targets.
class ShotHoldLaser : public ShotBase {
public:
    void InitialSet() override;
    void UpdateLook() override;
    void Move() override;
    void OnMoved() override;

    void Collidered();
    void UnCollidered();

    engine::TemplatePtr Laser;   // one beam, with a ShotHoldLaserData
    std::vector<engine::SpritePtr> OriginImg, MainImg, TipImg;
    float CollisionThickness = 0.5f;                                    // of the first MainImg's height
    float HurtDuration = 0.5f, LaserTotalTime = 5, frameTime = 0.03f;   // seconds
    int OtherAtkCount = 0;

private:
    friend class ShotHoldLaserData;

    bool FindTarget();
    void SetTargets();

    std::vector<engine::Ref<ShotHoldLaserData>> _datas;   // kept for the next launch
    float _tempTime = 0, _currTime = 0;
    bool _isTouching = false;
};
AUTHORED_SHOT(ShotHoldLaser, Laser, OriginImg, MainImg, TipImg, CollisionThickness, HurtDuration, LaserTotalTime,
              frameTime, OtherAtkCount)

// A beam that is one stretched object. It hurts its target and nobody else.
class ShotHoldLaserEffectData : public HeldBeam {
public:
    void InitialSet() { Restart(); }
    void Movement(ShotHoldLaserEffect& laser);

    void OnCreated() override;

    engine::Ref<engine::Node> LaserBody;   // one unit long, and pointing left

private:
    engine::Vector3 _laserBodyScale;
};
AUTHORED(ShotHoldLaserEffectData, LaserBody, tipOffset)

// Stays on one target until it dies, and moves with its bullet group.
class ShotHoldLaserEffect : public ShotBase {
public:
    void InitialSet() override;
    void Move() override;
    void OnMoved() override;

    CombatEntity* SkillTarget();
    void StopAttackAnim() const;

    engine::TemplatePtr Laser;                       // the beam, with a ShotHoldLaserEffectData
    float HurtDuration = 0.5f, LaserTotalTime = 5;   // seconds
    bool Collider = false;                           // the beam starts at its target, and so has no length

private:
    friend class ShotHoldLaserEffectData;

    engine::Ref<ShotHoldLaserEffectData> _laser;
    EntityRef _skillTarget;
    engine::Vector3 _groupOffset;
    float _groupX = 0;   // at the launch
    float _currTime = 0;
};
AUTHORED_SHOT(ShotHoldLaserEffect, Laser, HurtDuration, LaserTotalTime, Collider)

}   // namespace game::battle
