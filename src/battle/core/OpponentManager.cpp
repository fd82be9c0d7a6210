/*
 * Builds the opponents of a battle from the match data and fills gaps with random draws from the
 * rank tables. InitMain prepares a ladder battle and invents an opponent if there is no match;
 * InitAuto prepares a lobby and throws without match data. Both clear AllOpponent and pass each
 * entry through AddMatched, which works on copies of the heroes. Random line-ups come from
 * ArenaRankCfg by cups; in a lobby SetDressHerosLv then replaces their levels with those of
 * AutoChessRankCfg.
 */
#include "battle/core/OpponentManager.h"

#include "battle/core/BattleDefine.h"
#include "battle/core/TableDraws.h"
#include "data/DataManager.h"
#include "data/hero/HeroData.h"
#include "data/hero/HeroQuality.h"
#include "data/player/PlayerDB.h"
#include "data/player/RankTool.h"
#include "data/save/LocalDataManager.h"
#include "engine/core/Log.h"
#include "engine/core/collection/StableSort.h"
#include "engine/json/Json.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "engine/text/Parse.h"
#include "framework/table/Rows.h"
#include "net/MatchDataManager.h"
#include "tables/ArenaRankCfg.h"
#include "tables/AttributeCfg.h"
#include "tables/AutoChessRankCfg.h"
#include "tables/HeroCfg.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace game::battle {
namespace {

// The size of each drawn group, so a random line-up has at most 4 heroes, 4 monsters and a
// captain.
constexpr int defaultCrewSize = 4;
constexpr int autoChessIdStep = 11;
// Far beyond anything real, and small enough for the formulas not to overflow.
constexpr int highestLevel = 999;
constexpr double largestAttribute = 1e9;

// Turns a missing rank into an exception, so callers can use the reference without a null check.
const ArenaRankCfg& RankOf(int cups) {
    const ArenaRankCfg* rank = RankTool::GetMainRank(cups);
    if (!rank) throw std::runtime_error("ArenaRankCfg has no rows.");
    return *rank;
}

AttributeValues ReadAttributes(const engine::Json& json) {
    AttributeValues values;
    if (!json.is_object()) return values;
    const Table<AttributeCfg> known = AllRows<AttributeCfg>();
    for (const auto& [key, value] : json.items()) {
        const std::optional<int> id = engine::ParseInt(key);
        // An entry counts only if its key is a number with a row in AttributeCfg and its value is
        // a number within 1e9 either way. One bad entry is skipped without losing the others.
        if (id && known.Find(*id) && value.is_number() && std::abs(value.get<double>()) <= largestAttribute)
            values.Set(*id, value.get<float>());
    }
    return values;
}

// The text comes from another player's device, so whatever isn't {hero: {attribute: number}} is left out.
engine::OrderedMap<int, AttributeValues> ParseMatchAttr(std::string_view text) {
    engine::OrderedMap<int, AttributeValues> byHero;
    if (text.empty()) return byHero;
    const std::optional<engine::Json> json = engine::ParseJson(text);
    if (!json || !json->is_object()) {
        engine::Log(engine::LogLevel::Warning, "The opponent's attributes are malformed and are ignored.");
        return byHero;
    }
    for (const auto& [key, attributes] : json->items()) {
        const std::optional<int> cid = engine::ParseInt(key);
        AttributeValues values = ReadAttributes(attributes);
        // A hero left without a single valid attribute gets no entry, so a Cid found in the result
        // has at least one value.
        if (cid && !values.empty()) byHero.Set(*cid, std::move(values));
    }
    return byHero;
}

// The + 1 lets the upper bound be drawn as well: {2, 5} gives 2, 3, 4 or 5.
int DrawBetween(engine::Rng& random, CfgArray<int> range) { return random.Range(range[0], range[1] + 1); }

// Used with ArenaRankCfg for a drawn captain and with AutoChessRankCfg in a lobby, so level and
// skill levels are replaced together.
void SetCaptainLevels(HeroData& captain, int level, CfgArray<int> skillLevels) {
    captain.Lv = level;
    captain.SetCaptainSkill({skillLevels.begin(), skillLevels.size()});
}

// The loop runs at most once; if the draw yields no id, the line-up stays without a captain.
void AppendCaptain(LineUp& lineUp, const ArenaRankCfg& rank) {
    for (int cid : DrawIds(rank.AIRandomCaptainWeight, 1)) {
        lineUp.push_back(std::make_shared<HeroData>(cid, rank.AICaptainLevel));
        SetCaptainLevels(*lineUp.back(), rank.AICaptainLevel, rank.AICaptainSkillLevel);
    }
}

bool HasAny(const LineUp& lineUp, int campType) {
    return std::ranges::any_of(lineUp, [campType](const auto& hero) { return hero->CampType() == campType; });
}

std::vector<int> RandomBondHeros(int heroRace, int count) {
    std::vector<int> ids;
    for (const HeroCfg& hero : AllRows<HeroCfg>())
        if (hero.HeroRace == heroRace) ids.push_back(hero.ID);
    // Shuffling before the cut makes the choice random and free of repeats. A race with fewer than
    // `count` heroes gives a smaller group.
    engine::SharedRandom().Shuffle(ids);
    if (int(ids.size()) > count) ids.resize(size_t(count));
    return ids;
}

// Either all of one race or a mixed group, as the first draw decides.
LineUp RandomGroup(const ArenaRankCfg& rank, WeightRows bondWeights, WeightRows heroWeights, int count) {
    if (rank.NeedAvgLevelRange.size() < 2) throw std::runtime_error("NeedAvgLevelRange is not set in ArenaRankCfg.");
    const std::vector<int> race = DrawIds(bondWeights, 1);
    // A negative race, or no draw at all, means a mixed group.
    const bool isBond = !race.empty() && race[0] >= 0;
    LineUp group;
    for (int cid : isBond ? RandomBondHeros(race[0], count) : DrawIds(heroWeights, count)) {
        const float level = engine::SharedRandom().Range(rank.NeedAvgLevelRange[0], rank.NeedAvgLevelRange[1]);
        // The level is drawn as a fraction and rounded up, so 4.2 becomes 5.
        group.push_back(std::make_shared<HeroData>(cid, engine::ToInt(std::ceil(level))));
    }
    return group;
}

void AppendMonsters(LineUp& lineUp, const ArenaRankCfg& rank, int count) {
    LineUp monsters = RandomGroup(rank, rank.AIRacialBondMonsterWeight, rank.AIRandomMonsterWeight, count);
    // The best quality must come first, because the next step looks only at the first monster: at
    // most one gets its leader skill, and only if it is legendary.
    engine::StableSort(monsters, [](const auto& a, const auto& b) { return a->Quality() > b->Quality(); });
    if (!monsters.empty() && monsters[0]->Quality() == HeroQuality::Legendary) monsters[0]->LeaderSkillActive = true;
    lineUp.insert(lineUp.end(), monsters.begin(), monsters.end());
}

// Stays within about 10 cups of the player, and takes the rank from those cups so that the two
// agree. The id and the line-up are set by CreateDefaultOpponent.
Opponent DefaultOpponent() {
    const int playerCups = GetData<PlayerDB>().CupNum;
    Opponent opponent;
    opponent.Cup = playerCups + engine::SharedRandom().Range(-10, 10);
    opponent.HP = opponent.MaxHP = OpponentManager::StartHp();
    opponent.Icon = opponent.Frame = 1;
    opponent.Uname = "Player" + std::to_string(engine::SharedRandom().Range(88000, 89000));
    opponent.Rank = RankOf(opponent.Cup).ID;
    return opponent;
}

}   // namespace

void OpponentManager::InitMain() {
    AllOpponent.clear();
    if (const auto& entries = MatchDataManager::Ins().OpponentDataList) {
        for (const OpponentMatchData& entry : *entries) {
            Opponent& opponent = AddMatched(entry, engine::NewId());
            opponent.Cup = entry.cup;
            opponent.Rank = RankOf(entry.cup).ID;
            // An empty line-up stays empty here, unlike in InitAuto, which draws a whole one.
            if (!opponent.DressHeros.empty()) CheckMonsterData(opponent.DressHeros, entry.cup);
        }
    }
    if (AllOpponent.empty()) CreateDefaultOpponent();
}

void OpponentManager::InitAuto() {
    AllOpponent.clear();
    const auto& entries = MatchDataManager::Ins().OpponentDataList;
    // AllOpponent is already cleared at this point, so after this exception no opponents are left.
    if (!entries || entries->empty()) throw std::runtime_error("the lobby has no opponents");
    engine::Rng& random = engine::SharedRandom();
    for (const OpponentMatchData& entry : *entries) {
        // The ids are 11, 22, 33 and so on. The eighth would be 88, the local player's own, so the
        // loop stops after seven opponents and ignores further entries.
        const int insID = autoChessIdStep * (int(AllOpponent.size()) + 1);
        if (insID == LocalPlayerInsID) break;
        const AutoChessRankCfg* rank = RankTool::GetAutoChessRank(entry.auto_chess_cup);
        if (!rank) throw std::runtime_error("AutoChessRankCfg has no rows.");
        Opponent& opponent = AddMatched(entry, insID);
        opponent.LevelUp = DrawBetween(random, rank->LevelUp);
        opponent.AiLuckLevel = DrawBetween(random, rank->AiLuckLevel);
        opponent.Cup = entry.auto_chess_cup;
        opponent.Rank = rank->ID;
        // A full random line-up normally brings monsters and a captain already, so the two checks
        // below mostly complete line-ups that came from the match data.
        if (opponent.DressHeros.empty()) opponent.DressHeros = RandomHeros(entry.auto_chess_cup, defaultCrewSize);
        CheckMonsterData(opponent.DressHeros, entry.auto_chess_cup);
        CheckCaptainData(opponent.DressHeros, entry.auto_chess_cup);
        // Must come last: the steps above may add heroes with ArenaRankCfg levels, and these have
        // to be replaced too.
        SetDressHerosLv(opponent.DressHeros, rank->ID);
    }
}

// The local player isn't in AllOpponent, so his id is answered from _player. An unknown id gives
// null.
Opponent* OpponentManager::GetOpponent(int insID) {
    return insID == _player.InsID ? &_player : AllOpponent.Find(insID);
}

// The pointers lead into AllOpponent and don't outlive the next InitMain or InitAuto, which clear
// it.
std::vector<Opponent*> OpponentManager::GetOpponents() {
    std::vector<Opponent*> opponents;
    for (auto& [insID, opponent] : AllOpponent) opponents.push_back(&opponent);
    return opponents;
}

// Draws the line-up by the player's own cups, not by the slightly different cups that
// DefaultOpponent picks.
Opponent& OpponentManager::CreateDefaultOpponent() {
    return CreateDefaultOpponent(engine::NewId(), RandomHeros(GetData<PlayerDB>().CupNum, defaultCrewSize));
}

Opponent& OpponentManager::CreateDefaultOpponent(int insID, LineUp heroDatas) {
    Opponent& opponent = AllOpponent.Set(insID, DefaultOpponent());
    opponent.InsID = insID;
    opponent.DressHeros = std::move(heroDatas);
    return opponent;
}

// The groups are appended in a fixed order: heroes, then monsters by quality, then the captain.
// `count` applies to heroes and monsters separately.
LineUp OpponentManager::RandomHeros(int cups, int count) {
    const ArenaRankCfg& rank = RankOf(cups);
    LineUp lineUp = RandomGroup(rank, rank.AIRacialBondHeroWeight, rank.AIRandomHeroWeight, count);
    AppendMonsters(lineUp, rank, count);
    AppendCaptain(lineUp, rank);
    return lineUp;
}

void OpponentManager::CheckCaptainData(LineUp& dressHeros, int cups) {
    if (!HasAny(dressHeros, HeroCamp::Captain)) AppendCaptain(dressHeros, RankOf(cups));
}

void OpponentManager::CheckMonsterData(LineUp& dressHeros, int cups) {
    if (!HasAny(dressHeros, HeroCamp::SeaMonster)) AppendMonsters(dressHeros, RankOf(cups), defaultCrewSize);
}

// Levels go by position within a camp, with pirates and monsters counted separately. If a list
// holds three levels, the fourth pirate and those after him get the third. An unknown rank leaves
// the levels as they are.
void OpponentManager::SetDressHerosLv(const LineUp& dressHeros, int rank) {
    const AutoChessRankCfg* row = FindRow<AutoChessRankCfg>(rank);
    if (!row) return;
    // A line-up from the server may be longer than the row's lists.
    const auto levelAt = [](CfgArray<int> levels, size_t index) { return levels[std::min(index, levels.size() - 1)]; };
    size_t pirates = 0, monsters = 0;
    for (const auto& hero : dressHeros) {
        switch (hero->CampType()) {
            case HeroCamp::Pirate:
                hero->Lv = levelAt(row->AIHeroLevel, pirates++);
                break;
            case HeroCamp::SeaMonster:
                hero->Lv = levelAt(row->AIMonsterLevel, monsters++);
                break;
            case HeroCamp::Captain:
                SetCaptainLevels(*hero, row->AICaptainLevel, row->AICaptainSkillLevel);
                break;
        }
    }
}

// Keeps the promise that a line-up has no null entry and that each hero has a table row. Levels
// are forced into 1 to 999, so 0 becomes 1 and 5000 becomes 999.
LineUp OpponentManager::CopyKnownHeros(const LineUp& heroes) {
    LineUp known;
    engine::OrderedSet<std::string> uids;
    for (const auto& hero : heroes) {
        if (!hero) continue;
        if (!hero->Config()) {
            engine::Log(engine::LogLevel::Warning, "Hero ", hero->Cid, " of a line-up is unknown and is left out.");
            continue;
        }
        HeroData& copy = *known.emplace_back(hero->DeepCopy());
        copy.Lv = std::clamp(copy.Lv, 1, highestLevel);
        // Attributes are stored by Uid.
        if (copy.Uid.empty() || !uids.Add(copy.Uid)) copy.Uid = engine::NewGuid();
    }
    return known;
}

int OpponentManager::StartHp() { return DataManager::GlobalInt("R7DefeateNumb"); }

// Fills in what both modes share. Cup and Rank are left to the caller, because each mode reads
// different cups and a different rank table.
Opponent& OpponentManager::AddMatched(const OpponentMatchData& entry, int insID) {
    Opponent& opponent = AllOpponent[insID];
    opponent.InsID = insID;
    opponent.HP = opponent.MaxHP = StartHp();
    opponent.Icon = entry.icon;
    opponent.Uname = entry.uname;
    opponent.Frame = entry.frame;
    opponent.Cp = entry.cp;
    opponent.Frid = entry.frid;
    opponent.Area = entry.area;
    opponent.DressHeros = CopyKnownHeros(entry.dress_heros);
    opponent.Attr = ParseMatchAttr(entry.match_attr);
    return opponent;
}

}   // namespace game::battle
