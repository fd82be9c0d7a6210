/*
 * Changes the heroes on both boards: it places, removes, merges and promotes them. New heroes go
 * through PlaceHero, which has the backpack manager create them and then refreshes the board's
 * merge state. A merge reserves its landing cell with IsMerging, empties the other cell and ends
 * in CompleteMerge, either at once or after the wait in FlyAndMerge. RandomHero only queues
 * arrivals on their side, and OnUpdate drops them as cells become free. FinishOperations hurries
 * both merges and arrivals along.
 */
#include "battle/board/HeroOperateSystem.h"

#include "battle/board/XBackpackManager.h"
#include "battle/core/BaseBattle.h"
#include "battle/core/BattleEvents.h"
#include "battle/core/XGameConfig.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/PlayerEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "data/DataManager.h"
#include "data/hero/HeroQuality.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "engine/core/collection/StableSort.h"
#include "engine/core/task/Wait.h"
#include "engine/tween/NodeTweens.h"
#include "framework/ZaveDedi.h"
#include "framework/event/EventConfig.h"
#include "ui_common/dialogs/Tips.h"
#include "ui_common/tools/RandomChoice.h"

#include <algorithm>
#include <functional>

namespace game::battle {

namespace {

constexpr int flightMs = 200;
constexpr ECamp bothCamps[] = {ECamp::Player, ECamp::Opponent};

std::vector<BattleBlock*> ChooseToPromote(const TileBlocks& board, const Promotion& promotion) {
    std::vector<BattleBlock*> candidates = board.GetAllBlock();
    std::erase_if(candidates, [&](const BattleBlock* block) {
        // With a TargetQuality of 3, a hero of star 4 can still be chosen, but one of star 5
        // can't.
        return !block->HeroEntity || block->IsMerging || block->HeroEntity->CurStar >= promotion.TargetQuality + 2;
    });
    const int count = std::max(promotion.TargetCount, 0);
    // Past this line the count is smaller than the list, so the resize below can only shorten it.
    if (count >= int(candidates.size())) return candidates;

    if (promotion.TargetType == Promotion::Lowest) {
        // The sort is stable, so among equal stars the board's order decides who is kept.
        engine::StableSortBy(candidates, [](const BattleBlock* block) { return block->HeroEntity->CurStar; });
        candidates.resize(size_t(count));
    } else if (promotion.TargetType == Promotion::Random) {
        // The last candidate is never drawn.
        std::vector<BattleBlock*> drawn;
        for (int index : CommonTools::GenerateRandomNumbers(0, int(candidates.size()) - 1, count))
            drawn.push_back(candidates[size_t(index)]);
        return drawn;
    }
    // Reached by Lowest with its shortened list, and by other target types with all candidates,
    // whatever the count.
    return candidates;
}

}   // namespace

void ShowBlockEffect(const BattleBlock& block, int effectId) {
    if (EffectManager::Ins() && block.Tile && block.Battle->IsDisplayer())
        EffectManager::Ins()->ShowEffect(effectId, block.Tile);
}

void HeroOperateSystem::OnUpdate() {
    if (!_dropClock.Tick()) return;
    // Each side drops at most one hero per tick, so a group of arrivals lands one after another.
    for (ECamp camp : bothCamps) DropNextHero(camp);
}

HeroEntity* HeroOperateSystem::PlaceHero(BattleBlock& block, const HeroRoll& roll) {
    // Callers take null as "not placed". DropNextHero then leaves the hero in the queue, so
    // arrivals outlast the gap between two opponents.
    if (IsOpponentAway && block.Camp == ECamp::Opponent) return nullptr;
    XBackpackManager* bag = XBackpackManager::Ins();
    if (!bag || !bag->CreateRandomHero(*Battle, block.Camp, &block, roll)) return nullptr;
    BoardOf(block.Camp).UpdateCanSynthesisState();
    block.UpdateStartLvSprite();
    return block.HeroEntity;
}

// Only takes the old hero away; the caller places the new one, as PromoteHeroQualityLv does. A
// merging cell is refused because it is reserved for the merged hero.
bool HeroOperateSystem::HeroReplace(ECamp camp, BattleBlock& block) {
    if (block.IsMerging) return false;
    block.RemoveHero(Battle->GetInsID(camp));
    BoardOf(camp).UpdateCanSynthesisState();
    return true;
}

void HeroOperateSystem::OpponentHeroCombine(ECamp camp, bool isRandomBlock) {
    const auto [landing, emptied] = ChoosePair(camp, isRandomBlock);
    // ChoosePair returns two cells or two nulls, so one check covers both.
    if (!landing) return;
    // The callback copies the cell's pointer because it runs after the flight, when this function
    // has already returned.
    HeroCombine(*landing, *emptied, camp, true, [cell = landing](HeroEntity* hero) {
        if (!hero) return;
        ShowBlockEffect(*cell, hero->IsMaxLv() ? BoardEffect::MergeToMax : BoardEffect::Merge);
        SkillConditionLogic::Ins().OnHeroCombine(nullptr, hero);
    });
}

bool HeroOperateSystem::CheckOpponentHeroCombine(ECamp camp) { return FirstBlockWithPartner(camp) != nullptr; }

void HeroOperateSystem::PromoteHeroQualityLv(ECamp camp, const Promotion& promotion) {
    for (BattleBlock* block : ChooseToPromote(BoardOf(camp), promotion)) {
        if (!block->HeroEntity) continue;
        int star = block->HeroEntity->CurStar;
        // ToAmount with an amount of 4 lifts star 2 to 4 and passes over stars 4 and 5. ByAmount
        // with 2 lifts star 3 to 5. The clamp below then keeps the result between 1 and
        // MaxHeroStar.
        if (promotion.PromoteType == Promotion::ToAmount && star >= promotion.Amount) continue;
        if (promotion.PromoteType == Promotion::ToAmount) star = promotion.Amount;
        if (promotion.PromoteType == Promotion::ByAmount) star += promotion.Amount;
        if (HeroReplace(camp, *block) && PlaceHero(*block, {.Star = std::clamp(star, 1, MaxHeroStar)}))
            ShowBlockEffect(*block, BoardEffect::Summon);
    }
}

void HeroOperateSystem::RandomHero(ECamp camp, int min, int max, int star) {
    // Drawn before the early return, so the shared generator is used whether or not the side has
    // pirates.
    const int count = engine::SharedRandom().Range(min, max);
    if (XBackpackManager::GetPirates(*Battle, camp).empty()) return;
    std::vector<int>& arriving = Battle->GetPlayerEntity(camp)->ArrivingHeroes;
    // A negative count is raised to 0 first, since as a size_t it would become a huge number.
    arriving.insert(arriving.end(), size_t(std::max(count, 0)), star);
    const auto freeCells = std::ranges::count_if(BoardOf(camp).GetAllBlock(), std::not_fn(&BattleBlock::IsFull));
    // The queue includes heroes still waiting from earlier calls: with one of them, two new ones
    // and two free cells, 2 < 3 shows the tip.
    if (Battle->IsNeedisplayer(camp) && freeCells < std::ssize(arriving))
        SimTools::ShowStringTipHud("HUD_PIRATES_WAIT");
}

int HeroOperateSystem::GetReplacePrice(int star) const {
    // Prices are stored from index 0, so star 1 reads the first. The star must be at least 1,
    // since 0 would wrap around to a huge index.
    return DataManager::GlobalInt("R7ReplacePrice", size_t(star - 1));
}

void HeroOperateSystem::HeroCombine(BattleBlock& currBlock, BattleBlock& targetBlock, ECamp camp, bool isNeedEffect,
                                    HeroCallback callback) {
    // A refused merge returns without calling the callback.
    if (&currBlock == &targetBlock || !currBlock.IsCanSynthesis() || !targetBlock.IsCanSynthesis()) return;
    const bool changesKind = DataManager::GlobalInt("R7SynthesisChange") == 1;
    // Built while the landing cell still has its hero, whose star and kind it needs. Two heroes of
    // star 2 make one of star 3.
    const HeroRoll roll{.Star = currBlock.HeroEntity->CurStar + 1,
                        .HeroId = changesKind ? -1 : currBlock.HeroEntity->ID,
                        .RepetitionProbability = Battle->GetPlayerEntity(camp)->CommbineExistingRate};
    // Reserves the landing cell until CompleteMerge: promotion, HeroReplace and a player's swap
    // all leave a cell with this flag alone.
    currBlock.IsMerging = true;
    targetBlock.Synthesis();
    BoardOf(camp).UpdateCanSynthesisState();

    if (isNeedEffect)
        Spawn(*this, FlyAndMerge(&currBlock, &targetBlock, roll, std::move(callback)));
    else
        CompleteMerge(currBlock, roll, callback);
    // Spawn doesn't wait for the flight, so the new star may be announced before its hero stands
    // on the cell.
    AnnounceMerge(camp, roll.Star);
}

void HeroOperateSystem::FinishOperations() {
    // Cancelling ends the waits of the flights under way. The source is then renewed so that later
    // merges get their full wait.
    _hurry.Cancel();
    _hurry.Fresh();
    for (ECamp camp : bothCamps)
        while (DropNextHero(camp)) continue;
}

std::pair<BattleBlock*, BattleBlock*> HeroOperateSystem::ChoosePair(ECamp camp, bool isRandomBlock) const {
    BattleBlock* landing = FirstBlockWithPartner(camp);
    BattleBlock* emptied = BoardOf(camp).GetSameHeroBlock(landing);
    // The merge lands on the cell with the smaller Priority: a landing cell of 5 and a partner of
    // 2 change places. A random choice keeps the order in which the board gave them.
    if (landing && !isRandomBlock && emptied->Priority < landing->Priority) std::swap(landing, emptied);
    return {landing, emptied};
}

TileBlocks& HeroOperateSystem::BoardOf(ECamp camp) const { return Battle->GetMapSystem()->GetTileBlocksByCamp(camp); }

BattleBlock* HeroOperateSystem::FirstBlockWithPartner(ECamp camp) const {
    const TileBlocks& board = BoardOf(camp);
    for (BattleBlock* block : board.GetAllBlock())
        if (board.CanSynthesis(block)) return block;
    return nullptr;
}

// The merge keeps its own time, so that it completes even if the effect can't be shown.
engine::Task<> HeroOperateSystem::FlyAndMerge(BattleBlock* landing, const BattleBlock* from, HeroRoll roll,
                                              HeroCallback callback) {
    EffectRef flight;
    if (EffectManager::Ins()) flight = EffectManager::Ins()->ShowEffect(BoardEffect::MergeFlight, from->Pos.WithZ());
    // The tween takes seconds, so 200 ms becomes 0.2 and the flight ends together with the wait
    // below.
    if (flight && flight->Eobj()) engine::TweenPosition(*flight->Eobj(), landing->Pos.WithZ(), flightMs / 1000.f);
    // A cancelled wait must not end the task, or the merge would never complete and the cell would
    // stay reserved.
    co_await engine::Quiet(engine::Delay(flightMs, _hurry));
    if (flight) EffectManager::Ins()->ReleaseEffect(flight);
    // Clearing the board calls the merge off.
    if (landing->IsMerging) CompleteMerge(*landing, roll, callback);
}

void HeroOperateSystem::CompleteMerge(BattleBlock& landing, const HeroRoll& roll, const HeroCallback& callback) {
    // The flag is lowered and the old hero cleared before PlaceHero, which needs the cell for the
    // new one. The callback gets null if that fails.
    landing.IsMerging = false;
    landing.Synthesis();
    HeroEntity* hero = PlaceHero(landing, roll);
    if (callback) callback(hero);
}

void HeroOperateSystem::AnnounceMerge(ECamp camp, int star) {
    if (!Battle->IsDisplayer()) return;
    if (camp == ECamp::Player) {
        PlayerDB& player = PlayerManager::Ins().PlayerData();
        player.HeroCombineTimes = player.HeroCombineTimes + 1;
        ZaveDedi::EventMgr().Send(EventConfig::OnHeroCombine);
    }
    // Both sides share the set, so once the player has merged to star 3, the opponent's first star
    // 3 sends no emoji event.
    if (_combineSet.insert(star).second)
        ZaveDedi::StrEventMgr().Notify(BattleEmoji::EmojiEvent,
                                       {XGameConfig::EmojiEvent::FirstCombine, camp == ECamp::Player ? 1 : 2, star});
}

// The heroes wait with their side, since an auto-chess opponent may move to another battle before a cell is free.
bool HeroOperateSystem::DropNextHero(ECamp camp) {
    PlayerEntity* side = Battle->GetPlayerEntity(camp);
    if (!side || side->ArrivingHeroes.empty() || Battle->IsFinished()) return false;
    BattleBlock* block = BoardOf(camp).GetEmptyBlockByType();
    if (!block || !PlaceHero(*block, {.Star = side->ArrivingHeroes.front()})) return false;
    // Taken off the queue only after he has been placed, so a hero who finds no cell keeps his
    // turn at the front.
    side->ArrivingHeroes.erase(side->ArrivingHeroes.begin());
    ShowBlockEffect(*block, BoardEffect::Summon);
    return true;
}

}   // namespace game::battle
