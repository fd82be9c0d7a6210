#pragma once

#include "battle/bullet/BulletTools.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

// Explosions, and the small things that decorate shots.
namespace game::battle {

namespace CollisionFilter {
bool collisionAccepted(int layer, const std::vector<std::string>& layerNames);
// Shows the explosion of that name, unless the name is empty. A rotation of 0 keeps the template's.
void setExplosion(std::string_view type, bool parentExplosion, engine::Node* parent, engine::Vector2 position,
                  float rotation, const engine::Node& sender);
}   // namespace CollisionFilter

// Plays its frames once and returns to the pool of GlobalShotManager.
class Explosion : public engine::Component {
public:
    void OnEnabled() override;
    void OnFrame() override;

    std::vector<engine::SpritePtr> Frames;
    int FrameSkip = 0;
    bool FlickerSkipFrames = false;
    std::string SoundFX;
    float Attenuation = 0.99f;   // the sound's volume
    bool PreventRePool = false;

private:
    BasicAnimation _anim;
};
AUTHORED(Explosion, Frames, FrameSkip, FlickerSkipFrames, SoundFX, Attenuation, PreventRePool)

// A flame that jumps from blastNeutral to blastOffset for a moment whenever `trigger` is set.
class BlastAnimBase : public engine::Component {
public:
    void OnFirst() override;
    void OnFrame() override;

    std::vector<engine::SpritePtr> Frames;
    bool trigger = false;
    int frameSkip = 2;
    bool blastOnYAxis = false;
    float blastNeutral = 0, blastOffset = 0;

private:
    BasicAnimation _anim;
    int _blastCounter = 0;
};
AUTHORED(BlastAnimBase, Frames, trigger, frameSkip, blastOnYAxis, blastNeutral, blastOffset)

// Spins its object.
class BulletRotationSelt : public engine::Component {
public:
    void OnFrame() override;

    float RotationSpeed = 1;   // degrees a second
};
AUTHORED(BulletRotationSelt, RotationSpeed)

// Grows its object to full size each time it is shown.
class ScaleChange : public engine::Component {
public:
    void OnEnabled() override;

    engine::Vector3 InitScale{0.1f, 0.1f, 1};
    float Duration = 1;
};
AUTHORED(ScaleChange, InitScale, Duration)

// The hit points that a ShotCollisionDamage loses when it collides with this object.
class DamagerBody : public engine::Component {
public:
    float DMG() const { return DamagePerHit; }

    float DamagePerHit = 0;
};
AUTHORED(DamagerBody, DamagePerHit)

}   // namespace game::battle
