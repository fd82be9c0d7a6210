/*
 * Two detached stages make the wave: MarkPoints shows the markers one by one, and starts a Land
 * task for each that waits and then summons. The landings therefore overlap with later markers.
 * Both stages check the owner after their waits, since it can be gone by then.
 */
#include "battle/skill/kinds/DragonSummon1.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/CancelTokenManager.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/CombatEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/skill/TargetFactory.h"
#include "engine/text/Parse.h"
#include "framework/table/Rows.h"
#include "tables/SkillCfg.h"
#include "tables/XMonsterCfg.h"

namespace game::battle {

namespace {

constexpr int markerEffect = 94;

}   // namespace

void DragonSummon1::DoSummon() {
    if (HasParams(2)) Detach(MarkPoints());
}

void DragonSummon1::AfterSummon() {
    if (Config().StartEffect.empty()) return;
    // Text that isn't a number shows no effect.
    if (const std::optional<int> effectId = engine::ParseInt(Config().StartEffect[0]))
        DoEffect(*effectId, engine::Vector3{0, 3, 0});
}

engine::Task<> DragonSummon1::MarkPoints() {
    // The index of a parameter is its group: [3, 1] asks for three points for ordinary monsters,
    // then one for an elite. Their markers appear at 0, 200, 400 and 600 ms, and the landings
    // follow from 1000 ms on.
    for (size_t group = 0; group < GetTypeParamsCfg().size(); ++group) {
        const auto points = Finder().GetPositions(Config().SkillPosition, IntParam(group), Owner->Camp);
        const EntityType type = group == 1 ? EntityType::Elite : EntityType::Monster;
        for (const engine::Vector3 point : points) {
            if (!IsOwnerPresent()) co_return;
            EffectManager::Ins()->ShowEffect(markerEffect, point);
            // The monster limit is asked when the marker appears, not at the landing. A full board
            // still gets the marker, but no monster.
            if (!Battle().Entities().MonsterLimit(1)) Detach(Land(type, point));
            co_await engine::Delay(200, TokenOf(CancelTokenType::EnemyBorn));
        }
    }
}

engine::Task<> DragonSummon1::Land(EntityType type, engine::Vector3 point) {
    co_await engine::Delay(1000, TokenOf(CancelTokenType::EnemyBorn));
    // Without the owner the wave may be over, and the monster would march between two turns.
    if (!IsOwnerPresent() || Owner->IsDead()) co_return;
    std::vector<int> ids;
    for (const XMonsterCfg& row : AllRows<XMonsterCfg>())
        if (EntityType(row.MonsterType) == type) ids.push_back(row.ID);
    // A type without rows would leave nothing to draw from, so nobody lands.
    if (!ids.empty()) SummonFromRow(ids[size_t(engine::SharedRandom().Range(0, int(ids.size())))], point);
}

}   // namespace game::battle
