/*
 * Lets heroes and a captain use their skills in a bench battle and compares what the monsters lose
 * with numbers written down here. The first test measures damage over a fixed span for several
 * heroes and star levels; the others follow one skill from its marker, keg or cast to its hits and
 * buffs. Results are read between steps of the bench, so the lengths of the steps are part of what
 * is tested.
 */
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/skill/SkillBench.h"
#include "engine/scene/Scene.h"
#include "framework/table/Rows.h"
#include "tables/SkillLevelCfg.h"

// The rows of those who fight with beams, harpoons, kegs and hail do what their texts promise.
namespace skill_test {
namespace {

constexpr int Fang = 505001, Monkey = 506001, Woolly = 512001, Barnaby = 603001;
constexpr int Tough = 1000000;

TEST(BeamCrew, EachHitsWhomHisTextNamesAtHisRate) {
    struct Victim {
        float X, Y;    // from the pirate; the first is the strongest
        float Share;   // of the pirate's attack, in each period
    };
    const struct {
        int HeroId, Star;
        float Period;
        std::vector<Victim> Victims;
    } cases[] = {
        {Fang, 1, 2, {{-2.4f, 0, 1}, {-1.4f, 0, 1}, {-3.4f, 0, 1}, {-4.4f, 0, 0}, {0, 2, 0}}},
        {Hoot, 1, 0.5f, {{2.8f, 0, 0.4f}, {1.6f, 0, 0.4f}, {0, 2, 0}}},
        {Hoot, 3, 0.5f, {{-2.8f, 0, 0.4f}, {-2.8f, 1, 0.24f}, {-2.8f, -1, 0.24f}, {0, 2, 0}}},
        {Monkey, 1, 2.5f, {{2.8f, 0, 1}, {3.8f, 0, 1}, {5, 0, 0}}},
        {Woolly, 1, 2, {{-2.8f, 0, 1}, {0, 1.4f, 1}, {1.4f, -2, 1}, {0, -4, 0}}},
        {Woolly, 3, 2, {{-2.8f, 0, 1.6f}, {0, 1.4f, 1}, {0, -4, 0}}},
        {Woolly, 5, 2, {{-2.8f, 0, 2.2f}, {2, 2, 1.6f}, {4, 0, 0.6f}}},
    };
    SkillBench game;
    for (const auto& each : cases) {
        SCOPED_TRACE(std::to_string(each.HeroId) + " with " + std::to_string(each.Star) + " stars");
        std::vector<MonsterEntity*> monsters;
        // Each monster has 100000 less health than the one before it, which makes the first in the
        // list the strongest.
        for (const Victim& victim : each.Victims)
            monsters.push_back(
                &game.Dummy(MiddleCell + Vector3{victim.X, victim.Y, 0}, Tough - 100000 * int(monsters.size())));
        HeroEntity& hero = game.Place(ECamp::Player, 0, each.HeroId, each.Star);
        Set(hero, AttrType::BasicAtk, 100);
        game.Step(4.25s);
        // Losses up to here are subtracted later, so the start of the skill doesn't count. The 10
        // s that follow hold a whole number of periods: 20 of 0.5 s, 5 of 2 s or 4 of 2.5 s.
        std::vector<int> before;
        for (const MonsterEntity* monster : monsters) before.push_back(Loss(*monster));
        game.Step(10s);
        game.Remove(hero);
        for (size_t i = 0; i < monsters.size(); ++i) {
            // A share of 1 every 2 s gives 1 * 100 * 10 / 2 = 500, give or take 30. For a share of
            // 0 the tolerance is 0 too, so that victim must lose nothing.
            const float expected = each.Victims[i].Share * 100 * 10 / each.Period;
            EXPECT_NEAR(Loss(*monsters[i]) - before[i], expected, expected * 0.06) << "victim " << i;
        }
        game.Step(1.5s);
        for (MonsterEntity* monster : monsters) game.Entities().ReleaseMonster(monster);
    }
}

TEST(BeamCrew, FangMarksHisTargetAndHitsItOnTheMarch) {
    SkillBench game;
    HeroEntity& fang = game.Place(ECamp::Player, 1, Fang, 3);
    Set(fang, AttrType::CritRate, 10000);
    MonsterEntity& monster = game.Send(ECamp::Opponent, 5210011, Tough);
    // Looked up afresh at each call, because the marker disappears in the course of the test.
    const auto marker = [] { return engine::Scene::Find("warning_circle"); };
    game.WaitUntil(marker, "the marker");
    game.Step(0.3s);
    // The monster is walking, so after 0.3 s the marker is this close only if it has kept up with
    // him.
    EXPECT_LT(PlaneDistance(marker()->Position(), monster.HitPoint()), 0.05f);
    EXPECT_EQ(Loss(monster), 0);
    game.Step(0.5s);
    EXPECT_FALSE(marker());
    EXPECT_GT(Loss(monster), 0);
    EXPECT_EQ(monster.BuffComponent->CountBuffs(9005), 1) << "the bleeding";
}

TEST(BeamCrew, KegsWaitOnThePathAndStunAlsoAfterTheMonkeyHasMerged) {
    SkillBench game;
    HeroEntity& monkey = game.Place(ECamp::Player, -1, Monkey, 5);
    MonsterEntity& leader = game.Send(ECamp::Opponent, 5210011, Tough);
    game.WaitUntil([] { return engine::Scene::Find("KegAhead(Clone)"); }, "the second keg");
    // Stops him from laying more kegs, so that whatever goes off later was already lying there.
    monkey.SkillComponent->SetAIActive(false);
    game.Step(1.5s);
    EXPECT_EQ(Loss(leader), 0) << "he has walked on";
    MonsterEntity& follower = game.Send(ECamp::Opponent, 5210011, Tough);
    game.WaitUntil([&] { return Loss(follower) > 0; }, "the first blast");
    EXPECT_GT(follower.GetAttValue(AttrType::Dizziness), 0);

    game.Remove(monkey);
    game.Step(0.1s);
    MonsterEntity& late = game.Dummy(engine::Scene::Find("KegAhead(Clone)")->Position(), Tough);
    game.Step(0.1s);
    // The keg outlives the hero who laid it and still takes as much as the one that went off while
    // he was there.
    EXPECT_EQ(Loss(late), Loss(follower));
}

TEST(BeamCrew, BarnabyStrikesAsOftenAsHisLevelSays) {
    const std::vector<int> crew = {Polly, 521001, Barnaby};
    SkillBench game({.Crew = crew, .OpponentCrew = crew});
    CaptainEntity& barnaby = *game.Battle().GetCaptainEntity(ECamp::Player);
    MonsterEntity& monster = game.Send(ECamp::Opponent, 5210011, 1000);
    monster.SkillComponent->Clear();
    game.Step(0.5s);
    barnaby.CaptainSkill->StartCast(nullptr);
    game.Step(2.2s);
    EXPECT_EQ(Loss(monster), 6 * 74);
    EXPECT_EQ(monster.BuffComponent->CountBuffs(9001), 1) << "the chill";

    // The row names the table, the field and the new content. Applied to the captain's own cards,
    // it raises the six strikes of a cast to eight.
    const SkillLevelCfg& level = GetRow<SkillLevelCfg>(60322);
    game.Battle().Cards().SetSkillAttrbute(barnaby.OwnerInsID, level.ReplaceTableId, level.ReplaceField,
                                           level.ReplaceContent);
    // The two casts together would take 444 + 592 = 1036, more than the monster's 1000. Refilling
    // keeps it alive and lets its loss start from zero again.
    Set(monster, AttrType::HP, 1000);
    barnaby.CaptainSkill->StartCast(nullptr);
    game.Step(3s);
    EXPECT_EQ(Loss(monster), 8 * 74);
}

}   // namespace
}   // namespace skill_test
