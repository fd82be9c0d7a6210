// Follows every card and every buff row into a fight, and measures what a player would see: damage, time, distance,
// silver and hearts. CardTest and BuffTest check the figures behind them.
#include "SkillBench.h"
#include "battle/board/SkillListDefine.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/SkillCards.h"
#include "battle/flow/WaveSystem.h"
#include "battle/view/SkillSelectionWindow.h"
#include "engine/core/Callback.h"
#include "framework/table/Rows.h"
#include "tables/SkillListCfg.h"
#include "tables/XBuffCfg.h"

#include <map>
#include <set>

namespace skill_test {
namespace {

// Measures cards and buffs by what they do on the board. A measure is a function that sets a scene
// in the Arena and reduces it to one number. For a card, the same measure runs twice in one Arena,
// first with an empty Take and then with one that selects the card, and the second number must
// follow from the first by the trial's factor and gain. For a buff, Consequences names the measure
// that suits its attribute, which runs without the buff, with it and after its removal. Clear
// empties the board between these runs.
constexpr int Truffles = 503001, Fang = 505001, Drake = 513001, Puff = 5210011, Snapjaw = 4010010;
constexpr int Tough = 1000000, BesideThePath = 199;
constexpr ECamp Mine = ECamp::Player, Enemy = ECamp::Opponent;
constexpr Vector3 NextToTheMiddle{MiddleCell.x + 1.2f, MiddleCell.y, 0};

// The player's crew has one kind of pirate, and shares none with the opponent's.
class Arena : public SkillBench {
public:
    Arena() : SkillBench({.Crew = {{Brass, 521001, 601001}}, .OpponentCrew = {{Drake, 521001, 601001}}}) {
        Side(Mine).SilverCoin = 1000;
    }

    MonsterEntity& March(ECamp camp) {
        MonsterEntity& monster = Send(camp, Puff, Tough, 1);
        monster.SkillComponent->Clear();
        return monster;
    }
    // Calls the hit itself, with no aiming or waiting, so the number of hits is exact and no time
    // passes between them.
    static void Strike(HeroEntity& pirate, MonsterEntity& monster) {
        SkillComponent::Of(pirate).Skills().front()->OnCollisionEnter(pirate, monster);
    }
    // Takes the player's pirates alone. A measure that places one for the opponent has to remove
    // him itself, as HitsToKillOwnMonster does.
    void RemovePirates() {
        for (HeroEntity* hero : Entities().GetHeros(LocalPlayerInsID).Values()) Remove(*hero);
    }
    void RemoveMonsters() {
        for (ECamp camp : {Mine, Enemy})
            for (MonsterEntity* monster : Entities().GetMonstersByCamp(camp)) Entities().ReleaseMonster(monster);
    }
    void Clear() {
        RemovePirates();
        RemoveMonsters();
        // Comes last, since RemoveMonsters would release this dummy too.
        Dummy({-8, 9, 0}, Tough, Mine);   // while it stands, no turn begins
    }

    // Lets a pirate in the middle attack until the monster is hurt, and returns the life that this took.
    int FirstHit(int heroId, int star, const MonsterEntity& monster) {
        HeroEntity& pirate = Place(Mine, 0, heroId, star);
        WaitUntil([&] { return Loss(monster) > 0; }, "a hit");
        pirate.SkillComponent->SetAIActive(false);
        return Loss(monster);
    }
    double Walk(
        const MonsterEntity& monster, const engine::Callback<void()>& eachFrame = [] {}) {
        Vector3 start;
        // The first 15 frames let the pace settle, and the 30 after them are measured. Those last
        // half a second, hence the doubling: 0.4 units become 0.8 a second.
        for (int frame = -15; frame < 30; ++frame) {
            if (frame == 0) start = monster.Position();
            eachFrame();
            Frame();
        }
        return 2 * engine::PlaneDistance(start, monster.Position());   // units a second
    }
    int Pay(const std::string& button) {
        const int before = Side(Mine).SilverCoin;
        Tap(button);
        Step(100ms);
        return before - Side(Mine).SilverCoin;
    }
    // Plays a turn in which only the monsters of `survivor` get through.
    void PlayShortTurn(std::optional<ECamp> survivor) {
        // This also takes away the dummy from Clear, which would keep the turn from beginning.
        RemoveMonsters();
        StartTurn();
        TurnSilver = Battle().Waves(Mine).GetCoinAddNum();
        Step(700ms);
        for (ECamp camp : {Mine, Enemy}) {
            // With no survivor the comparison is unequal for both camps, so both waves die.
            if (camp != survivor) Entities().SetCampAllMonsterDead(camp);
            for (MonsterEntity* monster : Entities().GetMonstersByCamp(camp)) Set(*monster, AttrType::Speed, 200000);
        }
        FinishTurn();
    }

    int TurnSilver = 0;
    engine::Callback<void()> Take = [] {};   // takes the card, once a measure has set its stage
};

using Measure = double (*)(Arena&);

double Damage(Arena& game) {
    game.Take();
    return game.FirstHit(Brass, 5, game.Dummy(NextToTheMiddle, Tough));
}

double DamageToABoss(Arena& game) {
    game.Take();
    MonsterEntity& boss = game.Stand(Snapjaw, NextToTheMiddle, Tough);
    boss.SkillComponent->Clear();
    return game.FirstHit(Brass, 1, boss);
}

double BlastDamage(Arena& game) {
    game.Take();
    return game.FirstHit(Truffles, 2, game.Dummy(NextToTheMiddle, Tough));
}

double BurnDamage(Arena& game) {
    game.Take();
    const MonsterEntity& monster = game.Dummy(NextToTheMiddle, Tough);
    const int blast = game.FirstHit(Truffles, 3, monster);
    game.Step(6.5s);
    // FirstHit has stopped the pirate, so the further loss is the burn: 100 in all after a blast
    // of 40 gives 60. The wait has to outlast the burn, with the card too, or the sum would be cut
    // short.
    return Loss(monster) - blast;
}

double SecondsBetweenAttacks(Arena& game) {
    game.Take();
    const MonsterEntity& monster = game.Dummy(NextToTheMiddle, Tough);
    game.Place(Mine, 0, Drake);
    double start = 0;
    for (int hit = 0; hit < 5; ++hit) {
        // The clock starts after the second hit and stops after the fifth, which makes three
        // intervals. The wait for the first hits is left out.
        if (hit == 2) start = engine::Clock::Time();
        game.WaitUntil([&, before = Loss(monster)] { return Loss(monster) > before; }, "a hit");
    }
    return (engine::Clock::Time() - start) / 3;
}

double Reach(Arena& game) {
    game.Take();
    const MonsterEntity& monster = game.Dummy({}, Tough);
    HeroEntity& pirate = game.Place(Mine, 0, Brass);
    game.Step(1s);
    float distance = 2.6f;
    // The monster comes 0.1 nearer every 0.4 seconds until it is hit. One more step is subtracted
    // after the hit, so a hit at 2.0 returns about 1.9. Both runs carry that offset, and it
    // cancels out in the difference.
    for (; Loss(monster) == 0 && distance > 0; distance -= 0.1f) {
        monster.EntityObj->SetPosition(pirate.Position() + Vector3{distance, 0, 0});
        game.Step(400ms);
    }
    return distance;
}

double ShareOfCrits(Arena& game) {
    game.Take();
    HeroEntity& pirate = game.Passive(Drake);
    MonsterEntity& monster = game.Dummy(NextToTheMiddle, Tough);
    int crits = 0;
    for (int hit = 0; hit < 500; ++hit) {
        const int before = Loss(monster);
        game.Strike(pirate, monster);
        // This tells crits apart as long as an ordinary hit takes no more than the basic attack.
        // 25 crits in 500 hits give 0.05, which KEEN_EYE must bring to about 0.25.
        crits += Loss(monster) - before > pirate.GetAttValue(AttrType::BasicAtk);
    }
    return crits / 500.0;
}

// Of a lightning chain, a harpoon and a bouncing fish, thrown at a row of monsters.
double MonstersHit(Arena& game) {
    game.Take();
    long hit = 0;
    for (const auto& [heroId, star] : {std::pair(Drake, 1), {Fang, 1}, {Waddle, 3}}) {
        std::vector<const MonsterEntity*> row;
        for (int i = 0; i < 6; ++i)
            row.push_back(&game.Dummy(MiddleCell + Vector3{0.9f + 0.4f * float(i), 0, 0}, 9000 + i));
        HeroEntity& pirate = game.Place(Mine, 0, heroId, star);
        const auto isHurt = [](const MonsterEntity* monster) { return Loss(*monster) > 0; };
        game.WaitUntil([&] { return std::ranges::any_of(row, isHurt); }, "a hit");
        pirate.SkillComponent->SetAIActive(false);
        // After the first hit the attack may still travel along the row, so it gets time to
        // finish. With the AI off, no second attack mixes in.
        game.Step(1.5s);
        hit += std::ranges::count_if(row, isHurt);
        game.Clear();
    }
    return double(hit);
}

double HitsToKillOwnMonster(Arena& game) {
    game.Take();
    HeroEntity& pirate = game.Place(Enemy, 0, Drake);
    Set(pirate, AttrType::BasicAtk, 50);
    Set(pirate, AttrType::CritRate, 0);
    MonsterEntity& monster = game.Dummy({0, 4, 0}, 1000, Mine);
    int hits = 0;
    // At 50 a hit, 1000 life lasts 20 hits if nothing reduces them. The limit of 100 ends the loop
    // for a monster that can't be hurt.
    for (; Life(monster) > 0 && hits < 100; ++hits) game.Strike(pirate, monster);
    game.Remove(pirate);
    return hits;
}

double SpeedOfOwnMonster(Arena& game) {
    game.Take();
    return game.Walk(game.March(Mine));
}

double SpeedWhenChilled(Arena& game) {
    game.Take();
    const MonsterEntity& monster = game.March(Enemy);
    game.Place(Mine, BesideThePath, Waddle);
    game.WaitUntil([&] { return Loss(monster) > 0; }, "a hit");
    return game.Walk(monster);
}

// The first run plays up to turn 3 and loses hearts on the way. In the second the turn number is
// still there, so the loop is skipped and those losses stand. With an empty Take the figure is 0,
// which leaves the trial's Gain as the whole expectation.
double SilverAfterThreeLostHearts(Arena& game) {
    while (game.Battle().GetCurrTurnNum() < 3) game.PlayShortTurn(Enemy);
    const int before = game.Side(Mine).SilverCoin;
    game.Take();
    return game.Side(Mine).SilverCoin - before;
}

double PriceOfTwoSummons(Arena& game) {
    game.Take();
    int paid = 0;
    for (int cell : {0, 1}) {
        game.TapCell(cell);
        paid += game.Pay("X_RoleDetail/btn_summon");
    }
    // A summon that failed would cost nothing and pass for a cheap one.
    EXPECT_EQ(game.Entities().GetHeros(LocalPlayerInsID).size(), 2u);
    return paid;
}

double PriceOfTwoReplacements(Arena& game) {
    game.Take();
    int paid = 0;
    for (int cell : {0, 1}) {
        const EntityRef replaced = game.Place(Mine, cell, Waddle);
        game.TapCell(cell);
        paid += game.Pay("X_RoleDetail/btn_sell");
        // The reference turns false once its pirate is gone, so the figure is the price of a
        // replacement that did happen.
        EXPECT_FALSE(replaced);
    }
    return paid;
}

double PriceOfALevel(Arena& game) {
    // Set anew in each run, so both buy level 7 although the first has already reached it.
    game.Side(Mine).CaptainLevel = 6;
    game.Take();
    const int paid = game.Pay("X_MainView/upBtn");
    EXPECT_EQ(game.Side(Mine).CaptainLevel, 7);
    game.Find<SkillSelectionPresenter>()->Close();
    game.Step(200ms);
    return paid;
}

double CardsFromAnOffer(Arena& game) {
    game.Side(Mine).CaptainLevel = 6;   // so that no card makes the next level free
    game.Take();
    game.Battle().Cards().Upgrade(1);
    game.WaitFor<SkillSelectionPresenter>();
    int picked = 0;
    // Taps the cards in turn until the window closes. If one pick closes it, the figure is 1, and
    // DOUBLE_DEAL must make it 2.
    for (; game.Find<SkillSelectionPresenter>() && picked < 3; ++picked)
        game.Pay("X_SkillSelectionWin/card" + std::to_string(picked));
    return picked;
}

// Of the pirates on a board that began with two.
double StarsThatAttack(Arena& game) {
    // The pirates stand before the card is taken, because it may act on the board at once. If both
    // have one star the sum is 2, and PROMOTION must make it 4.
    for (int cell : {0, 1}) game.Place(Mine, cell, Brass);
    game.Take();
    game.Step(1s);
    int stars = 0;
    for (HeroEntity* hero : game.Entities().GetHeros(LocalPlayerInsID).Values()) {
        game.Dummy(hero->Position(), Tough);
        game.WaitUntil([&] { return SkillComponent::Of(*hero).LastSkill != nullptr; }, "his attack");
        stars += hero->CurStar;
    }
    return stars;
}

double SummonsOfTheOpponentsKind(Arena& game) {
    game.Take();
    game.TapCell(0);
    game.Pay("X_RoleDetail/btn_summon");
    const MonsterEntity& monster = game.Dummy(NextToTheMiddle, Tough);
    game.WaitUntil([&] { return Loss(monster) > 0; }, "a hit");
    // Brass is the one pirate in the player's crew, so a Drake here comes from the opponent's. The
    // wait above shows that the newcomer fights as well.
    return game.Cell(Mine, 0).HeroEntity->ID == Drake;
}

// Beyond what every turn pays.
template <bool BreaksThrough>
double SilverOfATurn(Arena& game) {
    game.Take();
    const int before = game.Side(Mine).SilverCoin;
    game.PlayShortTurn(BreaksThrough ? std::optional(Mine) : std::nullopt);
    game.Step(3s);
    // A rise from 1000 to 1070 in a turn that pays 50 leaves 20.
    return game.Side(Mine).SilverCoin - before - game.TurnSilver;
}

template <ECamp Victim>
double HeartsLost(Arena& game) {
    game.Take();
    const int before = game.Battle().GetCombatant(Victim)->HP;
    game.PlayShortTurn(OtherCamp(Victim));
    return before - game.Battle().GetCombatant(Victim)->HP;
}

// With the card, the figure is multiplied by Factor and then raised by Gain.
struct CardTrial {
    const char* Name;
    Measure Figure;
    double Factor, Gain, Tolerance = 0;
};
void PrintTo(const CardTrial& trial, std::ostream* out) { *out << trial.Name; }

// Factors and gains apply to the whole measure. If a monster falls after 20 hits, it must last 22
// with CHUM (20 times 1.1) and also with BARNACLES (20 plus 2). PRESS_GANG's -4 is the saving on
// two summons together, and RICOCHET's 3 is spread over three throws. DEEP_CHILL's factor is 0.8,
// from 0.75 of a speed down to 0.6.
const CardTrial CardTrials[] = {
    {"WHETSTONE", Damage, 1.1, 0, 2},
    {"GROG", SecondsBetweenAttacks, 1 / 1.1, 0, 0.03},
    {"CHUM", HitsToKillOwnMonster, 1.1, 0, 0.01},
    {"PURSE", SilverAfterThreeLostHearts, 1, 40},
    {"HAGGLER", PriceOfTwoReplacements, 1, -10},
    {"TIPOFF", PriceOfALevel, 1, -50},
    {"SPYGLASS", Reach, 1, 0.5, 0.11},
    {"TAILWIND", SpeedOfOwnMonster, 1.08, 0, 0.01},
    {"STOWAWAYS", StarsThatAttack, 1, 2.5, 0.5},
    {"TOLL", SilverOfATurn<false>, 1, 20},
    {"PLUNDER", SilverOfATurn<true>, 1, 30},
    {"DEEP_CHILL", SpeedWhenChilled, 0.6 / 0.75, 0, 0.01},
    {"KEEN_EYE", ShareOfCrits, 1, 0.2, 0.05},
    {"BARNACLES", HitsToKillOwnMonster, 1, 2},
    {"PRESS_GANG", PriceOfTwoSummons, 1, -4},
    {"SHORE_LEAVE", PriceOfTwoReplacements, 0.5, 0},
    {"BIG_KEGS", BlastDamage, 1.4, 0, 1},
    {"INSURANCE", SilverAfterThreeLostHearts, 1, 120},
    {"RICOCHET", MonstersHit, 1, 3},
    {"GIANT_KILLER", DamageToABoss, 1.5, 0, 1},
    {"PROMOTION", StarsThatAttack, 1, 2},
    {"BACK_PAY", SilverAfterThreeLostHearts, 1, 45},
    {"TURNCOAT", SummonsOfTheOpponentsKind, 1, 1},
    {"SLOW_FUSE", BurnDamage, 2, 0},
    {"FIGUREHEAD", HeartsLost<Mine>, 1, -1},
    {"VOLUNTEERS", PriceOfTwoSummons, 0.5, 0},
    {"DOUBLE_DEAL", CardsFromAnOffer, 1, 1},
    {"BOARDING_PARTY", HeartsLost<Enemy>, 1, 1},
    {"OLD_HAND", StarsThatAttack, 1, 4},
    {"BLACK_FLAG", Damage, 1.3, 0, 2},
};

class CardInAFight : public testing::TestWithParam<CardTrial> {};
INSTANTIATE_TEST_SUITE_P(All, CardInAFight, testing::ValuesIn(CardTrials),
                         [](const auto& trial) { return trial.param.Name; });

TEST_P(CardInAFight, ChangesWhatItPromises) {
    const CardTrial& trial = GetParam();
    Arena game;
    std::map<std::string, int> cards;
    for (const SkillListCfg& row : AllRows<SkillListCfg>())
        if (row.SkillType == int(ESkillListType::BattleCaptain)) cards[std::string(row.SkillName)] = row.ID;
    // Together with `at` below, which throws for an unknown name, the equal counts tie each card
    // name to a trial.
    ASSERT_EQ(cards.size(), std::size(CardTrials)) << "a new card needs its line above";

    const double without = trial.Figure(game);
    game.Clear();
    game.Take = [&] {
        game.Battle().Cards().SelectSkillList(cards.at("CARD_" + std::string(trial.Name) + "_NAME"), LocalPlayerInsID);
    };
    EXPECT_NEAR(trial.Figure(game), without * trial.Factor + trial.Gain, trial.Tolerance) << without << " without it";
    // If both were 0, any factor would turn 0 into 0, and the trial would pass without showing
    // anything.
    EXPECT_TRUE(without > 0 || trial.Gain > 0);
}

// A buff's measures call `keep` to put it on, and go on calling it, since most rows last only a moment.
using Keep = engine::Callback<void(HeroEntity& pirate, MonsterEntity& monster)>;

double DamageOfStrikes(Arena& game, const Keep& keep) {
    HeroEntity& pirate = game.Passive(Drake);
    MonsterEntity& monster = game.Dummy(NextToTheMiddle, Tough);
    Set(pirate, AttrType::BasicAtk, 100);
    Set(pirate, AttrType::CritRate, 0);
    Set(monster, AttrType::SlowDown, 1000);   // for the armour that follows it
    // The buff goes on after the attributes are fixed, so it changes known values. Once is enough,
    // because no frame passes during the strikes and it can't run out.
    keep(pirate, monster);
    for (int hit = 0; hit < 200; ++hit) game.Strike(pirate, monster);
    return Loss(monster);
}

double DamageOfBouncingFish(Arena& game, const Keep& keep) {
    HeroEntity& pirate = game.Place(Mine, 0, Waddle, 2);
    pirate.SkillComponent->Clear();
    SkillComponent::Of(pirate).AddSkill(50202, false);   // without the passive skill that weakens the bounces
    Set(pirate, AttrType::CritRate, 0);
    // The first monster takes the throw and the second, 1.2 further on, takes the bounce, so the
    // loss returned is the bounce alone.
    MonsterEntity &first = game.Dummy(NextToTheMiddle, Tough / 2),
                  &second = game.Dummy(MiddleCell + Vector3{2.4f, 0, 0}, Tough);
    keep(pirate, first);
    game.WaitUntil([&] { return Loss(second) > 0; }, "the bounce");
    return Loss(second);
}

// In percent of the usual rate, and 0 for a pirate who doesn't attack at all.
double RateOfAttacks(Arena& game, const Keep& keep) {
    HeroEntity& pirate = game.Place(Mine, 0, Drake);
    MonsterEntity& monster = game.Dummy(NextToTheMiddle, Tough);
    std::vector<int> hitFrames;
    for (int frame = 0; frame < 330 && hitFrames.size() < 3; ++frame) {
        const int before = Loss(monster);
        keep(pirate, monster);
        game.Frame();
        if (Loss(monster) > before) hitFrames.push_back(frame);
    }
    // Compares the interval from the second hit to the third with 90 frames: 90 gives 100, and 75
    // gives 120. Fewer than three hits within 330 frames count as no attack.
    return hitFrames.size() < 3 ? 0 : 100.0 * 90 / (hitFrames[2] - hitFrames[1]);
}

double SpeedOfTheMarch(Arena& game, const Keep& keep) {
    HeroEntity& pirate = game.Passive(Drake);
    MonsterEntity& monster = game.March(Enemy);
    return game.Walk(monster, [&] { keep(pirate, monster); });
}

double LifeAfterASecond(Arena& game, const Keep& keep) {
    HeroEntity& pirate = game.Passive(Drake);
    MonsterEntity& monster = game.Dummy(NextToTheMiddle, 100);
    // At 50 of 100 the life can move either way, so harm and healing both show.
    Set(monster, AttrType::HP, 50);
    keep(pirate, monster);
    game.Step(1.2s);
    return Life(monster);
}

// What a higher value of an attribute does to a fight.
struct Consequence {
    bool IsOnPirate;
    double (*Figure)(Arena&, const Keep&);
    int Direction;
};
const std::map<AttrType, Consequence> Consequences = {
    {AttrType::DmgInc, {true, DamageOfStrikes, +1}},
    {AttrType::CritRate, {true, DamageOfStrikes, +1}},
    {AttrType::OneHitKillRate, {true, DamageOfStrikes, +1}},
    {AttrType::CatapultDmgInc, {true, DamageOfBouncingFish, +1}},
    {AttrType::AtkSpeed, {true, RateOfAttacks, +1}},
    {AttrType::Silence, {true, RateOfAttacks, -1}},
    {AttrType::Conceal, {false, RateOfAttacks, -1}},
    {AttrType::InjuredHurtRate, {false, DamageOfStrikes, +1}},
    {AttrType::Shield, {false, DamageOfStrikes, -1}},
    {AttrType::ShieldHP, {false, DamageOfStrikes, -1}},
    {AttrType::ShieldNumb, {false, DamageOfStrikes, -1}},
    {AttrType::Unbeatable, {false, DamageOfStrikes, -1}},
    {AttrType::Speed, {false, SpeedOfTheMarch, +1}},
    {AttrType::SlowDown, {false, SpeedOfTheMarch, -1}},
    {AttrType::Frozen, {false, SpeedOfTheMarch, -1}},
    {AttrType::Dizziness, {false, SpeedOfTheMarch, -1}},
    {AttrType::HP, {false, LifeAfterASecond, +1}},
    {AttrType::RecoverValue, {false, LifeAfterASecond, +1}},
};

// Sharing and promotion change no attribute; BuffTest follows those two rows into a fight.
TEST(BuffInAFight, EveryRowChangesItAndLeavesNothingWhenRemoved) {
    Arena game;
    // Several attributes share a measure, so the figure without a buff is taken once and kept
    // under the measure's function pointer.
    std::map<decltype(Consequence::Figure), double> usual;
    for (const XBuffCfg& row : AllRows<XBuffCfg>()) {
        if (row.EffectParam.empty()) continue;
        SCOPED_TRACE(row.ID);
        const CfgArray<int> effect = row.EffectParam[0];
        const auto type = AttrType(effect[0]);
        ASSERT_TRUE(Consequences.contains(type)) << "a new attribute needs its line above";
        const Consequence& consequence = Consequences.at(type);
        const auto measure = [&](const Keep& keep) {
            game.Clear();
            return consequence.Figure(game, keep);
        };
        const auto mounter = [&](HeroEntity& pirate, MonsterEntity& monster) -> CombatEntity& {
            return consequence.IsOnPirate ? static_cast<CombatEntity&>(pirate) : monster;
        };
        const auto put = [&](HeroEntity& pirate, MonsterEntity& monster) {
            mounter(pirate, monster).AddBuff(row.ID, &mounter(pirate, monster), &pirate);
        };
        if (!usual.contains(consequence.Figure)) usual[consequence.Figure] = measure([](auto&, auto&) {});
        // Attack rates come from whole frames: 88 in place of 90 already reads 102.3, so they need
        // the wider margin.
        const double without = usual[consequence.Figure], noise = consequence.Figure == RateOfAttacks ? 3 : 0.01;

        // The check below uses the sign alone. For HelpValue the amount stands in HelpParam,
        // otherwise in the effect itself.
        const int amount = AttrParamFlag(effect[1]) == AttrParamFlag::HelpValue ? row.HelpParam[0][2] : effect[2];
        // The product is positive when the figure moved the expected way. Shield has direction -1,
        // so a negative amount means that damage must rise: from 20000 to 21000 gives 1000 times
        // -1 times -1, which is 1000.
        EXPECT_GT((measure(put) - without) * consequence.Direction * (amount < 0 ? -1 : 1), noise);

        if (type == AttrType::HP || type == AttrType::ShieldHP) continue;   // these are given for good
        bool isDone = false;
        const double afterwards = measure([&](HeroEntity& pirate, MonsterEntity& monster) {
            // Some measures call this before every frame. The first call puts the buff on and
            // takes it off again, and later calls do nothing, so the measure runs on what the
            // removal left behind.
            if (std::exchange(isDone, true)) return;
            put(pirate, monster);
            mounter(pirate, monster).BuffComponent->RemoveBuffByID(row.ID);
        });
        EXPECT_NEAR(afterwards, without, noise);
    }
}

}   // namespace
}   // namespace skill_test
