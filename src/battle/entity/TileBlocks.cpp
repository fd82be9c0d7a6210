#include "battle/entity/TileBlocks.h"

#include "battle/entity/HeroEntity.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/TileConfig.h"
#include "engine/core/Log.h"
#include "engine/math/Random.h"

#include <algorithm>
#include <cstdlib>

namespace game::battle {

namespace {

constexpr size_t sentinelCount = 4;

BattleBlock* DrawOne(std::span<BattleBlock* const> blocks) {
    return blocks.empty() ? nullptr : blocks[size_t(engine::SharedRandom().Range(0, int(blocks.size())))];
}

template <class Test>
BattleBlock* FirstThat(const std::vector<BattleBlock*>& blocks, Test test) {
    const auto found = std::ranges::find_if(blocks, test);
    return found == blocks.end() ? nullptr : *found;
}

}   // namespace

std::vector<TileConfig*> TileBlocks::GetMapTileConfig() const {
    const engine::Node* root = TileConfig::FindTileRoot(Camp);
    return root ? root->AllBelow<TileConfig>() : std::vector<TileConfig*>();
}

void TileBlocks::InitBlocks(BaseBattle& battle, std::span<TileConfig* const> tiles, bool visibility) {
    for (const TileConfig* tile : tiles) {
        BattleBlock& block = *_battleBlocks.emplace_back(std::make_unique<BattleBlock>(battle, visibility));
        block.Index = tile->Index;
        block.Pos = tile->Position();
        block.Tile = tile->Object();
        block.Coordinate = tile->CellPos;
        block.Camp = Camp;
        block.Priority = tile->Priority;
        _order.push_back(&block);
    }
}

BattleBlock* TileBlocks::GetBlock(int index) const {
    return FirstThat(_order, [&](const BattleBlock* block) { return block->Index == index; });
}

BattleBlock* TileBlocks::GetBlockWithPos(const engine::Node* tile) const {
    return FirstThat(_order, [&](const BattleBlock* block) { return tile && block->Tile.Get() == tile; });
}

BattleBlock* TileBlocks::GetEmptyBlockByType() const {
    engine::RecycledVector<BattleBlock*> empty = EmptyBlocks();
    empty.resize(std::min(empty.size(), size_t(ID_SELECT_MAX)));
    return DrawOne(empty);
}

BattleBlock* TileBlocks::GetPriorityBlock() const {
    engine::RecycledVector<BattleBlock*> empty = EmptyBlocks();
    if (empty.empty()) return nullptr;
    const int best = std::ranges::min(empty, {}, &BattleBlock::Priority)->Priority;
    std::erase_if(empty, [&](const BattleBlock* block) { return block->Priority != best; });
    return DrawOne(empty);
}

bool TileBlocks::CheckEmptyBlock() const { return !std::ranges::all_of(_order, &BattleBlock::IsFull); }

std::vector<BattleBlock*> TileBlocks::GetAroundBlocks(GridPos position) const {
    std::vector<BattleBlock*> around;
    for (BattleBlock* block : _order)
        if (std::abs(block->Coordinate.x - position.x) + std::abs(block->Coordinate.y - position.y) == 1)
            around.push_back(block);
    return around;
}

BattleBlock* TileBlocks::GetSameHeroBlock(const BattleBlock* block) const {
    if (!block || !block->IsCanSynthesis() || block->IsLocked()) return nullptr;
    return FirstThat(_order, [&](const BattleBlock* other) {
        return other != block && block->IsSameHero(*other) && !other->IsLocked();
    });
}

void TileBlocks::UpdateCanSynthesisState() {
    for (BattleBlock* block : _order) block->UpdateSynthesisCanState(CanSynthesis(block));
}

void TileBlocks::AddBlockHeroEntity(BattleBlock* block, HeroEntity& hero) {
    if (!block) return;
    block->HeroEntity = &hero;
    block->UpdateSentinelState();
    hero.UpdateScale(1);
    UpdateBuffAroundIndex(block->Index);
    block->ExcuteBuff();
    SkillConditionLogic::Ins().OnHeroCreated(&hero);
}

void TileBlocks::SetBlockHeros(BattleBlock* block, HeroEntity* hero) {
    BattleBlock* own = block ? GetBlock(block->Index) : nullptr;
    if (!own) return;
    own->HeroEntity = hero;
    own->UpdateSentinelState();
}

void TileBlocks::UpdateBuffAroundIndex(int index) {
    const BattleBlock* middle = GetBlock(index);
    if (!middle) return;
    for (BattleBlock* neighbour : GetAroundBlocks(middle->Coordinate)) neighbour->UpdateBuff();
}

void TileBlocks::RestoreHerosLocation(std::span<HeroEntity* const> heroes, bool visible) {
    if (heroes.empty()) return;
    for (HeroEntity* hero : heroes) {
        BattleBlock* block = hero->EntityObj ? GetBlock(hero->BlockIndex) : nullptr;
        if (!block) continue;
        SetBlockHeros(block, hero);
        hero->EntityObj->SetPosition(block->Pos.WithZ());
        hero->EntityObj->SetShown(visible);
        if (visible) block->UpdateStartLvSprite();
        UpdateBuffAroundIndex(block->Index);
        block->ExcuteBuff();
    }
    UpdateCanSynthesisState();
}

void TileBlocks::ClearObjs(bool destroy) {
    for (BattleBlock* block : _order) block->Removeobj(destroy);
}

void TileBlocks::Clear() {
    ClearObjs(false);
    for (BattleBlock* block : _order) block->Reset();
}

void TileBlocks::InitSentinelTile() {
    std::vector<BattleBlock*> chosen = _order;
    if (chosen.size() > sentinelCount) {
        engine::SharedRandom().Shuffle(chosen);
        chosen.resize(sentinelCount);
    }
    for (BattleBlock* block : chosen) block->InitSentinel();
}

void TileBlocks::ClearSentinelTile() {
    for (BattleBlock* block : _order)
        if (block->IsSentinel) block->ClearSentinel();
    SkillConditionLogic::Ins().RemoveBuff(EBuffRemoveType::NoRaccoonInSentinel, Camp);
}

void TileBlocks::RemoveBlockHeroEntity(BattleBlock* block, int count) {
    BattleBlock* own = block ? GetBlock(block->Index) : nullptr;
    if (!own) return;
    if (!own->IsFull()) engine::Log(engine::LogLevel::Error, "格子英雄数量不足", count);
    SetBlockHeros(own, nullptr);
    own->UpdateStartLvSprite();
    UpdateBuffAroundIndex(own->Index);
}

engine::OrderedMap<int, HeroLocationData> TileBlocks::GetHeroLocationList() const {
    engine::OrderedMap<int, HeroLocationData> locations;
    for (const BattleBlock* block : _order)
        if (HeroEntity* hero = block->HeroEntity)
            locations.Set(block->Index, HeroLocationData{block->Index, hero, hero->CurStar});
    return locations;
}

engine::RecycledVector<BattleBlock*> TileBlocks::EmptyBlocks() const {
    engine::RecycledVector<BattleBlock*> empty;
    std::ranges::remove_copy_if(_order, std::back_inserter(empty), &BattleBlock::IsFull);
    return empty;
}

}   // namespace game::battle
