/*
 * Picks the entities that a skill aims at and the points where it takes place. A search for
 * monsters collects those in range in sorted order, marks the excluded ones, and then takes as
 * many as the skill's filter asks for; heroes come straight from the entity manager without a test
 * of range. The selecting methods that return a list clear and refill the same one, so a caller
 * must be done with it, or have copied it, before the next selection on this factory.
 */
#include "battle/skill/TargetFactory.h"

#include "battle/core/BaseBattle.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/state/MonsterStateComponent.h"
#include "battle/skill/BaseSkill.h"
#include "data/hero/HeroTool.h"
#include "engine/core/Log.h"
#include "engine/core/collection/StableSort.h"
#include "engine/math/Numbers.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "tables/HeroCfg.h"
#include "tables/SkillCfg.h"

#include <algorithm>

namespace game::battle {

namespace {

// The entries of FilterCondition. A missing count is 1.
struct Filter {
    // A row of 3, 2, 1 means two random targets without the owner. An empty row gives type 0,
    // which no case of the selections handles as a filter.
    explicit Filter(CfgArray<int> row)
        : Type(ETargetType(row.empty() ? 0 : row[0])),
          Count(row.size() > 1 ? row[1] : 1),
          ExcludesOwner(row.size() > 2 && row[2] == 1) {}

    ETargetType Type;
    int Count;   // or the race
    bool ExcludesOwner;
};

bool IsHidden(const CombatEntity& entity) {
    return entity.GetAttValue(AttrType::Conceal) >= 1 || entity.GetAttValue(AttrType::Snake) >= 1;
}

CombatEntity* First(const TargetList& targets) { return targets.empty() ? nullptr : targets.front().Get(); }

}   // namespace

// The terms of one search, built by SelectTargets and passed down to its helpers. It refers to the
// owner without owning it.
struct TargetFactory::Search {
    const CombatEntity& Owner;
    engine::Vector3 StartPos;
    float Range;
    ECamp Camp;
    Excluded Except;
    Filter Wanted;

    bool Excludes(const CombatEntity& entity) const {
        if (Wanted.ExcludesOwner && &entity == &Owner) return true;
        // Entities are compared by address, so a reference that has become empty excludes nobody.
        return std::ranges::any_of(Except, [&](const EntityRef& other) { return other.Get() == &entity; });
    }
};

const TargetList& TargetFactory::SelectTargets(const BaseSkill& skill, engine::Vector3 startPos, ECamp targetCamp,
                                               Excluded except) {
    _result.clear();
    const Filter wanted(skill.GetFilterConditiontCfg());
    const Search search{*skill.Owner, startPos, skill.GetAttRange(), targetCamp, except, wanted};
    switch (wanted.Type) {
        case ETargetType::MinHP:
        case ETargetType::MaxHP:
            // The largest values use the same ascending order and are read from its back.
            TakeSorted(search, ESortType::MinHP, wanted.Type == ETargetType::MaxHP);
            break;
        case ETargetType::MinDis:
        case ETargetType::MaxDis:
            TakeSorted(search, ESortType::MinDis, wanted.Type == ETargetType::MaxDis);
            break;
        case ETargetType::Random:
            TakeAllInRange(search);
            KeepRandom(wanted.Count);
            break;
        case ETargetType::EnemySeaMonsterAndPirate:
            // Monsters must be in range, but the heroes and the captain are added wherever they
            // are, and the filter's count does not limit any of them.
            TakeAllInRange(search);
            TakeHeroes(targetCamp);
            if (CaptainEntity* captain = _battle.GetCaptainEntity(targetCamp)) _result.push_back(captain);
            break;
        case ETargetType::TargetRace:
            TakeRace(targetCamp, wanted.Count);
            break;
        // Chooses nobody, so the caller gets an empty list.
        case ETargetType::Target:
            break;
    }
    return _result;
}

CombatEntity* TargetFactory::SelectTarget(const BaseSkill& skill, engine::Vector3 startPos, ECamp targetCamp,
                                          Excluded except) {
    // This also overwrites the shared list, so a list obtained earlier changes with this call.
    return First(SelectTargets(skill, startPos, targetCamp, except));
}

const TargetList& TargetFactory::SelectHeroTargets(const BaseSkill& skill, ECamp camp) {
    _result.clear();
    // Without heroes in the camp the result is empty whatever the filter says, even for a race
    // that a monster would match.
    if (_battle.Entities().GetHeros(_battle.GetInsID(camp)).empty()) return _result;
    const Filter wanted(skill.GetFilterConditiontCfg());
    switch (wanted.Type) {
        case ETargetType::MinHP:   // heroes have no order of life or distance
        case ETargetType::MinDis:
        case ETargetType::Random:
            TakeHeroes(camp);
            KeepRandom(wanted.Count);
            break;
        case ETargetType::EnemySeaMonsterAndPirate:
            TakeHeroes(camp);
            break;
        case ETargetType::TargetRace:
            TakeRace(camp, wanted.Count);
            break;
        default:
            engine::Log(engine::LogLevel::Log, "skillCfg.FilterCondition Is Error!!!!");
    }
    return _result;
}

CombatEntity* TargetFactory::SelectHeroTarget(const BaseSkill& skill, ECamp camp) {
    return First(SelectHeroTargets(skill, camp));
}

int TargetFactory::GetTargetCount(const CombatEntity* entity) const {
    if (!entity) return 0;
    const EntityManager& entities = _battle.Entities();
    const bool huntsMonsters = entity->Type == EntityType::HERO || entity->Type == EntityType::Summon;
    return huntsMonsters ? entities.GetMonsterNum() : int(entities.Heros.size());
}

bool TargetFactory::IsInRange(engine::Vector3 currPoint, const CombatEntity& targetEntity, float skillRange) {
    // An entity without a scene object, or too far to the right, is out of range however long the
    // reach is.
    if (!targetEntity.EntityObj || targetEntity.Position().x > MAX_TARGET_DIS_X) return false;
    const engine::Collider* collider = targetEntity.GetCollider();
    // The distance runs to the nearest point of the collider, so a large target counts as soon as
    // its edge is within reach.
    const engine::Vector2 point =
        collider ? collider->ClosestPoint(currPoint.Plane()) : targetEntity.HitPoint().Plane();
    // The area is a square and not a circle: with a range of 3, a point 3 away on both axes is in,
    // although it is about 4.2 away.
    return std::abs(point.x - currPoint.x) <= skillRange && std::abs(point.y - currPoint.y) <= skillRange;
}

bool TargetFactory::IsCanAdd(const CombatEntity& entity) {
    return entity.CanBeAttacked && entity.IsActive && entity.GetAttValue(AttrType::HP) > 0 && !IsHidden(entity);
}

engine::RecycledVector<engine::Vector3> TargetFactory::GetPositions(int type, int num, ECamp camp) {
    engine::RecycledVector<engine::Vector3> points;
    if (type < SkillPlace::FirstPlacement) return points;

    const bool isPlayer = camp == ECamp::Player;
    engine::Ref<engine::Node>& root = _placements[isPlayer ? 0 : 1];
    // The search through the scene is made only while the stored reference for this camp is empty.
    if (!root) root = engine::Scene::Find(isPlayer ? "SkillPosition" : "SkillPositionPvp");
    const engine::Node* area = root ? root->Child(std::to_string(type)) : nullptr;
    if (!area) {
        engine::Log(engine::LogLevel::Error, "未找到技能位置父节点: ", type);
    } else if (const auto* sprite = area->Get<engine::SpriteRenderer>()) {
        // An area with a sprite gives the requested number of random points around its centre: a
        // size of 4 by 2 allows x from -2 to 2 and y from -1 to 1.
        const engine::Vector2 half = sprite->Size() / 2;
        for (int i = 0; i < num; ++i) {
            const float x = engine::SharedRandom().Range(-half.x, half.x);
            const float y = engine::SharedRandom().Range(-half.y, half.y);
            points.push_back(area->Position() + engine::Vector3{x, y, 0});
        }
    } else {
        // Without a sprite, the children mark the points. All of them are returned, and the
        // requested number is ignored.
        for (const engine::Node& point : area->Children()) points.push_back(point.Position());
    }
    return points;
}

engine::RecycledVector<engine::Vector3> TargetFactory::GetSkillPos(const CombatEntity& caster,
                                                                   const CombatEntity* target, const BaseSkill& skill) {
    switch (const int place = skill.Config().SkillPosition) {
        case SkillPlace::NextSkill:
            return {skill.nextSkillPos};
        case SkillPlace::Target:
            return {target ? target->HitPoint() : engine::Vector3()};
        case SkillPlace::Owner: {
            // The skill's animation decides which child of the caster's object is the starting
            // point. If that child is missing, the general attack point stands in.
            const std::string_view name = skill.GetSkillAnimCfg() == "SpecialAttack1" ? "AttPos1" : "AttPos";
            const engine::Node* muzzle = caster.EntityObj ? caster.EntityObj->Child(name) : nullptr;
            return {muzzle ? muzzle->Position() : caster.AtkPoint()};
        }
        default: {
            // OwnerExact lands here too and gets an empty list, since it is below FirstPlacement,
            // so callers must be ready for no points. The camp is that of the skill's owner, not
            // of the caster passed in.
            const CfgArray<float> params = skill.GetTypeParamsCfg();
            return GetPositions(place, params.empty() ? 1 : engine::ToInt(params[0]), skill.Owner->Camp);
        }
    }
}

const TargetList& TargetFactory::SelectRangTargets(engine::Vector3 center, float range) {
    _result.clear();
    for (const auto& [insID, monster] : _battle.Entities().Monsters) {
        // This selection is looser than IsCanAdd: it skips monsters by their state but tests
        // neither their life nor CanBeAttacked, nor their camp.
        const StateType state = monster->StateComponent->GetStateType();
        if (state == StateType::Perpare || state == StateType::Death) continue;
        if (monster->IsActive && !IsHidden(*monster) && IsInRange(center, *monster, range)) _result.push_back(monster);
    }
    return _result;
}

const TargetList& TargetFactory::ListAll(ESortType sortType) {
    _result.clear();
    for (const auto& [insID, monster] : _battle.Entities().Monsters)
        if (monster->Battle == &_battle && IsCanAdd(*monster)) _result.push_back(monster);
    // The sort is stable, so monsters with equal keys stay in the order of the entity manager.
    engine::StableSortBy(_result, [sortType](const EntityRef& monster) { return SortKey(*monster, sortType); });
    return _result;
}

float TargetFactory::SortKey(const CombatEntity& monster, ESortType sortType) {
    if (sortType == ESortType::MinHP) return float(monster.GetAttValue(AttrType::HP));
    // Distances are measured from TempPoint, while the search's StartPos only limits the range.
    // TempPoint therefore has to be set before anything is ordered by distance.
    return Distance(TempPoint, monster.HitPoint());
}

// Runs 50 times a second for each ready skill, so it orders only the monsters in range, and allocates nothing.
void TargetFactory::GatherMonsters(const Search& search, ESortType sortType) {
    _candidates.clear();
    for (const auto& [insID, monster] : _battle.Entities().Monsters) {
        if (monster->Battle != &_battle || monster->Camp != search.Camp ||
            !IsInRange(search.StartPos, *monster, search.Range))
            continue;
        if (!IsCanAdd(*monster)) continue;
        const float key = SortKey(*monster, sortType);
        // Inserting after equal keys keeps ties in the order of the entity manager: a new 5 goes
        // between an old 5 and an 8. Excluded monsters are stored with a mark, because TakeSorted
        // treats them differently for each order.
        _candidates.insert(std::ranges::upper_bound(_candidates, key, {}, &Candidate::Key),
                           {monster, key, search.Excludes(*monster)});
    }
}

// A count below 1 still takes the first that is in range.
void TargetFactory::TakeSorted(const Search& search, ESortType sortType, bool isFromBack) {
    GatherMonsters(search, sortType);
    // Ties are reversed as well, so the last of several equal monsters comes first.
    if (isFromBack) std::ranges::reverse(_candidates);
    for (const Candidate& candidate : _candidates) {
        // In the order of distance an excluded monster is passed over entirely. In the order of
        // life it still reaches the count test below, which matters only for a count below 1: the
        // search then ends there with nothing.
        if (candidate.IsExcluded && sortType == ESortType::MinDis) continue;
        if (!candidate.IsExcluded && !candidate.Entity->IsDead()) _result.push_back(candidate.Entity);
        if (int(_result.size()) >= search.Wanted.Count) return;
    }
}

// Never takes the owner's own monsters.
void TargetFactory::TakeAllInRange(const Search& search) {
    if (search.Camp == search.Owner.Camp) return;
    // The list comes out in order of distance, which stays visible when KeepRandom has nothing to
    // drop.
    GatherMonsters(search, ESortType::MinDis);
    for (const Candidate& candidate : _candidates)
        if (!candidate.IsExcluded && !candidate.Entity->IsDead()) _result.push_back(candidate.Entity);
}

void TargetFactory::TakeHeroes(ECamp camp) {
    for (const auto& [insID, hero] : _battle.Entities().GetHeros(_battle.GetInsID(camp))) _result.push_back(hero);
}

// Race 0 takes everybody.
void TargetFactory::TakeRace(ECamp camp, int race) {
    // An entity without a hero row matches only race 0. Monsters are judged by the hero row that
    // belongs to their own row.
    const auto isWanted = [race](const HeroCfg* hero) { return race == 0 || (hero && hero->HeroRace == race); };
    for (const auto& [insID, hero] : _battle.Entities().GetHeros(_battle.GetInsID(camp)))
        if (isWanted(hero->Config)) _result.push_back(hero);
    for (const auto& [insID, monster] : _battle.Entities().Monsters) {
        if (monster->Battle == &_battle && monster->Camp == camp &&
            isWanted(HeroTool::GetHeroCfgByMonsterCfg(*monster->Config)))
            _result.push_back(monster);
    }
}

// Keeps them in the order of drawing, or all in their own order if there are no more than that.
void TargetFactory::KeepRandom(int num) {
    const int size = int(_result.size());
    if (num >= size) return;
    for (int kept = 0; kept < num; ++kept) {
        // Each draw moves one entry to the front part and shifts the rest: from A B C D, drawing
        // index 2 and then index 3 gives C A B D and then C D A B, of which C D stay. Drawing from
        // the kept position onwards prevents the same entry from being picked twice.
        const auto drawn = _result.begin() + engine::SharedRandom().Range(kept, size);
        std::rotate(_result.begin() + kept, drawn, drawn + 1);
    }
    // A negative number draws nothing and empties the list.
    _result.resize(size_t(std::max(num, 0)));
}

}   // namespace game::battle
