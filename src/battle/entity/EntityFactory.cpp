/*
 * Turns hero data and monster rows into entities with a scene object each. Heroes and captains go
 * through CreateFromHero, which picks model and skin by star, while monsters, summons and map
 * entities go through CreateFromRow. Both get their object from Instantiate, as do drops, floating
 * texts, effects and tiles, so the model should be in the asset cache beforehand.
 */
#include "battle/entity/EntityFactory.h"

#include "battle/core/AssetCacheManager.h"
#include "battle/core/BaseBattle.h"
#include "battle/core/PathConfig.h"
#include "battle/entity/CaptainEntity.h"
#include "battle/entity/HeroEntity.h"
#include "battle/entity/MapEntity.h"
#include "battle/entity/MonsterEntity.h"
#include "battle/entity/SummonEntity.h"
#include "battle/entity/display/ModelComponents.h"
#include "battle/entity/display/XBattleObjData.h"
#include "battle/entity/drop/CollectShow.h"
#include "battle/entity/drop/DropItem.h"
#include "battle/entity/drop/DropItemNew.h"
#include "battle/entity/move/MonsterMoveComponentAssist.h"
#include "data/hero/HeroData.h"
#include "engine/core/Log.h"
#include "engine/scene/ComponentKinds.h"
#include "engine/scene/Scene.h"
#include "framework/table/Rows.h"
#include "tables/HeroCfg.h"
#include "tables/HeroFightCfg.h"
#include "tables/XMonsterCfg.h"

namespace game::battle {

namespace {

// Copies the cached template. If the cache has none, the object is created bare under the path as
// its name.
engine::Node& Instantiate(std::string_view path) {
    if (const auto* model = AssetCacheManager::Ins()->GetAssets<engine::Template>(path))
        return engine::Scene::Copy(*model);
    return engine::Scene::Create(path);
}

// Gives null, with an error in the log, if the hero has no row, no fight row or an empty model
// list. CreateFromHero relies on the list not being empty when it computes its index.
const HeroFightCfg* FindFightRow(const HeroData& hero) {
    const HeroCfg* config = hero.Config();
    const auto* fight = config ? FindRow<HeroFightCfg>(config->HeroFightStarID) : nullptr;
    if (fight && !fight->HeroStarModel.empty()) return fight;
    engine::Log(engine::LogLevel::Error, "hero ", hero.Cid, " has no model and can't fight");
    return nullptr;
}

template <class Hero, class... Arguments>
std::unique_ptr<Hero> CreateFromHero(std::shared_ptr<HeroData> heroData, int star, int ownerInsID,
                                     Arguments&&... arguments) {
    const HeroFightCfg* fight = FindFightRow(*heroData);
    if (!fight) return nullptr;
    // Stars count from 1 and stop at the last model: with 3 models, star 2 gives index 1 and star
    // 5 gives index 2. A star of 0 would wrap around, so callers must pass at least 1.
    const size_t index = std::min(size_t(star), fight->HeroStarModel.size()) - 1;
    const auto& skins = fight->HeroStarSkin;
    // The skin list may be shorter than the model list. With 2 skins, index 2 falls back to the
    // first skin, and without skins the name is empty.
    const std::string_view skin = skins.empty() ? "" : skins[index < skins.size() ? index : 0];

    engine::Node& object = Instantiate(PathConfig::GetHeroModelPath(fight->HeroStarModel[index]));
    auto hero = std::make_unique<Hero>(std::forward<Arguments>(arguments)...);
    // Set before OnInit, so that the owner is already known while the hero is initialised.
    hero->OwnerInsID = ownerInsID;
    hero->OnInit(object, std::move(heroData), skin, *fight);
    object.SetShown(false);
    return hero;
}

template <class Kind>
std::unique_ptr<Kind> CreateFromRow(BaseBattle& battle, const XMonsterCfg& config) {
    auto entity = std::make_unique<Kind>(battle);
    entity->OnInit(Instantiate(PathConfig::GetMonsterModelPath(config.MonsterModel)), config);
    return entity;
}

}   // namespace

namespace EntityFactory {

std::unique_ptr<CaptainEntity> CreateCaptain(BaseBattle& battle, std::shared_ptr<HeroData> heroData, ECamp camp,
                                             int ownerInsID) {
    // The star is fixed at 1, so a captain uses the first model of his list.
    return CreateFromHero<CaptainEntity>(std::move(heroData), 1, ownerInsID, battle, camp);
}

std::unique_ptr<HeroEntity> CreateHero(BaseBattle& battle, std::shared_ptr<HeroData> heroData, ECamp camp, int star) {
    // Keeps the index in CreateFromHero from wrapping for a star of 0 or less.
    star = std::max(star, 1);
    return CreateFromHero<HeroEntity>(std::move(heroData), star, battle.GetInsID(camp), battle, camp, star);
}

std::unique_ptr<MonsterEntity> CreateMonster(BaseBattle& battle, const XMonsterCfg& config) {
    return CreateFromRow<MonsterEntity>(battle, config);
}

std::unique_ptr<SummonEntity> CreateSummon(BaseBattle& battle, const XMonsterCfg& config) {
    return CreateFromRow<SummonEntity>(battle, config);
}

std::unique_ptr<MapEntity> CreateMapEntity(BaseBattle& battle, const XMonsterCfg& config) {
    return CreateFromRow<MapEntity>(battle, config);
}

engine::Node& CreateEffectSkeleton(std::string_view path) { return Instantiate(path); }

DropItemNew& CreateDropItemNew() {
    // GetOrAdd makes this work even on a bare object, where the prefab was not cached.
    return Instantiate(PathConfig::BattlePrefabPath("Others/DropItemNew")).GetOrAdd<DropItemNew>();
}

CollectShow& CreateEarnFloating() {
    return Instantiate(PathConfig::BattlePrefabPath("EarnFloating")).GetOrAdd<CollectShow>();
}

engine::Node& CreateTile() { return Instantiate(PathConfig::BattlePrefabPath("Tile")); }

}   // namespace EntityFactory

// A component class that models refer to by name needs a line here, and this has to run before
// such models are built.
void RegisterEntityComponents() {
    using engine::ComponentKinds;
    ComponentKinds::Add<XBattleObjData>();
    ComponentKinds::Add<SkeletonAlphaComponent>();
    ComponentKinds::Add<Treasure>();
    ComponentKinds::Add<MonsterMoveComponentAssist>();
    ComponentKinds::Add<DropItem>();
    ComponentKinds::Add<DropItemNew>();
}

}   // namespace game::battle
