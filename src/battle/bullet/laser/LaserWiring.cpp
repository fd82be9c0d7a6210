/*
 * Lays a three-part beam from its own object to a point above Target in every frame that has one,
 * and gives the middle part's box collider the length that LayOutBeam returns. OnCreated finds the
 * parts and hides them; Show hands the skill to the middle part's bullet before it makes them
 * visible.
 */
#include "battle/bullet/laser/LaserWiring.h"

#include "battle/bullet/hit/LaserWiringBullet.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"

namespace game::battle {

void LaserWiring::Show(BaseSkill& skill) {
    if (auto* bullet = _parts.Mid ? _parts.Mid->Object().Get<LaserWiringBullet>() : nullptr) bullet->Init(skill);
    SetLaserEnable(true);
}

void LaserWiring::SetLaserEnable(bool isEnabled) {
    for (const engine::SpriteRenderer* part : {_parts.Front, _parts.Mid, _parts.Back})
        if (part) part->Object().SetShown(isEnabled);
}

engine::Vector3 LaserWiring::GetTargetPos() const { return Target->Position() + engine::Vector3{0, 2, 0}; }

void LaserWiring::OnCreated() {
    _parts = BeamParts(Object(), "Laser_Front", "Laser_Mid", "Laser_Back");
    Hide();
}

void LaserWiring::OnFrame() {
    // Without a target the beam keeps its last layout.
    if (!Target) return;
    const float length = LayOutBeam(Object(), _parts, Object().Position().Plane(), GetTargetPos().Plane());
    if (auto* box = _parts.Mid ? _parts.Mid->Object().Get<engine::BoxCollider>() : nullptr) box->Size.x = length;
}

}   // namespace game::battle
