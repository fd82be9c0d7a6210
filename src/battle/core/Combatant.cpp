/*
 * Searches one side's line-up and match history, and reads a computer side's draw weights from the
 * AutoChessRankCfg row of its rank. The searches walk DressHeros and hand out the shared heroes
 * themselves, so a change to a result changes the line-up too.
 */
#include "battle/core/Combatant.h"

#include "battle/core/BattleDefine.h"
#include "data/hero/HeroData.h"
#include "engine/core/PerRun.h"
#include "framework/table/Rows.h"
#include "tables/AutoChessRankCfg.h"

#include <algorithm>

namespace game::battle {

// The index is clamped to 0..size: with three entries, 10 appends and -1 puts the id in front.
void Combatant::InsertMatchInsID(int index, int content) {
    MatchInsID.insert(MatchInsID.begin() + std::clamp(index, 0, int(MatchInsID.size())), content);
}

std::vector<int> Combatant::GetMatchInsID(int maxNum) const {
    return {MatchInsID.begin(), MatchInsID.begin() + std::clamp(maxNum, 0, int(MatchInsID.size()))};
}

// With two heroes of the same Cid, the first one wins.
std::shared_ptr<HeroData> Combatant::GetHeroData(int cid) const {
    for (const auto& hero : DressHeros)
        if (hero->Cid == cid) return hero;
    return nullptr;
}

LineUp Combatant::GetHeroDataByCampType(int filterType, bool isExclude) const {
    LineUp heroes;
    for (const auto& hero : DressHeros) {
        const bool matches = filterType == HeroCamp::All || hero->CampType() == filterType;
        // `isExclude` flips the test, so HeroCamp::All together with it gives an empty line-up.
        if (matches != isExclude) heroes.push_back(hero);
    }
    return heroes;
}

WeightRows Opponent::AIRandomHeroWeight() const { return GetRow<AutoChessRankCfg>(Rank).AIRandomHeroWeight; }
WeightRows Opponent::AIRandomMonsterWeight() const { return GetRow<AutoChessRankCfg>(Rank).AIRandomMonsterWeight; }
WeightRows Opponent::AIRandomCaptainWeight() const { return GetRow<AutoChessRankCfg>(Rank).AIRandomCaptainWeight; }
WeightRows Opponent::AIStrategy() const { return GetRow<AutoChessRankCfg>(Rank).AIStrategy; }

ShownOpponent& ShownOpponent::Ins() {
    static engine::PerRun<ShownOpponent> shown;
    return *shown;
}

}   // namespace game::battle
