#pragma once

#include "battle/core/SystemBase.h"
#include "engine/core/Callback.h"

namespace game::battle {

class BattleBlock;
class HeroEntity;

// Which hero the bag brings.
struct HeroRoll {
    int Star = 1;
    int HeroId = -1;                  // −1: drawn from the side's pirates
    int ExcludeHeroId = -1;           // not drawn, unless there is nobody else
    int RepetitionProbability = -1;   // in 1/10,000, of a hero who has a partner on the board; −1: left to chance
};

// A card's choice of the heroes to promote.
struct Promotion {
    enum Target { Random = 1, Lowest = 2 };
    enum Kind { ByAmount = 1, ToAmount = 2 };

    int TargetType = 0;
    int TargetQuality = 0;   // heroes of up to one star more than this qualify
    int TargetCount = 0;
    int PromoteType = 0;
    int Amount = 0;
};

// Changes which heroes stand on the boards. Nothing here costs silver: the caller pays.
class HeroOperateSystemBase : public SystemBase {
public:
    using HeroCallback = engine::Callback<void(HeroEntity*)>;

    // Creates a hero of the cell's side on an empty cell, and refreshes the cell's base and the merge marks. Returns
    // null if the cell is taken or the side has no such hero.
    virtual HeroEntity* PlaceHero(BattleBlock& block, const HeroRoll& roll) = 0;
    // Destroys the cell's hero to make room for another. Returns false, and keeps him, while he is merging.
    virtual bool HeroReplace(ECamp camp, BattleBlock& block) = 0;

    // Merges the target's hero into the current cell's. The callback gets the new hero, after the flight if the effect
    // is shown. It is not called when the heroes can't merge.
    virtual void HeroCombine(BattleBlock& currBlock, BattleBlock& targetBlock, ECamp camp, bool isNeedEffect,
                             HeroCallback callback) = 0;
    // Merges a computer side's first pair, onto the better cell unless `isRandomBlock` is set.
    virtual void OpponentHeroCombine(ECamp camp, bool isRandomBlock) = 0;
    virtual bool CheckOpponentHeroCombine(ECamp camp) = 0;

    virtual void PromoteHeroQualityLv(ECamp camp, const Promotion& promotion) = 0;
    // Drops from `min` to `max` − 1 heroes onto random empty cells, one every 200 ms. On a full board they wait.
    virtual void RandomHero(ECamp camp, int min, int max, int star) = 0;

    virtual int GetReplacePrice(int star) const = 0;
};

}   // namespace game::battle
