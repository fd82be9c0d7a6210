/*
 * Hands its rounds to a detached task, so the cast ends right after the windup while the effects
 * go on. Each round looks for its target and position anew, and the rounds stop when the owner is
 * gone.
 */
#include "battle/skill/kinds/ContinuousSkill.h"

#include "battle/core/CancelTokenManager.h"
#include "battle/entity/CombatEntity.h"
#include "battle/skill/TargetFactory.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "tables/SkillCfg.h"

namespace game::battle {

engine::Task<> ContinuousSkill::Execute() {
    co_await Prepare();
    const CfgArray<float> params = GetTypeParamsCfg();
    if (GetSkillEffectCfg().empty() || params.empty()) co_return;
    // A missing second parameter means no delay between the rounds.
    Detach(Repeat(engine::ToInt(params[0]), params.size() > 1 ? engine::ToInt(params[1]) : 0));
}

engine::Task<> ContinuousSkill::Repeat(int times, int delayMs) {
    // Three rounds with a delay of 500 show at 0, 500 and 1000 ms. A round that finds no target
    // still counts.
    for (int round = 0; round < times && IsOwnerPresent(); ++round) {
        ShowRound();
        co_await engine::Delay(delayMs, TokenOf(CancelTokenType::Skill));
    }
}

void ContinuousSkill::ShowRound() {
    const bool isAimed = Config().SkillPosition == SkillPlace::Target;
    const CombatEntity* target = isAimed ? Finder().SelectTarget(*this, {}, OtherCamp(Owner->Camp)) : nullptr;
    if (isAimed && !target) return;
    const engine::RecycledVector<engine::Vector3> points = Finder().GetSkillPos(*Owner, target, *this);
    if (points.empty()) {
        engine::Log(engine::LogLevel::Error, "Skill ", ID, " has no point for its effects");
        return;
    }
    // All effects of a round appear at the first point, even if the placement gives several.
    for (int effectId : GetSkillEffectCfg())
        if (effectId > 0) DoEffect(effectId, points.front());
}

}   // namespace game::battle
