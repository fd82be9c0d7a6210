/*
 * Decides what a laser's report or a shot's collision does to the object it meets. ShotCollision
 * passes a laser's touch to the skill as a hit and then shows an explosion if Accepts allows it.
 * ShotCollisionDamage replaces both reactions: they do nothing unless Accepts agrees, and end in a
 * flicker that runs on over later frames.
 */
#include "battle/bullet/laser/ShotCollision.h"

#include "battle/bullet/Explosion.h"
#include "battle/bullet/GlobalShotManager.h"
#include "battle/bullet/NewBulletGroup.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/MonoComponent.h"
#include "battle/skill/BaseSkill.h"
#include "engine/core/task/Wait.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"

namespace game::battle {

void ShotCollision::OnLaserCollision(const CollisionArgs& args) {
    const std::shared_ptr<BaseSkill> skill = args.BulletGroup ? args.BulletGroup->Skill : nullptr;
    CombatEntity* entity = MonoComponent::EntityOf(args.HitObject);
    // Without a skill or an entity no hit is dealt, but the explosion below can still show.
    if (skill && entity) {
        skill->OnCollisionEnter(*skill->Owner, *entity);
        if (entity->IsDead()) skill->OnDead(*entity);
    }
    if (Accepts(args.HitObject, args.point)) Explode(LaserExplosion, args.point);
}

void ShotCollision::OnCollisionEnter(const engine::Collision& collision) {
    if (Accepts(collision.Other.Object(), collision.Point)) Explode(BulletExplosion, collision.Point);
}

bool ShotCollision::Accepts(const engine::Node& object, engine::Vector2 point) const {
    return CollisionFilter::collisionAccepted(object.Layer(), CollisionList) && !CalcObject::IsOutBounds(point);
}

void ShotCollision::Explode(std::string_view name, engine::Vector2 point) {
    CollisionFilter::setExplosion(name, ParentExplosion, &Object(), point, 0, Object());
}

// The base version isn't called, so a laser deals no skill hit here and takes no HP.
void ShotCollisionDamage::OnLaserCollision(const CollisionArgs& args) {
    if (!Accepts(args.HitObject, args.point)) return;
    Explode(LaserExplosion, args.point);
    Spawn(*this, setFlicker());
}

void ShotCollisionDamage::OnCollisionEnter(const engine::Collision& collision) {
    const engine::Node& other = collision.Other.Object();
    const auto* damager = other.Get<DamagerBody>();
    if (!damager || !Accepts(other, collision.Point)) return;
    setDamage(damager->DMG());
    Explode(BulletExplosion, collision.Point);
    Spawn(*this, setFlicker());
}

void ShotCollisionDamage::OnFirst() {
    if (const auto* sprite = Object().Get<engine::SpriteRenderer>()) _normalColor = sprite->Tint;
}

// Several hits may arrive before a doomed object is gone; the check keeps the death explosion from
// showing again.
void ShotCollisionDamage::setDamage(float damage) {
    HP -= damage;
    if (HP > 0 || Object().IsDoomed()) return;
    engine::Node* explosion =
        DeathExplosion.empty() ? nullptr : GlobalShotManager::Instance().ExplosionRequest(DeathExplosion, Object());
    if (explosion) {
        explosion->SetPosition(Object().Position());
        const engine::Vector3 scale = explosion->LocalScale();
        explosion->SetLocalScale({scale.x * FinalExplodeFactor, scale.y * FinalExplodeFactor, scale.z});
    }
    engine::Scene::Destroy(&Object());
}

engine::Task<> ShotCollisionDamage::setFlicker() {
    // setDamage may just have destroyed the object, and then there is nothing left to tint.
    if (Object().IsDoomed()) co_return;
    const engine::Ref<engine::SpriteRenderer> sprite = Object().Get<engine::SpriteRenderer>();
    if (!sprite) Utilities::Warn("No SpriteRenderer attached. Cannot flicker during damage.", {&Object()});
    // A FlickerDuration of 6 runs for 12 frames, with DamageColor in the even ones. The last,
    // frame 11, is odd and so leaves the normal colour behind. The sprite is tested again after
    // each wait, since it can vanish meanwhile.
    for (int frame = 0; sprite && DamageFlicker && frame < 2 * FlickerDuration; ++frame) {
        sprite->Tint = frame % 2 == 0 ? DamageColor : _normalColor;
        co_await engine::NextFrame();
    }
}

}   // namespace game::battle
