/*
 * Kills a weaker or equal monster at once, but lets the eater grow only when the effect flying
 * from the victim reaches him. The flags set in between keep both monsters from being chosen as
 * prey by other casts.
 */
#include "battle/skill/kinds/SwallowSkill.h"

#include "battle/core/BaseBattle.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/attribute/AttributeComponent.h"

namespace game::battle {

engine::Task<> SwallowSkill::Execute() {
    const engine::Ref<MonsterEntity> eater = AsMonster(Owner);
    MonsterEntity* victim = eater && !eater->IsDead() ? GetSwallowTarget() : nullptr;
    if (!victim) return {};
    const CfgArray<float> params = GetTypeParamsCfg();
    // Read before the victim dies: 800 HP and a parameter of 2500 give 200.
    const float life = float(victim->GetAttValue(AttrType::HP)) / 10000.f * params[0];
    const engine::Vector3 start = victim->HitPoint();

    victim->IsSwallowed = eater->IsSwallowing = true;
    victim->SetDead();
    SkillConditionLogic::Ins().ReportDeath(Owner, *victim);

    // Life and size are captured by value, because the victim may be gone on arrival. If the eater
    // has died by then, the gain is lost.
    const auto grow = [eater, life, size = params[1]] {
        if (!eater || eater->IsDead()) return;
        eater->AttrComponent->SetValue(AttrType::MaxHP, {.Add = life});
        eater->AttrComponent->SetValue(AttrType::PlayerSize, {.Add = size});
        eater->IsSwallowing = false;
        eater->Battle->Listener().UpdateMonsterHP(eater->Camp);
    };
    EffectManager::Ins()->ShowEffect(FirstSkillEffect(),
                                     EffectFlight{start, *Owner, params[2], engine::RecycledCapture(grow)});
    return {};
}

MonsterEntity* SwallowSkill::GetSwallowTarget() {
    UpdateTarget();
    // Walked from the back, so the last suitable target is taken.
    for (auto target = SkillTargets.rbegin(); target != SkillTargets.rend(); ++target) {
        MonsterEntity* monster = AsMonster(target->Get());
        // An eater of quality 2 can take qualities 1 and 2 but not 3.
        if (monster && monster != Owner && !monster->IsSwallowed && !monster->IsSwallowing &&
            monster->Quality <= Owner->Quality)
            return monster;
    }
    return nullptr;
}

}   // namespace game::battle
