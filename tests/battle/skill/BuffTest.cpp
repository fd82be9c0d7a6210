/*
 * Puts buffs on heroes and monsters and checks what they do to attributes, life and shields, how
 * they stack and tick, and what ends them. Rows from the game's table are given by ID through
 * AddBuff; rows built here go through Give, which takes the same buff steps by hand. After that a
 * test steps time or raises the event that ends the buff, and compares attributes with their
 * earlier values. Rates are in ten-thousandths, so 5000 is half. The statistics and condition
 * managers are reached as shared instances, while the fighters belong to each test's bench.
 */
#include "SkillBench.h"
#include "battle/core/HeroStatisticsManager.h"
#include "battle/entity/AttributeChange.h"
#include "battle/entity/BattleBlock.h"
#include "battle/entity/SkillCards.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/buff/BuffFactory.h"
#include "framework/ZaveDedi.h"
#include "framework/table/Rows.h"
#include "tables/XBuffCfg.h"

#include <map>

namespace skill_test {
namespace {

constexpr int Chill = 9001, Burn = 9002, Freeze = 9003, ShareDamageId = 52301;

// A LifeTime of -1 means without a time limit, so such a row ends only by its removal event.
// Fields not named here start at zero, and a test adds what its event needs, such as
// RemoveTimeParam. Every row has the same ID, so a count by ID can't tell two of them apart.
XBuffCfg OwnRow(BuffType type, EBuffRemoveType removal, CfgArray<CfgArray<int>> effects) {
    XBuffCfg row{};
    row.ID = 77;
    row.Rate = row.LifeTime = -1;
    row.BuffType = int(type);
    row.RemoveTime = int(removal);
    row.EffectParam = effects;
    return row;
}

// Adopt comes before OnAdd, so the fighter already holds the buff when its effects begin. A buff
// that ends itself during OnAdd can then be found and removed.
void Give(const XBuffCfg& row, CombatEntity& mounter, CombatEntity& caster) {
    const auto buff = BuffFactory::GenBuff(row, mounter, &caster, 0);
    buff->OnGet();
    mounter.BuffComponent->Adopt(buff);
    buff->OnAdd();
}

TEST(Buffs, EveryRowHasItsEffectAndIsUndone) {
    SkillBench game;
    HeroEntity& caster = game.Passive();
    // Each row gets a monster of its own, so effects don't mix and every change can be laid to one
    // buff.
    struct Trial {
        const XBuffCfg* Row;
        MonsterEntity* Mounter;
        std::map<AttrType, int> Before = {};
    };
    std::vector<Trial> trials;
    for (const XBuffCfg& row : AllRows<XBuffCfg>()) {
        if (row.EffectParam.empty()) continue;   // marks and star changes have tests of their own
        Trial& trial = trials.emplace_back(Trial{&row, &game.Dummy({0, 0, 0}, 10000)});
        // Half of the 10000 life leaves room both ways: at full life a heal would change nothing.
        // Slowing and speed likewise start from values that a buff can visibly move.
        Set(*trial.Mounter, AttrType::HP, 5000);
        Set(*trial.Mounter, AttrType::SlowDown, 9000);
        trial.Mounter->AttrComponent->SetBaseValue(AttrType::Speed, 100);
        // Read after the starting values are set and before the buff is added, since both the
        // effect and its undoing are measured against it.
        for (const CfgArray<int> effect : row.EffectParam)
            trial.Before[AttrType(effect[0])] = trial.Mounter->GetAttValue(AttrType(effect[0]));
        trial.Mounter->AddBuff(row.ID, trial.Mounter, &caster);
    }
    // Without this, an empty or unread table would let the loops below pass with nothing checked.
    ASSERT_GT(trials.size(), 30u);

    // Called twice: rows without an interval must show their effect at once, and periodic ones
    // after 1.1 s, when the first tick has come.
    const auto expectEffects = [&](bool arePeriodic) {
        for (const auto& [row, mounter, before] : trials) {
            if ((row->Interval > 0) != arePeriodic) continue;
            for (const auto& [type, value] : before) EXPECT_NE(mounter->GetAttValue(type), value) << row->ID;
        }
    };
    expectEffects(false);
    game.Step(1.1s);
    expectEffects(true);

    game.Step(3.1s);
    for (const auto& [row, mounter, before] : trials) {
        // A row counts as timed only if it both ends by time and has a limit. By now 4.2 s have
        // passed, so these must be gone by themselves and the others still there.
        const bool isTimed = EBuffRemoveType(row->RemoveTime) == EBuffRemoveType::TimeOver && row->LifeTime != -1;
        EXPECT_EQ(mounter->BuffComponent->CountBuffs(row->ID), isTimed ? 0 : 1) << row->ID;
        // Raises each row's own removal event, which ends the buffs that time has left.
        mounter->BuffComponent->CheckRemove(EBuffRemoveType(row->RemoveTime));
        for (const auto& [type, value] : before) {
            const bool isKept = type == AttrType::HP || type == AttrType::ShieldHP;
            // One comparison for two rules: life and shield points keep what the buff did to them,
            // while other attributes must be back at exactly the earlier value.
            EXPECT_EQ(mounter->GetAttValue(type) != value, isKept) << row->ID;
        }
    }
}

TEST(Buffs, StackByTheirRule) {
    SkillBench game;
    HeroEntity& caster = game.Passive();
    MonsterEntity& monster = game.Dummy();
    // Twenty adds exceed each rule's limit. Side by side, 15 copies of 200 make 3000, while the
    // other two rows must show the value of a single copy.
    const struct {
        int BuffId, Copies;
        AttrType Attribute;
        int Value;
    } cases[] = {{50809, 1, AttrType::CritRate, 800},     // only one
                 {50101, 15, AttrType::DmgInc, 3000},     // side by side, up to its limit
                 {Chill, 1, AttrType::SlowDown, 2500}};   // replaced
    for (const auto& each : cases) {
        for (int i = 0; i < 20; ++i) monster.AddBuff(each.BuffId, &monster, &caster);
        EXPECT_EQ(monster.BuffComponent->CountBuffs(each.BuffId), each.Copies);
        EXPECT_EQ(monster.GetAttValue(each.Attribute), each.Value);
    }

    // The two waits add up to 3 s since the first Chill, but only 1.5 s since its replacement. The
    // slowing could not have lasted that long without a new start.
    game.Step(1.5s);
    monster.AddBuff(Chill, &monster, &caster);
    game.Step(1.5s);
    EXPECT_EQ(monster.GetAttValue(AttrType::SlowDown), 2500) << "a replacement starts the time again";

    // The resistance keeps the buff from being added at all, instead of only removing its effect.
    Set(monster, AttrType::FrozenResist, 1);
    monster.AddBuff(Freeze, &monster, &caster);
    EXPECT_EQ(monster.BuffComponent->CountBuffs(Freeze), 0);
}

TEST(Buffs, BurnTicksOnceASecondAndCardsChangeItForOneSide) {
    SkillBench game;
    HeroEntity& own = game.Passive();
    HeroEntity& other = game.Place(ECamp::Opponent, 0, Polly);
    // Keeps the other hero from using skills of his own, which would add to the losses counted
    // below.
    other.SkillComponent->SetAIActive(false);
    Set(own, AttrType::BasicAtk, 100);
    Set(other, AttrType::BasicAtk, 100);
    Set(other, AttrType::DmgInc, 5000);
    // Changes the row for one owner only and has to come before the buffs are added. His burn now
    // lasts 6000 ms, while the other side keeps the table's time.
    game.Battle().Cards().Rows.ModifyBuff(own.OwnerInsID, Burn, {.Name = "LifeTime", .Value = "6000"});

    MonsterEntity &first = game.Dummy(), &second = game.Dummy({}, 1000, ECamp::Player);
    first.AddBuff(Burn, &first, &own);
    second.AddBuff(Burn, &second, &other);
    game.Step(0.9s);
    EXPECT_EQ(Loss(first), 0);
    game.Step(5.5s);
    // A tick is a tenth of the attack of 100. In 6.4 s the longer burn ticks 6 times for 60. The
    // other ticks 3 times for 15 each, as a DmgInc of 5000 adds half.
    EXPECT_EQ(Loss(first), 6 * 10);
    EXPECT_EQ(Loss(second), 3 * 15);
    // Only the own side's 60 count here, not the 45 that the other hero dealt.
    EXPECT_EQ(HeroStatisticsManager::Ins()->GetStatisticsData(true).TotalDamage, 60);
}

TEST(Buffs, ChangesOfLifeGoThroughTheDefences) {
    // Declared before the bench, so it is destroyed after it and after the buffs that use its
    // cells.
    Cells cells;
    SkillBench game;
    HeroEntity& caster = game.Passive();
    using enum AttrType;
    // A ShieldNumb of 2 swallows a whole hit and drops to 1, while Unbeatable isn't used up. A
    // shield of 120 against 300 lets 180 through, so 500 falls to 320. A gain of 900 stops at the
    // full 1000 life and leaves the shield alone.
    const struct {
        AttrType Attribute;
        int Value, Change, Life, Left;
        EHurtType Type;
    } cases[] = {
        {Unbeatable, 1, -300, 500, 1, EHurtType::Unbeatable},   {ShieldNumb, 2, -300, 500, 1, EHurtType::ShieldNumb},
        {ShieldHP, 120, -300, 320, 0, EHurtType::Damage},       {ShieldHP, 120, -100, 500, 20, EHurtType::Damage},
        {ShieldHP, 120, 900, 1000, 120, EHurtType::Hemophagia},
    };
    for (const auto& each : cases) {
        MonsterEntity& monster = game.Dummy();
        Set(monster, HP, 500);
        Set(monster, each.Attribute, float(each.Value));
        // In the cells, 2 stands for life, 1 for a plain amount, and the last is the change.
        const auto result =
            XCommonTools::ChangeAttribute(&caster, monster, cells({2, 1, each.Change}), {}, 0, BuffType::Debuff);
        EXPECT_EQ(Life(monster), each.Life);
        EXPECT_EQ(monster.GetAttValue(each.Attribute), each.Left);
        EXPECT_EQ(result.Type, each.Type);
    }

    MonsterEntity& monster = game.Dummy();
    Set(monster, HP, 500);
    Set(monster, ShieldIncRate, 5000);
    Set(caster, Charm, 1);
    XCommonTools::ChangeAttribute(&caster, monster, cells({2, 1, -100}), {}, 0, BuffType::Debuff);
    EXPECT_EQ(Life(monster), 600) << "a charmed attacker heals";
    // The cell 45 is the shield. With a rate of 5000 the 100 points become 100 * 1.5 * 1.5 = 225.
    XCommonTools::ChangeAttribute(&caster, monster, cells({45, 1, 100}), {}, 0, BuffType::GainBuff);
    EXPECT_EQ(monster.GetAttValue(ShieldHP), 225) << "the shield rate counts twice";
}

TEST(Buffs, SharedDamageCostsEachMemberOneShare) {
    Cells cells;
    SkillBench game;
    HeroEntity& attacker = game.Passive();
    std::vector<MonsterEntity*> group;
    for (int i = 0; i < 3; ++i) group.push_back(&game.Stand(5230011, {float(i), 0, 0}));
    // Same kind of monster on the other side, so it has the same buff but must pay nothing.
    MonsterEntity& stranger = game.Stand(5230011, {}, 1000, ECamp::Player);
    ASSERT_EQ(group[0]->BuffComponent->CountBuffs(ShareDamageId), 1);

    group[0]->TakeHurt(&attacker, 100);
    // 100 split three ways is 33 each, and the odd point is lost, which is why the statistics show
    // 99.
    for (const MonsterEntity* member : group) EXPECT_EQ(Loss(*member), 33);
    EXPECT_EQ(Loss(stranger), 0);
    EXPECT_EQ(HeroStatisticsManager::Ins()->GetStatisticsData(true).TotalDamage, 99);

    Set(*group[1], AttrType::ShieldNumb, 1);
    Set(*group[2], AttrType::HP, 10);
    // The same sharing without an attacker and by an attribute change. Each share is 30: the first
    // goes from 33 to 63, the second loses a ShieldNumb instead of life, and the third dies with
    // 10 left.
    XCommonTools::ChangeAttribute(nullptr, *group[0], cells({2, 1, -90}), {}, 0, BuffType::Debuff);
    EXPECT_EQ(Loss(*group[0]), 63);
    EXPECT_EQ(Loss(*group[1]), 33);
    EXPECT_TRUE(group[2]->IsTriggerDead);
}

TEST(Buffs, EndByTheirRowsEvent) {
    Cells cells;
    const auto haste = cells.Rows({{4, 1, 100}});
    XBuffCfg wounded = OwnRow(BuffType::GainBuff, EBuffRemoveType::AttributeChange, haste);
    // The limit is 30 percent of life, and the buff ends only below it. Of 1000 life a loss of 700
    // leaves exactly 300 and the buff stays; one more point ends it.
    wounded.RemoveTimeParam = cells({2, 1, 3000});
    XBuffCfg escorted = OwnRow(BuffType::GainBuff, EBuffRemoveType::TargetMonsterTypesAllDie, haste);
    escorted.RemoveTimeParam = cells({0, 5290011});
    const XBuffCfg lasting = OwnRow(BuffType::GainBuff, EBuffRemoveType::WaveEnd, haste);
    // Its own stun stops the monster, which ends it before the stun has been recorded.
    const XBuffCfg selfEnding = OwnRow(BuffType::Debuff, EBuffRemoveType::MonsterExitState, cells.Rows({{56, 1, 1}}));
    SkillBench game;
    HeroEntity& hero = game.Passive();
    MonsterEntity& monster = game.Dummy();

    Give(wounded, monster, hero);
    monster.TakeHurt(&hero, 700);
    EXPECT_EQ(monster.GetAttValue(AttrType::AtkSpeed), 100);
    monster.TakeHurt(&hero, 1);
    EXPECT_EQ(monster.GetAttValue(AttrType::AtkSpeed), 0);

    Give(escorted, monster, hero);
    // The check at the top of each pass shows that the first death isn't enough. Only after the
    // second may the buff end.
    for (MonsterEntity* escort : {&game.Stand(5290011, {}), &game.Stand(5290011, {})}) {
        EXPECT_EQ(monster.GetAttValue(AttrType::AtkSpeed), 100);
        escort->TakeHurt(&hero, 5000);
        SkillConditionLogic::Ins().ReportDeath(&hero, *escort);
    }
    EXPECT_EQ(monster.GetAttValue(AttrType::AtkSpeed), 0) << "the dead are still registered, but don't count";

    // Lets 30 percent of an effect stay when its buff ends, so 30 of the 100 remain.
    Set(hero, AttrType::AttrRetainRate, 3000);
    Give(lasting, hero, hero);
    SkillConditionLogic::Ins().RemoveBuff(EBuffRemoveType::WaveEnd, ECamp::Player);
    EXPECT_EQ(hero.GetAttValue(AttrType::AtkSpeed), 30);

    // Settles the monster's movement state first, so that the stun below makes him leave it and
    // thereby ends the buff in the middle of being added.
    monster.MoveComp->OnCanMoveChange();
    Give(selfEnding, monster, hero);
    EXPECT_EQ(monster.BuffComponent->CountBuffs(selfEnding.ID), 0);
    // The stun must be taken back once and completely; a leftover would hold the monster for good,
    // as no buff is left to remove it.
    EXPECT_EQ(monster.GetAttValue(AttrType::Dizziness), 0);
}

TEST(Buffs, RandomRowsTakeBackWhatTheyDrew) {
    Cells cells;
    XBuffCfg row = OwnRow(BuffType::GainBuff, EBuffRemoveType::AfterHit, cells.Rows({{999, 1, 5000}}));
    // With an interval the row draws again and again, so its removal has to undo the sum of the
    // draws and not just the last.
    row.Interval = 20;
    SkillBench game;
    HeroEntity& hero = game.Passive();
    // The draw is random, so the five attributes are compared together: some value must differ
    // while the buff is on, and each must be back after it.
    const auto values = [&] {
        using enum AttrType;
        std::vector<int> all;
        for (AttrType type : {DmgInc, AtkSpeed, CritRate, CritDmg, BasicAtk}) all.push_back(hero.GetAttValue(type));
        return all;
    };
    const std::vector<int> before = values();
    Give(row, hero, hero);
    game.Step(0.2s);
    EXPECT_NE(values(), before);
    hero.BuffComponent->CheckRemove(EBuffRemoveType::AfterHit);
    EXPECT_EQ(values(), before);
}

TEST(Buffs, IronClawsArmourFollowsHisSlowing) {
    SkillBench game;
    MonsterEntity& claw = game.Stand(5240013, {});
    // The armour is 2500 plus the slowing, up to 5000: 1000 gives 3500, and 9000 stops at the
    // limit. The return to 0 shows that it also falls again.
    for (const auto& [slowing, armour] : {std::pair{1000, 3500}, {9000, 5000}, {0, 2500}}) {
        Set(claw, AttrType::SlowDown, float(slowing));
        EXPECT_EQ(claw.GetAttValue(AttrType::Shield), armour);
    }

    {
        const auto fail = [](const engine::Args&) { throw std::runtime_error("a broken listener"); };
        // Held in a variable so that the listener lasts to the end of this block and is gone
        // before the next change.
        const auto listener =
            ZaveDedi::StrEventMgr().Add(AttributeComponent::ChangeEvent(claw.InsID, AttrType::Shield), fail);
        EXPECT_THROW(Set(claw, AttrType::SlowDown, 1000), std::runtime_error);
    }
    // The exception cut the armour's update short. The next change must still get through, so
    // nothing may be left marked as busy.
    Set(claw, AttrType::SlowDown, 9000);
    EXPECT_EQ(claw.GetAttValue(AttrType::Shield), 5000);
}

TEST(Buffs, PipEarnsOneStarAndNoMore) {
    SkillBench game({.Crew = {{510001, 521001, 601001}}});
    // An EntityRef turns empty when its entity is gone, which is how the test sees that the hero
    // was replaced and not changed in place.
    const EntityRef boy = game.Place(ECamp::Player, 0, 510001);
    const EntityRef givenAway = game.Place(ECamp::Opponent, 0, 510001);   // no longer in his side's line-up
    game.Step(44s);
    // Still the same hero after 44 s. The change must come within the next 2 s, so neither early
    // nor late growth passes.
    ASSERT_TRUE(boy);
    game.Step(2s);
    const HeroEntity* grown = game.Cell(ECamp::Player, 0).HeroEntity;
    ASSERT_TRUE(grown);
    EXPECT_FALSE(boy);
    EXPECT_TRUE(givenAway);
    EXPECT_EQ(grown->ID, 510001);
    EXPECT_EQ(grown->CurStar, 2);
    // The new hero comes without buffs, so nothing is left on him that could earn another star.
    EXPECT_TRUE(grown->BuffComponent->GetAllBuffs().empty());
}

}   // namespace
}   // namespace skill_test
