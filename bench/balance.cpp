// Plays the scripted player against the computer, and checks the marks of docs/balance.md.
//
//     bench_balance [battles a line] [--cores N] [--seed FIRST] [--only NAME] [--log FILE]
//
// The marks are meant for the default of 300 battles a line. With fewer, chance alone misses some.
#include "Workers.h"

#include "battle/board/SkillListDefine.h"
#include "battle/skill/SkillDefine.h"
#include "engine/core/collection/StableSort.h"
#include "framework/language/LanguageManager.h"
#include "framework/table/Rows.h"
#include "tables/HeroCfg.h"
#include "tables/SkillCfg.h"
#include "tables/SkillListCfg.h"
#include "tables/XBuffCfg.h"

#include <fmt/format.h>

#include <set>

using namespace game;
using namespace game::battle;

namespace {

using Results = std::vector<DuelResult>;

// One way to set up a duel, with the share of wins it must give. Both bounds belong to the range.
// A MostWon of 0 or a LeastWon of 100 also switches on the stricter marks in CheckLine.
struct Line {
    std::string Name;
    double LeastWon, MostWon;   // in percent
    // Edits a duel that main has just made with Duel::Even, so a line states only how it differs
    // from an even one. As a plain function pointer, it takes lambdas without captures only.
    void (*Change)(Duel&);
    bool IsEven = false;   // it counts for the length of a battle and the scores of the heroes
};

// A line's position here sets its seeds in main. Inserting or moving a line therefore gives other
// battles to the lines it shifts, and their figures change.
const Line Lines[] = {
    {"idle", 0, 0, [](Duel& duel) { duel.Style = PlayStyle::Idle(), duel.LuckyPoint = Duel::Deckhand; }},
    {"first battle, careless", 100, 100, [](Duel& duel) { duel = Duel::First(duel.Setup.Seed); }},
    {"sensible against level 1", 85, 100, [](Duel& duel) { duel.LuckyPoint = Duel::Deckhand; }},
    {"sensible against level 2", 55, 75, [](Duel& duel) { duel.LuckyPoint = Duel::Mate; }, true},
    {"sensible against level 3", 30, 50, [](Duel&) {}, true},
    {"four hero levels ahead", 70, 90, [](Duel& duel) { duel.Setup.OpponentLevel -= 4; }},
    {"four hero levels behind", 0, 15, [](Duel& duel) { duel.Level -= 4; }},
    {"never merging", 0, 5, [](Duel& duel) { duel.Style.Merges = false; }},
    {"never levelling", 0, 25, [](Duel& duel) { duel.Style.LevelShare = 0; }},
    {"always levelling", 0, 25, [](Duel& duel) { duel.Style.LevelShare = 1; }},
};

// The shapes and patterns that the roster uses.
constexpr std::string_view Shapes[] = {
    "AutomateLinear",   "AutomateStepped", "DelayPeriodBullet", "GradualBullet",
    "ShootArea",        "ShotBezier",      "ShotBoomerang",     "ShotGravitationalBullet",
    "ShotHoldBigLaser", "ShotHoldLaser",   "ShotHoming",        "ShotLaser",
    "ShotNonPhysics",   "ShotParabola",    "ShotRetention",     "ShotRotateLaser",
    "ShotScreenFrozen", "ShotSnake",       "ShotSpindrift",     "ThrownBullet",
    "TrapBullet"};

// Only a hit object that no hero uses gives this buff.
constexpr int ConcealBuff = 3001720;

// Divides by the number of results, so the list must not be empty. The number of battles is at
// least 1, and main skips the even marks when no even line was played.
template <class Test>
double Percent(const Results& results, Test test) {
    return 100.0 * double(std::ranges::count_if(results, test)) / double(results.size());
}

// Sorts its own copy, because callers cut and pool results by their order. With an even count it
// returns the upper of the two middle values: of 300 results, the one at index 150.
template <class Field>
double Median(Results results, Field field) {
    engine::StableSortBy(results, [&](const DuelResult& result) { return result.*field; });
    return results[results.size() / 2].*field;
}

template <class Field>
double Most(const Results& results, Field field) {
    return *std::ranges::max_element(results, {}, field).*field;
}

// Score is the player's: 1 for a win and 0.5 for a tie, while the opponent gets 1 - Score. Both
// values are exact in binary, so comparing with == works.
bool IsWon(const DuelResult& result) { return result.Score == 1; }
bool IsTied(const DuelResult& result) { return result.Score == 0.5f; }

class Marks {
public:
    // Compares the unrounded figure but prints one decimal, so 60.04 against a limit of 60 shows
    // as 60.0 and still misses. At 300 battles, 225 wins are exactly 75% and meet a limit of 75,
    // while 226 miss it.
    void Check(const std::string& name, double figure, double least, double most, const std::string& remark = {}) {
        const bool isMet = least <= figure && figure <= most;
        Missed += !isMet;
        fmt::print("{:4} {:44} {:6.1f} {:>12}  {}\n", isMet ? "ok" : "MISS", name, figure,
                   fmt::format("({} to {})", least, most), remark);
    }

    int Missed = 0;
};

void CheckLine(Marks& marks, const Line& line, const Results& results) {
    marks.Check(line.Name + ": % won", Percent(results, IsWon), line.LeastWon, line.MostWon,
                fmt::format("{:2.0f}% tied, median {:2} turns and {:3.0f} s", Percent(results, IsTied),
                            Median(results, &DuelResult::Turns), Median(results, &DuelResult::Seconds)));
    // A line that may never win must not tie either, so every battle has to be lost, and within
    // five turns.
    if (line.MostWon == 0) {
        marks.Check(line.Name + ": % tied", Percent(results, IsTied), 0, 0);
        marks.Check(line.Name + ": most turns", Most(results, &DuelResult::Turns), 0, 5);
    }
    if (line.LeastWon == 100) marks.Check(line.Name + ": most seconds", Most(results, &DuelResult::Seconds), 0, 120);
}

// Takes the pooled results of the lines marked IsEven, so a change to one of those lines moves
// these figures and the heroes' scores together.
void CheckEvenBattles(Marks& marks, const Results& even) {
    const auto hasGoodLength = [](const DuelResult& result) { return 8 <= result.Turns && result.Turns <= 14; };
    marks.Check("even battles: median seconds", Median(even, &DuelResult::Seconds), 180, 300);
    marks.Check("even battles: % with 8 to 14 turns", Percent(even, hasGoodLength), 80, 100);
    marks.Check("even battles: % tied", Percent(even, IsTied), 0, 22);
    // Printed for information only; no mark depends on it.
    fmt::print("     the player replaces a pirate in {:.0f}% of them\n",
               Percent(even, [](const DuelResult& result) { return result.Replacements > 0; }));
}

// A hero scores on either side, with ties counting half.
void CheckHeroes(Marks& marks, const Results& even) {
    // Counts appearances, not battles: a hero who is twice in a crew weighs double. One who stands
    // once on each side of a won battle gets 1 point from 2 appearances, which pulls the score
    // towards 50.
    for (const HeroCfg& hero : AllRows<HeroCfg>()) {
        double points = 0, battles = 0;
        for (const DuelResult& result : even) {
            const auto own = double(std::ranges::count(result.Player.Crew, hero.ID));
            const auto his = double(std::ranges::count(result.Opponent.Crew, hero.ID));
            points += own * result.Score + his * (1 - result.Score);
            battles += own + his;
        }
        // A hero who was in no crew scores 0 and so misses the mark, instead of dividing by zero.
        marks.Check(LanguageManager::Ins().GetString(hero.HeroName, LanguageEnum::English) + ": score",
                    battles > 0 ? 100 * points / battles : 0, 40, 60, fmt::format("in {} battles", battles));
    }
}

// Prints in how many battles each occurred, and fails for those that never did.
template <class Key, class Test>
void CheckOccurrence(Marks& marks, const std::string& what, const std::set<Key>& wanted, const Results& all,
                     Test test) {
    std::string counts, missing;
    int missingCount = 0;
    for (const Key& key : wanted) {
        const long battles = std::ranges::count_if(all, [&](const DuelResult& result) { return test(result, key); });
        counts += fmt::format(" {}:{}", key, battles);
        if (battles > 0) continue;
        missing += fmt::format("{} ", key);
        ++missingCount;
    }
    // The figure is the number of missing keys, so a single one misses the mark. The remark names
    // them.
    marks.Check(fmt::format("{} that never occur, of {}", what, wanted.size()), missingCount, 0, 0, missing);
    fmt::print("    {}\n", counts);
}

bool Has(const auto& list, const auto& value) { return std::ranges::find(list, value) != list.end(); }

// Two kinds are never cast: cells and path tiles give their buffs.
bool HasActed(const DuelResult& result, const SkillCfg& skill) {
    // A row of this kind must list at least one buff, and only the first is looked for.
    if (ESkillType(skill.SkillType) == ESkillType::GainBuff) return Has(result.Buffs, skill.BuffId[0]);
    if (ESkillType(skill.SkillType) == ESkillType::ChangeFloor) return Has(result.Buffs, int(skill.TypeParams[1]));
    return Has(result.Skills, skill.ID);
}

// Collects from the tables what should turn up somewhere in all the battles. New table rows are
// thus demanded without a change here, but a new shape has to be added to Shapes by hand.
void CheckCensus(Marks& marks, const Results& all) {
    std::set<int> kinds, skills, cards, buffs;
    for (const SkillCfg& row : AllRows<SkillCfg>()) kinds.insert(row.SkillType), skills.insert(row.ID);
    for (const SkillListCfg& row : AllRows<SkillListCfg>())
        if (row.SkillType == int(ESkillListType::BattleCaptain)) cards.insert(row.ID);
    // Leaving it in would make the buffs' mark miss every time.
    for (const XBuffCfg& row : AllRows<XBuffCfg>())
        if (row.ID != ConcealBuff) buffs.insert(row.ID);

    // One acting skill is enough for its kind, so a missing kind means that all its skills are
    // missing too.
    CheckOccurrence(marks, "skill kinds", kinds, all, [](const DuelResult& result, int kind) {
        return std::ranges::any_of(AllRows<SkillCfg>(),
                                   [&](const SkillCfg& row) { return row.SkillType == kind && HasActed(result, row); });
    });
    CheckOccurrence(marks, "skills", skills, all,
                    [](const DuelResult& result, int id) { return HasActed(result, GetRow<SkillCfg>(id)); });
    CheckOccurrence(marks, "shapes", std::set(std::begin(Shapes), std::end(Shapes)), all,
                    [](const DuelResult& result, std::string_view shape) { return Has(result.Shapes, shape); });
    CheckOccurrence(marks, "cards", cards, all, [](const DuelResult& result, int id) {
        return Has(result.Player.Cards, id) || Has(result.Opponent.Cards, id);
    });
    CheckOccurrence(marks, "buffs", buffs, all, [](const DuelResult& result, int id) { return Has(result.Buffs, id); });
}

}   // namespace

// Returns 0 when all marks are met, 1 when some are missed, and 2 when no line matches --only.
int main(int count, char** arguments) {
    const bench::DuelOptions options(count, arguments, 300);
    std::vector<const Line*> lines;
    std::vector<Duel> duels;
    for (const Line& line : Lines) {
        if (line.Name.find(options.Only) == std::string::npos) continue;
        lines.push_back(&line);
        // Each line has seeds of its own, so that the heroes' scores rest on different crews.
        const int firstSeed = int(&line - Lines) * 100000 + options.FirstSeed;
        // The fourth line, at index 3, plays seeds 300001 to 300300 by default, also when --only
        // leaves out the others. Beyond 100000 battles a line would run into the seeds of the
        // next.
        for (int index = 0; index < options.Battles; ++index)
            line.Change(duels.emplace_back(Duel::Even(uint64_t(firstSeed + index))));
    }
    if (lines.empty()) return fmt::print("no line has \"{}\" in its name\n", options.Only), 2;
    // PlayAll forks and wants no threads before it, so keep it ahead of the game driver. Its
    // results are in the order of the duels, whichever process ends first.
    const Results all = bench::PlayAll(duels, options);

    GameDriver game;   // for the tables
    game.EnterCity();
    Marks marks;
    Results even;
    // Walks the results in step with the lines, as each kept line added the same number of duels
    // in this order. By default the second kept line gets results 300 to 599.
    for (auto next = all.begin(); const Line* line : lines) {
        const Results results(next, next + options.Battles);
        next += options.Battles;
        CheckLine(marks, *line, results);
        if (line->IsEven) even.insert(even.end(), results.begin(), results.end());
    }
    if (!even.empty()) {
        CheckEvenBattles(marks, even);
        CheckHeroes(marks, even);
    }
    marks.Check("any battle: most turns", Most(all, &DuelResult::Turns), 0, 20);
    // The countdown of 22 s starts only when the first of the two waves is over, so a rare turn is longer.
    marks.Check("battles with a wave over 40 s: %",
                Percent(all, [](const DuelResult& result) { return result.LongestWave > 40; }), 0, 1);
    marks.Check("any battle: seconds of the longest wave", Most(all, &DuelResult::LongestWave), 0, 60);
    marks.Check("battles that fail or never end", bench::CountBroken(all), 0, 0);
    // A selection of lines may well leave out some skills or cards, so the census needs the full
    // run.
    if (options.Only.empty()) CheckCensus(marks, all);
    fmt::print("{} marks missed\n", marks.Missed);
    return marks.Missed == 0 ? 0 : 1;
}
