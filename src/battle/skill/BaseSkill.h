#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/entity/ConditionType.h"
#include "battle/entity/EntityList.h"
#include "battle/skill/SkillDefine.h"
#include "engine/core/event/Subscription.h"
#include "engine/core/task/Task.h"
#include "engine/math/Vector.h"
#include "framework/table/CfgArray.h"

#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace game {
struct SkillCfg;
struct SkillConditionCfg;
}   // namespace game

namespace game::battle {

class BaseBattle;
class BaseEffectNode;
class SkillComponent;
class SkillWarning;
class TargetFactory;

using TargetList = EntityList;

// One skill of one entity, made by SkillFactory from a row of Skill.csv: its cool-down, its choice of targets, its
// passive triggers, next skills and effects. CollisionSkill adds the cast and the hit.
//
// Skills are shared, because casts and shots go on after a skill has been removed. They are recycled, because next
// skills and combos are made anew for each cast.
class BaseSkill : public engine::Referable, public engine::Recycled, public std::enable_shared_from_this<BaseSkill> {
public:
    // A buff of the skill, and the SkillCondition rows that must all pass for it.
    struct BuffConditions {
        CfgArray<int> conds;
        int buffID = 0;
    };
    // The columns BuffCondition and BuffId, paired.
    struct BuffTable {
        CfgArray<CfgArray<int>> Conditions;
        CfgArray<int> BuffIds;
        size_t Count = 0;

        BuffConditions operator[](size_t index) const { return {Conditions[index], BuffIds[index]}; }
    };
    struct NextSkill {
        int ConditionID = 0, SkillID = 0;
    };

    BaseSkill(const SkillCfg& config, CombatEntity& owner);
    virtual ~BaseSkill();

    // The table's row. The readers below return a column as the owner's side sees it, after cards and skill levels.
    const SkillCfg& Config() const { return _config; }
    ESkillType Kind() const;
    bool IsInitiative() const;
    int GetSkillCDCfg() const;
    int GetDelayShotTimeCfg() const;
    std::string_view GetSkillAnimCfg() const;
    CfgArray<int> GetAttrDamageCfg() const;
    CfgArray<int> GetSkillEffectCfg() const;
    CfgArray<int> GetFilterConditiontCfg() const;
    CfgArray<float> GetTypeParamsCfg() const;
    NextSkill GetNextIDCfg() const;
    virtual BuffTable GetBuffCfg() const;
    std::string_view GetBulletCfg();   // the entries take turns
    void TickBulletConfigIndex() { ++_currBulletConfigIndex; }
    float GetAttrDamage() const;   // the factor of AttrDamage, or its plain value
    float GetAttRange() const;
    float GetRangeAdd() const;   // what cards have added to it

    // False once the owner has been released. It stays in memory, but a monster may have begun another life.
    bool IsOwnerPresent() const { return bool(_ownerLife); }
    BaseBattle& Battle() const;
    SkillComponent& OwnerSkills() const;
    // Returns so many milliseconds as they pass at the owner's attack speed.
    int AtAttackSpeed(int ms) const;

    // The cool-down, on the clock of the physics steps. First its length, then its course.
    void InitCD();                              // takes the first length from the row; casts take the later ones
    void UpdateCfgCDTime();                     // fits the length to the owner's attack speed
    bool CheckCD() const { return _checkCD; }   // it is over, and the skill is ready
    void UpdateCDTime();                        // ends it when its time has come; call it in each step
    void ResetCDTime();                         // begins the next one, after a cast
    void SetCDTimeInit();                       // begins it anew, now
    void InitCDTime();                          // the same, but a skill that is ready stays so
    void UsedForComboSkill();                   // never ready by itself, since another skill's cast sets it off

    // Targets. The first two look for those to attack now, and the others only answer.
    TargetList GetAttackTargets();
    void UpdateTarget();                      // stores them in SkillTargets
    CombatEntity* FirstSkillTarget() const;   // of the stored ones; may be null
    // Returns who gets the buffs of a passive skill.
    TargetList GetTarget(CombatEntity* target, ECamp skillCamp) const;

    // The cast. Whoever awaits DoSkill holds the skill meanwhile; StartCast does that and doesn't wait.
    virtual bool CanRelease() = 0;
    virtual engine::Task<> DoSkill(EntityRef target) = 0;
    void StartCast(CombatEntity* target);
    virtual bool IsFinished() const = 0;
    virtual void OnEndAttack(CombatEntity* attacker, CombatEntity* target) = 0;
    virtual void OnAdd() {}
    virtual void OnRemove();
    virtual void OnDead(CombatEntity& /*target*/) {}

    // Hits. Shots call these, and so do the kinds that strike without shots.
    void OnCollisionEnter(CombatEntity& attacker, CombatEntity& target, float dmgAddition = 0,
                          ESkillCrit critType = ESkillCrit::Common);
    void OnCollisionLeave(CombatEntity& attacker, CombatEntity& target) { OnLeaveArea(attacker, target); }
    void SetAttackSameTargetTimes(CombatEntity* attacker, CombatEntity* target);

    // Passive skills. The first casts the skill and gives its buffs if the event passes its conditions.
    bool TriggerCondition(CombatEntity* attacker, CombatEntity* target, ConditionType condType,
                          const ConditionArgs& args);
    void TriggerCondition(CombatEntity& attacker);   // gives a hero the buffs that hold as soon as he has the skill
    bool TriggerSpecialSkill(CombatEntity* attacker, CombatEntity* target, ConditionType condType,
                             const ConditionArgs& args);

    // Starts the next skill if its condition row is of this kind and names this event or attribute.
    void CheckNextSkill(CombatEntity* target, std::span<const engine::Vector3> positions, ConditionKind condType,
                        int condition);
    void OnShootFinished(std::span<const engine::Vector3> positions);
    bool CheckNextSkillCondition(int condID);

    // Shows an effect for this skill. One that can hit does so in the skill's name.
    engine::Ref<BaseEffectNode> ShowEffect(int effectId, engine::Vector3 position);

    const int ID;
    const int InsID;   // marks the buffs that it gave
    CombatEntity* const Owner;
    ESkillSourceType AddType = ESkillSourceType::Initiative;
    int WeaponIndex = 0;
    bool IsBondingSkill = false;   // no crits, damage bonuses or outright kills, and no gain from attack speed
    bool IsNextSkill = false;      // it strikes the target that it was given
    bool IsComboSkill = false;
    TargetList SkillTargets;
    EntityRef Target;   // of the current cast
    engine::Vector3 nextSkillPos;

    // Nothing in the game calls this yet.
    void SetBondsSkillTS(int currTS);   // the cool-down began so many milliseconds ago

protected:
    void BeginCast(CombatEntity* target);
    // Runs a task of this skill without waiting for it. It ends with the battle at the latest.
    void Detach(engine::Task<> task);
    TargetFactory& Finder() const;

    virtual void OnPreHit(CombatEntity& attacker, CombatEntity& target) = 0;
    virtual void OnHit(CombatEntity& attacker, CombatEntity& target, float dmgAddition, ESkillCrit critType) = 0;
    virtual void OnAfterHit(CombatEntity& attacker, CombatEntity& target) = 0;
    virtual void OnLeaveArea(CombatEntity& attacker, CombatEntity& target) = 0;
    void NextSkillConditionCheck(CombatEntity& target, EHurtType hurtType, int damage);
    void DoDamage(CombatEntity& target, int damage, EHurtType hurtType);
    void DoHemophagia(CombatEntity& attacker, CombatEntity& target, int hemophagia);
    void DoRepel(CombatEntity& target);

    void DoEarlyWarning();
    void HideEarlyWarning();
    virtual void DoSkillEffect();   // at the start of a cast
    void DoReleaseEffect();
    void DoPerpareEffect();
    void DoHitEffect(CombatEntity& target);
    void DoEffect(int effectId, std::string_view skeletonParentName);
    void DoEffect(int effectId, engine::Vector3 position);
    int FirstSkillEffect() const;   // 0 without one

private:
    const TargetList& FindTargets();
    bool CheckCondition(CombatEntity* attacker, CombatEntity* target, CfgArray<int> condition, ConditionType condType,
                        const ConditionArgs& args);
    void TriggerBuff(CombatEntity* attacker, CombatEntity* target, ConditionType condType, const ConditionArgs& args);
    const SkillConditionCfg* NextSkillConditionCfg();
    void StartNextSkill(CombatEntity* target, std::span<const engine::Vector3> positions);

    const SkillCfg& _config;
    const SkillCfg& _sideConfig;
    EntityRef _ownerLife;
    const SkillConditionCfg* _nextSkillConditionCfg = nullptr;
    engine::Ref<SkillWarning> _warning;
    TargetList _list;   // the answer of searches that need no finder
    int _lastAttackId = 0;
    size_t _currBulletConfigIndex = 0;

    bool _checkCD = false;
    int _cfgCDTime = 0;    // as the row gives it
    int _currCDTime = 0;   // less the cast's own time, at the owner's attack speed
    int _releaseTS = 0;    // when the running cool-down began; 0 before the first
    int _lastTK = 0;       // when the skill last became ready
    engine::Subscription _atkSpeedChanged;
};

}   // namespace game::battle
