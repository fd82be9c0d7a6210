#pragma once

#include "battle/core/BattleDefine.h"
#include "engine/core/collection/OrderedMap.h"

#include <span>

#include <vector>

namespace game::battle {

class BaseBattle;
class BattleBlock;
class PlayerEntity;
class TileBlocks;

// Everything that a behaviour tree can ask and do for one camp of a battle. Summons, replacements and captain levels
// are paid for here.
class AIInterface {
public:
    using BlocksByStar = engine::OrderedMap<int, std::vector<BattleBlock*>>;

    AIInterface(ECamp camp, BaseBattle& battle) : Camp(camp), Battle(battle) {}

    bool IsAutoChess() const;   // a side battle

    bool CheckBlockFull() const;
    bool CheckIsCanCreateHero() const;
    // Pays even if nobody comes, so ask CheckIsCanCreateHero first.
    void CreateHero(bool isRandom);

    bool CheckHeroCombine() const;
    void CompoundHero(bool isRandomBlock);

    // The heroes that the side may replace and can afford to.
    BlocksByStar GetCanChangeBlocksOfFull() const;
    // Of those, the groups that hold more than three kinds, and so are unlikely to pair. `limit` lists the stars that
    // count; if it is empty, all do.
    BlocksByStar GetCanChangeBlocks(std::span<const int> limit) const;
    bool CheckChangeHeroConditionOfFull() const;
    bool CheckChangeHeroConditionOfNotFull() const;
    void ChangeHeroOfFull();
    void ChangeHeroOfNotFull();

    bool CheckUpgradeCaptain() const;
    void UpgradeCaptain();   // and takes the level's card
    bool CheckCaptainSkill() const;
    void DoCaptainSkill();

    void SendEmoji();
    void OpponentSurrender();

    bool BeHurtLastTurn() const;   // the top side has lost a heart, in any turn
    int GetCurrentTurn() const;
    bool CheckSelfTurn() const;

    const ECamp Camp;
    BaseBattle& Battle;

    // Nothing in the game calls this yet.
    BattleBlock* CheckBlockCreateTower() const;   // a random empty cell, or null

private:
    TileBlocks& Board() const;
    PlayerEntity& Side() const;
    bool CanAfford(EBattleOperation operation, int arg) const;
    void ReplaceHero(const BlocksByStar& groups);
    void SelectSkillList();
};

}   // namespace game::battle
