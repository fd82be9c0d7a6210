/*
 * Animates the objects of an effect frame by frame, each component working alone on its own object
 * or on the renderers it was given. Those that move at a steady pace scale by game time, so they
 * follow its speed.
 */
#include "battle/effect/EffectScripts.h"

#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"
#include "engine/tween/NodeTweens.h"

namespace game::battle {

using engine::Camera;
using engine::Clock;
using engine::Vector2;
using engine::Vector3;

void UVscroll::OnFrame() {
    // Taken from the absolute time instead of being summed up, so objects with equal speeds scroll
    // in step whenever they were created.
    const Vector2 offset = Vector2{ScrollSpeedX, ScrollSpeedY} * float(Clock::Time());
    if (_renderer) _renderer->MaterialAt(MaterialId).SetTextureOffset("_MainTex", offset);
}

void Rotate::OnFrame() { Object().SetLocalAngles(Object().LocalAngles() + Vector3{0, 0, RotationSpeed * Clock::Dt()}); }

void FlagEffect::OnFirst() { TweenScale(Object(), engine::Axis::Y, 1, 0.3f).Ease(engine::EaseType::BackOut); }

void LightFollow::SetPosition(Vector3 pos) {
    // Keeps the light's own z, so only its place in the plane changes.
    if (Camera::Main()) Object().SetPosition({pos.x, pos.y, Object().Position().z});
}

Vector2 LightFollow::GetMousePosition() {
    const Camera* camera = Camera::Main();
    const Vector2 pointer = engine::Input::PointerPosition();
    return camera ? camera->ScreenToWorld({pointer.x, pointer.y}).Plane() : Vector2{};
}

void LightScale::OnFirst() {
    // Each frame multiplies this scale afresh; using the current scale would make the pulses
    // compound.
    _startScale = Object().LocalScale();
    if (!Skeleton) Skeleton = Object().Above<engine::Skeleton>();
}

void LightScale::OnFrame() {
    _currentTime += Clock::Dt();
    // Subtracting keeps the overshoot, so the rhythm doesn't drift.
    if (_currentTime > CycleDuration) _currentTime -= CycleDuration;
    const float phase = CycleDuration > 0 ? _currentTime / CycleDuration : 0;
    // Up in the first half, down in the second: with the defaults, 0.125 s and 0.375 s both give
    // 1.125.
    const float size = phase < 0.5f ? engine::Lerp(MinScale, MaxScale, 2 * phase)
                                    : engine::Lerp(MaxScale, MinScale, 2 * (phase - 0.5f));
    Object().SetLocalScale(_startScale * size);
    if (!Skeleton) return;
    if (const std::optional<Vector3> bone = Skeleton->BoneWorldPosition("eff")) Object().SetPosition(*bone);
}

void StaticLaser::OnFrame() {
    _tempTime += Clock::Dt();
    if (_tempTime < FrameTime) return;
    _tempTime = 0;
    const auto show = [this](engine::SpriteRenderer* part, const std::vector<engine::SpritePtr>& frames) {
        // The parts share one counter, and each wraps it at its own number of sprites.
        if (part && !frames.empty()) part->Sprite = frames[_frame % frames.size()];
    };
    show(Origin.Get(), OriginImg);
    show(Main.Get(), MainImg);
    show(Tip.Get(), TipImg);
    ++_frame;
}

}   // namespace game::battle
