#pragma once

#include "battle/core/BaseManager.h"
#include "framework/asset/AssetCache.h"

#include <span>
#include <vector>

namespace game {
struct FightPastChallengeCfg;
struct XLevelCfg;
}   // namespace game

namespace game::battle {

// Holds every asset that the battle has asked for until the scene is left. Callers copy a template, never change it:
//
//     const auto* model = AssetCacheManager::Ins()->GetAssets<engine::Template>(path);
class AssetCacheManager final : public SharedManager<AssetCacheManager>, public AssetCache {
public:
    AssetCacheManager() : SharedManager(XManagerPriority::AssetCacheManager, "AssetCacheManager") {}

    // Loads what every battle needs, so that the first wave doesn't stall. What is missing is skipped.
    void Init();
    void PreLoadMonsters(std::span<const int> monsterIds);

    // What to warm the effect pool with; see effect/EffectPreload.h.
    static std::vector<int> MonstersOf(const XLevelCfg& level);
    static std::vector<int> MonstersOf(const FightPastChallengeCfg& challenge);
    static std::vector<int> EffectsOfMonsters(std::span<const int> monsterIds);

    // Nothing in the game calls these yet.
    void PreLoadWeaponAsset();
    static std::vector<int> GetSkillListEffect(int skillListId);

private:
    template <class T>
    void PreLoad(std::string_view path);
};

}   // namespace game::battle
