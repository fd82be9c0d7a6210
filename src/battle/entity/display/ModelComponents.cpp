#include "battle/entity/display/ModelComponents.h"

#include "battle/entity/CombatEntity.h"
#include "engine/anim/FeedbackPlayer.h"
#include "engine/anim/Skeleton.h"
#include "engine/core/Clock.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Node.h"

namespace game::battle {

namespace {

constexpr float fadeWaitSeconds = 0.5f;

}   // namespace

void FeedbackPlayComponent::OnInit() {
    const auto players = Entity->EntityObj->AllBelow<engine::FeedbackPlayer>();
    if (!players.empty()) TurnRed = players.front();
}

void FeedbackPlayComponent::PlayTurnRed() {
    if (TurnRed) TurnRed->Play();
}

void SpriteComponent::OnInit() {
    if (const engine::Node* sprite = Entity->EntityObj->Child("Sprite"))
        SpriteRender = sprite->Get<engine::SpriteRenderer>();
}

void SkeletonAlphaComponent::SetSpriteAlpha(float alpha) {
    for (const auto& sprite : _sprites)
        if (sprite) sprite->Alpha = alpha;
}

void SkeletonAlphaComponent::OnCreated() {
    _skeleton = Object().Get<engine::Skeleton>();
    if (_skeleton) _skeleton->Alpha = CurrAlpha;
    for (engine::SpriteRenderer* sprite : Object().AllBelow<engine::SpriteRenderer>()) _sprites.emplace_back(sprite);
}

void SkeletonAlphaComponent::OnFrame() {
    if (!_skeleton || !_isTrigger || _skeleton->Alpha >= _targetAlpha) return;
    _curTime += engine::Clock::Dt();
    if (_curTime < fadeWaitSeconds) return;
    _skeleton->Alpha = CurrAlpha = std::min(CurrAlpha + _valuePerFrame, 1.f);
    SetSpriteAlpha(CurrAlpha);
}

void SkeletonAlphaComponent::SetWaitTime(bool isTrigger, float targetAlpha, float valuePerFrame) {
    _isTrigger = isTrigger;
    _targetAlpha = targetAlpha;
    _valuePerFrame = valuePerFrame;
}

}   // namespace game::battle
