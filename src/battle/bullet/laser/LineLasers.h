#pragma once

#include "battle/bullet/ShotBase.h"
#include "battle/bullet/laser/Beam.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"

// Lasers that a FireExpanding keeps on its point. They reach out along its direction until they meet a collider.
namespace game::battle {

// A line laser makes its parts Origin, Main and Tip from its sprites. Its length is an x scale that counts pixels, so
// whatever it stretches must be one pixel wide, with the pivot at the left.
class ShotLaserBase : public ShotBase {
public:
    void InitialSet() override;
    void UpdateLook() override;
    void OnLate() override;
    void OnDisabled() override;

    std::vector<engine::SpritePtr> OriginImg, MainImg, TipImg, BlastImg;   // the blast replaces the tip on contact
    int FrameSkip = 0;
    int HitsPerSecond = 1;             // limits the reports to a ShotCollision
    float CollisionThickness = 0.5f;   // of the first MainImg's height
    float CollisionTipZone = 0.5f;     // of the first BlastImg's width: it stops so far before what it meets
    int AddedMaxDistance = 0;          // units, on top of the screen's size

protected:
    virtual void MakeParts() = 0;
    virtual engine::Node& Stretched() const { return mainGo->Object(); }
    virtual void OnFiringStopped() { Discard(); }
    virtual void movement() = 0;
    virtual void animate();
    void UnAnimate();
    void OnOutBounds() override {}

    engine::SpriteRenderer& MakePart(std::string_view name, engine::Node& parent, const engine::SpritePtr& sprite,
                                     int order) const;
    float Length() const { return Stretched().LocalScale().x; }
    void SetLength(float pixels);
    float ScreenReach() const;   // units
    float TipZone() const;       // pixels
    engine::Vector2 Start() const { return mainGo->Object().Position().Plane(); }
    engine::LayerBits CollidesWith() const;
    std::optional<engine::CastHit> Cast() const;

    // One frame's growth toward the limit, or toward something that lies so many pixels away. The second returns
    // whether the beam touches it.
    void Extend();
    bool ExtendTo(float pixels);
    void sendLaserCollData(const engine::CastHit& hit);
    void SendCollision(const engine::CastHit& hit) const;

    engine::Ref<engine::SpriteRenderer> originGo, mainGo, tipGo;
    BasicAnimation originAnim, tipAnim, blastAnim;
    float ppu = 1;
    float maxDistance = 0;   // pixels

private:
    engine::Subscription _stoppedFiring;
    float _collTiming = 0;
};

#define AUTHORED_LINE_LASER(T, ...)                                                                      \
    AUTHORED_SHOT(T, OriginImg, MainImg, TipImg, BlastImg, FrameSkip, HitsPerSecond, CollisionThickness, \
                  CollisionTipZone, AddedMaxDistance __VA_OPT__(, ) __VA_ARGS__)

// When the firing stops, a continuous laser vanishes and a packet flies off. A packet laser ends at its first contact.
ENUM(LaserExpression, continuous, packet)

// Hurts the first thing in its way, at once and then every hurtDuration.
class ShotLaser : public ShotLaserBase {
public:
    void InitialSet() override;

    LaserExpression expressionType = LaserExpression::continuous;
    float hurtDuration = 0.5f;   // seconds

protected:
    void MakeParts() override;
    void OnFiringStopped() override;
    void UnParent() override;
    void movement() override;
    void animate() override;
    void PlaceTip(bool isTouching);

    HurtClock _hurtClock;

private:
    BasicAnimation _mainAnim;
};
AUTHORED_LINE_LASER(ShotLaser, expressionType, hurtDuration)

// Reaches one unit past its target and hurts everybody on the line. A TurretFollower above it does the aiming.
class ShotLaserFollow : public ShotLaser {
public:
    void SetTarget(CombatEntity* entity, engine::Node* target) override;
    void UpdateLook() override;

protected:
    void movement() override;

private:
    engine::Ref<engine::Node> _target;
    EntityRef _combatEntity;
    bool _isFollowing = false;
    std::optional<int> _deathMs;   // on the clock of the physics steps
};
AUTHORED_LINE_LASER(ShotLaserFollow, expressionType, hurtDuration)

// A fixed row of sprites that a growing mask reveals. It hurts only through the ShotCollision of what it touches.
class ShotLaserMask : public ShotLaserBase {
public:
    engine::SpritePtr MaskingSprite;
    int UniqueMaskId = 0;   // lasers with different ids don't reveal each other
    bool StaggerAnimations = false;
    float MainAdjust = 0, TipAdjust = 0, ChunkAdjust = 0;   // units
    float MainMaskYScale = 1, TipMaskYScale = 1;

protected:
    void MakeParts() override;
    engine::Node& Stretched() const override { return *_mainMask; }
    void movement() override;
    void animate() override;

private:
    void MakeChunks(int order);
    engine::Node& MakeMask(std::string_view name, engine::Node& parent, int firstOrder, int lastOrder) const;

    std::vector<BasicAnimation> _mainAnims;
    engine::Ref<engine::Node> _mainMask;
};
AUTHORED_LINE_LASER(ShotLaserMask, MaskingSprite, UniqueMaskId, StaggerAnimations, MainAdjust, TipAdjust, ChunkAdjust,
                    MainMaskYScale, TipMaskYScale)

// What is left of a packet laser: it flies on along the beam until it has left the screen, and hurts nobody.
class ShotLaserPacket : public ShotBase {
public:
    // Takes over the laser's look and speed, and puts the object under a carrier named "Packet".
    void Launch(const ShotLaser& laser);
    void Move() override;

protected:
    void OnOutBounds() override;
    void RePool() override;

private:
    std::vector<engine::SpritePtr> _originImg, _mainImg, _tipImg;
    BasicAnimation _originAnim, _mainAnim, _tipAnim;
    engine::Ref<engine::Node> _packet;
    int _frameSkip = 0;
};

}   // namespace game::battle
