#include "battle/skill/SightSelector.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/LayerUtility.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/skill/BaseSkill.h"
#include "engine/core/collection/StableSort.h"
#include "engine/math/Random.h"
#include "engine/physics/Physics.h"

#include <algorithm>

namespace game::battle {
namespace {

constexpr int allTargets = 99;

bool IsBlocked(engine::Vector2 from, engine::Vector2 to) {
    const engine::LayerBits obstacles = 1u << LayerUtility::ObstacleLayer();
    return !engine::Physics::RayCastAll(from, to - from, Distance(from, to), obstacles).empty();
}

EntityList Candidates(const BaseSkill& skill) {
    const CombatEntity& owner = *skill.Owner;
    EntityList found;
    const auto consider = [&](CombatEntity* other) {
        if (!other->IsDead() && Distance(owner.Position(), other->Position()) <= skill.GetAttRange() &&
            !IsBlocked(owner.Position().Plane(), other->Position().Plane()))
            found.push_back(other);
    };
    const EntityManager& entities = owner.Battle->Entities();
    if (owner.Type == EntityType::HERO)
        for (const auto& [insID, monster] : entities.Monsters) consider(monster);
    else
        for (const auto& [insID, hero] : entities.GetHerosByCamp(ECamp::Player)) consider(hero);
    return found;
}

}   // namespace

EntityList SelectInSight(const BaseSkill& skill, SightOrder order) {
    EntityList targets = Candidates(skill);
    const engine::Vector3 origin = skill.Owner->Position();
    switch (order) {
        case SightOrder::MinDistance:
            engine::StableSortBy(targets, [&](const EntityRef& each) { return Distance(origin, each->Position()); });
            break;
        case SightOrder::MinHp:
            engine::StableSortBy(targets, [](const EntityRef& each) { return each->GetAttValue(AttrType::HP); });
            break;
        case SightOrder::Random:
            for (int i = 0, size = int(targets.size()); i < size - 1; ++i)
                std::swap(targets[size_t(i)], targets[size_t(engine::SharedRandom().Range(i, size))]);
            break;
    }
    const CfgArray<int> filter = skill.GetFilterConditiontCfg();
    const int wanted = filter.empty() ? 1 : filter[0];
    if (wanted != allTargets) targets.resize(size_t(std::clamp(wanted, 0, int(targets.size()))));
    return targets;
}

}   // namespace game::battle
