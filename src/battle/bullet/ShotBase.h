#pragma once

#include "battle/bullet/BulletTools.h"
#include "battle/bullet/FireBase.h"
#include "battle/core/BattleDefine.h"
#include "battle/entity/EntityList.h"
#include "engine/core/FunctionRef.h"
#include "engine/render/SortingLayer.h"

#include <memory>
#include <optional>
#include <vector>

namespace game::battle {

class BaseSkill;

// The column HurtType of Skill.csv: what a shot does with the enemies that it touches.
enum class BulletHurtType : int {
    Area,               // hurts all of them
    OnlyOne,            // hurts the first and ends
    MaxCount,           // pierces as many as its pattern says
    Distance,           // hurts nobody
    MaxCatapultCount,   // bounces from one to the next
};

// A variant of a shot that is drawn by chance at its launch.
struct ChangeMultiplierData {
    float ChangeMultiplierNum = 0;         // added to the damage of each hit; -0.4 is 40% less
    int ChangeMultiplierProbability = 0;   // of 10000
    engine::SpritePtr Sr;
};
AUTHORED(ChangeMultiplierData, ChangeMultiplierNum, ChangeMultiplierProbability, Sr)

// Returns where to aim at a target that walks down the screen, or nullopt if it stands still.
std::optional<engine::Vector3> LeadPoint(const CombatEntity& target, engine::Vector3 from, engine::Vector2 direction,
                                         float shotSpeed);

// Base of all shots: their launch, hits, bounces and end. Derived classes override the steps of a frame, mostly Move.
//
// Shots are pooled, so InitialSet must reset whatever a flight changes. A shot that has ended stays in memory until the
// end of the frame and keeps its group and skill, but the Refs to its own object and root components are null.
class ShotBase : public engine::Component {
public:
    static constexpr float Forever = 2147483648.f;   // as FlyTime

    // The fire script sets the launch fields below, then calls these two.
    virtual void InitialSet();
    virtual void SetTarget(CombatEntity* /*entity*/, engine::Node* /*target*/) {}
    void SetGroup(NewBulletGroup* group);
    virtual bool KeepsLayer() const { return false; }   // instead of taking the group's physics layer

    NewBulletGroup* BulletGroup() const;   // null for the shots of a nested pattern
    // Returns the skill that it was launched for, as the group may serve another by now. Null without a group, and once
    // that has been parked.
    BaseSkill* Skill() const;

    virtual void OnHit(engine::Node& other, engine::Vector2 position, float dmgAddition);
    // Returns the object's entity if it is of the other camp and the battle is on. An obstacle ends the shot.
    CombatEntity* OnHitCheck(engine::Node& other);
    // Reports the end to the skill, and a miss before that, then returns the shot to its pool or destroys it.
    virtual void RePoolOrDestroy();
    void Discard();   // the same without reports
    bool HasEnded() const { return _poolOrDestroyTriggered; }

    // The steps of a frame, in their order. The one in which a shot ends is its last.
    virtual void UpdateLook() {}
    virtual void Move() {}
    virtual void OnMoved() {}

    void OnEnabled() override;
    void OnDisabled() override;
    void OnPhysics() override;
    void OnFrame() final;
    void OnTriggerEnter(engine::Collider& other) override;
    void OnCollisionEnter(const engine::Collision& collision) override;

    // Set by the template.
    bool IsCheckOffScreen = true;
    float Range = 100;
    float FlyTime = 100;   // seconds; this and the two above are tested every 0.2 s
    bool IsUseDefaultSprite = true;
    bool IgnoreGlobalSpeedScale = false;
    bool TrailParticle = false, ForceEffectRotation = false;
    bool InheritStartRotation = true;
    bool IsCatapult = false;         // bounces on every hit
    float ProbabilityCatapult = 0;   // or by this chance of 10000
    bool IsCatapultPlayer = false;   // by way of a pirate when no other enemy is left
    int CatapultCount = 3;
    bool IsCatapultOnTheWall = false;
    int CatapultOnTheWallCount = 1, CatapultOnTheScreenCount = 1;
    // Either makes it start toward its own target, and ahead of it if that walks.
    bool IsTowardsTargetsAlways = false, IsSetAdvance = false;
    bool HitsOnlyItsTarget = false;   // passes through the other enemies
    std::vector<ChangeMultiplierData> ChangeMultiplier;

    // Set by the fire script.
    engine::Ref<engine::Node> Emitter;   // the fire point
    engine::Ref<FireBase> FiringScript;
    engine::Ref<engine::Node> TowardsTargetAlways;   // the volley's target, until the first hit
    const engine::Template* BankedAs = nullptr;      // set if it came from the bank
    ParentType ParentToEmitter = ParentType::never;
    ESkillCrit CritType = ESkillCrit::Common;
    float ShotSpeed = 0, AdvanceShotSpeed = 0;
    float ExitPoint = 0;
    engine::Vector2 Trajectory;   // of length 1
    engine::Vector3 OriPosition;
    engine::SortingLayer sortLayer;
    int sortOrder = 0;

protected:
    virtual void OnOutBounds();   // the tests for its end
    virtual void UnParent();
    virtual void RePool() {}   // it is about to leave the board
    virtual void OnHitDestroy() {}
    // Readies a shot that overrides InitialSet without calling this class's.
    void ResetLaunch();

    engine::Vector2 PlanePosition() const;
    void MoveBy(engine::Vector2 way);
    void MoveTo(engine::Vector2 position);
    void UpdateScaledSpeed();
    bool IsDetached() const { return ParentToEmitter == ParentType::never; }

    // Aims at the next target of a bounce. Returns false if there is none.
    bool PerformCatapultAction(bool isFromPlayer);
    void PerformReboundAction(engine::Vector2 normal);

    // Call these once a frame. The limits are ticks. OnEventTimer stays true, the other is true for one frame.
    bool OnEventTimer(int limit) { return _eventCounter.RunOnce(float(limit)); }
    bool OnEventTimerOnce(int limit) { return !_eventCounter.Flag && OnEventTimer(limit); }

    // No shape calls these yet. The last two are true for one frame.
    void PerformScreenRebound(engine::Vector2 normal, bool isConsumeCount);
    bool IsEmitterDestroyedOnce();
    bool OnEventTimerRepeat(int limit) { return _eventCounter.Run(float(limit)); }

    float scale = 1;                           // the global speed scale
    float scaledSpeed = 0;                     // follows ShotSpeed at each physics step
    engine::SpriteRenderer* rend = nullptr;    // of its own object; may be null
    engine::Ref<engine::Node> TowardsTarget;   // where a bounce sends it
    bool IsTowardsTarget = false, IsTowardsPlayer = false;
    bool _isIgnoreObstacle = false;
    int curCollisionCount = 0;

private:
    void setSprite();
    const ChangeMultiplierData* GetChangeMultiplierNum() const;
    void HitAndPierce(CombatEntity& target, float dmgAddition);
    void HitAndBounce(CombatEntity& target, float dmgAddition);
    bool IsNeedCatapult();
    int MaxCatapultCount();
    void LeaveGroupCount();

    engine::Ref<NewBulletGroup> _bulletGroup;
    std::shared_ptr<BaseSkill> _skill;
    const ChangeMultiplierData* _variant = nullptr;
    EntityList _catapultEntityList;
    engine::Subscription _unParent;
    Timer _eventCounter;
    float _passTime = 0, _lastCheckTime = 0;
    int _hasCatapultCount = 0, _hasCatapultOnTheWallCount = 0, _hasCatapultOnTheScreenCount = 0;
    int _maxCatapultCount = -1;   // stays when the shot is reused
    bool _isSummon = false, _isCounted = false;
    bool _emitterDestroyedFlag = false, _poolOrDestroyTriggered = false;
};

// AUTHORED for a class derived from ShotBase; it lists the base's fields too.
#define AUTHORED_EXPANDED(...) AUTHORED(__VA_ARGS__)
#define AUTHORED_SHOT(T, ...)                                                                                         \
    AUTHORED_EXPANDED(T, IsCheckOffScreen, Range, FlyTime, IsUseDefaultSprite, IgnoreGlobalSpeedScale, TrailParticle, \
                      ForceEffectRotation, InheritStartRotation, IsCatapult, ProbabilityCatapult, IsCatapultPlayer,   \
                      CatapultCount, IsCatapultOnTheWall, CatapultOnTheWallCount, CatapultOnTheScreenCount,           \
                      IsTowardsTargetsAlways, IsSetAdvance, HitsOnlyItsTarget,                                        \
                      ChangeMultiplier __VA_OPT__(, ) __VA_ARGS__)

}   // namespace game::battle
