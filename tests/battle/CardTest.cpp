#include "battle/board/SkillListTool.h"
#include "battle/board/SkillSelectionManager.h"
#include "battle/board/XBackpackManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/HeroOperateSystemBase.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "data/DataManager.h"
#include "data/blocks/LevelData.h"
#include "data/hero/HeroData.h"
#include "data/save/LocalDataManager.h"
#include "framework/language/LanguageManager.h"
#include "framework/table/Rows.h"
#include "support/BattleDriver.h"
#include "support/ExpectLog.h"
#include "support/TestTables.h"
#include "tables/CaptainLevelCfg.h"
#include "tables/SkillCfg.h"
#include "tables/SkillListCfg.h"
#include "tables/XBuffCfg.h"
#include "ui_common/dialogs/TipHudWindow.h"

#include <gtest/gtest.h>

#include <map>
#include <regex>
#include <set>

using namespace game;
using namespace game::battle;
using namespace std::chrono_literals;

namespace {

constexpr int Polly = 501001, Waddle = 502001;
constexpr int Whetstone = 1, Chum = 3, TipOff = 6, Toll = 10, Plunder = 11, DeepChill = 12, BigKegs = 17, Turncoat = 23,
              SlowFuse = 24, Figurehead = 25, DoubleDeal = 27, BoardingParty = 28, OldHand = 29, BlackFlag = 30;
constexpr ECamp Own = ECamp::Player, Enemy = ECamp::Opponent;

SkillSelectionManager& Cards() { return *SkillSelectionManager::Current(); }

std::vector<const SkillListCfg*> AllCards() {
    std::vector<const SkillListCfg*> cards;
    for (const SkillListCfg& row : AllRows<SkillListCfg>())
        if (row.SkillType == int(ESkillListType::BattleCaptain)) cards.push_back(&row);
    return cards;
}

// Everything about a side that some card changes, by name.
using Figures = std::map<std::string, double>;

Figures Measure(BattleDriver& game, ECamp camp, const MonsterEntity& monster) {
    PlayerEntity& side = game.Side(camp);
    const int id = side.Combatant->InsID;
    Figures figures{{"silver", side.SilverCoin},
                    {"summon price", side.CheckOperation(EBattleOperation::SummonHero, 1, false)},
                    {"replace price", side.CheckOperation(EBattleOperation::ReplaceHero, 1, false)},
                    {"level price", side.GetCaptainNextLvPrice()},
                    {"picks", side.MoreSelect + 1},
                    {"saved hearts", side.ImmuneTimes},
                    {"extra hearts", Cards().GetDamageAddition(id)},
                    {"blast", Cards().Rows.Skill(id, 9001)->AttrDamage[2]},
                    {"chill", Cards().Rows.Buff(id, 9001)->EffectParam[0][2]},
                    {"burn", Cards().Rows.Buff(id, 9002)->LifeTime},
                    {"pirates", double(game.Entities().GetHeros(id).size())}};
    for (const auto& hero : game.Entities().GetHeros(id)) figures["stars"] += hero.Value->CurStar;
    for (const auto& pirate : XBackpackManager::GetPirates(game.Battle(), camp)) figures["crew"] += pirate->Cid;

    const HeroEntity& veteran = *game.Cell(camp, 0).HeroEntity;
    for (int attribute = 1; attribute < 150; ++attribute) {
        figures["pirate " + std::to_string(attribute)] = veteran.GetAttValueF(AttrType(attribute));
        figures["monster " + std::to_string(attribute)] = monster.GetAttValueF(AttrType(attribute));
    }
    // What the end of a turn would pay.
    for (auto [name, event] : {std::pair("attack", EBattleEvent::Attack), {"defence", EBattleEvent::Defense}}) {
        const int silver = side.SilverCoin;
        Cards().EventCheck(event, id, true);
        figures[name] = std::exchange(side.SilverCoin, silver) - silver;
    }
    return figures;
}

// Returns the figures that differ, such as "silver +40".
std::string Changes(const Figures& before, const Figures& after) {
    std::string changes;
    for (const auto& [name, value] : after) {
        const double old = before.at(name);
        if (std::abs(value - old) < 0.01) continue;
        const bool isShare = name == "pirate 17" || name == "monster 2" || name == "monster 3" || name == "monster 7";
        const bool isSetting = name == "blast" || name == "chill" || name == "burn";
        changes += changes.empty() ? "" : ", ";
        changes += name == "crew" ? name
                   : isShare      ? fmt::format("{} {:+.0f}%", name, (value / old - 1) * 100)
                   : isSetting    ? fmt::format("{} {}", name, value)
                                  : fmt::format("{} {:+}", name, value - old);
    }
    return changes;
}

// What each card says in English, what it does to a side in turn 3 with two hearts lost, and what stays when it is
// given back.
const struct {
    const char *Text, *Effect, *Stays = "";
} Promises[] = {
    {"Your pirates gain +10% attack.", "pirate 17 +10%"},
    {"Your pirates attack 10% faster.", "pirate 4 +1000"},
    {"Your sea monsters gain +10% life.", "monster 2 +10%, monster 3 +10%", "monster 2 -1%, monster 3 -1%"},
    {"Gain 40 silver now.", "silver +40", "same"},
    {"Replacing a pirate costs 5 silver less.", "replace price -5"},
    {"Your next captain level costs 50 silver less.", "level price -50"},
    {"Your pirates gain +0.5 reach.", "pirate 48 +5000"},
    {"Your sea monsters move 8% faster.", "monster 7 +8%"},
    {"2 to 3 random 1-star pirates join your board.", "pirates \\+([23]), stars \\+\\1", "same"},
    {"For 4 turns, gain 20 silver each turn you hold the line.", "defence +20"},
    {"For 4 turns, gain 30 silver whenever your monsters break through.", "attack +30"},
    {"Your Chill slows monsters by 40%.", "chill 4000", "same"},
    {"Your pirates gain +20% crit chance.", "pirate 9 +2000"},
    {"Each of your sea monsters blocks 2 more hits.", "monster 46 +2"},
    {"Summoning a pirate costs 2 silver less.", "summon price -2"},
    {"Replace 1 pirate for free each turn.", "replace price -10"},
    {"Your shells and kegs explode for 140% of attack.", "blast 14000", "same"},
    {"Gain 40 silver now for each heart you have lost.", "silver +80", "same"},
    {"Attacks that bounce or pierce hit 1 more monster.", "pirate 114 +1, pirate 124 +1"},
    {"Your pirates deal +50% damage to bosses.", "pirate 34 +5000"},
    {"Your 2 lowest pirates become random pirates with 1 more star.", "stars +2", "same"},
    {"Gain 15 silver now for each turn so far.", "silver +45", "same"},
    {"A random pirate from each crew changes sides for this battle.", "crew", "same"},
    {"Your Burn lasts 6 seconds.", "burn 6000", "same"},
    {"Wards off 1 breakthrough, so that it costs you no heart.", "saved hearts +1"},
    {"Summon 1 pirate for free each turn.", "summon price -20"},
    {"From now on, take 2 cards at each captain level.", "picks +1"},
    {"For 2 turns, your breakthroughs take 1 more heart.", "extra hearts +1"},
    {"1 random 4-star pirate joins your board.", "pirates +1, stars +4", "same"},
    {"Your pirates gain +30% attack.", "pirate 17 +30%"},
};

std::multiset<std::string> PlaceholdersOf(const std::string& text) {
    static const std::regex placeholder(R"(\{[^}]*\})");
    return {std::sregex_token_iterator(text.begin(), text.end(), placeholder), std::sregex_token_iterator()};
}

}   // namespace

TEST(Cards, ATipOffCheapensOneCaptainLevelAlsoWhenItIsStolenLater) {
    BattleDriver game;
    PlayerEntity& side = game.Side(Enemy);
    const int id = side.Combatant->InsID, fullPrice = GetRow<CaptainLevelCfg>(3).Piece;
    side.CurrUpLvDiscountValue = side.GetCaptainNextLvPrice() - 10;
    Cards().SelectSkillList(TipOff, id);
    ASSERT_EQ(side.GetCaptainNextLvPrice(), 0);
    ASSERT_EQ(side.DOUpCaptainLevel(false), ECaptainUpgrade::Done);
    EXPECT_EQ(side.GetCaptainNextLvPrice(), fullPrice);
    Cards().RemoveSkillList(TipOff, id);
    EXPECT_EQ(side.GetCaptainNextLvPrice(), fullPrice);
}

class EveryCard : public testing::TestWithParam<ECamp> {};
INSTANTIATE_TEST_SUITE_P(Sides, EveryCard, testing::Values(Own, Enemy));

TEST_P(EveryCard, DoesWhatItSaysForItsOwnerAloneAndIsUndone) {
    const ECamp camp = GetParam(), other = OtherCamp(camp);
    BattleDriver game({.OpponentCrew = {{506001, 507001, 508001, 521001, 601001}}});
    game.PlayTurn();
    game.PlayTurn();
    game.StartTurn();
    game.Entities().ReleaseAllMonster();
    std::map<ECamp, const MonsterEntity*> monsters;
    for (ECamp side : {Own, Enemy}) {
        ASSERT_EQ(game.Side(side).Combatant->HP, 2);
        game.Side(side).CaptainLevel = 6;
        // It crawls, so that it is still there after the last card.
        monsters[side] = &game.Send(side, 5290011, 1000000, 0.01f);
        for (auto [cell, star] : {std::pair(0, 5), {1, 1}, {200, 1}}) game.Place(side, cell, Waddle, star);
    }

    const std::vector<const SkillListCfg*> cards = AllCards();
    ASSERT_EQ(cards.size(), std::size(Promises)) << "a new card needs its line above";
    for (size_t index = 0; index < cards.size(); ++index) {
        const SkillListCfg& card = *cards[index];
        const auto& promise = Promises[index];
        SCOPED_TRACE(card.SkillName);
        EXPECT_EQ(CardDescription(card), promise.Text);
        const auto measure = [&](ECamp side) { return Measure(game, side, *monsters[side]); };
        const Figures before = measure(camp), othersBefore = measure(other);

        Cards().SelectSkillList(card.ID, game.Battle().GetInsID(camp));
        if (card.SkillEffectType[0] == int(ESkillEffctType::RandomHero)) {
            for (int frame = 0; frame < 45; ++frame) {
                for (ECamp side : {Own, Enemy})
                    for (const auto& hero : game.Entities().GetHerosByCamp(side)) hero.Value->SetCanAttack(false);
                game.Frame();
            }
            for (ECamp side : {Own, Enemy}) game.Cell(side, 0).HeroEntity->SetCanAttack(true);
        }
        const std::string effect = Changes(before, measure(camp));
        EXPECT_TRUE(effect == promise.Effect || std::regex_match(effect, std::regex(promise.Effect)))
            << effect << " is not " << promise.Effect;
        EXPECT_EQ(Changes(othersBefore, measure(other)), effect == "crew" ? "crew" : "");

        Cards().RemoveSkillList(card.ID, game.Battle().GetInsID(camp));
        EXPECT_EQ(Changes(before, measure(camp)), promise.Stays == std::string("same") ? effect : promise.Stays);
    }
}

TEST(Cards, AllLanguagesShowTheSameNumbersAndNoneOfTheirOwn) {
    GameDriver game;
    game.EnterCity();
    for (const SkillListCfg* card : AllCards()) {
        const std::string english = LanguageManager::Ins().GetString(card->SkillText, LanguageEnum::English);
        for (LanguageEnum language : engine::ValuesOf<LanguageEnum>()) {
            const std::string text = LanguageManager::Ins().GetString(card->SkillText, language);
            EXPECT_EQ(PlaceholdersOf(text), PlaceholdersOf(english)) << text;
            EXPECT_FALSE(std::regex_search(text, std::regex(R"((^|\})[^{]*[0-9])"))) << text;
        }
    }
}

TEST(Cards, LaterPiratesAndMonstersGetEachCardOnce) {
    BattleDriver game;
    const int attack = game.Place(Own, 0, Waddle).GetAttValue(AttrType::BasicAtk);
    for (int times = 0; times < 3; ++times) Cards().SelectSkillList(Whetstone, LocalPlayerInsID);
    EXPECT_NEAR(game.Place(Own, 1, Waddle, 1).GetAttValueF(AttrType::BasicAtk), attack * 1.3, 1);
    EXPECT_EQ(game.Cell(Own, 0).HeroEntity->GetAttValue(AttrType::BasicAtk),
              game.Cell(Own, 1).HeroEntity->GetAttValue(AttrType::BasicAtk));

    // The card is taken while most of the wave is still waiting to be born.
    game.StartTurn();
    std::map<const MonsterEntity*, float> life;
    for (const MonsterEntity* monster : game.Entities().GetMonstersByCamp(Own))
        life[monster] = monster->GetAttValueF(AttrType::MaxHP);
    ASSERT_GE(life.size(), 3u);
    Cards().SelectSkillList(Chum, LocalPlayerInsID);
    game.WaitUntil([&] { return std::ranges::all_of(life, [](const auto& each) { return each.first->IsBorn; }); },
                   "the whole wave");
    for (const auto& [monster, before] : life) EXPECT_NEAR(monster->GetAttValueF(AttrType::MaxHP), before * 1.1, 1);
}

TEST(Cards, AChangedRowReachesThePiratesWhoAlreadyStand) {
    BattleDriver game;
    for (ECamp camp : {Own, Enemy}) game.Place(camp, 199, Waddle);
    Cards().SelectSkillList(DeepChill, LocalPlayerInsID);
    const MonsterEntity &incoming = game.Send(Enemy, 5290011, 100000), &outgoing = game.Send(Own, 5290011, 100000);
    const auto chill = [](const MonsterEntity& monster) { return monster.GetAttValue(AttrType::SlowDown); };
    game.WaitUntil([&] { return chill(incoming) > 0 && chill(outgoing) > 0; }, "both to be chilled");
    EXPECT_EQ(chill(incoming), 4000);
    EXPECT_EQ(chill(outgoing), 2500);
}

TEST(Cards, EventCardsActAtTheEndOfTheirTurns) {
    BattleDriver game;
    const int opponent = game.Battle().TopPlayerDataInsID;
    game.Side(Enemy).Combatant->HP = 20;
    for (int card : {Plunder, Toll, BoardingParty}) Cards().SelectSkillList(card, LocalPlayerInsID);
    Cards().SelectSkillList(Figurehead, LocalPlayerInsID);

    // Nobody defends, so both sides break through in every turn.
    std::vector<int> own, his;
    for (int turn = 0; turn < 3; ++turn) {
        game.PlayTurn();
        own.push_back(game.Battle().PlayerHp());
        his.push_back(game.Battle().Context.GetPlayerHp(opponent));
    }
    EXPECT_EQ(own, (std::vector{4, 3, 2}));
    EXPECT_EQ(his, (std::vector{18, 16, 15}));

    for (int paid : {30, 0}) {
        const int silver = game.Side(Own).SilverCoin;
        Cards().EventCheck(EBattleEvent::Attack, LocalPlayerInsID, true);
        Cards().EventCheck(EBattleEvent::Defense, LocalPlayerInsID, false);
        EXPECT_EQ(game.Side(Own).SilverCoin - silver, paid);
        Cards().EventsRoundCheck();
    }
}

TEST(Cards, ATurncoatKeepsHisAttack) {
    constexpr int brass = 507001, drake = 513001;
    BattleDriver game(
        {.Crew = {{brass, 521001, 601001}}, .OpponentCrew = {{drake, 521001, 601001}}, .OpponentLevel = 9});
    const auto attackOf = [&](ECamp camp, int cell, int heroId) {
        return game.Place(camp, cell, heroId).GetAttValue(AttrType::BasicAtk);
    };
    const int ofBrass = attackOf(Own, 0, brass), ofDrake = attackOf(Enemy, 0, drake);
    Cards().SelectSkillList(Turncoat, LocalPlayerInsID);
    ASSERT_EQ(XBackpackManager::GetPirates(game.Battle(), Own).front()->Cid, drake);
    EXPECT_EQ(attackOf(Own, 1, drake), ofDrake);
    EXPECT_EQ(attackOf(Enemy, 1, brass), ofBrass);
}

TEST(Cards, TheBattleLogShowsBothCrewsAsTheyWereBeforeATrade) {
    BattleDriver game({.Crew = {{507001, 521001, 601001}}, .OpponentCrew = {{513001, 522001, 601001}}});
    Cards().SelectSkillList(Turncoat, LocalPlayerInsID);
    game.Battle().Surrender(Enemy);
    game.PlayToTheEnd();
    const CombatLog& log = GetData<LevelData>().CombatLogs->front();
    EXPECT_EQ(log.PlayerHeros, (std::vector{507001, 1, 521001, 1, 601001, 1}));
    EXPECT_EQ(log.OpponentHeros, (std::vector{513001, 1, 522001, 1, 601001, 1}));
}

TEST(Cards, PiratesWhoFindNoCellWaitForOne) {
    BattleDriver game;
    HeroOperateSystemBase& operations = *game.Battle().GetHeroOperateSystem();
    for (ECamp camp : {Own, Enemy}) {
        const std::vector<BattleBlock*>& cells = game.Battle().GetMapSystem()->GetSortAtkBlock(camp);
        for (BattleBlock* cell : cells) operations.PlaceHero(*cell, {});
        Cards().SelectSkillList(OldHand, game.Battle().GetInsID(camp));
        EXPECT_TRUE(game.Find<TipHudPresenter>()) << "the player is told";
        game.Step(1s);
        operations.HeroReplace(camp, *cells.back());
        game.Step(300ms);
        ASSERT_TRUE(cells.back()->HeroEntity);
        EXPECT_EQ(cells.back()->HeroEntity->CurStar, 4);
        operations.HeroReplace(camp, *cells.back());
        game.Step(300ms);
        EXPECT_FALSE(cells.back()->HeroEntity) << "he came once";
    }
}

TEST(Cards, AStolenCardTakesOnlyItsOwnEffectAlong) {
    BattleDriver game;
    for (int card : {Plunder, BoardingParty}) Cards().SelectSkillList(card, LocalPlayerInsID);
    Cards().RemoveSkillList(BoardingParty, LocalPlayerInsID);
    EXPECT_EQ(Cards().GetDamageAddition(LocalPlayerInsID), 0);
    const int silver = game.Side(Own).SilverCoin;
    Cards().EventCheck(EBattleEvent::Attack, LocalPlayerInsID, true);
    EXPECT_EQ(game.Side(Own).SilverCoin, silver + 30);
}

TEST(Cards, AnOfferKeepsToLimitsPrerequisitesAndLevels) {
    BattleDriver game;
    const int opponent = game.Battle().TopPlayerDataInsID;
    const auto offered = [] {
        std::set<int> ids;
        for (int draw = 0; draw < 300; ++draw) {
            const std::vector<SelectableSkill> offer = Cards().CalSeletableSkills(LocalPlayerInsID);
            EXPECT_EQ((std::set{offer.at(0).Id, offer.at(1).Id, offer.at(2).Id}).size(), 3u);
            for (const SelectableSkill& card : offer) ids.insert(card.Id);
        }
        return ids;
    };
    game.Side(Own).CaptainLevel = 2;
    for (int id : offered()) EXPECT_LE(GetRow<SkillListCfg>(id).LevelLimit, 2);
    game.Side(Own).CaptainLevel = 7;
    EXPECT_EQ(offered().size(), AllCards().size() - 1);
    game.Side(Own).CaptainLevel = 8;
    const std::set<int> lastOffer = offered();
    EXPECT_EQ(lastOffer.size(), AllCards().size() - 3);
    EXPECT_FALSE(lastOffer.contains(TipOff) || lastOffer.contains(DoubleDeal)) << "there is no later level";
    Cards().SelectSkillList(Whetstone, LocalPlayerInsID);
    EXPECT_TRUE(offered().contains(BlackFlag));

    game.Side(Own).CaptainLevel = 7;
    const int settings[] = {DeepChill, BigKegs, SlowFuse, DoubleDeal};
    for (int id : settings) Cards().SelectSkillList(id, LocalPlayerInsID);
    const std::set<int> laterOffer = offered();
    for (int id : settings) EXPECT_FALSE(laterOffer.contains(id)) << id << " would change nothing more";

    for (int side : {LocalPlayerInsID, opponent}) Cards().SelectSkillList(Figurehead, side);
    EXPECT_FALSE(offered().contains(Figurehead)) << "both sides share its limit";
    Cards().PlayerFail(opponent);
    EXPECT_TRUE(offered().contains(Figurehead));

    ExpectLog("技能池未包含该技能");
    Cards().SelectSkillList(Polly, LocalPlayerInsID);
    ExpectLog("移除技能池技能失败");
    Cards().RemoveSkillList(Figurehead, opponent);
    EXPECT_EQ(game.Side(Enemy).ImmuneTimes, 0) << "it is undone all the same";
}

TEST(Cards, TheAutomaticChoiceTakesTheBestThatAreLeft) {
    BattleDriver game;
    std::vector<SelectableSkill> offer;
    for (int id : {Chum, Toll, Whetstone}) offer.emplace_back(GetRow<SkillListCfg>(id), "");
    EXPECT_EQ(SkillListTool::AotuSelect(offer, {}, 2), (std::vector{1, 2}));
    EXPECT_EQ(SkillListTool::AotuSelect(offer, {1}, 9), (std::vector{1, 2, 0}));

    const int opponent = game.Battle().TopPlayerDataInsID;
    Cards().SelectSkillList(DoubleDeal, opponent);
    Cards().AISelect(opponent);
    int held = 0;
    for (const auto& card : Cards().GetSelectSkillList(opponent)) held += card.Value;
    EXPECT_EQ(held, 3);
}

TEST(Cards, MergesChargePollyUpToHerLimit) {
    BattleDriver game;
    const HeroEntity& polly = game.Place(Enemy, -203, Polly, 5);
    const auto strength = [&] { return polly.GetAttValueF(AttrType::BasicAtk) + polly.GetAttValueF(AttrType::DmgInc); };
    const float before = strength();
    std::vector<int> energy;
    for (int merge = 0; merge < 20; ++merge) {
        for (int cell : {0, 1}) game.Place(Enemy, cell, Waddle);
        game.Battle().GetHeroOperateSystem()->OpponentHeroCombine(Enemy, true);
        game.Step(220ms);
        for (int cell : {0, 1}) game.Battle().GetHeroOperateSystem()->HeroReplace(Enemy, game.Cell(Enemy, cell));
        energy.push_back(game.Side(Enemy).ParrotEnergy);
    }
    EXPECT_EQ(energy[0], DataManager::GlobalInt("ParrotEnergyRule", 1));
    EXPECT_EQ(energy[19], energy[14]);
    EXPECT_EQ(game.Side(Own).ParrotEnergy, 0);
    EXPECT_GT(strength(), before);
    EXPECT_TRUE(polly.ParrotEffectNode);
}

TEST(SideRows, EachSideChangesItsOwnCopyInPlace) {
    TestTables tables{
        {"Skill", "ID^SkillCD^AttRange^ComboSklls^SkillAnim\nint^int^float^int[][]^string\n7^800^3^9^a\n"}};
    SideRows rows;
    const SkillCfg& own = *rows.Skill(1, 7);
    EXPECT_EQ(rows.Skill(1, 8), nullptr);

    rows.ModifySkill(1, 7, {.Name = "ComboSklls", .Value = std::string("1;2|3")});
    rows.ModifySkill(1, 7, {.Name = "SkillCD", .Value = "100"});
    rows.ModifySkill(1, 7, {"SkillCD", ESkillModifyFlag::Add, "-300"});
    rows.ModifySkill(1, 7, {"AttRange", ESkillModifyFlag::Add, "0.5"});
    EXPECT_EQ(own.ComboSklls[1][0], 3);
    EXPECT_EQ(own.SkillCD, 500);
    EXPECT_EQ(own.AttRange, 3.5f);
    EXPECT_EQ(rows.Skill(2, 7)->SkillCD, 800);

    for (const char* error : {"未找到字段Reach", "加法修正", "expected a number"}) ExpectLog(error);
    rows.ModifySkill(1, 7, {.Name = "Reach", .Value = "1"});
    rows.ModifySkill(1, 7, {"SkillAnim", ESkillModifyFlag::Add, "1"});
    rows.ModifySkill(1, 7, {.Name = "SkillCD", .Value = "soon"});
    EXPECT_EQ(own.SkillCD, 500);

    rows.Clear();
    EXPECT_EQ(own.SkillCD, 800);
}
