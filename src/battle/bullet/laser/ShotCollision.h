#pragma once

#include "engine/draw/Color.h"
#include "engine/math/Vector.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

// Components for objects that line lasers and solid shots can hit.
namespace game::battle {

class NewBulletGroup;

// What a line laser tells the object that it touches.
struct CollisionArgs {
    engine::Node& HitObject;
    engine::Vector2 point;
    NewBulletGroup* BulletGroup = nullptr;
};

// Turns a laser's report into a hit of its skill, and shows explosions.
class ShotCollision : public engine::Component {
public:
    virtual void OnLaserCollision(const CollisionArgs& args);
    void OnCollisionEnter(const engine::Collision& collision) override;

    // The layers that give explosions. A collision is tested with the shot's layer, a laser with this object's own.
    std::vector<std::string> CollisionList;
    std::string LaserExplosion, BulletExplosion;
    bool ParentExplosion = true;

protected:
    bool Accepts(const engine::Node& object, engine::Vector2 point) const;
    void Explode(std::string_view name, engine::Vector2 point);
};
AUTHORED(ShotCollision, CollisionList, LaserExplosion, BulletExplosion, ParentExplosion)

// An object with hit points of its own. Only a collision with a DamagerBody takes any; a laser makes it flicker.
class ShotCollisionDamage : public ShotCollision {
public:
    void OnLaserCollision(const CollisionArgs& args) override;
    void OnCollisionEnter(const engine::Collision& collision) override;
    void OnFirst() override;

    void setDamage(float damage);   // destroys the object when no hit points are left
    engine::Task<> setFlicker();

    std::string DeathExplosion;
    float HP = 10;
    float FinalExplodeFactor = 2;   // the death explosion's scale
    bool DamageFlicker = false;
    int FlickerDuration = 6;   // it shows DamageColor this often, in every second frame
    engine::Color DamageColor = engine::White;

private:
    engine::Color _normalColor = engine::White;
};
AUTHORED(ShotCollisionDamage, CollisionList, LaserExplosion, BulletExplosion, ParentExplosion, DeathExplosion, HP,
         FinalExplodeFactor, DamageFlicker, FlickerDuration, DamageColor)

}   // namespace game::battle
