/*
 * Lets pirates and captains fight at five frame rates and compares the damage they deal. Both
 * tests fill a table by rate and hero, which ExpectSame then checks against the first rate in the
 * list. SetRate writes to the shared state of the app, not to one bench, and both tests call it
 * again after building a new bench.
 */
#include "SkillBench.h"
#include "battle/entity/CaptainEntity.h"
#include "engine/app/AppState.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "framework/table/Rows.h"
#include "tables/HeroCfg.h"

#include <map>

// Everybody deals the same damage on a slow and on a fast computer.
namespace skill_test {
namespace {

constexpr int Tough = 1000000;
// The first rate is the yardstick for the others. At 4 a frame lasts 0.25 s, which is over the
// limit of 0.1 s named at Play, while 10 sits right on it.
constexpr int Rates[] = {60, 4, 10, 30, 240};   // frames a second
constexpr Vector3 OnThePath{-2.8f, -5.4f, 0};

using Damages = std::map<int, std::map<int, int>>;   // by rate and hero

void SetRate(int framesPerSecond) { engine::detail::appState->options.FrameTime = 1.0 / framesPerSecond; }

// In game time, since frames of more than 0.1 s slow the whole game down.
void Play(SkillBench& game, double seconds) {
    // Frame times such as 1/30 don't add up exactly. The microsecond taken off keeps a sum that
    // ends just short of the goal from costing one more frame.
    for (const double end = engine::Clock::Time() + seconds - 1e-6; engine::Clock::Time() < end;) game.Frame();
}

std::vector<int> HeroesOf(int heroCamp) {
    std::vector<int> ids;
    for (const HeroCfg& hero : AllRows<HeroCfg>())
        if (hero.CampType == heroCamp) ids.push_back(hero.ID);
    return ids;
}

void ExpectSame(const Damages& damages) {
    for (const auto& [heroId, damage] : damages.at(Rates[0])) {
        // With a damage of 1000 at the first rate, 950 to 1050 pass.
        for (int rate : Rates)
            EXPECT_NEAR(damages.at(rate).at(heroId), damage, damage * 0.05) << heroId << " at " << rate;
    }
}

// A single monster stands where all attacks go, so that a random choice makes no difference.
TEST(FrameRates, ChangeNoPiratesDamage) {
    Damages damages;
    for (int rate : Rates) {
        SkillBench game;
        SetRate(rate);
        engine::Node& homeStretch = *engine::Scene::Find("SkillPosition")->Child("101");
        homeStretch.SetPosition(OnThePath);
        homeStretch.Get<engine::SpriteRenderer>()->SetSize({0.1f, 0.1f});
        for (int heroId : HeroesOf(HeroCamp::Pirate)) {
            MonsterEntity& monster = game.Dummy(OnThePath, Tough);
            monster.MoveComponent->NextPathsIdx = 1;
            Set(monster, AttrType::SeckillResist, 1);
            Set(monster, AttrType::RepelResist, 1);
            HeroEntity& hero = game.Place(ECamp::Player, -1, heroId, 5);
            Set(hero, AttrType::CritRate, 0);
            Play(game, 20);
            damages[rate][heroId] = Loss(monster);
            // Without this check a pirate who misses at both rates would pass as equal, 0 against
            // 0.
            EXPECT_GT(Loss(monster), 0) << heroId << " at " << rate;
            game.Remove(hero);
            game.Entities().ReleaseMonster(&monster);
        }
    }
    ExpectSame(damages);
}

TEST(FrameRates, ChangeNoCaptainsDamage) {
    std::vector<int> captains;
    {
        // A bench needs its captain when it is built, so the IDs must be known before. They are
        // copied out, and this battle is over when the first bench starts.
        const BattleDriver loadsTheTables;
        captains = HeroesOf(HeroCamp::Captain);
    }
    Damages damages;
    for (int rate : Rates) {
        for (int heroId : captains) {
            SkillBench game({.Crew = {{Polly, 521001, heroId}}});
            SetRate(rate);
            std::vector<MonsterEntity*> monsters;
            for (float y = -2; y >= -8; --y) monsters.push_back(&game.Dummy({OnThePath.x, y, 0}, Tough));
            BaseSkill& skill = *game.Battle().GetCaptainEntity(ECamp::Player)->CaptainSkill;
            ASSERT_TRUE(skill.CanRelease());
            skill.StartCast(nullptr);
            Play(game, 5);
            for (const MonsterEntity* monster : monsters) damages[rate][heroId] += Loss(*monster);
        }
    }
    ExpectSame(damages);
}

}   // namespace
}   // namespace skill_test
