/*
 * Decides when a passive skill goes off and when a skill starts its next one. An event reaches the
 * first TriggerCondition, which tests the row's conditions, starts the cast and then hands out the
 * buffs whose own conditions hold. For the next skill, NextSkillConditionCheck passes states and
 * events to CheckNextSkill, while OnShootFinished tests the rows of chance; both paths end in
 * StartNextSkill.
 */
#include "battle/entity/CombatEntity.h"
#include "battle/skill/BaseSkill.h"
#include "battle/skill/SkillComponent.h"
#include "battle/skill/SkillConditionManager.h"
#include "battle/skill/TriggerDepth.h"
#include "engine/scene/SceneLoad.h"
#include "framework/define/CommonConfig.h"
#include "framework/table/Rows.h"
#include "tables/SkillCfg.h"
#include "tables/SkillConditionCfg.h"

// What sets a passive skill off, and what a skill sets off next.
namespace game::battle {

namespace {

constexpr int testsAttacker = 2;   // in the column Target of a condition

// Returns whether a row can be tested as soon as a hero gets the skill: it must be about him, and not be random.
bool IsStanding(const SkillConditionCfg& row) {
    if (row.Target != 0 && row.Target != testsAttacker) return false;
    // Chance is in ten-thousandths, so 10000 is certain and counts as standing, while 9999 does
    // not.
    return ConditionKind(row.Type) != ConditionKind::Percent || (!row.Params.empty() && row.Params[0] == 10000);
}

}   // namespace

bool BaseSkill::TriggerCondition(CombatEntity* attacker, CombatEntity* target, ConditionType condType,
                                 const ConditionArgs& args) {
    if (!CheckCondition(attacker, target, _config.Condition, condType, args)) return false;
    const TriggerDepth depth;
    // The cast and its buffs can set off passive skills in turn. A chain that is too deep ends
    // here, before either has begun.
    if (depth.IsTooDeep(ID)) return false;
    StartCast(target);
    TriggerBuff(attacker, target, condType, args);
    return true;
}

// Takes the buffs in order and ends at the first that has no conditions or fails one. If the
// second of three fails, the first stays given and the third is not looked at.
void BaseSkill::TriggerCondition(CombatEntity& attacker) {
    const BuffTable buffs = GetBuffCfg();
    for (size_t index = 0; index < buffs.Count; ++index) {
        if (buffs[index].conds.empty()) return;
        for (int id : buffs[index].conds) {
            const SkillConditionCfg* row = FindRow<SkillConditionCfg>(id);
            if (!row || !IsStanding(*row)) return;
            // No event has happened, so the row's own Condition is passed as the event.
            if (!SkillConditionManager::CheckCondition(_config, &attacker, row, ConditionType(row->Condition))) return;
        }
        Owner->AddBuff(buffs[index].buffID, Owner, Owner, InsID);
    }
}

bool BaseSkill::TriggerSpecialSkill(CombatEntity* attacker, CombatEntity* target, ConditionType condType,
                                    const ConditionArgs& args) {
    // Only answers; the cast and the buffs are left to the caller.
    return CheckCondition(attacker, target, _config.Condition, condType, args);
}

void BaseSkill::CheckNextSkill(CombatEntity* target, std::span<const engine::Vector3> positions, ConditionKind condType,
                               int condition) {
    const SkillConditionCfg* row = NextSkillConditionCfg();
    if (!row || ConditionKind(row->Type) != condType || row->Condition != condition) return;
    // Hits that arrive once another scene is active start nothing.
    if (engine::ActiveScene() == CommonConfig::SceneConfig::CombatSceneName) StartNextSkill(target, positions);
}

void BaseSkill::OnShootFinished(std::span<const engine::Vector3> positions) {
    const SkillConditionCfg* row = NextSkillConditionCfg();
    // Rows of other kinds wait for CheckNextSkill. There is no single target here, so the test
    // gets null and the next skill gets the positions.
    if (!row || ConditionKind(row->Type) != ConditionKind::Percent) return;
    if (SkillConditionManager::CheckCondition(_config, nullptr, row)) StartNextSkill(nullptr, positions);
}

bool BaseSkill::CheckNextSkillCondition(int condID) {
    return SkillConditionManager::CheckCondition(_config, Owner, FindRow<SkillConditionCfg>(condID));
}

void BaseSkill::NextSkillConditionCheck(CombatEntity& target, EHurtType hurtType, int damage) {
    if (NextSkillConditionCfg()) {
        for (AttrType state : {AttrType::Bleeding, AttrType::Frozen, AttrType::Burning, AttrType::Poisoning})
            if (target.GetAttValue(state) > 0) CheckNextSkill(&target, {}, ConditionKind::State, int(state));
    }
    if (hurtType == EHurtType::Hemophagia)
        CheckNextSkill(&target, {}, ConditionKind::Event, int(ConditionType::SuckBlood));
    if (hurtType != EHurtType::Crit) return;
    CheckNextSkill(&target, {}, ConditionKind::Event, int(ConditionType::Crit));
    // Compared with the HP at this moment, so the call must come before the damage is taken off:
    // 120 against 100 is a kill, 80 is not.
    if (damage >= target.GetAttValue(AttrType::HP))
        OwnerSkills().CheckPassiveSkill(Owner, &target, ConditionType::CritKill);
}

// An empty list never passes.
bool BaseSkill::CheckCondition(CombatEntity* attacker, CombatEntity* target, CfgArray<int> condition,
                               ConditionType condType, const ConditionArgs& args) {
    for (int id : condition) {
        // An ID of 0 is a blank entry: {0, 5} tests just row 5, and {0} passes without a test.
        if (id == 0) continue;
        const SkillConditionCfg* row = FindRow<SkillConditionCfg>(id);
        CombatEntity* tested = row && row->Target == testsAttacker ? attacker : target;
        if (!SkillConditionManager::CheckCondition(_config, tested, row, condType, args)) return false;
    }
    return !condition.empty();
}

void BaseSkill::TriggerBuff(CombatEntity* attacker, CombatEntity* target, ConditionType condType,
                            const ConditionArgs& args) {
    const BuffTable buffs = GetBuffCfg();
    for (size_t index = 0; index < buffs.Count; ++index) {
        if (!CheckCondition(attacker, target, buffs[index].conds, condType, args)) continue;
        // An event without an attacker counts for the owner's side. Empty entries, such as a null
        // target, are skipped.
        for (const EntityRef& receiver : GetTarget(target, (attacker ? attacker : Owner)->Camp))
            if (receiver) receiver->AddBuff(buffs[index].buffID, receiver.Get(), attacker, InsID);
    }
}

const SkillConditionCfg* BaseSkill::NextSkillConditionCfg() {
    const int id = GetNextIDCfg().ConditionID;
    // A row once found is kept for the skill's life, even if the ID changes later; one that was
    // not found is looked up again at the next call.
    if (!_nextSkillConditionCfg && id != 0) _nextSkillConditionCfg = FindRow<SkillConditionCfg>(id);
    return _nextSkillConditionCfg;
}

// The shell of a pirate who has merged meanwhile still explodes. A released monster may be somebody else by now.
void BaseSkill::StartNextSkill(CombatEntity* target, std::span<const engine::Vector3> positions) {
    if (IsOwnerPresent() || Owner->Type == EntityType::HERO)
        OwnerSkills().OnDoNextSkill(GetNextIDCfg().SkillID, target, positions);
}

}   // namespace game::battle
