/*
 * Loads assets and tables ahead of the battle and works out which monsters and effects a level
 * will need. Init reads the tables first, then takes the current level's monster ids and loads a
 * model for each. The static functions only collect ids from table rows and load no assets, so the
 * caller decides what to do with the result. Ids without a row are passed over throughout.
 */
#include "battle/core/AssetCacheManager.h"

#include "battle/core/PathConfig.h"
#include "data/blocks/LevelData.h"
#include "data/save/LocalDataManager.h"
#include "engine/render/SpriteAtlas.h"
#include "engine/scene/Template.h"
#include "engine/text/Parse.h"
#include "framework/table/Rows.h"
#include "tables/AttributeCfg.h"
#include "tables/DropCfg.h"
#include "tables/EffectCfg.h"
#include "tables/FightPastChallengeCfg.h"
#include "tables/HeroCfg.h"
#include "tables/SkillCfg.h"
#include "tables/SkillConditionCfg.h"
#include "tables/SkillListCfg.h"
#include "tables/SoundTableCfg.h"
#include "tables/WeaponCfg.h"
#include "tables/XBuffCfg.h"
#include "tables/XLevelCfg.h"
#include "tables/XMonsterCfg.h"

namespace game::battle {
namespace {

// Asks for the rows of each table in the order given and drops the results.
template <class... Rows>
void LoadTables() {
    (AllRows<Rows>(), ...);
}

void Append(std::vector<int>& ids, CfgArray<int> more) { ids.insert(ids.end(), more.begin(), more.end()); }

// Text that isn't a number, such as an empty cell, adds nothing.
void AppendEffect(std::vector<int>& ids, std::string_view text) {
    if (const std::optional<int> id = engine::ParseInt(text)) ids.push_back(*id);
}

}   // namespace

template <class T>
void AssetCacheManager::PreLoad(std::string_view path) {
    // The test comes first so that a path without an asset never reaches GetAssets.
    if (engine::Assets::Exists<T>(path)) GetAssets<T>(path);
}

void AssetCacheManager::Init() {
    PreLoad<engine::SpriteAtlas>(PathConfig::GetCombatAtlasPath());
    LoadTables<SkillCfg, SkillConditionCfg, SkillListCfg, XLevelCfg, XBuffCfg, HeroCfg, XMonsterCfg, DropCfg,
               SoundTableCfg, WeaponCfg, AttributeCfg, EffectCfg>();
    PreLoad<engine::SpriteAtlas>(CommonTools::BattleTexturebPath("Map/Grassland/gatealtas"));
    // For a level without a row no monsters are loaded, but the drop item below still is.
    if (const auto* level = FindRow<XLevelCfg>(GetData<LevelData>().CurrentLevel)) PreLoadMonsters(MonstersOf(*level));
    PreLoad<engine::Template>(PathConfig::BattlePrefabPath("Others/DropItem.prefab"));
}

void AssetCacheManager::PreLoadMonsters(std::span<const int> monsterIds) {
    for (int id : monsterIds)
        if (const auto* monster = FindRow<XMonsterCfg>(id))
            PreLoad<engine::Template>(PathConfig::GetMonsterModelPath(monster->MonsterModel));
}

// Ordinary monsters come first, then bosses. An id that stands in both lists appears twice.
std::vector<int> AssetCacheManager::MonstersOf(const XLevelCfg& level) {
    std::vector<int> ids;
    Append(ids, level.MonsterID);
    Append(ids, level.BossID);
    return ids;
}

// Flattens the waves in order: waves {1, 2} and {3} with boss 9 give 1, 2, 3, 9.
std::vector<int> AssetCacheManager::MonstersOf(const FightPastChallengeCfg& challenge) {
    std::vector<int> ids;
    for (CfgArray<int> wave : challenge.Monster) Append(ids, wave);
    Append(ids, challenge.BossShow);
    return ids;
}

std::vector<int> AssetCacheManager::EffectsOfMonsters(std::span<const int> monsterIds) {
    // Monsters often share skills, and the set makes each skill count once. The effects are not
    // filtered in this way, so two skills with the same effect list it twice.
    engine::OrderedSet<int> skillIds;
    for (int id : monsterIds)
        if (const auto* monster = FindRow<XMonsterCfg>(id))
            for (int skillId : monster->SkillID) skillIds.Add(skillId);

    std::vector<int> effects;
    for (int skillId : skillIds) {
        const auto* skill = FindRow<SkillCfg>(skillId);
        if (!skill) continue;
        // Only the first entry of the start and release effects is used, and either list may be
        // empty. Of SkillEffect the whole list is taken.
        if (!skill->StartEffect.empty()) AppendEffect(effects, skill->StartEffect[0]);
        if (!skill->ReleaseEffect.empty()) AppendEffect(effects, skill->ReleaseEffect[0]);
        AppendEffect(effects, skill->HitEffect);
        Append(effects, skill->SkillEffect);
    }
    return effects;
}

void AssetCacheManager::PreLoadWeaponAsset() {
    for (const WeaponCfg& weapon : AllRows<WeaponCfg>())
        GetAssets<engine::Template>(PathConfig::GetWeaponPath(weapon.WeaponModel));
}

std::vector<int> AssetCacheManager::GetSkillListEffect(int skillListId) {
    std::vector<int> effects;
    const auto* list = FindRow<SkillListCfg>(skillListId);
    if (!list) return effects;
    Append(effects, list->SkillEffect);
    // The second number is an effect only when the first is 1: {1, 40} adds 40, while {2, 40} and
    // {1} add nothing. The size is tested before either is read.
    if (list->SkillEffectType.size() >= 2 && list->SkillEffectType[0] == 1) effects.push_back(list->SkillEffectType[1]);
    return effects;
}

}   // namespace game::battle
