#pragma once

#include "battle/skill/BaseSkill.h"

namespace game::battle {

// The cast and the hit that all kinds share: warning, animation, charge, sound and shot; then damage, buffs and
// knock-back. By itself it is the kind Area. Most other kinds only replace Execute.
class CollisionSkill : public BaseSkill {
public:
    using BaseSkill::BaseSkill;

    bool CanRelease() override { return CheckReleaseStateAndCD() && CheckReleaseTargets(); }
    engine::Task<> DoSkill(EntityRef target) override;
    bool IsFinished() const override { return _isFinished; }
    void OnEndAttack(CombatEntity* attacker, CombatEntity* target) override;

protected:
    bool CheckReleaseStateAndCD() const;   // always true for a captain
    bool CheckReleaseTargets();
    bool IsOwnerFit() const;   // born, alive and not waiting

    virtual engine::Task<> Execute();
    // Completes when the hit is due. The owner may be gone by then: test IsOwnerPresent().
    virtual engine::Task<> Prepare();
    engine::Task<> DoAccumulationAsyncAction(bool holdsMonster);
    engine::Task<> Shoot();
    virtual void PlayAttackAnimation();
    void PlayHeroAnimation();                 // for a pirate or captain, and nothing for others
    void PlayEnemyAnimation();                // the other way round
    virtual int GetAnimationRestMs() const;   // what the cast waits for after Execute
    void OnBeginAttack();
    void DestroySelf();
    // Turns a pirate toward the entity.
    void UpdateEntityDir(const CombatEntity* target);

    void OnPreHit(CombatEntity& attacker, CombatEntity& target) override;
    void OnHit(CombatEntity& attacker, CombatEntity& target, float dmgAddition, ESkillCrit critType) override;
    void OnAfterHit(CombatEntity& attacker, CombatEntity& target) override;
    void OnLeaveArea(CombatEntity& attacker, CombatEntity& target) override;
    void CountHit(CombatEntity& attacker);
    virtual bool IsLethal(const CombatEntity& target, int damage) const;

    bool AddBuff(CombatEntity& attacker, CombatEntity* target);
    virtual void CheckAddBuff(CombatEntity* target);   // at the end of a cast that is not aimed at enemies
    bool CheckAllConditions(CombatEntity* target, CfgArray<int> conds);

    bool _isFinished = false;

private:
    bool CheckState() const;
    void PlayAttack();
    bool CheckDeathBlow(CombatEntity& attacker, CombatEntity& target, int damage);
    void Repel(CombatEntity& target);

    int _aniDuration = 0;   // milliseconds
};

}   // namespace game::battle
