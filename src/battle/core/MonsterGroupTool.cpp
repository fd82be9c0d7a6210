/*
 * Reads a monster group through the asset cache and parses its JSON; id 7 leads to
 * Maps/MonsterGroups/7.json, and a missing text gives nullopt.
 */
#include "battle/core/MonsterGroupTool.h"

#include "battle/core/AssetCacheManager.h"
#include "engine/json/Json.h"

namespace game::battle {

std::optional<MonsterGroup> MonsterGroupTool::Load(int id) {
    const std::string path = "Maps/MonsterGroups/" + std::to_string(id) + ".json";
    const auto* text = AssetCacheManager::Ins()->GetAssets<engine::TextAsset>(path);
    return text ? engine::FromJsonText<MonsterGroup>(text->Bytes) : std::nullopt;
}

}   // namespace game::battle
