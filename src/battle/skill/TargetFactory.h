#pragma once

#include "battle/core/BattleDefine.h"
#include "battle/entity/EntityList.h"
#include "engine/math/Vector.h"

#include <span>
#include <vector>

namespace engine {
class Node;
}

namespace game::battle {

class BaseBattle;
class BaseSkill;

// A battle's target finder: whom a skill hits, by its FilterCondition, and where on the map it lands. Every query reads
// the entity registry again, so nobody has to report births or deaths to it.
class TargetFactory {
public:
    using TargetList = EntityList;
    using Excluded = std::span<const EntityRef>;

    static constexpr float MAX_TARGET_DIS_X = 20;            // whoever is further right is parked off the board
    static constexpr engine::Vector3 TempPoint{0, -20, 0};   // "near" and "far" are measured from here

    explicit TargetFactory(BaseBattle& battle) : _battle(battle) {}

    // The first two search the camp's monsters, the others its heroes. A returned list is overwritten by the next
    // query, so copy it before you hit anybody.
    const TargetList& SelectTargets(const BaseSkill& skill, engine::Vector3 startPos, ECamp targetCamp,
                                    Excluded except = {});
    CombatEntity* SelectTarget(const BaseSkill& skill, engine::Vector3 startPos, ECamp targetCamp,
                               Excluded except = {});
    const TargetList& SelectHeroTargets(const BaseSkill& skill, ECamp camp);
    CombatEntity* SelectHeroTarget(const BaseSkill& skill, ECamp camp);
    int GetTargetCount(const CombatEntity* entity) const;

    // The range is a square around the point, and reaching the entity's collider is enough.
    static bool IsInRange(engine::Vector3 currPoint, const CombatEntity& targetEntity, float skillRange);
    static bool IsCanAdd(const CombatEntity& entity);   // it can be attacked now

    // Returns points of one of the map's placement areas: `num` random ones, or all of its fixed ones.
    engine::RecycledVector<engine::Vector3> GetPositions(int type, int num, ECamp camp);
    // Returns where the skill's SkillPosition puts its shots and effects.
    engine::RecycledVector<engine::Vector3> GetSkillPos(const CombatEntity& caster, const CombatEntity* target,
                                                        const BaseSkill& skill);

    // Nothing in the game calls these yet.

    // Returns the monsters of both camps around a point.
    const TargetList& SelectRangTargets(engine::Vector3 center, float range);
    // Return the attackable monsters of both camps: the nearest to TempPoint first, or the weakest first.
    const TargetList& MonsterTargetList() { return ListAll(ESortType::MinDis); }
    const TargetList& MonsterTargetListHP() { return ListAll(ESortType::MinHP); }

private:
    enum class ESortType { MinHP, MinDis };
    struct Candidate {
        CombatEntity* Entity;
        float Key;
        bool IsExcluded;
    };
    struct Search;

    const TargetList& ListAll(ESortType sortType);
    static float SortKey(const CombatEntity& monster, ESortType sortType);
    void GatherMonsters(const Search& search, ESortType sortType);
    void TakeSorted(const Search& search, ESortType sortType, bool isFromBack);
    void TakeAllInRange(const Search& search);
    void TakeHeroes(ECamp camp);
    void TakeRace(ECamp camp, int race);
    void KeepRandom(int num);

    BaseBattle& _battle;
    std::vector<Candidate> _candidates;
    TargetList _result;
    engine::Ref<engine::Node> _placements[2];   // the player's, the opponent's
};

}   // namespace game::battle
