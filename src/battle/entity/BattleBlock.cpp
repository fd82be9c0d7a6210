/*
 * Runs one cell of a camp's board: the hero on it, the buffs he gets from the heroes around him,
 * and the tile images that show his state. GatherBuffs reads the neighbours, UpdateBuff stores the
 * result in _bsList and moves the hero from the old buffs to the new, and ExcuteBuff applies the
 * stored list. When a hero leaves through RemoveHero or Removeobj, ForgetHero empties the cell and
 * then has the neighbours' buffs recomputed. Code that changes tile images asks Images() first,
 * which is null in a battle that isn't on screen.
 */
#include "battle/entity/BattleBlock.h"

#include "battle/core/BaseBattle.h"
#include "battle/core/XGameConfig.h"
#include "battle/effect/EffectManager.h"
#include "battle/entity/EntityManager.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapSystemBase.h"
#include "battle/entity/SkillConditionLogic.h"
#include "battle/entity/SkillHolder.h"
#include "battle/entity/TileConfig.h"
#include "battle/entity/buff/BuffComponent.h"
#include "data/DataManager.h"
#include "engine/scene/Scene.h"
#include "framework/table/Rows.h"
#include "tables/XBuffCfg.h"

#include <algorithm>

namespace game::battle {

namespace {

constexpr engine::Vector3 offBoard{999, 0, 0};

// Compares only the IDs, in any order: 5, 7 equals 7, 5, even if the givers differ.
bool HaveSameBuffs(const std::vector<BlockBuffSkill>& a, const std::vector<BlockBuffSkill>& b) {
    return std::ranges::is_permutation(a, b, {}, &BlockBuffSkill::BuffID, &BlockBuffSkill::BuffID);
}

}   // namespace

void BattleBlock::Reset() {
    ShowBuffEffects({});
    _bsList.clear();
    Visibility = true;
    // Set directly and not through ForgetHero, so this doesn't recompute the buffs of the cells
    // around.
    HeroEntity = nullptr;
    IsTemplate = false;
    IsMerging = false;
}

bool BattleBlock::IsCanSynthesis() const {
    return HeroEntity && !IsMerging && HeroEntity->ID != XGameConfig::Player::OriginationHeroId &&
           !HeroEntity->IsMaxLv();
}

// IsCanSynthesis also makes sure that both heroes exist before they are compared, so two empty
// cells aren't the same.
bool BattleBlock::IsSameHero(const BattleBlock& other) const {
    return IsCanSynthesis() && other.IsCanSynthesis() && HeroEntity->ID == other.HeroEntity->ID &&
           HeroEntity->CurStar == other.HeroEntity->CurStar;
}

bool BattleBlock::IsLocked() const { return HeroEntity && HeroEntity->GetAttValue(AttrType::Lock) >= 1; }

bool BattleBlock::Synthesis() {
    if (!HeroEntity) return false;
    RemoveHero(Battle->GetInsID(Camp));
    return true;
}

// The order matters: the hero is destroyed while the pointer is still set, and the sentinel state
// is updated once the cell is empty, so that he no longer counts as its guard.
void BattleBlock::RemoveHero(int playerInsID) {
    if (HeroEntity) Battle->Entities().DestroySingleHero(playerInsID, *HeroEntity);
    ForgetHero();
    UpdateSentinelState();
}

void BattleBlock::Removeobj(bool destroy) {
    // His neighbours' buffs belong to the cell.
    for (const BlockBuffSkill& buff : std::vector(_bsList))
        if (HeroEntity) HeroEntity->BuffComponent->RemoveBuffByID(buff.BuffID);
    // Only the scene object is put away or destroyed here. Unlike RemoveHero, this doesn't call
    // DestroySingleHero for the entity.
    if (engine::Node* object = HeroEntity ? HeroEntity->EntityObj.Get() : nullptr) {
        object->SetPosition(offBoard);
        object->SetShown(false);
        if (destroy) engine::Scene::Destroy(object);
    }
    ForgetHero();
}

void BattleBlock::UpdateStartLvSprite() { ShowLand(HeroEntity ? HeroEntity->CurStar : 0); }

void BattleBlock::HideStarLvSprite() { ShowLand(0); }

void BattleBlock::UpdateSynthesisCanState(bool show) {
    if (const auto* images = Images()) SetShown(images->ImageUp, show && Battle->IsNeedisplayer(Camp));
}

void BattleBlock::UpdateFrostbiteState(bool show) {
    if (const auto* images = Images()) SetShown(images->ImageFrostbite, show);
}

void BattleBlock::UpdateBuff() {
    std::vector<BlockBuffSkill> buffs = GatherBuffs();
    const bool isUnchanged = HaveSameBuffs(buffs, _bsList);
    // Stored even when the buffs are the same, because their givers may be others now.
    _bsList.swap(buffs);
    if (isUnchanged) return;

    ShowBuffEffects(_bsList);
    // After the swap, this is the old list. It comes off before the new one goes on, because
    // removal is by ID and would otherwise take away a buff that is in both.
    for (const BlockBuffSkill& old : buffs)
        if (HeroEntity) HeroEntity->BuffComponent->RemoveBuffByID(old.BuffID);
    ExcuteBuff();
}

// Applies the stored buffs without gathering them again. UpdateBuff stops early when the set is
// unchanged, so it gives nothing to a hero who is new on the cell in that case; this method does.
void BattleBlock::ExcuteBuff() {
    // Over a copy: a buff may replace the hero, which recomputes the cell's buffs.
    for (const BlockBuffSkill& buff : std::vector(_bsList))
        if (HeroEntity) HeroEntity->AddBuff(buff.BuffID, HeroEntity, buff.heroEntity.Get(), buff.SkillInsID);
}

void BattleBlock::InitSentinel() {
    IsSentinel = true;
    if (const auto* images = Images()) SetShown(images->ImageSentinel, true);
    UpdateSentinelState();
}

void BattleBlock::ClearSentinel() {
    IsSentinel = false;
    if (const auto* images = Images()) SetShown(images->ImageSentinel, false);
}

void BattleBlock::UpdateSentinelState() {
    const bool isManned = HoldsSentinelHero();
    // Comes before the return below, so that the light of a sentinel hero also goes out when he
    // stands on an ordinary cell.
    if (isManned && HeroEntity->EntityObj) SetShown(HeroEntity->EntityObj->Child("Light"), IsSentinel);
    if (!IsSentinel) return;

    if (const auto* images = Images(); images && images->ImageSentinel) {
        SetShown(images->ImageSentinel->Child("enable"), isManned);
        SetShown(images->ImageSentinel->Child("disable"), !isManned);
    }
    // The camp loses these buffs only when none of its sentinel cells is manned: with two manned
    // cells, emptying one keeps them.
    const auto standsWatch = [](const BattleBlock* block) { return block->IsSentinel && block->HoldsSentinelHero(); };
    if (std::ranges::none_of(Board().GetAllBlock(), standsWatch))
        SkillConditionLogic::Ins().RemoveBuff(EBuffRemoveType::NoRaccoonInSentinel, Camp);
}

// The type needs its namespace, because inside the class the method of the same name hides it.
TileConfig* BattleBlock::TileConfig() const { return Tile ? Tile->Get<battle::TileConfig>() : nullptr; }

// The boards of side battles share their tiles with the battle on screen, and must leave its images alone.
const TileConfig* BattleBlock::Images() const { return Battle->IsDisplayer() ? TileConfig() : nullptr; }

TileBlocks& BattleBlock::Board() const { return Battle->GetMapSystem()->GetTileBlocksByCamp(Camp); }

bool BattleBlock::HoldsSentinelHero() const {
    return HeroEntity && HeroEntity->ID == DataManager::GlobalInt("RaccoonID");
}

void BattleBlock::ForgetHero() {
    HeroEntity = nullptr;
    UpdateStartLvSprite();
    UpdateSynthesisCanState(false);
    UpdateFrostbiteState(false);
    // Comes after HeroEntity is cleared, because the neighbours gather from this cell and would
    // otherwise still count the hero who left.
    if (!IsTemplate) Board().UpdateBuffAroundIndex(Index);
}

void BattleBlock::ShowLand(int star) {
    if (const auto* images = Images()) images->SetLandSprite(star, star > 0);
}

// Of each buff group, the neighbour with the most stars gives his.
std::vector<BlockBuffSkill> BattleBlock::GatherBuffs() const {
    engine::OrderedMap<int, BlockBuffSkill> byGroup;
    for (const BattleBlock* neighbour : Board().GetAroundBlocks(Coordinate)) {
        battle::HeroEntity* giver = neighbour->HeroEntity;
        if (!giver) continue;
        for (const CellBuffSkill& skill : giver->SkillComponent->GetCellBuffSkills()) {
            // A buff without a table row has no group to compare in, so it is skipped.
            const auto* buff = FindRow<XBuffCfg>(skill.BuffID);
            if (!buff) continue;
            const BlockBuffSkill* held = byGroup.Find(buff->GroupID);
            // On a tie the first one found stays: a giver with 2 stars makes way for one with 3,
            // but not 3 for another 3.
            if (held && held->Star >= giver->CurStar) continue;
            byGroup.Set(buff->GroupID, BlockBuffSkill{buff->ID, giver, giver->CurStar, skill.InsID, skill.EffectID});
        }
    }
    std::vector<BlockBuffSkill> buffs;
    for (const auto& entry : byGroup) buffs.push_back(entry.Value);
    return buffs;
}

void BattleBlock::ShowBuffEffects(const std::vector<BlockBuffSkill>& buffs) {
    EffectManager* effects = EffectManager::Ins();
    if (!effects || !Battle->IsDisplayer()) return;
    // The exchange empties _eftList before new effects are added, so the released ones don't stay
    // in it. With no buffs this just clears the cell, as Reset does.
    for (const EffectRef& effect : std::exchange(_eftList, {})) effects->ReleaseEffect(effect);
    // An EffectID of 0 or less stands for a buff without a visible effect.
    for (const BlockBuffSkill& buff : buffs)
        if (buff.EffectID > 0) _eftList.push_back(effects->ShowEffect(buff.EffectID, Pos.WithZ()));
}

}   // namespace game::battle
