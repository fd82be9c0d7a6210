/*
 * Turns the questions and orders of a behaviour tree into calls on the battle's systems for one
 * camp. Replacing a hero takes the longest path: GetCanChangeBlocksOfFull groups the affordable
 * cells by star, GetCanChangeBlocks may narrow the groups, and ReplaceHero picks one cell, pays
 * and places the newcomer. Nothing is cached between calls, so each question and each order looks
 * at the board as it is then.
 */
#include "battle/board/AIInterface.h"

#include "battle/board/AISystem.h"
#include "battle/board/HeroOperateSystem.h"
#include "battle/board/OpponentSystem.h"
#include "battle/board/SkillSelectionManager.h"
#include "battle/core/BaseBattle.h"
#include "battle/core/BattleHooks.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/PlayerEntity.h"
#include "tables/CaptainLevelCfg.h"

#include <algorithm>
#include <set>

namespace game::battle {

namespace {

constexpr int limitQualityList[] = {3, 4};   // the stars that are replaced before the board is full

}   // namespace

bool AIInterface::IsAutoChess() const { return !Battle.IsDisplayer(); }

bool AIInterface::CheckBlockFull() const { return !Board().CheckEmptyBlock(); }

bool AIInterface::CheckIsCanCreateHero() const {
    return Battle.InBattle() && CanAfford(EBattleOperation::SummonHero, 1) && !CheckBlockFull();
}

void AIInterface::CreateHero(bool isRandom) {
    OpponentSystem* opponent = OpponentSystem::Of(Battle, Camp);
    // On a full board or outside the fight nothing is created and nothing is paid. The price isn't
    // tested here.
    if (!opponent || !Battle.InBattle() || CheckBlockFull()) return;
    opponent->CreateHero(Camp, isRandom);
    Side().OnOperatinoDone(EBattleOperation::SummonHero, 1);
}

bool AIInterface::CheckHeroCombine() const { return Battle.GetHeroOperateSystem()->CheckOpponentHeroCombine(Camp); }

void AIInterface::CompoundHero(bool isRandomBlock) {
    Battle.GetHeroOperateSystem()->OpponentHeroCombine(Camp, isRandomBlock);
}

AIInterface::BlocksByStar AIInterface::GetCanChangeBlocksOfFull() const {
    BlocksByStar groups;
    for (BattleBlock* block : Board().GetAllBlock()) {
        const HeroEntity* hero = block->HeroEntity;
        if (!hero || hero->IsMaxLv() || block->IsLocked() || block->IsMerging) continue;
        // The price depends on the star, so a star that the side can't afford gets no group at
        // all. A group comes into being with its first cell and is therefore never empty, which
        // ReplaceHero relies on.
        if (CanAfford(EBattleOperation::ReplaceHero, hero->CurStar)) groups[hero->CurStar].push_back(block);
    }
    return groups;
}

AIInterface::BlocksByStar AIInterface::GetCanChangeBlocks(std::span<const int> limit) const {
    BlocksByStar groups;
    for (const auto& [star, blocks] : GetCanChangeBlocksOfFull()) {
        std::set<int> kinds;
        for (const BattleBlock* block : blocks) kinds.insert(block->HeroEntity->ID);
        // The set counts each hero ID once. With a limit of {3, 4}, a group of star 3 with the IDs
        // 11, 12, 13 and 14 has four kinds and passes; 11, 11, 12 and 13 are only three kinds and
        // are dropped.
        if ((limit.empty() || std::ranges::count(limit, star) > 0) && kinds.size() > 3) groups.Set(star, blocks);
    }
    return groups;
}

bool AIInterface::CheckChangeHeroConditionOfFull() const {
    return Battle.InBattle() && CheckBlockFull() && !GetCanChangeBlocksOfFull().empty();
}

bool AIInterface::CheckChangeHeroConditionOfNotFull() const {
    return Battle.InBattle() && !GetCanChangeBlocks(limitQualityList).empty();
}

void AIInterface::ChangeHeroOfFull() {
    if (CheckBlockFull()) ReplaceHero(GetCanChangeBlocksOfFull());
}

// Doesn't ask how full the board is, so on a full one it still works, but only on the groups that
// pass the star and kind filter.
void AIInterface::ChangeHeroOfNotFull() { ReplaceHero(GetCanChangeBlocks(limitQualityList)); }

bool AIInterface::CheckUpgradeCaptain() const {
    const OpponentSystem* opponent = OpponentSystem::Of(Battle, Camp);
    return opponent && opponent->CheckUpgradeCaptain(Camp);
}

void AIInterface::UpgradeCaptain() {
    // The level has to rise first, because SelectSkillList reads the row of the current captain
    // level.
    if (Side().DOUpCaptainLevel(false) == ECaptainUpgrade::Done) SelectSkillList();
}

bool AIInterface::CheckCaptainSkill() const {
    CaptainEntity* captain = Battle.GetCaptainEntity(Camp);
    // A side battle may use the skill outside the turn. DoCaptainSkill depends on the null test
    // here before it dereferences the captain.
    return captain && (CheckSelfTurn() || IsAutoChess()) && captain->CheckCaptainSkill();
}

void AIInterface::DoCaptainSkill() {
    if (BattleHooks::Ins().CheckGuideCombatComplete() && CheckCaptainSkill())
        Battle.GetCaptainEntity(Camp)->DoCaptainSkill(IsAutoChess());
}

void AIInterface::SendEmoji() {
    AISystem* ai = Battle.GetSystem<AISystem>();
    if (ai && Battle.InBattle()) ai->SendEmoji();
}

// Nobody gives up in auto-chess: that would end the whole lobby and put the player behind all who still stand.
void AIInterface::OpponentSurrender() {
    if (Battle.Context.Type == CombatType::AutoChess) return;
    AISystem* ai = Battle.GetSystem<AISystem>();
    if (ai && Battle.InBattle()) ai->Surrender();
}

bool AIInterface::BeHurtLastTurn() const { return Battle.CheckOpponentBehurt(); }

int AIInterface::GetCurrentTurn() const { return Battle.GetCurrTurnNum(); }

bool AIInterface::CheckSelfTurn() const { return Battle.IsSelfTurn(ECamp::Opponent); }

BattleBlock* AIInterface::CheckBlockCreateTower() const { return Board().GetEmptyBlockByType(); }

TileBlocks& AIInterface::Board() const { return Battle.GetMapSystem()->GetTileBlocksByCamp(Camp); }

PlayerEntity& AIInterface::Side() const { return *Battle.GetPlayerEntity(Camp); }

bool AIInterface::CanAfford(EBattleOperation operation, int arg) const {
    // Zero still counts as affordable; only a negative result refuses.
    return Side().CheckOperation(operation, arg, true) >= 0;
}

// Replaces the hero on the best cell of the largest group; of equally large groups the last.
void AIInterface::ReplaceHero(const BlocksByStar& groups) {
    if (groups.empty() || !Battle.InBattle()) return;
    const std::vector<BattleBlock*>* largest = nullptr;
    for (const auto& group : groups)
        if (!largest || group.Value.size() >= largest->size()) largest = &group.Value;
    // The best cell is the one with the lowest Priority, and the first of them if several are
    // equal.
    BattleBlock& block = *std::ranges::min(*largest, {}, &BattleBlock::Priority);
    // Read before HeroReplace, after which the cell may no longer hold this hero. Both the price
    // and the newcomer use this star.
    const int star = block.HeroEntity->CurStar;

    HeroOperateSystemBase& operations = *Battle.GetHeroOperateSystem();
    if (!operations.HeroReplace(Camp, block)) return;
    // Payment follows a successful HeroReplace; the result of PlaceHero decides only whether the
    // effect is shown.
    Side().OnOperatinoDone(EBattleOperation::ReplaceHero, star);
    if (operations.PlaceHero(block, {.Star = star})) ShowBlockEffect(block, BoardEffect::Summon);
}

void AIInterface::SelectSkillList() {
    const CaptainLevelCfg* level = Side().GetCurrCaptainLevelCfg();
    if (Battle.InBattle() && level && level->IsSkill == 1)
        SkillSelectionManager::Current()->AISelect(Battle.GetInsID(Camp));
}

}   // namespace game::battle
