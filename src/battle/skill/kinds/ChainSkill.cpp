/*
 * Runs the jumps of a chain as a detached task, so the cast doesn't wait for them. Each round
 * picks a monster that isn't in the chosen list yet, draws the bolt and calls the subclass's
 * Strike.
 */
#include "battle/skill/kinds/ChainSkill.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/CombatEntity.h"
#include "battle/skill/TargetFactory.h"

namespace game::battle {

int ChainSkill::GetLinkCount() const { return GetFilterConditiontCfg().size() > 1 ? GetFilterConditiontCfg()[1] : 0; }

void ChainSkill::StartChain(ECamp camp, int first, int max) { Detach(RunChain(camp, first, max)); }

engine::Task<> ChainSkill::RunChain(ECamp camp, int first, int max) {
    TargetList chosen;
    engine::Vector3 searchFrom = Owner->Position(), boltFrom = Owner->AtkPoint();
    // With `first` 1 and `max` 4 the strikes are 1, 2 and 3. A link count of 0 makes none.
    for (int times = first; times < max && Battle().InBattle() && IsOwnerPresent() && Owner->IsActive; ++times) {
        CombatEntity* target = Finder().SelectTarget(*this, searchFrom, camp, chosen);
        if (!target || target->IsDead()) co_return;
        chosen.push_back(target);
        // Read before Strike, so the next search and bolt start here even if the blow removes the
        // target.
        searchFrom = target->HitPoint();
        if (FirstSkillEffect() != 0)
            EffectManager::Ins()->ShowEffect(FirstSkillEffect(), EffectBolt{boltFrom, searchFrom});
        boltFrom = searchFrom;
        Strike(*target, times);
        co_await engine::Delay(100, TokenOf(CancelTokenType::Skill));
    }
}

}   // namespace game::battle
