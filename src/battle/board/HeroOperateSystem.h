#pragma once

#include "battle/entity/HeroOperateSystemBase.h"
#include "engine/core/Clock.h"
#include "engine/core/task/Cancel.h"

#include <set>

namespace game::battle {

class TileBlocks;

// The effects that mark a new hero on his cell, as rows of Effect.csv.
namespace BoardEffect {
inline constexpr int Summon = 144, Merge = 145, MergeFlight = 146, MergeToMax = 147;
}

// Plays one of these on a cell of the battle on screen.
void ShowBlockEffect(const BattleBlock& block, int effectId);

// Merges, replaces, promotes and drops heroes in the player's battle.
class HeroOperateSystem : public HeroOperateSystemBase {
public:
    void OnUpdate() override;

    HeroEntity* PlaceHero(BattleBlock& block, const HeroRoll& roll) override;
    bool HeroReplace(ECamp camp, BattleBlock& block) override;

    void HeroCombine(BattleBlock& currBlock, BattleBlock& targetBlock, ECamp camp, bool isNeedEffect,
                     HeroCallback callback) override;
    void OpponentHeroCombine(ECamp camp, bool isRandomBlock) override;
    bool CheckOpponentHeroCombine(ECamp camp) override;

    void PromoteHeroQualityLv(ECamp camp, const Promotion& promotion) override;
    void RandomHero(ECamp camp, int min, int max, int star) override;

    int GetReplacePrice(int star) const override;

    // Completes the merges that are under way, and drops whoever finds a cell, before a board is cleared.
    void FinishOperations();

    bool IsOpponentAway = false;   // between two auto-chess opponents; the top board takes no heroes

protected:
    // Returns the cell on which a computer side's next merge lands and the cell that it empties, or two nulls.
    std::pair<BattleBlock*, BattleBlock*> ChoosePair(ECamp camp, bool isRandomBlock) const;

private:
    TileBlocks& BoardOf(ECamp camp) const;
    BattleBlock* FirstBlockWithPartner(ECamp camp) const;
    engine::Task<> FlyAndMerge(BattleBlock* landing, const BattleBlock* from, HeroRoll roll, HeroCallback callback);
    void CompleteMerge(BattleBlock& landing, const HeroRoll& roll, const HeroCallback& callback);
    void AnnounceMerge(ECamp camp, int star);
    bool DropNextHero(ECamp camp);   // returns whether there was one, and a cell for him

    std::set<int> _combineSet;     // the stars that either side has reached by merging
    engine::CancelSource _hurry;   // cuts the waits of merges short
    engine::Ticker _dropClock{0.2f};
};

}   // namespace game::battle
