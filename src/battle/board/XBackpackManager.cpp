/*
 * Finds a free cell, picks a pirate from the side's roster and has the battle's EntityManager
 * create him there. CreateRandomHero checks the cell, ChooseHero settles tutorial and fixed-id
 * requests, and GetRandomHeroData makes the weighted draw. ExchangeHero works on the rosters
 * instead: it draws from the same GetPirates lists and swaps the entries, so later draws see the
 * change. The summoning draws use the battle's own random generator, while the exchange uses the
 * shared one.
 */
#include "battle/board/XBackpackManager.h"

#include "battle/board/MapSystem.h"
#include "battle/board/Mapconfig.h"
#include "battle/board/OpponentSystem.h"
#include "battle/core/BaseBattle.h"
#include "battle/core/BattleDisplay.h"
#include "battle/core/BattleHooks.h"
#include "battle/core/XGameConfig.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/attribute/PeripheryComponent.h"
#include "data/hero/HeroData.h"
#include "data/player/PlayerDB.h"
#include "data/player/PlayerManager.h"
#include "data/player/RankTool.h"
#include "engine/core/Log.h"
#include "framework/define/GameConfig.h"
#include "framework/language/Text.h"
#include "tables/ArenaRankCfg.h"
#include "tables/HeroCfg.h"
#include "ui_common/unlock/SystemUnlockManager.h"

#include <algorithm>

namespace game::battle {

using engine::Log;
using engine::LogLevel;

namespace {

using HeroPtr = std::shared_ptr<HeroData>;

// Looked up again at each call, so it follows the player's present cup count. It needs a rank
// entry for that count.
const ArenaRankCfg& PlayerRank() { return *RankTool::GetMainRank(PlayerManager::Ins().PlayerData().CupNum); }

// Needs a list with at least one item. The upper bound of the range is exclusive, so three items
// give index 0, 1 or 2. The result refers into the list and must be copied before the list goes.
template <class List>
const typename List::value_type& DrawOne(engine::Rng& random, const List& list) {
    return list[size_t(random.Range(0, int(list.size())))];
}

template <class Heroes>
HeroPtr FirstWithId(const Heroes& heroes, int heroId) {
    const auto found = std::ranges::find(heroes, heroId, &HeroData::Cid);
    return found == heroes.end() ? nullptr : *found;
}

// The opponent of the player's battle fields a pool, which differs from his line-up in the first battle.
LineUp RosterOf(const BaseBattle& battle, ECamp camp) {
    if (OpponentSystem* opponent = OpponentSystem::Of(battle, camp)) return opponent->GetAllHeros();
    const LineUp* lineUp = battle.GetHeros(camp);
    return lineUp ? *lineUp : LineUp();
}

// The camp is tested before the flag is taken, so an opponent's draw doesn't use up the tutorial's
// IsGuideMix. The player's next draw clears it even if the partner isn't among his pirates, and
// then goes on as an ordinary one.
HeroPtr ChooseHero(const BaseBattle& battle, ECamp camp, const HeroRoll& roll) {
    LineUp candidates = XBackpackManager::GetPirates(battle, camp);
    if (camp == ECamp::Player && std::exchange(BattleHooks::Ins().IsGuideMix, false))
        if (HeroPtr partner = FirstWithId(candidates, GameConfig::Guide::HeroMixId)) return partner;

    // With the order reversed, a fixed id finds the last matching entry of the line-up. The order
    // also decides which hero a given random number picks.
    std::ranges::reverse(candidates);
    // A fixed id has no random substitute: if it isn't among the pirates, the result is null and
    // CreateRandomHero gives up.
    if (roll.HeroId > 0) return FirstWithId(candidates, roll.HeroId);
    HeroPtr hero = XBackpackManager::GetRandomHeroData(battle, battle.GetInsID(camp), candidates, roll);
    if (!hero) Log(LogLevel::Error, "没有ECamp=", camp, "的英雄");
    return hero;
}

// The newcomer takes over the slot with its Uid, and brings his own attributes.
void ReplaceInRoster(const BaseBattle& battle, ECamp camp, const HeroPtr& leaving, const HeroData& arriving,
                     const std::optional<AttributeValues>& attributes) {
    // The copy lets the Uid change without touching the original, whose own Uid ExchangeHero still
    // needs for the second replacement.
    const HeroPtr newcomer = arriving.DeepCopy();
    newcomer->Uid = leaving->Uid;
    if (attributes) battle.GetCombatant(camp)->AttributeComponentDict.Set(newcomer->Uid, *attributes);
    // Entries are matched by pointer, not by hero id, so `leaving` must be the very object that
    // the roster holds. The pool is a separate list and gets the same newcomer.
    if (LineUp* lineUp = battle.GetHeros(camp)) std::ranges::replace(*lineUp, leaving, newcomer);
    if (OpponentSystem* opponent = OpponentSystem::Of(battle, camp)) opponent->ReplaceInPool(leaving, newcomer);
}

const Mapconfig* CurrentMap() {
    const MapSystem* map = CurrentBattle() ? CurrentBattle()->GetSystem<MapSystem>() : nullptr;
    return map ? map->MapConfig() : nullptr;
}

}   // namespace

LineUp XBackpackManager::GetPirates(const BaseBattle& battle, ECamp camp) {
    LineUp pirates = RosterOf(battle, camp);
    std::erase_if(pirates, [](const HeroPtr& hero) { return hero->CampType() != HeroCamp::Pirate; });
    return pirates;
}

BattleBlock* XBackpackManager::CreateRandomHero(BaseBattle& battle, ECamp camp, BattleBlock* block,
                                                const HeroRoll& roll) {
    // The cell is checked before the hero is chosen, so a refused cell uses up neither the hero
    // draw nor the tutorial's flag. A cell with the origination hero counts as free.
    if (!block) block = battle.GetMapSystem()->GetEmptyBlockByType(camp);
    if (!block || block->IsMerging) return nullptr;
    if (block->HeroEntity && block->HeroEntity->ID != XGameConfig::Player::OriginationHeroId) return nullptr;
    const HeroPtr data = ChooseHero(battle, camp, roll);
    if (!data) return nullptr;

    // Comes after the choice, so that a draw without a result leaves the cell as it was.
    block->Synthesis();   // the origination hero only keeps the place
    const HeroEntity* hero = battle.Entities().CreateHero(battle, *block, data, camp, roll.Star, battle.GetInsID(camp));
    if (!hero) return nullptr;
    if (battle.IsNeedisplayer(camp))
        CheckHeroBubble(battle, *data->Config(), roll.Star, hero->AnchorPosition() + engine::Vector3{0, 1, 0});
    return block;
}

// First decides whether heroes already on the board with this star are to be avoided or repeated,
// then draws evenly from what is left. The branches take different counts of random numbers, so a
// change to one shifts the later results of the battle's generator.
HeroPtr XBackpackManager::GetRandomHeroData(const BaseBattle& battle, int insID, const LineUp& heros,
                                            const HeroRoll& roll) {
    if (heros.empty()) return nullptr;
    engine::Rng& random = battle.Context.CommRandom;
    const EntityManager::HeroMap& onBoard = battle.Entities().GetHeros(insID);
    std::vector<int> sameStar;
    // One entry for each hero on the board, duplicates included: with ids 5, 5 and 8 a repeat
    // picks 5 in two of three cases.
    for (const auto& entry : onBoard)
        if (entry.Value->CurStar == roll.Star) sameStar.push_back(entry.Value->ID);

    bool avoidsPairs = false;
    const bool isFirstTurn = CurrentBattle() && CurrentBattle()->GetCurrTurnNum() == 1;
    // At ranks with IsSmoothMerge, a two-star hero of the first turn avoids pairs outright, and
    // RepetitionProbability isn't consulted.
    if (roll.Star == 2 && isFirstTurn && !onBoard.empty() && PlayerRank().IsSmoothMerge == 1) {
        avoidsPairs = true;
    } else if (roll.RepetitionProbability >= 0) {
        // The probability is in ten-thousandths: at 3000, rolls from 0 to 3000 ask for a repeat
        // and rolls from 3001 to 9999 avoid one. A negative value skips the roll, and pairs are
        // then neither sought nor avoided.
        avoidsPairs = random.Range(0, 10000) > roll.RepetitionProbability;
        // If the drawn id isn't among `heros`, the ordinary draw below takes over.
        if (!avoidsPairs && !sameStar.empty())
            if (HeroPtr repeated = FirstWithId(heros, DrawOne(random, sameStar))) return repeated;
    }

    LineUp pool = heros;
    std::erase_if(pool, [&](const HeroPtr& hero) {
        return hero->Cid == roll.ExcludeHeroId || hero->CampType() != HeroCamp::Pirate ||
               (avoidsPairs && std::ranges::count(sameStar, hero->Cid) > 0);
    });
    if (!pool.empty()) return DrawOne(random, pool);
    Log(LogLevel::Log, "所有英雄都被排除，所以执行全量重随机，避免异常！");
    // Ignores the exclusions, so a list that isn't empty still yields a hero: with hero 4 as the
    // sole entry and ExcludeHeroId 4, the result is hero 4.
    return DrawOne(random, heros);
}

void XBackpackManager::ExchangeHero(int insId) {
    const BaseBattle* battle = BattleContext::Current() ? BattleContext::Current()->GetBattle(insId) : nullptr;
    if (!battle) return;
    const LineUp own = GetPirates(*battle, ECamp::Player), other = GetPirates(*battle, ECamp::Opponent);
    // Both sides need a pirate before anything is changed, so there is no one-sided exchange.
    if (own.empty() || other.empty()) return;

    const HeroPtr given = DrawOne(engine::SharedRandom(), own);
    const HeroPtr taken = DrawOne(engine::SharedRandom(), other);
    const auto attributesOf = [battle](ECamp camp, const HeroData& hero) {
        return PeripheryComponent::FindAttributes(battle->Context, battle->GetInsID(camp), hero);
    };
    // Both sets are read before either replacement, because ReplaceInRoster stores the newcomer's
    // attributes under the Uid of the one who leaves.
    const auto ofGiven = attributesOf(ECamp::Player, *given), ofTaken = attributesOf(ECamp::Opponent, *taken);
    // If `given` has Uid 7 and `taken` Uid 20, the player ends with a copy of `taken` under 7 and
    // the opponent with a copy of `given` under 20.
    ReplaceInRoster(*battle, ECamp::Player, given, *taken, ofTaken);
    ReplaceInRoster(*battle, ECamp::Opponent, taken, *given, ofGiven);
    battle->Display().ShowExchangeHero(*given, *taken);
}

// Makes no draw: the hero has star 1 and belongs to the local player. A full cell gives null too.
HeroEntity* XBackpackManager::CreateGuideHero(BattleBlock& block, int heroId) {
    const HeroPtr data = BattleHooks::Ins().GetHeroDataWithCid(heroId);
    BaseBattle* battle = CurrentBattle();
    if (!data || !battle || block.IsFull()) return nullptr;
    return battle->Entities().CreateHero(*battle, block, data, ECamp::Player, 1, LocalPlayerInsID);
}

BattleBlock* XBackpackManager::GetGuideBlock(int index) {
    MapSystemBase* map = CurrentBattle() ? CurrentBattle()->GetMapSystem() : nullptr;
    return map ? map->GetBlock(index) : nullptr;
}

engine::Node* XBackpackManager::GetPlayerTreasure() {
    return CurrentMap() ? CurrentMap()->GetPlayerTreasure() : nullptr;
}

engine::Node* XBackpackManager::GetEnemyTreasure() { return CurrentMap() ? CurrentMap()->GetEnemyTreasure() : nullptr; }

// At the low ranks, each pirate explains himself once a battle for each star.
void XBackpackManager::CheckHeroBubble(const BaseBattle& battle, const HeroCfg& hero, int star, engine::Vector3 pos) {
    // Star 2 reads HeroTips[1]. The cast turns the index of star 0 into a huge number, so the same
    // comparison rejects it.
    if (!PlayerRank().ShowHeroTips || size_t(star - 1) >= hero.HeroTips.size()) return;
    const std::string_view key = hero.HeroTips[size_t(star - 1)];
    // The key "0" stands for no tip and is tested first, so it isn't recorded as shown. The
    // insertion fails for a pair that is already in the set, which keeps a tip from coming twice.
    if (key == "0" || !_heroBubble.insert({hero.ID, star}).second) return;
    battle.Display().ShowHeroTextBubble(Text(key), pos);
}

// Depends on the player's shop unlock alone, not on the state of the battle.
bool XCommonTools::CheckCombatAd() { return SystemUnlockManager::Ins().CheckSystemUnlock(PlayerSystemUnlock::Shop); }

}   // namespace game::battle
