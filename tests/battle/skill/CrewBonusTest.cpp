// Follows everything that strengthens a crew between battles into a fight: technologies, level bonuses, bonds and
// leaders. Each row must show on the pirate who shoots or on the sea monster that marches.
#include "SkillBench.h"
#include "data/blocks/TechnologyData.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Callback.h"
#include "features/hero/HeroRoleManager.h"
#include "framework/table/Rows.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/HeroRacialBondCfg.h"
#include "tables/SkillListCfg.h"
#include "tables/TechnologyCfg.h"
#include "tables/XMonsterCfg.h"

#include <map>
#include <set>

namespace skill_test {
namespace {

// Plays pairs of battles, one with a strengthening and one without, and expects some figure to be
// higher in the first. Fight changes the player's data before the battle loads, sets out the
// pirates, starts a turn and hands one pirate and one marching monster to the two Measure methods.
// These reduce each to named numbers, which Gains compares name by name. The last test reads a
// monster's attributes directly instead.
constexpr int Drake = 513001, PuffHero = 521001, Redbeard = 601001;
constexpr ECamp Mine = ECamp::Player, Enemy = ECamp::Opponent;

// Of one pirate, and of one sea monster of the player's running wave. More is better for him.
struct Figures {
    std::map<std::string, double> Pirate, Monster;
};

// Returns the figures that have grown. No row promises less than half a percent.
std::string Gains(const std::map<std::string, double>& before, const std::map<std::string, double>& after) {
    std::string gains;
    // From 1000 a figure has to pass 1005; from 0 it has to pass 1e-9, so rounding isn't taken for
    // growth. Losses are ignored. Both maps need the same names, because `at` throws for one that
    // is absent.
    for (const auto& [name, value] : after)
        if (value > before.at(name) * 1.005 + 1e-9) gains += name + " ";
    return gains;
}

class Voyage : public BattleDriver {
public:
    // Both heroes belong to the crew. `prepare` changes the player's data before the battle loads.
    Figures Fight(const std::vector<int>& crew, int pirateId, int monsterId, const engine::Callback<void()>& prepare) {
        LeaveBattle();
        StartBattle({.Crew = crew, .BeforeLoading = prepare});
        std::vector<int> pirates = crew;
        std::erase_if(pirates, [](int id) { return GetRow<HeroCfg>(id).CampType != HeroCamp::Pirate; });
        // Fight measures whoever stands on cell 0, so the chosen pirate goes to the front. He has
        // to be in `crew` and of the pirate camp, since the search result is used at once.
        std::swap(pirates.front(), *std::ranges::find(pirates, pirateId));
        // Four pirates send a monster of each kind.
        for (size_t i = 0; i < 4; ++i) {
            const int cell = std::array{0, 1, 200, -199}[i];
            // A short list repeats: with two pirates, the first takes cells 0 and 200. Their AI is
            // off, so Strike alone decides when they hit.
            Place(Mine, cell, pirates[i % pirates.size()]).SkillComponent->SetAIActive(false);
        }
        StartTurn();
        for (MonsterEntity* monster : Entities().GetMonstersByCamp(Enemy)) Set(*monster, AttrType::Speed, 0);
        const engine::RecycledVector<MonsterEntity*> wave = Entities().GetMonstersByCamp(Mine);
        const auto own = std::ranges::find(wave, monsterId, [](const auto* each) { return each->Config->HeroID; });
        if (own == wave.end()) throw std::runtime_error("the wave lacks " + std::to_string(monsterId));
        WaitUntil([&] { return (*own)->IsBorn; }, "its birth");
        return {Measure(*Cell(Mine, 0).HeroEntity), Measure(**own)};
    }

private:
    // Returns the life that so many hits take. Each hit draws the same chances in every battle.
    static double Strike(HeroEntity& pirate, MonsterEntity& monster, int hits) {
        double loss = 0;
        for (int hit = 0; hit < hits; ++hit) {
            // Refilling the life makes Loss the cost of this hit alone and keeps the hits from
            // adding up to a death.
            Set(monster, AttrType::HP, monster.GetAttValueF(AttrType::MaxHP));
            // With its number as the seed, hit 7 draws the same chances whatever hit 6 used up. A
            // difference between two sums then comes from the bonus and not from luck.
            engine::SharedRandom() = engine::Rng(uint64_t(hit));
            SkillComponent::Of(pirate).Skills().front()->OnCollisionEnter(pirate, monster);
            loss += Loss(monster);
        }
        return loss;
    }

    std::map<std::string, double> Measure(HeroEntity& pirate) {
        MonsterEntity& target = Send(Enemy, 5210011, 1000000, 0);
        target.SkillComponent->Clear();
        // Added and not set, so a bonus to the rate itself still counts. With crits among the
        // hits, a bonus to their damage shows too.
        pirate.AttrComponent->AddValue(AttrType::CritRate, AttrParamFlag::Value, 5000);
        return {{"damage", Strike(pirate, target, 1000)},
                {"pace", 1.0 / SkillComponent::Of(pirate).Skills().front()->AtAttackSpeed(100000)}};
    }

    std::map<std::string, double> Measure(MonsterEntity& monster) {
        // Read before the next line stops the monster for the shooting.
        const double speed = monster.MoveComponent->GetSpeed();
        Set(monster, AttrType::Speed, 0);
        HeroEntity& shooter = Place(Enemy, 0, Drake);
        shooter.SkillComponent->SetAIActive(false);
        Set(shooter, AttrType::BasicAtk, 60);
        Set(shooter, AttrType::CritRate, 0);
        // These single hits come first, because the thousand below would use up a shield that
        // blocks a number of hits. Ten is the limit, so an unhurt monster can't hold the loop.
        int blocked = 0;
        while (blocked < 10 && Strike(shooter, monster, 1) == 0) ++blocked;
        // Toughness grows with more life and with less damage taken. If a thousand hits take
        // 60000, a life of 300 gives 0.005 and one of 330 gives 0.0055.
        const double life = monster.GetAttValue(AttrType::MaxHP), loss = Strike(shooter, monster, 1000);
        Set(monster, AttrType::HP, float(life / 2));
        Step(1.2s);
        return {{"blocked hits", blocked},
                {"toughness", life / loss},
                {"speed", speed},
                {"healing", Life(monster) - std::floor(life / 2)}};
    }
};

// Replaces what was learnt before, so an earlier row doesn't add to this one. UpdateAttr comes
// last, after both lists are final. An empty argument gives the untaught crew.
void Learn(const std::vector<const TechnologyCfg*>& technologies) {
    auto& data = GetData<TechnologyData>();
    data.UnLockNormalTechs = {};
    data.UnLockSpecialTechs = {};
    for (const TechnologyCfg* technology : technologies) data.UnlockTech(technology->ID, technology->Type);
    data.UpdateAttr();
}

void Train(int heroId, int level) { HeroRoleManager::Ins().GetHeroDataWithCid(heroId)->Lv = level; }

std::vector<int> HeroesOf(int camp, const std::function<bool(const HeroCfg&)>& test) {
    std::vector<int> ids;
    for (const HeroCfg& hero : AllRows<HeroCfg>())
        if (hero.CampType == camp && hero.IsShow == 1 && test(hero)) ids.push_back(hero.ID);
    return ids;
}

}   // namespace

TEST(CrewBonuses, EveryTechnologyReachesTheFight) {
    Voyage game;
    const std::vector<int> crew = {Brass, PuffHero, Redbeard};
    const auto fightWith = [&](const std::vector<const TechnologyCfg*>& technologies) {
        return game.Fight(crew, Brass, PuffHero, [&] { Learn(technologies); });
    };
    const Figures untaught = fightWith({});
    std::set<std::vector<std::vector<int>>> seen;   // most technologies repeat an earlier one
    for (const TechnologyCfg& technology : AllRows<TechnologyCfg>()) {
        // The key is the type in a list of its own and then the parameter rows: type 3 with one
        // row {1, 200} becomes {{3}, {1, 200}}. The ID is left out, so equal effects are fought
        // once.
        std::vector<std::vector<int>> effect = {{technology.ValueType}};
        for (const CfgArray<int>& row : technology.ValueParam) effect.emplace_back(row.begin(), row.end());
        if (!seen.insert(effect).second) continue;
        const Figures taught = fightWith({&technology});
        EXPECT_NE(Gains(untaught.Pirate, taught.Pirate) + Gains(untaught.Monster, taught.Monster), "") << technology.ID;
    }
}

// Level by level: one hero of each camp reaches it, and another is measured.
TEST(CrewBonuses, EveryLevelBonusReachesTheRestOfTheCrew) {
    Voyage game;
    // These two train while Brass and PuffHero are measured, so a gain shows that the bonus
    // reaches heroes who didn't earn it.
    const std::map<int, int> trained = {{HeroCamp::Pirate, Polly}, {HeroCamp::SeaMonster, 522001}};
    std::set<int> levels, reached;
    for (const auto& [camp, heroId] : trained)
        for (const CfgArray<int>& bonus : GetRow<HeroCfg>(heroId).SkilledText) levels.insert(bonus[0]);
    for (int level : levels) {
        const auto fightAt = [&](int reachedLevel) {
            return game.Fight({Brass, Polly, PuffHero, 522001, Redbeard}, Brass, PuffHero, [&] {
                for (const auto& each : trained) Train(each.second, reachedLevel);
            });
        };
        // For a bonus at level 10 the fights are at 9 and 10. Both heroes change together, and
        // each camp's bonus is looked for in its own figures.
        const Figures before = fightAt(level - 1), after = fightAt(level);
        for (const auto& [camp, heroId] : trained) {
            for (const CfgArray<int>& bonus : GetRow<HeroCfg>(heroId).SkilledText) {
                if (bonus[0] != level) continue;
                EXPECT_NE(camp == HeroCamp::Pirate ? Gains(before.Pirate, after.Pirate)
                                                   : Gains(before.Monster, after.Monster),
                          "")
                    << bonus[1];
                reached.insert(bonus[1]);
            }
        }
    }
    // Two heroes were trained. This fails if a hero outside the captains' camp has a bonus that
    // neither of them teaches.
    for (const HeroCfg& hero : AllRows<HeroCfg>()) {
        if (hero.CampType == HeroCamp::Captain) continue;
        for (const CfgArray<int>& bonus : hero.SkilledText)
            EXPECT_TRUE(reached.contains(bonus[1])) << "nobody here has learnt " << bonus[1];
    }
}

TEST(CrewBonuses, EveryBondReachesTheFight) {
    Voyage game;
    const std::vector<int> kin = HeroesOf(HeroCamp::Pirate, [](const HeroCfg&hero) { return hero.HeroRace == 101; }),
                           shoal =
                               HeroesOf(HeroCamp::SeaMonster, [](const HeroCfg&hero) { return hero.HeroRace == 201; });
    // Takes the first `count` of either race, so both lists need at least four heroes.
    const auto fightWith = [&](int count) {
        std::vector<int> crew = {Redbeard};
        for (const auto* race : {&kin, &shoal}) crew.insert(crew.end(), race->begin(), race->begin() + count);
        return game.Fight(crew, kin[0], shoal[0], [] {});
    };
    std::map<int, Figures> byCount;
    for (int count = 1; count <= 4; ++count) byCount[count] = fightWith(count);
    for (const HeroRacialBondCfg& bond : AllRows<HeroRacialBondCfg>()) {
        // A bond for three is the step from two to three. With counts from 1 to 4, a bond for
        // fewer than 2 or more than 4 makes `at` throw.
        const Figures &fewer = byCount.at(bond.SameRaceNum - 1), &enough = byCount.at(bond.SameRaceNum);
        EXPECT_NE(bond.CampType == HeroCamp::Pirate ? Gains(fewer.Pirate, enough.Pirate)
                                                    : Gains(fewer.Monster, enough.Monster),
                  "")
            << bond.ID;
    }
}

TEST(CrewBonuses, EveryLeaderLeads) {
    Voyage game;
    for (int camp : {HeroCamp::Pirate, HeroCamp::SeaMonster}) {
        for (int leader : HeroesOf(camp, [](const HeroCfg& hero) {
                 return GetRow<HeroFightCfg>(hero.HeroFightStarID).LeaderSkilledID > 0;
             })) {
            const bool isPirate = camp == HeroCamp::Pirate;
            // The leader is in the crew both times, and his skill is what gets switched. A pirate
            // leader is judged by Brass's figures, a sea monster by those of its own marching
            // monster.
            const auto fightUnder = [&](bool leads) {
                return game.Fight({Brass, isPirate ? leader : Polly, isPirate ? PuffHero : leader, Redbeard}, Brass,
                                  isPirate ? PuffHero : leader, [&] {
                                      HeroRoleManager::Ins().GetHeroDataWithCid(leader)->LeaderSkillActive = leads;
                                  });
            };
            const Figures without = fightUnder(false), with = fightUnder(true);
            EXPECT_NE(isPirate ? Gains(without.Pirate, with.Pirate) : Gains(without.Monster, with.Monster), "")
                << leader;
        }
    }
}

// Each kind has a row for every star, and it says what the monster takes over.
TEST(CrewBonuses, EverySeaMonsterTakesArmourAndDodgeFromItsHero) {
    BattleDriver game;
    HeroEntity& hero = game.Place(Mine, 0, Brass);
    for (AttrType type : {AttrType::Shield, AttrType::Dodge}) Set(hero, type, 1200);
    for (int heroId : HeroesOf(HeroCamp::SeaMonster, [](const HeroCfg&) { return true; })) {
        for (int monsterId : GetRow<HeroFightCfg>(heroId).SummonMonsterId) {
            MonsterEntity& monster = game.Send(Mine, monsterId);
            // Read after Send, so they hold what the row itself gives: a monster with 300 armour
            // must end at 1500.
            const int armour = monster.GetAttValue(AttrType::Shield), dodge = monster.GetAttValue(AttrType::Dodge);
            monster.ConfigAttrFromHero(*monster.Config, 0, hero);
            EXPECT_EQ(monster.GetAttValue(AttrType::Shield), armour + 1200) << monsterId;
            EXPECT_EQ(monster.GetAttValue(AttrType::Dodge), dodge + 1200) << monsterId;
            game.Entities().ReleaseMonster(&monster);
        }
    }
}

}   // namespace skill_test
