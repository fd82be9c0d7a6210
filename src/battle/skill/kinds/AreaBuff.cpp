/*
 * After the windup, gives the listed buffs to those heroes of the other camp whose hit point lies
 * within AttRange of the owner's attack point.
 */
#include "battle/skill/kinds/AreaBuff.h"

#include "battle/core/BaseBattle.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "engine/math/Numbers.h"
#include "tables/SkillCfg.h"

namespace game::battle {

engine::Task<> AreaBuff::Execute() {
    co_await Prepare();
    if (!IsOwnerPresent()) co_return;
    // The heroes are collected first, so that AddBuff doesn't run while the registry is being
    // iterated. Each reference is tested again before each buff.
    TargetList reached;
    for (const auto& [insID, hero] : Battle().Entities().GetHeros(Battle().GetInsID(OtherCamp(Owner->Camp))))
        if (Distance(hero->HitPoint(), Owner->AtkPoint()) <= Config().AttRange) reached.push_back(hero);
    for (const EntityRef& hero : reached) {
        for (float buffID : GetTypeParamsCfg())
            if (hero) hero->AddBuff(engine::ToInt(buffID), hero.Get(), Owner, InsID);
    }
    DoReleaseEffect();
}

}   // namespace game::battle
