/*
 * Lets the fighters found in the tables fight briefly and checks that they cast, have an effect
 * and leave nothing behind. Walk is a bench that notes the number of colliders and effects after
 * two quiet seconds; after a fight, ExpectNothingLeft clears the monsters and waits for these
 * numbers to return. CastWatch follows which timed skills are still due, and State is compared
 * before and after a trick to show that it did something. The last test keeps similar books with
 * engine-wide counts, over battles that are left halfway.
 */
#include "SkillBench.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "engine/diagnostics/Counts.h"
#include "engine/physics/Physics.h"
#include "framework/table/Rows.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/SkillCfg.h"
#include "tables/SkillListCfg.h"
#include "tables/XMonsterCfg.h"

#include <set>

// Walks the whole roster through short fights, so that a new row is covered without a test of its own.
namespace skill_test {
namespace {

constexpr int Puff = 5210011, Tough = 1000000;
constexpr ECamp Camps[] = {ECamp::Player, ECamp::Opponent};

// Notes which of an entity's timed skills have been cast.
class CastWatch {
public:
    // Skills without a cooldown are not waited for, so an entity that has no others counts as done
    // from the start. The entity must outlive its watch, which keeps a reference.
    explicit CastWatch(CombatEntity& entity) : _entity(entity) {
        for (const auto& skill : SkillComponent::Of(entity).Skills())
            if (skill->Config().SkillCD > 0) _waiting.insert(skill->ID);
    }
    bool AreAllCast() {
        // Just the latest cast can be seen here, so this has to be polled while the fight runs. Of
        // two casts between two calls, the first would be missed.
        if (const auto& last = SkillComponent::Of(_entity).LastSkill) _waiting.erase(last->ID);
        return _waiting.empty();
    }

private:
    CombatEntity& _entity;
    std::set<int> _waiting;
};

class Walk : public SkillBench {
public:
    explicit Walk(const BattleSetup& setup = {}) : SkillBench(setup) {
        // The baseline needs a settled scene, since later counts must match it exactly.
        Step(2s);
        _atRest = Leftovers();
    }

    MonsterEntity& March(ECamp camp, float speed = 1.5f) {
        MonsterEntity& monster = Send(camp, Puff, Tough, speed);
        // Without its skills the monster is a plain target that raises no shield when it is
        // wounded.
        monster.SkillComponent->Clear();
        return monster;
    }
    void ReleaseMonsters() {
        for (ECamp camp : Camps)
            for (MonsterEntity* monster : Entities().GetMonstersByCamp(camp)) Entities().ReleaseMonster(monster);
        Dummy({-8, 9, 0}, Tough, ECamp::Player);   // while it stands, no turn begins
    }
    void ExpectNothingLeft() {
        ReleaseMonsters();
        // Shots and effects get up to 900 frames to fade, 15 s at 60 frames a second. The loop
        // stops as soon as the counts match.
        for (int frame = 0; frame < 15 * 60 && Leftovers() != _atRest; ++frame) Frame();
        EXPECT_EQ(Leftovers(), _atRest) << "colliders and effects";
    }
    // Whatever a trick can change about the fighters.
    std::vector<int> State() const {
        // Positions are left out, so marching alone is no change. A birth or a death shows too,
        // because the entities are listed with their IDs.
        std::vector<int> state;
        const auto add = [&](const CombatEntity& entity) {
            state.insert(state.end(), {entity.InsID, Life(entity), int(entity.BuffComponent->GetAllBuffs().size())});
        };
        for (const auto& [insID, monster] : Entities().Monsters) add(*monster);
        for (ECamp camp : Camps) {
            for (const auto& [insID, hero] : Entities().GetHeros(Battle().GetInsID(camp))) add(*hero);
            state.push_back(Side(camp).SilverCoin);
        }
        return state;
    }

private:
    static std::pair<int, int> Leftovers() {
        return {engine::Physics::ColliderCount(), EffectManager::Ins()->Pool().InUseCount()};
    }

    std::pair<int, int> _atRest;
};

std::vector<int> HeroesOf(int heroCamp) {
    std::vector<int> ids;
    for (const HeroCfg& hero : AllRows<HeroCfg>())
        if (hero.CampType == heroCamp) ids.push_back(hero.ID);
    return ids;
}

// The pirate stands beside the path on both halves, and three monsters march past each.
void Fight(Walk& game, int heroId, int star) {
    SCOPED_TRACE(std::to_string(heroId) + " with " + std::to_string(star) + " stars");
    struct Half {
        HeroEntity& Pirate;
        CastWatch Casts;
        std::vector<MonsterEntity*> Enemies = {};
    };
    std::vector<Half> halves;
    for (ECamp camp : Camps) {
        HeroEntity& pirate = game.Place(camp, -1, heroId, star);
        halves.push_back({pirate, CastWatch(pirate)});
    }
    for (int i = 0; i < 3; ++i) {
        for (Half& half : halves) half.Enemies.push_back(&game.March(OtherCamp(half.Pirate.Camp)));
        game.Step(0.5s);
    }
    const auto isDone = [](Half& half) {
        const auto isHurt = [](const MonsterEntity* enemy) { return Loss(*enemy) > 0; };
        return half.Casts.AreAllCast() && std::ranges::any_of(half.Enemies, isHurt);
    };
    // count_if visits both halves at each poll. all_of would stop at an unfinished first half and
    // could miss a cast in the second.
    game.WaitUntil([&] { return std::ranges::count_if(halves, isDone) == 2; }, "his casts and a hit");
    for (Half& half : halves) game.Remove(half.Pirate);
    game.ReleaseMonsters();
}

TEST(RosterWalk, EveryPirateAtEveryStarCastsAndHurtsOnBothHalves) {
    Walk game;
    for (int heroId : HeroesOf(HeroCamp::Pirate)) {
        SCOPED_TRACE(heroId);
        for (int star = 1; star <= 5; ++star) Fight(game, heroId, star);
        game.ExpectNothingLeft();
    }
}

// The screen that presents a new hero fills the damage of his first attack into this text.
TEST(RosterWalk, EveryPirateHitsAsHardAsHisTextSays) {
    // No fight takes place here; the bench is there so that the tables are loaded.
    const Walk game;
    for (int heroId : HeroesOf(HeroCamp::Pirate)) {
        const auto& text = GetRow<SkillListCfg>(GetRow<HeroCfg>(heroId).SkillID[0]);
        const auto& firstStar = GetRow<SkillListCfg>(GetRow<HeroFightCfg>(heroId).SkilledID[0][0]);
        const CfgArray<int> damage = GetRow<SkillCfg>(firstStar.SkillEffect[0]).AttrDamage;
        EXPECT_EQ(text.SkillTextPara, damage.empty() ? 10000 : damage[2]) << heroId;   // a blast deals all of it
    }
}

TEST(RosterWalk, EverySeaMonsterAndBossCastsBleedsAndDies) {
    Walk game;
    std::vector<int> monsterIds;
    for (int heroId : HeroesOf(HeroCamp::SeaMonster))
        for (int id : GetRow<HeroFightCfg>(heroId).SummonMonsterId) monsterIds.push_back(id);
    for (const XMonsterCfg& row : AllRows<XMonsterCfg>())
        if (EntityType(row.MonsterType) == EntityType::Boss) monsterIds.push_back(row.ID);

    for (int monsterId : monsterIds) {
        SCOPED_TRACE(monsterId);
        // A trick needs someone to work on: this pirate can be hindered, and the companion with
        // 300 life on the next line can be healed, shielded or eaten.
        game.Passive(Polly, -1);
        Set(game.Dummy({-2.8f, -3.6f, 0}), AttrType::HP, 300);
        MonsterEntity& monster = game.Stand(monsterId, {-2.8f, -4.4f, 0});
        monster.MoveComponent->NextPathsIdx = 1;

        CastWatch casts(monster);
        const std::vector<int> before = game.State();
        // A monster without timed skills has nothing to cast, so no effect is asked of it and the
        // wait ends at once. For the others the flag keeps a change once seen, since a buff may
        // wear off before the last skill is cast.
        bool hasEffect = casts.AreAllCast();
        game.WaitUntil([&] { return (hasEffect |= game.State() != before) && casts.AreAllCast(); }, "its trick");

        // Passive skills answer the wounds and the death. The Fog Witch has put another pirate on the cell by now.
        HeroEntity& pirate = game.Passive(Polly, 1);
        Set(pirate, AttrType::BasicAtk, 200);
        const EntityRef victim = monster;
        const auto strike = [&] {
            // A strike can release the monster, so the reference is tested before it is followed
            // and again after the hit.
            if (victim) SkillComponent::Of(pirate).Skills().front()->OnCollisionEnter(pirate, *victim);
            return !victim;
        };
        game.WaitUntil(strike, "its death");
        // The loop runs over a copy, so that releasing a pearl cannot disturb it by changing the
        // list.
        for (DropItemNew* pearl : std::vector(game.Entities().DropItemNewList))
            game.Entities().ReleaseDropItemNew(*pearl);
        game.Remove(pirate);
        game.WaitUntil([&] { return !game.Cell(ECamp::Player, -1).IsMerging; }, "the cell");
        game.Remove(*game.Cell(ECamp::Player, -1).HeroEntity);
        game.ExpectNothingLeft();
    }
}

TEST(RosterWalk, EveryCaptainCastsOnBothHalves) {
    std::vector<int> captains;
    {
        // A Walk gets its crews when it is built, so the captains must be known before. The inner
        // block ends this battle before the first Walk begins.
        const BattleDriver loadsTheTables;
        captains = HeroesOf(HeroCamp::Captain);
    }
    for (int heroId : captains) {
        SCOPED_TRACE(heroId);
        const std::vector<int> crew = {Polly, 521001, heroId};
        Walk game({.Crew = crew, .OpponentCrew = crew});
        for (ECamp camp : Camps) {
            for (int i = 0; i < 3; ++i) {
                // Both sides get monsters, so the same loop serves captains who hit the enemy and
                // those who, like Bones, need a monster of their own.
                for (ECamp side : Camps) game.March(side);
                game.Step(1s);
            }
            const std::vector<int> before = game.State();
            BaseSkill& skill = *game.Battle().GetCaptainEntity(camp)->CaptainSkill;
            ASSERT_TRUE(skill.CanRelease());
            skill.StartCast(nullptr);
            game.Step(3s);
            EXPECT_NE(game.State(), before);
            game.ExpectNothingLeft();
        }
    }
}

TEST(RosterWalk, ABattleLeftInTheMiddleOfEveryAttackLeavesNothing) {
    constexpr int cells[] = {-1, 199, -201, 197, -3, -203, 0, 200, -200, 1, 201, -199, 3, 203, -197};
    BattleDriver game({.IsComputerOn = true, .IsPlayerScripted = true});
    game.PlayToTheEnd();   // the engine sets up some of its steps at their first use
    game.LeaveBattle();
    // The same 6 s pass after the battles below, so that their counts are taken equally long after
    // the end.
    game.Step(6s);
    const auto counts = engine::Counts();

    const std::vector<int> pirates = HeroesOf(HeroCamp::Pirate), captains = HeroesOf(HeroCamp::Captain);
    for (size_t round = 0; round < captains.size(); ++round) {
        game.StartBattle({.Seed = round + 2, .Crew = {{Polly, 521001, captains[round]}}});
        // The shift by the round moves the pirates along the 15 cells, so that with the next
        // captain they attack from other places.
        for (size_t i = 0; i < std::size(cells); ++i)
            game.Place(ECamp::Player, cells[i], pirates[(i + round) % pirates.size()], 5);
        for (int i = 0; i < 6; ++i) {
            game.Send(ECamp::Opponent, Puff, Tough);
            game.Step(0.6s);
        }
        game.Battle().GetCaptainEntity(ECamp::Player)->CaptainSkill->StartCast(nullptr);
        // Battles are left at a different moment each round, 400 ms after the cast, then 570 ms,
        // then 740 ms, to break off attacks at different stages.
        game.Step(round * 170ms + 400ms);
        game.LeaveBattle();
        game.Step(6s);
        EXPECT_EQ(engine::Counts(), counts) << "with captain " << captains[round];
    }
}

}   // namespace
}   // namespace skill_test
