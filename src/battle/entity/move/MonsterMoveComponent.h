#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/entity/move/MoveComponent.h"
#include "engine/core/task/Task.h"
#include "engine/math/Vector.h"
#include "engine/tween/Tween.h"

#include <vector>

namespace game::battle {

class MonsterEntity;
class PathPoint;

enum class ETerminal { Enemy, Home };

// Walks a monster along the map's path, over leaps and through whirlpools, and reports its arrival.
class MonsterMoveComponent final : public MoveComponent {
public:
    static constexpr float ArriveDistance = 0.1f;

    void OnInit() override;
    void OnUpdate60FPS() override;
    bool CanMove() const override;

    void InitPaths();
    void Reset();   // for another life
    void Clear();

    // The point it has passed, the one it walks to, and the one after that. Null beyond the path's ends.
    PathPoint* GetLastPoint() const { return PointAt(NextPathsIdx - 1); }
    PathPoint* GetCurrPoint() const { return PointAt(NextPathsIdx); }
    PathPoint* GetNextPoint() const { return PointAt(NextPathsIdx + 1); }
    int GetNextPathsIdx() const { return NextPathsIdx; }
    void SetNextPathsIdx(int index) { NextPathsIdx = index; }

    // In any mode but TracePosition the monster stands still, or is moved by a skill.
    EMoveType MoveType() const { return _moveType; }
    void SetMoveMode(EMoveType moveType);
    void BackToLastState() { std::swap(_moveType, _lastMoveType); }
    void ChargeToPos(engine::Vector3 pos);

    void FollowPaths();
    // Slides to the spot that lies dis / 10000 before the point it walks to.
    void StepBack(int dis);
    // Puts it back along its path by so many units.
    void SetLocation(float dis);
    // Leaps to the target and dies there. Returns the seconds that it takes.
    float JumpMove2Pos(engine::Vector2 target);

    bool IsBossInitiativeSkill = false;   // it stands while it casts
    bool IsSnakeWalk = false;
    ETerminal GoWhere = ETerminal::Enemy;
    int NextPathsIdx = 0;
    engine::Vector3 ChargePos;

    // Nothing in the game calls these yet.
    void StopBack();
    void SetStartLocation();

private:
    PathPoint* PointAt(int index) const;
    void MoveToPoint(engine::Vector3 point);
    float GetStepLength();
    void OnArrive();
    void OnPathArrive(const PathPoint* currPoint);
    void OnPathEnd();
    void CheckDie();
    engine::Task<> DieAfter(int delayMs);

    MonsterEntity* _monster = nullptr;
    EMoveType _moveType = EMoveType::TracePosition, _lastMoveType = EMoveType::TracePosition;
    std::vector<PathPoint*> _forwardPath, _backPath;
    float _stopTime = 0;   // seconds
    bool _isFollowingPath = true;
    int _announcedCorner = -1;
    engine::Tween _stepBackTween;
};

}   // namespace game::battle
