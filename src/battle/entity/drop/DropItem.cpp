#include "battle/entity/drop/DropItem.h"

#include "battle/core/BattleEvents.h"
#include "battle/core/XCommonTools.h"
#include "battle/core/XGameConfig.h"
#include "battle/effect/EffectManager.h"
#include "engine/core/Clock.h"
#include "engine/core/value/Value.h"
#include "engine/math/Bezier.h"
#include "engine/scene/Node.h"
#include "engine/tween/NodeTweens.h"
#include "framework/ZaveDedi.h"

#include <algorithm>

namespace game::battle {

namespace {

using engine::Vector3;
namespace Config = XGameConfig::DropItem;

constexpr float pickUpRadius = 1;

}   // namespace

void DropItem::OnCreated() {
    if (!TransEffects) TransEffects = Object().Child("Effects");
    Keep(ZaveDedi::StrEventMgr().Add(BattleEventType::DropPickUp, [this](const engine::Args& args) {
        if (!IsGroupMain && engine::Arg<int>(args, 0) == _groupId) FlyToTarget(engine::Arg<Vector3>(args, 1, {}));
    }));
}

void DropItem::Init(int id, bool isXgame, Vector3 position, int groupId, bool isFinalBossDrop) {
    OnRelease();
    _isXgame = isXgame;
    _groupId = groupId;
    _backTimer = 0;
    IsGroupMain = _isTouched = false;
    FlyToPlayer = true;

    const bool isBox = id == Config::IconBoxDropId;
    Object().SetLocalScale(isBox ? Config::IconSizeBox.WithZ(1) : Vector3{Config::IconSize, Config::IconSize, 1});
    Object().SetPosition(position);
    if (isBox) ShowBoxEffect();
    if (isFinalBossDrop) return;
    _landing = TweenPosition(Object(), XCommonTools::GetRoundRandomPos(position, Config::DropItemR), 0.5f)
                   .Ease(engine::EaseType::QuintOut)
                   .OnDone([this] { _isCanPick = true; });
}

void DropItem::ShowBoxEffect() {
    if (EffectManager* effects = EffectManager::Ins(); effects && TransEffects)
        _effectNode = effects->ShowEffect(Config::IconBoxDropEffectId, TransEffects);
}

void DropItem::DoFinalBossRandomDropAnim(float part1Time, float part2Time) {
    const Vector3 start = Object().Position();
    const Vector3 end = XCommonTools::GetRoundRandomPos(start, Config::FinalBossDropItemR);
    const Vector3 control{start.x + (end.x - start.x) / 3, std::max(start.y, end.y) + 4, 0};
    const std::vector<Vector3> points = engine::BezierPoints(start, {control}, end, 10);
    const auto afterTop = std::ranges::max_element(points, {}, &Vector3::y) + 1;

    std::vector steps{TweenAlong(Object(), {points.begin(), afterTop}, part1Time).Ease(bossAnimationCurve1)};
    if (afterTop != points.end())
        steps.push_back(TweenAlong(Object(), {afterTop, points.end()}, part2Time).Ease(bossAnimationCurve2));
    _landing.Kill();
    _landing = TweenSequence(std::move(steps)).OnDone([this] { _isCanPick = true; });
}

void DropItem::FlyToTarget(Vector3 targetPos) {
    _target = targetPos;
    _isTouched = true;
}

void DropItem::OnRelease() {
    _isCanPick = false;
    _landing.Kill();
    if (EffectManager* effects = EffectManager::Ins()) effects->ReleaseEffect(_effectNode);
}

void DropItem::OnPhysics() {
    if (!IsGroupMain || _checkCount++ % 3 != 0 || !_isCanPick || !FlyToPlayer) return;
    _target = {};
    if (_isXgame && Object().Position().Length() > pickUpRadius) return;
    if (!std::exchange(_isTouched, true))
        ZaveDedi::StrEventMgr().Notify(BattleEventType::DropPickUp, {_groupId, _target});
}

void DropItem::OnFrame() {
    if (!_isCanPick || (FlyToPlayer && !_isTouched)) return;
    const float dt = engine::Clock::Dt();
    const Vector3 position = Object().Position();
    if (FlyToPlayer && _backTimer < Config::ItemBackTime) {
        _backTimer += dt;
        return Object().SetPosition(position + (position - _target).Normalized() * (Config::ItemBackSpeed * dt));
    }
    const float speed = FlyToPlayer ? Config::ItemMoveSpeed : Config::WaveEndMoveSpeed;
    Object().SetPosition(MoveToward(position, _target, speed * dt));
}

}   // namespace game::battle
