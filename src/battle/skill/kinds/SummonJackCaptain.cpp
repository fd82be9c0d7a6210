/*
 * Replaces one monster of the owner's camp with a new one that takes over its spot, its path index
 * and part of its life. The skill can be cast while the camp has a living, born monster, and
 * births and deaths refresh the captain's skill button accordingly. The subscriptions for this
 * start in the constructor and end in OnRemove.
 */
#include "battle/skill/kinds/SummonJackCaptain.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/PathPoint.h"
#include "battle/core/XGameConfig.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "battle/entity/state/MonsterStateComponent.h"
#include "framework/ZaveDedi.h"

namespace game::battle {

SummonJackCaptain::SummonJackCaptain(const SkillCfg& config, CombatEntity& owner) : SummonSkill(config, owner) {
    // The callback holds a bare pointer to the skill, so the subscriptions must not outlive it.
    const auto check = [this](const engine::Args& args) {
        if (!args.empty()) CaptainSkillCheck(args[0].Get<MonsterEntity*>());
    };
    _monsterBorn = ZaveDedi::StrEventMgr().Add(BattleSkillEvent::OnMonsterBorn, check);
    _monsterDead = ZaveDedi::StrEventMgr().Add(BattleSkillEvent::OnMonsterDead, check);
}

// Uses the same test for born and living monsters as GetEndTarget. The cool-down plays no part
// here.
bool SummonJackCaptain::CanRelease() {
    for (const auto& [insID, monster] : Battle().Entities().Monsters)
        if (monster->Camp == Owner->Camp && monster->IsBorn && !monster->IsDead()) return true;
    return false;
}

void SummonJackCaptain::OnRemove() {
    SummonSkill::OnRemove();
    _monsterBorn.End();
    _monsterDead.End();
}

void SummonJackCaptain::DoSummon() {
    MonsterEntity* old = GetEndTarget();
    if (!old || !HasParams(2)) return;
    // The old monster is made idle and unbeatable but stays alive until the new one stands,
    // because its position, HP and path index are still read below.
    old->SetCanAttack(false);
    old->AttrComponent->SetValue(AttrType::Unbeatable, {.Override = 1});
    old->StateComponent->SetState(StateType::Idle);

    const engine::Vector3 position = old->Position();
    // With 400 HP left, a share of 5000 and a captain's MaxHP of 1000, the new life is 200 + 1000
    // = 1200. The share is taken from the current HP, so wounds lower it.
    const float share = GetTypeParamsCfg()[1] * float(old->GetAttValue(AttrType::HP)) / 10000.f;
    const auto life = float(engine::ToInt(share + float(Owner->GetAttValue(AttrType::MaxHP))));
    MonsterEntity& monster = CreateMonster(IntParam(0), position);
    // MaxHP and HP get the same value, so the new monster starts at full life.
    monster.AmendmentAttribute(AttrType::MaxHP, life);
    monster.AmendmentAttribute(AttrType::HP, life);
    monster.ConfigAttrFromMoster(*monster.Config, XGameConfig::Monster::TopQuality, monster, nullptr, {}, true);
    monster.HasInheritedLife = true;
    monster.OnBorn();
    monster.MoveComponent->NextPathsIdx = old->MoveComponent->NextPathsIdx;
    // Set again after OnBorn, so that the new monster ends up exactly where the old one stood.
    monster.EntityObj->SetPosition(position);
    if (FirstSkillEffect() > 0) DoEffect(FirstSkillEffect(), position);

    old->SetDead();
    SkillConditionLogic::Ins().ReportDeath(Owner, *old);
}

// Of the monsters on the earliest leg of the path, the one that is furthest from the leg's end.
MonsterEntity* SummonJackCaptain::GetEndTarget() const {
    engine::RecycledVector<MonsterEntity*> monsters = Battle().Entities().GetMonstersByCamp(Owner->Camp);
    std::erase_if(monsters, [](const MonsterEntity* monster) { return !monster->IsBorn || monster->IsDead(); });
    // A lower index means less of the path covered. With no monsters the loops are skipped and the
    // result is null.
    int firstLeg = std::numeric_limits<int>::max();
    for (const MonsterEntity* monster : monsters) firstLeg = std::min(firstLeg, monster->MoveComponent->NextPathsIdx);

    MonsterEntity* rearmost = nullptr;
    float furthest = 0;
    for (MonsterEntity* monster : monsters) {
        const PathPoint* goal = monster->MoveComponent->GetCurrPoint();
        if (monster->MoveComponent->NextPathsIdx != firstLeg || !goal) continue;
        // With distances 2 and 5 on leg 1 and 9 on leg 2, the monster at 5 is chosen. On a tie the
        // first one found stays.
        if (const float distance = Distance(monster->Position(), goal->Position()); distance > furthest) {
            furthest = distance;
            rearmost = monster;
        }
    }
    return rearmost;
}

// Events of the other camp are ignored, as are those that come after the captain's death.
void SummonJackCaptain::CaptainSkillCheck(const MonsterEntity* monster) {
    CaptainEntity* captain = AsCaptain(Owner);
    if (captain && monster && monster->Camp == captain->Camp && !captain->IsDead())
        captain->UpdateCaptainSkillUi(CanRelease());
}

}   // namespace game::battle
