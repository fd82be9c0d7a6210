#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/entity/ConditionType.h"
#include "battle/entity/buff/BuffDefine.h"
#include "engine/core/collection/OrderedMap.h"
#include "framework/manager/Singleton.h"

namespace engine {
class Node;
}

namespace game {
struct SkillCfg;
}

namespace game::battle {

class MonsterEntity;

// Where the battle reports the events that passive skills wait for. Each operation chooses whose skills may react and
// calls their CheckPassiveSkill, so anything may have changed when it returns. A null receiver is ignored.
class SkillConditionLogic : public Singleton<SkillConditionLogic> {
public:
    SkillConditionLogic();
    ~SkillConditionLogic();

    void Init();   // when a battle loads

    // Heroes and sides.
    void TimeTick(CombatEntity* entity, float idleTime);
    void EnterIdleStateByTime(CombatEntity* entity, float time);
    void EnterIdleState(CombatEntity* entity);
    void OnHeroCreated(CombatEntity* entity);
    void OnCrewComplete(int ownerInsID);   // after each new hero, and when a crew is back on the board on screen
    void OnHeroCombine(CombatEntity* fromEntity, CombatEntity* toEntity);
    void OnParrotEnergyAdd(int playerInsID);
    void SkillAdded(CombatEntity* entity, const SkillCfg& skillCfg);
    void RemoveBuff(EBuffRemoveType type, ECamp camp);   // from every hero of the camp

    // Monsters.
    void MonsterCreateEndByTime(CombatEntity* attacker);
    void OnMonsterSpawn(CombatEntity* entity, CombatEntity* monster);
    void OnMonsterStartMove(CombatEntity* entity);
    void MonsterTurningACorner(CombatEntity* entity);
    void OnMonsterArrive(CombatEntity* monster);
    void OnMonsterPoisoning(CombatEntity* monster, float currValue);
    void MonsterBeHPChange(CombatEntity* attacker, CombatEntity* target);
    void OnShieldHPGone(CombatEntity* entity);

    // Hits, in the order in which they come.
    void OnCheckAttacksCount(int skillID, CombatEntity* attacker);
    void CombatAttack(CombatEntity* attacker, CombatEntity* target, int num);
    void AttackSameTarget(CombatEntity* entity, CombatEntity* target);
    void OnLaserHitMainTarget(CombatEntity* attacker, CombatEntity* target);
    void OnLaserHitMainTarget(CombatEntity* attacker, const engine::Node& hitObject);   // if its entity is alive
    void OnBeforePlayerAttackSettlement(CombatEntity* attacker, CombatEntity* target);
    void OnEventOnDodge(CombatEntity* attacker, CombatEntity* target);
    void OnEventOnCrit(CombatEntity* attacker, CombatEntity* target);
    void OnSuckBloodEvent(CombatEntity* attacker, CombatEntity* target);
    void OnWhenHitEnemy(CombatEntity* attacker, CombatEntity* target);
    void AttackerHPChange(CombatEntity* attacker, int maxHp, int beforeHp, int afterHp);
    void BeAttackerHPChange(CombatEntity* attacker, CombatEntity* beAttacker, int maxHp, int beforeHp, int afterHp);
    void OnAttacksCount(int skillID, CombatEntity* attacker);

    // Reports a death to the killer, who may be null, and then to the victim. Only the first call of a life counts.
    void ReportDeath(CombatEntity* killer, CombatEntity& victim);
    void OnDead(CombatEntity* attacker, CombatEntity* target);

    // The shortest idle time, in seconds, that any passive skill of this battle waits for.
    float NeedCheckIdleStateTime = NeverIdleEnough;

    // Nothing in the game calls these yet.
    void EnterMoveState(CombatEntity* entity);
    void OnPlayerLvUp();
    void PlayerLvUp(CombatEntity* attacker);
    void OnEventOnRelive(CombatEntity* sender);
    void OnPickUpDrop(CombatEntity* entity, int dropId);
    void OnRunway(CombatEntity* entity);
    void OnSellWeapon(CombatEntity* entity);
    void OnGetTargetItem(CombatEntity* entity, int quality);
    void MoveDistance(CombatEntity* entity, float preDis, float curDis);

private:
    static constexpr float NeverIdleEnough = 100000;

    void CheckAllTargetMonsterDie(MonsterEntity& monster);

    engine::OrderedMap<int, int> _idleStamps;   // by hero: the whole seconds of its last idle tick
};

// The keys of CombatEntity's condition counters.
namespace ConditionCounter {
constexpr int AttackCount = 34;       // on the owner: hits of a skill
constexpr int ComboCount = 35;        // on the owner: hits on one target in a row
constexpr int DeathBlow = 36;         // on the target: it has survived this skill once
constexpr int ExtraDamage = 100001;   // on the target: what this skill adds to its damage, in 1/10,000
}   // namespace ConditionCounter

}   // namespace game::battle
