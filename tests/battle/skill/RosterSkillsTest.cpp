/*
 * Stages small battles around single fighters and checks what their skills leave behind: damage,
 * shields, buffs, coins and helpers. The tests place a fighter, let game time run with Step,
 * WaitUntil or whole turns, and then read losses and attributes. Strike and Cast drive a skill
 * directly, without aiming or tapping. Where a test takes several fighters through the same bench,
 * it removes them and their targets, shots or helpers between rounds, since later checks would
 * count what is left.
 */
#include "SkillBench.h"
#include "battle/bullet/GlobalShotManager.h"
#include "battle/bullet/ShotBase.h"
#include "battle/entity/BattleBlock.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/move/MonsterMoveComponent.h"
#include "engine/render/Renderer.h"
#include "framework/table/Rows.h"
#include "tables/HeroCfg.h"
#include "tables/SkillCfg.h"
#include "tables/SkillLevelCfg.h"

// What the rows of pirates, sea monsters, captains and bosses do in a battle.
namespace skill_test {
namespace {

constexpr int Polyp = 4020020, Deckhand = 4020030, EliteDeckhand = 4020040, Pup = 4020050, GhostShip = 4020060,
              Twin = 4020070;

// Takes so much life with one of Polly's stones, so that all the events of a hit are raised.
void Strike(HeroEntity& polly, CombatEntity& target, int damage) {
    Set(polly, AttrType::BasicAtk, float(damage));
    // The collision is reported straight to her first skill, so no stone has to fly and the hit
    // lands within this call.
    SkillComponent::Of(polly).Skills().front()->OnCollisionEnter(polly, target);
}

void Cast(CaptainEntity& captain) {
    // A failed ASSERT_TRUE leaves just this helper; the test that called it runs on.
    ASSERT_TRUE(captain.CaptainSkill->CanRelease());
    captain.CaptainSkill->StartCast(nullptr);
}

TEST(RosterSkills, EveryPirateHitsHarderAtThreeAndFiveStars) {
    SkillBench game;
    for (const HeroCfg& pirate : AllRows<HeroCfg>()) {
        if (pirate.CampType != HeroCamp::Pirate) continue;
        // Starts at 0, so one star must already do some harm, three must beat one, and five must
        // beat three.
        int lastDamage = 0;
        for (int star : {1, 3, 5}) {
            // Eight new targets a round: three in a row one unit above the pirate's cell, and five
            // at x = 2.8 from y = -6.4 up to -2.4.
            std::vector<MonsterEntity*> targets;
            for (float x : {-1.f, 0.f, 1.f}) targets.push_back(&game.Dummy(MiddleCell + Vector3{x, 1, 0}, 1000000));
            // Tar lands anywhere on the home stretch.
            for (float y = -6.4f; y < -2; y += 1) targets.push_back(&game.Dummy({2.8f, y, 0}, 900000));
            HeroEntity& hero = game.Place(ECamp::Player, 0, pirate.ID, star);
            game.Step(2.2s);
            game.Remove(hero);
            // Shots of the removed pirate may still be in flight and would add to the damage of
            // the next round.
            game.Battle().Context.ClearBullets();
            int damage = 0;
            for (MonsterEntity* target : targets) {
                damage += Loss(*target);
                game.Entities().ReleaseMonster(target);
            }
            EXPECT_GT(damage, lastDamage) << pirate.ID << " with " << star << " stars";
            lastDamage = damage;
        }
    }
}

TEST(RosterSkills, WoollysLampShinesOnlyWhileThereAreMonsters) {
    BattleDriver game;
    game.Place(ECamp::Player, 0, 512001);
    const auto isNextSweepLit = [&] {
        const auto shots = [] { return GlobalShotManager::Instance().ShotRoot().AllBelow<ShotBase>(); };
        // A sweep that is under way began before the change being tested, so it has to run out
        // first. The one after it shows the new state of the lamp.
        game.WaitUntil([&] { return shots().empty(); }, "the end of the last sweep");
        game.WaitUntil([&] { return !shots().empty(); }, "a sweep");
        return shots().front()->Object().Get<engine::SortingGroup>()->Alpha > 0;
    };
    EXPECT_FALSE(isNextSweepLit());
    game.Send(ECamp::Opponent, 5220011);
    EXPECT_TRUE(isNextSweepLit());
}

TEST(RosterSkills, ASpyglassLengthensEveryAttack) {
    constexpr int tarThrower = 511001;   // his pots land on the path, however near the target is
    SkillBench game;
    for (const HeroCfg& pirate : AllRows<HeroCfg>()) {
        if (pirate.CampType != HeroCamp::Pirate || pirate.ID == tarThrower) continue;
        for (int star : {1, 3, 5}) {
            HeroEntity& hero = game.Place(ECamp::Player, 0, pirate.ID, star);
            // A start value for the minimum; skills without a range are skipped below. With a
            // shortest range of 2 the target would stand 2.4 away, out of that skill's reach
            // without the bonus.
            float shortest = 99;
            for (const auto& skill : SkillComponent::Of(hero).Skills())
                if (skill->Config().AttRange > 0) shortest = std::min(shortest, skill->Config().AttRange);
            Set(hero, AttrType::SkillRangeAdd, 5000);
            MonsterEntity& target = game.Dummy(MiddleCell + Vector3{0, shortest + 0.4f, 0}, 1000000);
            game.Step(4s);
            EXPECT_GT(Loss(target), 0) << pirate.ID << " with " << star << " stars";
            game.Remove(hero);
            game.Battle().Context.ClearBullets();
            game.Entities().ReleaseMonster(&target);
        }
    }
}

TEST(RosterSkills, PiratesHelpTheirCrew) {
    SkillBench game({.Crew = {{Polly, Hoot, 509001, Waddle, 521001, 601001}}});
    HeroEntity& neighbour = game.Passive(Waddle, 1);
    HeroEntity& hoot = game.Passive(Hoot, 0);
    // The bonus lasts as long as Hoot is on the board: 2000 beside it, and 0 right after its
    // removal, with no frame in between.
    EXPECT_EQ(neighbour.GetAttValue(AttrType::DmgInc), 2000);
    game.Remove(hoot);
    EXPECT_EQ(neighbour.GetAttValue(AttrType::DmgInc), 0);

    HeroEntity& polly = game.Passive(Polly, 0);
    // The merge event is raised by hand, so the board stays as it is. The parrot already there
    // reaches 3000, and one placed afterwards starts with the same 3000, so the bonus does not
    // hang on a single bird.
    for (int merge = 0; merge < 20; ++merge) SkillConditionLogic::Ins().OnHeroCombine(&neighbour, nullptr);
    EXPECT_EQ(polly.GetAttValue(AttrType::DmgInc), 3000);
    EXPECT_EQ(game.Passive(Polly, 200).GetAttValue(AttrType::DmgInc), 3000) << "a later parrot";

    // Read after the earlier bonuses, so that the checks measure just the 2500 which the mask
    // brings and takes away again.
    const int speed = neighbour.GetAttValue(AttrType::AtkSpeed);
    game.Cell(ECamp::Player, -199).InitSentinel();
    HeroEntity& mask = game.Passive(509001, -199, 5);
    EXPECT_EQ(neighbour.GetAttValue(AttrType::AtkSpeed), speed + 2500);
    game.Remove(mask);
    EXPECT_EQ(neighbour.GetAttValue(AttrType::AtkSpeed), speed);
}

TEST(RosterSkills, BrassHoldsAnEnemyUntilItDies) {
    SkillBench game;
    game.Place(ECamp::Player, 0, Brass, 3);
    MonsterEntity& held = game.Dummy(MiddleCell, 1000000);
    Set(held, AttrType::RepelResist, 1);
    game.WaitUntil([&] { return held.GetAttValue(AttrType::Dizziness) > 0; }, "the hold");
    // Stands on the same spot with twice the life. A loss of 0 after a second shows that Brass
    // keeps to the monster he holds.
    MonsterEntity& other = game.Dummy(MiddleCell, 2000000);
    game.Step(1s);
    EXPECT_EQ(Loss(other), 0);
    // Exactly the whole life of the held monster. Its death frees Brass, who then has 0.9 s to
    // hurt the other one.
    held.TakeHurt(nullptr, 1000000);
    game.Step(0.9s);
    EXPECT_GT(Loss(other), 0);
}

TEST(RosterSkills, SeaMonstersAnswerWoundsAndDeath) {
    SkillBench game;
    HeroEntity& polly = game.Passive();

    MonsterEntity& puff = game.Stand(5210011, {});
    // The shield comes at 500 lost life: 499 leaves it at 0, and one more point brings 250.
    Strike(polly, puff, 499);
    EXPECT_EQ(puff.GetAttValue(AttrType::ShieldHP), 0);
    Strike(polly, puff, 1);
    EXPECT_EQ(puff.GetAttValue(AttrType::ShieldHP), 250);

    MonsterEntity& moss = game.Stand(5320013, {8, 0, 0});
    // The first strike leaves 300 of 1000. The second would be deadly, and yet 300 remain
    // afterwards.
    Strike(polly, moss, 700);
    Strike(polly, moss, 700);
    EXPECT_EQ(Life(moss), 300);

    MonsterEntity& shiver = game.Stand(5230013, {-2.8f, -3, 0});
    // Shiver is on its way to path point 1, and its polyps must take over that index to march on
    // from where it died.
    shiver.MoveComponent->NextPathsIdx = 1;
    Strike(polly, shiver, 1000);
    ASSERT_EQ(game.Alive(Polyp).size(), 2u);
    const MonsterEntity& polyp = *game.Alive(Polyp)[0];
    EXPECT_EQ(polyp.GetAttValue(AttrType::ShieldNumb), 2);
    EXPECT_EQ(polyp.MoveComponent->NextPathsIdx, 1);
    game.WaitUntil([&] { return polyp.EntityObj->Shown() && polyp.Position().y < -3.5f; }, "the polyp's march");

    Strike(polly, game.Stand(5310011, {4, 4, 0}), 1000);
    // The heir arrives after the deadly strike and still gets the 400, so the shield is handed out
    // later than the blow itself.
    MonsterEntity& heir = game.Dummy({4, 4, 0});
    game.Step(0.3s);
    EXPECT_EQ(heir.GetAttValue(AttrType::ShieldHP), 400);
}

TEST(RosterSkills, SeaMonstersLookAfterTheirCompanions) {
    SkillBench game;
    // Three trials share the bench, far enough apart not to mix: Razor and its prey at x = -4,
    // Blue and its patients at x = 4, and a monster that shields its neighbours at y = -7.
    MonsterEntity& razor = game.Stand(5250013, {-4, 0, 0});
    // An EntityRef can be tested after its entity has been released, which a plain reference could
    // not survive.
    const EntityRef weakest = game.Dummy({-4, 1, 0}, 100), stronger = game.Dummy({-4, -1, 0}, 200);

    MonsterEntity& blue = game.Stand(5280011, {4, 0, 0});
    std::vector<MonsterEntity*> wounded = {&blue};
    for (int i = 0; i < 3; ++i) wounded.push_back(&game.Dummy({4, 1, 0}));
    // Lives of 100, 200, 300 and 400, with Blue itself among the weakest. The three lowest gain 40
    // and the fourth nothing, so the healer counts as one of its own three patients.
    for (size_t i = 0; i < wounded.size(); ++i) Set(*wounded[i], AttrType::HP, float(100 * (i + 1)));

    game.Stand(5320011, {0, -7, 0});
    MonsterEntity &near = game.Dummy({1, -7, 0}), &far = game.Dummy({3, -7, 0});

    game.Step(4s);
    EXPECT_FALSE(weakest && !weakest->IsDead());
    EXPECT_FALSE(stronger->IsDead());
    EXPECT_EQ(Life(razor), 1130);
    const int healed[] = {140, 240, 340, 400};
    for (size_t i = 0; i < wounded.size(); ++i) EXPECT_EQ(Life(*wounded[i]), healed[i]);
    EXPECT_EQ(near.GetAttValue(AttrType::Shield), 1000);
    EXPECT_EQ(far.GetAttValue(AttrType::Shield), 0);
}

TEST(RosterSkills, SeaMonstersHinderPiratesButNeverHurtThem) {
    SkillBench game;
    HeroEntity& pirate = game.Passive();
    const struct {
        int MonsterId;
        AttrType Attribute;
    } cases[] = {{5260013, AttrType::Silence},
                 {5270011, AttrType::Dizziness},
                 {5210013, AttrType::AtkSpeed},
                 {4010050, AttrType::Frozen}};
    for (const auto& each : cases) {
        // The value to return to. The monster is released before the second wait, so the hindrance
        // must run out without it and cannot be renewed.
        const int normal = pirate.GetAttValue(each.Attribute);
        MonsterEntity& monster = game.Stand(each.MonsterId, MiddleCell + Vector3{1.4f, 0, 0});
        game.WaitUntil([&] { return pirate.GetAttValue(each.Attribute) != normal; }, std::to_string(each.MonsterId));
        game.Entities().ReleaseMonster(&monster);
        game.WaitUntil([&] { return pirate.GetAttValue(each.Attribute) == normal; }, "its end");
    }
    EXPECT_EQ(Loss(pirate), 0);
}

TEST(RosterSkills, CaptainsTakeAShareOfFullLifeAndOfTheirAttack) {
    SkillBench game;
    std::vector<MonsterEntity*> enemies;
    for (int i = 1; i <= 8; ++i) enemies.push_back(&game.Dummy({0, -float(i) / 2, 0}, 1000 * i));
    CaptainEntity& redbeard = *game.Battle().GetCaptainEntity(ECamp::Player);
    // An integer division, so a small attack could round to 0 and hide its share in the losses
    // below; the next check rules that out.
    const int shot = redbeard.GetAttValue(AttrType::BasicAtk) / 10;
    EXPECT_GT(shot, 0);
    Cast(redbeard);
    game.Step(2.5s);
    // The six strongest lose 18% of their full life plus a tenth of the captain's attack. The
    // eighth has 8000 and loses 1440 + shot, while the first two, with 1000 and 2000, go free.
    for (int i = 1; i <= 8; ++i) EXPECT_EQ(Loss(*enemies[size_t(i - 1)]), i > 2 ? 180 * i + shot : 0);

    const SkillLevelCfg& best = GetRow<SkillLevelCfg>(60115);
    game.Battle().Cards().SetSkillAttrbute(redbeard.OwnerInsID, best.ReplaceTableId, best.ReplaceField,
                                           best.ReplaceContent);
    Cast(redbeard);
    game.Step(2.5s);
    // The improved cast takes 28%, again of the full 8000 and not of what the first cast left.
    // That is 2240 on top of the earlier 1440, with the share of the attack counted twice.
    EXPECT_EQ(Loss(*enemies.back()), 1440 + 2240 + 2 * shot);
}

TEST(RosterSkills, ThePlayerFiresABroadsideInTheThirdTurn) {
    BattleDriver game;
    const CaptainEntity& redbeard = *game.Battle().GetCaptainEntity(ECamp::Player);
    game.PlayTurn();
    // One turn before the end of the cooldown. A second turn has to be played before the tap in
    // the third can fire, and the shot sets the counter to 3.
    EXPECT_EQ(redbeard.SkillRemainCd, 1);
    game.PlayTurn();
    game.StartTurn();
    game.Step(3s);
    game.Tap("X_MainView/captain_self");
    const auto isWounded = [](const MonsterEntity* monster) { return Loss(*monster) > 0; };
    game.WaitUntil([&] { return std::ranges::any_of(game.Entities().GetMonstersByCamp(ECamp::Opponent), isWounded); },
                   "the broadside");
    EXPECT_EQ(redbeard.SkillRemainCd, 3);
}

TEST(RosterSkills, BonesRaisesAGhostShipAndMagpieSteals) {
    SkillBench game({.Crew = {{Polly, 521001, 605001}}, .OpponentCrew = {{Polly, 521001, 604001}}});
    const EntityRef leader = game.Send(ECamp::Opponent, 5220011, 900);
    game.Step(1s);
    // Sent a second after the leader, so it walks behind. Bones takes this one: 220% of its 500
    // are the 1100 expected below, where the leader's 900 would give 1980.
    const EntityRef last = game.Send(ECamp::Opponent, 5220011, 500);
    game.Step(0.2s);
    CaptainEntity& bones = *game.Battle().GetCaptainEntity(ECamp::Opponent);
    Cast(bones);
    game.Step(0.5s);
    ASSERT_EQ(game.Alive(GhostShip).size(), 1u);
    EXPECT_EQ(Life(*game.Alive(GhostShip)[0]), 1100 + bones.GetAttValue(AttrType::MaxHP));
    EXPECT_FALSE(last && !last->IsDead());
    EXPECT_FALSE(leader->IsDead());

    constexpr int whetstone = 1;
    PlayerEntity &thief = game.Side(ECamp::Player), &victim = game.Side(ECamp::Opponent);
    SkillCards& cards = game.Battle().Cards();
    cards.SelectSkillList(whetstone, victim.OwnerInsID);
    cards.Rows.ModifySkill(thief.OwnerInsID, 60501, {.Name = "BulletConfig", .Value = "10000"});
    cards.Rows.ModifySkill(thief.OwnerInsID, 60501, {.Name = "BuffCondition", .Value = "10000"});
    thief.SilverCoin = 0;
    victim.SilverCoin = 15;
    Cast(*game.Battle().GetCaptainEntity(ECamp::Player));
    game.WaitUntil([&] { return thief.SilverCoin > 0; }, "the theft");
    // The 15 coins of the victim and 2 more that do not come out of his purse.
    EXPECT_EQ(thief.SilverCoin, 17);
    EXPECT_EQ(victim.SilverCoin, 0);
    EXPECT_EQ(cards.GetSelectSkillList(thief.OwnerInsID).Get(whetstone), 1);
    EXPECT_EQ(cards.GetSelectSkillList(victim.OwnerInsID).Get(whetstone), 0);
}

TEST(RosterSkills, TheGhostShipFiresOnTheStrongestEnemy) {
    SkillBench game({.OpponentCrew = {{Polly, 521001, 604001}}});
    game.Dummy({0, 0, 0});
    const MonsterEntity& strongest = game.Dummy({0, 1, 0}, 2000, ECamp::Player);
    CaptainEntity& bones = *game.Battle().GetCaptainEntity(ECamp::Opponent);
    game.Step(0.2s);
    // Spawns the ship directly from a cast of the captain's skill, so no monster has to be given
    // up for it as in the test above.
    Spawn(bones, SkillComponent::Of(bones).Cast(*bones.CaptainSkill));
    game.WaitUntil([&] { return Loss(strongest) > 0; }, "the salvo");
    EXPECT_EQ(Loss(strongest), bones.GetAttValue(AttrType::BasicAtk) / 2);
}

TEST(RosterSkills, BossesCallHelpersWhoMarch) {
    SkillBench game;
    HeroEntity& polly = game.Passive();
    const struct {
        int BossId, HelperId, Count, Life;
    } cases[] = {
        {4010020, Twin, 1, 300}, {4010040, EliteDeckhand, 3, 1}, {4010050, Pup, 1, 1}, {4010040, Deckhand, 2, 1}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.HelperId);
        MonsterEntity& boss = game.Stand(each.BossId, {-2.8f, -1, 0});
        boss.MoveComponent->NextPathsIdx = 1;
        // Deckhands come without a wound, the other helpers after a strike. So boss 4010040
        // appears twice: struck, it calls three elite deckhands, and left alone, two plain ones.
        if (each.HelperId != Deckhand) Strike(polly, boss, 500);
        ASSERT_TRUE(game.WaitUntil([&] { return int(game.Alive(each.HelperId).size()) == each.Count; }, "the helpers"));
        const MonsterEntity& helper = *game.Alive(each.HelperId).back();
        EXPECT_EQ(Life(helper), each.Life);
        const Vector3 start = helper.Position();
        game.WaitUntil([&] { return Distance(helper.Position(), start) > 1; }, "their march");
        // The next case counts living helpers by their ID, so boss and helpers must go first.
        for (MonsterEntity* monster : game.Entities().GetMonstersByCamp(ECamp::Opponent))
            game.Entities().ReleaseMonster(monster);
    }
}

TEST(RosterSkills, ALifeThatIsHandedOnCountsTheSidesCardsOnce) {
    constexpr int chum = 3;
    SkillBench game({.OpponentCrew = {{Polly, 521001, 604001}}});
    // The card adds a tenth to a monster's life, 1000 to 1100 and 500 to 550. A life derived from
    // such a monster already contains the raise: 30% of 1100 are 330, and a second raise would
    // make them 363.
    game.Battle().Cards().SelectSkillList(chum, game.Side(ECamp::Opponent).OwnerInsID);

    MonsterEntity& serpent = game.Stand(4010020, {-2.8f, -1, 0});
    Strike(game.Passive(), serpent, 600);
    ASSERT_TRUE(game.WaitUntil([&] { return !game.Alive(Twin).empty(); }, "the twin"));
    EXPECT_EQ(Life(*game.Alive(Twin)[0]), 330) << "30% of her 1100";
    game.Entities().ReleaseAllMonster();

    game.Send(ECamp::Opponent, 5220011, 500);
    game.Step(0.2s);
    CaptainEntity& bones = *game.Battle().GetCaptainEntity(ECamp::Opponent);
    Cast(bones);
    game.Step(0.5s);
    ASSERT_EQ(game.Alive(GhostShip).size(), 1u);
    EXPECT_EQ(Life(*game.Alive(GhostShip)[0]), 1210 + bones.GetAttValue(AttrType::MaxHP)) << "220% of 550";
}

TEST(RosterSkills, SnapjawRushesAndTheWitchReplacesAPirate) {
    SkillBench game;
    MonsterEntity& snapjaw = game.Send(ECamp::Opponent, 4010010, 1000, 1);
    game.WaitUntil([&] { return snapjaw.MoveComp->GetSpeed() == 2; }, "the rush");
    const Vector3 start = snapjaw.Position();
    game.Step(0.5s);
    // At the normal speed of 1, half a second covers 0.5 at most, so this distance takes the rush.
    EXPECT_GT(Distance(snapjaw.Position(), start), 0.6f);
    game.WaitUntil([&] { return snapjaw.MoveComp->GetSpeed() == 1; }, "its end");
    game.Entities().ReleaseMonster(&snapjaw);

    const EntityRef polly = game.Passive(Polly, 0, 3);
    MonsterEntity& witch = game.Stand(4010030, {});
    game.WaitUntil([&] { return !polly; }, "the spell");
    game.Entities().ReleaseMonster(&witch);
    // The cell is asked for its hero, because the witch has put another one there and the
    // reference to Polly is empty by now.
    const HeroEntity* changeling = game.Cell(ECamp::Player, 0).HeroEntity;
    ASSERT_TRUE(changeling);
    EXPECT_NE(changeling->ID, Polly);
    EXPECT_EQ(changeling->CurStar, 3);
    EXPECT_FALSE(changeling->CanAttack());
    game.Step(1.8s);
    EXPECT_TRUE(changeling->CanAttack()) << "also when the witch is gone";
    EXPECT_EQ(changeling->Position(), MiddleCell);
}

}   // namespace
}   // namespace skill_test
