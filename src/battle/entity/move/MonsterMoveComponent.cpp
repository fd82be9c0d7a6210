#include "battle/entity/move/MonsterMoveComponent.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/core/PathPoint.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/ArcMove.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/anim/MonsterAnimatorComponent.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/task/Wait.h"
#include "engine/math/Numbers.h"
#include "engine/tween/NodeTweens.h"
#include "tables/XMonsterCfg.h"

#include <cmath>
#include <limits>

namespace game::battle {

namespace {

using engine::Vector2;
using engine::Vector3;

constexpr int leapEffect = 148, splashEffect = 97;
constexpr float pauseSeconds = 1;     // after a whirlpool, and at the end of the path
constexpr float widestCorner = 120;   // degrees; a straight path has 180

void LogError(std::string_view text) { engine::Log(engine::LogLevel::Error, text); }

Vector3 OnBoard(const PathPoint& point) { return point.Position().Plane().WithZ(); }

bool IsCorner(const PathPoint& last, const PathPoint& current, const PathPoint& next) {
    const Vector2 a = (current.Position() - last.Position()).Plane(),
                  b = (current.Position() - next.Position()).Plane();
    const float lengths = std::sqrt(a.LengthSquared() * b.LengthSquared());
    if (lengths < 1e-15f) return false;
    const float angle = std::acos(std::clamp(Dot(a, b) / lengths, -1.f, 1.f)) * 57.29578f;
    return angle > 0 && angle < widestCorner;
}

}   // namespace

void MonsterMoveComponent::OnInit() {
    _monster = AsMonster(Entity);
    MoveComponent::OnInit();
}

bool MonsterMoveComponent::CanMove() const {
    return _monster->IsBorn && !IsBossInitiativeSkill && MoveComponent::CanMove() && !_monster->IsDead();
}

void MonsterMoveComponent::InitPaths() {
    NextPathsIdx = 0;
    GoWhere = ETerminal::Enemy;
    const MapSystemBase* map = Entity->Battle->GetMapSystem();
    if (!map) return;
    const MonsterPath* path = map->GetMovePath(Entity->Camp, _monster->Config->Path);
    _forwardPath.clear();
    if (path) _forwardPath = *path;
    _backPath = map->GetMoveBackPath(Entity->Camp, _monster->Config->Path);
}

void MonsterMoveComponent::Reset() {
    InitPaths();
    AttributeChangeSpeed();
    _announcedCorner = -1;
    _isFollowingPath = true;
    _stopTime = 0;
    IsRepel = IsBossInitiativeSkill = PreCanMove = false;
}

void MonsterMoveComponent::Clear() {
    if (Entity->EntityObj) Entity->EntityObj->SetPosition({0, 50, 0});
    NextPathsIdx = 0;
    _announcedCorner = -1;
}

PathPoint* MonsterMoveComponent::PointAt(int index) const {
    return size_t(index) < _forwardPath.size() ? _forwardPath[size_t(index)] : nullptr;
}

void MonsterMoveComponent::SetMoveMode(EMoveType moveType) {
    if (moveType != _moveType) _lastMoveType = std::exchange(_moveType, moveType);
}

void MonsterMoveComponent::ChargeToPos(Vector3 pos) {
    ChargePos = pos;
    SetMoveMode(EMoveType::Charge);
}

void MonsterMoveComponent::OnUpdate60FPS() {
    // One that was killed on the last step of its way must not arrive.
    if (!_monster->IsBorn || _monster->IsDead()) return;
    if (_stopTime > 0) {
        _stopTime -= engine::Clock::Dt();
        return;
    }
    MonsterAnimatorComponent& animator = *_monster->MonsterAnimatorComponent;
    if (_moveType != EMoveType::TracePosition) return animator.SetIdle();
    FollowPaths();
    animator.SetSnake(IsSnakeWalk);
    if (_stopTime > 0 || !CanMove())
        animator.SetIdle();
    else if (!IsSnakeWalk)
        animator.SetWalk();
}

void MonsterMoveComponent::FollowPaths() {
    const auto& path = GoWhere == ETerminal::Home ? _backPath : _forwardPath;
    if (size_t(NextPathsIdx) < path.size()) MoveToPoint(OnBoard(*path[size_t(NextPathsIdx)]));
}

void MonsterMoveComponent::MoveToPoint(Vector3 point) {
    if (!Enabled || !_isFollowingPath || Entity->Battle->Context.GetCurTimeSpeedState() == TimeSpeedState::Pause)
        return;
    _monster->MonsterAnimatorComponent->SetAnimatorDir(point);
    CheckDie();
    const Vector3 way = point - Entity->AnchorPosition();
    const float distance = way.Length();
    if (distance <= ArriveDistance) return OnArrive();
    const float step = std::min(GetStepLength(), distance);
    if (step > 0) Entity->EntityObj->SetPosition(Entity->Position() + way / distance * step);
}

float MonsterMoveComponent::GetStepLength() {
    const PathPoint* from = PointAt(std::max(NextPathsIdx - 1, 0));
    if (!from || from->PathType != PathPointType::Across) return engine::Clock::Dt() * GetSpeed();

    // A leap takes as long as its animation, whatever the monster's speed.
    const int jumpMs = _monster->MonsterAnimatorComponent->GetJumpAnimLength();
    if (jumpMs == 0 || !from->LinkPoint) {
        LogError(jumpMs == 0 ? "jump anim 长度为0" : "未配置翻越目标点");
        return 0;
    }
    const float width = PlaneDistance(from->Position(), from->LinkPoint->Position());
    return engine::Clock::Dt() * width * 1000.f / float(jumpMs);
}

void MonsterMoveComponent::OnArrive() {
    const PathPoint *last = GetLastPoint(), *current = GetCurrPoint(), *next = GetNextPoint();
    if (last && next && _announcedCorner != NextPathsIdx && IsCorner(*last, *current, *next)) {
        _announcedCorner = NextPathsIdx;
        return SkillConditionLogic::Ins().MonsterTurningACorner(Entity);   // it goes on in the next frame
    }
    OnPathArrive(current);
}

void MonsterMoveComponent::OnPathArrive(const PathPoint* currPoint) {
    ++NextPathsIdx;
    if (!currPoint || currPoint->PathType == PathPointType::Normal) return OnPathEnd();
    const PathPoint* link = currPoint->LinkPoint.Get();
    if (!link) return LogError("未配置传送/翻越目标点");

    if (currPoint->PathType == PathPointType::Across) {
        NextPathsIdx = link->Idx;
        _monster->MonsterAnimatorComponent->PlayJumpAnim();
        if (EffectManager* effects = EffectManager::Ins()) effects->ShowEffect(leapEffect, Entity->EntityObj);
    } else {
        if (EffectManager* effects = EffectManager::Ins()) {
            effects->ShowEffect(splashEffect, currPoint->Position());
            effects->ShowEffect(splashEffect, link->Position());
        }
        Entity->EntityObj->SetPosition(link->Position());
        Spawn(*Entity, _monster->MonsterAnimatorComponent->PlayBornAnim());
        _stopTime = pauseSeconds;
        NextPathsIdx = link->Idx + 1;
        OnPathEnd();
    }
}

// Does nothing while there are points left.
void MonsterMoveComponent::OnPathEnd() {
    if (GoWhere == ETerminal::Enemy && size_t(NextPathsIdx) >= _forwardPath.size()) {
        GoWhere = ETerminal::Home;
        NextPathsIdx = 0;
        _stopTime = pauseSeconds;
        Entity->Battle->Listener().OnMonsterArrive(*_monster, false);
    } else if (GoWhere == ETerminal::Home && size_t(NextPathsIdx) >= _backPath.size()) {
        LogError("怪物回家");
        _monster->MonsterAnimatorComponent->SetIdle();
        Entity->SetCanWalk(false);
        Reset();
        Entity->Battle->Listener().OnMonsterArrive(*_monster, true);
    }
}

// A monster that carries treasure jumps overboard with it.
void MonsterMoveComponent::CheckDie() {
    if (_monster->TreasureCount < 1) return;
    const Vector2 diePoint = Entity->Battle->GetMapSystem()->GetDiePoint(Entity->Camp);
    if (Distance(Entity->AnchorPosition().Plane(), diePoint) > 0.5f) return;
    _monster->TreasureCount = 0;
    JumpMove2Pos({Entity->Camp == ECamp::Player ? 3.f : -3.f, -1});
}

float MonsterMoveComponent::JumpMove2Pos(Vector2 target) {
    const float seconds = XCommonTools::DisplayMove(_monster, target.WithZ(), 0.5f, 0.4f);
    Spawn(*Entity, DieAfter(engine::ToInt(seconds * 1000.f) - 200));
    return seconds;
}

engine::Task<> MonsterMoveComponent::DieAfter(int delayMs) {
    const engine::CancelToken token = TokenOf(CancelTokenType::Animation);
    co_await engine::Delay(delayMs, token);
    Entity->TakeHurt(nullptr, std::numeric_limits<int>::max());
}

void MonsterMoveComponent::StepBack(int dis) {
    const PathPoint *last = GetLastPoint(), *current = GetCurrPoint();
    if (dis <= 0 || !last || !current) return;
    _stepBackTween.Kill();
    _isFollowingPath = false;
    const Vector3 back = (OnBoard(*last) - OnBoard(*current)).Normalized();
    _stepBackTween = TweenPosition(*Entity->EntityObj, OnBoard(*current) + back * (float(dis) / 10000.f), 0.2f)
                         .OwnedBy(*Entity)
                         .OnDone([this] { _isFollowingPath = true; });
}

void MonsterMoveComponent::SetLocation(float dis) {
    if (Entity->IsDead() || _forwardPath.empty()) return;
    Vector3 position = Entity->Position();
    float consumed = 0;
    int index = std::min(NextPathsIdx, int(_forwardPath.size())) - 1;
    for (; index >= 0; --index) {
        const PathPoint* point = PointAt(index);
        const float length = PlaneDistance(position, point->Position());
        if (consumed + length > dis) break;
        consumed += length;
        // The way back over a leap or through a whirlpool is free.
        const PathPoint* before = PointAt(index - 1);
        position = OnBoard(before && before->LinkPoint.Get() == point ? *before : *point);
    }
    NextPathsIdx = index + 1;
    Entity->EntityObj->SetPosition(index < 0 ? OnBoard(*_forwardPath.front())
                                             : MoveToward(position, OnBoard(*PointAt(index)), dis - consumed));
    FollowPaths();
}

void MonsterMoveComponent::StopBack() { _stepBackTween.Kill(true); }

void MonsterMoveComponent::SetStartLocation() {
    NextPathsIdx = 0;
    FollowPaths();
}

}   // namespace game::battle
