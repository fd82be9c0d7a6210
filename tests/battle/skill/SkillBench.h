/*
 * Gives the skill tests a battle they fully control, with helpers to place fighters, force
 * attributes and measure damage. Tests put monsters and pirates on the bench, cast by hand or let
 * time run, then read Life, Loss or Alive. Table rows that a test writes itself borrow their
 * arrays from Cells, so those arrays have to outlive the battle.
 */
#pragma once

#include "battle/entity/BattleBlock.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/buff/BuffComponent.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "battle/skill/BaseSkill.h"
#include "battle/skill/SkillComponent.h"
#include "engine/scene/Node.h"
#include "support/BattleDriver.h"

#include <gtest/gtest.h>

#include <deque>
#include <vector>

namespace skill_test {

using namespace game;
using namespace game::battle;
using namespace std::chrono_literals;
using engine::Vector3;

constexpr int Polly = 501001, Waddle = 502001, Hoot = 504001, Brass = 507001;
constexpr Vector3 MiddleCell{0, -4.4f, 0};   // the player's cell 0

inline void Set(CombatEntity& entity, AttrType type, float value) {
    entity.AttrComponent->SetValue(type, {.Override = value});
}
inline int Life(const CombatEntity& entity) { return entity.GetAttValue(AttrType::HP); }
inline int Loss(const CombatEntity& entity) { return entity.GetAttValue(AttrType::MaxHP) - Life(entity); }

// A battle in which no turn begins, with monsters that stand where they are put.
class SkillBench : public BattleDriver {
public:
    // Each bench thus starts with one monster of the player, far from the cells. Lists that cover
    // both camps include it, as in the six that TargetsFollowTheFilter expects.
    explicit SkillBench(const BattleSetup& setup = {}) : BattleDriver(setup) { Dummy({-8, 9, 0}, 1000, ECamp::Player); }

    MonsterEntity& Stand(int monsterId, Vector3 position, int life = 1000, ECamp camp = ECamp::Opponent) {
        // Send takes no position, so it is set afterwards. The last argument 0 keeps the monster
        // standing; the charge test passes 1 and sees one unit per second.
        MonsterEntity& monster = Send(camp, monsterId, life, 0);
        monster.EntityObj->SetPosition(position);
        return monster;
    }
    // A monster without tricks.
    MonsterEntity& Dummy(Vector3 position = MiddleCell, int life = 1000, ECamp camp = ECamp::Opponent) {
        MonsterEntity& monster = Stand(5210011, position, life, camp);
        monster.SkillComponent->Clear();
        return monster;
    }
    // A pirate of the player who attacks only when told to.
    HeroEntity& Passive(int heroId = Polly, int cell = 0, int star = 1) {
        HeroEntity& hero = Place(ECamp::Player, cell, heroId, star);
        hero.SkillComponent->SetAIActive(false);
        return hero;
    }
    // Frees the cell, so a loop can call Passive for the same cell again.
    static void Remove(HeroEntity& hero) { hero.GetBlock()->Synthesis(); }
    // Keeps the order of Monsters; callers that take back() as the newest one rely on it.
    std::vector<MonsterEntity*> Alive(int monsterId) const {
        std::vector<MonsterEntity*> found;
        for (const auto& [insID, monster] : Entities().Monsters)
            if (monster->ID == monsterId && monster->IsBorn && !monster->IsDead()) found.push_back(monster);
        return found;
    }
};

// Keeps the arrays of a row that a test writes itself. Declare it before the battle.
class Cells {
public:
    CfgArray<int> operator()(std::vector<int> values) { return std::span<const int>(_ints.emplace_back(values)); }
    CfgArray<float> Floats(std::vector<float> values) { return std::span<const float>(_floats.emplace_back(values)); }
    CfgArray<CfgArray<int>> Rows(const std::vector<std::vector<int>>& rows) {
        std::vector<CfgArray<int>>& kept = _rows.emplace_back();
        for (const std::vector<int>& row : rows) kept.push_back((*this)(row));
        // The span is taken after the loop, because push_back may move the elements of kept while
        // it grows.
        return std::span<const CfgArray<int>>(kept);
    }

private:
    // A deque leaves its elements in place when it grows at the end, so the spans handed out
    // earlier stay valid.
    std::deque<std::vector<int>> _ints;
    std::deque<std::vector<float>> _floats;
    std::deque<std::vector<CfgArray<int>>> _rows;
};

}   // namespace skill_test
