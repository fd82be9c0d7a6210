/*
 * Shows a skill's marker and fits beams and particles to the size and time they need. Show sizes,
 * places and aims the marker in that order; OnFrame repeats the placing for a moment, and OnLate
 * then keeps a tracking laser on its target. Resize, Place and AimBeam read _skill unchecked, so
 * they may run only once Show has set it.
 */
#include "battle/bullet/EarlyWarning.h"

#include "battle/bullet/BulletTools.h"
#include "battle/core/PathPoint.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "battle/skill/BaseSkill.h"
#include "engine/render/Particles.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Node.h"
#include "framework/extension/SceneObject_Extension.h"
#include "tables/SkillCfg.h"

namespace game::battle {

using engine::Node;
using engine::SpriteRenderer;
using engine::Vector2;
using engine::Vector3;

namespace {

SpriteRenderer* SpriteAt(const Node& root, std::string_view path) {
    const Node* child = root.Child(path);
    return child ? child->Get<SpriteRenderer>() : nullptr;
}

// A monster's lane lies on his path, ahead of him.
void PlaceLane(Node& marker, CombatEntity& owner) {
    const MonsterEntity* monster = AsMonster(&owner);
    const PathPoint* goal = monster ? monster->MoveComponent->GetCurrPoint() : nullptr;
    // Without a path point the marker is shifted by SprintWarningOffset and keeps the turn of 0
    // from Show.
    marker.SetPosition((owner.Position().Plane() + (goal ? Vector2() : SprintWarningOffset)).WithZ());
    if (goal) SetTurn(marker, engine::AngleTo(owner.Position().Plane(), goal->Position().Plane()));
}

}   // namespace

BeamParts::BeamParts(const Node& root, std::string_view front, std::string_view mid, std::string_view back,
                     std::string_view end)
    : Front(SpriteAt(root, front)),
      Mid(SpriteAt(root, mid)),
      Back(SpriteAt(root, back)),
      End(end.empty() ? nullptr : root.Child(end)) {}

float LayOutBeam(Node& root, const BeamParts& parts, Vector2 from, Vector2 to) {
    // Only turns the root; the caller must have put it at the start of the segment.
    SetTurn(root, engine::AngleTo(from, to));
    const float length = Distance(from, to);
    const float front = parts.Front ? parts.Front->Size().x : 0, back = parts.Back ? parts.Back->Size().x : 0;
    // For length 10, front 1 and back 2 the middle is 7 wide and centred at 4, the back sits at
    // 8.5 and the end at 10. Below length 3 the middle is 0.
    const float middle = std::max(length - front - back, 0.f);
    const float middleX = (front + middle) / 2;
    if (parts.Mid) {
        parts.Mid->SetSize({middle, parts.Mid->Size().y});
        parts.Mid->Object().SetLocalPosition({middleX, 0, 0});
    }
    if (parts.Back) parts.Back->Object().SetLocalPosition({middleX + middle / 2 + back / 2, 0, 0});
    if (parts.End) parts.End->SetLocalPosition({length, 0, 0});
    return length;
}

void FitParticles(Node& marker, float seconds) {
    if (seconds <= 0) return;
    // Speeds return to 1 first, so that a factor from an earlier call can't enter the measured
    // duration.
    marker.ForEachBelow<engine::Particles>([](engine::Particles& particles) { particles.Speed = 1; });
    const float duration = GetDuration(marker);
    marker.ForEachBelow<engine::Particles>([&](engine::Particles& particles) {
        // Particles of 2 s that must last 0.5 s get speed 4. The shared factor keeps them in step.
        if (duration > 0) particles.Speed = duration / seconds;
        particles.Play();
    });
}

float FactorToWidth(const Node& marker, float width) {
    const SpriteRenderer* sprite = marker.Get<SpriteRenderer>();
    const float present = sprite ? sprite->Size().x * std::abs(marker.WorldScale().x) : 0;
    return width == 0 || present == 0 ? 1 : width / present;
}

void EarlyWarning::Show(BaseSkill& skill) {
    _skill = skill;
    _duration = 0;
    Object().SetShown(true);
    // A repeated call while shown only changes the skill and restarts the placing time. Hide has
    // to come before a new layout.
    if (std::exchange(_isShowed, true)) return;
    SetTurn(Object(), 0);
    Resize();
    Place();
    if (WarningType == EarlyWarningType::TrackLaser || WarningType == EarlyWarningType::StaticLaser) AimBeam();
}

void EarlyWarning::Hide() {
    Object().SetShown(false);
    _isShowed = false;
}

void EarlyWarning::OnCreated() {
    // Taken before the first Resize, which starts from it each time.
    _initScale = Object().LocalScale();
    // A StaticLaser gets no parts here, so AimBeam merely turns it.
    if (WarningType == EarlyWarningType::TrackLaser)
        _beam = BeamParts(Object(), "Laser_Front", "Laser_Mid", "Laser_Back", "warning_circle");
}

void EarlyWarning::OnFrame() {
    // The cast hides it, unless that has been cancelled.
    if (!_skill || !_skill->IsOwnerPresent()) return Hide();
    _duration += engine::Clock::Dt();
    // At 0.02 s a frame it is placed again at 0.02 and 0.04, and no longer at 0.06.
    if (_duration <= WarningPlacementTime) Place();
}

void EarlyWarning::OnLate() {
    if (WarningType == EarlyWarningType::TrackLaser && _skill && _duration > WarningPlacementTime) AimBeam();
}

void EarlyWarning::Resize() {
    const SkillCfg& row = _skill->Config();
    // An empty column gives 0, for which FactorToWidth returns 1 and the authored size stays.
    const float radius = row.WarningRadius.empty() ? 0 : row.WarningRadius[0];
    Vector3 scale = _initScale;
    // FactorToWidth measures the present scale, so the authored one must be back before it is
    // called.
    Object().SetLocalScale(scale);
    if (WarningType == EarlyWarningType::Rectange) {
        const float factor = FactorToWidth(Object(), radius * 0.75f * 2 * 1.1f);
        scale = {scale.x * factor, scale.y * factor, scale.z};
    } else if (WarningType == EarlyWarningType::Sprint) {
        scale.x *= FactorToWidth(Object(), radius);
    } else if (WarningType == EarlyWarningType::Ellipse) {
        // Two values are used as the scale itself, not as widths in the world.
        if (row.WarningRadius.size() == 2) scale = {radius, row.WarningRadius[1], scale.z};
        // The times are in milliseconds: 800 and 200 make the particles last 1 s.
        FitParticles(Object(), float(row.ChargeTime + _skill->GetDelayShotTimeCfg()) / 1000.f);
    }
    Object().SetLocalScale(scale);
}

void EarlyWarning::Place() {
    const CombatEntity& owner = *_skill->Owner;
    const CombatEntity* target = EarlyWarningPos == EWarningPos::Target ? _skill->FirstSkillTarget() : nullptr;
    switch (WarningType) {
        case EarlyWarningType::Rectange:
            return Object().SetPosition(owner.Position().Plane().WithZ());
        case EarlyWarningType::Sprint:
            return PlaceLane(Object(), *_skill->Owner);
        case EarlyWarningType::Ellipse:
            // Without a target, or with EWarningPos::Caster, the marker lies at the owner.
            return Object().SetPosition(target ? target->HitPoint() : owner.Position().Plane().WithZ());
        case EarlyWarningType::TrackLaser:
        case EarlyWarningType::StaticLaser:
            return Object().SetPosition(owner.AtkPoint());
        case EarlyWarningType::Circle:
            return;
    }
}

void EarlyWarning::AimBeam() {
    const CombatEntity* target = _skill->FirstSkillTarget();
    // Without a target the beam keeps its last turn and length.
    if (target) LayOutBeam(Object(), _beam, Object().Position().Plane(), target->HitPoint().Plane());
}

}   // namespace game::battle
