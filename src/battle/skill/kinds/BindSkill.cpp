/*
 * Holds one target after the windup: the hero takes a pose, a rope effect links the two, and the
 * buffs go on. The cast then waits frame by frame until the longest buff has run out or either
 * side is gone.
 */
#include "battle/skill/kinds/BindSkill.h"

#include "battle/core/CancelTokenManager.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/anim/HeroAnimatorComponent.h"
#include "engine/core/Clock.h"
#include "framework/table/Rows.h"
#include "tables/XBuffCfg.h"

namespace game::battle {

engine::Task<> BindSkill::Execute() {
    HeroEntity* hero = AsHero(Owner);
    if (!hero) co_return;
    co_await Prepare();
    if (!IsOwnerPresent() || !CheckReleaseTargets()) co_return;

    const EntityRef target = FirstSkillTarget();
    UpdateEntityDir(target.Get());
    hero->AnimatorComponent->SetPose();
    EffectRef rope;
    if (FirstSkillEffect() != 0)
        rope = EffectManager::Ins()->ShowEffect(FirstSkillEffect(), EffectLine{*target, *hero});

    // The buffs may already have removed the target, which is why the loop tests the reference
    // before it reads anything from it.
    const float duration = Bind(*target);
    for (float elapsed = 0; elapsed < duration && IsOwnerPresent() && target && !target->IsDead();) {
        co_await engine::NextFrame(TokenOf(CancelTokenType::Skill));
        elapsed += engine::Clock::Dt();
    }
    // An early end of the loop also comes through here, so the rope goes with the hold. The hero
    // is a raw pointer, hence the owner check before it is used again.
    EffectManager::Ins()->ReleaseEffect(rope);
    if (IsOwnerPresent()) hero->AnimatorComponent->SetIdle();
}

float BindSkill::Bind(CombatEntity& target) {
    int seconds = 2;
    const BuffTable buffs = GetBuffCfg();
    for (size_t index = 0; index < buffs.Count; ++index) {
        if (!CheckAllConditions(&target, buffs[index].conds)) continue;
        target.AddBuff(buffs[index].buffID, &target, Owner, InsID);
        // Whole seconds count: a LifeTime of 3500 gives 3, while 1500 gives 1 and leaves the
        // minimum of 2.
        if (const auto* row = FindRow<XBuffCfg>(buffs[index].buffID)) seconds = std::max(seconds, row->LifeTime / 1000);
    }
    return float(seconds);
}

}   // namespace game::battle
