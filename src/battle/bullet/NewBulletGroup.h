#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Component.h"

#include <memory>
#include <optional>

namespace game::battle {

class BaseSkill;
class SpreadPattern;

// The root of a bullet group's template. It places and aims itself for a cast, decides whether the volley is critical
// and starts the pattern below it. Its shots take their skill from it.
//
// A group follows its owner's muzzle or its target, and is not a child of either. So it is never mirrored with a
// pirate, and his shots still land after he has been merged away. It parks itself when its owner is gone, his last
// volley is over and no shot is left.
class NewBulletGroup : public engine::Component {
public:
    static constexpr int Order = -1;   // moves and aims before its fire scripts and shots

    // Prepares the group for a cast. Returns false if it can't be placed.
    bool Init(std::shared_ptr<BaseSkill> skill);
    // Waits for the delay, then starts a volley. The group may be gone by then.
    static engine::Task<> DoFire(engine::Ref<NewBulletGroup> group, int delayShotTimeMs);
    void CritCheck();
    int PenetrasionCount() const;

    // Hides the group and releases its skill.
    void Park();
    bool IsParked() const { return !Skill; }

    void OnCreated() override;
    void OnFrame() override;

    int LayerIndex = 0;                     // the physics layer of its shots
    bool SetTargetDirection = false;        // at Init, turns its up axis away from the owner
    bool FollowTargetDirection = false;     // keeps pointing at the skill's target
    bool ParallelTargetDirection = false;   // keeps pointing straight up or down, to the target's side
    float ParallelTargetDirectionAngleOffset = 0;
    bool IsSetAdvance = false;   // aims ahead of a target that walks down the screen
    bool CritShare = false;      // one roll for all shots of a volley
    bool CritResetCD = false;    // a critical volley earns one more
    int ResetInterval = 200;     // milliseconds before that one
    // If above 0, a volley goes round the living targets at most this often, and fires no more shots than the skill's
    // FilterCondition counts. Otherwise every fire script fires, the spare ones at the last target.
    int ShotsPerTarget = 0;

    std::shared_ptr<BaseSkill> Skill;   // null while parked
    ESkillCrit CritType = ESkillCrit::Common;
    std::optional<engine::Vector3> TargetPos;   // of the current volley
    int FlyingShots = 0;                        // the shots count themselves

private:
    bool SetPosition();
    void SetLayer();
    void Aim();
    engine::Vector3 AimPoint() const;
    int GetVolleyMs() const;
    void Abandon();
    engine::Task<> FireExtraVolley();

    SpreadPattern* _spreadPattern = nullptr;
    engine::Ref<engine::Node> _seat;   // the node that it follows, if any
    engine::Vector3 _seatOffset;
    float _lastAngle = 0;
    int _volleyEndMs = 0;   // on the clock of the physics steps
    bool _isCanCritReset = true;
    bool _isAbandoned = false;
};
AUTHORED(NewBulletGroup, LayerIndex, SetTargetDirection, FollowTargetDirection, ParallelTargetDirection,
         ParallelTargetDirectionAngleOffset, IsSetAdvance, CritShare, CritResetCD, ResetInterval, ShotsPerTarget)

}   // namespace game::battle
