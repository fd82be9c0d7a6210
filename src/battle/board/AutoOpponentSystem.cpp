/*
 * Fills the hero pool of a computer-run side from its opponent record. SetOpponent stores the side
 * and the record first, because BuildPool reads both. BuildPool takes the record's line-up or
 * draws one from the rank table, then computes and stores attributes for each hero in the pool.
 */
#include "battle/board/AutoOpponentSystem.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/TableDraws.h"
#include "battle/entity/attribute/AttributeComponent.h"
#include "battle/entity/attribute/PeripheryAttrTool.h"
#include "data/player/RankTool.h"
#include "tables/ArenaRankCfg.h"

namespace game::battle {
namespace {

// The nth drawn id gets the nth level, so the number of levels sets how many heroes are asked for.
void AppendDrawn(LineUp& pool, WeightRows weights, CfgArray<int> levels) {
    size_t index = 0;
    for (int cid : DrawIds(weights, int(levels.size())))
        pool.push_back(std::make_shared<HeroData>(cid, levels[index++]));
}

LineUp DrawPool(int cups) {
    const ArenaRankCfg& rank = *RankTool::GetCurOpponentRank(cups);
    LineUp pool;
    AppendDrawn(pool, rank.AIRandomHeroWeight, rank.AIHeroLevel);
    AppendDrawn(pool, rank.AIRandomMonsterWeight, rank.AIMonsterLevel);
    OpponentManager::CheckCaptainData(pool, cups);
    return pool;
}

}   // namespace

void AutoOpponentSystem::SetOpponent(ECamp camp, Opponent& opponent) {
    _camp = camp;
    _opponent = &opponent;
    // LevelUp counts in ten-thousandths: 2500 gives a rate of 0.25.
    _captainUpgradeRate = float(opponent.LevelUp) / 10000.f;
    BuildPool();
    LogRate("---AIAI船长概率: ");
}

void AutoOpponentSystem::UpdateCaptainRate(int opponentHP) { LimitCaptainRate(opponentHP); }

// A side without a line-up draws a new pool each time.
void AutoOpponentSystem::BuildPool() {
    const int cups = Battle->GetCups(_camp);
    LineUp& lineUp = _opponent->DressHeros;
    // The check runs on the record's own line-up before the pool is assigned from it.
    if (!lineUp.empty()) OpponentManager::CheckCaptainData(lineUp, cups);
    _herosPool = lineUp.empty() ? DrawPool(cups) : lineUp;

    for (const auto& hero : _herosPool) {
        AttributeComponent component;
        PeripheryAttrTool::Recompute(component, PeripheryAttrTool::GetHeroLvAttr(*hero, hero->Lv));
        StoreAttributes(*hero, component);
    }
}

}   // namespace game::battle
