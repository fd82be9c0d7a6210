/*
 * Tests one condition row by its kind: a chance is rolled, a state is read from the given entity,
 * and an event row must match the event raised and then compare its parameters with the event's
 * numbers or entities. Rates and chances are in ten-thousandths, so 2500 means a quarter. A check
 * can do more than answer: one event lowers a shared waiting time and another starts a timer, so
 * calling it twice is not the same as calling it once.
 */
#include "battle/skill/SkillConditionManager.h"

#include "battle/entity/BattleBlock.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "tables/SkillCfg.h"
#include "tables/SkillConditionCfg.h"

#include <algorithm>

namespace game::battle::SkillConditionManager {

namespace {

using enum ConditionType;

float HpRatio(const CombatEntity& entity) {
    return float(entity.GetAttValue(AttrType::HP)) / float(entity.GetAttValue(AttrType::MaxHP));
}

bool StateCondition(CombatEntity* entity, const SkillConditionCfg& cfg) {
    if (!entity || cfg.Params.empty()) return false;
    if (ConditionType(cfg.Condition) == AtSentinel) {
        // Only a hero can stand on a block here. Any other entity, or a hero without a block,
        // fails whichever value the row asks for.
        const BattleBlock* block = AsHero(entity) ? AsHero(entity)->GetBlock() : nullptr;
        return block && block->IsSentinel == (cfg.Params[0] == 1);
    }
    if (ConditionType(cfg.Condition) == HPBetween) {
        // Both bounds are exclusive: with 0 and 5000, a life of 30% passes as 3000, while exactly
        // 50% fails.
        const float life = HpRatio(*entity) * 10000.f;
        return cfg.Params.size() >= 2 && float(cfg.Params[0]) < life && life < float(cfg.Params[1]);
    }
    return entity->IsInConditionState(cfg);
}

// After so many seconds of the wave, the monster gets the skill's first buff.
void ScheduleSelfBuff(const SkillCfg& skillCfg, CombatEntity* entity, int seconds) {
    MonsterEntity* monster = AsMonster(entity);
    if (!monster || skillCfg.BuffId.empty()) return;
    monster->SetTimeCD(seconds, [monster, buffID = skillCfg.BuffId[0]] { monster->AddBuff(buffID, monster, monster); });
}

// The distances count in whole units, and the event passes each time a multiple of the step is crossed.
bool CrossesStep(int previous, int current, int step) {
    // With a step of 100, going from 250 to 310 passes because the remainder drops from 50 to 10,
    // and going from 210 to 290 does not. The test of the step comes first because a remainder by
    // 0 is undefined.
    return step > 0 && (current - previous > step || current % step < previous % step);
}

bool CheckEventCondition(const SkillCfg& skillCfg, const SkillConditionCfg& cfg, ConditionType event,
                         const ConditionArgs& args) {
    if (ConditionType(cfg.Condition) != event) return false;

    // The values below are read before any count is checked, and a missing parameter reads as 0,
    // so a case must call this before it relies on them.
    const auto has = [&](size_t params, int numbers) { return cfg.Params.size() >= params && args.Count >= numbers; };
    const int p0 = cfg.Params.empty() ? 0 : cfg.Params[0];
    const float threshold = float(p0) / 10000.f;
    const auto a0 = float(args.Numbers[0]), a1 = float(args.Numbers[1]);
    const int whole = engine::ToInt(args.Numbers[0]);

    switch (event) {
        case PickUpDrop:
            return args.Count == 0 || std::ranges::count(cfg.Params, whole) > 0;
        case AttackerHPLow:
        case BeAttackerHPLow:
            // Passes only on the change that crosses the threshold: with 3000, a fall from 0.35 to
            // 0.25 passes, but a further fall to 0.2 does not.
            return has(1, 2) && a0 > threshold && threshold >= a1;
        case AttackerHPHig:
        case BeAttackerHPHig:
            return has(1, 2) && a0 < threshold && threshold <= a1;
        case OnAddSkillSelf:
            return has(0, 1) && whole == skillCfg.ID;
        case StandTenSec: {
            // The shared time drops to this row's value even if the event brings no number and the
            // check then fails.
            float& idleThreshold = SkillConditionLogic::Ins().NeedCheckIdleStateTime;
            if (has(1, 0)) idleThreshold = std::min(idleThreshold, float(p0));
            return has(1, 1) && a0 >= float(p0);
        }
        case KillMonsterNum:
        case ShopRefresh:
            // A parameter of 0 passes only at a count of 0, which also avoids dividing by it. A
            // parameter of 5 passes at 0, 5, 10 and so on.
            return has(1, 1) && (p0 == 0 ? whole == 0 : int64_t(whole) % p0 == 0);
        case MoveDistance:
            return has(1, 2) && CrossesStep(whole, engine::ToInt(a1), p0);
        case WeaponDamage:
            return has(2, 1) && whole == p0 && PercentCondition(cfg.Params[1]);
        case GetQualityItem:
        case WallBeAttackCount:
        case HeroCombine:
            return has(1, 1) && whole == p0;
        case AttackCount:
        case PoisoningReach:
            return has(1, 1) && whole >= p0;
        case DeathBlow:
            return has(0, 1) && whole > 0;
        case SkillTargetHPValueRate:
            // The list is tested for being empty first, because all_of is true for an empty one.
            return has(1, 0) && !args.Entities.empty() &&
                   std::ranges::all_of(
                       args.Entities, [&](const EntityRef& entity) { return entity && HpRatio(*entity) <= threshold; });
        case MonsterCreateEndByTime:
            // The event's whole effect is the timer, so the row itself does not pass.
            if (has(1, 0) && !args.Entities.empty()) ScheduleSelfBuff(skillCfg, args.Entities[0].Get(), p0);
            return false;
        case WallDistanceLessThan:
            return has(1, 2) && a0 <= float(p0) && float(p0) < a1;
        default:
            return true;
    }
}

}   // namespace

bool CheckCondition(const SkillCfg& skillCfg, CombatEntity* entity, const SkillConditionCfg* cfg,
                    ConditionType condType, const ConditionArgs& args) {
    if (!cfg) return false;
    switch (ConditionKind(cfg->Type)) {
        case ConditionKind::Percent:
            return !cfg->Params.empty() && PercentCondition(cfg->Params[0]);
        case ConditionKind::State:
            return StateCondition(entity, *cfg);
        case ConditionKind::Event:
            return CheckEventCondition(skillCfg, *cfg, condType, args);
    }
    return false;
}

float Roll() { return engine::SharedRandom().Range(0.f, 10000.f); }

// The comparison is strict, so a chance of 0 cannot pass even on a roll of 0.
bool PercentCondition(int percent) { return Roll() < float(percent); }

}   // namespace game::battle::SkillConditionManager
