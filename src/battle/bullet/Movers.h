#pragma once

#include "battle/bullet/BulletTools.h"
#include "battle/entity/EntityRef.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

// Components that turn or move a turret, a fire point or a whole pattern.
namespace game::battle {

// Turns its object toward a target, or toward the closest object with a tag.
class TurretFollower : public engine::Component {
public:
    void SetTarget(CombatEntity* entity, engine::Node* target);

    void OnFirst() override { Lock(); }
    void OnFrame() override;

    engine::Ref<engine::Node> TargetDirect;
    std::string TargetFromTag;
    float TargetingSpeed = 10;
    int RecalculationFPS = 1;   // searches a second

private:
    void Lock();

    engine::Ref<engine::Node> _targetLock;
    EntityRef _combatEntity;
    bool _hasEntity = false;
    HomingCalc _calc;
};
AUTHORED(TurretFollower, TargetDirect, TargetFromTag, TargetingSpeed, RecalculationFPS)

// "Parent" means the whole group or shot that the object belongs to.
ENUM(DestroyType, DisableScript, DisableObject, DisableParent, DestroyObject, DestroyParent)

// Base of the two path movers. It ends them, or their object, when their time is up.
class PathMover : public engine::Component {
public:
    int autoDestroy = 0;   // ticks; 0: never
    DestroyType DestroyAction = DestroyType::DisableScript;

protected:
    bool DestroyCheck();   // counts the frame, and returns whether the time is up
    void DoDestroy();

private:
    Timer _destroyTime;
};

ENUM(LinkType, Normal, Inverted)

// Moves its object along a figure of a cosine and a sine that runs through its starting point.
class SinePath : public PathMover {
public:
    void OnFirst() override;
    void OnFrame() override;

    float Multiplier = 1;
    int LinkAxes = 0;   // unless 0, the y values are the x values times this; a negative one divides
    LinkType linkType = LinkType::Normal;
    float XSpeed = 1, XAmp = 1, YSpeed = 1, YAmp = 1;
    bool InvertX = false, InvertY = false;
    int initialDelay = 0;   // ticks
    engine::Vector2 Nudge;

private:
    engine::Vector2 NextPoint();

    Timer _delay;
    float _accumulator = 0;
    engine::Vector2 _startPos;
};
AUTHORED(SinePath, Multiplier, LinkAxes, linkType, XSpeed, XAmp, YSpeed, YAmp, InvertX, InvertY, initialDelay, Nudge,
         autoDestroy, DestroyAction)

ENUM(PathLoopType, None, Restart, PingPong)
ENUM(CoordinateType, Local, World)

// One straight leg of a CustomPath. It starts wherever the object is.
struct PathData {
    engine::Vector2 ToPosition;
    int speed = 1;   // units a second
    engine::Curve Curve;
    int initialDelay = 0;   // ticks
};
AUTHORED(PathData, ToPosition, speed, Curve, initialDelay)

// Moves its object along a list of legs. Without a loop it is removed after the last.
class CustomPath : public PathMover {
public:
    void OnFirst() override { BeginLeg(0); }
    void OnFrame() override;

    PathLoopType LoopBehaviour = PathLoopType::None;
    CoordinateType CoordsSystem = CoordinateType::Local;
    std::vector<PathData> Paths;

private:
    void BeginLeg(size_t index);
    void NextLeg();

    size_t _index = 0;
    bool _isRev = false;
    engine::Vector2 _fromPosition;
    Timer _delay;
    float _accumulator = 0;
};
AUTHORED(CustomPath, Paths, LoopBehaviour, CoordsSystem, autoDestroy, DestroyAction)

}   // namespace game::battle
