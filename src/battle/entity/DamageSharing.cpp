/*
 * Spreads one hit over a target and the monsters that share damage with it. ShareDamage gathers
 * the group and works out an equal part, TakeShare deals that part to each other member, and the
 * target's own part goes back to the caller.
 */
#include "battle/entity/DamageSharing.h"

#include "battle/core/BaseBattle.h"
#include "battle/entity/EntityList.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/buff/BuffComponent.h"

namespace game::battle {

namespace {

void TakeShare(CombatEntity* attacker, CombatEntity& member, int share) {
    // One shield point absorbs a whole share of any size: 3 points become 2 and TakeHurt is not
    // called.
    if (const int blocks = member.GetAttValue(AttrType::ShieldNumb); blocks >= 1)
        member.AttrComponent->SetValue(AttrType::ShieldNumb, {.Override = float(blocks - 1)});
    else if (!member.IsUnbeatable() && member.TakeHurt(attacker, share, true))
        SkillConditionLogic::Ins().ReportDeath(attacker, member);
}

}   // namespace

int ShareDamage(CombatEntity* attacker, MonsterEntity& target, int damage) {
    if (!target.BuffComponent->CheckShareBuff()) return damage;

    // A list of references, because hurting a member can change Monsters during a walk.
    EntityList group;
    for (const auto& [insID, monster] : target.Battle->Entities().Monsters) {
        if (monster->Camp == target.Camp && monster->IsBorn && !monster->IsDead() &&
            monster->BuffComponent->CheckShareBuff())
            group.push_back(monster);
    }
    if (group.empty()) return damage;

    // Whole division drops the remainder: 100 among 3 gives 33 each, and 2 among 3 gives 0.
    const int share = damage / int(group.size());
    for (const EntityRef& member : group)
        if (member && member.Get() != &target && !member->IsDead()) TakeShare(attacker, *member, share);
    return share;
}

}   // namespace game::battle
