/*
 * Ends an explosion's life and animates the small decorations of shots. setExplosion asks
 * GlobalShotManager for a shown copy and places it; the copy then counts its own frames and leaves
 * by itself, so the caller keeps no reference. The other components change only their own object's
 * position, rotation or scale.
 */
#include "battle/bullet/Explosion.h"

#include "battle/bullet/GlobalShotManager.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/tween/NodeTweens.h"

namespace game::battle {

using engine::Node;

bool CollisionFilter::collisionAccepted(int layer, const std::vector<std::string>& layerNames) {
    return std::ranges::any_of(layerNames,
                               [&](const std::string& name) { return engine::Scene::LayerIndex(name) == layer; });
}

void CollisionFilter::setExplosion(std::string_view type, bool parentExplosion, Node* parent, engine::Vector2 position,
                                   float rotation, const Node& sender) {
    Node* explosion = type.empty() ? nullptr : GlobalShotManager::Instance().ExplosionRequest(type, sender);
    if (!explosion) return;
    if (rotation != 0) SetTurn(*explosion, rotation);
    explosion->SetPosition(position.WithZ());
    if (parentExplosion && parent) explosion->SetParent(parent);
}

void Explosion::OnEnabled() {
    _anim = BasicAnimation(Object().Get<engine::SpriteRenderer>(), Frames, 0, FlickerSkipFrames);
}

void Explosion::OnFrame() {
    if (!_anim.AnimateOnce(FrameSkip)) return;
    // An explosion that isn't in use in a pool, such as a plain copy, has nowhere to return to and
    // is destroyed.
    if (PreventRePool || !NodePool::IsInUse(Object()))
        engine::Scene::Destroy(&Object());
    else
        NodePool::Release(Object());
}

void BlastAnimBase::OnFirst() { _anim = BasicAnimation(Object().Get<engine::SpriteRenderer>(), Frames); }

void BlastAnimBase::OnFrame() {
    if (trigger) {
        // With 4 frames and a frameSkip of 2 this is 4 * 3 * 2 + 2 = 26, so the flame stays at
        // blastOffset for 25 frames, as the counter falls from 26 to 2. While trigger stays set,
        // each frame starts the count again.
        _blastCounter = int(Frames.size()) * (frameSkip + 1) * 2 + 2;
        _anim.Reset();
    }
    engine::Vector3 position = Object().LocalPosition();
    (blastOnYAxis ? position.y : position.x) = _blastCounter >= 2 ? blastOffset : blastNeutral;
    Object().SetLocalPosition(position);
    _blastCounter = std::max(_blastCounter - 1, 0);
    _anim.Animate(frameSkip);
}

void BulletRotationSelt::OnFrame() {
    Object().SetLocalRotation(Object().LocalRotation() * engine::Rotation::AboutZ(RotationSpeed * engine::Clock::Dt()));
}

void ScaleChange::OnEnabled() {
    Object().SetLocalScale(InitScale);
    engine::TweenScale(Object(), 1.f, Duration);
}

}   // namespace game::battle
