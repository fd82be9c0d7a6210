/*
 * Shows short floating texts and takes them through one shared keyframe animation. OnCreated turns
 * the authored lists into tween channels and makes the pool; without times or a template there is
 * no pool, and ShowTips does nothing. ShowTips takes a label from the pool, sets it to the start
 * of the animation and adds it to _labels, which OnFrame advances until UpdateLabel returns false.
 * A label keeps its own timer and colour, but reads the channels and the duration from the docker.
 */
#include "battle/effect/TipsDocker.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/TextMesh.h"
#include "engine/scene/Scene.h"

namespace game::battle {

using engine::Color;
using engine::Node;
using engine::Vector3;

void TextMeshLabel::Initial(const TipsDocker& docker, std::string_view text, Vector3 position, Color color) {
    _timer = 0;
    // Fills in the colour components that ColorRanks leaves out, so tips of different colours can
    // share one colour channel.
    _defaultColor = color;
    Object().SetPosition(position);
    if (!_text) return;
    _text->Text = text;
    _text->Tint = color;
    UpdateValues(docker, 0);
}

bool TextMeshLabel::UpdateLabel(const TipsDocker& docker, float dt) {
    // Tested before the timer grows, so the last call still applies progress 1: with a duration of
    // 1 s and steps of 0.4 s, the progress goes 0, 0.4, 0.8, 1. A label without text ends at its
    // first update.
    const bool isRunning = _text && _timer < docker._duration;
    if (_text) UpdateValues(docker, isRunning ? _timer / docker._duration : 1);
    _timer += dt;
    return isRunning;
}

void TextMeshLabel::OnCreated() {
    const std::vector<engine::TextMesh*> texts = Object().AllBelow<engine::TextMesh>();
    if (!texts.empty()) _text = texts.front();
}

void TextMeshLabel::UpdateValues(const TipsDocker& docker, float progress) {
    Node& target = _text->Object();
    if (docker._tweenColor) _text->Tint = docker._tweenColor->GetColorAtPrecent(progress, _defaultColor);
    if (docker._tweenAlpha) _text->Alpha = docker._tweenAlpha->GetValueAtPrecent(progress);
    if (docker._tweenPos) target.SetLocalPosition(docker._tweenPos->GetVectorAtPrecent(progress, DefaultPosition));
    // Both factors multiply the keyframe, so they have an effect here only if there are scale
    // keyframes.
    if (docker._tweenScale)
        target.SetLocalScale(docker._tweenScale->GetVectorAtPrecent(progress, DefaultScale) * (Scale * FontScale));
    if (docker._tweenRotation)
        target.SetLocalAngles(docker._tweenRotation->GetVectorAtPrecent(progress, DefaultRotation));
    // Falls from 1000 to 900 as the label ages, for example 975 after a quarter.
    if (UpdateSortingOrder) _text->SortingOrder = int(1000 - 100 * progress);
}

void TipsDocker::ShowTips(Vector3 position, std::string_view text, bool isPlayer, DamageTxtType type, float fontScale) {
    if (!_pool) return;
    Node& object = _pool->Get(*TipsTemplate, TipsContainer ? TipsContainer.Get() : &Object());
    auto& label = object.GetOrAdd<TextMeshLabel>();
    // A reused label still has the factor of its earlier tip unless a new one is set here.
    if (fontScale >= 0) label.FontScale = fontScale;
    // Hemophagia is tested first, so it is green for the player too.
    const Color color = type == DamageTxtType::Hemophagia ? Color{0, 255, 0, 255}
                        : isPlayer                        ? Color{255, 0, 0, 255}
                                                          : engine::White;
    // Runs before SetShown, so that a reused label doesn't appear with its old text or place.
    label.Initial(*this, text, position, color);
    if (FaceToCamera && engine::Camera::Main()) object.SetForward(engine::Camera::Main()->Forward());
    object.SetShown(true);
    _labels.push_back(label);
}

void TipsDocker::OnCreated() {
    if (Times.empty()) return;
    if (!TipsTemplate) return engine::Log(engine::LogLevel::Error, "can not find prefab named __default__");
    // The channels also scale their progress by the last time, so progress 1 is the final keyframe
    // time for all of them.
    _duration = Times.back();
    const auto easing = [this](const std::vector<int>& own) {
        // An empty list falls back to the default kinds; if those are empty too, TweenGroup eases
        // linearly.
        TweenGroup::EaseTypes types;
        for (int type : own.empty() ? DefaultEaseTypes : own) types.push_back(engine::EaseType(type));
        return types;
    };
    if (!Positions.empty()) _tweenPos.emplace(Times).SetVectors(Positions, easing(PositionEaseTypes), PositionRanks);
    if (!Scales.empty()) _tweenScale.emplace(Times).SetVectors(Scales, easing(ScaleEaseTypes), ScaleRanks);
    if (!Colors.empty()) _tweenColor.emplace(Times).SetColors(Colors, easing(ColorEaseTypes), ColorRanks);
    if (!Alphas.empty()) _tweenAlpha.emplace(Times).SetValues(Alphas, easing(AlphaEaseTypes));
    if (!Rotations.empty()) _tweenRotation.emplace(Times).SetVectors(Rotations, easing(RotationEaseTypes));
    _pool.emplace("ParkedLabels", &Object());
}

void TipsDocker::OnFrame() {
    if (UpdateType == EUpdateType::None) return;
    const float dt = UpdateType == EUpdateType::Fixed ? engine::Clock::FixedDt : engine::Clock::Dt();
    for (const auto& label : _labels)
        if (label && !label->UpdateLabel(*this, dt)) NodePool::Release(label->Object());
    std::erase_if(_labels, [](const auto& label) { return !label; });
}

Node& TipsDocker::AllocateChar() {
    if (!_charPool) _charPool.emplace("Chars", &Object());
    const auto create = [](Node& parent) -> Node& {
        return engine::Scene::Create("sprite_char", &parent).Add<engine::SpriteRenderer>().Object();
    };
    return _charPool->Get(this, create, &Object());
}

void TipsDocker::Clear() {
    if (_charPool) _charPool->DestroyParked();
}

}   // namespace game::battle
