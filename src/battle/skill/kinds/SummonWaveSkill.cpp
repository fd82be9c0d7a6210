/*
 * Computes the birth points first and then fills them one by one. A monster owner goes through
 * Split, which bases the newcomer on him, while other owners use the common SummonFromRow. Both
 * receive the share of life as the first power-up factor.
 */
#include "battle/skill/kinds/SummonWaveSkill.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/XCommonTools.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "battle/skill/TargetFactory.h"
#include "engine/scene/Node.h"
#include "tables/SkillCfg.h"
#include "tables/XMonsterCfg.h"

namespace game::battle {

void SummonWaveSkill::DoSummon() {
    if (!HasParams(3)) return;
    const CfgArray<float> params = GetTypeParamsCfg();
    // 5000 gives 0.5. Without the parameter the share is 1, which is full life.
    const float hpRate = params.size() > 3 ? params[3] / 10000.f : 1;
    const float powerUp[] = {hpRate, 1};
    // The points are fixed before the first monster is made, so later changes to the owner don't
    // shift them.
    for (const engine::Vector3 point : GetBirthPoints(std::max(IntParam(1), 0))) {
        if (!IsOwnerPresent()) return;
        MonsterEntity* parent = AsMonster(Owner);
        MonsterEntity& monster = parent ? Split(*parent, point, hpRate) : SummonFromRow(IntParam(0), point, powerUp);
        if (params[2] > 0) ShowSummonEffect(monster);
    }
}

engine::RecycledVector<engine::Vector3> SummonWaveSkill::GetBirthPoints(int count) {
    const int place = Config().SkillPosition;
    if (place >= SkillPlace::FirstPlacement) return Finder().GetPositions(place, count, Owner->Camp);
    if (place == SkillPlace::OwnerExact)
        return engine::RecycledVector<engine::Vector3>(size_t(count), Owner->Position());

    engine::RecycledVector<engine::Vector3> points;
    for (int index = 0; index < count; ++index) {
        // Even indexes go left and odd ones right, each by its own random distance. A spread of
        // 1.5 allows up to 3 units.
        const float offset = engine::SharedRandom().Range(0.f, 2 * GetTypeParamsCfg()[2]);
        points.push_back(
            XCommonTools::AmendPosInSreen(GetOrigin() + engine::Vector3{index % 2 ? offset : -offset, 0, 0}));
    }
    return points;
}

MonsterEntity& SummonWaveSkill::Split(MonsterEntity& parent, engine::Vector3 point, float hpRate) {
    // If the parent has a power-up, each monster gets less of it than the one before.
    if (parent.PowerUp) {
        float& shared = parent.PowerUp->front();
        // This writes to the parent's own power-up, so the decline carries over to later casts.
        // From 1 with a rate of 0.5, the monsters get 0.5, 0.25 and 0.125. A value of 0 or less is
        // replaced by the rate.
        hpRate = shared = shared <= 0 ? hpRate : shared * hpRate;
    }
    const float powerUp[] = {hpRate, 1};
    // Needs a fifth parameter of exactly 1.
    const bool keepsWounds = GetTypeParamsCfg().size() > 4 && GetTypeParamsCfg()[4] == 1;
    HeroEntity* hero = Battle().GetHeroTemplate(parent.Camp, parent.Config->HeroID, parent.Quality);

    MonsterEntity& monster = CreateMonster(IntParam(0), point);
    monster.ConfigAttrFromMoster(*monster.Config, parent.Quality, parent, hero, powerUp, keepsWounds);
    // Handed on so that the offspring's own splits continue from the reduced value.
    if (parent.PowerUp) monster.PowerUp = parent.PowerUp;
    monster.OnBorn();
    // A parent that is still parked off the board leaves its offspring at the gate.
    if (point.Length() <= 100) {
        monster.EntityObj->SetPosition(point);
        monster.MoveComponent->NextPathsIdx = parent.MoveComponent->NextPathsIdx;
    }
    return monster;
}

}   // namespace game::battle
